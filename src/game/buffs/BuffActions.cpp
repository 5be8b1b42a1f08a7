/*
 * Answers questions that several kinds of buffs share from the present state of fighters, rooms
 * and the lantern, and keeps nothing between calls.
 */
#include "game/buffs/BuffActions.h"

#include "app/scenes/Scenes.h"
#include "game/map/MapRoom.h"
#include "game/monsters/Monster.h"

namespace BuffActions {

bool IsLocalHero(const Character& fighter) { return fighter.pEntityType() == EEntityType::Player; }

std::optional<int32_t> CountMonstersNear(const Character& fighter, float range) {
  const MapRoom* room = fighter.FindRoom();
  // No room is told apart from a room with 0 monsters nearby, so callers have to handle both.
  if (!room) return std::nullopt;
  const float x = fighter.GetPosV2().x;
  return static_cast<int32_t>(std::ranges::count_if(room->pMonsters(), [&](const Monster* monster) {
    // Only the horizontal distance counts, and the limit itself is out: with a range of 5, a
    // monster 5 away is left out.
    return std::abs(monster->GetPosV2().x - x) < range && !monster->IsDied_EnterPortal();
  }));
}

Lantern::EDarknessLevel DarknessLevel() {
  const Lantern* lantern = Lantern::Instance();
  return lantern ? lantern->pDarknessLevel() : Lantern::EDarknessLevel::None;
}

float DirectionAway(const Character& source, const Character& target) {
  // At the same x the target goes to the right, so the result is never 0.
  return target.GetPosV2().x < source.GetPosV2().x ? -1 : 1;
}

int32_t RollAttack(const CharacterStatus& status) {
  return engine::Engine::Current().random.RangeInclusive(status.pAttMin_Calculated(), status.pAttMax_Calculated());
}

ECharacTextType DamageText(const Character& target) {
  return target.IsMonster() ? ECharacTextType::MonsterDamage : ECharacTextType::PlayerDamage;
}

}  // namespace BuffActions
