/*
 * Runs a stationary shooter on behalf of a monster. Init starts CoUpdate, which looks for the
 * nearest enemy, fires at it and rests for the cool-down, for as long as the caster lives. The
 * search goes through CanAggro, which checks room, range and the obstacles in between. The client
 * that decides for the party is the one that fires; the others run the same loop without shooting.
 */
#include "game/combat/areas/ColliderEntity_Obstacle_Totem.h"

#include "data/lookups/Rows.h"
#include "game/buffs/CharacterBuffs.h"
#include "game/combat/projectiles/ProjectileManager.h"
#include "game/hero/Player.h"
#include "game/map/MapRoom.h"
#include "game/monsters/Monster.h"
#include "game/party/Together.h"

// A totem looks as a monster of no team would: past whatever such a one could pass or break.
static bool HidesFromTotems(const ColliderEntity_Obstacle& obstacle) {
  // An obstacle blocks the view only if both tests fail; being passable or breakable is each
  // enough to see through it.
  return !obstacle.CanPass(EEntityType::Monster, 0) && !obstacle.CanDestroy(EEntityType::Monster, 0);
}

void ColliderEntity_Obstacle_Totem::Init(int32_t obstacleUniqueKey, Monster& caster, int32_t ownerTeam, int32_t roomID,
                                         engine::Vec3 pos, int32_t hp, int32_t skillKey, float skillRange,
                                         float coolTime_First, float coolTime) {
  _range = skillRange;
  const float direction = engine().random.Range(0, 2) == 0 ? 1 : -1;
  Init(obstacleUniqueKey, roomID, pos, kForever, hp, direction, prefab::EffectBuff_Totem,
       prefab::EffectBuff_Totem_Destroy, sound::Buff_Totem_Damage, sound::Buff_Totem_Destroy);
  SetUndestroyableTeams({ownerTeam});
  StartRoutine(CoUpdate(&caster, SkillInfo(skillKey), coolTime_First, coolTime));
}

void ColliderEntity_Obstacle_Totem::Kill() {
  // The sound is muted before the despawn that would play it. The next Init passes it in again.
  _sfxDestroy = sound::None;
  Despawn();
}

// ---- Shooting ----

engine::Task<> ColliderEntity_Obstacle_Totem::CoUpdate(engine::Spawned<Character> caster, SkillInfo skillInfo,
                                                       float coolTime_First, float coolTime) {
  constexpr float kRestWhenOutOfRange = 0.3f;  // of the cool-down
  // A skill that does not hit by projectile ends the routine here, and the totem then stands
  // without ever shooting.
  if (!skillInfo._activeInfo || skillInfo._activeInfo->_hit_type != EHitType::Projectile) co_return;
  co_await engine::Seconds(coolTime_First);
  while (caster && !caster->IsDied_EnterPortal() && ProjectileManager::Instance()) {
    const Entity* target = FindNearestEnemy_InSight();
    // With nobody in sight it looks again in the next frame instead of resting, so a newcomer is
    // met without a wait.
    if (!target) {
      co_await engine::NextFrame();
      continue;
    }
    float rest = coolTime;
    if (Together::DecidesHere()) {
      // Sight and skill have separate ranges. A target that is seen but too far off along x costs
      // a shorter rest and no shot: a cool-down of 2 seconds becomes 0.6.
      if (std::abs(target->GetPosV2().x - GetPosV2().x) > skillInfo._activeInfo->_range)
        rest *= kRestWhenOutOfRange;
      else
        Fire(*caster, *skillInfo._activeInfo, *target);
    }
    co_await engine::Seconds(rest);
  }
}

void ColliderEntity_Obstacle_Totem::Fire(Character& caster, const SkillInfo::ActiveRow& skill, const Entity& target) {
  const auto* shot = RowOf<Table_Skill_HitProjectile>(skill._hit_id);
  if (!shot) return;
  ProjectileManager& projectiles = *ProjectileManager::Instance();
  const std::string uid = std::to_string(projectiles.pNewProjectileID());
  const engine::Vec3 start = object().Position() + engine::Vec3{0, 0.2f, 0};
  const int32_t direction = start.x < target.GetPosV2().x ? 1 : -1;
  // Once the room has been told, nothing is spawned here directly. The direct spawn is for play
  // where the message is not sent.
  if (!Together::Tell(&RoomSender::Add_RP_Projectile, EEntityType::Monster, caster.pClientID(), _roomID, uid,
                      skill._key, direction, start.x, start.y, false))
    projectiles.Spawn(uid, caster, skill, *shot, _roomID, start, direction, true, false);
}

// ---- Looking ----

Entity* ColliderEntity_Obstacle_Totem::FindNearestEnemy_InSight() const {
  if (!_room) return nullptr;
  Entity* nearest = nullptr;
  float smallest_gap = 0;
  const auto consider = [&](Entity& entity) {
    float gap = 0;
    // An equal gap does not replace the earlier find, so on a tie the local player goes before
    // party members, and they before decoys.
    if (!CanAggro(entity, *_room, gap) || (nearest && gap >= smallest_gap)) return;
    nearest = &entity;
    smallest_gap = gap;
  };
  const auto consider_if_visible = [&](Hero* hero) {
    if (hero && !hero->pBuffs().HasBuff(EBufType::Bf_Disappear)) consider(*hero);
  };
  consider_if_visible(Player::Instance());
  for (Hero* member : _room->pNetPlayers()) consider_if_visible(member);
  for (ColliderEntity_Obstacle* obstacle : _room->pObstacles())
    if (auto* decoy = dynamic_cast<ColliderEntity_Obstacle_Damage*>(obstacle); decoy && decoy->pIsAggro())
      consider(*decoy);
  return nearest;
}

bool ColliderEntity_Obstacle_Totem::CanAggro(Entity& entity, const MapRoom& room, float& gap) const {
  // The gap is 0 for the dead. For the others it is filled in even when the answer is no, so it
  // counts only together with true.
  gap = 0;
  if (const Character* character = entity.AsCharacter(); character && character->IsDied_EnterPortal()) return false;
  gap = Gap(&entity);
  if (entity.pRoomID() != _roomID || gap > _range) return false;
  const float left = std::min(GetPosV2().x, entity.GetPosV2().x), right = std::max(GetPosV2().x, entity.GetPosV2().x);
  // Only x matters, and both ends are left out. Between a totem at 1 and a target at 5, an
  // obstacle at 3 hides the target, but one at exactly 5, such as a decoy that is itself the
  // target, does not.
  return std::ranges::none_of(room.pObstacles(), [&](const ColliderEntity_Obstacle* obstacle) {
    const float x = obstacle->GetPosV2().x;
    return left < x && x < right && HidesFromTotems(*obstacle);
  });
}
