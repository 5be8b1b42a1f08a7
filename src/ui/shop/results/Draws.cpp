// The presentations of the two kinds of draws.
#include "core/effects/Shiny.h"
#include "game/items/ItemTool.h"
#include "records/Shop.h"
#include "ui/framework/Screens.h"
#include "ui/items/ItemScreens.h"
#include "ui/items/cells/UIBaseItemSlot.h"
#include "ui/shop/results/UIPurchasedResultContainer.h"

using engine::RealSeconds;

namespace {

// ---- Equipment ----

constexpr sound Pickup_Rarity_Legend{257000};

// A drawn piece of equipment. It shows a star for every twenty levels, and with five it is revealed as a legend.
class UIGotchaEquipmentItemSlot final : public UIBaseItemSlot {
 public:
  void SetItemName(std::string name) { _text_item_name->SetText(std::move(name)); }
  bool IsLegendary() const { return Stars() == kMostStars; }

  // CoReveal takes a slot through three stages: ClearGrade empties it, SetupGrade shows it over
  // the chest, and SetupEffect finishes it in its place. Slots are used again for later draws, so
  // what the last one left visible has to go first.
  void ClearGrade() {
    _effect_back_1star->SetActive(false);
    _effect_back_5star->SetActive(false);
    _text_item_name->object().SetActive(false);
    _icon->object().SetLocalScale({0, 0, 1});
    for (const auto& mark : _grades) {
      mark->SetActive(false);
      mark->SetLocalScale({0, 0, 1});
    }
  }

  // Shows it as it rises from the chest: a legend is only a shadow yet.
  void SetupGrade() {
    _icon->object().SetLocalScale({1, 1, 1});
    _icon->object().SetLocalAngles({});
    // Black turns the icon into a silhouette. The count is hidden along with it and returns when
    // the colour does.
    _icon->color = IsLegendary() ? Color{0, 0, 0} : Color{};
    _count->SetEnabled(!IsLegendary());
    _effect_back_1star->SetActive(!IsLegendary());
    _effect_back_5star->SetActive(IsLegendary());
  }

  // Shows it as it has landed.
  void SetupEffect() {
    // Bounded by the marks that exist as well as by the stars, so a slot with fewer marks shows
    // fewer.
    for (size_t i = 0; i < std::min(Stars(), _grades.size()); ++i) {
      SceneObject& mark = *_grades[i];
      mark.SetActive(true);
      // The mark swells to twice its size and is then set back to 1, which makes it pop.
      ScaleTo(mark, 2, 0.2f).With(Ease::OutBounce).Delay(0.2f).RealTime().OnEnd([&mark] {
        mark.SetLocalScale({1, 1, 1});
      });
    }
    // An ordinary piece is finished here. The rest is the unveiling of a legend.
    if (!IsLegendary()) return _text_item_name->object().SetActive(true);
    constexpr float kSeconds = 3;
    // 1800 degrees are five full turns, so the icon ends facing the front again.
    TurnTo(_icon->object(), {0, 1800, 0}, kSeconds).RealTime();
    ScaleTo(_icon->object(), 1, kSeconds).From(0).With(Ease::OutBack).RealTime();
    // Runs for the same three seconds as the turn and the growth. Count, name and shine wait for
    // its end, when the colours are back.
    ColorTo(*_icon, Color{}, kSeconds).With(Ease::InOutFlash).RealTime().OnEnd(Bind(this, [this] {
      _count->SetEnabled(true);
      _text_item_name->object().SetActive(true);
      _effect_shiny->TweenEffect().RealTime();
    }));
  }

  FIELDS(UIBaseItemSlot, _text_item_name, _effect_back_1star, _effect_back_5star, _effect_shiny)

 private:
  static constexpr size_t kMostStars = 5;
  size_t Stars() const {
    const auto* row = Table_Item_Base::GetItem(pItemKey());
    // Levels 1 to 20 give one star, 21 gives two, and 81 gives 80 / 20 + 1 = 5. Higher levels stay
    // at five, and an item without a table row counts as one star.
    return std::min<size_t>(row ? std::max(row->_item_level - 1, 0) / 20 + 1 : 1, kMostStars);
  }

