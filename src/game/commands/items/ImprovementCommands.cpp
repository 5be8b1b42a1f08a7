/*
 * Sends the requests that change a single item or trade for red soulstones, and passes the outcome
 * on to a callback. Repair, identification, reinforcement and grade-up share Improve, which
 * credits quests and guide missions and hands over the map in the reply. Combining, unsealing and
 * the two soulstone trades read their replies themselves. Unsealing and the trades also bring the
 * local Inventory into line before the callback runs, so that it finds the new state.
 */
#include "game/commands/items/ImprovementCommands.h"

#include "data/PlayedHero.h"
#include "data/lookups/Items.h"
#include "data/tables/TableManager.h"
#include "game/commands/Command.h"
#include "game/commands/account/CharacterCommands.h"
#include "game/items/ItemTool.h"
#include "game/items/inventory/Inventory.h"
#include "game/quests/NpcQuestChecker.h"
#include "records/Account.h"
#include "records/Item.h"
#include "records/Player.h"
#include "records/Quest.h"
#include "ui/framework/Screens.h"
#include "ui/framework/UIManager.h"
#include "ui/shop/UIPanel_CashShop.h"

namespace WebClientController {

void CombineInventoryItem(int32_t id1, int32_t id2, Callback<bool> callback) {
  Answer caller(callback, false);
  if (id1 < 0 || id2 < 0) return caller.Fail();
  Send({"/item/combine", Params{{"from", Dec(id1)}, {"to", Dec(id2)}}}, caller, [](const Reply& reply, auto& answer) {
    // The codes from -4 to -1 get no text here: -3 just answers false, while -5 shows text 210
    // first. A reply without a result gets no text either.
    const bool is_silent = reply.IsSuccess() || (reply.Code() >= -4 && reply.Code() <= -1);
    if (reply.Has("result") && !is_silent) Tell(210 /* That didn't work */);
    answer(reply.IsSuccess());
  });
}

// ---- The smith's work ----

static Params PieceParams(int32_t equipment_uid, int32_t inventory_uid) {
  return {{"equip_uid", Dec(equipment_uid)}, {"inven_uid", Dec(inventory_uid)}};
}

// Quests ask for the service. `mission` is the counter of the guide missions. Every attempt counts for both, also one
// that fails; a refusal is none.
static void Improve(Request request, ImprovementCallback callback, EQuestType service = EQuestType::None,
                    int32_t DBGame_tb_player_guide_mission::*mission = nullptr) {
  Send(std::move(request), Answer(callback, nullptr), [service, mission](const Reply& reply, auto& answer) {
    if (!reply.ExpectResult()) return;
    // A result of 0 (destroyed) or 2 (protected) counts as an attempt. A result of -1 is a refusal
    // and counts for nothing, yet its map still reaches the callback below.
    const bool is_attempt = reply.Result().HasNumber("result") && reply.Result().Code() >= 0;
    if (is_attempt) NpcQuestChecker::NoteService(service);
    if (mission && is_attempt && TheHero().guide_mission) engine::Increase((*TheHero().guide_mission).*mission);
    // An outcome that cannot be read must not pass for 0, which destroys the item.
    if (reply.Result().HasNumber("result")) answer(reply.Result().map());
  });
}

void Item_Fix(int32_t equipment_uid, int32_t inventory_uid, ImprovementCallback callback) {
  // One id must be 0. Two filled ids would name two items, so nothing is sent and the caller gets
  // null.
  if (equipment_uid != 0 && inventory_uid != 0) return Answer(callback, nullptr).Fail();
  Improve({"/item/fix", PieceParams(equipment_uid, inventory_uid), kWaitWithoutBar}, callback, EQuestType::Item_Repair);
}

void Item_Legend_Identify(int32_t equipment_uid, int32_t inventory_uid, ImprovementCallback callback) {
  if (equipment_uid != 0 && inventory_uid != 0) return Answer(callback, nullptr).Fail();
  Improve({"/item/identify", PieceParams(equipment_uid, inventory_uid)}, callback);
}

// The four unnamed parameters are not sent. Besides the item itself, just the protecting slot goes
// out, and a negative one as 0.
void Item_Reinforce(int32_t equipment_uid, int32_t inventory_uid, int32_t, int32_t, int32_t, int32_t,
                    int32_t protect_slotId, ImprovementCallback callback) {
  Params params = PieceParams(equipment_uid, inventory_uid);
  params["protect_slotId"] = Dec(std::max(protect_slotId, 0));
  Improve({"/item/reinforce_v3", params, kWaitWithoutBar}, callback, EQuestType::Item_Reinforce,
          &DBGame_tb_player_guide_mission::mission_reinforce);
}

void Item_Reinforce_Grade_Up(int32_t equipment_uid, int32_t inventory_uid, int32_t sacrifice_equipment_uid,
                             int32_t sacrifice_inventory_uid, ImprovementCallback callback) {
  Params params = PieceParams(equipment_uid, inventory_uid);
  params["sacrifice_equip_uid"] = Dec(sacrifice_equipment_uid);
  params["sacrifice_inven_uid"] = Dec(sacrifice_inventory_uid);
  Improve({"/item/reinforce_grade_up", params, kWaitWithoutBar}, callback, EQuestType::Item_Evolve,
          &DBGame_tb_player_guide_mission::mission_gradeup);
}

static void BreakSeal(int32_t equipment_uid, int32_t inventory_uid) {
  const Inventory& inventory = Inventory::Instance();
  // The worn slot takes precedence: ids 0 and 57 pick bag row 57, while 12 and 0 pick worn row 12.
  // Either lookup may come out null, hence the check below.
  const Slot* slot = inventory.GetInvenSlot(inventory_uid).get();
  if (equipment_uid != 0) slot = inventory.GetEquipSlot(equipment_uid).get();
  if (slot && slot->_itemInfo && slot->_itemInfo->_raw_options) slot->_itemInfo->_raw_options->is_sealed = false;
}

void Item_Unseal(int32_t equipment_uid, int32_t inventory_uid, Callback<bool> callback) {
  Answer caller(callback, false);
  if (equipment_uid != 0 && inventory_uid != 0) return caller.Fail();
  Send({"/item/item_unseal", PieceParams(equipment_uid, inventory_uid), kWaitWithoutBar}, caller,
       [=](const Reply& reply, auto& answer) {
         constexpr int32_t kSealHolds = 376;
         if (!reply.ExpectResult() || !reply.Result().HasNumber("result")) return Tell(385 /* Not right now */);
         if (!reply.Result().IsSuccess())
           return TellRefusal(reply.Result().Code(), {{-2, 374 /* Not sealed */},
                                                      {-3, 375 /* Not enough red soul stones */},
                                                      {-4, kSealHolds},
                                                      {-5, 377 /* Bags are full */},
                                                      {-6, kSealHolds}});
         // The slot is looked up now, by its ids, because the bags may have changed since the
         // request went out. The seal goes before the answer, so the callback sees an open item.
         BreakSeal(equipment_uid, inventory_uid);
         answer(true);
       });
}

// ---- Red soulstones ----

static void ReceiveRedSoulstones(int32_t count) {
  NpcQuestChecker::NoteService(EQuestType::Soulstone_Buy);
  if (!Inventory::Instance().InsertAllItemToInventory(ItemTool::CreateItem(ItemId::kRedSoulStone), count, false))
    ReloadBelongings();
}

void item_change_to_redsoulstone(const Slot& slot, Callback<bool, int64_t> callback) {
  // The row id is copied into the handler, since `slot` is a reference that may be gone when the
  // reply comes. The count given to Answer is the one before the trade.
  Send({"/item/item_change_to_redsoulstone", Params{{"inven_uid", Dec(slot._id)}}},
       Answer(callback, false, TheHero().redsoulstone), [row_id = slot._id](const Reply& reply, auto& answer) {
         if (!reply.ExpectResult() || !reply.Result().IsSuccess()) return;
         // The number of stones comes from the reply. The traded item still holds its slot while
         // they go in.
         ReceiveRedSoulstones(reply.Result().Int("redsoulstone"));
         Inventory::Instance().EmptyInvenSlot(row_id);
         answer(true, TheHero().redsoulstone);
       });
}

void item_soulstone_to_redsoulstone(int32_t use_soulstone_count, Callback<bool, int64_t> callback) {
  Answer caller(callback, false, TheHero().redsoulstone);
  // With 90 soul stones and 100 asked for, the shop is offered and nothing is sent; with exactly
  // 100 the request goes out.
  if (TheAccount().Cash() < use_soulstone_count) {
    OfferCashShop(378 /* Not enough soul stones. Visit the shop? */);
    return caller.Fail();
  }
  Send({"/item/soulstone_to_redsoulstone", Params{{"soulstone", Dec(use_soulstone_count)}}}, caller,
       [use_soulstone_count](const Reply& reply, auto& answer) {
         if (!reply.ExpectResult() || !reply.Result().IsSuccess()) return Tell(420 /* That didn't work */);
         // The soul stones are taken off locally once the server has agreed, so a refusal costs
         // nothing here.
         PaySoulStones(use_soulstone_count);
         ReceiveRedSoulstones(reply.Result().Int("redstonecount"));
         answer(true, TheHero().redsoulstone);
       });
}

}  // namespace WebClientController
