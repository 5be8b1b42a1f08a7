// Prayers to the Lady of Embers.
#include "core/AtStart.h"
#include "data/lookups/Missions.h"
#include "data/lookups/Quests.h"
#include "data/records/ClearCounters.h"
#include "records/Player.h"
#include "records/Quest.h"
#include "server/Command.h"
#include "server/rules/Post.h"
#include "tables/Attendance.h"

using engine::ValueList;
using engine::ValueMap;

namespace server {
namespace {

// Takes heroes' prayers, shows them on a board shared by the whole world, and rewards them by
// letter. Pray holds each hero to his pause, then raises his pray_count and puts the text on the
// board. GivePrayerGift separately looks up a larger gift from the hero's prayer record. The pause
// is kept in the hero's book, the board in the world's.
constexpr int32_t kPrayerPause = 12 * kHour;
constexpr size_t kLongestPrayer = 64, kPrayersOnBoard = 30;

struct PrayerBoard {
  std::vector<std::string> prayers;  // the newest first
  BOOK("prayers", prayers)
};

struct Worshipper {
  int32_t next_prayer = 0;  // seconds since 1970
  BOOK("prayer", next_prayer)
};

Answer GetPrayers(const Call& call) {
  ValueList prayers;
  for (const std::string& prayer : call.world.Book<PrayerBoard>().prayers)
    prayers.push_back(ValueMap{{"pray", prayer}});
  return Result(std::move(prayers));
}

// The day's quest counts a prayer that comes too early, too, as the client does.
Answer Pray(const Call& call) {
  HeroRecord& hero = *call.hero;
  // These two come before every test, so an empty prayer counts for them as well; pray_count below
  // rises only for one that is accepted.
  CountDeed(hero, Deed::Praying);
  NoteService(hero, EQuestType::Pray);
  const std::string prayer = call.Words("pray", kLongestPrayer);
  int32_t& next = call.world.Book<Worshipper>(hero).next_prayer;
  // A refused prayer leaves the pause as it was, so trying too early does not lengthen the wait.
  if (prayer.empty() || call.world.clock.SecondsUntil(next, kPrayerPause) > 0) return Result(0);
  next = call.world.clock.Now() + kPrayerPause;
  ++hero.pray->pray_count;

  std::vector<std::string>& board = call.world.Book<PrayerBoard>().prayers;
  board.insert(board.begin(), prayer);
  // Each prayer adds just one, so dropping one from the back, the oldest, is enough to keep the
  // board at 30.
  if (board.size() > kPrayersOnBoard) board.pop_back();
  SendLetter(call.world, hero.id, Letter::Prayer, MakeItems(call.world, {{kSoulStone, 2}}));
  return Result(1);
}

// The gift is the best that so many prayers have earned.
Answer GivePrayerGift(const Call& call) {
  const int32_t prayer = PrayerWithGift(*call.hero->pray);
  const Table_Pray_Gift::Values* gift = nullptr;
  // The last row that fits wins, so the table must stand in rising order of _pray_count. With rows
  // for 5, 10 and 20, a prayer of 12 gets the gift for 10; below 5 there is none.
  for (const auto* row : Table_Pray_Gift::_list)
    if (row->_pray_count <= prayer) gift = row;
  if (!gift) return Result(0);
  // Noted in the same record from which PrayerWithGift works, and before the letter goes out.
  call.hero->pray->gift_pray_count = prayer;
  SendLetter(call.world, call.hero->id, Letter::Prayer,
             {MakeItem(call.world.random, gift->_item_id, gift->_item_count, gift->_item_options)});
  return Result(1);
}

// Gives a newly founded world a board that is not empty. It replaces the whole list, and these
// five are pushed down as heroes pray.
void PinFirstPrayers(World& world) {
  world.Book<PrayerBoard>().prayers = {
      "Let it be morning, just once, so I can dry the washing.", "Please keep my brother away from the Undercroft.",
      "Thank you for the pumpkins. We have enough now.", "One good whetstone. I ask for nothing else.",
      "May the princess dream of something kind."};
}

AT_START {
  AddCommands(
      {{"/pray/get", GetPrayers}, {"/pray/write", ForHero(Pray)}, {"/pray/request_gift", ForHero(GivePrayerGift)}});
  Whenever().founding.Add(PinFirstPrayers);
  Whenever().loading.Add([](World& world, HeroRecord& hero, ValueMap& map) {
    // Set before ToMap, so that the client gets the wait as it stands at this loading.
    hero.pray->remainsec = world.clock.SecondsUntil(world.Book<Worshipper>(hero).next_prayer, kPrayerPause);
    map["pray"] = hero.pray->ToMap();
  });
}

}  // namespace
}  // namespace server
