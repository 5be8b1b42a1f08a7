#pragma once
#include "engine/core/SceneObject.h"
#include "engine/tween/Ease.h"

class Character;
class Entity;
enum class prefab : int32_t;
namespace engine {
class Image;
class Text;
class TextRenderer;
}  // namespace engine

// A number or a word that rises over a fighter or an obstacle, fades, and goes back to its pool. It is pinned to the
// screen once, where no other one stands, and does not follow its target.
//
// Set it up in this order: Spawn (or Reset), then text, offset and Pop, then SetTarget.
class Text_Effect final : public engine::Component {
 public:
  static constexpr float DEFAULT_DURATION = 1.25f;

  // Takes one from its pool, puts it under the HUD root and resets it. None in a scene without a HUD.
  static Text_Effect* Spawn(prefab id, float duration = DEFAULT_DURATION);
  // A negative duration stands for the usual one.
  void Reset(float duration);

  // Finds one of that kind over a fighter who fits; he may be gone meanwhile.
  static Text_Effect* Find(prefab id, const std::function<bool(const Character*)>& fits);
  // Whether it has only just begun to rise.
  bool IsFresh() const;
  // Adds to its number, which begins its rise anew at that scale, if it is not larger.
  void Add(std::string_view number, float scale);

  std::string text() const;
  void text(std::string_view text);
  engine::Color color() const;
  void color(engine::Color color);
  engine::Vec2 _offset;  // from its target, in units of the HUD

  // Goes back to its pool at once.
  void Release();

  // Lets it begin at one scale and settle at another.
  void Pop(float from, float to, float seconds, engine::Ease ease);
  void SetDirection(float direction_x);
  // In degrees, away from where the blow came.
  float Tilt() const { return _direction_x; }

  // Pins it over the character's head, and over a hero's name and bars. Without a target, or a skeleton, it goes back
  // to its pool.
  void SetTarget(Character* character);
  void SetTarget(Entity* entity, engine::Vec3 addPos);

  void OnCreated() override;
  void OnFrame() override;
  void OnDisabled() override;

 private:
  void Place(engine::Vec3 position);
  // `furthest` is how far from the middle of the screen it may stand, to either side and upwards.
  engine::Vec2 FindRoomNear(engine::Vec2 wanted, engine::Vec2 furthest) const;
  engine::Vec2 RoomNeeded() const;
  // The way that it has risen so far. A younger text outside of it never meets it.
  engine::Rect RoomTaken() const;
  void Show();

  engine::Ref<engine::Text> _text;
  engine::Ref<engine::TextRenderer> _textmesh;
  engine::Ref<engine::Image> _image;
  prefab _id{};
  engine::Ref<Character> _target;
  float _age = 0;
  float _duration = DEFAULT_DURATION;
  float _remain = 0;
  float _direction_x = 0;
  bool _is_rising = false;
  engine::Vec2 _start;  // of its rise
  engine::Vec2 _size;   // the room that it takes
  struct {
    float from = 1, to = 1, seconds = 0;
    engine::Ease ease = engine::Ease::Linear;
  } _pop;
};
