/*
 * Moves the particle systems on by the real frame time while TimeScaler reports a pause owned by
 * Stiffen; in any other pause, or without a TimeScaler, it leaves them alone.
 */
#include "core/effects/UnscaledTimeParticle_InStiffen.h"

#include "core/time/TimeScaler.h"
#include "engine/core/Engine.h"
#include "engine/graphics/ParticleSystem.h"

REGISTER_COMPONENT(UnscaledTimeParticle_InStiffen);

void UnscaledTimeParticle_InStiffen::OnFrame() {
  const TimeScaler* scaler = TimeScaler::Instance();
  if (!scaler || !scaler->GetIsPause(TimeScaler::EPauseOwnerType::Stiffen)) return;
  for (engine::ParticleSystem* system : object().GetComponentsInChildren<engine::ParticleSystem>())
    system->Advance(engine().clock.real_frame_time, false);
}
