#pragma once
#include "engine/core/Component.h"
#include "engine/tween/Tween.h"

namespace engine {

// A movement authored in a layout, which the game can play, reset and switch off. Disabled it stands still, and
// goes on when it is enabled again. All fields may be changed under way.
class TweenPlayer : public Component {
 public:
  float seconds = 1;
  float delay = 0;
  Ease ease = Ease::OutQuad;
  int32_t loops = 1;  // -1: for ever
  bool yoyo = false;
  bool real_time = false;
  bool play_on_start = true;
  std::string flag;    // of an Animator here or above, which then alone moves it
  bool hides = false;  // with a flag: its object is inactive while it rests at its start

  void Play();     // goes on; from its start if it has ended or not begun
  void Reset();    // puts its target back to the start, where it rests
  void Restart();  // Reset and Play
  // Goes from where it is to its end, or back to its start.
  void GoTo(bool end);
  const Tween& Running() const { return _tween; }  // to wait for it

  void OnStarted() override;
  void OnEnabled() override;
  void OnDisabled() override { _tween.SetPaused(true); }
  void ListFields(FieldList& fields) override;

 protected:
  virtual void Show(float part) = 0;

 private:
  Tween _tween;
  bool _plays = false;
  float _part = 0;  // how far GoTo has brought it
};

template <class V>
class ValuePlayer : public TweenPlayer {
 public:
  V from{}, to{};

  void ListFields(FieldList& fields) override {
    TweenPlayer::ListFields(fields);
    fields.Add("from", from);
    fields.Add("to", to);
  }

 protected:
  void Show(float part) override { Write(Mix(from, to, part)); }
  virtual void Write(const V& value) = 0;
};

// Within its parent.
class PositionTween final : public ValuePlayer<Vec3> {
  void Write(const Vec3& position) override;
};
class ScaleTween final : public ValuePlayer<Vec3> {
  void Write(const Vec3& scale) override;
};
// In degrees.
class RotationTween final : public ValuePlayer<float> {
  void Write(const float& degrees) override;
};

}  // namespace engine
