#pragma once
#include "data/lookups/Items.h"

namespace ItemId {
inline constexpr int32_t kLanternOil = 1301, kDungeonMap = 1310;
}

// How players use a tool.
enum class ToolUse {
  None,
  WhereNeeded,  // by itself: at a thing of the world, or when the hero falls
  // From a quick slot, in dungeons
  LanternOil,
  Map,
  Remedy,
  // From its page, in the bags
  NewName,
  Boost,
  Megaphone
};

struct ToolRule {
  int32_t first, last;  // keys
  ToolUse use;
  EBufType cures{};  // of a remedy
};

// All tools that can be used. `RuleOfTool` gives one without a use for any other item.
std::span<const ToolRule> ToolRules();
ToolRule RuleOfTool(int32_t item_id);
