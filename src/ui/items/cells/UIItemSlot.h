#pragma once
#include "ui/framework/parts/UIDragArea.h"
#include "ui/framework/parts/UIEvent.h"
#include "ui/items/ItemButton.h"
#include "ui/items/cells/CellPart.h"

class Hero;

// The cell that shows a slot on every screen of items. A tap opens the item's page; a drag ends on another cell or on
// the screen's drop area. What either means depends on its SlotType. Layouts have it as the widget <ItemSlot>.
class UIItemSlot final : public Component {
 public:
  using Listener = std::function<void(UIItemSlot&)>;
  // What a cell is to its screen.
  struct Role {
    SlotType type = SlotType::None;
    ItemButtonHandler onItemBtn{};
    Ref<SceneObject> dragIconParent{};  // the layer on which a dragged icon is drawn; without one it is only tapped
    Ref<UIDragArea> dragArea{};         // stands for the other side of the screen
    std::string slot_name{};            // written on it while it is empty
    bool isShowName = false;
    std::function<void()> onClickAction{};  // runs at a tap on a cell of type MaterialIndex
    Hero* owner = nullptr;                  // whose item it is, if not the player's
  };

  // Adds a new cell as the last child of `parent`.
  static UIItemSlot& Make(SceneObject& parent);
  // cell.Init(slot, {.type = SlotType::Reward});  ItemScreens::MakePreviewSlot makes a slot for a key.
  void Init(SlotPointer slot, Role role);
  void ChangeSlot(SlotPointer slot);
  void Refresh();
  // Looks empty, whatever the slot holds.
  void Empty();

  void SetIsDragable(bool is_dragable);
  void SetLock(bool is_locked);
  void SetNew(bool is_new);
  void SetActiveName(bool show);
  void SetTextCountColor(Color color) { _text_count->color = color; }
  void SetColor(Color color) { _icon->color = _iconBack->color = color; }
  void SetDragEvent(Listener onDragStart, Listener onDrag, Listener onDragEnd);

  // Sets the tick, with no questions asked.
  void SetSelected(bool selected);
  // Sets it as the player may: only while selecting, and never on what is cursed.
  void SetBatchSelect(bool selected, bool isCallDelegate, bool showErrMsg);
  bool IsSelected() const { return _is_batch_selected; }

  void OnBtn();
  // Lays its equipment on the workbench of the screen.
  void OnRegister();

  const SlotPointer& pSlot() const { return _slot; }
  void pDragArea(Ref<UIDragArea> area) { _role.dragArea = area; }
  void pOnBatchSelected(Listener listener) { _onBatchSelected = std::move(listener); }

  // A lesson may forbid moves within the bags.
  static inline bool _canSwapInvenToInven = true;
  // Tells whether its item may be let go over that cell, and does what that means.
  bool CanSwap(const UIItemSlot* target) const;
  void Swap(UIItemSlot& target);

  void OnCreated() override;
  void OnDisabled() override;
  FIELDS(Component, _container, _btnDrag, _btn, _dragParent, _iconBack, _icon)

 private:
  struct Hit {
    UIItemSlot* cell = nullptr;
    bool is_over_area = false;
  };

  void ShowMarks(const ItemInfo* item);
  void SetupGrade(const ItemInfo* item);
  void ShowReinforcement(int32_t level);
  void ShowCountOrLevel(const ItemInfo& item);
  void ShowPrice(const Slot_Store* product);
  void NameAfterItem(int32_t itemKey);
  void ForgetNew();
  void Forward(EItemButtonType button) const;

  void OnPointerClick();
  void OnDrag(const engine::PointerEvent& event);
  void OnEndDrag();
  void BeginDrag();
  void PutIconBack();
  Task<> CoAbandonDrag();
  Hit Raycast() const;
  void OnEndDragProcess();

  Ref<SceneObject> _container;   // all but the frame
  Ref<UIEvent> _btnDrag;         // takes the finger while it can be dragged,
  Ref<SceneObject> _btn;         // and this one while it cannot
  Ref<SceneObject> _dragParent;  // follows the finger
  Ref<Image> _iconBack, _icon;

  CellPart<SceneObject> _grades{_dragParent, "_grades"};
  CellPart<SceneObject> _icon_material{_dragParent, "_icon_material"};
  CellPart<SceneObject> _icon_vested{_dragParent, "_icon_vested"};
  CellPart<SceneObject> _icon_new{_dragParent, "_icon_new"};
  CellPart<Image> _icon_class{_dragParent, "_icon_class"};
  CellPart<Image> _icon_rune{_dragParent, "_icon_rune"};
  CellPart<Image> _img_upgrade{_dragParent, "_img_upgrade"};
  CellPart<Text> _text_count{_dragParent, "_text_count"};
  CellPart<Text> _text_needLevel{_dragParent, "_text_needLevel"};
  CellPart<Text> _text_slotName{_container, "_text_slotName"};
  CellPart<Text> _text_itemName{_container, "_text_itemName"};
  CellPart<Text> _text_price{_container, "_text_price"};
  CellPart<SceneObject> _icon_gold{_container, "_icon_gold"};
  CellPart<SceneObject> _icon_soul{_container, "_icon_soul"};
  CellPart<SceneObject> _icon_selected{_container, "_icon_selected"};
  CellPart<SceneObject> _focus{_container, "_focus"};
  CellPart<SceneObject> _lock{_container, "_lock"};

  SlotPointer _slot;
  Role _role;
  Ref<Component> _owner;  // a Hero
  Listener _onDragStart, _onDrag, _onDragEnd, _onBatchSelected;
  bool _is_batch_selected = false;

  bool _isDrag = false;
  bool _was_dragged = false;     // since the finger came down
  Ref<UIItemSlot> _overrapSlot;  // would take the item now
  size_t _drag_siblingIndex = 0;
  int32_t _delay_on_drag_error_message = 0;  // in moves of the finger
};
