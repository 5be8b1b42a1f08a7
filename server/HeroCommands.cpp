/*
 * Answers what a client asks about heroes: listing, creating, deleting, choosing, showing and
 * changing them, and counting their attendance. Each function takes its parameters from the Call,
 * works directly on the records and returns a map, often just a code under "result". Before a hero
 * is chosen, they go by the account and the ids in the request; afterwards they work on call.hero,
 * which ForHero has checked for them. The registration at the end ties paths to functions and
 * decides which of them get that check.
 */
#include "core/AtStart.h"
#include "data/records/NewRecords.h"
#include "engine/crypto/Base64.h"
#include "engine/crypto/Cipher.h"
#include "engine/value/Json.h"
#include "engine/value/Unicode.h"
#include "enums/Combat.h"
#include "records/Account.h"
#include "records/Player.h"
#include "records/Quest.h"
#include "records/Stage.h"
#include "server/Command.h"
#include "tables/Character.h"

using engine::Value;
using engine::ValueList;
using engine::ValueMap;

namespace server {
namespace {

constexpr size_t kLongestName = 16;  // letters

std::optional<ValueMap> GetHeroes(const Call& call) {
  ValueList heroes;
  for (const auto& [id, hero] : call.account.heroes) heroes.push_back(hero->ToMap());
  return ValueMap{{"players", std::move(heroes)}};
}

// ---- Creating ----

void Dress(DBGame_tb_player& hero, const Call& call) {
  int32_t* const places[] = {&hero.deco->deco1, &hero.deco->deco2, &hero.deco->deco3, &hero.deco->deco4,
                             &hero.deco->deco5, &hero.deco->deco6, &hero.deco->deco7};
  // Place 0 is read from "deco1", place 1 from "deco2" and so on. A part that is missing, 0 or not
  // in the table leaves its place as it was, so a request may name only what changes.
  for (size_t i = 0; i < std::size(places); ++i)
    if (const int32_t part = call.Int("deco" + std::to_string(i + 1)))
      if (Table_Character_Customizing::GetItem(part)) *places[i] = part;
}

// Each answer of the interview strengthens something.
void AddAnswers(DBGame_tb_player_stat& stat, const Call& call) {
  for (const auto* row : Table_Character_Build::_list) {
    // The table counts questions from 0 and the parameters from 1: a row with question 0 is
    // compared with "answer1". A missing answer reads as 0 and so matches only rows whose answer
    // id is 0.
    if (call.Int("answer" + std::to_string(row->_question_id + 1)) != row->_answer_id) continue;
    stat.strength += row->_inc_str;
    stat.intelligence += row->_inc_int;
    stat.dexterity += row->_inc_dex;
    stat.wisdom += row->_inc_wis;
    stat.constitution += row->_inc_con;
    stat.luck += row->_inc_luk;
  }
}

std::optional<ValueMap> CreateHero(const Call& call) {
  const std::string name = call.Text("player_name");
  const int32_t hero_class = call.Int("choiceclass");
  const size_t letters = engine::TextLength(name);
  // Other numbers, also the 0 of a missing parameter, are refused before the cast to EClass
  // further down.
  const bool is_playable =
      hero_class == static_cast<int32_t>(EClass::Knight) || hero_class == static_cast<int32_t>(EClass::Wizard);
  // A full account is told apart from a bad request: -1 when no slot is left, 0 when the name or
  // class will not do. Success returns the id of the new hero.
  if (call.account.heroes.size() >= static_cast<size_t>(call.account.record->player_slot)) return Result(-1);
  if (letters < 1 || letters > kLongestName || !is_playable || call.world.IsNameTaken(name)) return Result(0);

  // Everything has been checked by now, so a refused request takes no hero id.
  const auto hero = MakeNewHero(call.world.NextHeroId(), name, static_cast<EClass>(hero_class));
  hero->account_id = call.account.id;
  Dress(*hero, call);
  AddAnswers(*hero->stat, call);
  call.account.heroes.Set(hero->id, hero);
  return Result(hero->id);
}

std::optional<ValueMap> DeleteHero(const Call& call) {
  const auto hero = call.account.heroes.Find(call.Int("player_id"));
  // The search covers only the caller's own account, and the unique id must match too, so a mere
  // number does not delete a hero.
  if (!hero || hero->unique_id != call.Text("unique_id")) return Result(0);
  call.account.heroes.Remove(hero->id);
  return Result(1);
}

// ---- Choosing ----

// The choice comes enciphered, so that nobody on the way can change it.
int32_t ReadChoice(const Call& call) {
  // The outer "player_id" is Base64 of a ciphertext; inside is a JSON object whose own "player_id"
  // is the number. If a step fails, the choice is 0.
  const auto cipher = engine::FromBase64(call.Text("player_id"));
  const auto text = cipher ? engine::Decipher(engine::Cipher::TripleDesCbc, engine::AsBytes(call.world.payload_key),
                                              engine::AsBytes(call.world.payload_vector), *cipher)
                           : std::nullopt;
  const auto choice = text ? engine::ReadJson(engine::AsText(*text)) : std::nullopt;
  if (!choice || !choice->Map()) return 0;
  // A Call around the inner map lets Int read the number, even when it comes as text. The Call
  // only refers to the map, which `choice` keeps alive until the end.
  return Call{call.world, call.account, nullptr, *choice->Map()}.Int("player_id");
}

std::optional<ValueMap> SelectHero(const Call& call) {
  const auto hero = call.account.heroes.Find(ReadChoice(call));
  if (!hero) return ValueMap{{"id", 0}};
  // The choice is stored in the account's record, and the answer carries a new token. Without a
  // hero the answer is id 0 with no token, and the record stays as it was.
  call.account.record->player_id = hero->id;
  return ValueMap{{"id", hero->id}, {"token", call.world.RenewToken(call.account)}};
}

std::optional<ValueMap> GetHero(const Call& call) {
  // Looks only among the account's own heroes. An unknown id gives an empty map, which is still an
  // answer and no refusal.
  const auto hero = call.account.heroes.Find(call.Int("player_id"));
  return hero ? ValueMap{{"player", hero->ToMap()}} : ValueMap();
}

std::optional<ValueMap> ViewHero(const Call& call) {
  // Searches the whole world, unlike GetHero, so heroes of other accounts can be looked at too.
  const auto hero = call.world.FindHero(call.Int("player_id"));
  return hero ? ValueMap{{"player", hero->ToMap()}} : ValueMap();
}

// ---- Changing ----

std::optional<ValueMap> CustomizeHero(const Call& call) {
  Dress(*call.hero, call);
  return Result(1);
}

std::optional<ValueMap> RenameHero(const Call& call) {
  const std::string name = call.Text("new_name");
  const size_t letters = engine::TextLength(name);
  // A name that will not do gives -1 here, but 0 in CreateHero. Neither the name nor the count of
  // changes is touched then.
  if (letters < 1 || letters > kLongestName || call.world.IsNameTaken(name)) return Result(-1);
  call.hero->name = name;
  ++call.hero->change_name_count;
  return Result(1);
}

std::optional<ValueMap> WriteIntroduction(const Call& call) {
  call.hero->introduction = call.Text("introduction");
  return Result(1);
}

std::optional<ValueMap> SetRegion(const Call& call) {
  call.hero->region = call.Int("region");
  return Result(1);
}

std::optional<ValueMap> CompleteTutorial(const Call& call) {
  call.hero->tutorial_complete = true;
  return Result(1);
}

std::optional<ValueMap> GetTickets(const Call& call) { return Result(call.hero->tickets->ToMap()); }

std::optional<ValueMap> GetDailyQuests(const Call& call) {
  const DBGame_tb_player& hero = *call.hero;
  // The code and the three records stand side by side in one map, whereas GetTickets puts its
  // record under "result".
  return ValueMap{{"result", 1},
                  {"today_quest", hero.today_quest->ToMap()},
                  {"weekly_quest", hero.weekly_quest->ToMap()},
                  {"weekly_hard_quest", hero.weekly_hard_quest->ToMap()}};
}

// ---- Attendance ----

std::optional<ValueMap> BeginAttendanceLoop(const Call& call) {
  // A new record replaces an earlier one together with its count. While there is no record,
  // AttendLoop counts nothing and GetAttendanceLoop answers with an empty map.
  call.hero->attendance_reward_loop = std::make_shared<DBGame_tb_account_attendance_reward>();
  return Result(1);
}

std::optional<ValueMap> GetAttendanceLoop(const Call& call) {
  const auto& record = call.hero->attendance_reward_loop;
  return record ? Result(record->ToMap()) : ValueMap();
}

// Each day on which the hero is played counts once.
std::optional<ValueMap> AttendLoop(const Call& call) {
  const auto& record = call.hero->attendance_reward_loop;
  // The record is tested first, so IsFirstToday is asked only when there is something to count in.
  if (record && call.world.IsFirstToday(call.hero->id, "attendance loop")) ++record->logincount;
  return GetAttendanceLoop(call);
}

// The first six work without a chosen hero. A function that uses call.hero has to be wrapped in
// ForHero, or it would follow a null pointer before a hero is chosen.
AT_START {
  AddCommands({
      {"/players", GetHeroes},
      {"/player/create_v3", CreateHero},
      {"/player/delete", DeleteHero},
      {"/player/select_v2", SelectHero},
      {"/player/get", GetHero},
      {"/player/select_view", ViewHero},
      {"/player/customize", ForHero(CustomizeHero)},
      {"/player/change_name", ForHero(RenameHero)},
      {"/player/write_introduction", ForHero(WriteIntroduction)},
      {"/player/region", ForHero(SetRegion)},
      {"/player/tutorial/complete", ForHero(CompleteTutorial)},
      {"/player/get_tickets", ForHero(GetTickets)},
      {"/player/dailyquest", ForHero(GetDailyQuests)},
      {"/player/make_attendance_reward_loop", ForHero(BeginAttendanceLoop)},
      {"/player/update_attendance_reward_loop", ForHero(AttendLoop)},
      {"/player/get_attendance_reward_loop", ForHero(GetAttendanceLoop)},
  });
}

}  // namespace
}  // namespace server
