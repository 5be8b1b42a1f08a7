/*
 * Carries out one skill of a monster, from its effects through its animations to its blows and
 * sounds. Enter finds the skill and the facing, COEnter plays the animations one after another,
 * and OnAnimEvent deals the blow when an animation signals it. `_activeInfo` doubles as the sign
 * that the cast is still going: Exit sets it to null, and as a self buff can cause a change of
 * state in the middle of a method, it is tested again after such calls. In a party the outcome is
 * left to whoever decides, and movement is reported after each animation.
 */
#include "game/monsters/states/MonsterState_Skill.h"

#include "app/sound/GameSoundManager.h"
#include "data/lookups/Rows.h"
#include "engine/skeleton/SkeletonRenderer.h"
#include "game/buffs/CharacterBuffs.h"
#include "game/combat/projectiles/ProjectileManager.h"
#include "game/combat/skills/SkillInfo.h"
#include "game/hero/Player.h"
#include "game/monsters/states/MonsterMoves.h"
#include "game/motion/SkillAnimation.h"
#include "game/party/Together.h"

using namespace engine;

// Only `name` is lowered, so the second argument must be in lower case already. The letters pass
// as unsigned char because tolower is undefined for negative values.
static bool IsNamed(std::string_view name, std::string_view lower_case) {
  return std::ranges::equal(name, lower_case, {}, [](unsigned char letter) { return std::tolower(letter); });
}

void MonsterState_Skill::Enter(const StateParameters& parameters) {
  _skillInfo = SkillAskedFor(parameters);
  _activeInfo = _skillInfo ? _skillInfo->_activeInfo : nullptr;
  if (!_activeInfo) {
    EditorDebug::Log("_skillInfo or _activeInfo not found");
    return ChangeStateToNext();
  }
  // A given direction below 1 faces left, 0 included. Without one the monster turns to the hero,
  // if there is one.
  if (parameters.size() >= 2)
    _monster->SetDirection(parameters.Get<int32_t>(1) < 1 ? -1 : 1);
  else if (const Player* hero = Player::Instance())
    _monster->SetDirection(static_cast<float>(MonsterMoves::Towards(X(), *hero)));
  _status->_skillCoolTime = _status->_tableInfo->_skill_cool_time;
  _isHited = false;
  StartRoutine(COEnter());
}

Monster::SkillPointer MonsterState_Skill::SkillAskedFor(const StateParameters& parameters) const {
  // The skill may be named by pointer or by key. A key that none of its skills has gives null, and
  // Enter then leaves the state.
  if (parameters.Has<Monster::SkillPointer>(0)) return parameters.Get<Monster::SkillPointer>(0);
  for (const auto& skill : _monster->_skills)
    if (parameters.Has<int32_t>(0) && skill->_baseInfo->_key == parameters.Get<int32_t>(0)) return skill;
  return nullptr;
}

void MonsterState_Skill::Exit() {
  MonsterState::Exit();
  // The handler is bound to this state, so it must not outlast the cast.
  if (SkeletonRenderer* animator = _monster->pAnimator()) animator->skeleton().on_event = nullptr;
  HitManager* hits = HitManager::Instance();
  // Must run before `_activeInfo` is cleared below, since the hit type tells whether a body hit
  // may have been registered.
  if (hits && _activeInfo && _activeInfo->_hit_type == EHitType::Body) hits->RemoveHitBody(*_monster);
  // `_isHited` means that the animation event was reached, not that anybody was struck.
  _isHited ? _effects.Clear() : _effects.Despawn();
  _skillInfo = nullptr;
  _activeInfo = nullptr;
}

void MonsterState_Skill::ChangeStateToNext() {
  // A dead monster is left where it is, so that the end of a cast cannot pull it out of its death.
  // In a party it goes to Idle, where Chase would send it anyway.
  if (!_monster->IsDied()) ChangeTo(Together::IsOn() ? EMonsterState::Idle : EMonsterState::Chase);
}

Task<> MonsterState_Skill::COEnter() {
  const ActiveRow& skill = *_activeInfo;
  co_await _effects.Show(*_monster, skill);
  _skillInfo->_curCoolTime = 0;
  _sendedX = X();
  OnCastBegun();
  // The skill has as many animations as Start returns tracks for; the first null ends the cast.
  for (size_t i = 0; const auto track = SkillAnimation::Start(*_monster, skill, i); ++i) {
    OnStartedSkillAnim(i, *track);
    if (!_activeInfo) co_return;  // one of its own buffs has ended the cast
    // A positive rate replaces the track's own speed: a rate of 0.5 gives 1.5, and a calculated
    // speed of 1.2 makes that 1.8 before the limit.
    const float own_speed = _status->_attack_speed_rate > 0 ? 1 + _status->_attack_speed_rate : track->speed;
    track->speed = SkillAnimation::Limit(own_speed * _status->pSkillAnimSpeed_Calculated());
    const std::function<void()> move = [this, &skill, i] { SkillAnimation::Move(*_monster, skill, i); };
    const std::function<void()> on_event = [this] { OnAnimEvent(); };
    co_await SkillAnimation::Play(_monster, track, move, on_event);
    // The event during the animation may have added a buff that ended the cast.
    if (!_activeInfo) co_return;
    ReportMove();
  }
  ChangeStateToNext();
}

