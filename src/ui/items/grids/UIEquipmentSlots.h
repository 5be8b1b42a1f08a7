#pragma once
#include "ui/hero/portraits/UIPortrait.h"
#include "ui/items/cells/UIItemSlot.h"

// The places of what is worn, by the `_equip_id` of their slots.
enum class EEquipment : int32_t { Weapon, Helm, Armor, Gloves = 4, Shoes, Earring, Necklace, Ring };

// What the hero wears, around its portrait.
class UIEquipmentSlots final : public Component {
 public:
  // A piece that is let go over `bags` is taken off.
  void Init(Ref<SceneObject> dragIconParent, Ref<UIDragArea> bags, ItemButtonHandler onItemBtn);
  void Refresh();
  // Draws the portrait anew.
  void InitCustomInfo();
  void Release() { _portrait->Release(); }
  void Click_ChangeSkin();

  // Both give none if there is no such cell.
  UIItemSlot* GetItemSlot(const SlotPointer& slot) const;
  UIItemSlot* GetItemSlotByPosition(EEquipment position) const;
  const Ref<UIDragArea>& pInArea() const { return _inArea; }

  FIELDS(Component, _equips, _inArea, _portrait)

 private:
  std::vector<Ref<UIItemSlot>> _equips;
  Ref<UIDragArea> _inArea;
  Ref<UIPortrait> _portrait;
};
