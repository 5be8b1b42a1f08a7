/*
 * Holds two poison areas that hurt on a one-second beat. The first stays in place, keeps an entry
 * with its own timer for each enemy inside, and deals damage directly. The second moves from one
 * wall towards the other and has a single timer for everyone, on which it gives a poison buff to
 * the players it touches. Both do their work in a CoUpdate that Init starts and that ends in
 * Despawn.
 */
#include "game/combat/areas/ColliderEntity_PoisonCloud.h"

#include "engine/core/Engine.h"
#include "engine/graphics/ParticleSystem.h"
#include "game/buffs/BuffActions.h"
#include "game/buffs/CharacterBuffs.h"
#include "game/combat/Character.h"
#include "game/combat/CollisionManager.h"
#include "game/map/MapRoom.h"

// ---- A hero's ----

void ColliderEntity_PoisonCloud::Init(const Character& caster, int32_t roomID, engine::Vec3 pos, float lifeTime,
                                      int32_t dmgPerSecond_Min, int32_t dmgPerSecond_Max, prefab effectKey) {
  _casterTeam = caster.pTeam();
  _dmgPerSecond_Min = dmgPerSecond_Min;
  _dmgPerSecond_Max = dmgPerSecond_Max;
  // The order matters: FitIntoRoom needs the room from JoinRoom, the final position, and the
  // particles that come with the resource.
  JoinRoom(roomID);
  object().SetPosition(pos);
  LoadResource(effectKey);
  FitIntoRoom();
  StartRoutine(CoUpdate(lifeTime, caster.pEntityType() == EEntityType::Player));
}

// What would boil behind a wall is cut off; its box keeps its size.
void ColliderEntity_PoisonCloud::FitIntoRoom() {
  constexpr float kMargin = 0.1f;
  const engine::SceneObject* part = object().FindDeep("LavaBoiling");
  auto* boiling = part ? part->GetComponent<engine::ParticleSystem>() : nullptr;
  if (!boiling || !_room) return;
  const Box body = pBoxWorld_Body();
  float width = body.Width();
  // The part behind the wall is taken off the width, and the cloud is centred on the rest. With
  // the wall at 0 and a body from -1 to 3, the width drops from 4 to 3, the centre moves to 1.5
  // and the particles fill 2.9.
  if (body.min_x < _room->pLeft()) {
    width -= _room->pLeft() - body.min_x;
    SetPos(_room->pLeft() + width * 0.5f, GetPosV2().y);
  } else if (body.max_x > _room->pRight()) {
    width -= body.max_x - _room->pRight();
    SetPos(_room->pRight() - width * 0.5f, GetPosV2().y);
  }
  boiling->area.x = width - kMargin;
}

engine::Task<> ColliderEntity_PoisonCloud::CoUpdate(float lifeTime, bool poisons) {
  constexpr float kSecondsToClear = 3;
  // Taken once, after the cloud has been fitted, because it does not move any more.
  const Box box = pBoxWorld_Body();
  // The harm stops when less than one second is left: a lifetime of 5 poisons for about 4 seconds.
  // The particles then get time to clear before the despawn.
  for (float left = lifeTime; left >= 1; left -= engine().clock.frame_time) {
    if (poisons) PoisonThoseInside(box, left);
    co_await engine::NextFrame();
  }
  StopParticles();
  co_await engine::Seconds(kSecondsToClear);
  Despawn();
}

void ColliderEntity_PoisonCloud::PoisonThoseInside(const Box& box, float remainTime) {
  if (!_room) return;
  const std::vector<Character*> inside = CollisionManager::CollisionMulti(box, _room->pCharacters(), {_casterTeam});
  // Whoever has left, or no longer exists, loses the entry. Coming back makes a new one, with a
  // full second until the first damage.
  std::erase_if(_poisonInfos,
                [&](const Poison& poison) { return std::ranges::count(inside, poison._target.get()) == 0; });
  // A newcomer can be hurt at most as many times as whole seconds remain, so 3 times with 3.7
  // seconds left.
  for (Character* target : inside)
    if (std::ranges::none_of(_poisonInfos, [target](const Poison& poison) { return poison._target == target; }))
      _poisonInfos.push_back({._target = target, ._remainDmgCount = FloorToInt(remainTime)});
  // By index: a death may end the stage, and this cloud with it.
  for (size_t i = 0; i < _poisonInfos.size(); ++i)
    _poisonInfos[i].Tick(engine().clock.frame_time, _dmgPerSecond_Min, _dmgPerSecond_Max);
}

void ColliderEntity_PoisonCloud::Poison::Tick(float seconds, int32_t damageMin, int32_t damageMax) {
  Character* target = _target.get();
  if (!target || target->IsDied_EnterPortal() || _remainDmgCount < 1) return;
  _remainTime -= seconds;
  if (_remainTime > 0) return;
  // Adding 1 instead of setting it keeps the overshoot: a timer at -0.02 goes on from 0.98, so the
  // beat does not drift with the frame rate.
  _remainTime += 1;
  --_remainDmgCount;
  const int32_t damage = target->engine().random.RangeInclusive(damageMin, damageMax);
  target->ShowText_Type1(BuffActions::DamageText(*target), std::to_string(damage));
  // This has to stay last. The death may despawn the cloud, which clears the list that holds this
  // very entry.
  target->Damage(damage);
}

void ColliderEntity_PoisonCloud::Despawn() {
  ColliderEntity::Despawn();
  // Emptying the list also ends a loop in PoisonThoseInside that is still running, as it checks
  // the size at each step.
  _poisonInfos.clear();
}

// ---- A boss's ----

namespace {
constexpr float kCloudOffWall = 0.5f;  // where it begins and ends
constexpr float kCloudSpeed = 0.25f;
}  // namespace

void ColliderEntity_PoisonCloud_2::Init(std::string uid, int32_t roomID, int32_t direction, float poisonPercent) {
  _uid = std::move(uid);
  // A direction of 0 also means left.
  _direction = direction < 1 ? -1 : 1;
  _poisonPercent = poisonPercent;
  _remainTimeDamage = 1;
  JoinRoom(roomID);
  if (!_room) return Despawn();
  // It starts at the wall that it moves away from.
  SetPos(_direction < 0 ? _room->pRight() - kCloudOffWall : _room->pLeft() + kCloudOffWall, _room->GetPos_Bottom());
  LoadResource(prefab::Effect_PoisonCloud_2);
  PlaySound(sound::PoisonCloud_2);
  StartRoutine(CoUpdate());
}

engine::Task<> ColliderEntity_PoisonCloud_2::CoUpdate() {
  while (_room) {
    const float seconds = engine().clock.frame_time;
    const float x = GetPosV2().x + seconds * kCloudSpeed * static_cast<float>(_direction);
    SetPos(x, GetPosV2().y);
    // It ends half a unit before the far wall. In a room 10 wide it travels 9 units, which takes
    // 36 seconds at this speed.
    if (_direction < 0 ? x - kCloudOffWall < _room->pLeft() : x + kCloudOffWall > _room->pRight()) break;
    _remainTimeDamage -= seconds;
    if (_remainTimeDamage < 0) {
      _remainTimeDamage += 1;
      DoDamage();
    }
    co_await engine::NextFrame();
  }
  Despawn();
}

void ColliderEntity_PoisonCloud_2::DoDamage() {
  constexpr float kSeconds = 5, kShareOfHp = 0.1f;
  for (const engine::Ref<Character>& player : PlayersTouching(pBoxWorld_Body()))
    if (player) Afflict(*player, EBufType::Poison, {_poisonPercent, kSeconds, kShareOfHp});
}
