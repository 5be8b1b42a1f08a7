/*
 * Sends support requests to the server and judges the replies. Check_Inventory asks for the bags
 * and the warehouse separately and compares each reply with the local Inventory, writing only to
 * the log. SaveExtraID sends a new sign-in and hands the caller a yes or no.
 */
#include "game/spare/SupportCommands.h"

#include "core/EditorDebug.h"
#include "game/commands/Command.h"
#include "game/items/inventory/Inventory.h"
#include "records/Item.h"
#include "ui/framework/Screens.h"

namespace WebClientController {

static void CompareBags(const Reply& reply) {
  if (!reply.Has("inventory")) return EditorDebug::LogError("에러");  // an error
  // Looks one way only: a server row without a slot is logged, a slot without a server row goes
  // unnoticed. The loop goes on after a miss, so the closing line appears either way.
  for (const auto& row : reply.ListOf<DBGame_tb_player_inventory>("inventory"))
    if (!Inventory::Instance().GetInvenSlot(row->id)) EditorDebug::LogError("the bags have no slot " + Dec(row->id));
  EditorDebug::Log("CHECK INVENTORY DONE");
}

static void CompareWarehouse(const Reply& reply) {
  if (!reply.Has("result")) return EditorDebug::LogError("에러");  // an error
  for (const auto& row : reply.ListOf<DBGame_tb_player_inn_warehouse>("result")) {
    const auto slots = std::ranges::count(Inventory::Instance().pWarehouseSlots(), row->id, &Slot::_id);
    // Both 0 and 2 slots for a row are wrong. The first such row ends the check, so here the
    // closing line means that every row matched.
    if (slots != 1) return EditorDebug::LogError("the warehouse has " + Dec(slots) + " slots for row " + Dec(row->id));
  }
  EditorDebug::Log("CHECK WAREHOUSE DONE");
}

void Check_Inventory() {
  Defer([] {
    Send({"/inventory/get"}, CompareBags);
    Send({"/inn_warehouse/get"}, CompareWarehouse);
  });
}

void SaveExtraID(const std::string& extra, Callback<bool> callback) {
  Answer caller(callback, false);
  // Fails before anything is sent.
  if (extra.empty()) return caller.Fail();
  Send({"/account/set_extraid", Params{{"extra", extra}}}, caller, [](const Reply& reply, auto& answer) {
    // Only goes to the log; what the caller hears depends on IsSuccess alone.
    if (reply && !reply.Has("result")) EditorDebug::LogError("에러");  // an error
    if (reply.Code() == -1) TellInBox(256019 /* That account is linked already */);
    answer(reply.IsSuccess());
  });
}

}  // namespace WebClientController
