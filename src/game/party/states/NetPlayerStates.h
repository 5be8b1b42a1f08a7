#pragma once
#include "game/hero/states/HeroState.h"
#include "game/hero/travel/Passage.h"

class NetPlayer;

// A state of a room member's avatar. None of them decides or reports anything: each plays back what it was told.
class NetPlayerState : public HeroState {
 public:
  void OnInited() override;

 protected:
  // Puts it among the avatars, in front of the monsters.
  void TakePlaceAmongAvatars();

  NetPlayer* _netPlayer = nullptr;  // on the same object
};

// Dresses the avatar and gives it its plate. That goes on in any other state, and always ends in `Idle`. Entered with
// (std::string name, std::shared_ptr<DBStat>, std::vector<int32_t> customizing keys, int skin item).
class NetPlayerState_Enter final : public NetPlayerState {
 public:
  void Enter(const StateParameters& parameters) override;

 private:
  engine::Task<> CoDress(int32_t itemSkinKey);
};

class NetPlayerState_Idle final : public NetPlayerState {
 public:
  void Enter(const StateParameters&) override;
};

// Walks after its player: faster when it is behind, slower when it is ahead. The avatar enters and leaves this state.
class NetPlayerState_Move final : public NetPlayerState {
 public:
  void Enter(const StateParameters&) override;
  void Tick() override;
  void Exit() override;
  // With a `direction` of 0 it goes no further than `x`.
  void Synchronize(float x, int32_t direction, float moveSpeed);

 private:
  float _targetX = 0, _moveSpeed = 0;
  int32_t _direction = 0;
};

class NetPlayerState_Waiting final : public NetPlayerState {};

// Lies there until it is revived.
class NetPlayerState_Die : public NetPlayerState {
 public:
  void Enter(const StateParameters&) override;
};

// Vanishes into the portal, for good: no other state gives it its size back.
class NetPlayerState_EnterPortal final : public NetPlayerState {
 public:
  void Enter(const StateParameters&) override;

 private:
  PortalPull _pull;
};
