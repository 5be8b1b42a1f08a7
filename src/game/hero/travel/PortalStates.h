#pragma once
#include "game/hero/states/HeroState.h"
#include "game/hero/travel/Passage.h"

namespace engine {
class AudioSource;
}

// Opens the exit portal where the hero stands, and goes on to use it. A step, a blow or an item stops that.
class PlayerState_CreatePortal final : public HeroState {
 public:
  void Enter(const StateParameters&) override;
  void Exit() override;
  void OnEvent(const ObserverSystem::Msg::Base& msg) override;
  float pProgress() const { return _progress; }

 private:
  engine::Task<> CoUpdate();
  engine::Task<> CoOpen();
  // Leaves the state if the player wants something else; true if so.
  bool CancelCheck();
  bool NeedsChannel() const;

  float _progress = 0;
  engine::Ref<engine::AudioSource> _sound;
};

// Lets the hero and its pet vanish into the portal, and tells the mode how the run ends. Entered with (EndType).
class PlayerState_EnterPortal final : public HeroState {
 public:
  using EndType = EPortalEndType;

  void Enter(const StateParameters& parameters) override;
  void Exit() override;

 private:
  PortalPull _pull;
};
