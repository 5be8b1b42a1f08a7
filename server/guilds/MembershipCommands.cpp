// Finding, founding, joining and running a guild.
#include "core/AtStart.h"
#include "engine/value/Unicode.h"
#include "records/Player.h"
#include "server/Command.h"
#include "server/guilds/Neighbours.h"
#include "server/people/Inhabitants.h"
#include "server/rules/NewHero.h"
#include "server/rules/Places.h"
#include "server/rules/Post.h"
#include "server/social/Friends.h"

using engine::ValueList;
using engine::ValueMap;

namespace server {
namespace {

using Config = DBGame_tb_guild_config;

// The limit for names also holds for the names of grades and for the word that ListGuilds searches
// for.
constexpr size_t kLongestGuildName = 16, kLongestGuildText = 256;

// ---- Finding ----

Answer GetGuild(const Call& call) {
  // Needs no hero, as only the guild's own row is shown.
  const Guild* guild = call.world.Peek<Guild>(call.Int("id"));
  return guild ? Result(DescribeGuild(call.world, *guild)) : Error("no such guild");
}

// All of a guild is only shown to its members. Who has been sent away or turned down hears that he has none.
Answer GetGuildInfo(const Call& call) {
  const Guild* guild = GuildOf(call.world, *call.hero);
  const auto* membership = call.world.Peek<Membership>(*call.hero);
  // A hero without a guild can still have a page that names one: then it is an applicant. If that
  // guild has ended, Peek finds nothing and the hero counts as free.
  const bool is_waiting = !guild && membership && call.world.Peek<Guild>(membership->guild_id);
  if (is_waiting) return Result(0);
  // The client tells the cases apart by this: 0 is waiting, 1 with an empty "guild_info" is no
  // guild, and 1 with a filled one is membership.
  return ValueMap{{"result", 1},
                  {"guild_info", guild ? DescribeGuildInfo(call.world, *guild, *call.hero) : ValueMap()}};
}

// Without an order the highest guilds come first.
void SortGuilds(std::vector<const Guild*>& guilds, const std::string& order, bool is_ascending) {
  // Each branch sorts upwards, and the end turns the list round if need be. An order that isn't
  // known sorts by level too, but keeps the direction asked for.
  if (order == "guild_name")
    std::ranges::stable_sort(guilds, {}, &Guild::name);
  else if (order == "guild_member_count")
    std::ranges::stable_sort(guilds, {}, &Guild::CountMembers);
  else if (order == "guild_point")
    std::ranges::stable_sort(guilds, {}, &Guild::points);
  else
    std::ranges::stable_sort(guilds, {}, &Guild::level);
  // Without an order the direction is ignored. Turning the list round also turns the guilds that
  // are equal.
  if (order.empty() || !is_ascending) std::ranges::reverse(guilds);
}

Answer ListGuilds(const Call& call) {
  constexpr size_t kPage = 10;
  const std::string wanted = engine::LowerCase(call.Words("guild_name", kLongestGuildName));
  auto guilds = call.world.Pages<Guild>();
  // The search is for a part of the name, in any letter case. Without a word nothing is dropped,
  // since an empty text is found in every name.
  std::erase_if(guilds,
                [&](const Guild* guild) { return engine::LowerCase(guild->name).find(wanted) == std::string::npos; });
  SortGuilds(guilds, call.Text("order"), call.Int("ascending") == 0);
  ValueList page;
  // The offset counts in the list as filtered and sorted for this call: 10 shows the eleventh to
  // the twentieth guild. A negative one counts as 0.
  for (size_t i = std::max(call.Int("offset"), 0); i < guilds.size() && page.size() < kPage; ++i)
    page.push_back(DescribeGuild(call.world, *guilds[i]));
  return Result(std::move(page));
}

// ---- Founding, joining and leaving ----

Answer MakeGuild(const Call& call) {
  constexpr int32_t kBadName = -100, kNoName = -200, kLevelTooLow = -500;
  constexpr int32_t kFoundersLevel = 5;
  const std::string name = call.Text("guild_name");
  // Only membership stands in the way. A hero that is still waiting for an answer elsewhere may
  // found a guild.
  if (GuildOf(call.world, *call.hero)) return Result(0);
  if (name.empty()) return Result(kNoName);
  if (!IsFitName(name, kLongestGuildName) || IsGuildNameTaken(call.world, name)) return Result(kBadName);
  if (call.hero->stat->level < kFoundersLevel) return Result(kLevelTooLow);

  Guild& guild = FoundGuild(call.world, *call.hero, name);
  guild.introduction = call.Words("intro", kLongestGuildText);
  // The three parts of the mark come as "mark0" to "mark2", each held between 0 and 999.
  for (size_t i = 0; i < guild.mark.size(); ++i)
    guild.mark[i] = std::clamp(call.Int("mark" + std::to_string(i)), 0, 999);
  // Both settings have to be in place before AttractInhabitants, which brings nobody to a closed
  // guild and chooses by the other between members and applicants.
  guild.is_open = call.Int("is_open") == 1;
  guild.takes_everybody = call.Int("auto_join") == 1;
  AttractInhabitants(call.world, guild, 2);
  // Described last, so that the reply already holds the inhabitants who have just come.
  return ValueMap{{"result", 1}, {"guild_info", DescribeGuildInfo(call.world, guild, *call.hero)}};
}

// Who asks waits until he is answered, but in a full list the many heroes of one player make way. False: they don't.
bool MakeRoomForApplicant(World& world, const Guild& guild, const HeroRecord& applicant) {
  // The list holds members and applicants together and may grow to twice the number of members
  // allowed: with room for 20 members, nobody has to make way below 40 entries.
  if (std::ssize(guild.members) < 2 * guild.MostMembers()) return true;
  // Whether an applicant is a friend of the master is passed on to FindWhoMakesWay along with its
  // account.
  const std::set<int32_t> friends = FriendsOf(world, *world.PeekHero(guild.MasterId()));
  std::vector<Place> places;
  std::vector<const HeroRecord*> waiting;
  for (const Guild::Member& member : guild.members) {
    // Only requests can make way, never members.
    if (member.grade != kApplicant) continue;
    // Both lists grow in step, so that an index into places also finds the hero in waiting.
    waiting.push_back(world.PeekHero(member.hero_id));
    places.push_back({waiting.back()->account_id, !friends.contains(member.hero_id)});
  }
  const auto found = FindWhoMakesWay(places, applicant.account_id);
  // Only after the loop, because StrikeOff takes an entry out of the list that the loop walks
  // through.
  if (found) StrikeOff(world, *waiting[*found]);
  return found.has_value();
}

Answer AskToJoin(const Call& call) {
  constexpr int32_t kAsked = 1, kJoined = 2, kFull = -1, kClosed = -2, kTooManyAsk = -3, kLeftRecently = -4;
  World& world = call.world;
  // Peek tests whether the guild exists, so that Book is only asked for one that does.
  if (!world.Peek<Guild>(call.Int("guild_id")) || GuildOf(world, *call.hero)) return Result(0);
  Guild& guild = world.Book<Guild>(call.Int("guild_id"));
  if (guild.CountMembers() >= guild.MostMembers()) return Result(kFull);
  if (!guild.is_open) return Result(kClosed);
  // A day has to pass since the hero last left a guild: who left at nine can ask again at nine the
  // next day. For who never left one, left is 0 and the day is long over.
  if (world.clock.SecondsUntil(world.Book<Membership>(*call.hero).left + kDay, kDay) > 0) return Result(kLeftRecently);
  // Has to be the last test, since it may strike off somebody else's request to make room. A guild
  // that takes everybody skips it, as nobody waits there.
  if (!guild.takes_everybody && !MakeRoomForApplicant(world, guild, *call.hero)) return Result(kTooManyAsk);
  Enrol(world, guild, *call.hero, guild.takes_everybody ? kNewcomer : kApplicant);
  guild.Report(world, guild.takes_everybody ? News::Joined : News::Applied, {{"player_name", call.hero->name}});
  return Result(guild.takes_everybody ? kJoined : kAsked);
}

Answer TakeRequestBack(const Call& call) {
  const int32_t asked = call.world.Book<Membership>(*call.hero).guild_id;
  // StrikeOff would take a member out of its guild just as well, so members are turned back here.
  // The request also has to be for the guild that the call names.
  if (asked == 0 || asked != call.Int("guild_id") || GuildOf(call.world, *call.hero)) return Result(0);
  StrikeOff(call.world, *call.hero);
  return Result(1);
}

Answer LeaveGuild(const Call& call, Guild& guild) {
  // The call has to name the guild that the hero is in now, so a late call about an earlier guild
  // changes nothing.
  if (guild.id != call.Int("guild_id")) return Result(0);
  call.world.Book<Membership>(*call.hero).left = call.world.clock.Now();
  // The guild ends with its last member, so `guild` must not be used after this.
  Leave(call.world, *call.hero);
  return Result(1);
}

// ---- Managing members ----

void ReportDecision(const Call& call, Guild& guild, News kind, const HeroRecord& about) {
  guild.Report(call.world, kind, {{"master_name", call.hero->name}, {"player_name", about.name}});
}

// The applicant whom the call names, if the caller may decide about it.
const HeroRecord* ApplicantToDecide(const Call& call, const Guild& guild) {
  // Null stands for a stranger, for somebody who is already a member and for a caller without the
  // right; the commands answer 0 to all three. The hero's record is returned, not the entry,
  // because Enrol and StrikeOff change the list of entries.
  const Guild::Member* applicant = guild.Find(call.Int("member_id"));
  const bool may_decide =
      applicant && applicant->grade == kApplicant && guild.Allows(call.hero->id, &Config::grade_manage_member);
  return may_decide ? call.world.PeekHero(applicant->hero_id) : nullptr;
}

Answer TakeIn(const Call& call, Guild& guild) {
  constexpr int32_t kFull = -1;
  const HeroRecord* applicant = ApplicantToDecide(call, guild);
  if (!applicant) return Result(0);
  // Tested again here, because the guild may have filled up since the request was made.
  if (guild.CountMembers() >= guild.MostMembers()) return Result(kFull);
  Enrol(call.world, guild, *applicant, kNewcomer);
  ReportDecision(call, guild, News::TakenIn, *applicant);
  return Result(1);
}

Answer TurnDown(const Call& call, Guild& guild) {
  const HeroRecord* applicant = ApplicantToDecide(call, guild);
  if (!applicant) return Result(0);
  StrikeOff(call.world, *applicant);
  ReportDecision(call, guild, News::TurnedDown, *applicant);
  return Result(1);
}

// Whether the caller may manage members, and stands above that grade.
bool Outranks(const Call& call, const Guild& guild, int32_t grade) {
  // The grade has to be strictly smaller, so nobody can act on an equal or on himself. Nobody
  // outranks an applicant either, whose grade is 0: requests are decided by TakeIn and TurnDown.
  return guild.Allows(call.hero->id, &Config::grade_manage_member) && guild.Find(call.hero->id)->grade < grade;
}

Answer SendAway(const Call& call, Guild& guild) {
  constexpr int32_t kNoRight = -1, kHasLeft = -2;
  const Guild::Member* member = guild.Find(call.Int("player_id"));
  if (!member) return Result(kHasLeft);
  if (!Outranks(call, guild, member->grade)) return Result(kNoRight);
  // Fetched before StrikeOff, which removes the entry that `member` points to. The letter and the
  // news below need the hero, not the entry.
  const HeroRecord& hero = *call.world.PeekHero(member->hero_id);
  StrikeOff(call.world, hero);
  SendLetter(call.world, hero.id, Letter::SentAway, {});
  ReportDecision(call, guild, News::SentAway, hero);
  return Result(1);
}

// A master who gives its own grade away becomes the second in rank.
Answer ChangeGrade(const Call& call, Guild& guild) {
  constexpr int32_t kFailed = -1, kNoRight = -2;
  Guild::Member* member = guild.Find(call.Int("player_id"));
  const int32_t grade = call.Int("grade");
  // An applicant can't be given a grade; it has to be taken in first.
  if (!member || member->grade == kApplicant || grade < kMaster || grade > kNewcomer) return Result(kFailed);
  // The grade of master can only come from the master, as nobody else passes the test for it
  // below.
  const bool hands_over = grade == kMaster && guild.MasterId() == call.hero->id;
  // The caller has to stand above both the old grade and the new one. With the right to manage
  // members, grade 3 can move a 5 to 4 or to 10, but not to 3. A master who names himself fails
  // the first test, so the guild keeps its master.
  if (!Outranks(call, guild, member->grade) || (!hands_over && !Outranks(call, guild, grade))) return Result(kNoRight);
  // The old master steps down as the new one is made, so there is one master at any time. It comes
  // after the tests, which read the caller's grade.
  if (hands_over) guild.Find(call.hero->id)->grade = kMaster + 1;
  member->grade = grade;
  // The names start with the master's, so grade 1 is at index 0 and grade 10 at index 9.
  guild.Report(call.world, News::Graded,
               {{"member_name1", call.hero->name},
                {"member_name2", call.world.PeekHero(member->hero_id)->name},
                {"grade", guild.grade_names[static_cast<size_t>(grade - kMaster)]}});
  return Result(1);
}

// ---- Settings ----

// A command that changes something for who may manage the guild.
Command ForManager(void (*change)(const Call&, Guild&)) {
  // A hero without a guild and a member without the right get the same -1. The setters return
  // nothing, so whoever may manage the guild gets a 1 in any case.
  return ForHero([change](const Call& call) -> Answer {
    Guild* guild = GuildOf(call.world, *call.hero);
    if (!guild || !guild->Allows(call.hero->id, &Config::grade_manage_guild)) return Result(-1);
    change(call, *guild);
    return Result(1);
  });
}

void SetIntroduction(const Call& call, Guild& guild) { guild.introduction = call.Words("text", kLongestGuildText); }
void SetNotice(const Call& call, Guild& guild) { guild.notice = call.Words("text", kLongestGuildText); }
void SetAutoJoin(const Call& call, Guild& guild) { guild.takes_everybody = call.Int("auto_join") == 1; }
// Closing a guild only stops new requests. Those already waiting stay in the list and can still be
// taken in.
void SetOpen(const Call& call, Guild& guild) { guild.is_open = call.Int("is_open") == 1; }

void SetGradeName(const Call& call, Guild& guild) {
  const int32_t grade = call.Int("grade");
  // The grade becomes an index, so one outside 1 to 10 must not get through; it changes nothing.
  if (grade >= kMaster && grade <= kNewcomer)
    guild.grade_names[static_cast<size_t>(grade - kMaster)] = call.Name("grade_name", kLongestGuildName);
}

void SetRights(const Call& call, Guild& guild) {
  // Held between the master's grade and the newcomer's: 0 becomes 1 and 12 becomes 10. No right
  // can thus be set below what the master has, nor down to the applicants' grade.
  const auto lowest = [&](const char* right) { return std::clamp(call.Int(right), kMaster, kNewcomer); };
  guild.config.grade_manage_cash = lowest("grade_manage_cash");
  guild.config.grade_manage_guild = lowest("grade_manage_guild");
  guild.config.grade_manage_member = lowest("grade_manage_member");
  guild.config.grade_manage_resource = lowest("grade_manage_resource");
  guild.config.grade_use_inventory = lowest("grade_use_inventory");
}

// The reply names those whose boxes had no room.
Answer WriteToMembers(const Call& call, Guild& guild) {
  constexpr int32_t kNoRight = -1, kEnoughForToday = -2, kLettersADay = 20;
  if (!guild.Allows(call.hero->id, &Config::grade_manage_guild)) return Result(kNoRight);
  // Works like the daily count in GiveMarks: the first letter of a new day starts again from 0.
  if (std::exchange(guild.day, call.world.clock.Day()) != call.world.clock.Day()) guild.letters_of_day = 0;
  if (guild.letters_of_day >= kLettersADay) return Result(kEnoughForToday);
  // Counts once for the whole letter, however many read it, and even if no box has room.
  ++guild.letters_of_day;
  std::string missed;
  for (const Guild::Member& member : guild.members) {
    // Applicants and inhabitants get no letter. The writer is not left out and gets one too.
    if (member.grade == kApplicant || call.world.IsInhabitant(*call.world.PeekHero(member.hero_id))) continue;
    HeroRecord& reader = *call.world.FindHero(member.hero_id);
    if (HasRoomFor(call.world, reader, *call.hero))
      PutIntoBox(call.world, reader, WriteNote(*call.hero, reader, guild.name, call.Words("text", kLongestGuildText)));
    else
      missed += (missed.empty() ? "" : ", ") + reader.name;
  }
  return ValueMap{{"result", 1}, {"missed", missed}};
}

// The two commands without a wrapper don't look at the hero. Taking back a request goes through
// ForHero, because an applicant is not a member and ForMember would refuse it.
AT_START {
  AddCommands({
      {"/guild/get", GetGuild},
      {"/guild/get_all", ListGuilds},
      {"/guild/get_guild_data", ForHero(GetGuildInfo)},
      {"/guild/guild_make", ForHero(MakeGuild)},
      {"/guild/request_join", ForHero(AskToJoin)},
      {"/guild/cancel_join", ForHero(TakeRequestBack)},
      {"/guild/leave", ForMember(Result(0), LeaveGuild)},
      {"/guild/join/apply", ForMember(Result(0), TakeIn)},
      {"/guild/join/cancel", ForMember(Result(0), TurnDown)},
      {"/guild/kick", ForMember(Result(0), SendAway)},
      {"/guild/set_member_grade", ForMember(Result(0), ChangeGrade)},
      {"/guild/intro", ForManager(SetIntroduction)},
      {"/guild/notice", ForManager(SetNotice)},
      {"/guild/auto_join", ForManager(SetAutoJoin)},
      {"/guild/is_open", ForManager(SetOpen)},
      {"/guild/grade_name", ForManager(SetGradeName)},
      {"/guild/config_grade", ForManager(SetRights)},
      {"/guild/mail", ForMember(Result(-1), WriteToMembers)},
  });
}

}  // namespace
}  // namespace server
