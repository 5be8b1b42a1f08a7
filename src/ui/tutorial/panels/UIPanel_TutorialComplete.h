#pragma once
#include "data/lookups/ItemCount.h"
#include "ui/framework/UIPanel_Base.h"
#include "ui/items/cells/UIBaseItemSlot.h"

// Congratulates the player at the end of the missions, and shows what they have brought.
class UIPanel_TutorialComplete final : public UIPanel_Base {
 public:
  using Items = std::vector<ItemCount>;

  UIPanel_TutorialComplete() { pTweenFade(false); }

  // Call it before Show: without items it hides at once.
  void SetItems(std::string product_id, Items items);
  void Show() override;
  void RefreshItems();
  void ShowAllItemList() { ShowGeneralItemsList(_general_items); }
  void ShowGeneralItemsList(const Items& items);
  void OnClick_Hide();
  Task<bool> HideByBackButton() override {
    OnClick_Hide();
    co_return true;
  }

  std::function<void()> eventHide;  // the player has closed it

  void OnCreated() override;
  FIELDS(UIPanel_Base, _item_slots, _go_item_list, _wrapper_item_list)

 private:
  std::vector<Ref<UIBaseItemSlot>> _item_slots;
  Ref<SceneObject> _go_item_list, _wrapper_item_list;
  std::string _product_id;
  std::optional<Items> _items;
  Items _general_items;
};
