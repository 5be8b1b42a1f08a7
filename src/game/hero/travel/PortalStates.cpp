/*
 * Carries the hero out of a run in two states. PlayerState_CreatePortal waits if the run demands
 * it, spawns the portal and goes on to Interaction, which finds the portal and works out how the
 * run ends. PlayerState_EnterPortal then plays the pull into the portal and passes that end on as
 * a broadcast or a scene change. Each Exit takes back what its state has shown or moved.
 */
#include "game/hero/travel/PortalStates.h"

#include "app/scenes/SceneController.h"
#include "app/sound/GameSoundManager.h"
#include "core/Messages.h"
#include "game/dungeon/DungeonClearManager.h"
#include "game/dungeon/DungeonInfo.h"
#include "game/hero/Player.h"
#include "game/hero/pets/Pet.h"
#include "game/map/objects/MapObjectManager.h"
#include "game/party/Together.h"

using namespace engine;
using ObserverSystem::Handler;
namespace Msg = ObserverSystem::Msg;

// ---- CreatePortal ----

void PlayerState_CreatePortal::Enter(const StateParameters&) {
  // A click left over from before would make CancelCheck stop the portal at once.
  _player->_isClickedInteraction = false;
  Handler::RegListner(this, EType::OnDamaged);
  Handler::RegListner(this, EType::OnUsedItem);
  _progress = 0;
  Together::Tell(&RoomSender::Add_RP_PortalIcon, true);
  // If a direction is already held, the hero walks on and the routine is not started.
  if (!CancelCheck()) StartRoutine(CoUpdate());
}

void PlayerState_CreatePortal::Exit() {
  HeroState::Exit();
  Together::Tell(&RoomSender::Add_RP_PortalIcon, false);
  Handler::Broadcast(Msg::HideActionProgress());
  if (_sound) SceneObject::DestroyComponent(*std::exchange(_sound, nullptr));
}

void PlayerState_CreatePortal::OnEvent(const Msg::Base& msg) {
  // Only two kinds of message are registered, so the cast is reached by OnDamaged alone. Unlike in
  // Interaction, any used item interrupts.
  if (msg._type == EType::OnUsedItem || msg.As<Msg::OnDamaged>()._target == _player) Go(EPlayerState::Idle);
}

bool PlayerState_CreatePortal::CancelCheck() {
  if (_player->HeldDirection() != 0)
    Go(EPlayerState::Walk);
  else if (_player->_isClickedInteraction)
    Go(EPlayerState::Idle);
  // Also true if an event has ended the state since the last frame, so the routine stops then too.
  return !IsCurrent();
}

// Who leaves a run that is not over has to concentrate first.
bool PlayerState_CreatePortal::NeedsChannel() const {
  constexpr int32_t kLastRoomOfBossRush = 3;
  const DungeonInfo& run = DungeonInfo::Instance();
  const bool is_perfect = DungeonClearManager::Instance() && DungeonClearManager::Instance()->GetIsPerfect();
  if (run._dungeonEndType == EDungeonEndType::None) return false;
  if (run._dungeonType != EDungeonType::BossRush) return !is_perfect;
  const bool ends_by_clearing =
      run._dungeonEndType == EDungeonEndType::Instance || run._dungeonEndType == EDungeonEndType::Endress;
  // A boss rush in room 2 that is not perfect needs the wait; the same run in room 3 does not.
  // Elsewhere a perfect clear skips it only if the end type is one of the two above.
  return !(ends_by_clearing && is_perfect) && _player->pRoomID() != kLastRoomOfBossRush;
}

// Concentrating is over as soon as any of the game's time has passed.
Task<> PlayerState_CreatePortal::CoUpdate() {
  _player->PlayAnim(ECharacterAnimType::Idle);
  Handler::Broadcast(Msg::ShowActionProgress());
  const bool needs_channel = NeedsChannel();
  while (needs_channel && _progress < 1) {
    // While the game stands still the frame time is 0 and the loop keeps waiting. Even when time
    // passes, one more frame goes by in which the player can cancel.
    if (FrameTime() > 0) _progress = 1;
    co_await NextFrame();
    if (CancelCheck()) co_return;
  }
  co_await CoOpen();
}

Task<> PlayerState_CreatePortal::CoOpen() {
  Handler::Broadcast(Msg::HideActionProgress());
  MapObjectManager* objects = MapObjectManager::Instance();
  if (!objects) co_return Go(EPlayerState::Idle);
  // The portal has to be there before the state changes, because Interaction looks for what the
  // hero touches as soon as it is entered.
  co_await objects->SpawnPortal(_player->pRoomID(), object().Position());
  _sound = co_await GameSoundManager::Instance().PlaySFXWithTable(sound::Portal_Create, {});
  Go(EPlayerState::Interaction);
}

// ---- EnterPortal ----

void PlayerState_EnterPortal::Enter(const StateParameters& parameters) {
  GameSoundManager::Instance().PlaySFXWithTableNoTask(sound::Portal_Enter);
  _player->ShowEffectWithoutReturn(prefab::Effect_Portal_Enter, ECharBoneType::None, false);
  _pull.Begin(object());
  if (Pet* pet = _player->pPet()) pet->DoEnterPotal();

  switch (parameters.Get<EndType>(0)) {
    // Leaving at once runs Exit, which undoes the pull that has just begun.
    case EndType::None: return Go(EPlayerState::Idle);
    case EndType::Clear: return Handler::Broadcast(Msg::OnClearDungeon());
    case EndType::GiveUp: return Handler::Broadcast(Msg::OnGiveUpDungeon());
    case EndType::ForceGotoVillage:
      engine().scheduler.CallLater(
          this, 1, [] { SceneController::LoadScene("WorldRegion"); }, 0, true);
  }
}

void PlayerState_EnterPortal::Exit() {
  // The hero gets its height and size back however the state ends.
  _pull.Undo(object());
  if (Pet* pet = _player->pPet()) pet->LeavePortal();
  HeroState::Exit();
}
