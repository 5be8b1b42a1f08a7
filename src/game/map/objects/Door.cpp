/*
 * Shows a door's bars and lock as its flags say, and keeps a portal open for ten seconds.
 */
#include "game/map/objects/Door.h"

#include "engine/graphics/ParticleSystem.h"

using namespace engine;

// ---- Door ----

void Door::OnLookLoaded() {
  for (const SceneObject* bar : {Part("Stop"), Part("Lock")}) {
    if (!bar) continue;
    // Particles keep the order they came with.
    for (Renderer* renderer : bar->GetComponentsInChildren<Renderer>(true))
      if (!dynamic_cast<ParticleSystem*>(renderer)) renderer->sorting_order = 1;
  }
  // Clears flags and parts together, as a former life may have left them set.
  Stop(false);
  Lock(false);
}

void Door::Stop(bool isStop) { ShowPart("Stop", _isStop = isStop); }
void Door::Lock(bool isLock) { ShowPart("Lock", _isLock = isLock); }

// ---- PortalObject ----

void PortalObject::Init(int32_t roomID, Vec3 position) {
  constexpr double kOpenSeconds = 10;
  _isOpen = true;
  PlaceFreely(roomID, position);
  CallLater("close", kOpenSeconds, [this] { Despawn(); });
}

// Its sparks and its light go with its look.
void PortalObject::Despawn() {
  // Cleared here, so an early despawn also counts as closed.
  _isOpen = false;
  MapObject::Despawn();
}
