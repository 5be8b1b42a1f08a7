/*
 * Makes the choices of the copy by comparing its room, team and distance with those of the local
 * hero. Idle thinks on a timer and picks a walking state; that state moves the copy a step each
 * frame and returns to Idle when its way is done, when the hero changes rooms or, for an ally,
 * when it cannot move. An enemy leaves the chase for a skill instead once one is ready and near
 * enough. Ways are measured as distances that shrink with each step, not as arrival at a point.
 */
#include "game/field_pvp/copy/DecisionStates.h"

#include "core/EditorDebug.h"
#include "game/buffs/CharacterBuffs.h"
#include "game/combat/CollisionManager.h"
#include "game/combat/skills/SkillInfo.h"
#include "game/field_pvp/copy/AIPlayer.h"
#include "game/hero/Player.h"
#include "game/map/MapRoom.h"
#include "game/motion/Motion.h"

using namespace engine;

// An ally stays within two cells of the hero.
static constexpr float kLeash = 2 * MapRoom::CELL_WIDTH;

// ---- Idle ----

void AIPlayerState_Idle::Enter(const StateParameters&) {
  constexpr float kThinkSeconds = 0.1f;
  _hero->PlayAnim(ECharacterAnimType::Idle);
  const auto think = [this] { IdleProcess(); };
  // Repeats, because a thought may change nothing: an enemy, for example, goes on waiting here
  // while the hero is dead.
  CallLater("IdleProcess", kThinkSeconds, think, kThinkSeconds);
}

void AIPlayerState_Idle::IdleProcess() {
  const Player* hero = Player::Instance();
  if (!hero) return;
  // Friend or enemy, a copy in another room is set down right where the hero is. What to do there
  // is left to the next thought.
  if (_hero->pRoomID() != hero->pRoomID()) {
    _hero->SetMapRoom(hero->pRoomID());
    _hero->SetPos(hero->GetPosV2());
  } else if (_hero->pTeam() == hero->pTeam()) {
    KeepCompany(*hero);
  } else if (!hero->IsDied_EnterPortal()) {
    Go(EPlayerState::ChasePlayer);
  }
}

void AIPlayerState_Idle::KeepCompany(const Player& hero) {
  if ((hero.GetPosV2() - _hero->GetPosV2()).Length() >= kLeash) return Go(EPlayerState::FollowPlayer);
  if (engine().random.Range(0, 10) < 3) Go(EPlayerState::PatrolAroundPlayer);
}

// ---- Walking ----

void AIPlayerState_Walking::Tick() {
  const Player* hero = Player::Instance();
  // Without a hero the copy just stays in its state. A change of room goes through Idle, which
  // brings the copy over.
  if (hero) hero->pRoomID() == _hero->pRoomID() ? TickNear(*hero) : Go(EPlayerState::Idle);
}

void AIPlayerState_Walking::Exit() {
  // StepTowards ties the animation speed to the walking speed, and the next state would otherwise
  // inherit it.
  Motion::SetAnimSpeed(*_hero, 1);
  HeroState::Exit();
}

void AIPlayerState_Walking::Face(float x) { _hero->SetDirection(Motion::Side(x - X())); }

bool AIPlayerState_Walking::CanMove() const {
  const CharacterBuffs& buffs = _hero->pBuffs();
  // StepTowards divides by this speed, so callers must ask CanMove first.
  return _hero->pStatus()._move_speed > 0 && !buffs.HasBuff(EBufType::Restraint) &&
         !buffs.HasBuff(EBufType::StringTrap);
}

