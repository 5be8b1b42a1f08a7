#pragma once
#include "engine/graphics/Light.h"
#include "engine/tween/Tween.h"

class Hero;

// Lets the player watch another member of the party: the view glides there and stays on it, and a light of its own
// takes the place of the hero's. Its object is inactive while it does not follow.
class NetPlayerFollower final : public engine::Component {
 public:
  void StartFollow();
  void StopFollow();

  void OnCreated() override;

 private:
  void LightUp();
  Hero* Target();
  engine::Task<> CoFollow();

  size_t _followNetPlayerIndex = 0;  // among the avatars; one beyond the last is the local hero
  engine::Ref<engine::Light> _light_player, _light_follow;
  engine::Tween _sequence;  // the pulse of its light
};
