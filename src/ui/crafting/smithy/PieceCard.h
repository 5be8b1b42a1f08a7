#pragma once
#include "ui/crafting/bench/ItemCard.h"
#include "ui/crafting/smithy/SmithPopups.h"

// The card of a piece of equipment that lies on the anvil, with the popups of the work on it.
class PieceCard : public ItemCard {
 public:
  // Shows the piece as it is now. When it is gone, the card stays as it was.
  void Refresh();
  void HideByBackButton() override;

  Ref<Button> _btnUpgrade;  // begins the work

  FIELDS(ItemCard, _btnUpgrade, _upgradeNum, _img_upgrade, _popup, _popupProgress)

 protected:
  // Opens it on that slot, if that holds equipment.
  void Open(int32_t inven_id, int32_t equip_id);
  // Shows the smith at work until the server has answered and the bar has run; a refusal does not wait for the bar.
  // Gives the server's result.
  Task<int32_t> CoWork(Job<int32_t> answer);

  // Works out what the work takes and gives; false closes the card.
  virtual bool Prepare() = 0;
  virtual void UpdateItemProperty() = 0;
  virtual void UpdateMainStat() = 0;
  virtual void UpdateOptions() = 0;
  virtual void UpdateNeedItem() = 0;
  // The text with which the back key is refused during the work.
  virtual int32_t BusyText() const = 0;
  virtual int32_t VestedText() const;
  // The piece whose legendary power the card tells.
  virtual const EquipInfo& AfterWork() const { return *_equipInfo; }

  // Writes the badge on the icon, in the colour of that level; an empty text hides it.
  void ShowBadge(std::string text, int32_t level);
  void ShowReinforceBadge();
  void AddRunes(const EquipInfo& equip);

  SlotPointer _slot;
  std::shared_ptr<EquipInfo> _equipInfo;  // what it held at the last refresh
  bool _isWorking = false;

 private:
  int32_t SellPrice() const;

  Ref<Text> _upgradeNum;
  Ref<Image> _img_upgrade;
  Ref<SceneObject> _popup;  // holds all popups
  Ref<SmithProgressPopup> _popupProgress;
  int32_t _inven_id = -1, _equip_id = -1;
};

// A main value of equipment. Attacks are ranges; the others have no `max`.
struct MainStat {
  using Value = int32_t EquipInfo::*;
  int32_t title;  // a text
  Value value, max = nullptr;

  bool IsOn(const EquipInfo& equip) const { return equip.*value != 0 || (max && equip.*max != 0); }
};

inline constexpr MainStat kMainStats[] = {
    {1085 /* Physical Attack */, &EquipInfo::_att_min_phy, &EquipInfo::_att_max_phy},
    {1086 /* Magic Attack */, &EquipInfo::_att_min_mag, &EquipInfo::_att_max_mag},
    {1087 /* Physical Defence */, &EquipInfo::_def_phy},
    {1088 /* Magic Defence */, &EquipInfo::_def_mag},
    {1089 /* HP */, &EquipInfo::_hp},
    {1090 /* MP */, &EquipInfo::_mp}};
