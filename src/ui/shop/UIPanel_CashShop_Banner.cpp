// The banner of the main events, at the top of the cash shop.
#include "game/items/ItemTool.h"
#include "game/shop/InAppManager.h"
#include "records/Shop.h"
#include "ui/items/ItemScreens.h"
#include "ui/shop/UIPanel_CashShop.h"
#include "ui/shop/cells/ProductTexts.h"
#include "ui/shop/results/UIPurchasedResultContainer.h"

using ItemScreens::ShowPart;

// The list of running events is fetched on each call and not kept, so an index that was good when
// its page was shown can later fall outside it. With three events, indices 0 to 2 give an event,
// while -1 or 3 gives null, which callers must check for.
std::shared_ptr<DBGame_tb_data_cashshop_event> UIPanel_CashShop::CurrentMainEvent() const {
  const auto events = TableManager::GetMainEventItems_InDuration();
  return _current_main_event >= 0 && _current_main_event < std::ssize(events) ? events[_current_main_event] : nullptr;
}

void UIPanel_CashShop::SetMainEventItems() {
  constexpr double kPageSeconds = 10;
  const size_t pages = TableManager::GetMainEventItems_InDuration().size();
  _go_bottommenubtn_package->SetActive(pages > 0);
  _wrapper_main_events->SetActive(pages > 0);
  _wrapper_npc->SetActive(pages == 0);
  // The timer stops before the early return; otherwise one started earlier would go on turning a
  // banner that is now hidden.
  _rolling.Stop();
  if (pages == 0) return;
  for (size_t i = 0; i < _btns_main_event.size(); ++i) ShowPart(_btns_main_event[i], i < pages);
  _current_main_event = 0;
  ShowBannerPage();
  // The back picture starts out equal to the front one, so nothing from an earlier showing lies
  // behind the first page.
  _rawimg_main_event_back->texture = _rawimg_main_event_front->texture;
  ShowPart(_rawimg_main_event_back, _rawimg_main_event_back->texture != nullptr);
  _rolling = engine().scheduler.CallLater(
      this, kPageSeconds, [this] { RollingMainEventItem(); }, kPageSeconds, true);
}

// Draws whichever page _current_main_event points to, so callers set the index first. If there is
// no such page, everything stays as it was.
void UIPanel_CashShop::ShowBannerPage() {
  const auto event = CurrentMainEvent();
  if (!event) return;
  for (int32_t i = 0; i < std::ssize(_btns_main_event); ++i) _btns_main_event[i]->Toggle(i == _current_main_event);
  _text_item_name->SetText(TableManager::GetItemName(event->id));
  _text_in_btn_buy_main_events->SetText(InAppManager::Instance().PriceText(event->product_id));
  _rawimg_main_event_front->texture = event->texture;
  ShowPart(_rawimg_main_event_front, event->texture != nullptr);

  const auto* row = Table_CashShop_MainEvent::GetItem(event->id);
  // An event without a table row still gives an empty item, so the limit and the contents are set
  // again and not left over from the page before.
  const CashShopItem item = row ? CashShopItem(*row) : CashShopItem();
  ItemScreens::ShowLabel(_text_eventitem_limit_info, LimitText(item, PastPurchases::Counted));
  ShowBundleContents(*_main_event_contents, item);
  ItemTool::SetItemIcon(nullptr, _main_event_icon.get(), event->id);
}

// The order matters: the old picture moves to the back before ShowBannerPage replaces it in front,
// and the new one then fades in over it.
void UIPanel_CashShop::TurnBannerTo(int32_t page) {
  _rawimg_main_event_back->texture = _rawimg_main_event_front->texture;
  _current_main_event = page;
  ShowBannerPage();
  // The back shows only if both pages have a picture. Behind a page without one, the old picture
  // would stay in view.
  ShowPart(_rawimg_main_event_back, _rawimg_main_event_back->texture && _rawimg_main_event_front->texture);
  KillTweens(*_rawimg_main_event_front);
  FadeTo(*_rawimg_main_event_front, 1, 0.2f).From(0).RealTime();

  SceneObject& button = _rect_btn_buy_main_events->object();
  // A quick second turn can cut the button's slide or punch short, so its scale and place are
  // reset before it slides in again from x 120 to -315.
  KillTweensOn(button);
  button.SetLocalScale({1, 1, 1});
  _rect_btn_buy_main_events->SetAnchoredPosition({120, 50});
  SlideTo(*_rect_btn_buy_main_events, {-315, 50}, 0.5f).With(Ease::OutBack).OnEnd([&button] {
    PunchScale(button, {0, 0.1f, 0}, 5, 1, 1).RealTime();
  });
}

void UIPanel_CashShop::RollingMainEventItem() {
  const auto pages = std::ssize(TableManager::GetMainEventItems_InDuration());
  // Of three pages the turn goes 0, 1, 2 and back to 0. An index left beyond a list that has
  // shrunk also returns to 0.
  if (pages > 0) TurnBannerTo(_current_main_event + 1 < pages ? _current_main_event + 1 : 0);
}

void UIPanel_CashShop::OnClick_ShowMainEventItems(int32_t idx) {
  PlayButtonSound();
  // Stopping the timer keeps the page the player chose in view; SetMainEventItems starts the
  // turning again.
  _rolling.Stop();
  TurnBannerTo(idx);
}

void UIPanel_CashShop::OnClick_ShowMainEventItemInfo() {
  _rolling.Stop();
  if (const auto event = CurrentMainEvent()) DescribeProduct(event->id);
}
