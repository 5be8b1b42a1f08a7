/*
 * Asks the server for rankings, gains while away, upgrades, rolled stats and guide missions, and
 * hands the replies to callbacks. Upgrades and guide missions also write into the hero in play, so
 * one must be selected before they are called; rankings and rolled stats leave it alone. The guide
 * mission calls share one helper, which decides what a reply may overwrite.
 */
#include "game/commands/account/GrowthCommands.h"

#include "engine/core/Log.h"
#include "game/commands/Command.h"
#include "records/Account.h"
#include "records/Player.h"
#include "records/Pvp.h"
#include "records/Quest.h"

namespace WebClientController {

// The type picks both the row's record and the alternative of the variant, though the key in the
// reply is the same. An unknown type gives the empty first alternative.
static RankRows RankRowsOf(const Reply& reply, const std::string& type) {
  if (type == "level") return reply.ListOf<DBGame_tb_rank_level>("ranklist");
  if (type == "gold") return reply.ListOf<DBGame_tb_rank_gold>("ranklist");
  if (type == "raid") return reply.ListOf<DBGame_tb_raid_rank>("ranklist");
  if (type == "pvp_normal") return reply.ListOf<DBGame_tb_pvp_normal_rank>("ranklist");
  return {};
}

void GetRanks(const std::string& type, Callback<RankRows, int32_t> callback) {
  Send({"/rank", Params{{"type", type}}}, Answer(callback, {}, 0), [type](const Reply& reply, auto& answer) {
    if (reply.List("ranklist")) answer(RankRowsOf(reply, type), reply.Int("myrank"));
  });
}

// ---- Gains while away ----

void GetOfflineInfo(Callback<const engine::Value&> callback) {
  Send({"/offline_info", Params(), kQuiet}, Answer(callback, {}), [](const Reply& reply, auto& answer) {
    // The value is passed on unread, whatever its kind. Without a result the callback gets the
    // empty fallback value.
    if (reply.Has("result")) answer(*reply.Find("result"));
  });
}

void GetOfflineRewards(Callback<std::optional<Records<DBGame_tb_player_offline_reward>>, int32_t> callback) {
  DBGame_tb_player& hero = TheHero();
  const auto& backup = hero.backupdata_stat;
  // The state before the rewards is kept for comparison, and taken before the request goes out. It
  // is renewed only when there is none yet or when exp or exp_max has moved since. The stat is
  // copied into a new object, because a shared pointer to the same one would change along with the
  // hero. The hero's stat must not be null.
  if (!backup || backup->exp != hero.stat->exp || backup->exp_max != hero.stat->exp_max) {
    hero.backupdata_gold = hero.gold;
    hero.backupdata_user_cash_bonus = TheAccount().user_cash_bonus;
    hero.backupdata_stat = std::make_shared<DBGame_tb_player_stat>(*hero.stat);
  }
  Send({"/offline_rewards", Params(), kQuiet}, Answer(callback, std::nullopt, 0), [](const Reply& reply, auto& answer) {
    if (reply.List("result")) answer(reply.ListOf<DBGame_tb_player_offline_reward>("result"), reply.Int("time"));
  });
}

// ---- Upgrades and stats ----

void UpgradePlayerBuy(int32_t use_soul, int32_t use_gold, Callback<int32_t, int32_t> callback) {
  Send({"/player/upgrade_buy", Params{{"use_soul", use_soul}, {"use_gold", use_gold}}, kQuiet}, Answer(callback, 0, 0),
       [](const Reply& reply, auto& answer) {
         if (reply.IsSuccess()) {
           reply.Update("upgrade", TheHero().upgrade);
           // The mission's count of upgrades is raised here by one for each success, if the hero
           // has guide missions. A refusal changes nothing and still passes its code on.
           if (const auto& missions = TheHero().guide_mission) engine::Increase(missions->mission_upgrade);
         }
         answer(reply.Code(), reply.Int("upgrade_id"));
       });
}

void Roll_PlayerStat(int32_t answer1, int32_t answer2, int32_t answer3, int32_t answer4, int32_t answer5,
                     Callback<int32_t, int32_t, int32_t, int32_t, int32_t, int32_t> callback) {
  const Params params{
      {"answer1", answer1}, {"answer2", answer2}, {"answer3", answer3}, {"answer4", answer4}, {"answer5", answer5}};
  Send({"/player/stat_roll", params}, Answer(callback, 0, 0, 0, 0, 0, 0), [](const Reply& reply, auto& answer) {
    if (!reply) return engine::LogError("game", "ERROR no data");
    DBGame_tb_player_stat stat;
    // Update() leaves a stat alone when the reply does not name it, so these are the defaults. A
    // result with only strength 7 and luck 6 gives 7, 5, 5, 5, 5, 6. A failed request gives six
    // zeros instead, which tells the two apart.
    stat.strength = stat.intelligence = stat.constitution = stat.wisdom = stat.dexterity = stat.luck = 5;
    const Reply rolled = reply.Result();  // a server that tells nothing means what every hero is born with
    rolled.Update("strength", stat.strength);
    rolled.Update("intelligence", stat.intelligence);
    rolled.Update("constitution", stat.constitution);
    rolled.Update("wisdom", stat.wisdom);
    rolled.Update("dexterity", stat.dexterity);
    rolled.Update("luck", stat.luck);
    answer(stat.strength, stat.intelligence, stat.constitution, stat.wisdom, stat.dexterity, stat.luck);
  });
}

// ---- Guide missions ----

enum class StageClears { Keep, Replace };

// On anything but success the hero stays untouched and the callback gets the code. With Replace
// the list of cleared stages is exchanged whole, so old entries do not survive; with Keep the
// reply's list is ignored and the hero's stays.
static void AskGuideMission(const char* path, Params params, StageClears clears, Callback<int32_t> callback) {
  Send({path, std::move(params), kQuiet}, Answer(callback, 0), [clears](const Reply& reply, auto& answer) {
    if (!reply.IsSuccess()) return answer(reply.Code());
    reply.Update("guide_mission", TheHero().guide_mission);
    if (clears == StageClears::Replace)
      TheHero().guide_mission_stage_clear =
          reply.ListOf<DBGame_tb_player_guide_mission_stage_clear>("guide_mission_stage");
    answer(1);
  });
}

void GetGuideMission(Callback<int32_t> callback) {
  AskGuideMission("/player/guidemission", {}, StageClears::Replace, callback);
}

void GetGuideMissionReward(int32_t missionIndex, Callback<int32_t> callback) {
  AskGuideMission("/player/get_guidemission_reward", {{"mission", missionIndex}}, StageClears::Keep, callback);
}

void GetGuideMissionSectionReward(int32_t sectionIndex, Callback<int32_t> callback) {
  AskGuideMission("/player/get_guidemission_section_reward", {{"section", sectionIndex}}, StageClears::Keep, callback);
}

void GetGuideMissionSectionReward(Callback<int32_t> callback) {
  AskGuideMission("/player/get_guidemission_section_reward", {}, StageClears::Replace, callback);
}

}  // namespace WebClientController
