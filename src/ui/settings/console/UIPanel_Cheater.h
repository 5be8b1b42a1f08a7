#pragma once
#include "ui/framework/UIPanel_Base.h"

// The console of operators and testers. Nothing in the game opens it, and what it does stays on this client.
class UIPanel_Cheater final : public UIPanel_Base {
 public:
  void Show() override;
  // Runs the first command whose word the line begins with.
  void Parse(std::string line);

  // ---- Short cuts; each folds their row away ----

  void OnClick_Cheat() { _container->SetActive(!_container->IsActive()); }
  void OnClick_AllKill() { RunShortCut("allkill"); }
  void OnClick_Bossroom() { RunShortCut("bb"); }
  void OnClick_Lastroom() { RunShortCut("lll"); }
  void OnClick_Stage_All_Clear() { RunShortCut("stage_all_clear"); }
  void OnClick_Add_Stage_Extra_Ticket() { RunShortCut("limit_enter "); }
  void OnClick_Add_Stage_Mopup_Ticket() { RunShortCut("add_mopup "); }
  void OnClick_ResetStageLimit() { RunShortCut("limit_reset"); }
  void OnClick_RaidReset() { RunShortCut("raid_reset"); }
  void OnClick_TestAD();
  void OnClick_ShowTestUI();
  Task<> OnClick_ResetTutorial();

  FIELDS(UIPanel_Base, _container)

 private:
  void RunShortCut(std::string line);

  Ref<SceneObject> _container;
};
