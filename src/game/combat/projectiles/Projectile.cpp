/*
 * Flies one projectile from launch to removal. Init sets its place, resource and boxes, registers
 * it with the HitManager and starts CoUpdate, which moves it frame by frame until it has used up
 * its range, meets a wall or obstacle, or runs out of time. A flight that Step ends has its hit
 * withdrawn first, then its particle shrinks, and Vanish removes the entity or just its resource,
 * depending on _isByPlayer.
 */
#include "game/combat/projectiles/Projectile.h"

#include "app/assets/ResourceManager.h"
#include "engine/graphics/ParticleSystem.h"
#include "engine/skeleton/SkeletonRenderer.h"
#include "game/buffs/CharacterBuffs.h"
#include "game/buffs/legends/LegendBuffs.h"
#include "game/combat/Effects.h"
#include "game/combat/hits/HitManager.h"
#include "game/combat/projectiles/ProjectileManager.h"
#include "game/combat/skills/SkillInfo.h"
#include "game/map/MapRoom.h"
#include "game/party/Together.h"

using engine::NextFrame;
using engine::Task;
using engine::Vec3;

namespace {

constexpr float kLongestStep = 0.1f;  // units in one frame, however long that is
constexpr float kLongestFlight = 10;  // seconds
constexpr float kShrinkSeconds = 0.2f;

bool RunsAlongFloor(const Projectile::ActiveRow& skill) { return skill._base_id == 1071 || skill._base_id == 11071; }

}  // namespace

// ---- Launch ----

void Projectile::Init(Character& caster, const ActiveRow& activeInfo, const ProjectileRow& hitInfo,
                      bool isAttackShovelObstacle) {
  ProjectileManager* manager = ProjectileManager::Instance();
  const Vec3 start = caster.object().Position() + caster.GetBonePos(ECharBoneType::Shot);
  Init(manager ? std::to_string(manager->pNewProjectileID()) : "", caster, activeInfo, hitInfo, caster.pRoomID(), start,
       caster.GetDirection() > 0 ? 1 : -1, true, isAttackShovelObstacle);
}

// The direction is reduced to 1 or -1, and 0 counts as left. The team is copied, so the obstacle
// test doesn't need the caster, but both rows are kept as pointers and must outlive the flight.
// CoUpdate starts last because it relies on the position, range and resource set here.
void Projectile::Init(std::string uid, Character& caster, const ActiveRow& activeInfo, const ProjectileRow& hitInfo,
                      int32_t room_id, Vec3 pos, int32_t direction, bool isByPlayer, bool isAttackShovelObstacle) {
  _uid = std::move(uid);
  _caster = &caster;
  _casterTeam = caster.pTeam();
  _activeInfo = &activeInfo;
  _hitProjectileInfo = &hitInfo;
  _isByPlayer = isByPlayer;
  _direction = direction > 0 ? 1 : -1;
  _range = hitInfo._range;
  if (const auto* legend = caster.pBuffs().GetBuff<Buff_Legend_ProjectileSkillRange>())
    _range *= 1 + legend->_rangeRate;

  SetMapRoom(room_id);
  SetPos(pos.xy());
  _gbjResource = ResourceManager::Instance().SpawnNow(hitInfo._projectile_res, &object());
  RefreshBoxes(1, 1);
  if (_gbjResource) PrepareResource();
  if (HitManager* hits = HitManager::Instance())
    hits->AddhitProjectile(caster, activeInfo, *this, isAttackShovelObstacle);
  StartRoutine(CoUpdate());
}

void Projectile::PrepareResource() {
  const auto side = static_cast<float>(_direction);
  if (auto* animator = _gbjResource->GetComponentInChildren<engine::SkeletonRenderer>()) {
    animator->skeleton().scale.x = side;
  } else {
    _gbjResource->SetLocalScale({side, 1, 1});
    for (const auto& part : _gbjResource->Children())
      if (part->LocalAngles().x != 0) part->SetLocalScale({-1, 1, 1});
  }
  SortAsEffect(*_gbjResource);
  _particle = _gbjResource->GetComponentInChildren<engine::ParticleSystem>();
  if (!_particle) return;
  _particle->Rewind();
  _particleScale = _particle->object().LocalScale();
}

// ---- Flight ----

