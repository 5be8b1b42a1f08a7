/*
 * Keeps the countdowns of the player, the guild and the day running between replies of the server.
 * OnFixedStep gathers time until at least three seconds have passed and hands the whole seconds to
 * CountDown, which takes them off each timer. Some timers do more when they end: tickets are asked
 * for again, the roulette gives a notice, ended guild skills are broadcast and a new day resets
 * quests and entries. After a long pause one call may carry many seconds, so the steps must cope
 * with timers that are long overdue.
 */
#include "core/Handler.h"
#include "core/Messages.h"
#include "core/time/SecondsSinceStart.h"
#include "data/GlobalData.h"
#include "data/records/GuildSupplies.h"
#include "engine/core/Engine.h"
#include "engine/value/Numbers.h"
#include "net/http/WebClient.h"
#include "records/Account.h"
#include "records/Database.h"
#include "records/Guild.h"
#include "records/Player.h"
#include "records/Quest.h"
#include "records/Shop.h"
#include "records/Stage.h"
#include "tables/Stage.h"

using namespace engine;
using ObserverSystem::Handler;
using ObserverSystem::Msg::OnHUDNotice;

static constexpr float kInterval = 3;                    // seconds between two countings
static constexpr int32_t kBossRushTicket = 2 * 60 * 60;  // seconds until the next one

void WebClient::OnFixedStep() {
  struct Counted {
    // Counting starts when this object is made; time before that is not made up for.
    double until = SecondsSinceStart();
  };
  double& until = engine().Get<Counted>().until;
  _tick_delta_time = static_cast<float>(SecondsSinceStart() - until);
  if (_tick_delta_time < kInterval) return;
  const int32_t seconds = ToInt32(std::floor(_tick_delta_time));
  // Moves on by the counted seconds only, so the fraction is kept: after 3.4 seconds 3 are counted
  // and 0.4 stay for the next time.
  until += seconds;
  CountDown(seconds);
}

// The server gives all entries back at midnight, and begins the quests of the day anew, but tells of neither until asked.
static void BeginNewDay(GlobalData& global) {
  constexpr double kDay = 24 * 60 * 60;
  // Keeps the time of day even when midnight is long past: -1 becomes 86399, and -90000, more than
  // a day late, becomes 82800.
  global._remainTimeOfToday = std::fmod(global._remainTimeOfToday, kDay) + kDay;
  if (!global._selected_player) return;
  if (const auto& quests = global._selected_player->today_quest) {
    quests->quest.fill(0);
    quests->reward.fill(0);
  }
  // A stage that the table does not know keeps the entries it has.
  for (const auto& limit : global._selected_player->stages_enter_limit)
    if (const auto* stage = Table_Stage_Stage::GetItem(limit->id)) limit->stage_remain_limit = stage->_limit_enter;
}

// Tells when one falls asleep: it may be at work on the hero.
static void CountGuildSkills(const DBGame_GuildInfo& guild, int32_t seconds) {
  bool has_ended = false;
  for (const auto& skill : guild.skills) {
    // Compared before and after the counting, so a skill that had ended earlier is not told of
    // again. One broadcast serves all that end together.
    const bool was_at_work = skill->IsValid();
    Increase(skill->remain_sec, -seconds);
    has_ended |= was_at_work && !skill->IsValid();
  }
  if (has_ended) Handler::Broadcast(ObserverSystem::Msg::PlayerUpdateGuildBuff());
}

// The server forgets them at the same time.
static void ForgetEndedBuffs(DBGame_tb_player& player) {
  // The ids are gathered first, because removing from the map while looping over it could break
  // the loop.
  std::vector<int32_t> ended;
  for (const auto& [id, buff] : player.buffs)
    if (buff->endTime <= SecondsSinceStart()) ended.push_back(id);
  for (const int32_t id : ended) player.buffs.Remove(id);
}

