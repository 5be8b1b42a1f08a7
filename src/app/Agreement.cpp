#include "app/Agreement.h"

#include "data/GlobalData.h"
#include "engine/value/Json.h"
#include "engine/value/TextFormat.h"
#include "game/items/inventory/Inventory.h"
#include "records/Account.h"
#include "records/Database.h"
#include "records/Item.h"
#include "records/Mail.h"
#include "records/Player.h"
#include "server/Command.h"
#include "server/LocalServer.h"
#include "server/rules/Describe.h"

using engine::Value;
using engine::ValueMap;

namespace {

// Nothing in an empty place.
Value Stack(int32_t item_id, int32_t count, const DBGame_tb_item_option* options, bool vested) {
  if (item_id == 0) return {};
  ValueMap stack{{"item", item_id}, {"count", count}, {"bound", vested}};
  if (options) stack["options"] = options->ToMap();
  return stack;
}

ValueMap StacksOf(const auto& slots) {
  ValueMap stacks;
  for (const auto& slot : slots) {
    const auto* options = slot->_itemInfo ? slot->_itemInfo->_raw_options.get() : nullptr;
    stacks[std::to_string(slot->_id)] = Stack(slot->ItemKey(), slot->_item_count, options, slot->_vested);
  }
  return stacks;
}

template <class Row>
const Row& RowIn(const std::shared_ptr<Row>& entry) {
  return *entry;
}
template <class Row>
const Row& RowIn(const std::pair<int32_t, std::shared_ptr<Row>>& entry) {
  return *entry.second;
}

ValueMap StacksInRows(const auto& rows) {
  ValueMap stacks;
  for (const auto& entry : rows) {
    const auto& row = RowIn(entry);
    stacks[std::to_string(row.id)] = Stack(row.item_id, row.item_count, row.item_options.get(), row.vested);
  }
  return stacks;
}

// The same record twice: as the client has it, and as it would be told it now.
struct Heroes {
  ValueMap here, there;
};

// `described`: what the server would send. The client's items are those in its slots: its rows are only what it was
// told last. It knows nothing of letters that have come since it last looked.
Heroes BothHeroes(const ValueMap& described, const ValueMap& account) {
  const GlobalData& global = GlobalData::Instance();
  const DBGame_tb_player& played = *global._selected_player;
  DBGame_tb_player fresh(&described, true);
  int32_t last_letter = 0;
  for (const auto& letter : played.mails) last_letter = std::max(last_letter, letter->id);
  std::erase_if(fresh.mails, [=](const auto& letter) { return letter->id > last_letter; });

  Heroes heroes{played.ToMap(), fresh.ToMap()};
  const auto add = [&heroes](const char* name, Value here, Value there) {
    heroes.here[name] = std::move(here);
    heroes.there[name] = std::move(there);
  };
  const Inventory& items = Inventory::Instance();
  add("account", global._database->account->ToMap(), DBGame_tb_account(&account).ToMap());
  add("places in the bags", items.pInvenSlots().size(), fresh.inventory.size());
  add("inventory", StacksOf(items.pInvenSlots()), StacksInRows(fresh.inventory));
  add("equipment", StacksOf(items.pEquipSlots()), StacksInRows(fresh.equipment));
  add("innwarehouse_items", StacksOf(items.pWarehouseSlots()), StacksInRows(fresh.innwarehouse_items));
  add("bookcase", StacksOf(items.pHouseBookcaseSlots()), StacksInRows(fresh.bookcase));
  add("decocase", StacksOf(items.pHouseDecocaseSlots()), StacksInRows(fresh.decocase));
  add("disassembled_items", StacksOf(items.pDisassembleResultSlots()), StacksInRows(fresh.disassembled_items));
  return heroes;
}

// What may differ between client and server, and why. All else is the same.
bool MayDiffer(std::string_view path, const Value& here, const Value& there) {
  constexpr double kSlack = 2;  // seconds
  const std::string_view name = path.substr(path.rfind('/') + 1);
  const auto is_any = [](std::string_view text, std::initializer_list<std::string_view> beginnings) {
    return std::ranges::any_of(beginnings, [=](std::string_view beginning) { return text.starts_with(beginning); });
  };
  // What others do, and what comes by mail, is heard of when the client asks.
  if (is_any(name, {"last_login_time", "friend_last_access", "past_sec", "current_time", "mail_new", "rank_"}) ||
      is_any(path, {"/guild_member", "/guild_info/supplydepot/", "/guide_mission_stage_clear/"}))
    return true;
  // That a letter is read or emptied is known at once; when, only once the box is loaded anew.
  if (name == "date_read") return true;
  // Who has said yes to the hero is on the list that the friends' screen loads.
  if (path.starts_with("/friends/") && here.IsNothing()) return true;
  // Of somebody who has just become a friend, the client knows no more than who it is.
  if (is_any(path, {"/friends/"}) && is_any(name, {"id", "player_name"})) return true;
  // The client begins to count a quest's monsters with the first that falls.
  if (is_any(path, {"/npcquest_monsters/", "/npcquest_named_monsters/"})) {
    const Value* kills = there.Map() ? there.Map()->Find("kill_count") : nullptr;
    if (name == "id" || name == "player_id" || (here.IsNothing() && kills && kills->Number() == 0)) return true;
  }
  if (!here.Number() || !there.Number()) return false;
  // Seconds run down on both sides, but the client is only told now and then.
  if (name == "remains" || is_any(name, {"remainsec", "remain_sec", "remain_time", "remaintime", "remain_nexttime",
                                         "paid_pass_stageclear_remains"}))
    return *here.Number() + kSlack >= *there.Number() || *there.Number() <= 0;
  if (name == "date_get_item") return *here.Number() > 0 && *there.Number() > 0;
  // The server hears of a mission's steps when it can be taken up again from there, and of a talk when it ends.
  if (is_any(path, {"/tutorial/"}))
    return *here.Number() > *there.Number() || *here.Number() == DBGame_tb_player::TUTORIAL_COMPLETE;
  if (name == "conversation_count") return *here.Number() > *there.Number();
  // Only the server counts these, sweeps too; the client is told by their screens, or at its next arrival in a village.
  return (is_any(name, {"player_level", "guild_master_level"}) ||
          is_any(path, {"/stages/", "/guide_mission/", "/weekly_hard_quest/"})) &&
         *here.Number() <= *there.Number();
}

// Records are found by their id, or else by what they are of, and all else by its place.
ValueMap ByName(const engine::ValueList& list) {
  ValueMap named;
  for (size_t place = 0; place < list.size(); ++place) {
    std::string name = "number " + std::to_string(place);
    for (const char* key : {"item_id", "id", "friend_id", "quest_id"})
      if (const Value* id = list[place].Map() ? list[place].Map()->Find(key) : nullptr; id && id->ToText() != "0")
        name = id->ToText();
    named[named.Contains(name) ? name + " again, at " + std::to_string(place) : name] = list[place];
  }
  return named;
}

// Gives a line for each difference that nothing excuses.
using Excuse = bool (*)(std::string_view path, const Value& is, const Value& should);
std::string Compare(const std::string& path, const Value& is, const Value& should, Excuse excuse) {
  if (is == should || (excuse && excuse(path, is, should))) return {};
  if (is.List() && should.List()) return Compare(path, ByName(*is.List()), ByName(*should.List()), excuse);
  if (is.Map() && should.Map()) {
    std::set<std::string> keys;
    for (const ValueMap* map : {is.Map(), should.Map()})
      for (const auto& [key, value] : *map) keys.insert(key);
    const auto value_in = [](const Value& map, const std::string& key) {
      const Value* found = map.Map()->Find(key);
      return found ? *found : Value();
    };
    std::string differences;
    for (const std::string& key : keys)
      differences += Compare(path + "/" + key, value_in(is, key), value_in(should, key), excuse);
    return differences;
  }
  const auto text = [](const Value& value) {
    return value.Map() || value.List() ? engine::WriteJson(value) : value.IsNothing() ? "nothing" : value.ToText();
  };
  return engine::Format("\n  {0}: {1} in place of {2}", path, text(is), text(should));
}

ValueMap AnswersOf(server::LocalServer& server, int32_t hero_id) {
  ValueMap answers;
  server.Visit([&](server::World& world) {
    const server::HeroRecord* hero = world.PeekHero(hero_id);
    if (!hero) return;
    const ValueMap data{{"player_id", std::to_string(hero_id)}, {"limit", 100}};
    for (const char* question : server::Questions())
      answers[question] =
          server::RunCommand(world, world.AccountOf(*hero), hero_id, question, data).value_or(ValueMap());
  });
  return answers;
}

}  // namespace

