#pragma once
#include "engine/core/SceneObject.h"

// Lets the water that its object shows rise and drain again, once a minute.
class FurnaceWater final : public engine::Component {
 public:
  void OnCreated() override { Clip(1); }
  void OnStarted() override { StartRoutine(CoCycle()); }

 private:
  engine::Task<> CoCycle();
  void Clip(float hidden);
};

// Shows how far its owner sees, by a marker on either side. Beyond a wall there is none, nor any in the fields.
class SightMarker final : public engine::Component {
 public:
  void InitSightMarker(float sight, float roomMinX, float roomMaxX);

  void OnEnabled() override;
  FIELDS(engine::Component, _marker)

 private:
  engine::Task<> CoTick();

  std::vector<engine::Ref<engine::SceneObject>> _marker;  // the left one and the right one
  float roomMinX = -1, roomMaxX = -1;
};

// Draws a lit thing only while the camera is near it, or at its depth.
class Trigger_LitEffect final : public engine::Component {
 public:
  void OnStarted() override;
  void OnFixedStep() override;
  FIELDS(engine::Component, _enableObj)

 private:
  void Enable(bool enable);

  bool _is_lit = false;
  bool _enableObj = true;
};
