/*
 * Changes items by way of the server: sorting, taking apart, reforming, engraving, producing,
 * fusing and marking for trade. A request carries row ids or item keys, and the local items are
 * touched in the reply's handler, once the server has decided. The handler then empties used rows,
 * takes over rows from the reply, or reloads the belongings when a local change finds no place.
 * Listeners, quests and the collection are told where the case needs it. The caller is answered
 * after these updates, so a callback can read the new state.
 */
#include "game/commands/items/CraftingCommands.h"

#include "core/EditorDebug.h"
#include "core/Handler.h"
#include "core/Messages.h"
#include "data/PlayedHero.h"
#include "data/lookups/Items.h"
#include "data/lookups/Production.h"
#include "data/tables/TableManager.h"
#include "game/commands/Command.h"
#include "game/commands/account/CharacterCommands.h"
#include "game/commands/items/CollectionCommands.h"
#include "game/commands/items/ItemCommands.h"
#include "game/items/ItemTool.h"
#include "game/items/inventory/Inventory.h"
#include "game/quests/NpcQuestChecker.h"
#include "records/Item.h"
#include "records/Player.h"
#include "records/Quest.h"
#include "tables/Production.h"
#include "ui/framework/Screens.h"
#include "ui/framework/UIManager.h"
#include "ui/framework/UIPanel_Base.h"

