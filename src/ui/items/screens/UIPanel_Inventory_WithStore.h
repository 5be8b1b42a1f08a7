#pragma once
#include "ui/items/screens/UIPanel_WithBags.h"

class UIStoreSlots;

// The goods of a store above the hero's bags. Its opener calls Init, sets the inventory's store permission, and shows it.
class UIPanel_Inventory_WithStore final : public UIPanel_WithBags {
 public:
  void Init(EStoreType store_type);
  void Show() override;
  void Refresh() override;

  void OnClick_OderingInventory();
  void OnClick_OrderASC();

  UIInventorySlots* InvenSlot() const { return _inventory_slots.get(); }
  UIStoreSlots* StopSlot_Consumable_items() const;
  // Where on the screen the store offers an item; zero if it does not.
  engine::Vec3 GetSlotPosition(int32_t itemKey) const;

  Ref<SceneObject> _go_btn_close;  // lessons point at it

  void ListFields(engine::FieldList& fields) override;

 private:
  void OnItemBtn(EItemButtonType button, const SlotPointer& slot) override;
  void MakeSlots() override;
  void OnStoreChangedBagID() { ShowTitle(); }
  void ShowTitle();

  Ref<Text> _text_title;
  Ref<UIStoreSlots> _store_slots;
  Ref<SceneObject> _btn_sell_all, _btn_select;  // not there where nothing is bought
  EStoreType _store_type = EStoreType::Last;
};
