/*
 * Two states in which a cast goes on: a dash that strikes after it has ended, and a short walk at
 * raised speed while faded. Both make the hero vanish in Enter, run a routine that finishes in
 * Idle, and take the vanishing back in Exit, so an early end is covered as well.
 */
#include "game/hero/skills/MovementSkillStates.h"

#include "core/Messages.h"
#include "data/lookups/Rows.h"
#include "game/buffs/CharacterBuffs.h"
#include "game/combat/hits/HitManager.h"
#include "game/combat/skills/SkillInfo.h"
#include "game/hero/Hero.h"
#include "game/hero/skills/HeroSkills.h"

using namespace engine;

static constexpr float kUntilRemoved = std::numeric_limits<float>::max();

// ---- Acrobatics ----

void HeroState_Acrobatics::Enter(const StateParameters& parameters) {
  // Set before the early return below, because Exit needs it for its message.
  _skillInfo = parameters.Get<std::shared_ptr<SkillInfo>>(0);
  _hitRangeInfo = RowOf<Table_Skill_HitRange>(_skillInfo->_activeInfo->_hit_id);
  if (!_hitRangeInfo) return Go(EPlayerState::Idle);
  _gbjEffect.PlayStartEffectAndSound(*_hero, *_skillInfo->_activeInfo);
  HeroSkills::Vanish(*_hero, 0);
  StartRoutine(CoUpdate(Motion::PlanDash(*_hero, parameters.Get<float>(1))));
}

// The path is taken by value, so the routine owns it after Enter has returned.
Task<> HeroState_Acrobatics::CoUpdate(Motion::DashPath path) {
  const Motion::Moved follow = [this](float) { Follow(); };
  co_await Motion::Dash(_hero, path, follow);
  if (HitManager* hits = HitManager::Instance())
    hits->AddHitRange(*_hero, *_skillInfo->_activeInfo, *_hitRangeInfo, path.swept, false);
  Go(EPlayerState::Idle);
}

void HeroState_Acrobatics::Exit() {
  HeroSkills::Reappear(*_hero);
  ObserverSystem::Handler::Broadcast(ObserverSystem::Msg::OnPlayerSkillEnded(_skillInfo.get()));
  _gbjEffect.Despawn();
  HeroState::Exit();
}

// ---- ShadowMove ----

void HeroState_ShadowMove::Enter(const StateParameters& parameters) {
  constexpr float kLongest = 1.5f;
  HeroSkills::Vanish(*_hero, 0.7f);
  _buffMoveSpeedRate =
      _hero->pBuffs().Add({}, EBufType::Bf_MoveSpeedRate, {kUntilRemoved, parameters.Get<float>(1)}, _hero);
  // A request for 2.3 s is cut to 1.5 s.
  StartRoutine(CoUpdate(std::min(parameters.Get<float>(0), kLongest)));
}

Task<> HeroState_ShadowMove::CoUpdate(float duration) {
  // The time is added after the wait, so it is that of the frame just begun. A duration of 0 goes
  // straight to Idle.
  for (float elapsed = 0; elapsed < duration; elapsed += FrameTime()) {
    if (const float direction = Direction(); direction != 0) {
      Motion::Walk(*_hero, direction, _hero->pStatus().pMoveSpeed_Calculated(), 0.1f);
      FollowX();
    } else {
      _hero->PlayAnim(ECharacterAnimType::Idle);
      // Standing plays at normal speed, whatever pace the walk had.
      Motion::SetAnimSpeed(*_hero, 1);
    }
    co_await NextFrame();
  }
  Go(EPlayerState::Idle);
}

void HeroState_ShadowMove::Exit() {
  HeroSkills::Reappear(*_hero);
  // Emptying the handle keeps an old buff from being held until the next Enter.
  _hero->pBuffs().Remove(std::exchange(_buffMoveSpeedRate, nullptr).get());
  Motion::SetAnimSpeed(*_hero, 1);
  HeroState::Exit();
}
