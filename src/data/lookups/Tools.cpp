/*
 * Maps item keys to the way a tool is used, through a fixed table of key ranges. RuleOfTool
 * searches that table for a single item, while ToolRules hands out the whole of it as a view in
 * table order. The table is static, so the view stays good after the call.
 */
#include "data/lookups/Tools.h"

#include "enums/Combat.h"

// A new tool needs a line here. Automatic battle cures in this order.
static constexpr ToolRule kTools[] = {{ItemId::kLanternOil, ItemId::kLanternOil, ToolUse::LanternOil},
                                      {1302, 1306, ToolUse::WhereNeeded},
                                      {1308, 1309, ToolUse::WhereNeeded},
                                      {ItemId::kDungeonMap, ItemId::kDungeonMap, ToolUse::Map},
                                      {1312, 1312, ToolUse::Remedy, EBufType::Blood},
                                      {1314, 1314, ToolUse::Remedy, EBufType::Burn},
                                      {1313, 1313, ToolUse::Remedy, EBufType::Poison},
                                      {1315, 1316, ToolUse::WhereNeeded},
                                      {1322, 1322, ToolUse::NewName},
                                      {1323, 1336, ToolUse::Boost},
                                      {1337, 1337, ToolUse::Megaphone},
                                      {1351, 1352, ToolUse::WhereNeeded},
                                      {1353, 1353, ToolUse::NewName},
                                      {1354, 1367, ToolUse::Boost}};

std::span<const ToolRule> ToolRules() { return kTools; }

// Both ends of a range belong to it, and the ranges do not overlap: 1330 lies in 1323 to 1336 and
// gives Boost.
ToolRule RuleOfTool(int32_t item_id) {
  for (const ToolRule& rule : kTools)
    if (item_id >= rule.first && item_id <= rule.last) return rule;
  // An item outside the table, such as 1311, gets a range of just itself with no use.
  return {item_id, item_id, ToolUse::None};
}