Task<> Projectile::CoUpdate() {
  const engine::Ref<MapRoom> room = FindRoom();
  if (RunsAlongFloor(*_activeInfo)) SetPos(GetPosV2().x, room ? room->GetPos_Bottom() : 0);
  const Box body = pBox_Body();
  if (_particle) _particle->Play();
  _targetX = GetPosV2().x + _range * static_cast<float>(_direction);
  co_await NextFrame();

  float life = kLongestFlight;
  for (bool flies = true; flies;) {
    life -= engine().clock.frame_time;
    // When time runs out, this client's own projectile goes at once, without shrinking. Another's
    // loses its resource but flies on until Step ends it.
    if (life < 0 && _isByPlayer) co_return WithdrawHit(), Vanish();
    if (life < 0) DespawnResource();
    if (engine().clock.time_scale != 0) flies = Step(room.get(), body);
    co_await NextFrame();
  }
  WithdrawHit();
  if (_particle) co_await CoShrink();
  Vanish();
}

float Projectile::Advance() const {
  // At speed 12, a frame of 0.02 seconds would cover 0.24, and the cap makes it 0.1. A long frame
  // thus slows the flight instead of making it leap.
  return std::min(_hitProjectileInfo->_speed * engine().clock.frame_time, kLongestStep);
}

bool Projectile::Step(const MapRoom* room, const Box& body) {
  const float advance = Advance(), side = static_cast<float>(_direction);
  StretchAttackBox(advance);
  const engine::Vec2 place = GetPosV2();
  const float x = place.x + advance * side;
  // Multiplying by the side lets one test serve both directions: flying left to 2.0, an x of 1.9
  // gives 0.1, so the range is spent and the place is set to exactly 2.0. Default skills pass
  // through obstacles.
  const bool is_spent = (x - _targetX) * side > 0;
  const bool ends = is_spent || TestCollisionMap(x, _direction, room, body) ||
                    (!SkillInfo::IsDefaultSkill(_activeInfo->_key) && TestCollisionObstacle(room));
  SetPos(is_spent ? _targetX : x, place.y);
  return !ends;
}

// The rear edge follows at no more than one unit a second, so that the box covers most of the way flown.
void Projectile::StretchAttackBox(float advance) {
  const float creep = std::min(_hitProjectileInfo->_speed, 1.0f) * engine().clock.frame_time;
  // Reads the stored box, which isn't mirrored, so min_x is the rear in both directions; this
  // class's own GetBox would mirror it when flying left. At speed 6 and 0.01 seconds the advance
  // is 0.06 and the creep 0.01, so the box grows by 0.05.
  Box box = Entity::GetBox("Att");
  box.min_x -= advance - creep;
  SetBox("Att", box);
}

bool Projectile::TestCollisionObstacle(const MapRoom* room) const {
  return room && room->IsCollisionObstacle(EEntityType::Projectile, _casterTeam, GetPosV2().x, pBox_Body());
}

bool Projectile::TestCollisionMap(float x, int32_t direction, const MapRoom* room, const Box& body) {
  if (!room) return false;
  return direction > 0 ? room->pRight() < x + body.max_x : room->pLeft() > x + body.min_x;
}

// ---- End ----

void Projectile::WithdrawHit() {
  if (HitManager* hits = HitManager::Instance()) hits->RemoveHitProjectile(*this);
}

Task<> Projectile::CoShrink() {
  for (float passed = 0; passed < kShrinkSeconds && _particle; passed += engine().clock.frame_time) {
    // InBack dips below zero at first, so the particle swells slightly before it shrinks.
    _particle->object().SetLocalScale(_particleScale * (1 - EaseAt(engine::Ease::InBack, passed / kShrinkSeconds)));
    SetPos(GetPosV2() + engine::Vec2{Advance() * static_cast<float>(_direction), 0});
    co_await NextFrame();
  }
}

// Another client's stays, unseen, until that client ends it.
void Projectile::Vanish() { _isByPlayer ? Despawn() : DespawnResource(); }

void Projectile::Despawn() {
  if (!_isSpawned) return;
  StopRoutines();
  DespawnResource();
  // Has to come before _caster is cleared. A monster's projectile is reported by the client that
  // decides, any other by the client that launched it.
  if (_caster && (_caster->IsMonster() ? Together::DecidesHere() : _isByPlayer))
    Together::Tell(&RoomSender::Add_RP_ProjectileDestroy, _uid);
  _caster = nullptr;
  Entity::Despawn();
}

void Projectile::DespawnResource() {
  // Undoes the shrinking before the object goes back to the ResourceManager, and has to precede
  // the clearing of _particle.
  if (_particle) _particle->object().SetLocalScale(_particleScale);
  _particle = nullptr;
  ResourceManager::Instance().DespawnGbj(std::exchange(_gbjResource, nullptr).get());
}

// ---- Place ----

void Projectile::SetMapRoom(int32_t roomID) {
  Entity::SetMapRoom(roomID);
  SetZOrder(0);
}

Box Projectile::GetBox(BoxName key) const {
  const Box box = Entity::GetBox(key);
  return _direction < 0 ? box.Mirrored() : box;
}
