/*
 * Plays the presentations in which a merchant brings a chest and goods come out of it. Show stores
 * the items and starts CoShowItems, which each kind of area overrides. These share one course:
 * CoBringChest lets the chest in and opens it, the kind's own part shows the goods, and
 * CoTakeChestAway ends by hiding the panel. Money is credited through the panel as it arrives;
 * what has not been credited by then is added when the panel closes.
 */
#include "ui/shop/results/UIPurchasedResultContainer.h"

#include "records/Shop.h"
#include "ui/framework/Screens.h"
#include "ui/hero/UIPanel_PlayerProperty.h"
#include "ui/items/ItemScreens.h"
#include "ui/items/cells/UIBaseItemSlot.h"

using engine::RealSeconds;

// Horizontal places: both figures start and end outside and meet between these inner ones.
static constexpr float kMerchantOutside = -570, kMerchantInside = -120, kChestOutside = 460, kChestInside = 100;

engine::Tween SlideTo(RectTransform& rect, Vec2 place, float seconds) {
  return TweenTo(rect, &RectTransform::AnchoredPosition, &RectTransform::SetAnchoredPosition, place, seconds)
      .RealTime();
}

void UIPurchasedResultContainer::Show(Items items) {
  _purchased_items = std::move(items);
  StartRoutine(CoShowItems());
}

// Tweens outlive the routine that began them, and would spoil the next presentation.
void UIPurchasedResultContainer::OnDisabled() {
  for (const RectTransform* part : object().GetComponentsInChildren<RectTransform>(true)) KillTweensOn(part->object());
}

// An area without a presentation of its own shows nothing and leaves the panel open.
Task<> UIPurchasedResultContainer::CoShowItems() { co_await engine::NextFrame(); }

UIPanel_CashShopItem_PurchasedResult& UIPurchasedResultContainer::Panel() const {
  return *object().GetComponentInParent<UIPanel_CashShopItem_PurchasedResult>();
}

// Both figures are put outside first, so that a repeated presentation starts from the same
// picture. The slides begin after 0.5 s and take 0.5 s; the wait of 1 s runs alongside them, so
// the chest opens 1.5 s after the start, half a second after it has come to rest.
Task<> UIPurchasedResultContainer::CoBringChest(float y) {
  Tell(726 /* Thank you! */);
  _go_chest_property_closed->SetActive(true);
  _go_chest_property_open->SetActive(false);
  _rt_goldcash_npc->SetAnchoredPosition({kMerchantOutside, y});
  _rt_chest_property->SetAnchoredPosition({kChestOutside, y});
  co_await RealSeconds(0.5);
  SlideTo(*_rt_goldcash_npc, {kMerchantInside, y}, 0.5f);
  SlideTo(*_rt_chest_property, {kChestInside, y}, 0.5f);
  co_await RealSeconds(1);
  _go_chest_property_closed->SetActive(false);
  _go_chest_property_open->SetActive(true);
}

Task<> UIPurchasedResultContainer::CoTakeChestAway(double after) {
  co_await RealSeconds(after);
  // The height is read back from the chest, so both leave at the height at which CoBringChest let
  // them in.
  const float y = _rt_chest_property->AnchoredPosition().y;
  SlideTo(*_rt_goldcash_npc, {kMerchantOutside, y}, 0.5f).With(Ease::InBack);
  SlideTo(*_rt_chest_property, {kChestOutside, y}, 0.5f).With(Ease::InBack);
  // The slides take 0.5 s of this second. Hiding comes last, since it also ends this presentation.
  co_await RealSeconds(1);
  Panel().Hide();
}

namespace {

// Gold and soul stones pour from the chest into the resource bar.
class UIPurchasedResultContainer_PropertyItems final : public UIPurchasedResultContainer {
  Task<> CoShowItems() override { return COShowPropertyItems(); }

  Task<> COShowPropertyItems() {
    co_await CoBringChest();
    const auto money = UIPanel_CashShopItem_PurchasedResult::MoneyIn(_purchased_items);
    // Soul stones of both kinds fly as one sum. The closed chest is switched off by now and serves
    // only as the place to start from.
    UIPanel_PlayerProperty::ShowCollectingEffectSoul(money.soul + money.bonus, _go_chest_property_closed->Position());
    UIPanel_PlayerProperty::ShowCollectingEffectGold(money.gold, _go_chest_property_closed->Position());
    co_await RealSeconds(2);
    // The records and the bar change only after the flight has had its 2 s. If the panel is closed
    // before that, its OnDisabled adds the money instead.
    Panel().Credit(_purchased_items);
    co_await CoTakeChestAway(0);
  }
};
REGISTER_COMPONENT(UIPurchasedResultContainer_PropertyItems);

// The first of the items pops out of the chest.
class UIPurchasedResultContainer_Tickets final : public UIPurchasedResultContainer {
 public:
  FIELDS(UIPurchasedResultContainer, _wrapper_tickets, _item_tickets)

