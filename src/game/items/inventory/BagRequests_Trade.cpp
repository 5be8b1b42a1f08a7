// Selling, buying and throwing away. The bags change only once the server has agreed.
#include "app/sound/GameSoundManager.h"
#include "core/EditorDebug.h"
#include "data/PlayedHero.h"
#include "data/lookups/Items.h"
#include "data/lookups/Quests.h"
#include "game/commands/items/ItemCommands.h"
#include "game/commands/items/StoreCommands.h"
#include "game/items/inventory/InventoryRequests.h"
#include "net/http/WebClient.h"
#include "ui/framework/Screens.h"
#include "ui/framework/UIManager.h"
#include "ui/framework/UIOneLineNotice.h"

using namespace engine;
using namespace InventoryRequests;

namespace {

// ---- Selling and buying ----

bool MaySell(const Slot* slot, int32_t count, StorePermission permission) {
  constexpr int32_t kLevelToSellBooks = 3;
  if (permission != StorePermission::All && permission != StorePermission::SellOnly) {
    Tell(193 /* This shop doesn't buy anything */);
    return false;
  }
  if (!slot || slot->ItemKey() == 0 || slot->_item_count < count || count < 1) return false;
  if (!slot->As<Slot_Inven>()) {
    EditorDebug::LogError("내 인벤에 있는 아이템을 파는 함수다.");  // this sells what lies in the hero's own bags
    return false;
  }
  if (slot->_itemInfo->Type() == EItemType::SkillBook && TheHero().stat->level < kLevelToSellBooks) {
    Tell(195 /* Keep your skill books for now */);
    return false;
  }
  return true;
}

bool MayBuy(StorePermission permission) {
  const bool sells = permission == StorePermission::All || permission == StorePermission::BuyOnly;
  if (!sells) Tell(196 /* This shop isn't selling anything */);
  return sells;
}

// The merchant's own goods never run out. What is bought up leaves an empty place.
void ReduceStock(Slot_Store& product, int32_t count) {
  if (product._store_type == EStoreType::Consumable_items) return;
  product._item_count -= count;
  product._remain -= count;
  if (product._remain < 1) product.Empty();
}

void TakePurchase(const Reply& purchase, Slot_Store& product, int32_t count, const Slot* target) {
  if (!purchase) return EditorDebug::LogError("어디갔니 inventory");          // where are the bags?
  if (purchase.Code() < 1) return EditorDebug::LogError("구매 결과값 이상");  // a strange answer to a purchase
  const std::shared_ptr<ItemInfo> item = Stack(product).CopyOfItem();
  ReduceStock(product, count);
  BookGold(-purchase.Int64("price"));
  if (!target) return Receive(item, count, false);
  if (!Inventory::Instance().InsertAllItemToInventory_ToTarget(item, count, false, *target)) Reload();
}

void OnPurchaseReply(const Reply& reply, Slot_Store& product, int32_t count, const Slot* target) {
  // The tutorial waits for its potion, and takes any purchase for it.
  constexpr int32_t kAnnouncedItem = 1001;
  if (reply.Has("result")) {
    TakePurchase(reply.Result().Map("inventory"), product, count, target);
    TellChanged();
    Handler::Broadcast(Msg::OnItemBuy(kAnnouncedItem));
  } else if (!reply || reply.Has("error")) {
    if (reply) EditorDebug::Log("the store refuses with " + reply.Text("error"));
    TellRefusal(reply.Int("error"),
                {{-1, 198 /* No longer for sale */},
                 {-2, 199 /* Sold out */},
                 {-3, 200 /* Not enough gold */},
                 {-4, 201 /* Your bags are full */}},
                202 /* That didn't work */);
  }
}

// The command does all that follows from it.
template <class Command>
Job<> BuyFromPlayerShop(std::shared_ptr<Slot_Store> product, int32_t count, Command buy) {
  if (!product) return Finished();
  if (product->_item_count < count) {
    Tell(203 /* There aren't that many */);
    return Finished();
  }
  if (!MayBuy(Inventory::Instance()._storePermission)) return Finished();
  PlaySound(sound::UI_Store_Done_Buy);
  const Pending pending;
  WebClient::Instance().WaitForTaskAllDone([=] { buy(*product, count, [pending](bool) {}); });
  return pending;
}

// ---- Throwing away ----

// The text that says why not, or 0.
int32_t RefusalToDiscard(const ItemInfo* item) {
  using enum EItemType;
  switch (item ? item->Type() : None) {
    case None:
    case Gold:
    case Soul:
    case Skin:
    case GiftBox:
    case BonusCash: return 221 /* This can't be thrown away */;
    case Quest: return item->Key() == ItemId::kSnowflake ? 0 : 220 /* A quest item can't be thrown away */;
    default: return 0;
  }
}

enum class Riddance { Discard, SoldOutside };

void SendRiddance(const Stack& stack, Riddance riddance, std::function<void()> finish) {
  const auto command = riddance == Riddance::Discard ? Item_Discard : Item_RemoveSoldItem;
  command(stack.id, stack.count, [=](bool is_gone) {
    if (is_gone) {
      if (riddance == Riddance::Discard)
        Tell(TableManager::GetString(223 /* You threw away {0} */, stack.NameAsObject()));
      stack.Remove(stack.count);
      TellChanged();
    } else {
      Tell(224 /* It can't be thrown away right now */);
    }
    finish();
  });
}

Job<> GetRidOf(std::shared_ptr<Slot> slot, Riddance riddance, std::function<void()> finish_callback) {
  if (!slot || !slot->As<Slot_Inven>()) {
    EditorDebug::LogError("인벤 아이템만 폐기 가능");  // only what lies in the bags can be thrown away
    return Finished();
  }
  const Pending pending;
  const auto finish = [pending, finish_callback] { Call(finish_callback); };
  // By the time of the answer something else may lie there.
  const auto go_on = [=, item = slot->_itemInfo](bool confirmed) {
    confirmed && slot->_itemInfo == item ? SendRiddance(Stack(*slot), riddance, finish) : finish();
  };
  if (const int32_t refusal = RefusalToDiscard(slot->_itemInfo.get())) {
    Tell(refusal);
    finish();
  } else if (IsNeededByQuest(TheHero(), slot->ItemKey())) {
    UIManager::PopupMessageBox(TableManager::GetString(222 /* You still need this for a quest */),
                               EMessageBoxType::ConfirmCancel, go_on);
  } else {
    go_on(true);
  }
  return pending;
}

Job<> FinishedAfter(const std::function<void()>& callback) {
  Call(callback);
  return Finished();
}

}  // namespace

