// Daily and weekly quests, and guide missions. Their rewards come by mail.
#include "core/AtStart.h"
#include "data/lookups/Constants.h"
#include "data/lookups/Missions.h"
#include "records/Player.h"
#include "records/Quest.h"
#include "records/Stage.h"
#include "server/Command.h"
#include "server/rules/Post.h"
#include "server/rules/Ranking.h"

using engine::ValueMap;

namespace server {
namespace {

// ---- Quests of the day and the week ----

using CounterQuests = DBGame_tb_player_quest;

// A null `quest` stands for an id that the table does not have, and it is refused just like a
// reward that cannot be taken now. The caller picks the table, the record and the kind of letter,
// and these have to belong together, since a quest's key is also its place in that record.
Answer ClaimCounterQuest(const Call& call, const CounterQuestRow* quest, CounterQuests& progress, Letter letter) {
  if (!quest || !CanTakeReward(*quest, progress)) return Result(0);
  // Slots count from 0 and keys from 1, so the quest with key 3 marks `reward[2]`. A key of 0
  // would wrap to a huge index in the cast.
  progress.reward[static_cast<size_t>(quest->_key - 1)] = 1;
  SendLetter(call.world, call.hero->id, letter,
             MakeItems(call.world, {{quest->_reward_item_id, quest->_reward_item_count}}), quest->_title);
  return Result(1);
}

// The id is looked up among the daily quests alone. The same number sent to the weekly command
// means another quest and another record.
Answer ClaimDailyQuest(const Call& call) {
  return ClaimCounterQuest(call, Table_TodayQuest_TodayQuest::GetItem(call.Int("quest_id")), *call.hero->today_quest,
                           Letter::DailyQuest);
}

Answer ClaimWeeklyQuest(const Call& call) {
  return ClaimCounterQuest(call, Table_TodayQuest_WeeklyQuest::GetItem(call.Int("quest_id")), *call.hero->weekly_quest,
                           Letter::WeeklyQuest);
}

// The hard quests count what the weekly ones do, only farther.
void CountHardQuests(HeroRecord& hero) {
  // The counters are copied whole, not added, so calling this again changes nothing. Below the
  // level the hard record keeps what it had. Whoever reads the hard record has to call this first.
  if (hero.stat->level >= Constants::HardQuestLevel.Whole()) hero.weekly_hard_quest->quest = hero.weekly_quest->quest;
}

Answer ClaimHardQuest(const Call& call) {
  // Steps are counted in the weekly record, so without this copy a goal reached a moment ago would
  // still look open here.
  CountHardQuests(*call.hero);
  return ClaimCounterQuest(call, Table_TodayQuest_WeeklyHardQuest::GetItem(call.Int("quest_id")),
                           *call.hero->weekly_hard_quest, Letter::WeeklyQuest);
}

Answer GetCounterQuests(const Call& call) {
  HeroRecord& hero = *call.hero;
  CountHardQuests(hero);
  return ValueMap{{"result", 1},
                  {"today_quest", hero.today_quest->ToMap()},
                  {"weekly_quest", hero.weekly_quest->ToMap()},
                  {"weekly_hard_quest", hero.weekly_hard_quest->ToMap()}};
}

// What a hero has done of one kind on the days, or in the weeks, around now.
struct CounterPages {
  // `Turn` stores the new time and passes on the old one in a single step: with 20 here and a
  // `now` of 21, the pages get 20 and 21, and 21 remains.
  int32_t time = 0;  // that stands in his record
  Weekly<CounterQuests> all;
  KEEPS(time, all)

