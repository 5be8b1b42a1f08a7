/*
 * Moves decorations along with the camera, shifts sorting orders and gives falling coins their
 * sound. RoomScroller works by differences: enabling it sets a starting place and a reference
 * position, and each late frame adds the camera's way since then, times the ratio.
 */
#include "game/map/RoomScenery.h"

#include "app/camera/CameraManager.h"
#include "app/sound/GameSoundManager.h"
#include "engine/graphics/ParticleSystem.h"
#include "enums/Resource.h"

using namespace engine;

namespace Duskmere {
REGISTER_COMPONENT(RoomInfo);
}
REGISTER_COMPONENT(RoomScroller);

// ---- RoomScroller ----

void RoomScroller::OnCreated() { _origin_local_position = object().LocalPosition(); }

void RoomScroller::OnEnabled() {
  // Starts from the authored place, or the shifts of earlier times would add up.
  object().SetLocalPosition(_origin_local_position);
  const CameraManager* cameras = CameraManager::Instance();
  if (!cameras) return;
  _camTrans = &cameras->pMainCamera().object();
  // With the parent at x = 10, the camera at 14 and a ratio of 0.5, the first update shifts the
  // decoration by 2. Measured from the camera itself, it shifts by 0.
  _last_cam_position = (_seen_from_parent ? *object().Parent() : *_camTrans).Position();
  UpdatePosition();
}

void RoomScroller::pIsStop(bool stop) {
  _isStop = stop;
  // What the camera travels during a pause is dropped, so the decoration does not jump afterwards.
  if (_camTrans) _last_cam_position = _camTrans->Position();
}

void RoomScroller::UpdatePosition() {
  if (!_camTrans) return;
  const Vec3 camera = _camTrans->Position();
  const Vec3 moved = camera - std::exchange(_last_cam_position, camera);
  const Vec3 way(_fixed_x ? 0 : moved.x, _fixed_y ? 0 : moved.y);
  if (way != Vec3()) object().SetLocalPosition(object().LocalPosition() + way * _scroll_ratio);
}

void RoomScroller::OnLateFrame() {
  if (!_isStop && _scroll_ratio != 0) UpdatePosition();
}

// ---- SpriteSortingOrderHelper ----

SpriteSortingOrderHelper& SpriteSortingOrderHelper::Need(SceneObject& object) {
  auto* helper = object.GetComponent<SpriteSortingOrderHelper>();
  return helper ? *helper : object.AddComponent<SpriteSortingOrderHelper>();
}

void SpriteSortingOrderHelper::SetOrderOffset(int32_t offset) {
  Renderer* renderer = GetComponent<Renderer>();
  if (!renderer) return;
  // Only the first call stores the order. From 5, offsets of 2 and then 3 give 7 and then 8, not
  // 10.
  if (!_sorting_order_origin) _sorting_order_origin = renderer->sorting_order;
  renderer->sorting_order = *_sorting_order_origin + offset;
}

namespace {

// Lets the coins of its particle system clink when they touch the floor.
class CollectingGold final : public Component {
 public:
  void OnCreated() override {
    if (auto* coins = GetComponent<ParticleSystem>())
      coins->on_floor = [] { GameSoundManager::Instance().PlaySFXWithTableNoTask(sound::InGame_CoinDrop); };
  }
};
REGISTER_COMPONENT(CollectingGold);

}  // namespace
