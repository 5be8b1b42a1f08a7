/*
 * Puts emitters and the listener on scene objects: their positions feed the distance fading, and
 * the fields can be authored, the clip by its file name.
 */
#include "engine/audio/AudioSource.h"

#include "engine/assets/Assets.h"
#include "engine/audio/AudioClip.h"
#include "engine/core/Engine.h"
#include "engine/ui/Event.h"

namespace engine {

REGISTER_COMPONENT(AudioSource);
REGISTER_COMPONENT(AudioListener);
OPERATIONS(AudioSource, Play, Pause, Stop);

bool ParseField(std::shared_ptr<const AudioClip>& field, std::string_view name) {
  const std::string id = "sounds/" + std::string(name);
  // An empty name is a valid choice of no clip; a name that cannot be loaded also clears the field
  // but gives false. Each call makes a new clip, so Play after a pause starts it anew, even under
  // the same name.
  const auto bytes = name.empty() ? nullptr : Engine::Current().Get<Assets>().LoadNow<Bytes>(id);
  field = bytes ? AudioClip::Load(id, *bytes) : nullptr;
  return name.empty() || field;
}

// Must come before the first Play, since Add drops sounds while there is no device.
void AudioSource::OnCreated() { Connect(engine().Get<AudioDevice>()); }

void AudioSource::OnEnabled() {
  if (play_on_enable) Play();
}

void AudioSource::ListFields(FieldList& fields) {
  Component::ListFields(fields);
  fields.Add("clip", clip);
  fields.Add("volume", volume);
  fields.Add("pitch", pitch);
  fields.Add("loop", loop);
  fields.Add("mute", mute);
  fields.Add("positional", positional);
  fields.Add("min_distance", min_distance);
  fields.Add("max_distance", max_distance);
  fields.Add("play_on_enable", play_on_enable);
}

Vec2 AudioSource::Place() const { return object().Position().xy(); }

void AudioListener::OnLateFrame() { engine().Get<AudioDevice>().listener = object().Position().xy(); }

}  // namespace engine