  // Begins another, or goes on with it if a clock that was wrong has interrupted it.
  void Turn(int32_t now, CounterQuests& quests) { all.Turn(std::exchange(time, now), now, quests); }
};
// The hard week has pages of its own, though it turns with the same week number, because its
// record also holds its own marks for rewards taken.
struct QuestCalendar {
  CounterPages days, weeks, hard_weeks;
  BOOK("quest calendar", days, weeks, hard_weeks)
};

// What was earned and not taken comes in one letter once its time is over.
template <class Table>
void SendWhatIsLeft(World& world, const HeroRecord& hero, CounterQuests& progress, Letter letter) {
  // All rewards are gathered first, so that several quests make one letter. The mark is the one
  // that a claim by hand sets.
  std::vector<Item> earned;
  for (const CounterQuestRow* quest : Table::_list) {
    if (!CanTakeReward(*quest, progress)) continue;
    progress.reward[static_cast<size_t>(quest->_key - 1)] = 1;
    std::ranges::move(MakeItems(world, {{quest->_reward_item_id, quest->_reward_item_count}}),
                      std::back_inserter(earned));
  }
  // A hero who has nothing left to take gets no letter at all.
  if (!earned.empty()) SendLetter(world, hero.id, letter, earned);
}

void BeginDay(World& world, HeroRecord& hero) {
  // This has to come before the page turns: `Turn` is handed the same record and begins another in
  // it, and what was earned could no longer be told from it.
  SendWhatIsLeft<Table_TodayQuest_TodayQuest>(world, hero, *hero.today_quest, Letter::DailyQuest);
  world.Book<QuestCalendar>(hero).days.Turn(world.clock.Day(), *hero.today_quest);
}

void BeginWeek(World& world, HeroRecord& hero) {
  // The hard counters are brought up to date while the weekly ones still hold the week that ends.
  // After the turn the last steps of that week would be lost to the hard quests.
  CountHardQuests(hero);
  SendWhatIsLeft<Table_TodayQuest_WeeklyQuest>(world, hero, *hero.weekly_quest, Letter::WeeklyQuest);
  SendWhatIsLeft<Table_TodayQuest_WeeklyHardQuest>(world, hero, *hero.weekly_hard_quest, Letter::WeeklyQuest);
  QuestCalendar& calendar = world.Book<QuestCalendar>(hero);
  calendar.weeks.Turn(world.clock.Week(), *hero.weekly_quest);
  calendar.hard_weeks.Turn(world.clock.Week(), *hero.weekly_hard_quest);
}

// Every step is counted where it is done: nobody's word for one is taken.
Answer HearOfQuestStep(const Call&) { return Result(0); }

// ---- Guide missions. They count all clears that a hero has ever made. ----

void NoteClearsForMissions(HeroRecord& hero) {
  // The list is rebuilt from the hero's clears each time. Without emptying it first, every call
  // would add all of them once more.
  hero.guide_mission_stage_clear.clear();
  for (const auto& clear : hero.stage_clears) {
    const ValueMap map = clear->ToMap();
    hero.guide_mission_stage_clear.push_back(std::make_shared<DBGame_tb_player_guide_mission_stage_clear>(&map));
  }
}

// Both claims also end here, so the client gets the new state of its missions in the same answer
// and need not ask again.
Answer GetMissions(const Call& call) {
  NoteClearsForMissions(*call.hero);
  return ValueMap{{"result", 1},
                  {"guide_mission", call.hero->guide_mission->ToMap()},
                  {"guide_mission_stage", ToList(call.hero->guide_mission_stage_clear)}};
}

// Missions and sections have rows of different types but the same three pairs of reward fields, so
// one template serves both.
template <class Row>
void SendMissionRewards(const Call& call, const Row& row) {
  SendLetter(call.world, call.hero->id, Letter::GuideMission,
             MakeItems(call.world, {{row._reward1, row._reward1_count},
                                    {row._reward2, row._reward2_count},
                                    {row._reward3, row._reward3_count}}));
}

Answer ClaimMission(const Call& call) {
  HeroRecord& hero = *call.hero;
  NoteClearsForMissions(hero);
  const GuideMission* mission = CurrentGuideMission(hero);
  // Only the current mission can be claimed, and the call must name it, so a request that comes
  // late for another one is refused. A progress of 1 is the whole goal: 0.9 is not enough.
  if (!mission || mission->_key != call.Int("mission") || GoalOf(*mission, hero, GuideMissionView::List).progress < 1)
    return Result(0);
  // `section` moves on only with the last mission of a section. `ClaimSection` measures against
  // it, so a section's own reward stays closed until then.
  hero.guide_mission->clear_mission = mission->_key;
  if (mission->_key == LastMissionOfSection(mission->_section)) hero.guide_mission->section = mission->_section;
  SendMissionRewards(call, *mission);
  return GetMissions(call);
}

// Sections are claimed in their order, so the call need not name one.
Answer ClaimSection(const Call& call) {
  DBGame_tb_player_guide_mission& missions = *call.hero->guide_mission;
  // `get_section` is the last section paid. With 2 there and `section` at 3, row 3 is paid; the
  // next call finds row 4, which is above 3, and is refused. After the last row the lookup gives
  // null.
  const auto* section = Table_Guide_Mission_Section::GetItem(missions.get_section + 1);
  if (!section || section->_key > missions.section ||
      (call.data.Contains("section") && call.Int("section") != section->_key))
    return Result(0);
  missions.get_section = section->_key;
  SendMissionRewards(call, *section);
  return GetMissions(call);
}

AT_START {
  AddCommands({
      {"/player/dailyquest", ForHero(GetCounterQuests)},
      {"/dailyquest", ForHero(HearOfQuestStep)},
      {"/dailyquest/reward/today", ForHero(ClaimDailyQuest)},
      {"/dailyquest/reward/weekly", ForHero(ClaimWeeklyQuest)},
      {"/dailyquest/reward/weeklyhard", ForHero(ClaimHardQuest)},
      {"/player/guidemission", ForHero(GetMissions)},
      {"/player/get_guidemission_reward", ForHero(ClaimMission)},
      {"/player/get_guidemission_section_reward", ForHero(ClaimSection)},
  });
  Whenever().new_day.Add(BeginDay);
  Whenever().new_week.Add(BeginWeek);
  Whenever().loading.Add([](World&, HeroRecord& hero, ValueMap& map) {
    // Both records are derived from others, so they are renewed before their entries in the map
    // are written. Otherwise the client would start with old numbers.
    NoteClearsForMissions(hero);
    map["guide_mission_stage_clear"] = ToList(hero.guide_mission_stage_clear);
    CountHardQuests(hero);
    map["weekly_hard_quest"] = hero.weekly_hard_quest->ToMap();
  });
}

}  // namespace
}  // namespace server
