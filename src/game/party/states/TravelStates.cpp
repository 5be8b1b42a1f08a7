/*
 * Takes an avatar into another room, through a door or by a warp. `Enter` checks the destination
 * and starts a coroutine that moves the figure, and `ChangeNextState` then picks what follows. For
 * a door, `_targetPos` and `_linkedRoomID` carry the destination to `Exit`, which completes the
 * move even if the animation was skipped or interrupted. A warp changes place and room within its
 * coroutine.
 */
#include "game/party/states/TravelStates.h"

#include "core/Messages.h"
#include "data/GlobalDefines.h"
#include "engine/skeleton/SkeletonRenderer.h"
#include "game/map/Map.h"
#include "game/map/MapRoom.h"
#include "game/map/objects/Door.h"
#include "game/party/avatars/NetPlayer.h"

using namespace engine;

// ---- Door ----

void NetPlayerState_Door::Enter(const StateParameters& parameters) {
  const auto door = parameters.Get<Ref<Door>>(0);
  // The default for the early returns below: `Exit` then puts the avatar back where it stood.
  _targetPos = _netPlayer->GetPosV2();
  const MapRoom* from = Room();
  const MapRoom* to = from ? Map::Instance()->GetRoom(door->pLinkedRoomID()) : nullptr;
  if (!to) return ChangeNextState();
  _linkedRoomID = to->pID();
  ObserverSystem::Handler::Broadcast(
      ObserverSystem::Msg::OnChangeStartedNetPlayerMapRoom(_netPlayer, from->pID(), to->pID()));

  const EDoorMoveType way = door->pTableInfo()->_door_move_type;
  // Between different depths, or by a way beyond `Jump`, nothing is animated: `Exit` changes the
  // room and keeps the position.
  if (from->pDepth() != to->pDepth() || way > EDoorMoveType::Jump) return ChangeNextState();
  const Vec2 cell = Map::Instance()->GetPos(to->pID(), door->pLinkedCellID());
  // Keeps its x if that lies within the linked cell, else takes the nearest edge: with a centre of
  // 10 and a half width of 1, an x of 12 becomes 11.
  _targetPos = {std::clamp(X(), cell.x - MapRoom::CELL_HALF_WIDTH, cell.x + MapRoom::CELL_HALF_WIDTH), cell.y};
  StartRoutine(way <= EDoorMoveType::Door ? CoFade() : CoClimb(way == EDoorMoveType::Jump));
}

void NetPlayerState_Door::Exit() {
  // Brightens the figure again in case the fade was interrupted.
  Passage::Light(_netPlayer->pAnimator());
  _netPlayer->PlayAnim(ECharacterAnimType::Idle, true);
  _netPlayer->SetPos(_targetPos);
  // Emptied as it is read, so that a later door without a destination cannot reuse this room.
  if (const auto room = std::exchange(_linkedRoomID, std::nullopt)) _netPlayer->SetMapRoom(*room);
  NetPlayerState::Exit();
}

Task<> NetPlayerState_Door::CoFade() {
  _netPlayer->PlayAnim(ECharacterAnimType::Idle, true);
  const Passage::Progress travel = [this](float) { _netPlayer->SetPos(_targetPos); };
  co_await Passage::ThroughTheDark({}, _netPlayer->pAnimator(), travel);
  ChangeNextState();
}

// A jump is moved on by hand, as the game's time may stand still.
Task<> NetPlayerState_Door::CoClimb(bool jumps) {
  constexpr float kTakeOff = 0.6f;
  const auto animate = [this, jumps](float seconds) {
    if (SkeletonRenderer* figure = _netPlayer->pAnimator(); figure && jumps) figure->skeleton().Advance(seconds);
  };
  _netPlayer->PlayAnim(jumps ? ECharacterAnimType::JumpUp : ECharacterAnimType::Walk, true);
  // Skips the first 0.6 seconds of the jump's animation; a walking figure is not advanced by hand.
  animate(kTakeOff);

  const float start_y = _netPlayer->GetPosV2().y;
  const Passage::Progress climb = [&](float part) {
    animate(engine().clock.real_frame_time);
    // The x is taken over at once and only the height is blended: from 0 to 4, a part of 0.25
    // gives 1.
    _netPlayer->SetPos(_targetPos.x, Mix(start_y, _targetPos.y, part));
  };
  co_await Passage::Over({}, GlobalDefines::_doorTime, climb);
  ChangeNextState();
}

void NetPlayerState_Door::ChangeNextState() {
  // The hit points count only during net play; otherwise the avatar recovers even at 0.
  NetPlayerClient::pIsNetPlaying() && _netPlayer->pStatus()._hp == 0 ? Go(EPlayerState::Die) : Recover();
}

// ---- Warp ----

void NetPlayerState_Warp::Enter(const StateParameters& parameters) {
  const auto roomID = parameters.Get<int32_t>(0);
  if (!Map::Instance() || !Map::Instance()->GetRoom(roomID)) return ChangeNextState();
  StartRoutine(CoUpdate(roomID, {parameters.Get<float>(1), parameters.Get<float>(2)}));
}

void NetPlayerState_Warp::Exit() {
  NetPlayerState::Exit();
  Passage::Light(_netPlayer->pAnimator());
}

// Takes its arguments by value, as they must last in the coroutine after `Enter` has returned;
// `travel` refers to them there.
Task<> NetPlayerState_Warp::CoUpdate(int32_t roomID, Vec2 targetPos) {
  const Passage::Progress travel = [&](float part) {
    _netPlayer->SetPos(targetPos);
    // The position is set at every call, but the room changes only when the passage is complete.
    if (part == 1) _netPlayer->SetMapRoom(roomID);
  };
  co_await Passage::ThroughTheDark({}, _netPlayer->pAnimator(), travel);
  ChangeNextState();
}

void NetPlayerState_Warp::ChangeNextState() { _netPlayer->pStatus()._hp == 0 ? Go(EPlayerState::Die) : Recover(); }
