/*
 * Fills a world once with made-up heroes, each on an account of its own. `SettleOnce` creates them
 * one after another and notes their ids in the `Settlement` book, whose presence also marks the
 * work as done. `MoveIn` derives level and class from the running number and leaves looks, fame
 * and wealth to the world's random source. `Inhabitants` later turns the ids back into heroes, in
 * the order in which they moved in.
 */
#include "server/people/Inhabitants.h"

#include "data/lookups/Looks.h"
#include "data/lookups/Rows.h"
#include "enums/Combat.h"
#include "records/Account.h"
#include "server/Command.h"
#include "server/people/Training.h"
#include "server/rules/NewHero.h"
#include "server/rules/Wealth.h"

namespace server {
namespace {

struct Settlement {
  std::vector<int32_t> inhabitants;
  BOOK("settlement", inhabitants)
};

// None of them is among the names that the dice offer to a new player.
constexpr const char* kNames[] = {
    "Tuppence",   "Mudlark",  "Dormouse",   "Pipkin",     "Hobnail",    "Bilberry",  "Snuffer",    "Goosegrass",
    "Farthing",   "Nightcap", "Toadflax",   "Crumpet",    "Whimbrel",   "Oddsock",   "Rushlight",  "Burdock",
    "Peppercorn", "Foxglove", "Inkhorn",    "Gammon",     "Mothwing",   "Hearthcat", "Tanglefoot", "Elderflower",
    "Cobweb",     "Larkspur", "Bellwether", "Sloe",       "Greymalkin", "Firedog",   "Woodbine",   "Quince",
    "Blackthorn", "Nightjar", "Ironwick",   "Mandrake",   "Starling",   "Hemlock",   "Coldiron",   "Vesper",
    "Wolfsbane",  "Gloaming", "Ravenhair",  "Thornapple", "Moonraker",  "Evenstar",  "Lampwright", "Daybreak"};

constexpr const char* kIntroductions[] = {"Will fight for soup.",           "Mind the lantern, it was my gran's.",
                                          "Not lost. Looking around.",      "Buying ore, selling regrets.",
                                          "Afraid of nothing but geese.",   "One more stage, then bed.",
                                          "I remember mornings. Overrated."};

void DressAtRandom(World& world, DBGame_tb_player_deco& deco) {
  // One hair colour is drawn for all parts, so that they match. Parts of colour 0 go with any;
  // where nothing fits, the part stays as it was.
  const int32_t color = DrawOne(HairColors(), world.random);
  int32_t place = 0;
  for (int32_t* part : deco.Places()) {
    // Counted up before use, so the first place is type 1. `Places` must keep the order of
    // ECharPartsType.
    std::vector<const HeroPart*> parts = HeroParts(static_cast<ECharPartsType>(++place));
    std::erase_if(parts, [&](const HeroPart* each) { return each->_Color != 0 && each->_Color != color; });
    if (const HeroPart* drawn = DrawOne(parts, world.random)) *part = drawn->_key;
  }
}

int32_t MoveIn(World& world, int32_t number) {
  constexpr int32_t kLowestLevel = 3, kLevelsApart = 2;
  // Number 0 starts at level 3 and the last, 47, at level 97; even numbers become knights, odd
  // ones wizards.
  const int32_t level = kLowestLevel + number * kLevelsApart;
  Account& account = world.Register("");
  HeroRecord& hero = AddNewHero(world, account, kNames[number], number % 2 == 0 ? EClass::Knight : EClass::Wizard);
  hero.introduction = kIntroductions[static_cast<size_t>(number) % std::size(kIntroductions)];
  DressAtRandom(world, *hero.deco);
  Train(world, hero, level);
  LearnAnyPerk(world, hero);
  hero.stat->fame = level * world.random.RangeInclusive(5, 20);
  // Whole division: level 3 gives 1 and nothing else, level 97 gives 1 to 9.
  hero.stat->produce_level = 1 + world.random.RangeInclusive(0, level / 12);
  AddGold(world, hero, int64_t{level} * level * world.random.RangeInclusive(40, 160));
  AddSoulStones(account, level * world.random.RangeInclusive(1, 10));
  return hero.id;
}

}  // namespace

void SettleOnce(World& world) {
  if (world.Peek<Settlement>()) return;
  Settlement& settlement = world.Book<Settlement>();
  for (int32_t number = 0; number < std::ssize(kNames); ++number)
    settlement.inhabitants.push_back(MoveIn(world, number));
  // Only after the last has moved in, so that whoever listens finds them all.
  Whenever().founding.Happen(world);
}

// Empty before `SettleOnce` has run. `AddMail` takes the last entry as its sender, so the settling
// has to come before any seasoned hero.
std::vector<const HeroRecord*> Inhabitants(const World& world) {
  std::vector<const HeroRecord*> heroes;
  if (const Settlement* settlement = world.Peek<Settlement>())
    for (const int32_t id : settlement->inhabitants) heroes.push_back(world.PeekHero(id));
  return heroes;
}

}  // namespace server
