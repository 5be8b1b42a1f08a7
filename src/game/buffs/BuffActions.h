#pragma once
#include "core/Messages.h"
#include "game/combat/Character.h"
#include "game/combat/HeroStatus.h"
#include "game/map/Lantern.h"
#include "records/Player.h"

// What buffs of several families ask. What they do to a fighter stands in `game/party/Together.h`.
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

// The kind of number that damage to this fighter is shown as.
ECharacTextType DamageText(const Character& target);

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
