#pragma once
#include "app/sound/GameSound.h"
#include "enums/Combat.h"
#include "enums/Resource.h"

class Character;
enum class ECharacTextType : int32_t;
enum class ECriType : int32_t;

// What the players see and hear of a blow that has landed. The client that struck it shows it at once, and the others
// from what that client tells.
struct Blow {
  int32_t damage = 0;
  int32_t absorbed = 0;  // hit points that go to the caster
  ECriType critical{};
  bool is_blocked = false, is_withstood = false;
  ECharacTextType text{};
  float text_seconds = 0, text_direction = 0;
  prefab effect{};
  ECharBoneType bone{};
  std::optional<float> effect_y;  // where the effect stands, if not at the bone
  sound of_skill{};               // if there is one, it is the only sound
  GameSound voice{}, thud{};
  static constexpr float kVoiceVolume = 0.5f, kThudVolume = 0.3f;
  float voice_volume = kVoiceVolume, thud_volume = kThudVolume;
};

// Shows number, effect, jolt and sounds, and tells the bus of the damage. It takes no hit points.
void ShowBlow(Character* caster, Character& target, const Blow& blow);
// The same for a blow of another client, with the words that its player has seen before it landed.
void ReplayBlow(Character* caster, Character& target, const Blow& blow);

// The critical that clients tell each other as 0 for none, 1, or 2 for a lucky one.
ECriType ToldCritical(int32_t kind);

// Shows an effect where a blow lands: as large as suits the target, and its particles move on while a hit-stop holds
// everything else.
engine::SceneObject* ShowHitEffect(Character& target, prefab effect, ECharBoneType bone);
// Draws one of the cries of who is hit.
GameSound DrawCry(bool is_critical);
