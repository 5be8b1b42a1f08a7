/*
 * Moves and zooms the view of the game. Motion is split over three levels so that the parts do not
 * disturb each other: the manager's own object follows the player, the container below it shakes,
 * and the main camera shifts within that for close-ups and stairs. `_cameraHeight_Harp` and
 * `_cameraWidth_Harp` are half the height and width of the unzoomed view; limits and zooming out
 * start from them, and zooms leave them alone. A second, black camera serves the transitions and
 * is kept at the place and size of the main one.
 */
#include "app/camera/CameraManager.h"

#include "core/EditorDebug.h"
#include "core/Handler.h"
#include "core/Messages.h"
#include "engine/audio/AudioSource.h"
#include "engine/graphics/Screen.h"
#include "engine/tween/Moves.h"
#include "engine/ui/Theme.h"
#include "game/hero/Player.h"
#include "game/map/Map.h"

using engine::Camera;
using engine::Ease;
using engine::SceneObject;
using engine::Vec2;

REGISTER_COMPONENT(CameraManager);
REGISTER_COMPONENT(PixelPerfactCameraSizer);

static constexpr float kUsualSize = 2.13f;
static constexpr float kReferenceAspect = 720.0f / 1280;
static constexpr float kNpcHeight = 0.5f, kNpcSeconds = 0.7f;
static constexpr float kDownStairs = -1.55f;
static constexpr float kDepthInView = 400;  // the map parks its other depths beyond that
static constexpr int kMiniMapLayer = 8;

void CameraManager::OnCreated() {
  Singleton::OnCreated();
  _cameraTransition = &object().AddComponent<engine::CameraTransition>();
  _container = &object().AddChild("Container");
  SceneObject& main = _container->AddChild("MainCamera");
  main.AddComponent<engine::AudioListener>();
  _main_camera = &main.AddComponent<Camera>();
  _black_camera = &_container->AddChild("BlackCamera").AddComponent<Camera>();
  // With no layers it draws nothing but its background.
  _black_camera->layers = 0;
  _main_camera->size = kUsualSize;
  _main_camera->near_clip = -kDepthInView;
  // All layers but the one of the mini map.
  _main_camera->layers = ~(1u << kMiniMapLayer);
  _main_camera->background = engine().Get<engine::Theme>().GetColor("night-deep");
  // Needs both cameras, since it sets the size of each.
  SetOrthographicSize(kUsualSize);
  ShowMainCamera(true);
}

// A screen narrower than the reference gets a taller view, so that all show the same width of the world.
void CameraManager::FitScreen() {
  // A screen of 720 x 1600 has the aspect 0.45, so `ratio` is 0.5625 / 0.45 = 1.25 and a size of
  // 2.13 becomes 2.6625. Half the width is then about 1.2, as on the reference screen.
  const Vec2 screen = engine().Get<engine::Screen>().Size();
  if (std::exchange(_screen, screen) == screen) return;
  const float ratio = kReferenceAspect / (screen.x / screen.y);
  // Relative to the last ratio, so sizes set meanwhile are kept in proportion. Back at 720 x 1280
  // the growth is 1 / 1.25 = 0.8, which undoes the example above.
  const float growth = std::max(ratio, 1.0f) / _ratio;
  _ratio = std::max(ratio, 1.0f);
  _ratio_width = std::min(ratio, 1.0f);
  for (float* size : {&_main_camera->size, &_black_camera->size, &_cameraHeight_Harp}) *size *= growth;
  _cameraWidth_Harp = _cameraHeight_Harp * _main_camera->Aspect();
}

// `size` is meant for the reference screen; the ratio of the real one is applied here.
void CameraManager::SetOrthographicSize(float size) {
  _main_camera->size = _black_camera->size = _cameraHeight_Harp = _ratio * size;
  _cameraWidth_Harp = _cameraHeight_Harp * _main_camera->Aspect();
}

// ---- Moves ----

void CameraManager::FollowPlayer(bool isAnimation, float animTime) {
  const Player* player = Player::Instance();
  if (!player) return EditorDebug::LogWarning("the camera has nobody to follow");
  Move(player->GetPosV2() + Vec2{0, _addY}, isAnimation, animTime);
}

void CameraManager::FollowPlayer_PosX(bool isAnimation, float animTime) {
  const Player* player = Player::Instance();
  if (!player) return EditorDebug::LogWarning("the camera has nobody to follow");
  // Keeps the height at which the camera is now.
  Move({player->GetPosV2().x, object().Position().y}, isAnimation, animTime);
}

void CameraManager::Move(Vec2 pos, bool isAnimation, float animTime) {
  if (const Map* map = Map::Instance(); map && _isInMapArea) {
    // On a wide screen the map may end within the view, as far as the view is wider than usual.
    const float margin = (1 - _ratio_width) * _cameraWidth_Harp;
    pos.x = std::max(pos.x, map->pMapRect().x - margin + _cameraWidth_Harp);
    pos.x = std::min(pos.x, map->pMapRect().Right() + margin - _cameraWidth_Harp);
  }
  if (isAnimation) {
    MoveTo(object(), pos, animTime);
  } else {
    object().SetPosition(pos);
  }
  // Sent at once, so with an animation it tells of the start of the move and not of the arrival.
  ObserverSystem::Handler::Broadcast(ObserverSystem::Msg::OnCameraMoved());
}

