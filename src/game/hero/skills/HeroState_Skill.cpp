/*
 * Runs one cast as a state. Cast checks the row, starts the cool-down and aims, and then either
 * hands over at once or starts PlayAnims, which plays the skill's animations one after another.
 * BeginAnim prepares each of them, and their strike events reach OnAnimEvent, which makes the
 * hits. _isHited ties both ends together: Cast clears it, an event sets it, and Exit reads it to
 * decide how the start effects end. Exit also takes back the hit body and the blink, because a
 * cast can be broken off at any point.
 */
#include "game/hero/skills/HeroState_Skill.h"

#include "core/Messages.h"
#include "data/lookups/Rows.h"
#include "engine/skeleton/Skeleton.h"
#include "game/buffs/CharacterBuffs.h"
#include "game/combat/HeroStatus.h"
#include "game/combat/hits/HitManager.h"
#include "game/combat/projectiles/ProjectileManager.h"
#include "game/combat/skills/SkillManager.h"
#include "game/hero/Hero.h"
#include "game/hero/skills/HeroSkills.h"
#include "game/motion/SkillAnimation.h"

using namespace engine;
using ObserverSystem::Handler;

// Skills that do more than their rows say, by their groups. Each has a twin for PvP, 10000 above it.
static constexpr int32_t kSidestep = 1091, kWispStep = 2101;

// For group 1091 both 1091 and 11091 match.
static bool IsOfGroup(const Table_Skill_Active::Values& skill, int32_t group) {
  return skill._base_id == group || skill._base_id == group + 10000;
}

// Four skins let the thrown dagger fly a little further.
static bool IsFarSighted(const Hero& hero) {
  constexpr int32_t kNightWatch = 2004, kRavenMasquerade = 2016, kNightWatchCaptain = 4004, kRavenQueen = 4016;
  const int32_t skin = hero._skinInfo ? hero._skinInfo->_key : 0;
  return skin == kNightWatch || skin == kRavenMasquerade || skin == kNightWatchCaptain || skin == kRavenQueen;
}

int32_t HeroState_Skill::GetSkillKey() const {
  return _skillInfo && _skillInfo->_baseInfo ? _skillInfo->_baseInfo->_key : -1;
}

// ---- The beginning and the end ----

void HeroState_Skill::Cast() {
  const Active& skill = *_skillInfo->_activeInfo;
  // The hit row is looked up before the cool-down begins, so a skill without one goes back to Idle
  // and costs no waiting. OnAnimEvent relies on this test when it dereferences _hitRangeInfo.
  if (skill._hit_type == EHitType::Range) {
    _hitRangeInfo = RowOf<Table_Skill_HitRange>(skill._hit_id);
    if (!_hitRangeInfo) return Go(EPlayerState::Idle);
  }
  HeroSkills::StartCoolTime(*_hero, *_skillInfo);
  _isHited = false;
  // Aiming comes before CastAtOnce, so that a dash or a double also starts out in the chosen
  // direction.
  Aim();
  // After true another state has been asked for, so no routine may be started here.
  if (CastAtOnce(skill)) return;

  // Rolled once and kept, so that all animations of this cast share one pace.
  _animSpeedRate = HeroSkills::RollAnimSpeed(*_hero, skill);
  if (IsOfGroup(skill, kSidestep)) Blink(0.5f);
  _effects.PlayStartEffectAndSound(*_hero, skill, 1);
  StartRoutine(PlayAnims());
  Handler::Broadcast(ObserverSystem::Msg::OnPlayerSkill(_skillInfo.get()));
}

