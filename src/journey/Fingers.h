#pragma once
#include "engine/window/Input.h"
#include "journey/Journey.h"

// What the player's hands do. Each runs the frames that it takes.
namespace journey {

// Waits until the thing can be reached and stands still, scrolling to it if need be; gives the place.
engine::Vec2 Reach(Journey& journey, const std::string& name, bool to_press = true);
void Press(Journey& journey, engine::Vec2 point, double seconds = 0);
void Drag(Journey& journey, engine::Vec2 from, engine::Vec2 to);
void Hold(Journey& journey, engine::Key key, double seconds = 0);
// Keeps a key down for as long as it lives, also when what the hands wait for fails.
class HeldKey {
 public:
  HeldKey(Journey& journey, engine::Key key) : _input(journey.engine().Get<engine::Input>()), _key(key) {
    _input.Press(key);
  }
  HeldKey(const HeldKey&) = delete;
  ~HeldKey() { _input.Release(_key); }

 private:
  engine::Input& _input;
  const engine::Key _key;
};
// Writes into the field that has the keyboard, in place of what stands there.
void Write(Journey& journey, const std::string& text);
// Presses the one key that takes a fight on: towards the nearest monster or the next door, and there the action.
void PressOneKey(Journey& journey);

}  // namespace journey
