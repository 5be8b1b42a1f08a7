/*
 * Runs a lobby's store, with the currency, prices and server calls taken from GetTerms. Show
 * empties the page and loads the stock, and RefreshItems then fills the rows and picks the free or
 * the paid refresh button. While the free refresh is not yet due, a countdown runs that ends by
 * calling RefreshItems again. A tap on an offer goes from the row up to Buy, and the bags and the
 * row change only after the server has agreed.
 */
#include "ui/stages/lobby/UILobbyExchange.h"

#include "data/PlayedHero.h"
#include "data/lookups/Items.h"
#include "data/tables/TableManager.h"
#include "game/commands/Command.h"
#include "game/commands/account/CharacterCommands.h"
#include "game/commands/social/MailCommands.h"
#include "game/items/ItemTool.h"
#include "game/items/inventory/Inventory.h"
#include "records/Player.h"
#include "records/Pvp.h"
#include "ui/framework/Screens.h"
#include "ui/hero/HeroScreens.h"
#include "ui/items/ItemScreens.h"
#include "ui/stages/lobby/Lobby.h"

OPERATIONS(UILobbyGood, OnClick_Item);
OPERATIONS(UILobbyExchange, OnClick_RefreshForce, OnClick_RefreshForceFree);

// ---- An offer ----

void UILobbyGood::UpdateTicketItem(std::shared_ptr<DBGame_tb_raid_store> good) {
  _good = std::move(good);
  ItemTool::SetItemIcon(nullptr, _img_need_item_icon.get(), _good->need_item_id);
  _text_need_item_count->SetText(Lobby::Grouped(_good->need_item_count));
  _reward->Init(ItemScreens::MakePreviewSlot(_good->reward_item_id, _good->reward_item_count),
                {.type = SlotType::Reward});
  _text_reward_item_name->SetText(TableManager::GetItemName(_good->reward_item_id));

  const auto* item = ItemTool::FindItem(_good->reward_item_id);
  // An item that shows stars has at least one, even at level 0. With 3, the loop lights the first
  // three and switches the rest off.
  int32_t stars = item && HasStars(_good->reward_item_id) ? std::max(item->_equip_level, 1) : 0;
  for (const auto& star : _grades) star->SetActive(stars-- > 0);
  UpdateSoldOut();
}

void UILobbyGood::UpdateSoldOut() {
  _btn_buy->SetActive(!_good->soldout);
  _go_soldout->SetActive(_good->soldout);
}

void UILobbyGood::ShowAnim(float delay, std::function<void()> fill) {
  constexpr float kSeconds = 0.2f;
  // The delay counts once for each slide. A visible row with 0.3 waits 0.3 seconds, leaves in 0.2,
  // waits 0.3 again and comes in within 0.2.
  const auto come_in = [this, delay, fill] {
    fill();
    object().SetActive(true);
    LocalMoveXTo(*_wrapper, 0, kSeconds).From(Lobby::kScreenWidth).Delay(delay).RealTime();
  };
  KillTweens(*_wrapper);
  if (!object().IsActive()) return come_in();
  LocalMoveXTo(*_wrapper, -Lobby::kScreenWidth, kSeconds).With(Ease::InQuad).Delay(delay).RealTime().OnEnd(come_in);
}

void UILobbyGood::OnClick_Item() {
  PlayButtonSound();
  // The row must stand below its store in the scene, since the parent is used unchecked.
  object().GetComponentInParent<UILobbyExchange>()->Buy(*this);
}

// ---- The store ----

const WebClientController::Records<DBGame_tb_raid_store>& UILobbyExchange::Stock() const {
  return TheHero().*GetTerms().stock;
}

void UILobbyExchange::Show() {
  object().SetActive(true);
  _countdown.Stop();
  UpdateMyTicketCount();
  _btn_refrehs_free->object().SetActive(false);
  _btn_refrehs_nofree->object().SetActive(false);
  _text_refresh_remainsec->SetText("");
  // With the rows switched off, ShowAnim skips the slide out, and the goods of an earlier visit
  // are not seen.
  for (const auto& row : _goods) row->object().SetActive(false);
  // Reroll may have left the buttons locked if the page was closed before they were released.
  _btn_refrehs_free->interactable = _btn_refrehs_nofree->interactable = true;
  GetTerms().load(Bind(this, [this](bool) { RefreshItems(); }));
}

void UILobbyExchange::UpdateMyTicketCount() {
  const int32_t currency = GetTerms().currency;
  ItemTool::SetItemIcon(nullptr, _img_ticket.get(), currency);
  _text_ticket->SetText(Lobby::Grouped(Inventory::Instance().GetItemCountInInventory(currency)));
}