  Ref<Text> _text_item_name;
  Ref<SceneObject> _effect_back_1star, _effect_back_5star;
  Ref<ShinyEffect> _effect_shiny;
};
REGISTER_COMPONENT(UIGotchaEquipmentItemSlot);

// The pieces rise from the chest one by one and fly to their places. What finds no place there is listed afterwards.
class UIPurchasedResultContainer_Gotcha_Equipment final : public UIPurchasedResultContainer {
 public:
  // Slots are stored in the order of the pivots, so one index serves for both lists.
  void OnCreated() override {
    for (const auto& pivot : _pivots)
      _itemslots.push_back(pivot->GetComponentInChildren<UIGotchaEquipmentItemSlot>(true));
  }
  FIELDS(UIPurchasedResultContainer, _pivots, _wrapper_bonus)

 private:
  using Slot = Ref<UIGotchaEquipmentItemSlot>;

  Task<> CoShowItems() override { return COShowAssets(Place()); }

  // Gives each piece a place while there are any, and tells how many have one.
  size_t Place() {
    size_t placed = 0;
    _wrapper_bonus->SetActive(false);
    for (const auto& pivot : _pivots) pivot->SetActive(false);
    for (const auto& item : _purchased_items) {
      // Other items, and equipment beyond the last pivot, are passed over here. The lower count
      // that results makes COShowAssets list everything at the end.
      if (!ItemTool::IsEquipItem(item->item_id) || placed == _pivots.size()) continue;
      _pivots[placed]->SetActive(true);
      UIGotchaEquipmentItemSlot& slot = *_itemslots[placed++];
      slot.SetItem(item->item_id, item->item_count);
      slot.SetItemName(TableManager::GetItemName(item->item_id));
      // Invisible until CoReveal lets it grow, though its pivot is already active.
      slot.object().SetLocalScale({0, 0, 1});
    }
    return placed;
  }

  Task<> COShowAssets(size_t placed) {
    co_await CoBringChest(-150);
    co_await engine::NextFrame();
    // Waits for one reveal to return before the next begins, so the order of the purchase is kept.
    for (size_t i = 0; i < placed; ++i) co_await CoReveal(_itemslots[i]);
    // If each item has found a place, the chest leaves and the pieces stay. With ten placed out of
    // twelve items, the full list follows after two seconds.
    if (placed == _purchased_items.size()) co_return co_await CoTakeChestAway(1);
    co_await RealSeconds(2);
    Panel().ShowAllItemList();
  }

  Task<> CoReveal(Slot slot) {
    constexpr float kBeat = 0.2f;
    const bool is_legend = slot->IsLegendary();
    const Ref<RectTransform> rect = RectTransform::Of(slot->object());
    // The piece starts at the chest but remains a child of its pivot, so the later slide to a zero
    // position brings it home.
    slot->object().SetPosition(_go_chest_property_open->Position());
    slot->ClearGrade();
    _go_chest_property_open->SetLocalScale({2, 2, 2});
    PunchScale(*_go_chest_property_open, {1, 1, 1}, 2 * kBeat, 1, 1).RealTime();
    co_await RealSeconds(kBeat);

    slot->SetupGrade();
    if (is_legend) PlayUISound(Pickup_Rarity_Legend);
    // A legend rises for two seconds, an ordinary piece for 0.4.
    const float rise = is_legend ? 2 : 2 * kBeat;
    SlideTo(*rect, rect->AnchoredPosition() + Vec2{0, 120}, rise);
    ScaleTo(slot->object(), 1, rise).RealTime();
    co_await RealSeconds(is_legend ? 2 : kBeat);

    // The stars and the unveiling start on landing, as SetupEffect is called when the slide ends.
    SlideTo(*rect, {}, 1).With(Ease::InOutBack).OnEnd(Bind(slot.get(), &UIGotchaEquipmentItemSlot::SetupEffect));
    // Four seconds cover the flight of one second and the three of the unveiling, so the next
    // piece doesn't disturb a legend. After an ordinary piece the next one starts while it is
    // still in flight: about 0.6 seconds a piece, against 6.2 for a legend.
    co_await RealSeconds(is_legend ? 4 : kBeat);
  }

