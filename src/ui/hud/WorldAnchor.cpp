/*
 * Turns a place in the world into a place on the HUD for the widgets that hang over it. Place
 * first rules out targets that are missing, inactive or out of view, then projects a bone or the
 * object's own position.
 */
#include "ui/hud/WorldAnchor.h"

#include "app/camera/CameraManager.h"
#include "engine/skeleton/SkeletonRenderer.h"
#include "game/combat/Character.h"
#include "ui/framework/UIManager.h"

WorldAnchor::WorldAnchor(engine::SkeletonRenderer* skeleton)
    : _target(skeleton ? &skeleton->object() : nullptr), _skeleton(skeleton) {}

WorldAnchor::WorldAnchor(Character* character)
    : _target(character ? &character->object() : nullptr), _character(character) {}

bool WorldAnchor::Place(RectTransform& widget, std::string_view bone, Vec2 offset) const {
  const CameraManager* cameras = CameraManager::Instance();
  const RectTransform* screen = UIManager::HUDRootRectTransform();
  if (!cameras || !screen || !_target || !_target->IsActiveInScene()) return false;
  const engine::Camera& camera = cameras->pMainCamera();
  if (!camera.Shows(*_target)) return false;
  // Nothing that hangs over somebody is so wide that it reaches into the view from further away.
  constexpr engine::Rect kNearby{-0.5f, -0.5f, 2, 2};
  // Tested with the target's own position, before any bone is looked up.
  if (!kNearby.Contains(camera.WorldToViewport(_target->Position().xy()))) return false;

  const engine::SkeletonRenderer* figure = _character ? _character->pAnimator() : _skeleton.get();
  const Vec2 view = camera.WorldToViewport(figure ? figure->BoneInWorld(bone) : _target->Position().xy());
  // The viewport's middle becomes zero: at 0.75 across a screen 1000 wide, x is 250 plus the
  // offset.
  const Vec2 place = (view - Vec2{0.5f, 0.5f}) * screen->Size() + offset;
  if (place != widget.AnchoredPosition()) widget.SetAnchoredPosition(place);
  return true;
}
