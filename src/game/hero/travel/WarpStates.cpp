/*
 * Runs the two states in which a hero appears in a place without walking there. Entering either
 * one starts a single routine, and that routine picks the next state when it is through. Exit puts
 * right what the routine may have left half done, so that the hero comes out visible and lit even
 * when the state is cut short.
 */
#include "game/hero/travel/WarpStates.h"

#include "app/assets/ResourceManager.h"
#include "engine/core/Engine.h"
#include "engine/skeleton/SkeletonRenderer.h"
#include "engine/tween/Moves.h"
#include "game/combat/Effects.h"
#include "game/dungeon/DungeonInfo.h"
#include "game/hero/Player.h"
#include "game/hero/travel/Passage.h"
#include "game/map/Map.h"
#include "game/party/Together.h"

using namespace engine;

// ---- LoginWarp ----

void PlayerState_LoginWarp::Enter(const StateParameters&) {
  _is_growing = false;
  ScaleBody(0);
  _player->ShowNameText(false);
  StartRoutine(CoShowEnterEffectAnChangeStateToIdle());
}

void PlayerState_LoginWarp::Exit() {
  // Leaving before the growth has begun would keep the hero at scale 0. Once the tween runs,
  // setting the scale here would make the size jump.
  if (!_is_growing) ScaleBody(1);
  _player->ShowNameText(true);
  HeroState::Exit();
}

void PlayerState_LoginWarp::ScaleBody(float scale) {
  if (SceneObject* body = _player->pGbjResource()) body->SetLocalScale({scale, scale, scale});
}

Task<> PlayerState_LoginWarp::CoShowEnterEffectAnChangeStateToIdle() {
  constexpr float kGrowSeconds = 1, kEffectSeconds = 2;
  co_await Seconds(0.2f);
  const Spawned<SceneObject> effect =
      co_await ResourceManager::Instance().SpawnAddressable(prefab::Effect_PlayerEnter, &object(), 1);
  if (effect) PlayEffect(*effect);
  // The effect stays 2 seconds but the growing takes 1, so the scheduler removes it while this
  // routine goes on to Idle.
  engine().scheduler.CallLater(
      this, kEffectSeconds, [effect] { ResourceManager::Instance().DespawnGbj(effect.get()); }, 0, true);
  _player->ShowNameText(true);
  if (SceneObject* body = _player->pGbjResource()) ScaleTo(*body, 1.0f, kGrowSeconds);
  _is_growing = true;
  co_await Seconds(kGrowSeconds);
  Go(EPlayerState::Idle);
}

// ---- Warp ----

void PlayerState_Warp::Enter(const StateParameters&) { StartRoutine(CoUpdate()); }

void PlayerState_Warp::Exit() {
  _player->_isClickedInteraction = false;
  Passage::Light(_player->pAnimator());
  HeroState::Exit();
}

Task<> PlayerState_Warp::CoUpdate() {
  const int32_t room = DungeonInfo::Instance()._roomId;
  const Vec2 start = _player->GetPosV2(), target = Map::Instance()->GetPos(room, DungeonInfo::Instance()._cellId);
  Together::Tell(&RoomSender::Add_RP_Warp, room, target.x, target.y);
  // A way of length 4.2 gives 5 + 3 = 8 here.
  Map::Instance()->Show(_player->pRoomID(), ToInt32(std::ceil((target - start).Length())) + 3);
  _player->PlayAnim(ECharacterAnimType::Idle, true);

  // Capturing by reference works because `start` and `target` live in this coroutine's frame,
  // which stays until the travel is done.
  const Passage::Progress travel = [&](float part) {
    if (part == 0) Together::Tell(&RoomSender::AddPacket_Player_SetPositionX, _player->pClientID(), target.x);
    _player->SetPos(Mix(start, target, part));
    Follow();
  };
  co_await Passage::ThroughTheDark({}, _player->pAnimator(), travel);

  // Changed only after the travel, as the first call of `Show` needs the old room.
  _player->SetMapRoom(room);
  Map::Instance()->Show(room, 2);
  _player->pStatus()._hp == 0 ? Go(EPlayerState::Die) : Recover();
}
