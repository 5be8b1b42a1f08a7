/*
 * Keeps who belongs to which guild, and puts a guild into the maps that clients read. A membership
 * is written down twice, in the guild's list of members and as guild_id on the hero's own page;
 * Enrol and StrikeOff change both together. Applicants stand in the same list under the grade
 * kApplicant, so whoever asks for true members has to pass them over, as PeekGuildOf does.
 * StrikeOff also sees to it that a guild it leaves standing has a master, on which DescribeGuild
 * relies. Heroes get their guild's description on loading and are struck off on deletion.
 */
#include "server/guilds/Guild.h"

#include "core/AtStart.h"
#include "core/text/UtilsText.h"
#include "data/lookups/Rows.h"
#include "data/records/GuildSupplies.h"
#include "engine/value/Json.h"
#include "records/Player.h"
#include "server/Command.h"
#include "server/social/Friends.h"
#include "tables/Guild.h"

using engine::ValueList;
using engine::ValueMap;

namespace server {

// Finds applicants too. The pointer leads into members, so it must not be kept across Enrol or
// StrikeOff.
const Guild::Member* Guild::Find(int32_t hero_id) const {
  const auto member = std::ranges::find(members, hero_id, &Member::hero_id);
  return member == members.end() ? nullptr : &*member;
}

Guild::Member* Guild::Find(int32_t hero_id) { return const_cast<Member*>(std::as_const(*this).Find(hero_id)); }

int32_t Guild::MasterId() const {
  const auto master = std::ranges::find(members, kMaster, &Member::grade);
  return master == members.end() ? 0 : master->hero_id;
}

int32_t Guild::CountMembers() const {
  return static_cast<int32_t>(std::ssize(members) - std::ranges::count(members, kApplicant, &Member::grade));
}

int32_t Guild::MostMembers() const {
  const auto* row = RowOf<Table_Guild_Guild>(level);
  return row ? row->_member_max : 1;
}

// A lower number is a higher grade, and the widest of the three limits holds. If
// grade_manage_guild is 2 and the right asked for is 3, grade 3 passes and 4 does not; with that
// right at 1, grade 2 still passes.
bool Guild::Allows(int32_t hero_id, int32_t DBGame_tb_guild_config::*lowest_grade) const {
  const Member* member = Find(hero_id);
  return member && member->grade != kApplicant &&
         member->grade <= std::max({kMaster, config.grade_manage_guild, config.*lowest_grade});
}

void Guild::Report(World& world, News kind, const ValueMap& values) {
  constexpr size_t kLines = 30;
  DBGame_tb_guild_news& line = *news.emplace(news.begin());
  line.id = world.NextId();
  line.guild_id = id;
  line.news_type = static_cast<int32_t>(kind);
  line.news = engine::WriteJson(values);
  line.regdate = engine::DateTime::FromSeconds(world.clock.Now()).ToLocal();
  if (news.size() > kLines) news.pop_back();
}

// Posts are numbered from 1 in each guild: the client shows its own at once, under the number that it expects.
void Guild::Post(World& world, const HeroRecord& writer, std::string message) {
  constexpr size_t kPosts = 200;
  // The newest post is in front and the oldest is dropped, so numbers go on once the board is
  // full: number 201 pushes out number 1.
  const int32_t number = board.empty() ? 1 : board.front().id + 1;
  DBGame_tb_guild_board& post = *board.emplace(board.begin());
  post.id = number;
  post.regdate = engine::DateTime::FromSeconds(world.clock.Now()).ToLocal();
  post.guild_id = id;
  post.player_id = writer.id;
  post.player_name = writer.name;
  post.message = std::move(message);
  if (board.size() > kPosts) board.pop_back();
}

// ---- Who belongs where ----

static const Guild* PeekGuildOf(const World& world, const HeroRecord& hero) {
  // Only peeks, so that asking makes no pages. An applicant's page may still name a guild that
  // StrikeOff has torn out, hence the check on the guild itself.
  const Membership* membership = world.Peek<Membership>(hero);
  const Guild* guild = membership ? world.Peek<Guild>(membership->guild_id) : nullptr;
  const Guild::Member* member = guild ? guild->Find(hero.id) : nullptr;
  return member && member->grade != kApplicant ? guild : nullptr;
}

int32_t GuildIdOf(const World& world, const HeroRecord& hero) {
  const Guild* guild = PeekGuildOf(world, hero);
  return guild ? guild->id : 0;
}

Guild* GuildOf(World& world, const HeroRecord& hero) {
  // The id is checked first because Book makes a page where there is none, which is how FoundGuild
  // gets its own.
  const int32_t id = GuildIdOf(world, hero);
  return id == 0 ? nullptr : &world.Book<Guild>(id);
}

int32_t GuildSkillLevel(const World& world, const HeroRecord& hero, EGuildSkill skill) {
  const Guild* guild = PeekGuildOf(world, hero);
  if (!guild) return 0;
  const auto found = guild->skills.find(static_cast<int32_t>(skill));
  return found != guild->skills.end() && found->second.ends > world.clock.Now() ? found->second.level : 0;
}

float GuildSkillBonus(const World& world, const HeroRecord& hero, EGuildSkill skill) {
  return ::GuildSkillBonus(skill, GuildSkillLevel(world, hero, skill));
}

// Asks about all guilds, so a guild's own present name counts as taken too. FoundGuild does not
// ask; that is left to its caller.
bool IsGuildNameTaken(const World& world, std::string_view name) {
  const std::string wanted = Utils::Skeleton(name);
  return std::ranges::any_of(world.Pages<Guild>(),
                             [&](const Guild* guild) { return Utils::Skeleton(guild->name) == wanted; });
}

Guild& FoundGuild(World& world, const HeroRecord& master, std::string name) {
  const int32_t id = world.NextId();
  Guild& guild = world.Book<Guild>(id);
  // Has to be set before Enrol, which copies guild.id to the master's page.
  guild.id = guild.config.id = id;
  guild.name = std::move(name);
  guild.founded = world.clock.Now();
  // One name for each grade, the highest first; DescribeGuildInfo finds them by grade - kMaster.
  guild.grade_names = {"Master",      "Steward", "Warden", "Elder",      "Veteran",
                       "Lamplighter", "Watcher", "Fellow", "Apprentice", "Newcomer"};
  DBGame_tb_guild_config& config = guild.config;
  config.manager_grade = kMaster;
  config.submanger_grade = config.grade_manage_guild = config.grade_manage_cash = 2;
  config.grade_manage_member = config.grade_manage_resource = 3;
  config.member_grade = config.grade_use_inventory = kNewcomer;
  Enrol(world, guild, master, kMaster);
  guild.Report(world, News::Founded, {{"member_name", master.name}, {"guild_name", guild.name}});
  return guild;
}

void Enrol(World& world, Guild& guild, const HeroRecord& hero, int32_t grade) {
  // Striking off first keeps a hero in one list at a time, and replaces an applicant's entry, with
  // a new joining time, instead of doubling it. The hero must not be the last full member of this
  // same guild, or StrikeOff tears out the page behind the reference.
  StrikeOff(world, hero);
  guild.members.push_back({hero.id, grade, world.clock.Now()});
  world.Book<Membership>(hero).guild_id = guild.id;
}

void StrikeOff(World& world, const HeroRecord& hero) {
  const int32_t guild_id = std::exchange(world.Book<Membership>(hero).guild_id, 0);
  // Peek comes before Book, or else Book would make a guild for id 0 or for one already torn out.
  if (!world.Peek<Guild>(guild_id)) return;
  Guild& guild = world.Book<Guild>(guild_id);
  std::erase_if(guild.members, [&](const Guild::Member& member) { return member.hero_id == hero.id; });
  // Applicants alone do not keep a guild. Their pages go on naming it, which PeekGuildOf and the
  // check above allow for.
  if (guild.CountMembers() == 0) return world.TearOut<Guild>(guild_id);
  if (guild.MasterId() != 0) return;
  // Tuples compare from the left, and false comes before true: full members before applicants,
  // then players before inhabitants, then the higher grade. So a player of grade 5 goes before an
  // inhabitant of grade 2. Among equals the first in the list is taken.
  const auto rank = [&](const Guild::Member& member) {
    const bool is_inhabitant = world.IsInhabitant(*world.PeekHero(member.hero_id));
    return std::tuple(member.grade == kApplicant, is_inhabitant, member.grade);
  };
  std::ranges::min_element(guild.members, {}, rank)->grade = kMaster;
}

void Leave(World& world, const HeroRecord& hero) {
  // The news has to be written while the hero still belongs, as GuildOf finds nothing afterwards.
  // Applicants go without any.
  if (Guild* guild = GuildOf(world, hero)) guild->Report(world, News::Left, {{"player_name", hero.name}});
  StrikeOff(world, hero);
}

// GuildOf is null for applicants as well, so they get the refusal too, and command can count on a
// true member.
Command ForMember(ValueMap refusal, Answer (*command)(const Call&, Guild&)) {
  return ForHero([refusal = std::move(refusal), command](const Call& call) {
    Guild* guild = GuildOf(call.world, *call.hero);
    return guild ? command(call, *guild) : refusal;
  });
}

// ---- What clients are told ----

ValueMap DescribeGuild(const World& world, const Guild& guild) {
  const HeroRecord& master = *world.PeekHero(guild.MasterId());
  return {{"id", guild.id},
          {"guild_master_id", master.id},
          {"guild_master_level", master.stat->level},
          {"guild_master_name", master.name},
          {"guild_name", guild.name},
          {"guild_introduce", guild.introduction},
          {"guild_notice", guild.notice},
          {"guild_level", guild.level},
          {"guild_exp", guild.exp},
          {"guild_member_count", guild.CountMembers()},
          {"guild_member_count_max", guild.MostMembers()},
          {"guild_point", guild.points},
          {"guild_point_used", guild.points_used},
          {"open_guild", guild.is_open ? 1 : 0},
          {"regdate", guild.founded},
          {"guild_mark_0", guild.mark[0]},
          {"guild_mark_1", guild.mark[1]},
          {"guild_mark_2", guild.mark[2]},
          {"auto_join_apply", guild.takes_everybody ? 1 : 0}};
}

// The marks of the day hold only for the day noted beside them; on a later day they are told as 0
// without having been reset.
static ValueMap DescribeMember(const World& world, const Guild& guild, const Guild::Member& member) {
  const HeroRecord& hero = *world.PeekHero(member.hero_id);
  return {{"player_id", hero.id},
          {"player_name", hero.name},
          {"player_level", hero.stat->level},
          {"guild_id", guild.id},
          {"grade", member.grade},
          {"guild_point", member.marks},
          {"exploit", member.marks},
          {"today_exploit", member.day == world.clock.Day() ? member.marks_of_day : 0},
          {"today_exploit_time", member.last_gift},
          {"last_login_time", LastSeen(world, hero)}};
}

int32_t SecondsOpen(const World& world, const Guild::Box& box) {
  return box.opened == 0 ? 0 : world.clock.SecondsUntil(box.opened + kDay, kDay);
}

ValueMap DescribeDepot(const World& world, const Guild& guild) {
  DBGame_tb_guild_supplydepot depot;
  depot.id = guild.id;
  for (size_t i = 0; i < kSupplies.size(); ++i) {
    const Guild::Box& box = guild.boxes[i];
    depot.*kSupplies[i].seconds = SecondsOpen(world, box);
    // A box not yet opened and one still open tell their points; one whose time is over tells 0,
    // whatever box.points still says.
    depot.*kSupplies[i].points = box.opened == 0 || SecondsOpen(world, box) > 0 ? box.points : 0;
  }
  return depot.ToMap();
}

ValueMap DescribeShares(const World& world, const Guild& guild, const Guild::Member& member) {
  constexpr int32_t kTaken = 1, kJoinedTooLate = -1;
  DBGame_tb_guild_supplydepot_member shares;
  shares.id = guild.id;
  shares.player_id = member.hero_id;
  for (size_t i = 0; i < kSupplies.size(); ++i) {
    const Guild::Box& box = guild.boxes[i];
    if (SecondsOpen(world, box) == 0) continue;
    // Having taken goes before having come late. For a box opened at 1000, a member who has not
    // taken gets -1 if it joined at 1500, and 0 if it joined at 1000.
    shares.*kSupplies[i].taken = box.taken_by.contains(member.hero_id) ? kTaken
                                 : member.joined > box.opened          ? kJoinedTooLate
                                                                       : 0;
  }
  return shares.ToMap();
}

ValueMap DescribeGuildInfo(const World& world, const Guild& guild, const HeroRecord& viewer) {
  ValueList members, grades, skills;
  for (const Guild::Member& member : guild.members) members.push_back(DescribeMember(world, guild, member));
  for (int32_t grade = kMaster; grade <= kNewcomer; ++grade)
    grades.push_back(ValueMap{{"id", grade},
                              {"guild_id", guild.id},
                              {"guild_grade", grade},
                              {"guild_grade_name", guild.grade_names[static_cast<size_t>(grade - kMaster)]}});
  for (const auto& [id, skill] : guild.skills)
    skills.push_back(ValueMap{{"id", id},
                              {"guild_id", guild.id},
                              {"skill_id", id},
                              {"skill_level", skill.level},
                              {"remain_sec", world.clock.SecondsUntil(skill.ends)}});
  // The viewer must stand in the list of members, or Find gives null here; AddGuildToHero checks
  // that before it calls.
  const Guild::Member& own = *guild.Find(viewer.id);
  return {{"guild", DescribeGuild(world, guild)},
          {"config", guild.config.ToMap()},
          {"grade", std::move(grades)},
          {"members", std::move(members)},
          {"skills", std::move(skills)},
          {"news", ToList(guild.news)},
          {"member_me", DescribeMember(world, guild, own)},
          {"supplydepot", DescribeDepot(world, guild)},
          {"supplydepot_member", DescribeShares(world, guild, own)}};
}

static void AddGuildToHero(World& world, HeroRecord& hero, ValueMap& map) {
  // Looks the guild up by the page's id and not through PeekGuildOf, which would hide it from
  // applicants: they are sent their own entry, but not the guild's description.
  const Guild* guild = world.Peek<Guild>(world.Book<Membership>(hero).guild_id);
  const Guild::Member* member = guild ? guild->Find(hero.id) : nullptr;
  if (!member) return;
  map["guild_member"] = DescribeMember(world, *guild, *member);
  if (member->grade != kApplicant) map["guild_info"] = DescribeGuildInfo(world, *guild, hero);
}

static void LeaveForGood(World& world, HeroRecord& hero) {
  // Noted before Leave sets guild_id to 0. Applicants are noted too, since their pages also carry
  // an id.
  if (const auto* membership = world.Peek<Membership>(hero); membership && membership->guild_id != 0)
    world.deleted_members.emplace_back(membership->guild_id, hero.id);
  Leave(world, hero);
}

// DescribeMember and StrikeOff look members up as heroes without a check, so a deleted hero has to
// be taken out of the list.
AT_START {
  Whenever().loading.Add(AddGuildToHero);
  Whenever().deletion.Add(LeaveForGood);
}

}  // namespace server
