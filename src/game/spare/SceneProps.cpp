/*
 * Holds three small scene components that work apart from one another. The water runs on a timed
 * routine, the sight markers are checked twice a second against the room's walls, and the lit
 * effect compares its place with the camera's at each fixed step.
 */
#include "game/spare/SceneProps.h"

#include "app/camera/CameraManager.h"
#include "data/lookups/DungeonIds.h"
#include "engine/graphics/Renderer.h"
#include "game/dungeon/DungeonInfo.h"

using namespace engine;

REGISTER_COMPONENT(FurnaceWater);
REGISTER_COMPONENT(SightMarker);
REGISTER_COMPONENT(Trigger_LitEffect);

// ---- FurnaceWater ----

void FurnaceWater::Clip(float hidden) {
  if (auto* water = GetComponent<Renderer>()) water->material.clip_bottom = hidden;
}

Task<> FurnaceWater::CoCycle() {
  const auto clip = [this](float hidden) { Clip(hidden); };
  co_await Seconds(7.5);
  for (;;) {
    // Counted from the start of a lap, the water rises from 0 to 1 s, stands until 43 s and has
    // drained by 45 s. The drain must end before the lap does at 60 s, or two tweens would set the
    // clip at once.
    TweenValue<float>(this, 1, 0, 1, clip);
    TweenValue<float>(this, 0, 1, 2, clip).Delay(43);
    co_await Seconds(60);
  }
}

// ---- SightMarker ----

void SightMarker::InitSightMarker(float sight, float roomMinX, float roomMaxX) {
  this->roomMinX = roomMinX, this->roomMaxX = roomMaxX;
  const float sightDistance = sight + 0.2f;
  // A sight of 5 puts the first marker at -5.2 and, as the sign flips, the second at 5.2.
  float x = -sightDistance;
  for (const Ref<SceneObject>& marker : _marker) {
    marker->SetLocalPosition({x, marker->LocalPosition().y});
    x = -x;
  }
  if (IsRunning()) OnEnabled();
}

void SightMarker::OnEnabled() {
  // InitSightMarker calls this again on a running object, so the old routine has to go or two
  // would tick.
  StopRoutines();
  // CoTick reads markers 0 and 1 without a test, hence exactly two.
  if (_marker.size() == 2) StartRoutine(CoTick());
}

Task<> SightMarker::CoTick() {
  for (;;) {
    co_await RealSeconds(0.5);
    const int32_t dungeon = DungeonInfo::Instance()._dungeonID;
    // An id of 0 does not count as a place outside the dungeons, so the ticking goes on.
    if (dungeon != 0 && dungeon < kFirstDungeonId) co_return object().SetActive(false);
    _marker[0]->SetActive(_marker[0]->Position().x >= roomMinX);
    _marker[1]->SetActive(_marker[1]->Position().x <= roomMaxX);
  }
}

// ---- Trigger_LitEffect ----

void Trigger_LitEffect::OnStarted() {
  const Renderer* own = GetComponent<Renderer>();
  _is_lit = own && own->material.lit;
  // Brings the renderers in line with the flag, because OnFixedStep acts only when the flag has to
  // change.
  if (_is_lit) Enable(_enableObj);
}

void Trigger_LitEffect::OnFixedStep() {
  const CameraManager* cameras = CameraManager::Instance();
  if (!_is_lit || !cameras) return;
  const Vec3 way = cameras->object().Position() - object().Position();
  // The limit itself is too far: a way of (3, 0, 4) has length 5 and is not near.
  const bool is_near = way.Length() < 5 || way.z == 0;
  if (is_near != _enableObj) Enable(is_near);
}

void Trigger_LitEffect::Enable(bool enable) {
  _enableObj = enable;
  for (Renderer* renderer : object().GetComponentsInChildren<Renderer>(true)) renderer->SetEnabled(enable);
}
