/*
 * Completes what the hero's records read from and write to maps when a field needs more than a
 * plain copy: parts that must exist, buff times, quickslots and words for item types. It also
 * turns the steps of permanent upgrades into effects through a table. Reading a hero fills in
 * missing parts first and takes quest backups afterwards. The checking constructor reads the same
 * way, then logs which expected keys the map lacks.
 */
#include "records/Player.h"

#include "core/EditorDebug.h"
#include "core/time/SecondsSinceStart.h"
#include "data/records/RecordReader.h"
#include "data/tables/TableManager.h"
#include "engine/value/Numbers.h"
#include "records/Account.h"
#include "records/Item.h"
#include "records/Mail.h"
#include "records/Pvp.h"
#include "records/Quest.h"
#include "records/Shop.h"
#include "records/Stage.h"
#include "tables/Character.h"
#include "tables/Stage.h"
#include "tables/World.h"

void DBGame_tb_player::ReadRest(const engine::ValueMap& dic) {
  RecordReader reader(dic);
  reader("paiduser", paiduser);
  // The store items start afresh on each reading and are not taken from the map.
  store_items = std::make_shared<StoreItems>();
  // Rules and screens take these for granted, also when a hero comes from an earlier version. What is missing of the
  // others says something, such as that a calendar has yet to begin.
  FillIn(tomb_dungeon, tomb_dungeon_weekly, admob_expbuycash, admob_goldbox, today_quest, weekly_quest,
         weekly_hard_quest, pray, house, stat, deco, stages_extra_enter_ticket, stages_mopping_ticket,
         event_snow_collect, upgrade, guide_mission, cashitem_free);

  // The backups come after FillIn, because the quests may have been null until then and Backup is
  // called on them.
  today_quest_backup = today_quest->Backup();
  weekly_quest_backup = weekly_quest->Backup();
  weekly_hard_quest_backup = weekly_hard_quest->Backup();
}

// The delegated constructor has already read the map when the body runs. The check reports missing
// data but rejects nothing; the tutorial is the one field that it changes.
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
  // These keys appear in the log under another word: a missing stages_extra_ticket is reported as
  // "NO extra_stage_ticket DATA". The others are logged as they are.
  static const std::map<std::string_view, const char*> kWords = {
      {"stat", "STAT"}, {"skins", "SKINS"}, {"house", "HOUSE"}, {"stages_extra_ticket", "extra_stage_ticket"}};
  for (const char* key : kExpected) {
    const engine::Value* value = dic->Find(key);
    // A key that is there but holds nothing counts as missing too.
    if (value && !value->IsNothing()) continue;
    const auto word = kWords.find(key);
    EditorDebug::LogWarning(std::string("NO ") + (word == kWords.end() ? key : word->second) + " DATA");
  }
  if (!dic->FindList("tutorial")) {
    EditorDebug::LogWarning("NO TUTORIAL DATA");
    // Fifty steps of 1 stand in for the missing list. GetTutorialStep reads it by mission number,
    // so the position in it matters.
    tutorial.assign(50, 1);
  }
}

// Empties only what is named here; perks, skills, quests and guild data stay. Afterwards stat and
// deco are null: AddExp and UpdatePlayerStat then do nothing and GetDeco gives zeros, but SetDeco
// needs a deco to write to.
void DBGame_tb_player::Clear() {
  stat = nullptr;
  deco = nullptr;
  purchased_deco.clear();
  skins.clear();
  equipment.Clear();
  inventory.Clear();
  dungeons.clear();
  quickslot.clear();
  mails.clear();
  sended_mails.clear();
  tutorial.assign(50, TUTORIAL_INIT);
}

// ---- What belongs to a hero ----

static float EndOf(const DBGame_tb_player_buff& buff) {
  // Turns a duration into a moment on the clock that counts from the start: 30 seconds left at
  // 120.5 gives 150.5.
  return static_cast<float>(SecondsSinceStart() + buff.remain_seconds);
}
// The map tells only how long the buff still lasts, so the end is fixed at the moment of reading.
// Reading late moves the end back by as much.
void DBGame_tb_player_buff::ReadRest(const engine::ValueMap&) { endTime = EndOf(*this); }

std::shared_ptr<DBGame_tb_player_buff> DBGame_tb_player_buff::Renewed() const {
  auto copy = std::make_shared<DBGame_tb_player_buff>(*this);
  // The copy lasts the full remain_seconds from now, whatever has already run off the original,
  // which keeps its own end.
  copy->endTime = EndOf(*this);
  return copy;
}

static constexpr const char* kSlots[] = {"slot1", "slot2", "slot3", "slot4", "slot5"};