void WebClient::CountDown(int32_t seconds) {
  GlobalData& global = GlobalData::Instance();
  if (const auto player = global._selected_player) {
    // Counts only while above 0, so it may end slightly below: 2 less 3 leaves -1, and there it
    // stays.
    for (const auto& reward : {player->admob_expbuycash, player->admob_goldbox})
      if (reward && reward->remain_time > 0) reward->remain_time -= seconds;
    if (player->tickets) CountTickets(*player->tickets, seconds);
    for (const auto& pet : player->pets) Increase(pet->remainsec, -seconds);
    // Stops at exactly 0: with 2 left and 3 seconds gone, max gives 3, and 3 - 3 is 0.
    if (player->pray) player->pray->remainsec = std::max(player->pray->remainsec, seconds) - seconds;
    ForgetEndedBuffs(*player);
    if (player->remain_seconds_to_store_refreshing > 0) player->remain_seconds_to_store_refreshing -= seconds;
    if (const auto shop = player->store_items ? player->store_items->renew_player_shop : nullptr)
      for (int32_t* remains : {&shop->weapon_remains, &shop->defense_remains, &shop->accessory_remains})
        *remains = std::max(*remains, seconds) - seconds;
    if (player->HasMyGuild()) {
      CountGuildSkills(*player->guild_info, seconds);
      if (const auto& depot = player->guild_info->supplydepot)
        for (const Supply& supply : kSupplies) Increase((*depot).*supply.seconds, -seconds);
    }
    if (player->roulette) CountRoulette(player->roulette->remain_nexttime, seconds);
  }
  // This clock runs forward; ProcessResult sets it anew whenever a reply brings current_time.
  if (const auto& account = global._database->account) Increase(account->current_time, seconds);
  // Only the step from above 0 to 0 or below begins a day, so a time that was never set does not.
  const bool is_day_known = global._remainTimeOfToday > 0;
  global._remainTimeOfToday -= seconds;
  if (is_day_known && global._remainTimeOfToday <= 0) BeginNewDay(global);
}

// One that has run out starts again by itself; the server says how many tickets there are now.
void WebClient::CountTickets(DBGame_tb_player_tickets& tickets, int32_t seconds) {
  // A negative time means that no countdown is running, and it is left alone.
  if (tickets.remainsec < 0) return;
  tickets.remainsec -= seconds;
  if (tickets.remainsec >= 0) return;
  // The remainder keeps the rhythm however late it is: -2 becomes 7198 and -9999 becomes 4401. The
  // result lies between 1 and 7200, so the countdown runs on without waiting for the reply.
  tickets.remainsec = tickets.remainsec % kBossRushTicket + kBossRushTicket;
  Player_GetTickets();
}

// When only the clock asks, the player is not kept waiting.
void WebClient::Player_GetTickets(std::function<void()> callback) {
  // Must be read before the callback is moved away below.
  const bool somebody_waits = callback != nullptr;
  const auto received = [callback = std::move(callback)](const ValueMap* data) {
    // Looked up when the reply comes, since the selected player may have changed or gone by then.
    const auto player = GlobalData::Instance()._selected_player;
    const ValueMap* tickets = data ? data->FindMap("result") : nullptr;
    // Without bossrush_remains the old tickets stay. The callback is called in either case.
    if (player && tickets && tickets->Contains("bossrush_remains"))
      player->tickets = std::make_shared<DBGame_tb_player_tickets>(tickets);
    if (callback) callback();
  };
  Post("/player/get_tickets", ValueMap{{"update", "1"}}, received, somebody_waits);
}

void WebClient::CountRoulette(float& remaining, int32_t seconds) {
  const float then = remaining - static_cast<float>(seconds);
  const bool runs_out = remaining > 0 && then <= 0;
  // The time runs on below 0, so the notice is repeated at each counting until shows_roulette() is
  // true or a new time is set.
  const bool is_overlooked = remaining < 0 && !Around().shows_roulette();
  if (runs_out || is_overlooked) Handler::Broadcast(OnHUDNotice(OnHUDNotice::Roulette, true));
  remaining = then;
}
