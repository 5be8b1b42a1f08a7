/*
 * Adds to the records what reading plain fields cannot do: words that stand for enum values,
 * records nested as JSON texts, lists of item options and times reckoned from the engine's clock.
 * A ReadRest sets or corrects members from the reply's map, and some need a plain field to be read
 * before, such as remain_seconds. A WriteRest puts its part into the outgoing map under the key
 * that reading looks for. The word tables serve both directions.
 */
#include "core/EditorDebug.h"
#include "data/records/ItemOptions.h"
#include "data/records/RecordReader.h"
#include "engine/core/Engine.h"
#include "engine/value/Json.h"
#include "records/Channel.h"
#include "records/Guild.h"
#include "records/Item.h"
#include "records/Mail.h"
#include "records/Mine.h"
#include "records/Player.h"
#include "records/Pvp.h"
#include "records/Shop.h"
#include "records/Stage.h"

// What reading records from replies, and writing them, takes beyond their plain fields.

namespace {

bool Holds(const engine::ValueMap& dic, std::string_view key) {
  const engine::Value* value = dic.Find(key);
  return value && !value->IsNothing();
}

std::string TextOf(const engine::ValueMap& dic, std::string_view key) {
  const engine::Value* value = dic.Find(key);
  return value ? value->ToText() : std::string();
}

// A record that comes as a JSON text; none when its key holds nothing.
template <class Record>
std::shared_ptr<Record> FromJsonText(const engine::ValueMap& dic, std::string_view key) {
  if (!Holds(dic, key)) return nullptr;
  const std::optional<engine::Value> value = engine::ReadJson(TextOf(dic, key));
  // A text that is no JSON still gives a record, made from no map and so left at its defaults.
  // Callers can thus tell a missing key from a bad text.
  return std::make_shared<Record>(value ? value->Map() : nullptr);
}

template <class E>
using Words = std::span<const std::pair<std::string_view, E>>;

// The type_identity keeps the words out of deduction, so that a plain array can be passed; E must
// then be named by the caller.
template <class E>
E ValueOf(std::type_identity_t<Words<E>> words, std::string_view text) {
  const auto found =
      std::find_if(words.begin(), words.end(), [&](const auto& word) { return word.first == text; });
  return found == words.end() ? E{} : found->second;
}
// Here E is deduced from the value alone, and the array still converts to a span.
template <class E>
std::string_view WordOf(std::type_identity_t<Words<E>> words, E value) {
  const auto found =
      std::find_if(words.begin(), words.end(), [&](const auto& word) { return word.second == value; });
  return found == words.end() ? std::string_view() : found->first;
}

// The words are compared letter for letter and do not all follow the enum's names: "Set" stands
// for Epic and "Acient" for Ego.
constexpr std::pair<std::string_view, EEquipRarity> kRarityWords[] = {
    {"Common", EEquipRarity::Common}, {"Excellent", EEquipRarity::Excellent}, {"Rare", EEquipRarity::Rare},
    {"Set", EEquipRarity::Epic},      {"Legend", EEquipRarity::Legend},       {"Acient", EEquipRarity::Ego}};

constexpr std::pair<std::string_view, EItemType> kGroupWords[] = {
    {"weapon", EItemType::Weapon},      {"helm", EItemType::Helm},   {"armor", EItemType::Armor},
    {"gloves", EItemType::Gloves},      {"shoes", EItemType::Shoes}, {"necklace", EItemType::Necklace},
    {"earring", EItemType::Earring},    {"ring", EItemType::Ring},   {"material", EItemType::Material},
    {"skillbook", EItemType::SkillBook}};

// The order is that of the elements in slots: slots[0] belongs to "slot1".
constexpr const char* kSlots[] = {"slot1", "slot2", "slot3", "slot4", "slot5"};

}  // namespace

void DBGame_tb_item_option::ReadRest(const engine::ValueMap& dic) {
  // An empty map leaves the record as it is, without option lists and without the seal set below.
  if (dic.empty()) return;
  // An item counts as sealed unless the reply says otherwise.
  if (!Holds(dic, "sealed")) is_sealed = true;
  rarity = ValueOf<EEquipRarity>(kRarityWords, TextOf(dic, "rarity"));
  // The three lists pick their own parts out of the same map.
  options = std::make_shared<ItemRandomOptionList>(&dic);
  produce_options = std::make_shared<ItemProduceOptionList>(&dic);
  runes = std::make_shared<DBRuneOptionList>(&dic);
}

void DBGame_tb_item_option::WriteRest(engine::ValueMap& dic) const {
  // None has no word in the table, so its key is left out.
  if (rarity != EEquipRarity::None) dic["rarity"] = WordOf(kRarityWords, rarity);
  const auto write = [&](const char* key, const auto& list) {
    engine::ValueList values;
    for (const auto& option : list) {
      // An option without a row in the tables is written with the id 0.
      engine::ValueMap entry{{"id", option->_tableInfo ? option->_tableInfo->_key : 0},
                             {"value", option->_value}};
      // Decided for each list type when compiling: the entry has a rune only where the options
      // have such a member.
      if constexpr (requires { option->_rune; }) entry["rune"] = option->_rune;
      values.emplace_back(std::move(entry));
    }
    dic[key] = std::move(values);
  };
  if (options) write("options", options->options);
  if (produce_options) write("produce_options", produce_options->produceOptions);
  if (runes) write("runes", runes->options);
}

void DBGame_tb_mail::ReadRest(const engine::ValueMap& dic) {
  // The key that holds something decides whose mail it is. A mail with an account_id is an account
  // mail even if a player_id comes with it.
  is_account_mail = Holds(dic, "account_id");
  if (const engine::Value* receiver = dic.Find(is_account_mail ? "account_id" : "player_id")) {
    receiver_id = AsInt32(*receiver);
  }
}

