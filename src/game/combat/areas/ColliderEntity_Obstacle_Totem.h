#pragma once
#include "game/combat/areas/ColliderEntity_Obstacle.h"
#include "game/combat/skills/SkillInfo.h"

class Monster;

// A boss's totem. It stops nobody, and shoots a skill of its caster at the nearest enemy in sight while that lives.
class ColliderEntity_Obstacle_Totem final : public ColliderEntity_Obstacle_Damage {
 public:
  void Init(int32_t obstacleUniqueKey, Monster& caster, int32_t ownerTeam, int32_t roomID, engine::Vec3 pos, int32_t hp,
            int32_t skillKey, float skillRange, float coolTime_First, float coolTime);
  using ColliderEntity_Obstacle_Damage::Init;
  // Destroys it in silence.
  void Kill();

  bool CanPass(EEntityType /*entityType*/, int32_t /*team*/) const override { return true; }
  using ColliderEntity_Obstacle::CanPass;
  // Finds the player, a party member or a decoy; none if it sees none of them.
  Entity* FindNearestEnemy_InSight() const;
  // Tells whether it sees the entity, and gives the gap to it.
  bool CanAggro(Entity& entity, const MapRoom& room, float& gap) const;

 private:
  engine::Task<> CoUpdate(engine::Spawned<Character> caster, SkillInfo skillInfo, float coolTime_First, float coolTime);
  void Fire(Character& caster, const SkillInfo::ActiveRow& skill, const Entity& target);

  float _range = 0;  // of its sight
};
