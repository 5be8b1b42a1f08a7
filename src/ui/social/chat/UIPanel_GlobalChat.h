#pragma once
#include "ui/framework/UIPanel_Base.h"

// The chat, with a list of lines for the world, the language and the guild.
class UIPanel_GlobalChat final : public UIPanel_Base {
 public:
  // Empties all three lists.
  void ClearChat();
};
