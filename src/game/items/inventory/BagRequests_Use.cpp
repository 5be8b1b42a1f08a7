// Using items, and what it takes to handle cursed equipment.
#include "app/scenes/Scenes.h"
#include "core/EditorDebug.h"
#include "data/lookups/Prices.h"
#include "data/lookups/Rows.h"
#include "engine/storage/Preferences.h"
#include "game/commands/account/StatCommands.h"
#include "game/commands/items/ItemCommands.h"
#include "game/hero/Revival.h"
#include "game/items/inventory/InventoryRequests.h"
#include "net/http/WebClient.h"
#include "tables/Buff.h"
#include "ui/framework/Screens.h"
#include "ui/framework/UIManager.h"
#include "ui/framework/UIOneLineNotice.h"
#include "ui/hud/UIPanel_Log.h"
#include "ui/items/UIPanel_UsingBox.h"

using namespace engine;
using namespace InventoryRequests;

namespace {

// Spends items from the hero's bags and picks the handling by kind of item. RequestPacket_UseItem
// by key splits a count over the matching slots and hands each share to the overload for one slot,
// which branches into gift boxes, feathers, name scrolls, boosts and plain consumables. Outside
// the tutorial the branches differ in when the bags change: consumables are taken out at once and
// may be put back after a refusal, while gift boxes, feathers and boosts wait for the server's
// yes. CheckCursed guards work on cursed equipment and spends a curse breaker by the same route.
constexpr int32_t kCurseBreaker = 7013;
constexpr char kUseCurseBreakerUnasked[] = "no_ask_2130";

bool IsNameScroll(int32_t key) { return std::ranges::count(Prices::kNewName, key) > 0; }

// ---- Gift boxes ----

// Shows what the server has put into purse and bags, and gives all of it, also what comes by mail.
std::vector<std::shared_ptr<ItemInfoEx>> ReceiveGifts(const ValueList& entries) {
  std::vector<std::shared_ptr<ItemInfoEx>> gifts;
  for (const Value& entry : entries) {
    const Reply gift(entry.Map());
    const int32_t count = gift.Int("item_count");
    const auto item = ItemTool::CreateItem(gift.Int("item_id"), gift.Map("item_options").As<DBGame_tb_item_option>());
    if (!item) continue;
    // Only entries marked 1 go into the bags here, the rest are merely listed for the panel. With
    // marks 1, 1 and 0, two items are received and three are shown.
    if (gift.Int("insert_inven") == 1) {
      Receive(item, count, gift.Int("vested") != 0);
      Inventory::Instance().AlertCollection(item->Key(), count, item->Type());
    }
    gifts.push_back(std::make_shared<ItemInfoEx>(item->Key(), count));
  }
  return gifts;
}

void ShowGifts(UIPanel_UsingBox& panel, std::vector<std::shared_ptr<ItemInfoEx>> gifts, int32_t count_mail) {
  // With nothing to show the panel closes and no mail notice follows. Otherwise the notice waits
  // until the player has closed the panel.
  if (gifts.empty()) {
    EditorDebug::Log("No Items IN GIFTBOX");
    return panel.HideForce();
  }
  panel._items = std::move(gifts);
  if (count_mail > 0) panel.AfterClose(UIOneLineNotice::Noti_Received_Mailitem);
}

// One box, however many were asked for. It waits for all earlier requests, so that both sides see the same free slots.
Task<> OpenGiftBox(Unowned, std::shared_ptr<Slot_Inven> slot, Pending pending) {
  // Taken before the first co_await, because the slot may change while the panel loads.
  const Stack box(*slot);
  Ref<UIPanel_UsingBox> panel;
  if (UIManager* ui = UIManager::Instance())
    panel = co_await ui->GetPanel<UIPanel_UsingBox>(EUIPanelType::Panel_UsingBox);
  // The panel may be missing. The box is opened all the same, just without the show, so each later
  // use of the panel tests it again.
  if (panel) {
    panel->_box_item_key = box.key;
    panel->_items.clear();
    panel->Show();
  }
  WebClient::Instance().WaitForTaskAllDone([=] {
    Item_UseGiftBox(*slot, [pending, box, panel](bool is_opened, const ValueList& entries, int32_t count_mail) {
      if (panel) is_opened ? panel->DoProgress() : panel->HideForce();
      if (!is_opened) return;
      // The box goes first, so that a place it leaves can already take one of the gifts.
      box.Reduce(1);
      auto gifts = ReceiveGifts(entries);
      if (panel) ShowGifts(*panel, std::move(gifts), count_mail);
      TellChanged();
    });
  });
}

// ---- All else ----

void UseWithConsent(const Stack& stack, int32_t count, std::function<void(bool)> onResult, const Pending& pending) {
  const auto on_reply = [pending, stack, count, onResult](bool agreed) {
    if (agreed) {
      stack.Reduce(count);
      TellChanged();
    }
    Call(onResult, agreed);
  };
  Item_use(stack.id, stack.key, count, on_reply, true);
}

void LoadBuffOfBoost(int32_t key) {
  const auto* boost = RowOf<Table_Item_Buffs>(key);
  if (!boost) return;
  // The buff's row is looked up before the request and kept for the answer. The answer's bool is
  // ignored: the broadcast goes out either way.
  const auto on_loaded = [buff = Table_Buff::GetItem(boost->_buff_id)](bool) {
    if (buff && buff->_type == EBufType::Bf_AutoPotion) OpenPanel(EUIPanelType::Panel_AskEnableAutoPotion);
    Handler::Broadcast(Msg::OnReceivedBuffs());
  };
  GetPlayerBuff(boost->_buff_id, on_loaded, true);
}

// What the hero says of it.
int32_t WordsWhenUsed(EItemType type) {
  if (type == EItemType::Food) return 190 /* {0}... delicious! */;
  return type == EItemType::Potion ? 191 /* {0}... down in one! */ : 260020 /* {0}, do your work! */;
}

void UseBoost(const Stack& stack, int32_t count, const Pending& pending) {
  const auto on_reply = [pending, stack, count](bool agreed) {
    if (!agreed) return;
    Tell(TableManager::GetString(192 /* Used {0} x {1} */, TableManager::GetItemName(stack.key), count));
    LoadBuffOfBoost(stack.key);
    if (!ItemTool::IsFoodOrPotion(stack.key)) stack.Reduce(count);
    TellChanged();
  };
  Item_use(stack.id, stack.key, count, on_reply, true);
  // Goes out as soon as the request is sent, without waiting for the answer. The stack and the
  // notice change only in on_reply.
  Handler::Broadcast(Msg::OnUsedItem(stack.key));
}

// A fight does not wait for the server.
void UseAtOnce(Slot_Inven& slot, int32_t count) {
  // Read before the reduction, which may leave the slot without an item to ask.
  const int32_t key = slot.ItemKey();
  Inventory::Instance().ReduceInvenItem(slot, count);
  Handler::Broadcast(Msg::OnUsedItem(key));
  TellChanged();
}

// After a refusal it comes back, unless it has been eaten or drunk.
void UseConsumable(const std::shared_ptr<Slot_Inven>& slot, int32_t count, const Pending& pending) {
  // The Stack is copied here, before UseAtOnce below takes the items out, so a refusal still knows
  // what to give back. The min keeps that to what was there: 5 asked from a stack of 3 returns 3.
  const auto on_reply = [pending, slot, stack = Stack(*slot), count](bool agreed) {
    Inventory& inventory = Inventory::Instance();
    if (agreed || ItemTool::IsFoodOrPotion(stack.key)) return;
    if (!inventory.InsertAllItemToInventory_ToTarget(stack.item, std::min(count, stack.count), stack.vested, *slot))
      Reload();
    TellChanged();
  };
  if (slot->_itemInfo->Type() == EItemType::Scroll)
    Item_use_scroll(slot->_id, count, 0, on_reply);
  else
    Item_use(slot->_id, slot->ItemKey(), count, on_reply);
  // Must stay behind the request, which reads id and key from the slot while it is still full.
  UseAtOnce(*slot, count);
}

void BreakCurse(const std::function<void()>& then) {
  Inventory& inventory = Inventory::Instance();
  // The request goes through the ordinary use of an item, and `then` runs right after it without
  // waiting for the server's answer.
  inventory.RequestPacket_UseItem(kCurseBreaker, 1);
  Tell(TableManager::GetString(2140 /* Curse breakers left: {0} */, inventory.GetItemCountInInventory(kCurseBreaker)));
  Call(then);
}

}  // namespace

