/*
 * Completes a player record after its fields are read, so that other code finds the records it
 * needs. ReadRest creates the missing sub-records and then takes backups of the three quest
 * records. The checking constructor goes further: it logs the expected parts that the reply lacks
 * and puts defaults in place for the tutorial, pray and house.
 */
#include "core/EditorDebug.h"
#include "records/Account.h"
#include "records/Item.h"
#include "records/Player.h"
#include "records/Pvp.h"
#include "records/Quest.h"
#include "records/Shop.h"
#include "records/Stage.h"

void DBGame_tb_player::ReadRest(const engine::ValueMap&) {
  // Makes an empty record only where the pointer is null, so what was read stays. The type is
  // taken from the pointer itself; decltype does not evaluate the expression, so a null pointer
  // does no harm there.
  const auto fill_in = [](auto& record) {
    using Record = std::remove_reference_t<decltype(*record)>;
    if (!record) record = std::make_shared<Record>();
  };
  // Replaced by a new one whatever it held, unlike the records below.
  store_items = std::make_shared<StoreItems>();
  fill_in(tomb_dungeon);
  fill_in(tomb_dungeon_weekly);
  fill_in(admob_expbuycash);
  fill_in(admob_goldbox);
  fill_in(today_quest);
  fill_in(weekly_quest);
  fill_in(weekly_hard_quest);

  // A backup has the counters, but not the id.
  const auto back_up = [](const std::shared_ptr<DBGame_tb_player_quest>& quest) {
    // A copy and not a second pointer to the same record, or clearing the id would clear that of
    // the live quest too.
    auto backup = std::make_shared<DBGame_tb_player_quest>(*quest);
    backup->id = 0;
    return backup;
  };
  // Must follow the fill-in above, since back_up dereferences the quest that it is given.
  today_quest_backup = back_up(today_quest);
  weekly_quest_backup = back_up(weekly_quest);
  weekly_hard_quest_backup = back_up(weekly_hard_quest);
}

// The reading constructor runs to its end before this body starts, so the checks see a record that
// is already read. Without a map, or with valid_checking off, there are no warnings and none of
// the defaults below.
DBGame_tb_player::DBGame_tb_player(const engine::ValueMap* dic, bool valid_checking) : DBGame_tb_player(dic) {
  if (!dic || !valid_checking) return;
  static constexpr const char* kExpected[] = {"tickets",
                                              "attendance_reward",
                                              "attendance_reward_loop",
                                              "attendance_event",
                                              "stat",
                                              "pray",
                                              "house",
                                              "pets",
                                              "cashitem_buy_log",
                                              "skins",
                                              "skills",
                                              "skill_quickslot",
                                              "innwarehouse_items",
                                              "mails",
                                              "purchased_deco_item",
                                              "inventory",
                                              "equipment",
                                              "quickslot",
                                              "deco",
                                              "stages",
                                              "stages_enter_limit",
                                              "stages_extra_ticket",
                                              "stages_mopping_ticket",
                                              "relationship_with_objects",
                                              "npcquests",
                                              "npcquest_monsters",
                                              "npcquest_named_monsters",
                                              "bookcase",
                                              "decocase",
                                              "disassembled_items",
                                              "buffs",
                                              "perks",
                                              "friends",
                                              "collection_item",
                                              "collection_stat",
                                              "inapp_limit_week",
                                              "inapp_limit_month",
                                              "inapp_limit_chatacter",
                                              "inapp_limit_account"};
  // Words for the log where they differ from the key: a missing stat gives "NO STAT DATA", while
  // missing pets, which have no entry here, give "NO pets DATA".
  static const std::map<std::string_view, const char*> kWords = {
      {"stat", "STAT"},
      {"skins", "SKINS"},
      {"house", "HOUSE"},
      {"stages_extra_ticket", "extra_stage_ticket"}};
  for (const char* key : kExpected) {
    const engine::Value* value = dic->Find(key);
    // A key that is there but holds nothing counts as missing. The loop only warns and leaves the
    // record as it is.
    if (value && !value->IsNothing()) continue;
    const auto word = kWords.find(key);
    EditorDebug::LogWarning(std::string("NO ") + (word == kWords.end() ? key : word->second) + " DATA");
  }
  if (!dic->FindList("tutorial")) {
    EditorDebug::LogWarning("NO TUTORIAL DATA");
    // Without a list in the reply, tutorial becomes 50 entries of 1.
    tutorial.assign(50, 1);
  }
  // The warnings above do not create anything, so these two are made here if they are still null.
  if (!pray) pray = std::make_shared<DBGame_tb_player_pray>();
  if (!house) house = std::make_shared<DBGame_tb_player_house>();
}
