#pragma once
#include "engine/core/Component.h"

// Lets the particles of its object and all below go on at their own speed in the short freeze of a heavy hit.
class UnscaledTimeParticle_InStiffen final : public engine::Component {
 public:
  void OnFrame() override;
};
