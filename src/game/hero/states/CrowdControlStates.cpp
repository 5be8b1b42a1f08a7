/*
 * Moves heroes that have lost control of themselves. The thrown states only add the view and, for
 * Airborne, word to the party. The hold is a routine that lets the strongest ailment act once a
 * frame until Motion::IsHeld is false, then goes to Idle. Horror and polymorph share Creep, which
 * turns and moves the hero and passes the outcome to OnCrept, where the local player informs its
 * party.
 */
#include "game/hero/states/CrowdControlStates.h"

#include "app/camera/CameraManager.h"
#include "data/GlobalDefines.h"
#include "engine/skeleton/SkeletonRenderer.h"
#include "game/buffs/CharacterBuffs.h"
#include "game/hero/Player.h"
#include "game/party/Together.h"

using namespace engine;

static void KeepPlayerInView() {
  if (CameraManager* cameras = CameraManager::Instance()) cameras->FollowPlayer();
}

void PlayerState_Knockback::OnMoved(float /*dx*/) { KeepPlayerInView(); }

void PlayerState_Grab::OnMoved(float /*dx*/) { KeepPlayerInView(); }

void PlayerState_Airborne::OnMoved(float dx) {
  if (dx != 0) Together::TellStep(*_character, dx);
  KeepPlayerInView();
}

// ---- Held ----

void HeroState_ControlCC::Enter(const StateParameters&) { StartRoutine(CoUpdate()); }

void HeroState_ControlCC::Exit() {
  // Fleeing in horror changes the pace of the animation through MatchPace, and the next state must
  // not inherit it.
  Motion::SetAnimSpeed(*_hero, 1);
  HeroState::Exit();
}

Task<> HeroState_ControlCC::CoUpdate() {
  while (Motion::IsHeld(*_hero)) {
    Suffer();
    co_await NextFrame();
  }
  Go(EPlayerState::Idle);
}

void HeroState_ControlCC::Suffer() {
  CharacterBuffs& buffs = _hero->pBuffs();
  const Buff* horror = buffs.GetBuff(EBufType::Horror);
  // Horror ends early once its caster is gone or dead, before the checks below, as the flight
  // needs somebody to flee from.
  if (horror && (!horror->pCaster() || horror->pCaster()->IsDied_EnterPortal())) buffs.Remove(horror);

  // The order is a ranking: a stunned hero in horror stands frozen, and a chicken in horror flees
  // instead of following the player.
  if (buffs.HasBuff(EBufType::Stun) || buffs.HasBuff(EBufType::Freeze) || buffs.HasBuff(EBufType::Electric)) {
    if (buffs.HasBuff(EBufType::Polymorph))
      _hero->PlayAnimPolymorph(ECharacterAnimType::Freeze);
    else
      _hero->PlayAnim(ECharacterAnimType::Freeze);
  } else if (buffs.HasBuff(EBufType::Horror)) {
    UpdateHorror();
  } else if (buffs.HasBuff(EBufType::Polymorph)) {
    UpdatePolymorph();
  } else if (buffs.HasBuff(EBufType::Fascination)) {
    _hero->PlayAnim(ECharacterAnimType::Idle);
  }
}

void HeroState_ControlCC::UpdateHorror() {
  const Character* terror = _hero->pBuffs().GetBuff(EBufType::Horror)->pCaster();
  if (!terror) return;
  if (_hero->pBuffs().HasBuff(EBufType::Polymorph)) {
    _hero->PlayAnimPolymorph(ECharacterAnimType::Idle);
  } else {
    _hero->PlayAnim(ECharacterAnimType::Walk);
    Motion::MatchPace(*_hero, GlobalDefines::_horrorSpeed, 0.1f);
  }
  // Away from the caster: at x 3 with the caster at 5 it goes left, and on the very same spot
  // right.
  Creep(X() < terror->GetPosV2().x ? -1 : 1, GlobalDefines::_horrorSpeed);
}

void HeroState_ControlCC::UpdatePolymorph() {
  _hero->PlayAnimPolymorph(ECharacterAnimType::Idle);
  const float direction = PolymorphDirection();
  direction == 0 ? OnCrept(0, 0, 0) : Creep(direction, GlobalDefines::_polymorphSpeed);
}

void HeroState_ControlCC::Creep(float direction, float speed) {
  _hero->SetDirection(direction);
  if (SkeletonRenderer* chicken = _hero->pAnimatorPolymorph()) chicken->skeleton().scale.x = direction;
  OnCrept(speed, direction, Motion::Step(*_hero, direction, speed * FrameTime()));
  FollowX();
}

float PlayerState_ControlCC::PolymorphDirection() const { return _player->HeldDirection(); }

void PlayerState_ControlCC::OnCrept(float speed, float direction, float dx) {
  if (direction != 0) Together::Tell(&RoomSender::AddPacket_Player_SetMoveSpeed, speed);
  Together::Tell(&RoomSender::AddPacket_Player_SetDirection, static_cast<int32_t>(direction));
  if (direction != 0) Together::TellStep(*_player, dx);
}

void PlayerState_ControlCC::Exit() {
  // A hold that ends in mid-step would otherwise leave the party with the last direction told.
  OnCrept(0, 0, 0);
  HeroState_ControlCC::Exit();
}
