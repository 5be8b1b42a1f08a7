#pragma once
#include "data/lookups/Guild.h"
#include "records/Guild.h"
#include "server/Command.h"

namespace server {

// A smaller grade is a higher rank.
inline constexpr int32_t kApplicant = 0, kMaster = 1, kNewcomer = 10;

// The lines of a guild's news, by the numbers that the client knows them by.
enum class News : int32_t {
  Founded = 10,
  Applied = 20,
  Joined = 21,
  Left = 22,
  TakenIn = 23,
  TurnedDown = 24,
  SentAway = 25,
  Gave = 30,
  Graded = 50,
  Blessed = 60,
  Grew = 70,
  BoxOpened = 100
};

// A guild with all that belongs to it, on the page of its id. Times are seconds since 1970.
struct Guild {
  struct Member {
    int32_t hero_id = 0, grade = kApplicant;
    int32_t joined = 0;
    int32_t marks = 0;  // given in all
    int32_t marks_of_day = 0, day = 0, last_gift = 0;
    KEEPS(hero_id, grade, joined, marks, marks_of_day, day, last_gift)
  };
  struct Skill {
    int32_t level = 1, ends = 0;
    KEEPS(level, ends)
  };
  struct Box {
    int32_t points = 0;
    int32_t opened = 0;  // 0 while it is being filled
    std::set<int32_t> taken_by;
    KEEPS(points, opened, taken_by)
  };

  int32_t id = 0, founded = 0;
  std::string name, introduction, notice;
  std::array<int32_t, 3> mark{};
  bool is_open = true, takes_everybody = false;
  int32_t level = 1, exp = 0;
  int32_t points = 0, points_used = 0;
  DBGame_tb_guild_config config;
  std::array<std::string, kNewcomer> grade_names;  // from the master's on
  std::vector<Member> members;                     // applicants too
  std::map<int32_t, Skill> skills;
  std::array<Box, 9> boxes;
  std::vector<DBGame_tb_guild_news> news;    // the newest first
  std::vector<DBGame_tb_guild_board> board;  // likewise
  int32_t letters_of_day = 0, day = 0;       // to all members, on the last day on which one was written

  BOOK("guilds", id, founded, name, introduction, notice, mark, is_open, takes_everybody, level, exp, points,
       points_used, config, grade_names, members, skills, boxes, news, board, letters_of_day, day)

  // A member or an applicant; none for a stranger.
  Member* Find(int32_t hero_id);
  const Member* Find(int32_t hero_id) const;
  int32_t MasterId() const;
  int32_t CountMembers() const;  // without applicants
  int32_t MostMembers() const;
  // Whether the hero has a right of the configuration. Who may manage the guild has them all.
  bool Allows(int32_t hero_id, int32_t DBGame_tb_guild_config::*lowest_grade) const;
  void Report(World& world, News kind, const engine::ValueMap& values);
  void Post(World& world, const HeroRecord& writer, std::string message);
};

// Where a hero belongs.
struct Membership {
  int32_t guild_id = 0;  // of which it is a member, or asks to be
  int32_t left = 0;      // when it last left one
  BOOK("guild", guild_id, left)
};

// The guild of which a hero is a member; 0 or none for who has none, or only asks to join.
int32_t GuildIdOf(const World& world, const HeroRecord& hero);
Guild* GuildOf(World& world, const HeroRecord& hero);
// The level of a skill of the hero's guild, and what it gives (0.02 is 2 %); both are 0 while it does not work.
int32_t GuildSkillLevel(const World& world, const HeroRecord& hero, EGuildSkill skill);
float GuildSkillBonus(const World& world, const HeroRecord& hero, EGuildSkill skill);

// Whether a guild of that name exists, in any letter case.
bool IsGuildNameTaken(const World& world, std::string_view name);
Guild& FoundGuild(World& world, const HeroRecord& master, std::string name);
// Enters a hero as a member, or as an applicant, in place of any request that it has made.
void Enrol(World& world, Guild& guild, const HeroRecord& hero, int32_t grade);
// Takes a hero out of its guild or its request back. The next in rank follows a master, players ahead of inhabitants; the
// last member ends the guild.
void StrikeOff(World& world, const HeroRecord& hero);
// The same for who goes by himself, which is news for the guild.
void Leave(World& world, const HeroRecord& hero);

// The guild's own row, and all of it as the client of `viewer` keeps it.
engine::ValueMap DescribeGuild(const World& world, const Guild& guild);
engine::ValueMap DescribeGuildInfo(const World& world, const Guild& guild, const HeroRecord& viewer);
// The points and times of the depot's boxes, and what a member has taken of them.
engine::ValueMap DescribeDepot(const World& world, const Guild& guild);
engine::ValueMap DescribeShares(const World& world, const Guild& guild, const Guild::Member& member);
// A full box is open for a day; then it is empty again.
int32_t SecondsOpen(const World& world, const Guild::Box& box);

// A command for members of a guild. Everybody else gets `refusal`.
Command ForMember(engine::ValueMap refusal, Answer (*command)(const Call&, Guild&));

}  // namespace server
