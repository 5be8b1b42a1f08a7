#pragma once
#include "ui/framework/UIPanel_Base.h"
#include "ui/hero/skills/UISkillManage_Perk.h"
#include "ui/hero/skills/UISkillManage_Skills.h"

// The window of skills and perks, a tab for each. It pauses the game, and opens on the tab that was used last.
class UIPanel_SkillManage final : public UIPanel_Base {
 public:
  enum class ETabType : int32_t { None, Skill, Perk };
  static constexpr int32_t kPerkLevel = 10;  // from which on heroes have perks

  void Show() override;
  Task<bool> HideByBackButton() override;
  void OnBtnClose(bool isSound = true);

  // Turns to a tab whose toggle is on already.
  void OnTabBtn(ETabType type);
  void OnTabBtn_Skill() { OnTabBtn(ETabType::Skill); }
  void OnTabBtn_Perk() { OnTabBtn(ETabType::Perk); }
  void OnBtn_PerkLock();

  // ---- For the tutorials ----

  void pIsBackButton(bool closes) { _isBackButton = closes; }
  bool pIsShowSkills() const { return _skills->object().IsActive(); }
  bool pIsShowPerkGroups() const { return _perk->object().IsActive(); }
  UISkillManage_Skills* pSkill() const { return _skills.get(); }
  UISkillManage_Perk* pPerk() const { return _perk.get(); }
  void LockScroll(bool isLock);
  // Where that skill's entry is on the screen; zero when it has none.
  engine::Vec3 GetSlotPosition(int32_t skillKey) const { return _skills->GetSlotPosition(skillKey); }

  bool _isBackButton = true;
  std::vector<Ref<Toggle>> _tabBtns;
  Ref<UISkillManage_Skills> _skills;
  Ref<UISkillManage_Perk> _perk;

  FIELDS(UIPanel_Base, _tabBtns, _skills, _perk, _gbjPerkLock)

 private:
  void ShowTab(ETabType type);

  Ref<SceneObject> _gbjPerkLock;
  ETabType _tabType = ETabType::None;
};