void UILobbyExchange::RefreshItems() {
  const auto& stock = Stock();
  // The answer may come after the page was closed. An empty stock must stop here too, as front()
  // needs a good.
  if (stock.empty() || !object().IsActiveInScene()) return;
  const Terms terms = GetTerms();
  // The first good's time stands for the whole stock: 0 shows the free button, 90 the paid one
  // with a countdown.
  const int32_t until_free = stock.front()->free_refresh_remainsec;
  _btn_refrehs_free->object().SetActive(until_free < 1);
  _btn_refrehs_nofree->object().SetActive(until_free > 0);
  _text_refresh_need_item_count->SetText(std::to_string(terms.refresh_price));
  _text_refresh_remainsec->SetText("");
  // The old countdown must end first, or two would write to the same text.
  _countdown.Stop();
  if (until_free > 0) _countdown = StartRoutine(CORefreshRemainSeconds(until_free));

  for (size_t i = 0; i < _goods.size(); ++i) {
    UILobbyGood* row = _goods[i].get();
    if (i >= stock.size()) {
      row->object().SetActive(false);
      continue;
    }
    // The third row starts after 0.2 seconds. The lambda holds its own good, because it may run
    // after the stock has changed.
    row->ShowAnim(static_cast<float>(i) * 0.1f, [row, good = stock[i]] { row->UpdateTicketItem(good); });
  }
}

Task<> UILobbyExchange::CORefreshRemainSeconds(int32_t seconds) {
  for (; seconds > 0; --seconds) {
    _text_refresh_remainsec->SetText(GetTerms().countdown_text(seconds));
    co_await engine::RealSeconds(1);
  }
  // RefreshItems reads this time from the stock, so it has to be 0 there for the free button to
  // appear.
  for (const auto& good : Stock()) good->free_refresh_remainsec = 0;
  // Letting go of the job first matters: RefreshItems stops _countdown, which would be the very
  // routine that is calling it.
  _countdown = {};
  RefreshItems();
}

void UILobbyExchange::OnClick_RefreshForce() {
  PlayButtonSound();
  const int32_t price = GetTerms().refresh_price;
  if (Lobby::CheckSoulStones(price))
    AskThen(TableManager::GetString(236044 /* New goods for {0} soul stones? */, price),
            Bind(this, &UILobbyExchange::Reroll));
}

void UILobbyExchange::OnClick_RefreshForceFree() {
  PlayButtonSound();
  Reroll();
}

void UILobbyExchange::Reroll() {
  // Both buttons lock until the answer is in, so a second tap can't ask for another renewal.
  _btn_refrehs_free->interactable = _btn_refrehs_nofree->interactable = false;
  GetTerms().refresh(Bind(this, [this](bool renewed) {
    // A refusal keeps the goods on show, but the buttons are released either way.
    if (renewed) RefreshItems();
    ResetRefreshButtons();
  }));
}

void UILobbyExchange::ResetRefreshButtons() {
  // The pulse waits a second, and its start is what makes the button usable again.
  for (Button* button : {_btn_refrehs_free.get(), _btn_refrehs_nofree.get()})
    HeroScreens::Pulse(button->object(), 0.1f, 0.5f, 5).Delay(1).OnStart([button] { button->interactable = true; });
}

void UILobbyExchange::Buy(UILobbyGood& row) {
  // This copy keeps the good that was paid for, even if the row is given another one before the
  // answer comes.
  const auto good = row.Good();
  if (!Lobby::CheckItems(good->need_item_id, good->need_item_count)) return;
  GetTerms().buy(good->id, Bind(this, [this, row = &row, good](bool bought) {
                   if (bought) OnBought(*row, *good);
                 }));
}

void UILobbyExchange::OnBought(UILobbyGood& row, DBGame_tb_raid_store& good) {
  // The price is taken from the bags here, so the count is right at once and need not wait for the
  // reload below.
  Inventory::Instance().ReduceInvenItem(good.need_item_id, good.need_item_count);
  UpdateMyTicketCount();
  Lobby::Hop(*_rect_my_ticket, 1);
  good.soldout = true;
  row.UpdateSoldOut();
  Tell(726 /* Thank you! Come again! */);
  // Gold is added to the hero directly, without a reload. Any other good has the belongings loaded
  // anew, and then the ticket count is written again.
  if (good.reward_item_id != ItemId::kGold) {
    WebClientController::ReloadBelongings(Bind(this, [this](bool) { UpdateMyTicketCount(); }));
    return WebClientController::TellOfNewLetters();  // what takes no slot comes by mail
  }
  WebClientController::ShowChange({.gold = good.reward_item_count});
  TheHero().AddGold(good.reward_item_count);
}
