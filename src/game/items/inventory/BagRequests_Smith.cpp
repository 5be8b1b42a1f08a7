// Reinforcing, grading up, repairing and identifying. The server rolls the dice; this only mirrors what it took and gave.
#include "core/Analytics.h"
#include "data/PlayedHero.h"
#include "data/lookups/Constants.h"
#include "data/records/ClearCounters.h"
#include "game/commands/items/ImprovementCommands.h"
#include "game/items/inventory/InventoryRequests.h"
#include "game/realtime/QvClient.h"
#include "records/Quest.h"
#include "ui/framework/Screens.h"

using namespace InventoryRequests;

namespace {

// How a reinforcing ended. With kProtected the item is neither replaced nor shattered.
// OnReinforceReply takes anything outside the range from kDestroyed to kProtected for a refusal,
// so these must stay in a row.
constexpr int32_t kDestroyed = 0, kReinforced = 1, kProtected = 2;
constexpr int32_t kSmithFailed = 232 /* The smith's fire went out */;

// A reply without a number in "result" must not pass for 0, which would mean that the item was
// destroyed.
int32_t OutcomeOf(const Reply& reply) { return reply.HasNumber("result") ? reply.Code() : Inventory::kNotAnswered; }

// They come as a map, or as its JSON text.
std::shared_ptr<DBGame_tb_item_option> OptionsIn(const Reply& reply) {
  // The result is never null, so callers may read reinforce_level right away.
  const auto options = reply.Map("item_options").As<DBGame_tb_item_option>();
  return options ? options : std::make_shared<DBGame_tb_item_option>(std::string_view(reply.Text("item_options")));
}

// Only the item in the slot is exchanged; its count and its binding stay. If no item can be made
// from the reply, the bags are reloaded instead.
void ReplaceItem(const Stack& stack, const Reply& reply) {
  const auto item = ItemTool::CreateItem(reply.Int("item_id"), OptionsIn(reply));
  if (!item) return Reload();
  if (Slot* slot = stack.Find()) slot->_itemInfo = item;
}

void Spend(ItemCount items) { Inventory::Instance().ReduceInvenItem(items.item_id, items.count); }

// ---- Reinforcing ----

void PayForStep(const ReinforceStep* step, const Stack& stack) {
  // The price depends on the item as it was when the request was sent. Without a step, or without
  // a price for it, nothing is booked.
  if (const auto gold = step ? ReinforceGold(*step, *stack.item->_baseInfo) : std::nullopt) BookGold(-*gold);
}

void SpendProtection(const ReinforceStep* step) {
  if (step) Spend({step->_break_prevention_id, step->_break_prevention_count});
}

void BoastOf(int32_t key, int32_t level) {
  if (QvClient* client = QvClient::Instance(); client && IsBoastLevel(level))
    client->WorldEvent_GetItemReinforceNotice(key, level, "reinforce", "");
}

// For the analysts and for the daily and weekly quests, whatever came of it.
void CountAttempt(int32_t level) {
  const char* event = level <= 5    ? "grow_weapon1_5"
                      : level == 6  ? "grow_weapon_awaken_6"
                      : level <= 10 ? "grow_weapon7_10"
                      : level == 11 ? "grow_weapon_awaken_11"
                                    : "grow_weapon11_15";
  // The choice above has no lower or upper end: level 0 would count as "grow_weapon1_5" and level
  // 16 as "grow_weapon11_15". Such levels are not logged, but the deed still counts for the
  // quests.
  if (level >= 1 && level <= 15) Analytics::LogEvent(event);
  CountDeed(TheHero(), Deed::Reinforcing);
}

void Shatter(const Stack& stack, int32_t level) {
  // Emptied first, so that the consolation can go into the slot that has just become free.
  if (Slot* slot = stack.Find()) slot->Empty();
  const ItemCount consolation = DestructionCompensation(stack.key, level);
  Inventory& inventory = Inventory::Instance();
  // Without room nothing is put into the bags here, and the player is pointed to the mailbox.
  if (!inventory.CheckInsertAllItemToInventory(consolation.item_id, consolation.count))
    return Tell(737 /* Some things are waiting in your mailbox */);
  inventory.InsertAllItemToInventory(ItemTool::CreateItem(consolation.item_id), consolation.count, false);
}

void NoticeReinforceRefusal(int32_t code) {
  // The codes -1 to -7 have seven texts in a row, starting at 225: -1 gives 225, -4 gives 225 + 4
  // - 1 = 228, and -7 gives 231.
  const int32_t text =
      code <= -1 && code >= -7
          ? 225 /* There is no such item, and six more */ - code - 1
          : TextOfRefusal(code, {{-8, 3061 /* It is sealed */}, {-9, 3062 /* It is bound */}}, kSmithFailed);
  Tell(text);
}

// After a failure the reply has the level that the item had before.
void OnReinforceReply(const Reply& reply, const Stack& stack, ItemCount scrolls, bool is_protected) {
  const int32_t outcome = OutcomeOf(reply), level = OptionsIn(reply)->reinforce_level;
  if (outcome == Inventory::kNotAnswered) return;
  // Comes before the check for refusals, so a refused attempt counts too; only a missing answer
  // doesn't.
  CountAttempt(level);
  // Code -11 shares the text of -9.
  if (outcome < kDestroyed || outcome > kProtected) return NoticeReinforceRefusal(outcome == -11 ? -9 : outcome);

  // The step that was tried is the one from the old level. Going from 4 to 5, a success reports 5
  // and a failure 4, and both must look up the step after 4 to charge the same.
  const ReinforceStep* step = NextReinforceStep(outcome == kReinforced ? level - 1 : level);
  PayForStep(step, stack);
  Spend(scrolls);
  // Protection is used up by a success as well, but not when the item was destroyed all the same.
  if (is_protected && outcome != kDestroyed) SpendProtection(step);
  if (outcome == kDestroyed) Shatter(stack, level);
  if (outcome == kReinforced) {
    ReplaceItem(stack, reply);
    BoastOf(stack.key, level);
  }
  TellChanged();
}

// Nothing is taken unless the grading up succeeded: then one piece of the sacrifice and the
// scrolls go. The reply has the new level, so the step is looked up one below it, and gold is
// booked only if that step has _merge set to 1.
void OnGradeUpReply(const Reply& reply, const Stack& stack, const Stack& sacrifice, ItemCount scrolls) {
  if (OutcomeOf(reply) == Inventory::kNotAnswered) return;
  if (!reply.IsSuccess()) return NoticeReinforceRefusal(reply.Code());
  const int32_t level = OptionsIn(reply)->reinforce_level;
  ReplaceItem(stack, reply);
  sacrifice.Reduce(1);
  Spend(scrolls);
  if (const ReinforceStep* step = NextReinforceStep(level - 1); step && step->_merge == 1) PayForStep(step, stack);
  BoastOf(stack.key, level);
  TellChanged();
}

// ---- Repairing and identifying ----

// Each of the two has texts of its own for the refusals -1, -3 and -5, in a row.
const std::string& WhySmithRefused(int32_t code, int32_t first_own_text) {
  // The own texts fill the odd codes: a repair starts at 233, so -1, -3 and -5 give 233, 234 and
  // 235, while identifying starts at 236 and gives 236 to 238. The other codes share their texts.
  return TableManager::GetString(TextOfRefusal(code,
                                               {{-1, first_own_text},
                                                {-2, 226 /* There isn't enough gold */},
                                                {-3, first_own_text + 1},
                                                {-4, 228 /* There aren't enough materials */},
                                                {-5, first_own_text + 2},
                                                {-6, 226}},
                                               kSmithFailed));
}

// A repair that fails costs as much as one that works.
void OnFixReply(const Reply& reply, const Stack& stack, const Repair& repair) {
  const int32_t outcome = OutcomeOf(reply);
  if (outcome == Inventory::kNotAnswered) return;
  // 0 and 1 both mean that the smith did the work, without and with success. Anything else is a
  // refusal and costs nothing.
  if (outcome != 0 && outcome != 1) return Tell(WhySmithRefused(outcome, 233 /* No such item to repair */));
  if (outcome == 1) ReplaceItem(stack, reply);
  for (const ItemCount& material : repair.materials) Spend(material);
  BookGold(-repair.gold);
  TellChanged();
}

// Unlike a repair, this books no gold and spends no materials.
void OnIdentifyReply(const Reply& reply, const Stack& stack) {
  const int32_t outcome = OutcomeOf(reply);
  if (outcome != 0 && outcome != 1) return Tell(WhySmithRefused(outcome, 236 /* No such item to identify */));
  if (outcome == 1) ReplaceItem(stack, reply);
  TellChanged();
}

bool HoldsItem(const Inventory::SlotPointer& slot) { return slot && slot->ItemKey() != 0; }

}  // namespace