 private:
  Task<> CoShowItems() override { return COShowPropertyItems(); }

  Task<> COShowPropertyItems() {
    // Needs at least one item; the panel sends an empty list to the plain grid and never here.
    // Further items are not shown, but money among them is still credited when the panel closes.
    _item_tickets->SetItem(_purchased_items.front()->item_id, _purchased_items.front()->item_count);
    _wrapper_tickets->SetActive(false);
    co_await CoBringChest();
    ShowItems(_go_chest_property_open->Position());
    co_await CoTakeChestAway(2);
  }

  void ShowItems(engine::Vec3 chest) {
    SceneObject& ticket = *_wrapper_tickets;
    ticket.SetActive(true);
    // The ticket has to be at the chest before the rise is worked out from its local height: from
    // 40 it goes to 140.
    ticket.SetPosition(chest);
    ScaleTo(ticket, 1, 1).From(0).With(Ease::OutBounce).RealTime();
    LocalMoveYTo(ticket, ticket.LocalPosition().y + 100, 1).With(Ease::InOutBack).RealTime();
  }

  Ref<SceneObject> _wrapper_tickets;
  Ref<UIBaseItemSlot> _item_tickets;
};
REGISTER_COMPONENT(UIPurchasedResultContainer_Tickets);

// Each item flies from the chest to its place. More than there are places are listed in the plain grid instead.
class UIPurchasedResultContainer_Event : public UIPurchasedResultContainer {
 public:
  FIELDS(UIPurchasedResultContainer, _item_slots, _slot_positions)

 private:
  Task<> CoShowItems() override { return COShowAssets(); }

  Task<> COShowAssets() {
    const size_t count = _purchased_items.size();
    // An item needs both a cell and a place, so the shorter list sets the limit: with six cells
    // and five places, six items go to the grid. Leaving here is final, as ShowAllItemList
    // switches this area off.
    if (count > std::min(_item_slots.size(), _slot_positions.size())) co_return Panel().ShowAllItemList();
    for (const auto& cell : _item_slots) cell->object().SetActive(false);
    for (size_t i = 0; i < _slot_positions.size(); ++i) _slot_positions[i]->SetActive(i < count);
    co_await CoBringChest();
    // The flights are only started here, not awaited; the 2 s before the chest leaves run
    // alongside them.
    for (size_t i = 0; i < count; ++i) FlyToPlace(i);
    co_await CoTakeChestAway(2);
  }

  void FlyToPlace(size_t index) {
    const auto item = _purchased_items[index];
    // Items leave the chest 0.2 s apart and fly for 1 s: the first lands after 1 s, the sixth
    // after 2 s.
    const float delay = 0.2f * static_cast<float>(index);
    _item_slots[index]->SetItem(item->item_id, item->item_count);
    SceneObject& cell = _item_slots[index]->object();
    cell.SetActive(true);
    cell.SetPosition(_go_chest_property_open->Position());
    // Credits this one entry on landing, so the bar rises item by item. The item is captured
    // itself, not its index, and so does not depend on the list staying the same.
    const auto landed = Bind(this, [this, item] {
      Panel().Credit({item});
      const auto money = UIPanel_CashShopItem_PurchasedResult::MoneyIn({item});
      UIPanel_PlayerProperty::ShowCollectingEffect(0, money.soul + money.bonus, money.gold);
    });
    ScaleTo(cell, 1, 1).From(0).With(Ease::OutBounce).Delay(delay).RealTime();
    MoveTo(cell, _slot_positions[index]->Position(), 1).With(Ease::InOutBack).Delay(delay).RealTime().OnEnd(landed);
  }

  std::vector<Ref<UIBaseItemSlot>> _item_slots;
  std::vector<Ref<SceneObject>> _slot_positions;
};
REGISTER_COMPONENT(UIPurchasedResultContainer_Event);

// A package is presented like an event.
class UIPurchasedResultContainer_Package final : public UIPurchasedResultContainer_Event {};
REGISTER_COMPONENT(UIPurchasedResultContainer_Package);

}  // namespace