Job<> BagRequests::RequestPacket_SellMyInventory(SlotPointer slot, int32_t count, std::function<void()> callback) {
  if (RefusesRequests() || !MaySell(slot.get(), count, _storePermission)) return FinishedAfter(callback);
  GameSoundManager::Instance().PlaySFX(sound::UI_Store_Done_Sell);
  const Pending pending;
  SellItemInStore(slot->_id, slot->ItemKey(), count, [pending, stack = Stack(*slot), count, callback](int32_t gold) {
    if (gold < 1) return;
    UIOneLineNotice::Spawn_CollectingGoldNotice(gold);
    BookGold(gold);
    stack.Remove(count);
    TellChanged();
    Call(callback);
  });
  return pending;
}

Job<> BagRequests::RequestPacket_BuyStoreItem(SlotPointer slot, int32_t count, SlotPointer target_slot) {
  if (target_slot && (!target_slot->As<Slot_Inven>() || target_slot->_itemInfo || target_slot->_item_count > 0))
    target_slot = nullptr;
  if (RefusesRequests() || !MayBuy(_storePermission)) return Finished();
  const auto product = std::dynamic_pointer_cast<Slot_Store>(slot);
  if (!product) {
    EditorDebug::LogError("상점에서 파는 아이템을 사는 함수다");  // this buys what a shop sells
    return Finished();
  }
  GameSoundManager::Instance().PlaySFX(sound::UI_Store_Done_Buy);
  const Pending pending;
  WebClient::Instance().WaitForTaskAllDone([=] {
    BuyItemInStore(*product, count, target_slot.get(),
                   [pending, product, count, target_slot](const ValueMap* reply, int32_t) {
                     OnPurchaseReply(Reply(reply), *product, count, target_slot.get());
                   });
  });
  return pending;
}

Job<> BagRequests::RequestPacket_BuyPlayerShopItemWeapon(std::shared_ptr<Slot_Store> store_item,
                                                         int32_t trade_item_count) {
  return RefusesRequests() ? Finished() : BuyFromPlayerShop(store_item, trade_item_count, BuyItemInPlayerShopWeapons);
}

Job<> BagRequests::RequestPacket_BuyPlayerShopItemDefense(std::shared_ptr<Slot_Store> store_item,
                                                          int32_t trade_item_count) {
  return RefusesRequests() ? Finished() : BuyFromPlayerShop(store_item, trade_item_count, BuyItemInPlayerShopDefense);
}

Job<> BagRequests::RequestPacket_DiscardItem(SlotPointer slot, std::function<void()> finish_callback) {
  return RefusesRequests() ? FinishedAfter(finish_callback) : GetRidOf(slot, Riddance::Discard, finish_callback);
}

Job<> BagRequests::RequestPacket_RemoveSoldItem(SlotPointer slot, std::function<void()> finish_callback) {
  return RefusesRequests() ? FinishedAfter(finish_callback) : GetRidOf(slot, Riddance::SoldOutside, finish_callback);
}