void DBGame_tb_mail::WriteRest(engine::ValueMap& dic) const {
  // Uses the same choice of key, so that reading the map again gives the same kind of mail.
  dic[is_account_mail ? "account_id" : "player_id"] = receiver_id;
}

void DBGame_tb_log_pvp::ReadRest(const engine::ValueMap& dic) {
  // A missing guild id becomes -1, whatever the field held before.
  if (!Holds(dic, "killer_guild_id")) killer_guild_id = -1;
  if (!Holds(dic, "killed_guild_id")) killed_guild_id = -1;
}

void DBGame_tb_guild::ReadRest(const engine::ValueMap&) {
  constexpr double kFreshSeconds = 60;
  // A moment 60 seconds ahead on the engine's clock: read at 100, it becomes 160.
  tick_for_update = static_cast<float>(engine::Engine::Current().clock.real_time + kFreshSeconds);
}

void DBGame_GuildInfo::ReadRest(const engine::ValueMap& dic) {
  // The depot comes as a map or as a list with that map in it.
  const auto first = [&](std::string_view key) {
    const engine::ValueList* list = dic.FindList(key);
    // An empty list, or a first element that is no map, gives null, and the record is then made
    // without a map.
    return list && !list->empty() ? list->front().Map() : nullptr;
  };
  // Only the list form is dealt with here; for any other form the member stays as it is.
  if (dic.FindList("supplydepot"))
    supplydepot = std::make_shared<DBGame_tb_guild_supplydepot>(first("supplydepot"));
  if (dic.FindList("supplydepot_member")) {
    supplydepot_member = std::make_shared<DBGame_tb_guild_supplydepot_member>(first("supplydepot_member"));
  }
}

// A negative value is raised to 0.
void DBGame_tb_raid::ReadRest(const engine::ValueMap&) { custom_hp = std::max(custom_hp, 0); }

void DBGame_tb_player_buff::ReadRest(const engine::ValueMap&) {
  // Turns the time left into a moment on the engine's clock, so remain_seconds must be read
  // before: 30 seconds left at 100 end at 130.
  endTime = static_cast<float>(engine::Engine::Current().clock.real_time + remain_seconds);
}

void DBGame_tb_player_skill_quickslot::ReadRest(const engine::ValueMap& dic) {
  std::vector<int32_t> all;
  for (const char* key : kSlots) {
    if (const engine::Value* slot = dic.Find(key)) all.push_back(AsInt32(*slot));
  }
  // All five keys or none: with one of them missing, the slots stay as they were. A key that holds
  // nothing still counts, as 0.
  if (all.size() == std::size(kSlots)) slots = std::move(all);
}

void DBGame_tb_player_skill_quickslot::WriteRest(engine::ValueMap& dic) const {
  // Writes no more than five slots, and fewer when the record has fewer.
  for (size_t i = 0; i < std::min(slots.size(), std::size(kSlots)); ++i) dic[kSlots[i]] = slots[i];
}

void DBGame_tb_player_purchased_deco_item::ReadRest(const engine::ValueMap& dic) {
  // The key is there but no record was read from it, so an empty one is put in its place.
  if (dic.Contains("item_options") && !item_options) item_options = std::make_shared<DBGame_tb_item_option>();
}

void DBGame_tb_player_roulette::ReadRest(const engine::ValueMap& dic) {
  if (const engine::Value* seconds = dic.Find("remain_nexttime")) {
    remain_nexttime = static_cast<float>(AsInt32(*seconds));
  }
}

void DBGame_tb_player_collection_stat::ReadRest(const engine::ValueMap& dic) {
  // An unknown or missing word gives the enum's zero value.
  item_type = ValueOf<EItemType>(kGroupWords, TextOf(dic, "group"));
}

void DBGame_tb_player_collection_stat::WriteRest(engine::ValueMap& dic) const {
  dic["group"] = WordOf(kGroupWords, item_type);
}

void DBGame_DungeonClear_Condition::ReadRest(const engine::ValueMap& dic) {
  // Looks for "true" anywhere in the text, in small letters, so the word may stand among other
  // characters.
  scout = TextOf(dic, "scout").find("true") != std::string::npos;
}

void DBGame_DungeonClear_Condition::WriteRest(engine::ValueMap& dic) const {
  dic["scout"] = scout ? "true" : "false";
}

void DBGame_tb_player_dungeon::ReadRest(const engine::ValueMap& dic) {
  // Set in every case: without the key, an earlier condition is dropped.
  clear_condition = FromJsonText<DBGame_DungeonClear_Condition>(dic, "clear_condition");
}

void DBGame_tb_player_dungeon::WriteRest(engine::ValueMap& dic) const {
  // The record goes out as a JSON text inside the map, which is the form that reading expects.
  if (clear_condition) dic["clear_condition"] = engine::WriteJson(clear_condition->ToMap());
}

void DBGame_tb_player_mine_stage::ReadRest(const engine::ValueMap& dic) {
  stage = FromJsonText<MineStage>(dic, "stage");
}

void DBGame_tb_player_mine_stage::WriteRest(engine::ValueMap& dic) const {
  if (stage) dic["stage"] = engine::WriteJson(stage->ToMap());
}

void DBGame_tb_player_mine_stage_action::ReadRest(const engine::ValueMap& dic) {
  player_action = FromJsonText<MineObject>(dic, "player_action");
}

void DBGame_tb_player_mine_stage_action::WriteRest(engine::ValueMap& dic) const {
  if (player_action) dic["player_action"] = engine::WriteJson(player_action->ToMap());
}

void DBCMS_config::ReadRest(const engine::ValueMap& dic) {
  // A row without a name loses its value as well.
  if (!Holds(dic, "name")) value.clear();
}
