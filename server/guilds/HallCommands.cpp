// What goes on in a guild's hall: gifts of marks, skills, the board and the supply depot.
#include "core/AtStart.h"
#include "data/records/GuildSupplies.h"
#include "engine/value/Json.h"
#include "records/Player.h"
#include "server/Command.h"
#include "server/guilds/Guild.h"
#include "server/rules/Bags.h"
#include "server/rules/Post.h"
#include "tables/Guild.h"

using engine::ValueList;
using engine::ValueMap;

namespace server {
namespace {

// ---- Gifts ----

// Whatever is given, to the coffers or to a box, lets the guild grow.
void CountGift(const Call& call, Guild& guild, int32_t marks) {
  // ForMember lets only members through to the gift commands, so the caller has an entry here and
  // Find gives no null.
  guild.Find(call.hero->id)->marks += marks;
  guild.Report(call.world, News::Gave, {{"member_name", call.hero->name}, {"point", marks}});
  guild.exp += marks;
  // One gift can raise the guild by several levels. What is over counts towards the next: with an
  // _exp_max of 100, 90 and a gift of 30 make one level and leave 20. At the last level of the
  // table the loop stops, and exp goes on growing.
  while (Table_Guild_Guild::GetItem(guild.level + 1) &&
         guild.exp >= Table_Guild_Guild::GetItem(guild.level)->_exp_max) {
    // The price is read from the row of the old level, so it has to be taken off before the report
    // below raises guild.level.
    guild.exp -= Table_Guild_Guild::GetItem(guild.level)->_exp_max;
    guild.Report(call.world, News::Grew, {{"guild_level", ++guild.level}});
  }
}

// All the refusals come before anything is counted, and taking the marks out of the bags is the
// last of them, so a refused gift never has to be given back.
Answer GiveMarks(const Call& call, Guild& guild) {
  constexpr int32_t kLacksMarks = -2, kEnoughForToday = -3, kCoffersAreFull = -4;
  constexpr int32_t kMostADay = 30, kMostInCoffers = 1'000'000;
  Guild::Member& member = *guild.Find(call.hero->id);
  const int32_t marks = call.Int("points");
  // The exchange notes today and yields the day noted before. If the two differ, this is the first
  // gift of a new day and the count starts again.
  if (std::exchange(member.day, call.world.clock.Day()) != call.world.clock.Day()) member.marks_of_day = 0;
  // Compared with what is left of the day, so that a huge number can't overflow a sum. Who has
  // given 25 may give 5 more, and 6 are refused. This also keeps the sum in the next line small.
  if (marks > kMostADay - member.marks_of_day) return Result(kEnoughForToday);
  if (guild.points + marks > kMostInCoffers) return Result(kCoffersAreFull);
  // Zero and negative numbers pass the two tests above and are stopped here, before the bags are
  // touched. They get the same answer as a lack of marks.
  if (marks < 1 || !TakeFromBags(*call.hero, kGuildMark, marks)) return Result(kLacksMarks);
  member.marks_of_day += marks;
  member.last_gift = call.world.clock.Now();
  guild.points += marks;
  CountGift(call, guild, marks);
  return ValueMap{{"result", 1}, {"today_exploit", member.marks_of_day}};
}

// ---- Skills ----

constexpr int32_t kNoRightToSpend = -1, kCoffersLackMarks = -2;

bool MaySpend(const Call& call, const Guild& guild) {
  return guild.Allows(call.hero->id, &DBGame_tb_guild_config::grade_manage_resource);
}

// All or nothing. Marks only move from points to points_used, so the sum of the two stays what has
// been given to the coffers.
bool SpendMarks(Guild& guild, int32_t price) {
  if (guild.points < price) return false;
  guild.points -= price;
  guild.points_used += price;
  return true;
}

Answer ActivateSkill(const Call& call, Guild& guild) {
  const auto* row = Table_Guild_GuildSkill::GetItem(call.Int("skill_id"));
  if (!row) return CodedResult(0);
  if (!MaySpend(call, guild)) return CodedResult(kNoRightToSpend);
  if (!SpendMarks(guild, row->_needpoint)) return CodedResult(kCoffersLackMarks);
  // The first activation creates the entry, at level 1. It comes after the payment, so a refused
  // call leaves no entry, which RaiseSkill would take for an activated skill.
  int32_t& ends = guild.skills[row->_key].ends;
  // What is left of a running skill is added to the new time, up to 52 weeks from now. With 3 days
  // left and a duration of 7, it ends in 10 days.
  ends = call.world.clock.Now() + std::min(call.world.clock.SecondsUntil(ends) + row->_duration_day * kDay, 52 * kWeek);
  guild.Report(call.world, News::Blessed, {{"member_name", call.hero->name}, {"skill_id", row->_key}});
  return CodedResult(1, DescribeGuild(call.world, guild));
}

// No skill is higher than its guild.
Answer RaiseSkill(const Call& call, Guild& guild) {
  constexpr int32_t kAtHighest = -3, kGuildTooLow = -4;
  const auto* row = Table_Guild_GuildSkill::GetItem(call.Int("skill_id"));
  // Only a skill that has been activated once can be raised, though it may have run out since. The
  // test comes before the [] below, which would create the entry.
  if (!row || !guild.skills.contains(row->_key)) return CodedResult(0);
  int32_t& level = guild.skills[row->_key].level;
  if (!MaySpend(call, guild)) return CodedResult(kNoRightToSpend);
  if (level >= row->_level_max) return CodedResult(kAtHighest);
  if (level >= guild.level) return CodedResult(kGuildTooLow);
  // The price grows with the level: at a _levelup_needpoint of 100, the step from 3 to 4 costs 300
  // marks.
  if (!SpendMarks(guild, level * row->_levelup_needpoint)) return CodedResult(kCoffersLackMarks);
  ++level;
  return CodedResult(1, DescribeGuild(call.world, guild));
}

// ---- The board ----

// A hundred posts, the newest first: those after `offset`, and of these only what is newer than "id_start".
Answer ReadBoard(const Call& call, Guild& guild) {
  constexpr size_t kPage = 100;
  ValueList posts;
  // A negative offset would become a huge index as size_t, so it counts as 0. The offset counts
  // all posts of the board, while the page counts only those that pass the test for "id_start".
  for (size_t i = std::max(call.Int("offset"), 0); i < guild.board.size() && posts.size() < kPage; ++i)
    if (guild.board[i].id > call.Int("id_start")) posts.push_back(guild.board[i].ToMap());
  return CodedResult(1, {{"contents", std::move(posts)}});
}

Answer WriteOnBoard(const Call& call, Guild& guild) {
  const std::string message = call.Words("message", 128);
  if (!message.empty()) guild.Post(call.world, *call.hero, message);
  return Result(message.empty() ? 0 : 1);
}

// ---- The supply depot ----

const Table_Guild_SupplyBox_ItemCount::Values* SupplyOf(const Call& call) {
  // Supplies are numbered from kFirstSupplyId on, the rows of the table from 1 on: the first
  // supply has row 1. An id that FindSupply doesn't know gives null, which the callers have to
  // test.
  return FindSupply(call.Int("supply_id"))
             ? Table_Guild_SupplyBox_ItemCount::GetItem(call.Int("supply_id") - kFirstSupplyId + 1)
             : nullptr;
}

// Row 1 belongs to boxes[0] and row 9 to boxes[8], so the key has to be from 1 to 9.
Guild::Box& BoxOf(Guild& guild, const Table_Guild_SupplyBox_ItemCount::Values& supply) {
  return guild.boxes[static_cast<size_t>(supply._key - 1)];
}

Answer GetDepot(const Call& call, Guild& guild) {
  return ValueMap{{"result", 1},
                  {"supplydepot", DescribeDepot(call.world, guild)},
                  {"supplydepot_member", DescribeShares(call.world, guild, *guild.Find(call.hero->id))}};
}

// Gives a bare code, so that FillBox can send the state of the depot along with every outcome.
int32_t PutMarksIntoBox(const Call& call, Guild& guild) {
  constexpr int32_t kBoxIsFull = -1, kLacksMarks = -2;
  const auto* supply = SupplyOf(call);
  const int32_t marks = call.Int("points");
  if (!supply || guild.level < supply->_need_guild_level || marks < 1) return 0;
  Guild::Box& box = BoxOf(guild, *supply);
  // Nothing empties a box when its day is over; the next gift does it. That also clears taken_by,
  // so everybody can have a share of the new filling.
  if (box.opened != 0 && SecondsOpen(call.world, box) == 0) box = {};
  // A box is never overfilled, so the comparison with == below meets the exact number. With 480 of
  // 500 marks in it, 21 are refused and 20 fill it. An open box has no room left and refuses any
  // gift.
  if (marks > supply->_need_guild_point - box.points) return kBoxIsFull;
  if (!TakeFromBags(*call.hero, kGuildMark, marks)) return kLacksMarks;
  // A gift to a box counts for the member and for the guild's growth, but not for the coffers or
  // the daily limit of GiveMarks.
  CountGift(call, guild, marks);
  if ((box.points += marks) == supply->_need_guild_point) {
    box.opened = call.world.clock.Now();
    // Who is here now has joined by now, whatever a clock that went wrong has noted.
    for (Guild::Member& member : guild.members) member.joined = std::min(member.joined, box.opened);
    guild.Report(call.world, News::BoxOpened, {});
  }
  return 1;
}

Answer FillBox(const Call& call, Guild& guild) {
  const int32_t code = PutMarksIntoBox(call, guild);
  return CodedResult(code, DescribeDepot(call.world, guild));
}

Answer TakeShare(const Call& call, Guild& guild) {
  constexpr int32_t kGuildTooLow = -2, kClosedAgain = -3, kNotFull = -4, kTaken = -5, kJoinedTooLate = -6;
  const auto* supply = SupplyOf(call);
  if (!supply) return CodedResult(0);
  Guild::Box& box = BoxOf(guild, *supply);
  if (guild.level < supply->_need_guild_level) return CodedResult(kGuildTooLow);
  // A box that is past its day keeps its time of opening until the next gift, which is how "not
  // full yet" and "closed again" are told apart.
  if (box.opened == 0) return CodedResult(kNotFull);
  if (SecondsOpen(call.world, box) == 0) return CodedResult(kClosedAgain);
  if (guild.Find(call.hero->id)->joined > box.opened) return CodedResult(kJoinedTooLate);
  // The insertion both tests and notes the share. It has to stay behind the other refusals, or one
  // of them would use up the member's share.
  if (!box.taken_by.insert(call.hero->id).second) return CodedResult(kTaken);

  std::vector<Item> items;
  // Each of the _item_count boxes is opened on its own, and everything goes into a single letter.
  for (int32_t left = supply->_item_count; left > 0; --left)
    std::ranges::move(OpenBox(call.world.random, supply->_box_item_id, MeasureOf(*call.hero)),
                      std::back_inserter(items));
  SendLetter(call.world, call.hero->id, Letter::Guild, items);
  return CodedResult(1, {{"items", engine::WriteJson(ToList(items))}});
}

// The first argument of ForMember is what a hero without a guild gets, in the form that suits the
// command.
AT_START {
  AddCommands({
      {"/guild/exploit", ForMember(Result(-1), GiveMarks)},
      {"/guild/activate_skill", ForMember(CodedResult(kNoRightToSpend), ActivateSkill)},
      {"/guild/levelup_skill", ForMember(CodedResult(kNoRightToSpend), RaiseSkill)},
      {"/guild/get_board_contents", ForMember(CodedResult(0), ReadBoard)},
      {"/guild/write_board_contents", ForMember(Result(0), WriteOnBoard)},
      {"/guild/get_supplydepot", ForMember(Error("no guild"), GetDepot)},
      {"/guild/exploit_to_supply_depot", ForMember(CodedResult(0), FillBox)},
      {"/guild/get_supplydepot_item", ForMember(CodedResult(-1), TakeShare)},
  });
}

}  // namespace
}  // namespace server
