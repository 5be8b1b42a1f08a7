#pragma once

#include "engine/audio/AudioDevice.h"
#include "engine/core/Component.h"

namespace engine {

// An emitter on a scene object: it sounds from where the object is, and falls silent when it is deactivated.
class AudioSource : public Component, public AudioEmitter {
 public:
  bool play_on_enable = false;
  using AudioEmitter::Pause;

  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override { Stop(); }
  void ListFields(FieldList& fields) override;

 private:
  Vec2 Place() const override;
};

// Where sound is heard from: the place of its object.
class AudioListener : public Component {
 public:
  void OnLateFrame() override;
};

}  // namespace engine
