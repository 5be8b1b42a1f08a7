/*
 * Talks to the server about the hero's bags, worn equipment and quick slots. ReloadRows fetches
 * rows and hands them to Inventory. Using and discarding report back and do not touch the local
 * bags here. Moves go the other way round: the caller has already changed the local state, so
 * after a refusal SendMove reloads both lists to undo the difference. Quick slot changes report
 * merely whether an answer with a result came.
 */
#include "game/commands/items/ItemCommands.h"

#include "data/PlayedHero.h"
#include "engine/value/Json.h"
#include "game/commands/Command.h"
#include "game/items/inventory/Inventory.h"
#include "game/quests/NpcQuestChecker.h"
#include "records/Item.h"
#include "records/Player.h"
#include "ui/framework/Screens.h"

namespace WebClientController {

// ---- Reloading ----

static void ReloadRows(const char* path, Wait wait, Callback<bool> callback) {
  const int32_t hero_id = TheHero().id;
  Load({path, Params{{"player_id", Dec(hero_id)}}, wait}, Answer(callback, false),
       [hero_id](const Reply& reply, auto& answer) {
         // The hero may have been changed while the request was under way. Rows of the former one
         // are then dropped, since Inventory would otherwise hold them as the new hero's.
         if (TheHero().id == hero_id) answer(Inventory::Instance().TakeRows(reply));
       });
}

void Item_GetPlayerInventory(Callback<bool> callback, bool show_loading) {
  ReloadRows("/inventory/get", {show_loading, true}, callback);
}
void Item_GetPlayerEquipments(Callback<bool> callback) { ReloadRows("/equipment/get", kWaitWithBar, callback); }

// ---- Using up ----

void Item_Discard(int32_t inven_row_id, int32_t count, Callback<bool> callback) {
  SendForSuccess({"/item/discard", Params{{"id", Dec(inven_row_id)}, {"count", Dec(count)}}}, callback);
}

void Item_RemoveSoldItem(int32_t inven_row_id, int32_t count, Callback<bool> callback) {
  SendForSuccess({"/item/remove_sold_item", Params{{"id", Dec(inven_row_id)}, {"count", Dec(count)}}}, callback);
}

void Item_use(int32_t inven_row_id, int32_t item_id, int32_t item_count, Callback<bool> callback,
              bool visible_loading_bar) {
  const Params params{{"id", Dec(inven_row_id)}, {"item_id", Dec(item_id)}, {"item_count", Dec(item_count)}};
  Send({"/item/use", params, {visible_loading_bar, true}, true}, Answer(callback, false),
       [item_id](const Reply& reply, auto& answer) {
         // The item id goes along, so that the checker can tell which item was used. A failed use
         // is not noted.
         if (reply.IsSuccess()) NpcQuestChecker::NoteService(EQuestType::Item_Use, item_id);
         // This runs after a success too; the table has texts for -1 and -2 alone.
         TellRefusal(reply.Code(), {{-1, 368 /* Not right now */}, {-2, 365 /* It can't be found */}});
         answer(reply.IsSuccess());
       });
}

void Item_use_scroll(int32_t inven_row_id, int32_t item_count, int32_t slot_no, Callback<bool> callback) {
  const Params params{{"id", Dec(inven_row_id)}, {"item_count", Dec(item_count)}, {"slot_no", Dec(slot_no)}};
  Send({"/item/use_scroll", params, kWaitWithBar, true}, Answer(callback, false), [](const Reply& reply, auto& answer) {
    TellRefusal(reply.Code(), {{-1, 368 /* Not right now */}});
    answer(reply.IsSuccess());
  });
}

void Item_UseGiftBox(const Slot_Inven& invenSlot, Callback<bool, const engine::ValueList&, int32_t> callback) {
  Send({"/itembox/use", Params{{"id", Dec(invenSlot._id)}}}, Answer(callback, false, {}, 0),
       [](const Reply& reply, auto& answer) {
         if (!reply.Has("result")) return;
         // The result is a reply of its own, with its own code and fields, so the box is judged by
         // the inner code and not by the outer one.
         const Reply box = reply.Result();
         if (!box.IsSuccess())
           return TellRefusal(box.Code(), {{-1, 369 /* No such box */}, {-2, 370 /* Bags too full */}},
                              202 /* That didn't work */);
         // The items are a JSON text inside the result. If it cannot be read or is no list, the
         // caller gets an empty list with true, because the box has been opened all the same.
         const auto items = engine::ReadJson(box.Text("items"));
         answer(true, items && items->List() ? *items->List() : engine::ValueList(), box.Int("count_mail"));
       });
}

// ---- Moving ----

// The mirror has made the move already, so after a refusal it is fetched anew.
static void SendMove(Request request, std::function<int32_t(int32_t code)> text_of_refusal, Callback<bool> callback) {
  request.is_mirrored = true;
  Send(std::move(request), Answer(callback, false), [text_of_refusal](const Reply& reply, auto& answer) {
    if (reply.IsSuccess()) return answer(true);
    // A refusal has a result and gets the text for its code. A reply without one gets 367, and a
    // reply that tests false gets none.
    if (reply) Tell(reply.Has("result") ? text_of_refusal(reply.Code()) : 367 /* Your bags got mixed up */);
    // Both lists are fetched, since wearing moves an item between them. The reloads get no
    // callback, so the answer below is not tied to their end.
    Item_GetPlayerInventory();
    Item_GetPlayerEquipments();
    // True means that the server decided, not that the move stands: a wear refused with -3 shows
    // 365, reloads and answers true.
    answer(reply.Has("result"));
  });
}

void Item_Wear(int32_t inven_row_id, int32_t equip_row_id, int32_t inven_item_id, int32_t equip_item_id,
               Callback<bool> callback) {
  const Params params{{"from", Dec(inven_row_id)},
                      {"to", Dec(equip_row_id)},
                      {"from_item_id", Dec(inven_item_id)},
                      {"to_item_id", Dec(equip_item_id)}};
  const auto text_of = [](int32_t code) {
    return TextOfRefusal(
        code,
        {{-1, 363 /* Level */}, {-2, 364 /* Not skilled enough */}, {-3, 365 /* Not found */}, {-4, 3073 /* Class */}},
        366 /* You can't put this on */);
  };
  SendMove({"/item/wear", params, kQuietWithBar}, text_of, callback);
}

engine::ValueMap PositionParams(int32_t from, int32_t to, int32_t from_item_id, int32_t to_item_id,
                                int32_t from_item_count, int32_t to_item_count) {
  return {{"from", Dec(from)},
          {"to", Dec(to)},
          {"from_item_id", Dec(from_item_id)},
          {"to_item_id", Dec(to_item_id)},
          {"from_item_count", Dec(from_item_count)},
          {"to_item_count", Dec(to_item_count)}};
}

void Item_ChangePosition(int32_t inven_row_id_from, int32_t inven_row_id_to, int32_t inven_item_id_from,
                         int32_t inven_item_id_to, int32_t inven_item_count_from, int32_t inven_item_count_to,
                         Callback<bool> callback) {
  const Params params = PositionParams(inven_row_id_from, inven_row_id_to, inven_item_id_from, inven_item_id_to,
                                       inven_item_count_from, inven_item_count_to);
  // The code is ignored: whatever the reason, the text is 365.
  const auto text_of = [](int32_t) { return 365 /* That item can't be found */; };
  SendMove({"/item/change_position", params, kQuietWithBar}, text_of, callback);
}

// ---- Quick slots ----

static void ChangeQuickslot(const char* path, int32_t from, std::optional<int32_t> to, Callback<bool> callback) {
  Params params{{"from", Dec(from)}};
  // A reset has no target, so the key is left out altogether instead of being sent as 0.
  if (to) params["to"] = Dec(*to);
  Send({path, params, kQuietWithBar}, Answer(callback, false),
       [](const Reply& reply, auto& answer) { answer(reply.Has("result")); });
}

void Item_SwapQuickslot(int32_t quickslot_row_id_from, int32_t quickslot_row_id_to, Callback<bool> callback) {
  ChangeQuickslot("/quickslot/swap", quickslot_row_id_from, quickslot_row_id_to, callback);
}
void Item_ResetQuickslot(int32_t quickslot_row_id, Callback<bool> callback) {
  ChangeQuickslot("/quickslot/reset", quickslot_row_id, std::nullopt, callback);
}
// `from` is a bag row here, a worn row in the next method and a quick slot in the swap and the
// reset; the path tells the server which.
void SetInventoryItemToQuickslot(int32_t inven_row_id, int32_t quickslot_row_id, Callback<bool> callback) {
  ChangeQuickslot("/item/inven_set_to_quickslot", inven_row_id, quickslot_row_id, callback);
}
void SetEquipmentItemToQuickslot(int32_t equip_row_id, int32_t quickslot_row_id, Callback<bool> callback) {
  ChangeQuickslot("/item/equip_set_to_quickslot", equip_row_id, quickslot_row_id, callback);
}

}  // namespace WebClientController