void BagRequests::RequestPacket_UseItem(int32_t itemKey, int32_t count, std::function<void(bool)> onResult) {
  if (RefusesRequests()) return;
  // Slots are drained in bag order: a count of 5 over stacks of 3 and 4 takes 3, then 2. If the
  // bags hold less than asked, what is there is used and the remainder is dropped silently.
  for (const auto& slot : GetInvenItemSlotsAll(itemKey)) {
    if (count <= 0) return;
    const int32_t share = std::min(count, slot->_item_count);
    count -= share;
    RequestPacket_UseItem(slot, share, onResult);
  }
}

Job<> BagRequests::RequestPacket_UseItem(SlotPointer slot, int32_t count, std::function<void(bool)> onResult) {
  const auto in_bag = std::dynamic_pointer_cast<Slot_Inven>(slot);
  // A refused call returns a finished job and never calls onResult. The count is not compared with
  // the stack here; the overload by key has already capped its share.
  if (RefusesRequests() || !in_bag || !in_bag->_itemInfo || in_bag->_item_count == 0 || count < 1) return Finished();

  const Pending pending;
  const Stack stack(*in_bag);
  // Comes before all other kinds: in the tutorial any item is simply taken out of the bag, and no
  // request is sent from here.
  if (Scene_Base::Is<Scene_Tutorial>()) {
    UseAtOnce(*in_bag, count);
  } else if (ItemTool::IsGiftBox(stack.key)) {
    Start(OpenGiftBox({}, in_bag, pending));
  } else if (Revival::IsFeather(stack.key)) {
    UseWithConsent(stack, count, std::move(onResult), pending);
  } else if (IsNameScroll(stack.key)) {
    // Only opens the panel. The scroll is not spent here.
    OpenPanel(EUIPanelType::Panel_ChangeName);
  } else {
    UIPanel_Log::Monologue(TableManager::GetString(WordsWhenUsed(stack.item->Type()), stack.NameAsObject()));
    ItemTool::IsBoostItem(stack.key) ? UseBoost(stack, count, pending) : UseConsumable(in_bag, count, pending);
  }
  return pending;
}

