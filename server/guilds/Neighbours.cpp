/*
 * Fills the world with guilds that the made-up inhabitants lead or join, so that players find some
 * company. Three handlers hang on events of the world: one founds the guilds of the table, one
 * finds a guild for a seasoned hero, and one answers requests when a new day comes. The first two
 * build a guild in the same order: found it, enrol its members, then let Mature give it a past,
 * which needs the members in place. AttractInhabitants is the part that other code calls, and it
 * relies on the guild's settings being made before.
 */
#include "server/guilds/Neighbours.h"

#include "core/AtStart.h"
#include "records/Player.h"
#include "server/Command.h"
#include "server/people/Inhabitants.h"
#include "tables/Guild.h"

namespace server {
namespace {

// The number of members includes the master.
struct OldGuild {
  const char* name;
  const char* introduction;
  int32_t level, members;
  bool is_open, takes_everybody;
};
// The order counts: the first guild gets the strongest master, and if inhabitants run short, the
// last ones are not founded.
constexpr OldGuild kOldGuilds[] = {
    {"The Fifth Wick", "We have seen the Evening Palace, and most of us came back.", 8, 5, false, false},
    {"Second Supper", "Everybody is welcome. Bring your own spoon.", 5, 7, true, true},
    {"Moth and Candle", "Drawn to trouble since the lamp went out.", 4, 5, true, false},
    {"Pumpkin Patrol", "Small heroes, large vegetables.", 2, 4, true, true},
    {"The Early Risers", "Ready for the morning, whenever it suits.", 1, 3, true, false},
};

// Who waits for an answer is left out as well, not only members. A page that names a guild which
// has ended doesn't count.
std::vector<const HeroRecord*> UnattachedInhabitants(World& world) {
  auto heroes = Inhabitants(world);
  std::erase_if(heroes, [&](const HeroRecord* hero) {
    const Membership* membership = world.Peek<Membership>(*hero);
    return membership && world.Peek<Guild>(membership->guild_id);
  });
  return heroes;
}

// Gives a guild what some weeks of life would have: a level, marks, a blessing, an open box, a word on the board.
void Mature(World& world, Guild& guild, int32_t level) {
  guild.level = level;
  guild.points = 600 * level;
  // Ten days for each level: a guild of level 5 is 50 days old.
  guild.founded -= 10 * level * kDay;
  // News are kept with the newest first, so the founding is at the back. Its date has to follow
  // the founding that was just moved.
  guild.news.back().regdate = engine::DateTime::FromSeconds(guild.founded).ToLocal();  // the founding
  guild.notice = "Fill the first box before the others, please.";
  for (int32_t& part : guild.mark) part = world.random.Range(0, 5);
  // Reaches all who are in the list by now, applicants too; whoever is to start without marks has
  // to be enrolled after Mature.
  for (Guild::Member& member : guild.members) {
    member.joined = guild.founded;
    member.marks = world.random.Range(10, 100 * level);
  }
  // Half the guild's level, but at least 1: level 5 gives 2, and level 1 gives 1.
  guild.skills[2 /* Night School */] = {std::max(level / 2, 1), world.clock.Now() + 5 * kDay};
  // Exactly full and opened now, as if PutMarksIntoBox had just filled it. The members joined at
  // the founding, so each may take a share.
  guild.boxes[0].points = Table_Guild_SupplyBox_ItemCount::GetItem(1)->_need_guild_point;
  guild.boxes[0].opened = world.clock.Now();
  guild.Post(world, *world.PeekHero(guild.members.back().hero_id), "Has anybody seen my other lantern?");
}

// The masters are the strongest. Half of all inhabitants stays free, for the guilds of players.
void FoundOldGuilds(World& world) {
  auto free = Inhabitants(world);
  for (const OldGuild& old : kOldGuilds) {
    // Tested before the founding, so that no guild is left with too few members.
    if (std::ssize(free) < old.members) return;
    Guild& guild = FoundGuild(world, *free.back(), old.name);
    free.pop_back();
    for (int32_t number = 1; number < old.members; ++number) {
      const auto member = free.begin() + world.random.Range(0, static_cast<int32_t>(free.size()));
      // The grades go 2, 4, 6, 8, 10 and then stay at 10, the lowest.
      Enrol(world, guild, **member, std::min(2 * number, kNewcomer));
      // Comes after Enrol, since erasing makes the iterator invalid. It also keeps the hero from
      // being drawn for a second guild.
      free.erase(member);
    }
    guild.introduction = old.introduction;
    guild.is_open = old.is_open;
    guild.takes_everybody = old.takes_everybody;
    Mature(world, guild, old.level);
  }
}

// An account's first seasoned hero leads a guild, to which somebody applies; its second is a plain member of another.
void GiveSeasonedHeroAGuild(World& world, HeroRecord& hero) {
  if (world.AccountOf(hero).heroes.size() > 1) {
    // The first guild that takes everybody and has room is chosen; if there is none, the hero
    // stays without. The guild of the account's first hero ends up not taking everybody, so it is
    // passed over.
    for (const Guild* guild : world.Pages<Guild>())
      if (guild->takes_everybody && guild->CountMembers() < guild->MostMembers())
        return Enrol(world, world.Book<Guild>(guild->id), hero, kNewcomer);
    return;
  }
  std::string name = "Lantern Watch";
  // Tries "Lantern Watch", then "Watch 2", "Watch 3" and so on until a name is free.
  for (int32_t number = 2; IsGuildNameTaken(world, name); ++number) name = "Watch " + std::to_string(number);
  Guild& guild = FoundGuild(world, hero, name);
  guild.introduction = "We keep the lanterns lit.";
  // Switched on only while the four members are brought in. Switched off again below, it makes the
  // last inhabitant an applicant, whom the player can decide about.
  guild.takes_everybody = true;
  AttractInhabitants(world, guild, 4);
  Mature(world, guild, 5);
  guild.takes_everybody = false;
  AttractInhabitants(world, guild, 1);
}

// An inhabitant who leads a guild sleeps on a request, and then says yes.
void AnswerRequestOvernight(World& world, HeroRecord& hero) {
  const Membership* membership = world.Peek<Membership>(hero);
  // Null for a hero who is a member already, has asked nobody, or has asked a guild that has
  // ended.
  const Guild* asked = membership && GuildIdOf(world, hero) == 0 ? world.Peek<Guild>(membership->guild_id) : nullptr;
  if (!asked || asked->CountMembers() >= asked->MostMembers()) return;
  const HeroRecord& master = *world.PeekHero(asked->MasterId());
  // A guild led by a player is left alone: there the request waits for the player's own answer.
  if (!world.IsInhabitant(master)) return;
  Guild& guild = world.Book<Guild>(asked->id);
  Enrol(world, guild, hero, kNewcomer);
  guild.Report(world, News::TakenIn, {{"master_name", master.name}, {"player_name", hero.name}});
}

AT_START {
  Whenever().founding.Add(FoundOldGuilds);
  Whenever().seasoning.Add(GiveSeasonedHeroAGuild);
  Whenever().new_day.Add(AnswerRequestOvernight);
}

}  // namespace

void AttractInhabitants(World& world, Guild& guild, int32_t count) {
  auto free = UnattachedInhabitants(world);
  world.random.Shuffle(free);
  // Never more than there are, so resize only shortens the list. A closed guild gets nobody.
  free.resize(guild.is_open ? std::min(free.size(), static_cast<size_t>(count)) : 0);
  for (const HeroRecord* hero : free) {
    Enrol(world, guild, *hero, guild.takes_everybody ? kNewcomer : kApplicant);
    guild.Report(world, guild.takes_everybody ? News::Joined : News::Applied, {{"player_name", hero->name}});
  }
}

}  // namespace server