// The first slot with one of these types decides, and later slots are not looked at.
bool HeroState_Skill::CastAtOnce(const Active& skill) {
  for (size_t i = 0; i < skill._self_buf.size(); ++i) {
    switch (skill._self_buf[i]) {
      case EBufType::Summon_TheOtherSelf: LeaveDouble(i); return true;
      case EBufType::GetUpAndGo:
        _effects.PlayStartEffectAndSound(*_hero, skill, 1);
        _isHited = true;  // it has done its work: the effects play on
        HeroSkills::AddSkillSelfBuffs(*_hero, skill);
        Go(EPlayerState::Idle);
        return true;
      case EBufType::Acrobatics:
        // Cast returns before its own broadcast, so the start is told here; HeroState_Acrobatics
        // tells the end.
        Handler::Broadcast(ObserverSystem::Msg::OnPlayerSkill(_skillInfo.get()));
        Go(EPlayerState::Acrobatics, _skillInfo, HeroSkills::SelfParameters(skill, i)[0]);
        return true;
      default: break;
    }
  }
  return false;
}

// The better the hero dodges, the better its double does, and the longer it can slip away.
void HeroState_Skill::LeaveDouble(size_t index) {
  BuffParameters summon = HeroSkills::SelfParameters(*_skillInfo->_activeInfo, index);
  const float dodge = _hero->pStatus().pDodChance_Calculated();
  summon[1] *= dodge;
  summon[2] = HeroSkills::NewSummonKey();
  _hero->pBuffs().Add({}, EBufType::Summon_TheOtherSelf, summon, _hero);
  // With a dodge of 0.2, summon[3] = 0.5 and summon[4] = 0.25 the time is 0.5 + 0.25 * 2 = 1 s.
  // ShadowMove caps what it is given.
  Go(EPlayerState::ShadowMove, summon[3] + summon[4] * (dodge * 10), summon[5]);
}

void HeroState_Skill::Exit() {
  HeroState::Exit();
  const Active* skill = _skillInfo ? _skillInfo->_activeInfo : nullptr;
  // A dash goes on in its own state, which sends the end message when it is over. Sending it here
  // too would end the cast twice.
  const bool goes_on_as_dash = skill && std::ranges::count(skill->_self_buf, EBufType::Acrobatics) > 0;
  if (_skillInfo && !goes_on_as_dash) Handler::Broadcast(ObserverSystem::Msg::OnPlayerSkillEnded(_skillInfo.get()));
  if (HitManager* hits = HitManager::Instance(); hits && skill && skill->_hit_type == EHitType::Body)
    hits->RemoveHitBody(*_hero);
  // Once an event has come the effects may play out; before that they vanish together with the
  // broken cast.
  _isHited ? _effects.Clear() : _effects.Despawn();
  // A cast that stops in mid-animation does not reach the EndBlink in PlayAnims.
  EndBlink();
}

// ---- Animations ----

Task<> HeroState_Skill::PlayAnims() {
  constexpr float kComboSeconds = 0.1f;
  const Active& skill = *_skillInfo->_activeInfo;
  size_t index = 0;
  // Start yields nothing when there is no further animation, so afterwards index is the number
  // played.
  for (; const auto track = SkillAnimation::Start(*_hero, skill, index); ++index) {
    BeginAnim(*track, index);
    // The index is captured by value because the loop moves on. IsCurrent keeps a late callback
    // from moving a hero that has left this state.
    const std::function<void()> move = [this, &skill, index] {
      if (IsCurrent() && SkillAnimation::Move(*_hero, skill, index) != 0) FollowX();
    };
    const std::function<void()> strike = [this] { OnAnimEvent(); };
    co_await SkillAnimation::Play(_hero, track, move, strike);
    // A blink ends with its animation at the latest, even if its own time is longer.
    EndBlink();
  }
  // Only a default attack that has played all its animations is remembered. Has tells the true end
  // of the chain from a Start that gave nothing although an animation is left.
  if (index > 0 && !SkillAnimation::Has(skill, index) && _skillInfo->IsDefaultSkill()) {
    _hero->_skillmanager->_defaultSkillInfo_lastUsed = _skillInfo;
    _hero->_skillmanager->_defaultSkillInfo_lastUsed_checkTime = kComboSeconds;
  }
  Go(EPlayerState::Idle);
}