void DBGame_tb_player_skill_quickslot::ReadRest(const engine::ValueMap& dic) {
  std::vector<int32_t> all;
  for (const char* key : kSlots) {
    if (const engine::Value* slot = dic.Find(key)) all.push_back(AsInt32(*slot));
  }
  // All five or nothing: if the map has only slot1 to slot4, slots stays as it was, so that no key
  // is taken for another's place.
  if (all.size() == std::size(kSlots)) slots = std::move(all);
}

void DBGame_tb_player_skill_quickslot::WriteRest(engine::ValueMap& dic) const {
  // Writes no more than there are keys, and no more than there are slots. Three slots give slot1
  // to slot3, which ReadRest would then pass over as incomplete.
  for (size_t i = 0; i < std::min(slots.size(), std::size(kSlots)); ++i) dic[kSlots[i]] = slots[i];
}

void DBGame_tb_player_purchased_deco_item::ReadRest(const engine::ValueMap& dic) {
  // When the key is there but reading has left no options, an empty object takes their place, so
  // that the key's presence is not lost.
  if (dic.Contains("item_options") && !item_options) item_options = std::make_shared<DBGame_tb_item_option>();
}

// One table serves both directions. A group added here can be read and written without other
// changes.
static constexpr std::pair<std::string_view, EItemType> kGroupWords[] = {
    {"weapon", EItemType::Weapon},      {"helm", EItemType::Helm},   {"armor", EItemType::Armor},
    {"gloves", EItemType::Gloves},      {"shoes", EItemType::Shoes}, {"necklace", EItemType::Necklace},
    {"earring", EItemType::Earring},    {"ring", EItemType::Ring},   {"material", EItemType::Material},
    {"skillbook", EItemType::SkillBook}};

void DBGame_tb_player_collection_stat::ReadRest(const engine::ValueMap& dic) {
  item_type = ValueOf<EItemType>(kGroupWords, TextOf(dic, "group"));
}

void DBGame_tb_player_collection_stat::WriteRest(engine::ValueMap& dic) const {
  dic["group"] = WordOf(kGroupWords, item_type);
}

std::shared_ptr<DBGame_tb_player_friend> DBGame_tb_player_friend::WithoutPlace() const {
  // Only the copy loses its place; the friend that the hero holds keeps channel, region, room and
  // position.
  auto copy = std::make_shared<DBGame_tb_player_friend>(*this);
  copy->channel.clear();
  copy->region_id = copy->room_id = 0;
  copy->position = {};
  return copy;
}

std::string DBGame_tb_player_friend::GetRegionName() const {
  const auto* region = Table_World::GetItem(region_id);
  const auto* dungeon = Table_Stage_Dungeon::GetItem(region_id);  // who is out on a stage
  // A region of the world goes before a dungeon with the same id. If neither table knows the id,
  // the name is looked up with 0.
  return TableManager::GetString(region ? region->_name : dungeon ? dungeon->_dungeon_name : 0);
}

// ---- Permanent upgrades ----

int32_t DBGame_tb_player_upgrade::GetTotalLevel() const {
  int32_t total = 0;
  // A new kind of upgrade has to be added to this list as well, or the total leaves it out.
  for (const int32_t steps : {move_speed_up, offline_max_time_up, offline_reward_up, reinforce_success_ratio_up,
                              potion_effect_up, food_effect_up, mana_down, skill_cool_down, default_attack_speed_down})
    engine::Increase(total, steps);
  return total;
}

static float EffectOf(int32_t kind, int32_t steps) {
  // The table gives the effect of one step, and steps add up evenly: a ratio of 0.5 with 4 steps
  // gives 2. Without a row the upgrade has no effect.
  const auto* effect = Table_PlayerUpgrade_Effect::GetItem(kind);
  return effect ? effect->_ratio * static_cast<float>(steps) : 0;
}
// The first argument is the row's key in the effect table, so these numbers must stay in line with
// the table.
float DBGame_tb_player_upgrade::MoveSpeedUp() const { return EffectOf(1, move_speed_up); }
float DBGame_tb_player_upgrade::OfflineMaxTimeUp() const { return EffectOf(2, offline_max_time_up); }
float DBGame_tb_player_upgrade::OfflineRewardUp() const { return EffectOf(3, offline_reward_up); }
float DBGame_tb_player_upgrade::ReinforceSuccessRatioUp() const { return EffectOf(4, reinforce_success_ratio_up); }
float DBGame_tb_player_upgrade::PotionEffectUp() const { return EffectOf(5, potion_effect_up); }
float DBGame_tb_player_upgrade::FoodEffectUp() const { return EffectOf(6, food_effect_up); }
float DBGame_tb_player_upgrade::ManaDown() const { return EffectOf(7, mana_down); }
float DBGame_tb_player_upgrade::CoolDown() const { return EffectOf(8, skill_cool_down); }
float DBGame_tb_player_upgrade::AttackDelayDown() const { return EffectOf(9, default_attack_speed_down); }
