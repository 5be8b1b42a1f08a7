// The pass over all records. How they come about stands in HitManager_Records.cpp, what a strike does in Strike.cpp.
#include "game/combat/hits/HitManager.h"

#include "game/buffs/CharacterBuffs.h"
#include "game/combat/CollisionManager.h"
#include "game/combat/areas/ColliderEntity_Obstacle_Shovel.h"
#include "game/combat/hits/Strike.h"
#include "game/combat/projectiles/Projectile.h"
#include "game/items/inventory/Inventory.h"
#include "game/map/Lantern.h"
#include "game/map/MapRoom.h"
#include "game/party/Together.h"

REGISTER_COMPONENT(HitManager);

namespace {

// Where those of a room stand who can be struck. Nobody moves between two strikes of a pass, so hundreds of shots that
// miss share one look at the boxes.
class Targets {
 public:
  void Forget() { _room = nullptr; }

  // In the room's order; good until the next call.
  std::span<Entity* const> Touching(const MapRoom& room, const Box& box) {
    // The exchange notes the new room and compares the old one at once, so the boxes are read
    // again only after Forget or a change of room.
    if (std::exchange(_room, &room) != &room) {
      _all.clear();
      for (Entity* entity : room.pAttackableEntities())
        _all.emplace_back(entity->AsCharacter() ? entity->pBoxWorld_Def() : entity->pBoxWorld_Body(), entity);
    }
    _touching.clear();
    for (const auto& [target, entity] : _all)
      if (box.Overlaps(target)) _touching.push_back(entity);
    return _touching;
  }

 private:
  const MapRoom* _room = nullptr;
  std::vector<std::pair<Box, Entity*>> _all;
  std::vector<Entity*> _touching;
};

// Notes that a record has met the entity; false if it had before.
bool MeetsFirstTime(std::vector<engine::Spawned<Entity>>& met, Entity& entity) {
  // Called before the strike, so a target that was missed is not tried again by the same record.
  if (std::find(met.begin(), met.end(), &entity) != met.end()) return false;
  met.push_back(&entity);
  return true;
}

ColliderEntity_Obstacle_Shovel* FindHeap(const MapRoom& room, int32_t team, const Box& box) {
  for (auto obstacle = room.pObstacles().rbegin(); obstacle != room.pObstacles().rend(); ++obstacle) {
    if (!(*obstacle)->CanDestroy(EEntityType::Player, team) || !box.Overlaps((*obstacle)->pBoxWorld_Body())) continue;
    if (auto* heap = dynamic_cast<ColliderEntity_Obstacle_Shovel*>(*obstacle)) return heap;
  }
  return nullptr;
}

// A shovel does it at once, and breaks. Without one it takes longer, and the lantern burns on meanwhile.
void Dig(ColliderEntity_Obstacle_Shovel& heap, const Character& digger) {
  constexpr int32_t kShovel = 1308;
  constexpr float kOilOfOneStroke = 10;
  Inventory& inventory = Inventory::Instance();
  if (inventory.GetItemCountInInventory(kShovel) > 0) {
    inventory.RequestPacket_UseItem(kShovel, 1);
    heap.UseShovel();
    Together::Tell(&RoomSender::Add_RP_UseItem, kShovel);
    return;
  }
  if (Lantern* lantern = Lantern::Instance()) lantern->SubOil(kOilOfOneStroke, true);
  if (digger.pBuffs().HasBuff(EBufType::Ps_Shoveling))
    heap.UseShovelSkill();
  else
    heap.Damage(1, 1.0f);
}

}  // namespace

// ---- The pass ----

void HitManager::LateTick() {
  _isLateTick = true;
  engine().Get<Targets>().Forget();
  if (engine().clock.time_scale == 0) return;
  // Counts down by index because a strike may register records meanwhile: they are appended behind
  // the starting point and wait for the next pass. Growth of the vector leaves info valid, as it
  // refers to the record and not to its place.
  for (size_t i = _hitInfos.size(); i-- > 0;) {
    HitInfo& info = *_hitInfos[i];
    // A record may have been ended by an earlier strike of this pass, or at its registration, and
    // is skipped until it is dropped.
    if (!info._isOver && Step(info)) info._isOver = true;
  }
  _isLateTick = false;
  DropEndedRecords();
}

bool HitManager::Step(HitInfo& info) {
  // The caster may have despawned since the registration, and then nobody is left to strike for
  // the record.
  Character* caster = info._caster.get();
  if (!caster) return true;
  switch (info._hitType) {
    case EHitType::Range: return StepRange(static_cast<HitRangeInfo&>(info), *caster);
    case EHitType::Body: return StepBody(static_cast<HitBodyInfo&>(info), *caster);
    case EHitType::Projectile: return StepProjectile(static_cast<HitProjectileInfo&>(info), *caster);
    default: Hit(info, static_cast<HitTargetInfo&>(info)._target.get()); return true;
  }
}

void HitManager::FindCandidates(const HitInfo& info, const Character& caster, const Box& box) {
  _candidates.clear();
  if (!info._room) return;
  CollisionManager::CollisionMulti(box, caster.pEntityType(), caster.pTeam(),
                                   engine().Get<Targets>().Touching(*info._room, box), {caster.pTeam()}, _candidates);
}

