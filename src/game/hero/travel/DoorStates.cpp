/*
 * Takes the hero through a door into the linked room while the game's time is held. Enter notes
 * both rooms, announces the start and picks a way: the map's depth animation if the depths differ,
 * otherwise a routine that fades or climbs. Both ways end in ArriveBehindDoor, which changes the
 * room and lets time run, and then ChangeNextState, which announces the end and frees the hero.
 * The hold must not outlast the state, so Exit releases it too.
 */
#include "game/hero/travel/DoorStates.h"

#include "app/camera/CameraManager.h"
#include "app/sound/GameSoundManager.h"
#include "core/Messages.h"
#include "core/time/TimeScaler.h"
#include "data/GlobalDefines.h"
#include "engine/skeleton/SkeletonRenderer.h"
#include "game/dungeon/DungeonClearManager.h"
#include "game/dungeon/DungeonInfo.h"
#include "game/hero/Player.h"
#include "game/hero/travel/Passage.h"
#include "game/map/Map.h"
#include "game/map/MapRoom.h"
#include "game/map/objects/Door.h"
#include "game/party/Together.h"

using namespace engine;
using ObserverSystem::Handler;
namespace Msg = ObserverSystem::Msg;

static void HoldTimeAtDoor(bool hold) {
  constexpr auto kOwner = TimeScaler::EPauseOwnerType::Door;
  if (TimeScaler* time = TimeScaler::Instance()) hold ? time->Pause(kOwner) : time->Resume(kOwner);
}

static void LookLevel(float seconds) {
  if (CameraManager* cameras = CameraManager::Instance()) cameras->ViewStandardStairs(seconds);
}

void PlayerState_AskBossDoor::Enter(const StateParameters& parameters) {
  Go(EPlayerState::Door, parameters.Get<Ref<Door>>(0));
}

void PlayerState_Door::Enter(const StateParameters& parameters) {
  const auto door = parameters.Get<Ref<Door>>(0);
  const MapRoom* from = Room();
  // Each refusal comes before the time is held and the start announced, so no listener waits for
  // an end that never comes.
  if (!door || !from) return Go(EPlayerState::Idle);
  _player->PlayAnim(ECharacterAnimType::Idle);
  if (from->pIsLastRoom() && door->pLinkedRoomID() == -1) return Handler::Broadcast(Msg::OnEscapeLastRoom());
  const MapRoom* to = Map::Instance()->GetRoom(door->pLinkedRoomID());
  if (!to) return Go(EPlayerState::Idle);

  // Kept as members because the passage lasts many frames and its later steps need both ids.
  _from = from->pID();
  _to = to->pID();
  if (_player->_skinInfo && _player->_skinInfo->__is_sound_walk && door->pTableInfo()->_sound != sound{})
    GameSoundManager::Instance().PlaySFXWithTableNoTask(door->pTableInfo()->_sound);
  Handler::Broadcast(Msg::OnChangeStartedPlayerMapRoom(_from, _to));
  HoldTimeAtDoor(true);
  if (from->pDepth() == to->pDepth())
    StartRoutine(CoPassOnSameDepth(door));
  else
    Map::Instance()->DepthAnimation(_from, _to, Bind(this, &PlayerState_Door::OnDepthPassed));
}

void PlayerState_Door::Exit() {
  HoldTimeAtDoor(false);
  _player->_isClickedInteraction = false;
  Passage::Light(_player->pAnimator());
  HeroState::Exit();
}

// ---- Into another depth ----

void PlayerState_Door::OnDepthPassed() {
  // The hero still belongs to the old room here, and after ArriveBehindDoor to the new one, so the
  // same test first means leaving a boss and then meeting one.
  if (Room() && Room()->pIsBoss()) Handler::Broadcast(Msg::OnBossRoomExit());
  ArriveBehindDoor();
  if (!Together::IsOn() && Room() && Room()->pIsBoss()) {
    Handler::Broadcast(Msg::OnBossRoomEnter());
    DungeonClearManager* score = DungeonClearManager::Instance();
    if (score && DungeonInfo::Instance()._dungeonEndType == EDungeonEndType::Raid1) score->StartRaidTimer();
  }
  ChangeNextState();
}

