/*
 * Shows an avatar that is thrown or held by a controlling buff. A held avatar runs one loop: each
 * frame picks the animation from its buffs, then moves it by the player's last report, until no
 * buff holds it and it returns to `Idle`. Both steps read shared data of the avatar, its buffs and
 * `_synchronizeInfo`.
 */
#include "game/party/states/ReactionStates.h"

#include "app/camera/CameraManager.h"
#include "engine/skeleton/SkeletonRenderer.h"
#include "game/buffs/CharacterBuffs.h"
#include "game/combat/CollisionManager.h"
#include "game/party/avatars/NetPlayer.h"

using namespace engine;

// ---- Thrown ----

void NetPlayerState_Airborne::OnMoved(float /*dx*/) {
  if (CameraManager* cameras = CameraManager::Instance()) cameras->FollowPlayer();
}

void NetPlayerState_Airborne::TakeFallDamage(int32_t damage, float direction) {
  // The number gets the opposite of the fall's direction.
  _character->ShowText(ECharacTextType::PlayerDamage, std::to_string(damage), Character::kDamageTextSeconds,
                       -direction);
  _character->Shake();
}

// ---- Held ----

void NetPlayerState_ControlCC::OnInited() {
  NetPlayerState::OnInited();
  _boxBody = _netPlayer->pBox_Body();
}

void NetPlayerState_ControlCC::Exit() {
  // `SynchronizePos` changes the animation speed, so it is reset for the next state.
  Motion::SetAnimSpeed(*_netPlayer, 1);
  NetPlayerState::Exit();
}

Task<> NetPlayerState_ControlCC::CoUpdate() {
  // Checked again after each frame, so a buff that `Suffer` removes can end the hold on the next
  // pass.
  while (Motion::IsHeld(*_netPlayer)) {
    Suffer();
    SynchronizePos();
    co_await NextFrame();
  }
  Go(EPlayerState::Idle);
}

void NetPlayerState_ControlCC::Suffer() {
  using Anim = ECharacterAnimType;
  CharacterBuffs& buffs = _netPlayer->pBuffs();
  const Buff* horror = buffs.GetBuff(EBufType::Horror);
  // Horror ends here once its caster is gone or dead. The pointer is not used after that; the
  // checks below ask the buffs afresh.
  if (horror && (!horror->pCaster() || horror->pCaster()->IsDied_EnterPortal())) buffs.Remove(horror);

  const bool is_stiff = buffs.HasBuff(EBufType::Stun) || buffs.HasBuff(EBufType::Fascination) ||
                        buffs.HasBuff(EBufType::Freeze) || buffs.HasBuff(EBufType::Electric);
  // The order matters: a polymorphed avatar animates its other figure even when stiff, and
  // stiffness wins over fleeing. If nothing matches, the current animation stays.
  if (buffs.HasBuff(EBufType::Polymorph))
    _netPlayer->PlayAnimPolymorph(is_stiff ? Anim::Freeze : Anim::Idle);
  else if (is_stiff)
    _netPlayer->PlayAnim(Anim::Freeze);
  else if (buffs.HasBuff(EBufType::Horror))
    _netPlayer->PlayAnim(_netPlayer->_synchronizeInfo._direction != 0 ? Anim::Walk : Anim::Idle);
}

void NetPlayerState_ControlCC::SynchronizePos() {
  const NetPlayer::SynchronizeInfo& reported = _netPlayer->_synchronizeInfo;
  if (reported._direction == 0) return;
  const float side = reported._direction < 0 ? -1 : 1;
  _netPlayer->SetDirection(side);
  // The polymorph figure is turned separately, by mirroring its x scale.
  if (SkeletonRenderer* chicken = _netPlayer->pAnimatorPolymorph()) chicken->skeleton().scale.x = side;
  Motion::MatchPace(*_netPlayer, reported._moveSpeed, 0.1f);

  // Follows speed and direction only, without catching up to a reported place: speed 2 to the left
  // over 0.02 seconds moves it by -0.04.
  float x = X() + FrameTime() * reported._moveSpeed * side;
  CollisionManager::CorrectPosition(x, _netPlayer->pTeam(), side, Room(), _boxBody, true, true, EEntityType::Player);
  _netPlayer->SetPos(x, _netPlayer->GetPosV2().y);
}
