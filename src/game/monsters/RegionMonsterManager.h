#pragma once
#include "game/combat/EntityManager.h"

class NetMonster;
namespace PlayerEvent {
class HitInfo;
class HitInfos;
class HitResult;
class Monster;
class MonsterMove;
class MonsterSkill;
}  // namespace PlayerEvent

// The monsters of the village and the open fields. They belong to the realtime server, which tells where they walk, whom
// they strike and when they die; this only plays what it is told. Messages about unknown monsters are ignored.
class RegionMonsterManager final : public EntityManager<RegionMonsterManager> {
 public:
  // By the server's id; none if there is none.
  NetMonster* GetMonster(int32_t id) const;

  // Takes the place of one that has the same id.
  void Spawn(const PlayerEvent::Monster& monster);
  void Move(const PlayerEvent::MonsterMove& move);
  void Skill(const PlayerEvent::MonsterSkill& skill);
  // Lets the blows fall that are meant for the hero; what they do is worked out here.
  void AttackToPlayer(const PlayerEvent::HitInfos& hits);
  // Shows what a blow has done to another player.
  void AttackToNetPlayer(const PlayerEvent::HitResult& result);
  // Another player's blow at a monster shows nothing: its bar follows the hero's own blows alone.
  void Damaged(const PlayerEvent::HitResult&) {}
  void Killed(int32_t id);
  void Clear();

  void Tick();
  void Tick_Slow();
  void Tick_VerySlow();

  void Despawn(Entity* entity) override;
  void OnCreated() override;

 private:
  std::map<int32_t, engine::Ref<NetMonster>> _monsters;
};