// ---- Up or down ----

Task<> PlayerState_Door::CoPassOnSameDepth(Ref<Door> door) {
  Map::Instance()->Show(_from, 5);
  const Vec2 destination = Destination(*door);
  const EDoorMoveType way = door->pTableInfo()->_door_move_type;
  if (way == EDoorMoveType::None || way == EDoorMoveType::Door) co_await CoFade(destination);
  if (way == EDoorMoveType::Stair || way == EDoorMoveType::Jump)
    co_await CoClimb(destination, way == EDoorMoveType::Jump);
  ArriveBehindDoor();
  ChangeNextState();
}

// Straight up or down; but a party comes out together, within the door's cell.
Vec2 PlayerState_Door::Destination(const Door& door) const {
  const Vec2 cell = Map::Instance()->GetPos(_to, door.pLinkedCellID());
  if (!Together::IsOn()) return {X(), cell.y};
  // Were the half width 2 and the cell at x 10, a hero at 15 would come out at 12, and one at 9
  // would stay at 9.
  const float x = std::clamp(X(), cell.x - MapRoom::CELL_HALF_WIDTH, cell.x + MapRoom::CELL_HALF_WIDTH);
  Together::Tell(&RoomSender::AddPacket_Player_SetPositionX, _player->pClientID(), x);
  return {x, cell.y};
}

Task<> PlayerState_Door::CoFade(Vec2 destination) {
  const Vec2 start = _player->GetPosV2();
  const Passage::Progress travel = [&](float part) {
    if (part == 0) LookLevel(GlobalDefines::_doorTime / 2);
    _player->SetPos(Mix(start, destination, part));
    Follow();
  };
  co_await Passage::ThroughTheDark({}, _player->pAnimator(), travel);
}

// The skeleton is moved on by hand, as the game's time stands still.
Task<> PlayerState_Door::CoClimb(Vec2 destination, bool jumps) {
  constexpr float kTakeOff = 0.6f, kStairPace = 1.3f;
  const auto animate = [this](float seconds) {
    if (SkeletonRenderer* figure = _player->pAnimator()) figure->skeleton().Advance(seconds);
  };
  _player->PlayAnim(jumps ? ECharacterAnimType::JumpUp : ECharacterAnimType::Walk);
  // The jump animation starts 0.6 seconds in, as the hero rises from the very start of the climb.
  if (jumps) animate(kTakeOff);
  LookLevel(GlobalDefines::_doorTime);

  const float start_y = _player->GetPosV2().y;
  const Passage::Progress climb = [&](float part) {
    const Clock& clock = engine().clock;
    // Walking gets just the share of time that the game withholds: a frame of 0.02 seconds adds
    // 0.026 at time scale 0, 0.013 at 0.5 and nothing at 1.
    animate(jumps ? clock.real_frame_time : clock.real_frame_time * (1 - clock.time_scale) * kStairPace);
    // Only the height is blended; x is the destination's from the first step on.
    _player->SetPos(destination.x, Mix(start_y, destination.y, part));
    Follow();
  };
  co_await Passage::Over({}, GlobalDefines::_doorTime, climb);
  _player->PlayAnim(ECharacterAnimType::Idle);
}

// ---- On the other side ----

void PlayerState_Door::ArriveBehindDoor() {
  _player->SetMapRoom(_to);
  Map::Instance()->Show(_to, 2);
  // Time runs again before the end is announced; Exit repeats this for a passage that is broken
  // off.
  HoldTimeAtDoor(false);
}

void PlayerState_Door::ChangeNextState() {
  Handler::Broadcast(Msg::OnChangeEndedPlayerMapRoom(_from, _to));
  if (!IsCurrent()) return;  // a boss's entrance has made the hero wait, or it has died
  // In a party a hero with 0 HP falls on arrival; otherwise Recover looks whether a controlling
  // buff still holds it.
  Together::IsOn() && _player->pStatus()._hp == 0 ? Go(EPlayerState::Die) : Recover();
}
