#include "server/people/Seasoned.h"

#include "data/lookups/NpcChat.h"
#include "data/lookups/Stages.h"
#include "data/records/ClearCounters.h"
#include "enums/Combat.h"
#include "records/Account.h"
#include "records/Quest.h"
#include "server/Command.h"
#include "server/people/Inhabitants.h"
#include "server/people/Training.h"
#include "server/rules/Bags.h"
#include "server/rules/NewHero.h"
#include "server/rules/Post.h"
#include "server/rules/Wealth.h"

namespace server {
namespace {

constexpr int32_t kSeasonedLevel = 60;

constexpr ItemCount kBelongings[] = {
    // Gold, soul stones, red ones, guild marks, medals, splinters of the colossus, both tickets; a skin.
    {kGold, 5'000'000},
    {kSoulStone, 10'000},
    {kRedSoulStone, 2000},
    {5, 500},
    {6, 2000},
    {1343, 2000},
    {kEntryTicket, 50},
    {kMopUpTicket, 50},
    {2001, 1},
    // Potions, food, a scroll; oil, shovel, feather, name scroll, megaphone and two boosts; two boxes.
    {1003, 60},
    {1013, 60},
    {1021, 5},
    {1202, 20},
    {1401, 3},
    {1301, 20},
    {1308, 5},
    {1321, 5},
    {1322, 1},
    {1337, 5},
    {1323, 2},
    {1329, 2},
    {1602, 5},
    {126, 3},
    // Whetstones, rivets and polish for what they wear; protection; dust, splinters, wood, thread, hide and herbs.
    {1382, 200},
    {1387, 200},
    {1392, 200},
    {1377, 20},
    {1107, 99},
    {1115, 99},
    {1123, 99},
    {1156, 500},
    {1101, 99},
    {1102, 99},
    {1103, 99},
    {1131, 99},
    {1132, 99},
    // Ore, a gem, booty, lamp oil, a blueprint, snowflakes; runes; books for everybody.
    {1501, 99},
    {1502, 99},
    {1511, 20},
    {1801, 30},
    {1702, 3},
    {1703, 1},
    {1423, 10},
    {7003, 5},
    {7006, 3},
    {7013, 3},
    {7014, 2},
    {8014, 2},
    {8019, 1},
    // Five rare pieces to combine, and three sealed legends.
    {11530, 1},
    {11530, 1},
    {11540, 1},
    {11550, 1},
    {11520, 1},
    {16010, 1},
    {16020, 1},
    {16110, 1}};

// Whatever was offered on the way to the chapter of his level. Only the tailor still sleeps.
void TellTaleSoFar(World& world, HeroRecord& hero) {
  constexpr int32_t kLevelOfChapter = 46, kTailorsCure = 4150;
  for (const QuestOffer* offer : Table_NpcChat_Quest::_list)
    if (offer->_need_level < kLevelOfChapter && offer->_start_quest_id != kTailorsCure)
      PutQuestBehind(world, hero, offer->_start_quest_id);
}

// Two weapons that are ready for a grade-up, and a coat in want of repair.
void AddWorkForTheSmith(World& world, HeroRecord& hero) {
  const int32_t weapon = hero.equipment.begin()->second->item_id;
  for (int32_t twins = 2; twins > 0; --twins)
    Give(world, hero, MakeItem(world.random, weapon, 1, R"({"reinforce_level": 5})"));
  Give(world, hero, MakeItem(world.random, 11730 /* armour of level 60 */, 1, R"({"status": 10})"));
}

void AddMail(World& world, HeroRecord& hero) {
  SendLetter(world, hero.id, Letter::Welcome, {{kGold, 1000}, {1002 /* Red Potion */, 5}});
  SendLetter(world, hero.id, Letter::Attendance, {{kSoulStone, 10}, {kExperience, 500}, MakeItem(world.random, 11680)});
  const char* words = "Marta has made too much soup again. Bring a spoon, and leave the sword at the door this time.";
  PutIntoBox(world, hero, WriteNote(*Inhabitants(world).back(), hero, "Supper?", words));
}

std::string FreeName(const World& world, const std::string& wanted) {
  std::string name = wanted;
  for (int32_t number = 2; world.IsNameTaken(name); ++number) name = wanted + std::to_string(number);
  return name;
}

void AddSeasonedHero(World& world, Account& account, const std::string& name, EClass hero_class) {
  HeroRecord& hero = AddNewHero(world, account, FreeName(world, name), hero_class);
  Train(world, hero, kSeasonedLevel);
  LearnAnyPerk(world, hero);
  hero.stat->remain_stat = 5;
  TellTaleSoFar(world, hero);
  for (const ItemCount& item : kBelongings) Give(world, hero, MakeItem(world.random, item.item_id, item.count));
  AddWorkForTheSmith(world, hero);
  AddMail(world, hero);
  Whenever().seasoning.Happen(world, hero);
}

}  // namespace

void PutQuestBehind(World& world, HeroRecord& hero, int32_t quest_id) {
  auto quest = std::make_shared<DBGame_tb_player_npcquest>();
  quest->id = world.NextId();
  quest->player_id = hero.id;
  quest->quest_id = quest_id;
  quest->is_begin = quest->is_complete = quest->is_taken_reward = true;
  quest->progress = 1;
  quest->complete_count = 1;
  hero.npcquests.Set(quest_id, quest);
}

void AddPlainHero(World& world, Account& account, EClass hero_class, int32_t level) {
  HeroRecord& hero = AddNewHero(world, account, FreeName(world, "Plain"), hero_class);
  Train(world, hero, level, 3);
  LearnSignOfClass(hero);
  for (const auto* mine : StagesOfDungeon(kMineId))
    if (mine->_cover_level < level) hero.SetClearStage(kMineId, mine->_stage_no, 0);
  const int32_t size = level < 10 ? 0 : level < 30 ? 1 : level < 60 ? 2 : 3;
  const ItemCount supplies[] = {{1001 /* Red Potions */ + size, 30},
                                {1011 /* Blue Potions */ + std::min(size, 2), 30},
                                {1301 /* Lantern Oil */, 10},
                                {kEntryTicket, 5}};
  for (const ItemCount& item : supplies) Give(world, hero, MakeItem(world.random, item.item_id, item.count));
  account.record->player_id = hero.id;
}

void AddSeasonedHeroes(World& world, Account& account) {
  account.record->agreement = 1;
  AddSeasonedHero(world, account, "Aldric", EClass::Knight);
  AddSeasonedHero(world, account, "Maren", EClass::Wizard);
  account.record->player_id = account.heroes.begin()->first;
  SendLetter(world, account, Letter::Apology, {{kSoulStone, 50}});
}

}  // namespace server
