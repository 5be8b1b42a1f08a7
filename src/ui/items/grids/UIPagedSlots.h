#pragma once
#include "ui/items/cells/UIItemSlot.h"

// The tab of a page. Layouts have it as the widget <BagTab>.
class UIBagTab final : public Component {
 public:
  bool IsOn() const { return _on->IsActive(); }
  void SetOn(bool on) { _on->SetActive(on); }
  // Shows that a dragged item may be let go here.
  void Highlight(bool show) { _highlight->SetActive(show); }
  void SetIcon(engine::SpritePointer sprite) { _icon->SetSprite(std::move(sprite)); }

  FIELDS(Component, _on, _highlight, _icon)

 private:
  Ref<SceneObject> _on, _highlight;
  Ref<Image> _icon;
};

// Pages of cells behind a row of tabs: the bags, the cases of the house, the shelves of a store. An item that is let go
// over a tab moves to that page; one that is held there turns to it. A page gets its cells when it first shows,
// or when somebody asks for one of them.
class UIPagedSlots : public Component {
 public:
  // Makes its cells anew, all with that role.
  virtual void Init(UIItemSlot::Role role, UIItemSlot::Listener onDragStart = {}, UIItemSlot::Listener onDrag = {},
                    UIItemSlot::Listener onDragEnd = {});
  // Shows the container as it is now, also the pages that were bought since.
  virtual void Refresh();
  virtual void OnBtnBag(int32_t bagID);
  void SelectBag(int32_t bagID);
  void GoToFirstBag() { SelectBag(0); }
  // From its next refresh on, what the screen has no use for lies in the dark. It can still be tapped.
  void DarkenWhere(std::function<bool(const Slot&)> is_useless) { _is_useless = std::move(is_useless); }
  void SetOutArea(Ref<UIDragArea> area);
  void TurnOffBagInTutorial();

  int32_t pSelectedBag() const { return _selectedBag; }
  const Ref<UIDragArea>& pInArea() const { return _inArea; }
  // Gives the cells of all slots, page by page.
  std::vector<UIItemSlot*> pSlots();
  // Both give none if no cell shows it.
  UIItemSlot* GetItemSlot(const SlotPointer& slot);
  UIItemSlot* GetItemSlotById(int32_t slotId);
  engine::Vec3 SelectedBagPosition(int32_t bagID) const;

  FIELDS(Component, _slotsParents, _bagBtns, _inArea)

 protected:
  // What a container says when an item is let go over a tab.
  struct MoveTexts {
    int32_t moved, full;
  };
  static constexpr int32_t kNoBag = -1;

  virtual std::vector<SlotPointer> SlotsOfPage(int32_t bagID) const = 0;
  // None where items cannot change their page.
  virtual std::optional<MoveTexts> TextsOfMoving() const { return {}; }
  // False while something else than a bag is shown.
  virtual bool ShowsBag() const { return true; }
  // Gives a page a cell for each of the slots, in their order.
  void FillPage(SceneObject& page, const std::vector<SlotPointer>& slots);
  // The cells that show a slot, of the pages that have got theirs so far.
  std::vector<UIItemSlot*> MadeCells() const;
  bool HasPage(int32_t bagID) const { return bagID >= 0 && bagID < std::ssize(_slotsParents); }
  template <class Kind>
  static std::vector<SlotPointer> OnPage(const std::vector<std::shared_ptr<Kind>>& all, int32_t bagID) {
    std::vector<SlotPointer> slots;
    std::ranges::copy_if(all, std::back_inserter(slots), [bagID](const auto& slot) { return slot->_bag_id == bagID; });
    return slots;
  }

  std::vector<Ref<SceneObject>> _slotsParents;
  std::vector<Ref<UIBagTab>> _bagBtns;
  UIItemSlot::Role _role;
  int32_t _selectedBag = 0;
  int32_t _bagCount = 0;

 private:
  void CreateSlot(SceneObject& page);
  UIItemSlot* FindCell(const std::function<bool(const SlotPointer&)>& is_wanted);
  void OnItemSlotDragStart(UIItemSlot& cell);
  void OnItemSlotDrag(UIItemSlot& cell);
  void OnItemSlotDragEnd(UIItemSlot& cell);
  int32_t BagUnderFinger() const;
  void HoverOver(int32_t bagID);
  Task<> CoTurnToHoveredBag();
  void MoveToBag(const SlotPointer& slot, int32_t bagID);

  Ref<UIDragArea> _inArea;
  std::vector<Ref<UIItemSlot>> _slots;
  std::function<bool(const Slot&)> _is_useless;
  UIItemSlot::Listener _onItemSlotDragStart, _onItemSlotDrag, _onItemSlotDragEnd;
  int32_t _selectedBagOnDrag = kNoBag;
  engine::Tween _icon_growth;
};
