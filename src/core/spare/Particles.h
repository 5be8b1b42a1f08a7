#pragma once
#include "engine/core/Component.h"

namespace engine {
class ParticleSystem;
}

// Lets the particles of its object and all below go on at their own speed while the game is slowed or paused.
class UnscaledTimeParticle final : public engine::Component {
 public:
  bool _findParticleOnUpdate = false;  // for effects whose parts come and go
  void OnCreated() override { Find(); }
  void OnFrame() override;
  void ListFields(engine::FieldList& fields) override;

 private:
  void Find();
  std::vector<engine::Ref<engine::ParticleSystem>> _particles;
};

// Plays the particles on a weapon's surface while there is a weapon to see.
class WeaponEffectHelper final : public engine::Component {
 public:
  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  engine::Task<> CoUpdateEffect(engine::Ref<engine::ParticleSystem> system);
  engine::Ref<engine::ParticleSystem> _particleSystem;
};

// Found on old effects; it does nothing.
class ParticleSystemScaler final : public engine::Component {};
