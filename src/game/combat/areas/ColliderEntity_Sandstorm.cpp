/*
 * Moves a storm about a room by turns of rest and drift, and wears down the local player who stays
 * in it. Init starts three routines: CoIdle, which alternates with CoMove, CoCollision for the
 * player, and CoCheckDespawn for the lifetime. Drift and end are chosen by the client that decides
 * for the party, and in a party they go out as messages. Despawn fades first, and _isFading then
 * holds off further moves and despawns.
 */
#include "game/combat/areas/ColliderEntity_Sandstorm.h"

#include "engine/audio/AudioSource.h"
#include "game/buffs/CharacterBuffs.h"
#include "game/hero/Player.h"
#include "game/map/MapRoom.h"
#include "game/party/Together.h"

namespace {

// Puts blindness or slowness on the player, certainly and without a word, for a little longer than one gust.
void SandInto(Character& player, EBufType type, float strength) {
  const BuffParameters parameters{2, 0.9f, strength, 0, 0, 1};
  player.pBuffs().Add("", type, parameters, &player);
  Together::TellBuff(player, "", type, parameters, player);
}

}  // namespace

// ---- Life ----

void ColliderEntity_Sandstorm::OnSpawn() {
  ColliderEntity::OnSpawn();
  // The flag is still set from the last fade if this object is used again, and Despawn would then
  // return at once.
  _isFading = false;
}

void ColliderEntity_Sandstorm::Init(std::string uid, int32_t skillKey, int32_t roomID, float x, float lifeTime) {
  Init(EEntityType::Monster);
  _uid = std::move(uid);
  StandOnFloor(roomID, x);
  const auto* skill = Table_Skill_Active::GetItem(skillKey);
  _hitInfo = skill ? Table_Skill_HitRange::GetItem(skill->_hit_id) : nullptr;
  // CoCollision reads the hit row and the drift needs the room, so no routine starts without both.
  if (!_hitInfo || !_room) return Despawn();
  LoadResource(skill->_eff_local);
  // The fade switches the sound off, so it is switched on again for a visual that comes back.
  EnableSound(true);
  // Named, unlike the next two, so that Move can stop it while the collision and the lifetime go
  // on.
  StartRoutine(CoIdle(), "CoIdle");
  StartRoutine(CoCollision());
  StartRoutine(CoCheckDespawn(lifeTime));
}

engine::Task<> ColliderEntity_Sandstorm::CoCheckDespawn(float lifeTime) {
  co_await engine::RealSeconds(lifeTime);
  // Other clients wait here, and take over if the decision passes to them.
  co_await engine::Until(Together::DecidesHere);
  // When the room is told, this line halts the routines but does not despawn the storm.
  Together::Tell(&RoomSender::Add_RP_MiraBloodSandStormDespawn, _uid) ? StopRoutines() : Despawn();
}

void ColliderEntity_Sandstorm::Despawn() {
  // The exchange sets the flag in the same step, so a second call during the fade returns here. A
  // storm that is not spawned leaves the flag alone.
  if (!_isSpawned || std::exchange(_isFading, true)) return;
  StopRoutines();
  StopParticles();
  CallLater("Fade", 1, [this] {
    EnableSound(false);
    // The base version is named because this class's own Despawn would stop at the flag.
    ColliderEntity::Despawn();
  });
}

void ColliderEntity_Sandstorm::EnableSound(bool enable) {
  if (auto* wind = _gbjResource ? _gbjResource->GetComponent<engine::AudioSource>() : nullptr) wind->SetEnabled(enable);
}

// ---- Wandering ----

engine::Task<> ColliderEntity_Sandstorm::CoIdle() {
  co_await engine::Seconds(engine().random.Range(0.5f, 2.0f));
  co_await engine::Until(Together::DecidesHere);
  ChooseDrift();
  // When the message goes out, the drift is not started here; it begins through Move, with the
  // same three values for everyone.
  if (!Together::Tell(&RoomSender::Add_RP_MiraBloodSandStormMove, _uid, _direction, _speed, _targetX))
    StartRoutine(CoMove(), "CoMove");
}