namespace WebClientController {

static void TellOfChangedBags() { ObserverSystem::Handler::Broadcast(ObserverSystem::Msg::OnChangedInven()); }

// "inven_uid1", "inven_uid2" and so on.
static Params NumberedRows(const std::vector<int32_t>& row_ids) {
  Params params;
  for (const int32_t row_id : row_ids) {
    // The number comes from the size before the key is added, so the key has to be built first:
    // rows 40, 52 and 7 give inven_uid1=40, inven_uid2=52 and inven_uid3=7.
    const std::string key = "inven_uid" + std::to_string(params.size() + 1);
    params[key] = Dec(row_id);
  }
  return params;
}

void InventoryOrdering_ASC(Callback<bool> callaback) {
  Send({"/item/ordering"}, Answer(callaback, false), [](const Reply& reply, auto& answer) {
    // The reload takes over the pending answer, so the caller hears once the sorted bags have been
    // asked for and answered, not when the server has merely sorted them.
    if (reply) Item_GetPlayerInventory(answer.Postpone());
  });
}

// ---- Taking apart ----

void Item_Disassemble_Many(int32_t inventory_uid1, int32_t inventory_uid2, int32_t inventory_uid3,
                           int32_t inventory_uid4, int32_t inventory_uid5, Callback<int32_t> callback) {
  const std::vector rows{inventory_uid1, inventory_uid2, inventory_uid3, inventory_uid4, inventory_uid5};
  Send({"/item/disassemble_many", NumberedRows(rows)}, Answer(callback, 0), [rows](const Reply& reply, auto& answer) {
    if (reply.IsSuccess()) {
      // The results go to a bag of their own and stay there until TakeDisassembleItem unpacks
      // them.
      Inventory::Instance().TakeResults(reply.ListOf<DBGame_tb_player_disassembled_item>("items"));
      for (const int32_t row_id : rows) Inventory::Instance().EmptyInvenSlot(row_id);
      // Sent after the loop, so that listeners find all the used rows emptied and the results in
      // place.
      TellOfChangedBags();
      NpcQuestChecker::NoteService(EQuestType::Item_Disassemble);
    }
    // This is reached after a success too, but code 1 has no entry here. The code is passed on
    // unchanged, so the caller can tell full bags (-4) from old pieces that still wait (-5).
    TellRefusal(reply.Code(), {{-1, 379 /* Not found */},
                               {-2, 380 /* It can't be taken apart */},
                               {-3, 181 /* Nothing there */},
                               {-4, 381 /* Bags too full */},
                               {-5, 382 /* Take out the old pieces first */}});
    answer(reply.Code());
  });
}

void TakeDisassembleItem(int32_t disassemble_uid, Callback<bool> callback) {
  Send({"/item/take_disassembled_item", Params{{"uid", Dec(disassemble_uid)}}}, Answer(callback, false),
       [disassemble_uid](const Reply& reply, auto& answer) {
         if (!reply.IsSuccess()) return;
         // The server has already handed the piece over, so if the local bags can't follow, the
         // belongings are fetched again to bring both sides back in step.
         if (!Inventory::Instance().UnpackResult(disassemble_uid)) ReloadBelongings();
         TellOfChangedBags();
         answer(true);
       });
}

void ClearDisassembleItem(Callback<bool> callback) {
  Send({"/item/clear_disassembled_items"}, Answer(callback, false), [](const Reply& reply, auto& answer) {
    if (!reply.IsSuccess()) return;
    // An empty list takes the place of the results, to match the server; after a refusal they stay
    // as they were.
    Inventory::Instance().TakeResults({});
    answer(true);
  });
}

// ---- Reforming and engraving ----

static void GiveNewOptions(int32_t inven_uid, int32_t equip_uid, const std::string& json) {
  const Inventory& inventory = Inventory::Instance();
  const Slot* slot = inventory.GetEquipSlot(equip_uid).get();
  // A row in the bags goes before a worn piece: inven_uid 0 leaves the slot found by equip_uid,
  // while inven_uid 31 looks in the bags whatever equip_uid says. A slot that is missing or holds
  // no equipment is passed over, as the piece may have moved before the reply came.
  if (inven_uid != 0) slot = inventory.GetInvenSlot(inven_uid).get();
  if (const auto equip = slot ? slot->Equip() : nullptr)
    ItemTool::ChangeItemOption(*equip, std::make_shared<DBGame_tb_item_option>(std::string_view(json)));
}

// The two differ in their last parameter, and in what -5 and -6 mean.
static void ChangeOptions(const char* path, int32_t inven_uid, int32_t equip_uid, Params::Entry choice,
                          std::array<int32_t, 2> own_texts, Callback<bool> callback) {
  // Both ids are sent, whichever of them names the piece. `own_texts` holds the messages for -5
  // and -6, in that order.
  const Params params{{"inven_uid", Dec(inven_uid)}, {"equip_uid", Dec(equip_uid)}, choice};
  Send({path, params, kWaitWithoutBar}, Answer(callback, false), [=](const Reply& reply, auto& answer) {
    if (!reply.IsSuccess())
      return TellRefusal(reply.Code(),
                         {{-1, 383 /* Not found */},
                          {-2, 384 /* Not the right material */},
                          {-3, 181 /* Nothing there */},
                          {-4, 207 /* Not enough gold */},
                          {-5, own_texts[0]},
                          {-6, own_texts[1]}},
                         385 /* Not right now */);
    // A success may come without new options; the piece then keeps its old ones, and the caller
    // still hears true.
    if (reply.Has("item_options")) GiveNewOptions(inven_uid, equip_uid, reply.Text("item_options"));
    answer(true);
  });
}

void Item_Reform(int32_t inven_uid, int32_t equip_uid, int32_t option_index, Callback<bool> callback) {
  // Reforming has no words of its own for -5 and -6, so both get the general text.
  ChangeOptions("/item/reform", inven_uid, equip_uid, {"option_index", Dec(option_index)},
                {385, 385 /* Not right now */}, callback);
}

void Item_Engrave(int32_t inven_uid, int32_t equip_uid, int32_t rune_uid, Callback<bool> callback) {
  // Wraps the caller's callback so that the quest is told before the caller hears, and a refused
  // engraving counts for nothing. The wrapper itself is never empty, so an empty callback has to
  // be caught in here.
  const auto answered = [rune_uid, callback](bool is_engraved) {
    if (is_engraved) NpcQuestChecker::NoteService(EQuestType::Item_Use, rune_uid);
    if (callback) callback(is_engraved);
  };
  ChangeOptions("/item/engrave", inven_uid, equip_uid, {"rune_id", Dec(rune_uid)},
                {2103 /* No room for a rune */, 2104 /* The rune doesn't fit */}, answered);
}

// ---- Producing ----

static constexpr int32_t kProductionFailed = -4;

// Takes the materials for that many attempts out of the local bags; an unknown recipe changes
// nothing. Call it only for outcomes in which the server has taken them as well, or the two sides
// drift apart.
static void UseUpMaterials(int32_t item_id, int32_t times) {
  const auto* recipe = Table_Item_Production::GetItem(item_id);
  if (!recipe) return;
  for (const auto [item_id, count] : MaterialsOf(*recipe, times)) Inventory::Instance().ReduceInvenItem(item_id, count);
}

// The mission grows by the number made, but the quest is told once per call: an order for 10 adds
// 10 to mission_produce and notes a single Item_Make.
static void CountProductions(int32_t times) {
  if (const auto& missions = TheHero().guide_mission) engine::Increase(missions->mission_produce, times);
  NpcQuestChecker::NoteService(EQuestType::Item_Make);
}

static void TakeChangedRows(const Reply& reply) {
  for (const auto& row : reply.ListOf<DBGame_tb_player_inventory>("items")) Inventory::Instance().TakeRow(row);
}

// Both ways of producing end here. A failed attempt brings new stats just as a success does, while
// after other refusals the hero's stats stay untouched. The code goes back unchanged, and -4 has
// no text in the list, unlike the refusals around it.
static int32_t ConcludeProduction(const Reply& reply) {
  if (reply.IsSuccess() || reply.Code() == kProductionFailed) reply.Update("stat", TheHero().stat);
  if (const DBGame_tb_player_stat& stat = *TheHero().stat; reply.Code() == kProductionFailed)
    EditorDebug::Log(
        engine::Format("production level {0}: {1} / {2}", stat.produce_level, stat.produce_exp, stat.produce_exp_max));
  TellRefusal(reply.Code(), {{-1, 386 /* Crafting level too low */},
                             {-2, 387 /* Not enough materials */},
                             {-3, 388 /* Unknown recipe */},
                             {-5, 201 /* Bags are full */},
                             {-6, 207 /* Not enough gold */}});
  return reply.Code();
}

void Item_Produce_One(int32_t item_id, Callback<int32_t> callback) {
  Send({"/item/produce", Params{{"item_id", Dec(item_id)}}, kWaitWithoutBar}, Answer(callback, 0),
       [item_id](const Reply& reply, auto& answer) {
         // A failed attempt costs its materials and counts as a production, so both outcomes share
         // these steps. A refusal such as -2 changes nothing.
         if (reply.IsSuccess() || reply.Code() == kProductionFailed) {
           UseUpMaterials(item_id, 1);
           CountProductions(1);
         }
         if (reply.IsSuccess()) {
           // The materials were taken off before this. If a row in the reply already shows the
           // lowered count, taking them off afterwards would count them twice.
           TakeChangedRows(reply);
           ReloadCollection();
         }
         answer(ConcludeProduction(reply));
       });
}

void Item_Produce(int32_t item_id, int32_t produce_count, Callback<int32_t> callback) {
  // Made ahead of the check, so that a count below 1 can be answered at once with 0, without a
  // request. Otherwise the same object goes on to Send.
  Answer caller(callback, 0);
  if (produce_count < 1) {
    Tell(389 /* Choose how many to make */);
    return caller.Fail();
  }
  Send({"/item/produce_v2", Params{{"item_id", Dec(item_id)}, {"produce_count", Dec(produce_count)}}, kWaitWithoutBar},
       caller, [=](const Reply& reply, auto& answer) {
         if (reply.IsSuccess()) {
           // On success the bags follow the rows in the reply, and no materials are worked out
           // here, unlike in Item_Produce_One.
           TakeChangedRows(reply);
           ReloadCollection();
           CountProductions(produce_count);
         }
         // A failure is charged for the whole order: a failed request for 5 takes the materials of
         // 5 attempts.
         if (reply.Code() == kProductionFailed) UseUpMaterials(item_id, produce_count);
         answer(ConcludeProduction(reply));
       });
}

// ---- Several pieces into one ----

// Gives the id of the row in which the new piece lies.
static int32_t TakeFusedPiece(const Reply& reply, const std::vector<int32_t>& used_rows) {
  Inventory& inventory = Inventory::Instance();
  // The number of stones spent comes from the reply, so no price has to be known here.
  inventory.ReduceInvenItem(ItemId::kRedSoulStone, reply.Result().Int("redsoulstone"));
  // The used rows are emptied before the new piece is taken in, since it may lie in one of them:
  // with rows 11, 12 and 13 used and the new piece in 11, the reverse order would wipe it out.
  for (const int32_t row_id : used_rows) inventory.EmptyInvenSlot(row_id);
  const auto row = reply.Map("item").As<DBGame_tb_player_inventory>();
  const auto slot = inventory.TakeRow(row);
  if (slot) slot->_new = true;
  // Without a slot the new piece has no place locally, so the belongings are fetched again. The
  // row's id is returned even then, and 0 if the reply held no row.
  if (!slot) ReloadBelongings();
  ReloadCollection();
  TellOfChangedBags();
  return row ? row->id : 0;
}

static void Fuse(const char* path, std::vector<int32_t> rows, int32_t unfit_text, int32_t failed_text,
                 Callback<bool, int32_t> callback) {
  Answer caller(callback, false, 0);
  // The smallest id speaks for all: {11, 12, 0} has the minimum 0 and is refused without a
  // request. The list must not be empty, as an empty range has no minimum; the two callers pass
  // five and three ids.
  if (std::ranges::min(rows) < 1) {
    Tell(390 /* Please fill every place */);
    return caller.Fail();
  }
  Send({path, NumberedRows(rows), kWaitWithoutBar}, caller, [=](const Reply& reply, auto& answer) {
    // The outcome lies one map deeper than in the other replies, inside the reply's own result.
    // Without a number there, nothing is changed locally.
    if (!reply.Result().HasNumber("result")) return Tell(385 /* Not right now */);
    if (reply.Result().IsSuccess()) return answer(true, TakeFusedPiece(reply, rows));
    TellRefusal(reply.Result().Code(), {{-1, unfit_text},
                                        {-2, 392 /* These don't match */},
                                        {-3, unfit_text},
                                        {-4, 375 /* Not enough red soul stones */},
                                        {-5, failed_text}});
  });
}

void Item_UpgradeRarity(int32_t inven_uid1, int32_t inven_uid2, int32_t inven_uid3, int32_t inven_uid4,
                        int32_t inven_uid5, Callback<bool, int32_t> callback) {
  // The two texts are what sets this apart from the transmutation besides path and number of
  // pieces: the first serves both -1 and -3, the second -5.
  Fuse("/item/item_upgrade_rarity", {inven_uid1, inven_uid2, inven_uid3, inven_uid4, inven_uid5},
       391 /* These can't be combined */, 393 /* The combining failed */, callback);
}

void Item_Make_Legend(int32_t inven_uid1, int32_t inven_uid2, int32_t inven_uid3, Callback<bool, int32_t> callback) {
  Fuse("/item/item_make_new_legend", {inven_uid1, inven_uid2, inven_uid3}, 394 /* These can't be transmuted */,
       395 /* The transmutation failed */, callback);
}

// ---- Trading outside the game ----

static void TellThatPieceIsSold(int32_t row_id) {
  const auto close_details = [] {
    // Looked up when it runs, not beforehand, as the panel or the whole UI may be gone by then.
    UIManager* ui = UIManager::Instance();
    UIPanel_Base* details = ui ? ui->GetShowingPanel(EUIPanelType::Panel_ItemInformation) : nullptr;
    if (details && details->IsShow()) details->Hide();
  };
  UIManager::PopupMessageBox(TableManager::GetString(2073 /* This item has been sold */), EMessageBoxType::OK,
                             [=](bool) {
                               Inventory& inventory = Inventory::Instance();
                               // The removal waits until the message is closed. The slot is found
                               // anew by its row id, since the bags can change while the box is
                               // open, and the details are closed as the follow-up to the removal.
                               inventory.RequestPacket_RemoveSoldItem(inventory.GetInvenSlot(row_id), close_details);
                             });
}

void Item_ToggleTransferableItamStore(const Slot& slot, Callback<bool> callback) {
  // Keeps the row id and the piece instead of the slot, which was passed by reference and need not
  // outlive the wait for the reply.
  Send({"/itamstore/toggle_transferble", Params{{"inven_id", Dec(slot._id)}}}, Answer(callback, false),
       [row_id = slot._id, piece = slot.Equip()](const Reply& reply, auto& answer) {
         if (reply.Text("error") == "sold") TellThatPieceIsSold(row_id);
         const auto rows = reply.ListOf<DBGame_tb_player_inventory>("result");
         // A success is known by the row that comes back: there must be no error, and the first
         // row must be the one asked about.
         if (reply.Has("error") || rows.empty() || rows.front()->id != row_id) return;
         // The piece may have left the bags while the request was under way.
         if (!piece || !TheHero().inventory.Find(row_id)) return;
         // The flag is turned over here, not read from the reply, so the message has to come after
         // it to name the new state.
         piece->_transferable = !piece->_transferable;
         Tell(piece->_transferable ? 2074 /* Others can buy this now */ : 2075 /* Nobody can buy this now */);
         TellOfChangedBags();
         answer(true);
       });
}

}  // namespace WebClientController
