/*
 * Controls particle systems from outside, by advancing, playing or stopping them. One component
 * adds the time that a slowed clock withholds; the other runs a routine from enabling to disabling
 * that looks at the surface again and again.
 */
#include "core/spare/Particles.h"

#include "engine/core/Engine.h"
#include "engine/graphics/ParticleSystem.h"

using engine::ParticleSystem;

REGISTER_COMPONENT(UnscaledTimeParticle);
REGISTER_COMPONENT(WeaponEffectHelper);
REGISTER_COMPONENT(ParticleSystemScaler);

void UnscaledTimeParticle::ListFields(engine::FieldList& fields) {
  fields.Add("find_each_frame", _findParticleOnUpdate);
}
void UnscaledTimeParticle::Find() {
  const auto found = object().GetComponentsInChildren<ParticleSystem>(true);
  _particles.assign(found.begin(), found.end());
}
void UnscaledTimeParticle::OnFrame() {
  const engine::Clock& clock = engine().clock;
  if (clock.time_scale >= 1) return;
  if (_findParticleOnUpdate) Find();
  // Adds just the missing share: a real frame of 0.02 at scale 0.25 gives 0.015, and at scale 0
  // the whole 0.02. An entry may have become empty since Find.
  for (const auto& system : _particles)
    if (system) system->Advance(clock.real_frame_time * (1 - clock.time_scale), false);
}

void WeaponEffectHelper::OnCreated() {
  _particleSystem = GetComponent<ParticleSystem>();
  if (!_particleSystem) return;
  _particleSystem->plays = false;
  _particleSystem->stays = true;  // the weapon may come back
}
void WeaponEffectHelper::OnEnabled() {
  // Otherwise a second routine could run beside the first.
  StopRoutines();
  if (_particleSystem) StartRoutine(CoUpdateEffect(_particleSystem));
}
void WeaponEffectHelper::OnDisabled() {
  StopRoutines();
  if (_particleSystem) _particleSystem->Play(false);
}
engine::Task<> WeaponEffectHelper::CoUpdateEffect(engine::Ref<ParticleSystem> system) {
  if (system->shape != engine::ParticleShape::Surface) {
    system->Play(false);
    co_return;
  }
  // Checked after each wait, as the system may be gone by then.
  for (; system; co_await engine::Seconds(0.1)) {
    if (system->surface && system->surface->Bounds().width > 0)
      system->Play(false);
    else
      system->Stop(false);
  }
}
