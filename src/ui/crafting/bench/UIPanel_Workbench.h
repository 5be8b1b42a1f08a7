#pragma once
#include "ui/items/screens/UIPanel_WithBags.h"

namespace engine {
class TweenPlayer;
}

// A bench above the hero's bags. What the player lays on it stays where it is: the bench remembers the ids of slots, and
// its cells show copies. It is cleared whenever it opens or closes. Layouts have it as the widget <Workbench>.
class UIPanel_Workbench : public UIPanel_WithBags {
 public:
  void Show() override;
  void Hide() override;
  void Refresh() override;
  Task<bool> HideByBackButton() override;
  void OnEvent(const ObserverSystem::Msg::Base& msg) override;
  void ListFields(engine::FieldList& fields) override;

  using UIPanel_WithBags::_inventory_slots;
  const Ref<UIInventorySlots>& pInventorySlots() const { return _inventory_slots; }

 protected:
  // Two bag slots that have exchanged their contents.
  struct BagSwap {
    int32_t first, second;
    // Lets the id of a bag slot stay with its item.
    void Follow(int32_t& id) const { id = id == first ? second : id == second ? first : id; }
  };

  void OnItemBtn(EItemButtonType button, const SlotPointer& slot) override;
  // The player offers the item of a slot to the bench, or takes it off.
  virtual void Regist(const SlotPointer& slot) = 0;
  virtual void Unregist(const SlotPointer& slot) = 0;
  // Forgets all that lies on it.
  virtual void ClearBench() = 0;
  virtual void FollowSwap(BagSwap) {}
  // Draws what lies on it as that is now, without a word or a sound.
  virtual void Redraw() = 0;
  // Tells whether the bench would turn down what lies there in the bags.
  virtual bool IsRefused(const Slot&) const { return false; }
  // Offers the back key to what is open over the bench; true if that has taken it.
  virtual bool OnBackKey();

  // With `raises_area` the whole bench takes a dragged item, also where its cells are.
  void MakeGrid(SlotType type, bool raises_area = false);
  // Lets a cell of the bench show one of the inventory's slots for benches.
  void MakeView(UIItemSlot& view, SlotPointer mirror, SlotType type, int32_t caption = 0);
  // Copies the contents of a slot into such a cell; none empties it. `count` is shown in place of the slot's own.
  static void Mirror(UIItemSlot& view, const SlotPointer& source, std::optional<int32_t> count = {});
  // Ticks these in the bags, and no others, unless the player is ticking many at once.
  void MarkInGrid(const std::vector<SlotPointer>& slots);

  Ref<engine::TweenPlayer> _anvil;

 private:
  void OnItemSlotDragStart(UIItemSlot&) { _upgradeArea->object().SetLastSibling(); }
  void OnItemSlotDragEnd(UIItemSlot&) { _upgradeArea->object().SetSiblingIndex(0); }

  Ref<UIDragArea> _upgradeArea;
};

// A bench for one item, from the bags or worn.
class UIPanel_ItemBench : public UIPanel_Workbench {
 public:
  // Also judges the item: one that the bench refuses is taken off, one that it takes is heard.
  void Refresh() override;
  bool IsEquipSlotNotNull() const { return _inven_id != -1 || _equip_id != -1; }

  int32_t _inven_id = -1, _equip_id = -1;  // the slot of the item; at most one of them is not -1
  Ref<Button> _btnUpgrade;                 // goes on to the work

  FIELDS(UIPanel_Workbench, _slot_registed, _btnUpgrade)

 protected:
  static constexpr int32_t kEquipmentCaption = 244001;  // a text

  // Gives the text that tells why the item cannot be worked on, or 0 to say nothing; none if it can.
  virtual std::optional<int32_t> RefusalOf(const Slot&) const { return {}; }
  // Tells whether a slot holds the kind of thing that the bench is for.
  virtual bool IsWorkpiece(const Slot& slot) const { return slot.Equip() != nullptr; }
  // The same of what is laid beside it, such as a scroll.
  virtual bool IsHelper(const Slot&) const { return false; }

  // The slot of the item; none while the bench is empty.
  SlotPointer Registered() const;
  // Lays an item on the bench, in place of all that lies there.
  void Register(const Slot& slot);
  // The same by the id of its slot, and turns to its bag.
  void RegisterFromOutside(int32_t itemSlotId, bool equippedItem);

  bool IsRefused(const Slot& slot) const override {
    return IsWorkpiece(slot) ? RefusalOf(slot).has_value() : !IsHelper(slot);
  }
  void Unregist(const SlotPointer& slot) override;
  void ClearBench() override { _inven_id = _equip_id = -1; }
  void FollowSwap(BagSwap swap) override { swap.Follow(_inven_id); }
  void Redraw() override;

  Ref<UIItemSlot> _slot_registed;
};

// A bench for several pieces of equipment from the bags.
class UIPanel_LinkBench : public UIPanel_Workbench {
 public:
  FIELDS(UIPanel_Workbench, _uiSlots_registed)

 protected:
  template <class Kind>
  void MakeViews(const std::vector<std::shared_ptr<Kind>>& links, SlotType type) {
    _links.assign(links.begin(), links.begin() + std::min(std::ssize(links), std::ssize(_uiSlots_registed)));
    for (size_t i = 0; i < _links.size(); ++i) MakeView(*_uiSlots_registed[i], _links[i], type);
  }

  // Gives the text that tells why a piece of the bags cannot join those that lie there; 0 if it can.
  virtual int32_t RefusalOf(const Table_Item_Base::Values&) const { return 0; }
  // The text for what is no equipment, or not in the bags.
  virtual int32_t WrongItemText() const = 0;

  // The bag slots of what lies there, in the order of the places.
  std::vector<SlotPointer> Registered() const;
  bool IsFull() const { return Registered().size() == _links.size(); }
  // Lays a piece on the first free place; false if there is none.
  bool Link(const SlotPointer& slot);

  bool IsRefused(const Slot& slot) const override {
    return !slot.Equip() || RefusalOf(*slot._itemInfo->_baseInfo) != 0;
  }
  void Regist(const SlotPointer& slot) override;
  void Unregist(const SlotPointer& slot) override;
  void ClearBench() override;
  void Redraw() override;

  std::vector<std::shared_ptr<LinkedSlot>> _links;

 private:
  std::vector<Ref<UIItemSlot>> _uiSlots_registed;
};
