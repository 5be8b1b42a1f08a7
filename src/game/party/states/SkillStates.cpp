/*
 * Replays skills that another player has cast, without deciding any hit. `Enter` checks the
 * skill's table rows, then either hands over to the dash state or starts `PlaySkill`, which walks
 * to the reported place, turns, and plays the animations one after another. The dash state hides
 * the avatar, moves it along a planned path and shows it again on exit. Both end in `Idle`, also
 * when a row is missing.
 */
#include "game/party/states/SkillStates.h"

#include "data/lookups/Rows.h"
#include "engine/skeleton/Skeleton.h"
#include "game/buffs/CharacterBuffs.h"
#include "game/combat/HeroStatus.h"
#include "game/combat/skills/SkillInfo.h"
#include "game/hero/HeroSetUp.h"
#include "game/hero/skills/HeroSkills.h"
#include "game/motion/SkillAnimation.h"
#include "game/party/avatars/NetPlayer.h"

using namespace engine;

// ---- Skill ----

void NetPlayerState_Skill::Enter(const StateParameters& parameters) {
  const auto key = parameters.Get<int32_t>(0);
  // 0 and below face left, 1 and above face right.
  _direction = parameters.Get<int32_t>(1) < 1 ? -1 : 1;
  // A rate of 0 or less would stop or reverse the animation, so it counts as 1.
  _animSpeedRate = parameters.Get<float>(2) > 0 ? parameters.Get<float>(2) : 1;
  _activeInfo = Table_Skill_Active::GetItem(key);
  if (!_activeInfo || !Table_Skill_Base::GetItem(key)) return Go(EPlayerState::Idle);
  if (_activeInfo->_hit_type == EHitType::Range && !RowOf<Table_Skill_HitRange>(_activeInfo->_hit_id))
    return Go(EPlayerState::Idle);
  if (!GoOnAsDash()) StartRoutine(PlaySkill());
}

// Returns true when it has already changed the state; the caller must then start nothing more.
bool NetPlayerState_Skill::GoOnAsDash() {
  const auto& buffs = _activeInfo->_self_buf;
  const auto dash = std::ranges::find(buffs, EBufType::Acrobatics);
  if (dash == buffs.end()) return false;
  // The place of the buff in the skill's list selects its parameters, the first of which is the
  // dash's distance.
  const BuffParameters parameters = HeroSkills::SelfParameters(*_activeInfo, dash - buffs.begin());
  _netPlayer->SetDirection(_direction);
  Go(EPlayerState::Acrobatics, _activeInfo, parameters[0]);
  return true;
}

// It goes through everything, and up to three times as fast as usual when the way is long.
Task<> NetPlayerState_Skill::SynchronizePosition() {
  constexpr float kNearEnough = 0.05f;
  // The goal is read once, so reports that arrive during the walk do not shift it.
  const float goal = _netPlayer->_synchronizeInfo._x, gap = std::abs(goal - X()), side = Motion::Side(goal - X());
  if (gap < kNearEnough) co_return;
  // A gap of 0.25 doubles the speed; from 0.5 upwards it is tripled.
  const float speed = _netPlayer->pStatus()._move_speed * Mix(1.0f, 3.0f, std::min(gap * 2, 1.0f));
  _netPlayer->PlayAnim(ECharacterAnimType::Walk);
  _netPlayer->SetDirection(side);
  // Counts down the distance left, so the avatar cannot overshoot. With a gap of 0.5 and steps of
  // 0.3 it stops once at 0.2 before the goal, and the line after the loop sets it on the goal.
  for (float left = gap; (left -= speed * FrameTime()) >= 0;) {
    _netPlayer->SetPos(goal - side * left, _netPlayer->GetPosV2().y);
    co_await NextFrame();
  }
  _netPlayer->SetPos(goal, _netPlayer->GetPosV2().y);
}

Task<> NetPlayerState_Skill::PlaySkill() {
  constexpr float kBlinkSeconds = 0.3f;
  co_await SynchronizePosition();
  const Table_Skill_Active::Values& skill = *_activeInfo;
  // Needed again, as the walk may have turned it the other way.
  _netPlayer->SetDirection(_direction);
  _netPlayer->pSkillEffects().PlayStartEffectAndSound(*_netPlayer, skill);

  const bool is_blink = skill._base_id == 2101 || skill._base_id == 12101;
  // Goes on until the skill has no animation for the index.
  for (size_t index = 0; const auto track = SkillAnimation::Start(*_netPlayer, skill, index); ++index) {
    if (is_blink) _netPlayer->pBuffs().Add({}, EBufType::Bf_Disappear, {kBlinkSeconds, 1}, _netPlayer);
    track->speed = SpeedOfAnimation(track->EndTime()) * _animSpeedRate;
    const std::function<void()> move = [this, &skill, index] { SkillAnimation::Move(*_netPlayer, skill, index); };
    co_await SkillAnimation::Play(_netPlayer, track, move, nullptr);
  }
  Go(EPlayerState::Idle);
}

// A default attack is hurried to the pace of the avatar's own weapon.
float NetPlayerState_Skill::SpeedOfAnimation(float drawn_seconds) const {
  const HeroStatus& status = *_netPlayer->pHeroStatus();
  const auto weapon = HeroSetUp::WeaponAmong(HeroSetUp::WornItems(_netPlayer->pEquips()));
  // Without a weapon, or for a skill that is no default attack, this is 0 and the status speed
  // applies.
  const float blow = weapon && SkillInfo::IsDefaultSkill(_activeInfo->_key) ? weapon->GetAttSpeed() : 0;
  const float interval = blow - blow * status._default_skill_speed;
  // A weapon interval of 1 with a speed bonus of 0.2 leaves 0.8, so an animation of 1.2 seconds
  // runs at 1.5. One that already fits the interval is not slowed down but takes the status speed.
  return interval > 0 && drawn_seconds > interval ? drawn_seconds / interval : status.pSkillAnimSpeed_Calculated();
}

// ---- Acrobatics ----

void NetPlayerState_Acrobatics::Enter(const StateParameters& parameters) {
  const auto* skill = parameters.Get<const Table_Skill_Active::Values*>(0);
  // Tested before anything is shown, so a bad skill leaves neither effect nor hidden avatar.
  if (!skill || !Table_Skill_HitRange::GetItem(skill->_hit_id)) return Go(EPlayerState::Idle);
  _gbjEffect.PlayStartEffectAndSound(*_netPlayer, *skill);
  HeroSkills::Vanish(*_netPlayer, 0);
  StartRoutine(CoUpdate(Motion::PlanDash(*_netPlayer, parameters.Get<float>(1))));
}

Task<> NetPlayerState_Acrobatics::CoUpdate(Motion::DashPath path) {
  const Motion::Moved unwatched = [](float) {};
  co_await Motion::Dash(_netPlayer, path, unwatched);
  Go(EPlayerState::Idle);
}

void NetPlayerState_Acrobatics::Exit() {
  // Done on exit rather than at the end of the dash, so that a dash cut short by another state
  // also brings the avatar back into view.
  HeroSkills::Reappear(*_netPlayer);
  _gbjEffect.Despawn();
  NetPlayerState::Exit();
}