// ---- Curses ----

bool BagRequests::CheckCursed(const ItemInfo* iteminfo, std::function<void()> callback) {
  // False means the item is not cursed and the callback has already run. True means the caller
  // must not go on by itself: the callback follows once a breaker is used, or never if there is
  // none or the player declines.
  if (!IsCursed(iteminfo)) {
    Call(callback);
    return false;
  }
  Preferences& preferences = engine().Get<Preferences>();
  const auto on_answer = [&preferences, callback](bool confirmed, bool never_ask_again) {
    if (!confirmed) return;
    // The tick counts only together with a yes, so declining with the box ticked will ask again
    // next time.
    if (never_ask_again) {
      preferences.SetInt(kUseCurseBreakerUnasked, 1);
      preferences.Save();
    }
    BreakCurse(callback);
  };
  // Checked before the saved answer, so a player who is no longer asked still hears that the
  // breakers have run out.
  if (GetItemCountInInventory(kCurseBreaker) < 1) {
    Tell(2132 /* You need a curse breaker */);
  } else if (preferences.GetInt(kUseCurseBreakerUnasked) == 1) {
    BreakCurse(callback);
  } else if (UIManager* ui = UIManager::Instance()) {
    ui->ShowMessageBoxWithCheckbox(TableManager::GetString(2130 /* Use a curse breaker on it? */),
                                   TableManager::GetString(1485 /* Don't ask again */), EMessageBoxType::ConfirmCancel,
                                   on_answer);
  }
  return true;
}

bool BagRequests::IsCursed(const ItemInfo* iteminfo) {
  // Null and anything that is not equipment count as not cursed.
  const EquipInfo* equip = iteminfo ? iteminfo->As<EquipInfo>() : nullptr;
  return equip && equip->_cursed != 0;
}

bool BagRequests::IsUpgrade(const Slot* slot) { return slot && slot->Equip() && slot->Equip()->_transferable; }