// Compares these parts of the hero's record, or with none all.
static std::string Differences(server::LocalServer& server, std::span<const std::string_view> parts) {
  const GlobalData& global = GlobalData::Instance();
  if (!global._selected_player || !global._selected_player->stat || !global._database->account) return {};
  ValueMap described, account;
  server.Visit([&, id = global._selected_player->id](server::World& world) {
    const auto hero = world.FindHero(id);
    if (!hero) return;
    described = server::Describe(world, *hero);
    account = world.AccountOf(*hero).record->ToMap();
  });
  if (described.empty()) return {};
  const auto [here, there] = BothHeroes(described, account);
  if (parts.empty()) return Compare("", here, there, MayDiffer);
  std::string differences;
  for (const std::string_view part : parts)
    differences += Compare("/" + std::string(part), *here.Find(part), *there.Find(part), MayDiffer);
  return differences;
}

std::string AllDifferencesFromServer(server::LocalServer& server) { return Differences(server, {}); }

std::string DifferencesFromServer(server::LocalServer& server) {
  static constexpr std::string_view kBelongings[] = {"gold",     "redsoulstone",       "account",           "stat",
                                                     "skins",    "places in the bags", "inventory",         "equipment",
                                                     "bookcase", "decocase",           "innwarehouse_items"};
  return Differences(server, kBelongings);
}

std::string LossesAtRestart(server::LocalServer& server) {
  const auto hero = GlobalData::Instance()._selected_player;
  if (!hero) return {};
  AnswersOf(server, hero->id);  // some things are only told the first time
  const ValueMap before = AnswersOf(server, hero->id);
  server.ReadAgain();
  return Compare("", AnswersOf(server, hero->id), before, nullptr);
}
