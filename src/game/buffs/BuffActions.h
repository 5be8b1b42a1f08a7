#pragma once
#include "core/Messages.h"
#include "game/combat/Character.h"
#include "game/combat/HeroStatus.h"
#include "game/map/Lantern.h"
#include "records/Player.h"

// What buffs of several families ask and do. In net play, those that change a fighter tell the room instead, whose
// members then all apply the change.
namespace BuffActions {

inline constexpr float kHealTextSeconds = 3;

bool IsLocalHero(const Character& fighter);
// Counts the living monsters of its room that are less than `range` to its left or right; none without a room.
std::optional<int32_t> CountMonstersNear(const Character& fighter, float range);
// `None` where there is no lantern.
Lantern::EDarknessLevel DarknessLevel();
// Whether somebody else has hit this fighter.
inline bool IsHitOn(const ObserverSystem::Msg::OnDamaged& hit, const Character& fighter) {
  return hit._target == &fighter && hit._attacker && hit._attacker != &fighter;
}
// The way that pushes `target` away from `source`: -1 or 1.
float DirectionAway(const Character& source, const Character& target);
// `rate` of a whole number, rounded down.
inline int32_t PartOf(int32_t whole, float rate) { return FloorToInt(rate * static_cast<float>(whole)); }
// Draws a number between its lowest and its highest attack.
int32_t RollAttack(const CharacterStatus& status);

// ---- Hit points and mana ----

void GiveHp(Character& hero, int32_t amount);
void GiveMp(Character& hero, int32_t amount);
// The kind of number that damage to this fighter is shown as.
ECharacTextType DamageText(const Character& target);
// Damages a fighter without a hit: no dodge, no defence, and no message on the bus.
struct DamageNumber {
  ECharacTextType type;
  float seconds = Character::kTextSeconds;
  float direction = 0;
  bool shakesInRoom = false;
};
void DealDamage(Character& target, int32_t damage, const DamageNumber& number);
// Shows an effect once, at the middle of a fighter's body.
void ShowBurst(Character& target, prefab effect);

// ---- Primary stats ----

struct PrimaryStat {
  int32_t DBStat::*own;        // the points that the player has given it
  int32_t HeroStatus::*bonus;  // what buffs add
  // `rate` of the hero's own points, rounded down; 0 for who is no hero.
  float PartOfOwn(const HeroStatus* hero, float rate) const {
    return hero && hero->_dbStat ? static_cast<float>(PartOf(*hero->_dbStat.*own, rate)) : 0;
  }
};
inline constexpr PrimaryStat kStr{&DBStat::_str, &HeroStatus::_str_add}, kInt{&DBStat::_int, &HeroStatus::_int_add},
    kDex{&DBStat::_dex, &HeroStatus::_dex_add}, kCon{&DBStat::_con, &HeroStatus::_con_add},
    kWis{&DBStat::_wis, &HeroStatus::_wis_add}, kLuk{&DBStat::_luk, &HeroStatus::_luk_add};
inline constexpr std::array kAllPrimaryStats{kStr, kInt, kCon, kWis, kDex, kLuk};

}  // namespace BuffActions
