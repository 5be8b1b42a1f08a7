#pragma once
#include "core/Handler.h"
#include "ui/framework/UIPanel_Base.h"
#include "ui/items/cells/UIItemSlot.h"

class UIInventorySlots;

// A full screen whose lower half is the hero's bags. It keeps nothing of the items: it passes the player's wishes on to
// the inventory, and draws itself again when that has changed.
class UIPanel_WithBags : public UIPanel_Base, public ObserverSystem::Listener {
 public:
  void Show() override;
  void Hide() override;
  virtual void Refresh();
  void OnBtnClose(bool isSound = true);
  // Asks, then sells all that lies in the open bag.
  void OnBtnAllSell(int32_t question);

  void OnEvent(const ObserverSystem::Msg::Base& msg) override;
  void ListFields(engine::FieldList& fields) override;

 protected:
  // Discards and uses; screens add what else they can do. The slot holds an item.
  virtual void OnItemBtn(EItemButtonType button, const SlotPointer& slot);
  // Sets its grids up, when it first shows.
  virtual void MakeSlots() = 0;
  // Makes the role of a grid's cells. `other_side` is where their items may be dropped.
  UIItemSlot::Role CellRole(SlotType type, Ref<UIDragArea> other_side);

  Ref<UIInventorySlots> _inventory_slots;
  Ref<SceneObject> _dragIconParent;

 private:
  Task<> CoAllSell();
  // What lies in the bag that the grid shows.
  std::vector<SlotPointer> OpenBag() const;
  bool _isMakedSlots = false;
  std::optional<Job<>> _selling;
};
