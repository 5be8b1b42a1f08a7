// What the cash shop does when a product is tapped.
#include "core/Analytics.h"
#include "core/EditorDebug.h"
#include "data/PlayedHero.h"
#include "data/lookups/Items.h"
#include "game/commands/account/TutorialCommands.h"
#include "game/commands/rewards/AdCommands.h"
#include "game/shop/ADManagerWrapper.h"
#include "game/shop/InAppManager.h"
#include "records/Account.h"
#include "records/Player.h"
#include "records/Shop.h"
#include "ui/framework/Screens.h"
#include "ui/framework/UIOneLineNotice.h"
#include "ui/items/ItemScreens.h"
#include "ui/shop/UIPanel_CashShop.h"
#include "ui/shop/results/UIPanel_CashShopItem_PurchasedResult.h"

using engine::Format;

void UIPanel_CashShop::BuyBasicItem(const CashShopItem& item, bool is_free) {
  // A draw may have become free since its tile was filled.
  if (is_free || InAppManager::IsFreeDrawDue(item._product_id)) {
    // The free mark is put back on the tile if the draw doesn't go through. Only the key is kept,
    // as the item is a reference that need not outlive this call, and the tile is looked up again
    // when the result comes.
    const auto stays_free = Bind(this, [this, key = item._key](InAppManager::PurchasedResult result) {
      for (UICashShopBasicItem* cell : object().GetComponentsInChildren<UICashShopBasicItem>(true))
        if (cell->GetKey() == key && result != InAppManager::PurchasedResult::Success) cell->SetFree(true);
    });
    return InAppManager::Instance().ExcutePurchase(item, true, stays_free);
  }
  // A price of 0 means that currency isn't asked for. At a price of 300, a balance of 299 is
  // refused here and 300 goes on to the purchase.
  if (item._price_soul > 0 && TheAccount().Cash() < item._price_soul) return Tell(447 /* Not enough soul stones */);
  if (item._price_gold > 0 && TheHero().gold < item._price_gold) return Tell(207 /* Not enough gold */);
  InAppManager::Instance().ExcutePurchase(item, false);
}

void UIPanel_CashShop::BuyEventItem(const CashShopItem& item, bool is_free) {
  InAppManager::Instance().ExcutePurchase(item, is_free);
}

void UIPanel_CashShop::OnClick_BuyMainEventItem() {
  PlayButtonSound();
  // Having no events is an ordinary case and ends quietly, while an index outside a list that has
  // events is logged below.
  if (TableManager::GetMainEventItems_InDuration().empty()) return;
  const auto event = CurrentMainEvent();
  if (!event) return EditorDebug::LogError("current main event id is wrong." + std::to_string(_current_main_event));
  EditorDebug::Log("item.product_id = " + event->product_id);
  // The product comes from the table's row, but its remaining time and picture come from the
  // running event.
  if (const auto* row = Table_CashShop_MainEvent::GetItem(event->id))
    BuyEventItem(CashShopItem(*row, event->remains_start, event->remains_finish, event->texture), false);
}

// ---- Gifts for watching a film ----

void UIPanel_CashShop::SetFreeItems() {
  WebClientController::FreeItemWithAd_Get(Bind(this, [this](const auto& offers) {
    for (const auto& offer : offers) ShowFreeItem(offer->free_id, offer->remains);
  }));
}

// The key serves both as the table's key and as the tile's index, so the order of
// _item_free_with_ad must agree with the table. With three tiles, key 2 fills the last one and key
// 3 is skipped.
void UIPanel_CashShop::ShowFreeItem(int32_t key, int32_t remains) {
  const auto* row = Table_CashShop_FreeWithAD::GetItem(key);
  if (!row || key < 0 || key >= std::ssize(_item_free_with_ad)) return;
  UICashShopBasicItem& cell = *_item_free_with_ad[key];
  cell.object().SetActive(true);
  // A positive remains locks the tile; at 0 it is open to a tap.
  cell.SetLock(remains > 0);
  cell.SetItem(row, remains, false);
}

// A claim runs through three answers: the check, the film and the claim itself.
// _claiming_free_item stays true from the tap until one of them ends the run, so a tap in between
// gets only the notice.
void UIPanel_CashShop::ClaimFreeItemWithAd(const CashShopItem& item) {
  constexpr int32_t kNotNow = 128;
  // The exchange sets the flag and returns its old value in one step, so a first tap passes and a
  // second one is turned away without clearing the flag.
  if (std::exchange(_claiming_free_item, true)) return Tell(kNotNow);
  const int32_t key = item._key;
  // The callbacks are written in the reverse of the order they run in, because each must exist
  // before the one that hands it on: checked runs first, then watched.
  const auto watched = Bind(this, [this, key](const std::string& reward, int32_t value) {
    // An empty reward or a value of 0 means nothing was earned, so the flag is released and the
    // player can try again.
    _claiming_free_item = !reward.empty() && value > 0;
    if (_claiming_free_item) OnWatchedForFreeItem(key);
  });
  const auto checked = Bind(this, [this, key, watched](bool may_claim) {
    _claiming_free_item = may_claim;
    if (!may_claim) return Tell(kNotNow);
    Analytics::LogEvent(Format("cashshop_adreward_request_{0}", key));
    ADManagerWrapper::Show(watched);
  });
  WebClientController::FreeItemWithAd_Check(key, checked);
}

void UIPanel_CashShop::OnWatchedForFreeItem(int32_t key) {
  const auto claimed = Bind(this, [this, key](bool is_claimed, int32_t remains) {
    // The flag is released on either answer, since this is the last step of the run.
    _claiming_free_item = false;
    if (!is_claimed) {
      Tell(113 /* Something went wrong */);
      // After a failure all offers are fetched again, so the tiles show what can be claimed now. A
      // success needs only its own tile redrawn, with the remains from the answer.
      return SetFreeItems();
    }
    UIOneLineNotice::Noti_Received_Mailitem();
    ShowFreeItem(key, remains);
    Analytics::LogEvent(Format("cashshop_adreward_claim_{0}", key));
  });
  WebClientController::FreeItemWithAd_Claim(key, claimed);
}

// ---- The tutorial's gift ----

void UIPanel_CashShop::GetFreeCashForTutorial() {
  using Result = UIPanel_CashShopItem_PurchasedResult;
  // The callback holds nothing of the shop, so it doesn't depend on this panel when the answer
  // comes.
  WebClientController::Tutorial_ClaimFreeCash([](bool is_given, int32_t) {
    if (!is_given) return;
    UsePanel<Result>(EUIPanelType::Panel_CashShopItem_PurchasedResult, [](Result& panel) {
      // The result panel expects purchase records, so one is made up for the gift. Its count is
      // written here and not read from the answer, so it must be kept equal to what is really
      // given.
      const auto gift = std::make_shared<DBGame_tb_data_purchased_item>();
      gift->item_id = ItemId::kSoulStone;
      gift->item_count = 500;
      panel.SetPurchasedItems("soul_7", {gift});
      panel.Show();
    });
  });
}
