#pragma once
#include "core/Handler.h"
#include "tables/Buff.h"
#include "ui/framework/Widgets.h"

class PerkManager;

// None in a scene without the hero.
PerkManager* PlayedPerks();
// "Perk points: 3"
std::string RemainingPerkPointsText();

// One tree of perks in the list, with the points that it holds.
class UISkillManage_PerkGroupSlot final : public Component {
 public:
  void Init(const Table_Perk_Group::Values* group);
  void Refresh();
  void OnBtnDetail();
  const Table_Perk_Group::Values* pPerkGroupInfo() const { return _perkGroupInfo; }

  FIELDS(Component, _icon, _name, _desc, _perkPoint)

 private:
  Ref<Image> _icon;
  Ref<Text> _name, _desc, _perkPoint;
  const Table_Perk_Group::Values* _perkGroupInfo = nullptr;
};

// The tab of perks: the trees on offer, and the points that are left.
class UISkillManage_Perk final : public Component, public ObserverSystem::Listener {
 public:
  void Show();
  void Hide();
  void Refresh();
  void LockScroll(bool isLock) { _listView->locked = isLock; }
  void OnBtnClose();

  Ref<Text> _remainPoint;
  Ref<ListView> _listView;
  Ref<SceneObject> btnClose;  // the window's, for the tutorial to point at

  void OnEvent(const ObserverSystem::Msg::Base&) override { Refresh(); }
  FIELDS(Component, _remainPoint, _listView, btnClose)

 private:
  SceneObject* OnGetItemByIndex(ListView& list, int32_t index);

  std::vector<const Table_Perk_Group::Values*> _perkGroups;
};
