/*
 * Drives a few monsters by countdown: Tick lowers each one's rest, and when that runs out the
 * monster comes back from death, strikes a hero within reach or wanders on. Place keeps the
 * positions that decide who can be struck, while Strike takes life away and starts the longer rest
 * before a return. Deaths, returns, steps and blows go out through the callback given at
 * construction.
 */
#include "server/realtime/Herd.h"

#include "net/messages/PacketEventEnum.h"
#include "net/messages/player_event.proto.txt.pb.h"
#include "tables/Monster.h"

namespace server {

static constexpr int32_t kBeastHp = 200;
static constexpr float kPasture = 2.5f, kReach = 0.6f;  // units: to either side of the middle; of a blow
static constexpr float kSecondsToReturn = 10;

Herd::Herd(const std::vector<int32_t>& keys, engine::Random& random, Tell tell)
    : _random(random), _tell(std::move(tell)) {
  // Keys without a table entry are passed over, so ids run from 1 without gaps. No rest is set, so
  // each one acts at the first Tick.
  for (const int32_t key : keys)
    if (Table_Character_Monster::GetItem(key))
      _beasts.push_back({.id = static_cast<int32_t>(_beasts.size()) + 1, .key = key, .hp = kBeastHp, .x = SomePlace()});
}

float Herd::SomePlace() { return _random.Range(-kPasture, kPasture); }

void Herd::Describe(const Beast& beast, PlayerEvent::Monster& monster) {
  monster.set_id(beast.id);
  monster.set_monster_id(beast.key);
  monster.set_hp(beast.hp);
  monster.set_x(beast.x);
  monster.set_speed(Table_Character_Monster::GetItem(beast.key)->_move_spd);
  monster.set_level(1);
}

void Herd::ListLiving(PlayerEvent::Monsters& list) const {
  for (const Beast& beast : _beasts)
    if (beast.hp > 0) Describe(beast, *list.add_monsters());
}

void Herd::Place(int32_t hero, std::optional<float> x) {
  if (x)
    _heroes[hero] = *x;
  else
    _heroes.erase(hero);
}

bool Herd::IsAlive(int32_t monster_id) const {
  const auto beast = std::ranges::find(_beasts, monster_id, &Beast::id);
  return beast != _beasts.end() && beast->hp > 0;
}

void Herd::Strike(int32_t monster_id, int32_t damage) {
  const auto beast = std::ranges::find(_beasts, monster_id, &Beast::id);
  if (!IsAlive(monster_id)) return;
  // Negative damage counts as 0, and the loss stops at the life left: 50 against 30 takes 30. Act
  // relies on this, since it takes exactly 0 for dead.
  beast->hp -= std::clamp(damage, 0, beast->hp);
  if (beast->hp > 0) return;
  beast->rests = kSecondsToReturn;
  PlayerEvent::IntValues dead;
  dead.add_values(beast->id);
  _tell(PacketEventEnum::MonsterDead, dead);
}

void Herd::Tick(float seconds) {
  for (Beast& beast : _beasts)
    if ((beast.rests -= seconds) <= 0) Act(beast);
}

void Herd::Act(Beast& beast) {
  beast.rests = _random.Range(2.f, 4.f);
  if (beast.hp == 0) {
    beast.hp = kBeastHp;
    PlayerEvent::Monster back;
    Describe(beast, back);
    return _tell(PacketEventEnum::MonsterRegen, back);
  }
  // The map is ordered by id, so of several heroes within reach the one with the lowest id is
  // struck.
  for (const auto& [hero, x] : _heroes)
    if (std::abs(x - beast.x) <= kReach) return Attack(beast, hero);
  // At most one unit a step: from 2 towards -1.5 it gets to 1. Start and goal both lie in the
  // pasture, so the result does too.
  beast.x = std::clamp(SomePlace(), beast.x - 1, beast.x + 1);
  PlayerEvent::MonsterMove move;
  move.set_id(beast.id);
  move.set_x(beast.x);
  _tell(PacketEventEnum::MonsterMove, move);
}

// What the blow does, the hero's own game works out.
void Herd::Attack(const Beast& beast, int32_t hero) {
  const int32_t skill_id = Table_Character_Monster::GetItem(beast.key)->_aSkill[0];
  PlayerEvent::MonsterSkill skill;
  skill.set_id(beast.id);
  skill.set_target(hero);
  skill.set_skill_id(skill_id);
  _tell(PacketEventEnum::MonsterSkill, skill);
  PlayerEvent::HitInfos hits;
  PlayerEvent::HitInfo& hit = *hits.add_hits();
  hit.set_caster_id(beast.id);
  hit.set_target_id(hero);
  hit.set_skill_id(skill_id);
  _tell(PacketEventEnum::MonsterAttack, hits);
}

}  // namespace server
