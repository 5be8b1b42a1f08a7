#pragma once
#include "ui/items/grids/BatchBar.h"
#include "ui/items/grids/UIPagedSlots.h"

// The hero's bags, as every screen of items has them. Beside a workbench it has a page for what is worn too; where that
// makes sense the player can tick many items and have one thing done with all. Layouts have it as the widget <Bags>.
class UIInventorySlots final : public UIPagedSlots {
 public:
  void Init(UIItemSlot::Role role, UIItemSlot::Listener onDragStart = {}, UIItemSlot::Listener onDrag = {},
            UIItemSlot::Listener onDragEnd = {}) override;
  void Refresh() override;
  void OnBtnBag(int32_t bagID) override;
  void OnBtnEquip();
  void OnBtnAddBag();
  bool IsSelectedEquippedBag() const { return _isSelectedEquipSlots; }
  engine::Vec3 EquipBagPosition() const { return _equipBtn->object().Position(); }

  // Set ticks for the screen's own purposes.
  void SelectedSlot(int32_t slotId, bool selected);
  void AllUnselectedSlots();

  void OnClick_BeginBatchSelect();
  void StartToSelecting();
  void OnClick_CancelBatchSelect(bool isSound = true);
  void OnClick_CancelBatchSelect_NotSound() { OnClick_CancelBatchSelect(false); }
  void OnClick_TaskBatchSelect();
  // Set while the ticked items are worked through: the bags are not put in order meanwhile.
  static inline bool batchJob = false;

  FIELDS(UIPagedSlots, _equipSlotsParent, _equipBtn, _addBagBtn, _batch_select_wrapper)

 private:
  // An item as it was ticked. Replies may rebuild the slots while a batch is worked through.
  struct Ticked {
    int32_t slotId, itemKey;
    // Gives its slot; none if that holds something else by now.
    SlotPointer Find() const;
  };
  using Batch = std::vector<Ticked>;
  using BatchStep = std::function<Task<>(engine::Unowned, SlotPointer)>;

  std::vector<SlotPointer> SlotsOfPage(int32_t bagID) const override;
  std::optional<MoveTexts> TextsOfMoving() const override { return MoveTexts{1109 /* Moved */, 1110 /* Full */}; }
  bool ShowsBag() const override { return !_isSelectedEquipSlots; }
  bool HasEquipPage() const;
  bool IsSecondTap(int32_t bagID);
  std::vector<UIItemSlot*> TickedCells() const;
  Task<> CoCheckBatchSelect();
  Task<> CoBatchSell(Batch batch);
  Task<> CoBatchDiscard(Batch batch);
  Task<> CoBatchPutInWarehouse(Batch batch);
  // Works through the items, one request at a time.
  Task<> CoBatch(Batch batch, BatchStep step);

  Ref<SceneObject> _equipSlotsParent, _addBagBtn;
  Ref<UIBagTab> _equipBtn;
  Ref<BatchBar> _batch_select_wrapper;
  bool _isSelectedEquipSlots = false;
  int32_t _first_select_bag = kNoBag;
  double _last_bag_touch_time = 0;  // in real time
};
