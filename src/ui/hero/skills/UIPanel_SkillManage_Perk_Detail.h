#pragma once
#include "core/Handler.h"
#include "game/combat/skills/PerkManager.h"
#include "ui/framework/UIPanel_Base.h"

// One perk in its tree: grey while it cannot take points, and joined by a line to the parent that has opened it.
class UISkillManage_PerkSlot final : public Component {
 public:
  void Init(int32_t index, PerkManager::SlotPtr slot, std::function<void(UISkillManage_PerkSlot&)> onSelect);
  void Refresh();
  void Select(bool is_selected) { _selected->SetActive(is_selected); }
  void OnBtnSelect();
  int32_t pIndex() const { return _index; }
  // None if the hero has no such perk.
  const PerkManager::SlotPtr& pSlot() const { return _slot; }

  FIELDS(Component, _icon, _point, _point_plate, _lines, _selected, _upgrade_effect)

 private:
  Ref<Image> _icon, _point_plate;
  Ref<Text> _point;
  std::vector<Ref<SceneObject>> _lines;  // one for each parent
  Ref<SceneObject> _selected, _upgrade_effect;
  PerkManager::SlotPtr _slot;
  std::function<void(UISkillManage_PerkSlot&)> _onSelect;
  int32_t _index = 0;
  int32_t _perk_point = 0;  // as last shown
};

// One tree of perks. Points are spent here at once, and go to the server one by one when the player saves them; until
// then they stay spent, also while the popup is closed.
class UIPanel_SkillManage_Perk_Detail final : public UIPanel_Base, public ObserverSystem::Listener {
 public:
  using Group = Table_Perk_Group::Values;

  // Fills it, after Show. With `isCoverAlpha` the tree's sign fades away in front of it.
  void Init(const Group* group, bool isCoverAlpha);
  void Hide() override;
  Task<bool> HideByBackButton() override;
  void OnBtnClose();

  void OnBtnSlot(UISkillManage_PerkSlot& perk);
  void OnBtnLearn();
  void OnBtnSave();
  void OnBtnCancel();
  // Both give back the points that are not saved.
  void OnBtnLeft() { TurnTo(GetLeftGroupInfo()); }
  void OnBtnRight() { TurnTo(GetRightGroupInfo()); }
  void CancelPoint();

  void pIsBackButton(bool closes) { _isBackButton = closes; }
  bool _isBackButton = true;
  std::vector<Ref<UISkillManage_PerkSlot>> _uiSlots;

  void OnCreated() override;
  // All perks have been cleared, and with them those that were not saved.
  void OnEvent(const ObserverSystem::Msg::Base&) override { _usedPointInfos.clear(); }
  FIELDS(UIPanel_Base, _groupName, _groupIcon_back, _groupIcon_cover, _uiSlots, _detail_remainPoint, _detail_name,
         _detail_desc, _btnLearn, _btnSave, _btnCancel, _btnClose)

 private:
  void ShowSign(bool isCoverAlpha);
  void ShowSelected();
  void ShowPending();
  std::string LastPerkKey() const;
  const Group* GetLeftGroupInfo() const;
  const Group* GetRightGroupInfo() const;
  void TurnTo(const Group* group);
  Task<> CoRequestLearn();

  Ref<Text> _groupName, _detail_remainPoint, _detail_name, _detail_desc;
  Ref<Image> _groupIcon_back, _groupIcon_cover;
  Ref<SceneObject> _btnLearn, _btnSave, _btnCancel, _btnClose;

  const Group* _groupInfo = nullptr;
  Ref<UISkillManage_PerkSlot> _selectedUISlot;
  std::deque<PerkManager::SlotPtr> _usedPointInfos;  // one for each point that is not saved, the oldest first
  bool _is_saving = false;
};