  std::vector<Ref<SceneObject>> _pivots;
  std::vector<Slot> _itemslots;  // one in each pivot
  Ref<SceneObject> _wrapper_bonus;
};
REGISTER_COMPONENT(UIPurchasedResultContainer_Gotcha_Equipment);

// ---- Resources ----

// A small chest with one drawn item in it, which a tap opens.
class UIGotchaChest final : public Component {
 public:
  // Brings a chest back to its state before the drop, with nothing visible and no taps taken,
  // whatever an earlier draw has left.
  void Init() {
    _button->interactable = false;
    _icon_closed->SetActive(false);
    _icon_opened->SetActive(false);
    _item_wrapper->SetActive(false);
  }

  void SetItem(int32_t item_id, int32_t item_count) { _itemslot->SetItem(item_id, item_count); }

  void DropChest() {
    // The chests are told to drop in the same frame, and this delay spreads them out: the one with
    // index 4 starts after 0.4 seconds.
    const float delay = 0.1f * static_cast<float>(_index);
    _icon_closed->SetActive(true);
    // Tweens still running from an earlier drop would pull against the new ones.
    KillTweensOn(_icon_closed->object());
    _icon_closed->SetAnchoredPosition({0, -25});
    SlideTo(*_icon_closed, {}, 0.5f).With(Ease::OutElastic).Delay(delay);
    ScaleTo(_icon_closed->object(), 1.5f, 0.5f).From(0).With(Ease::OutBack).Delay(delay).RealTime();
    _button->interactable = true;
  }

  void OnClick() {
    // Closed to further taps, so the opening plays once for a drop.
    _button->interactable = false;
    OpenChest();
  }

  void OpenChest() {
    _icon_closed->SetActive(false);
    _icon_opened->SetActive(true);
    _item_wrapper->SetActive(true);
    // Back to the start, because the slide below leaves the item 30 higher.
    _item_wrapper->SetAnchoredPosition({});
    ScaleTo(_item_wrapper->object(), 1, 1).From(0).With(Ease::OutElastic).RealTime();
    SlideTo(*_item_wrapper, {0, 30}, 0.5f).With(Ease::OutElastic);
  }

  FIELDS(Component, _icon_closed, _icon_opened, _item_wrapper, _itemslot, _index, _button)

 private:
  Ref<RectTransform> _icon_closed, _icon_opened, _item_wrapper;
  Ref<UIBaseItemSlot> _itemslot;
  Ref<Button> _button;
  int32_t _index = 0;  // among the chests: each drops a little after the one before
};
REGISTER_COMPONENT(UIGotchaChest);
OPERATIONS(UIGotchaChest, OnClick);

// A chest drops for each item. The player opens as many as they like, and then goes on to the plain grid.
class UIPurchasedResultContainer_Gotcha_Resources final : public UIPurchasedResultContainer {
 public:
  // Ends the wait in CoShowItems. Opening the chests doesn't do so, even when the last one is
  // open.
  void OnClick_Skip() { _opened_all_chest = true; }
  FIELDS(Component, _chests)

 private:
  Task<> CoShowItems() override {
    // Still true from the last draw, it would end the wait below at once.
    _opened_all_chest = false;
    // With more items than chests, the surplus appears only in the grid at the end.
    const size_t count = std::min(_purchased_items.size(), _chests.size());
    for (size_t i = 0; i < _chests.size(); ++i) {
      _chests[i]->object().SetActive(i < count);
      // Unused chests are reset too, so they keep nothing from a larger draw before.
      _chests[i]->Init();
      if (i < count) _chests[i]->SetItem(_purchased_items[i]->item_id, _purchased_items[i]->item_count);
    }
    Tell(726 /* Thank you! */);
    co_await RealSeconds(0.5);
    for (size_t i = 0; i < count; ++i) _chests[i]->DropChest();
    while (!_opened_all_chest) co_await engine::NextFrame();
    // The grid also shows what lies in chests that were left closed.
    Panel().ShowAllItemList();
  }

  std::vector<Ref<UIGotchaChest>> _chests;
  bool _opened_all_chest = false;
};
REGISTER_COMPONENT(UIPurchasedResultContainer_Gotcha_Resources);
OPERATIONS(UIPurchasedResultContainer_Gotcha_Resources, OnClick_Skip);

}  // namespace
