/*
 * Finds commands by their path, lets the day turn ahead of them and reads their parameters.
 * Commands enter a map while the program starts; RunCommand finds one there, notes the visit,
 * turns the calendar of the account's heroes that have not seen today yet, and only then calls it.
 * Which day and week a hero or account has seen stands in the world's books. The methods of Call
 * give 0 or something empty for bad input, so commands need no error handling of their own for it.
 */
#include "server/Command.h"

#include "core/ScriptExtensions.h"
#include "data/lookups/Quests.h"
#include "data/records/RecordReader.h"
#include "engine/core/Log.h"
#include "engine/crypto/Base64.h"
#include "engine/crypto/Cipher.h"
#include "engine/value/Json.h"
#include "engine/value/Unicode.h"
#include "records/Account.h"
#include "records/Player.h"

namespace server {
namespace {

// When a hero, or any of an account, was last played.
struct LastPlayed {
  // A new page holds 0, which is neither today nor this week, so a new hero gets both its first
  // week and its first day. An account's page uses only the day.
  int32_t day = 0, week = 0;
  BOOK("last played", day, week)
};

// Filled while the program starts, before any server runs.
std::map<std::string, Command>& Commands() {
  // Made at first use, so source files may register their commands in whatever order they start.
  static std::map<std::string, Command> commands;
  return commands;
}

// What a hero can ask the server without changing anything.
// clang-format off
constexpr const char* kQuestions[] = {
    "/player/get", "/players", "/account", "/account/get_noti", "/account/get_friends_coupon",
    "/player/playing_stat", "/player/guidemission", "/player/dailyquest", "/player/pass_stageclear_get",
    "/player/free_with_ad", "/player/get_tickets", "/player/update_attendance_reward", "/player/update_attendance_event",
    "/skins", "/pets", "/buff", "/inapp/cashitem_free", "/inapp/get_limits", "/event/get_snow", "/offline_info",
    "/mail/player", "/mail/account", "/sendedmail/player", "/inn_warehouse/get",
    "/item/get_collection", "/item/roulette_get_info", "/item/get_player_shop_weapons", "/item/get_player_shop_defense",
    "/item/auction/mylist", "/item/auction/mysoldlist", "/item/auction/logs",
    "/guild/get_guild_data", "/guild/get_supplydepot", "/guild/get_board_contents", "/friend/get", "/friend/get_request",
    "/mine/get_chests", "/mine/get_upgrade_state", "/stage/get_raidinfo", "/stage/get_raidstore",
    "/stage/get_climbs_left_weekly",
    "/pvp/normal/get_info", "/pvp/normal/get_store", "/statistics/pvp", "/arena/pvp_nvsn_get_rule"};
// clang-format on

void TurnCalendar(World& world, HeroRecord& hero) {
  LastPlayed& last = world.Book<LastPlayed>(hero);
  // The exchange stores the new week before the work is done and hands back the old one. Weeks
  // change on Mondays: day 3 gives (3 + 3) / 7 = 0, day 4 gives 1. However many weeks a hero was
  // away, this happens once.
  if (std::exchange(last.week, world.clock.Week()) != world.clock.Week()) Whenever().new_week.Happen(world, hero);
  if (std::exchange(last.day, world.clock.Day()) != world.clock.Day()) Whenever().new_day.Happen(world, hero);
}

}  // namespace

Occasions& Whenever() {
  static Occasions occasions;
  return occasions;
}

std::span<const char* const> Questions() { return kQuestions; }

void AddCommands(std::initializer_list<std::pair<const char*, Command>> commands) {
  // A path that is registered again gets the later command.
  for (const auto& [path, command] : commands) Commands()[path] = command;
}

std::vector<std::string> CommandPaths() {
  const auto paths = std::views::keys(Commands());
  return {paths.begin(), paths.end()};
}

Command ForHero(Command command) {
  // Commands wrapped in this may use call.hero without a check.
  return [command = std::move(command)](const Call& call) { return call.hero ? command(call) : std::nullopt; };
}

void NoteVisit(World& world, const Account& account) {
  const LastPlayed* last = world.Peek<LastPlayed>(account);
  // Written only when the day differs, so later commands of the same day leave the page alone.
  if (!last || last->day != world.clock.Day()) world.Book<LastPlayed>(account).day = world.clock.Day();
}

bool WasHereLately(const World& world, const Account& account) {
  constexpr int32_t kLastDays = 3;
  const LastPlayed* last = world.Peek<LastPlayed>(account);
  // With a last visit on day 100, day 103 still counts and day 104 does not. The absolute value
  // treats a visit that lies ahead, after the clock was put back, in the same way.
  return last && std::abs(world.clock.Day() - last->day) <= kLastDays;
}

Answer RunCommand(World& world, Account& account, int32_t hero_id, const std::string& path,
                  const engine::ValueMap& data, bool can_day_turn) {
  const auto command = Commands().find(path);
  if (command == Commands().end()) {
    // The path comes from the client. Cutting it at 80 bytes may split a letter, so it is repaired
    // after the cut.
    engine::LogWarning("server", "the local server does not know " + engine::RepairText(path.substr(0, 80)));
    return std::nullopt;
  }
  if (can_day_turn) NoteVisit(world, account);
  // The day turns for all heroes of the account, so that one that is being chosen is loaded as it is today.
  for (const auto& [id, hero] : account.heroes) {
    const LastPlayed* last = world.Peek<LastPlayed>(*hero);
    // Comparing days is enough, since a new week comes with a new day. A clock that was put back
    // turns the day as well.
    if (can_day_turn && (!last || last->day != world.clock.Day())) TurnCalendar(world, *world.FindHero(id));
  }
  // The id comes from the client. One that is not in this account gives no hero, and ForHero then
  // refuses.
  const auto hero = account.heroes.Find(hero_id) ? world.FindHero(hero_id) : nullptr;
  const int64_t soul_stones = account.record->Cash();
  Answer answer = command->second({world, account, hero, data});
  // Compares the balance before and after, so commands that spend need not report it themselves. A
  // fall from 100 to 70 is noted once, whatever the amount.
  if (hero && account.record->Cash() < soul_stones) NoteService(*hero, EQuestType::Soulstone_Use);
  return answer;
}

int32_t Call::Int(std::string_view key) const { return ScriptExtensions::AsInt(Text(key)); }
int64_t Call::Int64(std::string_view key) const { return ScriptExtensions::AsInt64(Text(key)); }
std::string Call::Text(std::string_view key) const { return TextOf(data, key); }

engine::ValueMap Call::Deciphered(std::string_view key) const {
  const auto cipher = engine::FromBase64(Text(key));
  const auto text = cipher ? engine::Decipher(engine::Cipher::TripleDesCbc, engine::AsBytes(world.payload_key),
                                              engine::AsBytes(world.payload_vector), *cipher)
                           : std::nullopt;
  const auto object = text ? engine::ReadJson(engine::AsText(*text), {.depth = 2, .values = 16}) : std::nullopt;
  if (!object) engine::LogWarning("server", "a game has another payload_key than the server: nobody can play on it");
  // JSON that can be read but is no object, such as a list, also gives an empty map, though
  // without the warning.
  return object && object->Map() ? *object->Map() : engine::ValueMap();
}

std::string Call::Words(std::string_view key, size_t longest) const {
  std::string words(engine::CutText(engine::RepairText(Text(key)), 0, longest));
  // The letter must be unsigned: the bytes of longer UTF-8 letters start at 0x80 and would be
  // negative as signed chars, hence smaller than a space and erased.
  std::erase_if(words, [](unsigned char letter) { return letter < ' ' && letter != '\n'; });
  return words;
}

std::string Call::Name(std::string_view key, size_t longest) const {
  std::string name = Words(key, longest);
  // This comes after the cut, so a name may end up shorter than `longest`: with 5, "<b>Rose" is
  // cut to "<b>Ro" and becomes "bRo".
  std::erase_if(name, [](char letter) { return letter == '<' || letter == '>' || letter == '\n'; });
  return name;
}

}  // namespace server
