#pragma once
#include "game/party/states/NetPlayerStates.h"

// How an avatar gets into another room. Both count real time, and leave it where it is if the map has no such room.

// Fades, climbs or jumps through a door. It arrives behind it also when it is stopped on the way. Entered with
// (Ref<Door>).
class NetPlayerState_Door final : public NetPlayerState {
 public:
  void Enter(const StateParameters& parameters) override;
  void Exit() override;

 private:
  engine::Task<> CoFade();
  engine::Task<> CoClimb(bool jumps);
  void ChangeNextState();

  std::optional<int32_t> _linkedRoomID;
  engine::Vec2 _targetPos;
};

// Fades away, and back at another place. Entered with (int room, float x, float y).
class NetPlayerState_Warp final : public NetPlayerState {
 public:
  void Enter(const StateParameters& parameters) override;
  void Exit() override;

 private:
  engine::Task<> CoUpdate(int32_t roomID, engine::Vec2 targetPos);
  void ChangeNextState();
};