bool HitManager::StepRange(HitRangeInfo& info, Character& caster) {
  if (caster.IsDied_EnterPortal()) return true;
  // One countdown runs at a time, the start delay first and then the gap. With a delay of 0.1 and
  // frames of 0.04, three passes only count, down to -0.02, and the fourth strikes.
  float& wait = info._leftStartDelay > 0 ? info._leftStartDelay : info._leftTime;
  if (wait > 0) {
    wait -= engine().clock.frame_time;
    return false;
  }
  const RangeRow& row = *info._hitRangeInfo;
  FindCandidates(info, caster, info._attBox);
  for (Entity* candidate : _candidates) {
    Hit(info, candidate);
    if (!row._multi_target) break;
  }
  if (info._isAttackShovelObstacle) HitObstacle_Shovel(info._room.get(), caster, info._attBox, false);
  // The gap starts anew after each strike, landed or not. A row with a hit count of 3 ends the
  // record on the third.
  info._leftTime = row._delay_hit_gap;
  return ++info._curHit >= row._hit_cnt;
}

bool HitManager::StepBody(HitBodyInfo& info, Character& caster) {
  // Here this only pauses the record, unlike a range record, which ends.
  if (caster.IsDied_EnterPortal()) return false;
  FindCandidates(info, caster, caster.GetBoxWorld(info._hitColliderName));
  for (Entity* candidate : _candidates)
    if (MeetsFirstTime(info._collidedEntities, *candidate)) Hit(info, candidate);
  return false;
}

bool HitManager::StepProjectile(HitProjectileInfo& info, Character& caster) {
  Projectile* projectile = info._owner.get();
  if (!projectile) return true;
  const Box box = projectile->pBoxWorld_Att();
  FindCandidates(info, caster, box);
  // A heap counts only while nothing else is touched and nothing has been met before. It stops the
  // projectile in either case; the last argument decides whether it is also dug.
  const bool stops = _candidates.empty()
                         ? info._collidedEntities.empty() &&
                               HitObstacle_Shovel(info._room.get(), caster, box, !info._isAttackShovelObstacle)
                         : StrikeWithProjectile(info, caster, *projectile);
  // A strike may already have ended the projectile's spawn; Despawn is not called again then.
  if (stops && info._owner) projectile->Despawn();
  return stops;
}

// Strikes the candidates in the order in which the projectile comes to them; true when one of them stops it.
bool HitManager::StrikeWithProjectile(HitProjectileInfo& info, Character& caster, Projectile& projectile) {
  const Projectile::ProjectileRow& row = *projectile.pHitProjectileInfo();
  const auto side = static_cast<float>(projectile.pDirection());
  // Multiplying by the side turns the order round for a flight the other way: at x 2 and 5 with
  // side -1 the keys are -2 and -5, so 5 comes first.
  std::ranges::sort(_candidates, {}, [side](const Entity* entity) { return entity->GetPosV2().x * side; });
  if (row._explosion) {
    // The first one touched only sets off the explosion; it is struck if it is found in the
    // explosion's box.
    Explode(info, caster, projectile, *_candidates.front());
    return true;
  }
  for (Entity* candidate : _candidates) {
    if (!MeetsFirstTime(info._collidedEntities, *candidate)) continue;
    if (Hit(info, candidate) && !row._through && !info._forceThrough) return true;
    // Hit returns false for an obstacle even if it did damage, so whether the flight ends is asked
    // of the obstacle itself.
    const auto* obstacle = dynamic_cast<ColliderEntity_Obstacle_Damage*>(candidate);
    if (obstacle && !obstacle->CanPass(EEntityType::Projectile, caster.pTeam())) return true;
  }
  return false;
}

void HitManager::Explode(HitProjectileInfo& info, Character& caster, Projectile& projectile, Entity& first) {
  // Centred on the character before the box is read, so the explosion does not depend on how far
  // the projectile got into it. The height is kept.
  if (const Character* character = first.AsCharacter())
    projectile.SetPos(character->GetBoneWorldPos(ECharBoneType::Body_Center).x, projectile.GetPosV2().y);
  FindCandidates(info, caster, projectile.pBoxWorld_Explosion());
  for (Entity* candidate : _candidates) Hit(info, candidate);
}

// ---- Strikes ----

bool HitManager::Hit(HitInfo& info, Entity* entity) {
  if (!entity) return false;
  // A strike may move or remove entities, so the next search reads the boxes anew. Candidates
  // already found are still tried.
  engine().Get<Targets>().Forget();
  if (Character* character = entity->AsCharacter()) return Hit_Character(info, *character);
  if (auto* obstacle = dynamic_cast<ColliderEntity_Obstacle_Damage*>(entity)) Hit_Obstacle(info, *obstacle);
  return false;
}

bool HitManager::Hit_Character(HitInfo& info, Character& target) {
  Character* caster = info._caster.get();
  return caster && Strike(info, *caster, target).Resolve();
}

bool HitManager::Hit_Obstacle(const HitInfo& info, ColliderEntity_Obstacle_Damage& obstacle) {
  // Heaps are left to HitObstacle_Shovel; ordinary damage does not reach them here.
  if (!obstacle.pIsSpawned() || dynamic_cast<ColliderEntity_Obstacle_Shovel*>(&obstacle)) return false;
  // Obstacles take the rolled damage rounded down, 12.9 as 12, with no critical factor.
  return obstacle.Damage(FloorToInt(info._damage), info._tot_accuracy);
}

bool HitManager::HitObstacle_Shovel(MapRoom* room, Character& caster, const Box& attBox, bool isOnlyCheckHit) {
  ColliderEntity_Obstacle_Shovel* heap = room ? FindHeap(*room, caster.pTeam(), attBox) : nullptr;
  if (heap && !isOnlyCheckHit) Dig(*heap, caster);
  return heap != nullptr;
}
