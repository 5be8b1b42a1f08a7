#pragma once
#include "engine/core/Component.h"

namespace engine {
class Renderer;
class SpriteRenderer;
}  // namespace engine

// Components that take their object away, or let it blink, after a time. It starts anew whenever the object
// is activated, and counts game time.

class SelfDeactive final : public engine::Component {
 public:
  float _delay = 0;
  void OnEnabled() override { _remainTime = _delay; }
  void OnFixedStep() override;
  void ListFields(engine::FieldList& fields) override;

 private:
  float _remainTime = 0;
};

class AutoActiveOff final : public engine::Component {
 public:
  float maxTime_ = 0.5f;
  void OnFrame() override;
  void ListFields(engine::FieldList& fields) override;

 private:
  float time = 0;
};

// Once; it goes on while the object is inactive.
class SelfDestruct final : public engine::Component {
 public:
  float selfdestruct_in = 4;  // 0: never
  void OnStarted() override;
  void ListFields(engine::FieldList& fields) override;
};

class SpriteRendererFlicker final : public engine::Component {
 public:
  float _time_view = 1, _time_hide = 1;
  void OnEnabled() override;
  void ListFields(engine::FieldList& fields) override;

 private:
  engine::Task<> CoUpdate(engine::Ref<engine::SpriteRenderer> sprite);
};

// Lets a renderer blink for a while, as somebody who was hit does.
class Flicker final : public engine::Component {
 public:
  engine::Ref<engine::Renderer> _target;
  float _flickerMaxTime = 0.1f;  // of one blink
  float _maxTime = 2;            // of all

  bool IsActive() const { return IsEnabled(); }
  void Active();
  void Active(float flickerMaxTime, float maxTime);
  void Inactive();

  void OnFrame() override;
  void ListFields(engine::FieldList& fields) override;

 private:
  void Show(bool shown);
  float _curTime = 0, _flickerCurTime = 0;
  bool _shown = false;
};

// Both are found on old effects and do nothing.
class DelayDestroy final : public engine::Component {};
class PEDestoryTimed final : public engine::Component {};

namespace PelmUtilities {

// Counts down also over several activations.
class AutoDestroy final : public engine::Component {
 public:
  float time = 0;
  void OnFrame() override;
  void ListFields(engine::FieldList& fields) override;
};

}  // namespace PelmUtilities