void HeroState_Skill::BeginAnim(SkeletonTrack& track, size_t index) {
  const Active& skill = *_skillInfo->_activeInfo;
  if (skill._hit_type == EHitType::Body) {
    // Body skills get their self buffs as an animation begins, Range skills at the event.
    HeroSkills::AddSkillSelfBuffs(*_hero, skill);
    const auto* body = Table_Skill_HitBody::GetItem(skill._hit_id);
    HitManager* hits = HitManager::Instance();
    // The body is added only with the animation that the row names. cmp_equal compares by value
    // across signedness, so a negative index matches none.
    if (hits && body && std::cmp_equal(body->_collision_index, index)) hits->AddHitBody(*_hero, skill, *body);
  }
  if (index == 1 || IsOfGroup(skill, kWispStep)) Blink(0.3f);

  // The weapon sets the pace of default attacks: a longer animation is hurried, after a shorter one the hero waits.
  if (const float blow = _skillInfo->IsDefaultSkill() ? AttackSeconds() : 0; blow > 0) {
    // A blow of 1 s and a speed of 0.25 leave 0.75 s. A track of 1.2 s then plays at 1.6 with no
    // wait; one of 0.5 s plays at 1, and 0.75 s replace the cool-down set in Cast. The clamp keeps
    // speeds above 1 from making the interval negative.
    const float interval = std::max(blow - blow * _hero->pHeroStatus()->_default_skill_speed, 0.0f);
    const bool is_hurried = track.EndTime() > interval;
    track.speed = is_hurried ? track.EndTime() / interval : 1;
    _skillInfo->_remainTime = is_hurried ? 0 : interval;
  }
  // The limit comes last, so it holds for weapon pace and rolled rate together.
  track.speed = SkillAnimation::Limit(track.speed * _animSpeedRate);
}

void HeroState_Skill::OnAnimEvent() {
  if (!IsCurrent()) return;
  const Active& skill = *_skillInfo->_activeInfo;
  // Each event that comes makes its own hit; this only records that there was one.
  _isHited = true;
  if (_skillInfo->IsDefaultSkill()) OnDefaultAttackLands();
  if (skill._hit_type == EHitType::Projectile) Shoot(skill);
  if (skill._hit_type != EHitType::Range) return;
  HeroSkills::AddSkillSelfBuffs(*_hero, skill);
  if (HitManager* hits = HitManager::Instance())
    hits->AddHitRange(*_hero, skill, *_hitRangeInfo, ECriType::None, _isAttackShovelObstacle, false);
}

void HeroState_Skill::Shoot(const Active& skill) {
  constexpr int32_t kThrownDagger = 5001;
  constexpr float kFarThrow = 0.9f;
  const auto* shot = RowOf<Table_Skill_HitProjectile>(skill._hit_id);
  ProjectileManager* projectiles = ProjectileManager::Instance();
  if (!shot || !projectiles) return;
  // Rows that already fly as far keep their own range.
  if (shot->_key == kThrownDagger && shot->_range < kFarThrow && IsFarSighted(*_hero)) {
    // The row belongs to the table, so a copy is changed instead. Assigning to a key that exists
    // reuses its map node, so pointers handed to earlier shots stay valid.
    auto& longer = _longerShots[shot->_key] = *shot;
    longer._range = kFarThrow;
    shot = &longer;
  }
  projectiles->Spawn(*_hero, skill, *shot, _isAttackShovelObstacle);
}

void HeroState_Skill::Blink(float seconds) {
  // There is one handle only, so a running blink must be ended before the next begins.
  _buffDisappearForBlink = _hero->pBuffs().Add({}, EBufType::Bf_Disappear, {seconds, 1}, _hero);
}

void HeroState_Skill::EndBlink() {
  // The handle is emptied first, so a second call, as from Exit after a finished animation, does
  // nothing.
  if (const auto blink = std::exchange(_buffDisappearForBlink, nullptr)) _hero->pBuffs().Remove(blink.get());
}