void ColliderEntity_Sandstorm::ChooseDrift() {
  engine::Random& random = engine().random;
  _direction = random.Range(0, 2) == 0 ? 1 : -1;
  _speed = random.Range(0.05f, 0.2f);
  const float seconds = random.Range(1.0f, 3.0f);
  // From x = 5, going left at 0.1 for 2 seconds gives a target of 4.8.
  _targetX = GetPosV2().x + seconds * _speed * static_cast<float>(_direction);
  if (!_room) return;
  const Box body = pBox_Body();
  // The box is relative to the storm, so its edge stops at the wall: with the left wall at 0 and
  // min_x at -0.5, the target is never below 0.5.
  _targetX = _direction < 0 ? std::max(_targetX, _room->pLeft() - body.min_x)
                            : std::min(_targetX, _room->pRight() - body.max_x);
}

void ColliderEntity_Sandstorm::Move(int32_t direction, float speed, float targetX) {
  if (_isFading) return;
  _direction = direction;
  _speed = speed;
  _targetX = targetX;
  // Both are stopped because the order may come during a rest or an earlier drift, and two
  // routines would otherwise steer the storm together.
  StopRoutine("CoIdle");
  StopRoutine("CoMove");
  StartRoutine(CoMove(), "CoMove");
}

engine::Task<> ColliderEntity_Sandstorm::CoMove() {
  const float side = _direction > 0 ? 1 : -1;
  for (;;) {
    const float x = GetPosV2().x + _speed * engine().clock.frame_time * side;
    // Multiplying by the side lets one test serve both ways. Going left to 4.8, an x of 4.79 gives
    // -0.01 * -1, which is above 0, and the drift ends.
    if ((x - _targetX) * side >= 0) break;
    SetPos(x, GetPosV2().y);
    co_await engine::NextFrame();
  }
  // Setting the exact target removes the overshoot of the last frame, so clients with different
  // frame rates end at the same spot.
  SetPos(_targetX, GetPosV2().y);
  StartRoutine(CoIdle(), "CoIdle");
}

// ---- The player in it ----

engine::Task<> ColliderEntity_Sandstorm::CoCollision() {
  constexpr float kSecondsOfGrace = 2.5f, kSecondsBetweenGusts = 0.8f;
  for (float to_next_gust = kSecondsOfGrace;;) {
    Player* player = Player::Instance();
    // The time must pass without a break: a single frame outside, or dead, brings back the full
    // grace of 2.5 seconds. Later gusts follow every 0.8 seconds.
    if (player && !player->IsDied_EnterPortal() && pBoxWorld_Body().Overlaps(player->pBoxWorld_Def()))
      to_next_gust -= engine().clock.frame_time;
    else
      to_next_gust = kSecondsOfGrace;
    if (to_next_gust < 0) {
      to_next_gust = kSecondsBetweenGusts;
      // The timer falls below zero only in the branch that has just checked the player, so the
      // pointer is not null here.
      WearDown(*player);
    }
    co_await engine::NextFrame();
  }
}

void ColliderEntity_Sandstorm::WearDown(Character& player) {
  constexpr float kMissChance = 0.8f, kSlowness = 0.5f, kShareOfHp = 0.05f;
  SandInto(player, EBufType::Blind, kMissChance);
  SandInto(player, EBufType::Slow, kSlowness);
  // Rounded down: a maximum of 1290 gives 64.
  const int32_t damage = FloorToInt(static_cast<float>(player.pStatus().pHpMax_Calculated()) * kShareOfHp);
  Together::PlaySound(_hitInfo->_eff_hit_snd);
  Together::ShowEffect(player, _hitInfo->_eff_hit, _hitInfo->_eff_hit_pos);
  Together::IsOn() ? Hurt(player, damage, ECharacTextType::PlayerDamage) : player.Damage(damage);
}
