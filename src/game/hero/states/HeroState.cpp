/*
 * Gives the hero states their common ground: the components they act on, the choice of where to go
 * after a blow, and a view that moves for the local player alone.
 */
#include "game/hero/states/HeroState.h"

#include "app/camera/CameraManager.h"
#include "game/hero/Player.h"
#include "game/motion/Motion.h"

void HeroState::OnInited() {
  _hero = GetComponent<Hero>();
  // Stays null on a hero that is not the local player, which is what FollowX and Follow test.
  _player = GetComponent<Player>();
}

void HeroState::Recover() { Go(Motion::IsHeld(*_hero) ? EPlayerState::ControlCC : EPlayerState::Idle); }

MapRoom* HeroState::Room() const { return _hero->FindRoom(); }

float HeroState::FrameTime() const { return engine().clock.frame_time; }

void HeroState::FollowX() const {
  if (CameraManager* cameras = CameraManager::Instance(); cameras && _player) cameras->FollowPlayer_PosX();
}

void HeroState::Follow() const {
  if (CameraManager* cameras = CameraManager::Instance(); cameras && _player) cameras->FollowPlayer();
}
