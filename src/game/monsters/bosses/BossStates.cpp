/*
 * Gives bosses their shared death, untouchable moves and endless walk, with helpers for hits,
 * immunities and sounds. A death kills the other monsters, pauses time and starts a routine that
 * resumes it, while Exit resumes it too if the state ends early. The restless pair hand over to
 * each other: Idle leaves for Move once the boss can walk by itself, and Move falls back to Idle
 * when entered while it cannot.
 */
#include "game/monsters/bosses/BossStates.h"

#include "app/sound/GameSoundManager.h"
#include "core/time/TimeScaler.h"
#include "game/buffs/CharacterBuffs.h"
#include "game/combat/hits/HitManager.h"
#include "game/combat/skills/SkillInfo.h"
#include "game/hero/Player.h"
#include "game/monsters/MonsterManager.h"
#include "game/monsters/states/MonsterMoves.h"
#include "game/motion/Motion.h"
#include "game/party/Together.h"
#include "game/party/avatars/NetPlayerManager.h"

using namespace engine;

// ---- Death ----

void MonsterState_Boss_Die::DoDie() {
  if (pIsSendDieMsg()) return;
  // The base call may end this very state, so the reference is tested before a member is touched
  // again.
  const Ref<MonsterState_Boss_Die> self = this;
  MonsterState_Die::DoDie();
  if (!self) return;
  AllSummonedKill();
  StopTime();
}

void MonsterState_Boss_Die::Exit() {
  ReleaseTime();
  MonsterState_Die::Exit();
}

void MonsterState_Boss_Die::AllSummonedKill() {
  // Walks a copy of the map, so a kill that changes the manager's own map cannot upset the loop.
  for (const auto& [id, monster] : std::map(MonsterManager::Instance()->pMonsters())) {
    if (!monster || monster->IsDied()) continue;
    if (Together::IsGameMaster())
      Together::Tell(&RoomSender::AddPacket_Monster_AdjustHP, monster->pClientID(),
                     -monster->pStatus().pHpMax_Calculated());
    monster->Kill_2(false);
  }
  ClearHazards();
}

void MonsterState_Boss_Die::StopTime() {
  TimeScaler::Instance()->Pause(TimeScaler::EPauseOwnerType::BossKill, true);
  // Marks that this state owes a Resume; ReleaseTime pays it.
  _holds_time = true;
  StartRoutine(CoSlowMotion());
}

Task<> MonsterState_Boss_Die::CoSlowMotion() {
  // Real seconds, since the game's time is paused by now.
  co_await RealSeconds(0.5f);
  ReleaseTime();
  TimeScaler::Instance()->Set_ForDuration_Slowly(0.1f, 0, 3);
}

void MonsterState_Boss_Die::ReleaseTime() {
  // The exchange clears the flag first, so when the routine and Exit both come here only the
  // earlier one resumes. A state that never paused resumes nothing.
  if (std::exchange(_holds_time, false) && TimeScaler::Instance())
    TimeScaler::Instance()->Resume(TimeScaler::EPauseOwnerType::BossKill);
}

// ---- Moves ----

void MonsterState_TimedChase::Tick() { !Together::IsOn() && boss().IsMoveDue() ? BeginMove() : Chase(); }

void MonsterState_Untouchable::Enter(const StateParameters& parameters) {
  constexpr float kFullySeen = 1;
  // The buff has no end of its own and stays until Exit takes it off. It goes on before Begin, so
  // the move is covered from its start.
  _monster->pBuffs().Add({}, EBufType::Bf_Disappear, {BossMonster::kNever, kFullySeen}, _monster);
  Begin(parameters);
}

void MonsterState_Untouchable::Exit() {
  MonsterState::Exit();
  _monster->pBuffs().Remove_WithType(EBufType::Bf_Disappear);
}

// ---- Those who never rest ----

static bool WalksByItself(const MonsterStatus& status) { return status._move_speed != 0 && !Together::IsOn(); }

void MonsterState_Restless_Idle::Enter(const StateParameters&) {
  if (WalksByItself(*_status)) return ChangeTo(EMonsterState::Move);
  _monster->PlayAnim(ECharacterAnimType::Idle);
}

void MonsterState_Restless_Idle::Tick() {
  // Asked again every frame, so a boss whose speed was zero sets off as soon as it has some.
  if (WalksByItself(*_status)) ChangeTo(EMonsterState::Move);
}

void MonsterState_Restless_Move::Enter(const StateParameters& parameters) {
  if (!WalksByItself(*_status)) return ChangeTo(EMonsterState::Idle);
  _direction = parameters.size() > 0 ? parameters.Get<int32_t>(0) : FirstDirection();
  _monster->PlayAnim(ECharacterAnimType::Walk);
}

void MonsterState_Restless_Move::Exit() {
  Motion::SetAnimSpeed(*_monster, 1);
  MonsterState::Exit();
}

// Speed 2, a frame of 0.02 seconds and direction -1 move x by -0.04 before the correction. A stop
// only flips the direction; the way back begins with the next call.
bool MonsterState_Restless_Move::Step(bool obstacles) {
  const float speed = _status->pMoveSpeed_Calculated();
  MonsterMoves::ShowWalk(*_monster, _direction, speed);
  Vec2 place = _monster->GetPosV2();
  place.x += speed * MonsterMoves::FrameTime() * static_cast<float>(_direction);
  const bool is_stopped = MonsterMoves::Correct(*_monster, place.x, _direction, obstacles);
  _monster->SetPos(place);
  if (is_stopped) _direction = -_direction;
  return !is_stopped;
}

namespace BossMoves {

constexpr EBufType kSteadfast[] = {
    EBufType::Bf_Immune_Stun,   EBufType::Bf_Immune_Knockback, EBufType::Bf_Immune_Grab, EBufType::Bf_Immune_Airborne,
    EBufType::Bf_Immune_Freeze, EBufType::Bf_Immune_Electric,  EBufType::Bf_Immune_Slow};

EMonsterState FightingState() { return Together::IsOn() ? EMonsterState::Idle : EMonsterState::Chase; }

std::vector<const Character*> Heroes() {
  std::vector<const Character*> heroes;
  if (Player::Instance()) heroes.push_back(Player::Instance());
  for (const auto& member : NetPlayerManager::All()) heroes.push_back(member.get());
  return heroes;
}

void Play(sound key) { GameSoundManager::Instance().PlaySFXWithTableNoTask(key); }

void MakeSteadfast(Monster& boss) {
  // These never run out, so whoever calls this must also call EndSteadfastness.
  for (const EBufType immunity : kSteadfast) boss.pBuffs().Add({}, immunity, {BossMonster::kNever}, &boss);
}

void EndSteadfastness(Monster& boss) {
  for (const EBufType immunity : kSteadfast) boss.pBuffs().Remove_WithType(immunity);
}

void StrikeAround(Monster& boss, const SkillInfo_Monster& skill, Vec2 point, std::optional<float> height) {
  const auto* range = Table_Skill_HitRange::GetItem(skill._activeInfo->_hit_id);
  // A skill without a row in the hit table strikes nothing.
  if (!range) return;
  // A reference, so the registered hit itself is changed. The new box is worked out from the old
  // one before it replaces it: width 4 and height 3 around (10, 0) become 8 to 12 across and 0 to
  // 3 up.
  Box& box = HitManager::Instance()->AddHitRange(boss, *skill._activeInfo, *range)._attBox;
  box = Box{-box.Width() / 2, 0, box.Width() / 2, height.value_or(box.Height())}.Shifted(point);
}

}  // namespace BossMoves