// What stops a monster stops it: a hero's wall, or its double.
float AIPlayerState_Walking::StepTowards(float goal) {
  const float direction = Motion::Side(goal - X()), speed = _hero->pStatus().pMoveSpeed_Calculated();
  _hero->PlayAnim(ECharacterAnimType::Walk);
  _hero->SetDirection(direction);
  // A base speed of 2 raised to 3 plays the walk at 1.5 times its pace. The floor of 0.1 keeps a
  // heavily slowed copy from freezing in mid-step.
  Motion::SetAnimSpeed(*_hero, std::max(speed / _hero->pStatus()._move_speed, 0.1f));

  const float step = speed * FrameTime();
  float x = X() + direction * step;
  CollisionManager::CorrectPosition(x, _hero->pTeam(), direction, Room(), _hero->pBox_Body(), true, true,
                                    EEntityType::Monster);
  _hero->SetPos(x, _hero->GetPosV2().y);
  // The full step is returned even if the correction held the copy back. An ally pressed against
  // an obstacle thus still uses up its way and stops, instead of pushing forever.
  return step;
}

// ---- ChasePlayer ----

void AIPlayerState_ChasePlayer::Enter(const StateParameters&) {
  const Player* hero = Player::Instance();
  if (hero && hero->pTeam() != _hero->pTeam() && hero->IsDied_EnterPortal()) return Go(EPlayerState::Idle);
  // Varies the distance of attack from one chase to the next: a skill with a range of 5 is tried
  // below a gap of 1 at the lowest ratio, and below 6 at the highest. In the latter case the Skill
  // state may find the hero out of range and send the copy back here.
  _range_ratio = engine().random.Range(0.2f, 1.2f);
  _skillinfo = GetComponent<AIPlayer>()->SelectRandomSkill();
}

void AIPlayerState_ChasePlayer::TickNear(const Player& hero) {
  if (hero.IsDied_EnterPortal() || !_skillinfo || !_skillinfo->_activeInfo) return Go(EPlayerState::Idle);
  Face(hero.GetPosV2().x);
  const float gap = _hero->Gap(&hero);
  if (gap < _skillinfo->_activeInfo->_range * _range_ratio && _skillinfo->_remainTime <= 0) {
    EditorDebug::Log("#### DO Skill!!!");
    return Go(EPlayerState::Skill);
  }
  // Already touching the hero, but the skill is not ready. Going through Idle starts a new chase,
  // which draws another skill.
  if (gap <= 0) return Go(EPlayerState::Idle);
  if (CanMove()) StepTowards(hero.GetPosV2().x);
}

// ---- FollowPlayer ----

void AIPlayerState_FollowPlayer::Enter(const StateParameters&) {
  if (_remain_dist <= 0 && Player::Instance()) MeasureWay(*Player::Instance());
}

void AIPlayerState_FollowPlayer::MeasureWay(const Player& hero) {
  const float gap = _hero->Gap(&hero);
  if (gap < MapRoom::CELL_WIDTH) return Go(EPlayerState::Idle);
  // Half a cell more than the gap, since the hero may walk on meanwhile. When this is used up,
  // TickNear measures again, and the copy rests once the gap is under one cell.
  _remain_dist = gap + MapRoom::CELL_HALF_WIDTH;
}

void AIPlayerState_FollowPlayer::TickNear(const Player& hero) {
  Face(hero.GetPosV2().x);
  if (_remain_dist <= 0) return MeasureWay(hero);
  if (!CanMove()) return Go(EPlayerState::Idle);
  _remain_dist -= StepTowards(hero.GetPosV2().x);
}

// ---- PatrolAroundPlayer ----

void AIPlayerState_PatrolAroundPlayer::Enter(const StateParameters&) {
  if (_remain_dist > 0 || !Player::Instance()) return;
  _target_pos = Player::Instance()->GetPosV2() + Vec2{engine().random.Range(-kLeash, kLeash), 0};
  // Caps the walk at two cells: if the chosen place is three cells away, the copy stops after two.
  // A walk taken up again keeps its old target, even if the hero has moved.
  _remain_dist = std::min(kLeash, (_target_pos - _hero->GetPosV2()).Length());
}

void AIPlayerState_PatrolAroundPlayer::TickNear(const Player&) {
  Face(_target_pos.x);
  if (_remain_dist <= 0 || !CanMove()) return Go(EPlayerState::Idle);
  _remain_dist -= StepTowards(_target_pos.x);
}