// ---- Zooms ----

void CameraManager::Zoom(float size, float duration, float delay) {
  // `size` already includes the ratio. The black camera follows only at the end, to match in the
  // next transition.
  TweenTo(*_main_camera, &Camera::size, size, duration).With(Ease::OutQuart).Delay(delay).OnEnd(Bind(this, [this] {
    _black_camera->size = _main_camera->size;
  }));
}

// With a ratio of 1.25, a size of 1.6 becomes 2.
void CameraManager::ZoomIn(float size, float duration) { Zoom(_ratio * size, duration); }

void CameraManager::ZoomOut(float duration, float custom_start_size, float delay) {
  // Applied at once, even before a delay, and taken as it is. With 0 the zoom starts from the
  // present size.
  if (custom_start_size != 0) _main_camera->size = custom_start_size;
  Zoom(_cameraHeight_Harp, duration, delay);
}

void CameraManager::MoveMainCamera(Vec2 offset) {
  LocalMoveXTo(_main_camera->object(), offset.x, kNpcSeconds).With(Ease::OutQuart);
  LocalMoveYTo(_main_camera->object(), offset.y, kNpcSeconds).With(Ease::OutQuart);
}

// At the end of a map the hero is not in the middle of the view. A close-up goes after the hero as far as it can
// without leaving that view.
float CameraManager::WayToPlayer(float size) const {
  const Player* player = Player::Instance();
  // If half the width is 1.2 and the close-up shows 0.7, the camera may shift by 0.5 to either
  // side. A close-up wider than the usual view gets no room, which also keeps the limits of the
  // clamp in order.
  const float room = std::max(_cameraWidth_Harp - _ratio * size * _main_camera->Aspect(), 0.0f);
  return player ? std::clamp(player->GetPosV2().x - object().Position().x, -room, room) : 0;
}

void CameraManager::ZoomInForNpcMenu(float size, float duration) {
  ZoomIn(size, duration);
  MoveMainCamera({WayToPlayer(size), kNpcHeight});
}

void CameraManager::ZoomOutForNpcMenu(float duration, float custom_start_size, float delay) {
  ZoomOut(duration, custom_start_size, delay);
  MoveMainCamera({0, 0});
}

void CameraManager::Shake(float duration, float strength) {
  // A container away from its origin is still shaking, and a new shake from there would take the
  // wrong place for its middle. So the running one goes on and this call is dropped.
  if (_container->LocalPosition() != engine::Vec3()) return;
  _shake_tween.Kill();
  _shake_tween = ShakePosition(*_container, {strength, strength, strength}, duration, 20);
}

// ---- Stairs ----

void CameraManager::ViewDownStairs(float duration) {
  // Stops the waiting call, so only the latest one counts.
  _tween_view_downstair.Stop();
  _tween_view_downstair = engine().scheduler.CallLater(
      this, 3, [this, duration] { LookDown(duration); }, 0, true);
}

void CameraManager::LookDown(float duration) {
  const Player* player = Player::Instance();
  // A player who is busy or absent starts the wait over, so the camera looks down only once the
  // player is found idle.
  if (!player || !player->IsIdle()) return ViewDownStairs(duration);
  LocalMoveYTo(_main_camera->object(), kDownStairs, duration).With(Ease::InOutSine);
}

void CameraManager::ViewUpStairs(float duration) {
  // Otherwise a waiting look down would move the camera again after this.
  _tween_view_downstair.Stop();
  LocalMoveYTo(_main_camera->object(), 0, duration).With(Ease::Linear).RealTime();
}

// ---- Black ----

void CameraManager::ShowMainCamera(bool show) {
  _main_camera->object().SetActive(show);
  _black_camera->object().SetActive(!show);
}

void CameraManager::StartCameraTransition_ToBlack() {
  _black_camera->object().SetActive(true);
  // Both cameras look at the same place, so nothing jumps during the transition.
  _black_camera->object().SetPosition(_main_camera->object().Position());
  _cameraTransition->Run(*_main_camera, *_black_camera);
}

void CameraManager::StartCameraTransition_ToMain(float delay) { StartRoutine(CoTransitionToMain(delay)); }

engine::Task<> CameraManager::CoTransitionToMain(float delay) {
  ShowMainCamera(false);
  co_await engine::NextFrame();
  co_await engine::NextFrame();
  // Copied after the two frames, since the main camera may have moved or zoomed in them.
  _black_camera->object().SetPosition(_main_camera->object().Position());
  _black_camera->size = _main_camera->size;
  _cameraTransition->delay = delay;
  _cameraTransition->Run(*_black_camera, *_main_camera);
}

// Size is half the height of the view: 1280 pixels and a `_desired_height` of 100 give 6.4, so one
// unit covers 100 pixels. It is set once, at the start, and `_desired_height` must not be 0.
void PixelPerfactCameraSizer::OnStarted() {
  if (auto* camera = GetComponent<Camera>())
    camera->size = engine().Get<engine::Screen>().Size().y / (_desired_height * 2);
}

void PixelPerfactCameraSizer::ListFields(engine::FieldList& fields) {
  Component::ListFields(fields);
  fields.Add("_desired_height", _desired_height);
}