void BagRequests::RequestPacket_ReinforceItem(SlotPointer slot, int32_t scrollKey, int32_t scrollCount,
                                              int32_t breakPreventionSlotId, std::function<void(int32_t)> callback) {
  // Nothing is sent, and the caller gets the same value as for a reply without a result.
  if (RefusesRequests() || !HoldsItem(slot)) return Call(callback, kNotAnswered);
  // A copy from before the request, because the slot may hold something else when the reply comes.
  const Stack stack(*slot);
  Item_Reinforce(stack.EquipUid(), stack.InvenUid(), 0, 0, scrollKey, scrollCount, breakPreventionSlotId,
                 [=](const engine::ValueMap* result) {
                   // A breakPreventionSlotId of -1 stands for no protection. The bags are brought
                   // up to date first, so the callback already sees the outcome in them.
                   OnReinforceReply(Reply(result), stack, {scrollKey, scrollCount}, breakPreventionSlotId != -1);
                   Call(callback, OutcomeOf(Reply(result)));
                 });
}

void BagRequests::RequestPacket_ReinforceItemGradeUp(SlotPointer slot, SlotPointer sacrificeSlot, int32_t scrollKey,
                                                     int32_t scrollCount, std::function<void(int32_t)> callback) {
  if (RefusesRequests() || !HoldsItem(slot) || !HoldsItem(sacrificeSlot)) return Call(callback, kNotAnswered);
  // Both items are noted before sending, as the reply is applied to the one and takes a piece from
  // the other.
  const Stack stack(*slot), sacrifice(*sacrificeSlot);
  Item_Reinforce_Grade_Up(stack.EquipUid(), stack.InvenUid(), sacrifice.EquipUid(), sacrifice.InvenUid(),
                          [=](const engine::ValueMap* result) {
                            OnGradeUpReply(Reply(result), stack, sacrifice, {scrollKey, scrollCount});
                            Call(callback, OutcomeOf(Reply(result)));
                          });
}

void BagRequests::RequestPacket_FixItem(SlotPointer slot, const Repair& repair, std::function<void(int32_t)> callback) {
  if (RefusesRequests() || !HoldsItem(slot)) return Call(callback, kNotAnswered);
  const Stack stack(*slot);
  // The lambda keeps its own copy of repair, so the caller's need not outlive this call.
  Item_Fix(stack.EquipUid(), stack.InvenUid(), [=](const engine::ValueMap* result) {
    OnFixReply(Reply(result), stack, repair);
    Call(callback, OutcomeOf(Reply(result)));
  });
}

void BagRequests::RequestPacket_IdentifyLegendItem(SlotPointer slot, std::function<void(bool)> callback) {
  if (!HoldsItem(slot)) return Call(callback, false);
  const Stack stack(*slot);
  Item_Legend_Identify(stack.EquipUid(), stack.InvenUid(), [=](const engine::ValueMap* result) {
    OnIdentifyReply(Reply(result), stack);
    // The caller learns only whether it worked; the reason for a refusal has already been told by
    // OnIdentifyReply.
    Call(callback, Reply(result).IsSuccess());
  });
}
