#pragma once
#include "core/Handler.h"
#include "ui/items/cells/UIItemSlot.h"
#include "ui/items/grids/UIInventorySlots.h"

// The bag in which the yield of taking things apart waits, twelve entries a page.
class UIDisassembleResultSlots final : public Component {
 public:
  // Gives its cells that role, and turns to the first page.
  void Init(const UIItemSlot::Role& role);
  void Refresh();
  void OnBtnPageLeft() { TurnPage(-1); }
  void OnBtnPageRight() { TurnPage(1); }

  FIELDS(Component, _uiSlots, _btnPageLeft, _btnPageRight, _page)

 private:
  void TurnPage(int32_t by);

  std::vector<Ref<UIItemSlot>> _uiSlots;
  Ref<Button> _btnPageLeft, _btnPageRight;
  Ref<Text> _page;
  int32_t _currentPage = 0;
};

// That bag above the hero's own: its entries are taken one by one or all together, or thrown away. It closes once it is
// empty.
class UIDisassembleResult final : public Component, public ObserverSystem::Listener {
 public:
  // Tells whether anything waits.
  static bool HoldsAnything();

  // Opens it, with that one of the hero's bags in view.
  void Init(int32_t bagID, std::function<void()> onClosed);
  // Tells in the end whether all has found room.
  Job<bool> TakeAll();
  void OnBtnAllTake();
  void OnBtnAllDiscard();
  const Ref<UIInventorySlots>& pInventorySlots() const { return _inventory_slots; }

  void OnEvent(const ObserverSystem::Msg::Base&) override;
  void OnEnabled() override { ObserverSystem::Handler::RegListner(this, EType::OnChangedInven); }
  void OnDisabled() override { ObserverSystem::Handler::RemoveListner(this); }
  FIELDS(Component, _dragIconParent, _result_slots, _inventory_slots)

 private:
  void InitSlots();
  void OnItemBtn(EItemButtonType button, const SlotPointer& slot);
  Task<bool> CoTake(std::vector<int32_t> entry_ids);
  void CloseIfEmpty();

  Ref<SceneObject> _dragIconParent;
  Ref<UIDisassembleResultSlots> _result_slots;
  Ref<UIInventorySlots> _inventory_slots;
  std::function<void()> _onClosed;
  bool _isMakedSlots = false, _isTaking = false;
};
