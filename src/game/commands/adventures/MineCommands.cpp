/*
 * Lists, unlocks and claims the mine's chests, and upgrades its stages. Refused chest requests are
 * only written to the editor's log, while an upgrade that lacks its item tells the player. The two
 * ways of spending and gaining differ: a claim reloads all belongings from the server, whereas an
 * upgrade edits the given stage record and the local bags directly.
 */
#include "game/commands/adventures/MineCommands.h"

#include "core/EditorDebug.h"
#include "data/lookups/Items.h"
#include "data/tables/TableManager.h"
#include "game/commands/Command.h"
#include "game/commands/account/CharacterCommands.h"
#include "game/commands/social/MailCommands.h"
#include "game/items/inventory/Inventory.h"
#include "records/Item.h"
#include "records/Mine.h"
#include "tables/Item.h"
#include "ui/framework/Screens.h"

namespace WebClientController {

using MineChest = DBGame_tb_player_mine_chest;

void Mine_Get_Chests(Callback<Records<MineChest>> callback) { SendForList({"/mine/get_chests"}, callback); }

void Mine_Unlock_Chests(const MineChest& chest, Callback<std::shared_ptr<MineChest>> callback) {
  // Only the slot number is sent. The chest passed in stays as it was; its new state is the record
  // given to the callback.
  Send({"/mine/unlock_chests", Params{{"slot_no", chest.slot_no}}}, Answer(callback, nullptr),
       [](const Reply& reply, auto& answer) {
         if (reply.Code() == -1) EditorDebug::Log("진행중인게 있음");    // something is under way
         if (reply.Code() == -2) EditorDebug::Log("이미 언락되어있음");  // unlocked already
         if (reply.IsSuccess()) answer(reply.RecordOf<MineChest>("chest"));
       });
}

void Mine_Claim_Chests(const MineChest& chest, Callback<bool, Records<DBGame_tb_item>> callback) {
  Send({"/mine/claim_chests", Params{{"slot_no", chest.slot_no}}}, Answer(callback, false, {}),
       [](const Reply& reply, auto& answer) {
         if (reply.Code() == -1) EditorDebug::Log("해금되지 않음");              // not unlocked
         if (reply.Code() == -2) EditorDebug::Log("필요 아이템 부족");           // an item is missing
         if (reply.Code() == -3) EditorDebug::Log("획득한 아이템이 없는 오류");  // nothing was found, which is an error
         if (!reply.IsSuccess()) return;
         const auto items = reply.ListOf<DBGame_tb_item>("items");
         // An item is announced to the collection only if it has a table row and isn't marked as a
         // mail item.
         for (const auto& item : items)
           if (const auto* row = Table_Item_Base::GetItem(item->item_id); row && !item->mailitem)
             Inventory::Instance().AlertCollection(item->item_id, item->item_count, row->_item_type);
         // The items are captured by copy, so they outlive the reply while the reload runs. The
         // mail request is started before the callback but not waited for, so the mail may still
         // be the old one when the caller hears.
         ReloadBelongings([items, opened = answer.Postpone()](bool) {
           GetPlayerMail({});
           opened(true, items);
         });
       });
}

void Mine_Get_Upgrade_State(Callback<Records<DBGame_tb_player_mine_upgrade>> callback) {
  SendForList({"/mine/get_upgrade_state"}, callback);
}

void Mine_Upgrade_Stage(std::shared_ptr<DBGame_tb_player_mine_upgrade> stage, Callback<bool> callback) {
  // Built before the null check, so that a missing stage also reaches the callback as a failure.
  Answer caller(callback, false);
  if (!stage) return caller.Fail();
  Send({"/mine/upgrade_stage", Params{{"dungeon_id", stage->dungeon_id}, {"stage_no", stage->stage_no}}}, caller,
       [stage](const Reply& reply, auto& answer) {
         // The code for a missing item is the one refusal with a message; it then leaves through
         // the success check below like the others.
         if (reply.Code() == -3)
           Tell(TableManager::GetString(1096 /* You don't have enough: {0} */,
                                        TableManager::GetItemName(ItemId::kStarPick)));
         if (!reply.IsSuccess()) return;
         // The lambda shares ownership of the stage, so the record lives until the reply, and
         // whoever else holds it sees the new level.
         reply.Update("dungeon_level", stage->dungeon_level);
         // Item and count come from the reply, so the bags lose what the server charged and no
         // price is worked out here.
         Inventory::Instance().ReduceInvenItem(reply.Int("need_item_id"), reply.Int("need_item_count"));
         answer(true);
       });
}

}  // namespace WebClientController
