#pragma once
#include "ui/shop/results/UIPanel_CashShopItem_PurchasedResult.h"

// One way to present a purchase, on an area of the result panel. Hiding the area ends it. All of them run on real time,
// as the shop pauses the game everywhere but in the village.
class UIPurchasedResultContainer : public Component {
 public:
  using Items = UIPanel_CashShopItem_PurchasedResult::Items;

  void Show(Items items = {});

  void OnDisabled() override;
  FIELDS(Component, _rt_chest_property, _go_chest_property_closed, _go_chest_property_open, _rt_goldcash_npc)

 protected:
  virtual Task<> CoShowItems();
  UIPanel_CashShopItem_PurchasedResult& Panel() const;

  // Thanks the player, lets the merchant and his chest come in at that height, and opens the chest.
  Task<> CoBringChest(float y = -60);
  // After a while, lets both leave, and closes the panel.
  Task<> CoTakeChestAway(double after);

  Ref<RectTransform> _rt_chest_property, _rt_goldcash_npc;
  Ref<SceneObject> _go_chest_property_closed, _go_chest_property_open;
  Items _purchased_items;
};

// Moves a rectangle of the UI to that place between its anchors, on real time.
engine::Tween SlideTo(RectTransform& rect, Vec2 place, float seconds);
