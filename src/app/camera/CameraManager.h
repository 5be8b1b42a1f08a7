#pragma once
#include "core/Singleton.h"
#include "engine/graphics/Camera.h"
#include "engine/tween/Tween.h"

// The view of a play scene: it follows the hero within the bounds of the map, zooms and shakes. Its object moves with
// the hero; below it hangs what shakes, and there the cameras. A scene makes it all with
//   engine.Create("CameraManager").AddComponent<CameraManager>();
class CameraManager final : public Singleton<CameraManager> {
 public:
  engine::Camera& pMainCamera() const { return *_main_camera; }
  // Its `on_end` tells when the view has passed from one camera to the other.
  engine::CameraTransition& pCameraTransition() const { return *_cameraTransition; }
  // How far above the hero's feet it looks.
  float pAddY() const { return _addY; }
  void pAddY(float height) { _addY = height; }
  // Whether it stays within the map; true at first.
  void pIsInMapArea(bool stays) { _isInMapArea = stays; }
  // Half the height of the usual view, for a screen of the reference shape.
  void SetOrthographicSize(float size);

  // ---- Moves. Each tells OnCameraMoved. ----
  void ResetPosition() { object().SetPosition({}); }
  void FollowPlayer(bool isAnimation = false, float animTime = 0.5f);
  void FollowPlayer_PosX(bool isAnimation = false, float animTime = 0.5f);
  void Move(engine::Vec2 pos, bool isAnimation = false, float animTime = 0.5f);

  // ---- Zooms ----
  void ZoomIn(float size = 1, float duration = 0.5f);
  // Back to the usual view; first at once to `custom_start_size`, if there is one.
  void ZoomOut(float duration = 0.5f, float custom_start_size = 0, float delay = 0);
  // The same, on the face of somebody to talk with.
  void ZoomInForNpcMenu(float size = 1, float duration = 0.5f);
  void ZoomOutForNpcMenu(float duration = 0.5f, float custom_start_size = 0, float delay = 0);

  // Does nothing while one is on.
  void Shake(float duration = 0.5f, float strength = 0.05f);

  // ---- Stairs. Down there it looks once the hero has stood still for a while. ----
  void ViewDownStairs(float duration = 0.5f);
  void ViewUpStairs(float duration = 0.5f);
  void ViewStandardStairs(float duration = 0.5f) { ViewUpStairs(duration); }

  // ---- Black ----
  void ShowMainCamera(bool show);
  void StartCameraTransition_ToBlack();
  void StartCameraTransition_ToMain(float delay = 0);
  void DestroyAll() { ShowMainCamera(false); }

  void OnCreated() override;
  void OnStarted() override { FitScreen(); }
  void OnFrame() override { FitScreen(); }

 private:
  void FitScreen();
  engine::Task<> CoTransitionToMain(float delay);
  void Zoom(float size, float duration, float delay = 0);
  void MoveMainCamera(engine::Vec2 offset);
  float WayToPlayer(float size) const;
  void LookDown(float duration);

  engine::Ref<engine::SceneObject> _container;
  engine::Ref<engine::Camera> _main_camera, _black_camera;
  engine::Ref<engine::CameraTransition> _cameraTransition;
  float _cameraWidth_Harp = 0, _cameraHeight_Harp = 0;  // half of what the usual view shows
  float _addY = 0;
  bool _isInMapArea = true;
  engine::Vec2 _screen;    // in pixels, as the view was last fitted to it
  float _ratio = 1;        // how much taller the view is on a screen narrower than the reference
  float _ratio_width = 1;  // the part of the width that a screen of the reference shape would show
  engine::Tween _shake_tween;
  engine::Job<> _tween_view_downstair;
};

// Sizes its camera so that a unit of the world covers so many pixels of the screen.
class PixelPerfactCameraSizer final : public engine::Component {
 public:
  float _desired_height = 1280;

  void OnStarted() override;
  void ListFields(engine::FieldList& fields) override;
};
