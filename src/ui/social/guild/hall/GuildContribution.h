#pragma once
#include "ui/framework/parts/UI_Exploit.h"

// Lets a member hand his marks to the guild, thirty a day at most.
class UIGuildConfig_ExploitGuildPoint final : public UI_Exploit {
 public:
  // Shows it, unless there is nothing to give. `finish` runs when the server has answered.
  void Open(std::function<void()> finish);
  void Refresh() override;
  void OnClick_Exploit() override;

 private:
  void GiveUp(int32_t reason);
};