void MonsterState_Skill::ReportMove() {
  // Sends only the distance since the last report: from 3 to 3.5 it tells 0.5 and remembers 3.5.
  // Nothing is sent if it has not moved.
  if (X() != _sendedX) Together::TellStep(*_monster, X() - std::exchange(_sendedX, X()));
}

// ---- Blows ----

void MonsterState_Skill::OnStartedSkillAnim(size_t index, SkeletonTrack&) {
  const ActiveRow& skill = *_activeInfo;
  // Body hits are set up when an animation starts; the other types wait for its event.
  if (skill._hit_type != EHitType::Body) return;
  AddSkillSelfBuffs(*_monster, skill);
  const auto* body = Table_Skill_HitBody::GetItem(skill._hit_id);
  // The body is added at one animation only: an index of 1 means the second. cmp_equal compares
  // across signs, so a negative index matches none.
  if (_activeInfo && body && std::cmp_equal(body->_collision_index, index) && HitManager::Instance())
    HitManager::Instance()->AddHitBody(*_monster, skill, *body);
}

void MonsterState_Skill::OnAnimEvent() {
  if (!_activeInfo) return;
  // Set before the buffs, because one of them may leave the state, and Exit reads this.
  _isHited = true;
  AddSkillSelfBuffs(*_monster, *_activeInfo);
  if (_activeInfo) Strike();
}

void MonsterState_Skill::Strike() {
  // Projectiles branch off before the test of who decides, since Shoot makes its own distinction.
  if (_activeInfo->_hit_type == EHitType::Projectile) return Shoot();
  if (_activeInfo->_hit_type != EHitType::Range || !Together::DecidesHere() || !HitManager::Instance()) return;
  if (const auto* range = Table_Skill_HitRange::GetItem(_activeInfo->_hit_id))
    OnAddedHitRangeInfo(HitManager::Instance()->AddHitRange(*_monster, *_activeInfo, *range));
}

void MonsterState_Skill::Shoot() {
  ProjectileManager* projectiles = ProjectileManager::Instance();
  const auto* row = projectiles ? RowOf<Table_Skill_HitProjectile>(_activeInfo->_hit_id) : nullptr;
  if (!row) return;
  // Alone, the projectile is spawned directly. In a party the game master only sends the request,
  // and the other members do nothing here.
  if (!Together::IsOn()) {
    projectiles->Spawn(*_monster, *_activeInfo, *row, false);
  } else if (Together::IsGameMaster()) {
    const Vec2 start = _monster->GetBoneWorldPos(ECharBoneType::Shot);
    Together::Tell(&RoomSender::Add_RP_Projectile, EEntityType::Monster, _monster->pClientID(), _monster->pRoomID(),
                   std::to_string(projectiles->pNewProjectileID()), _activeInfo->_key,
                   _monster->GetDirection() > 0 ? 1 : -1, start.x, start.y, false);
  }
}

// Works on the row it was handed and not on `_activeInfo`, so the loop can go on after a buff has
// ended the cast. Each buff takes the parameters at its own index, and an empty slot does not
// shift the later ones.
void MonsterState_Skill::AddSkillSelfBuffs(Character& caster, const ActiveRow& activeInfo) {
  const BuffParameters parameters[] = {activeInfo._self0_p, activeInfo._self1_p, activeInfo._self2_p};
  for (size_t i = 0; i < activeInfo._self_buf.size(); ++i)
    if (activeInfo._self_buf[i] != EBufType::None) AddSkillSelfBuff(caster, activeInfo._self_buf[i], parameters[i]);
}

void MonsterState_Skill::AddSkillSelfBuff(Character& caster, EBufType type, const BuffParameters& parameters) {
  if (Together::DecidesHere()) Together::AddBuff(*_monster, type, parameters, caster);
}

// ---- Sounds. They follow the skeleton's own events, so that they are heard when the blow is seen. ----

void MonsterState_Skill::OnCastBegun() {
  if (SkeletonRenderer* animator = _monster->pAnimator())
    animator->skeleton().on_event = Bind(this, &MonsterState_Skill::HandleEvent);
}

void MonsterState_Skill::HandleEvent(const SkeletonTrack& track, const SkeletonEvent& event) {
  constexpr int32_t kGolemBoss = 99991;  // a monster's skills have its key, and one more digit
  if (!_activeInfo) return;
  // Dividing by 10 drops the last digit: 999912 becomes 99991. That monster sounds only on its own
  // event within skill2; for the rest the hit event is the cue.
  const bool is_cue = _activeInfo->_key / 10 == kGolemBoss
                          ? IsNamed(event.name, "golemboss_sound") && IsNamed(track.animation->name, "skill2")
                          : IsNamed(event.name, "hit");
  if (!is_cue) return;
  // Each sound gets its own routine, so that none waits for another to be ready.
  for (const sound key : _activeInfo->_snd)
    if (key != sound{}) StartRoutine(PlaySkillSFX(key));
}

Task<> MonsterState_Skill::PlaySkillSFX(sound key) {
  const auto source = co_await GameSoundManager::Instance().PlaySFXWithTable(key, {});
  // Kept on the monster and not in this state, so the list is still there after Exit for
  // ClearSkillSounds to be called on death or loss of control.
  if (source) _monster->_skillSounds.push_back(source);
}
