#pragma once
#include "ui/npc/UIPanel_NpcMenu.h"

// The innkeeper's menu: a bed, the warehouse, and houses for sale.
class UIPanel_InnHost final : public UIPanel_NpcMenu {
 public:
  void Show() override;
  // Offers a house or no longer, by the hero's level and property.
  void Refresh();
  SceneObject& BtnClose() const { return *_go_btn_close; }

  void OnClick_Sleep();
  void OnClick_BuyHouse();

  FIELDS(UIPanel_NpcMenu, _btn_sleep, _btn_buy_house)

 private:
  std::string GetNpcOpenDialogTalk() override;
  void ProcessBuyHouseTalk();
  void ShowHouseList();
  void BuyHouse(int32_t house_type);
  void MoveIn(int32_t house_type);

  Ref<SceneObject> _btn_sleep, _btn_buy_house;
};
