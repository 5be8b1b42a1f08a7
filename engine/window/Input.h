#pragma once
#include "engine/core/Geometry.h"
#include "engine/window/TextLine.h"

namespace engine {

enum class Key : uint8_t { Back, Left, Right, Up, Down, Enter, Backspace, Delete, Home, End, Count };

// A finger on the screen, or the mouse with its left button down (that is finger 0).
struct Pointer {
  int id = 0;
  Vec2 position;          // in pixels, from the lower left corner of the window
  Vec2 moved;             // since the last frame
  bool pressed = false;   // in this frame
  bool released = false;  // in this frame; gone in the next
};

// What the player's fingers and keys do, as it stands in this frame. The window reports what happens, or a
// test does; it shows from the next frame on. A tap that is over within one frame is still seen pressed, then
// released.
class Input {
 public:
  // ---- As it stands ----
  std::span<const Pointer> Pointers() const { return _pointers; }
  const Pointer* Find(int id) const;
  int TouchCount() const { return static_cast<int>(_pointers.size()); }
  // Where the mouse or the first finger is, or was last.
  Vec2 PointerPosition() const { return _position; }
  bool AnyPressed() const { return std::ranges::any_of(_pointers, &Pointer::pressed); }
  // By how many pixels two fingers have moved apart since the last frame; below 0: closer together.
  float Pinch() const { return _pinch; }
  // Turns of the mouse wheel in this frame; up is positive.
  Vec2 Wheel() const { return _wheel; }

  // While the text line is open, keys write and do not steer: no key is held or pressed then.
  bool IsHeld(Key key) const { return !text_line.IsOpen() && _keys[static_cast<size_t>(key)].held; }
  bool AnyKeyPressed() const { return !text_line.IsOpen() && std::ranges::any_of(_keys, &KeyState::pressed); }
  bool IsPressed(Key key) const { return !text_line.IsOpen() && _keys[static_cast<size_t>(key)].pressed; }

  TextLine text_line;

  // ---- What happens ----
  void Press(int id, Vec2 position);
  void Move(int id, Vec2 position);  // without a press: the mouse only hovers
  void Release(int id, Vec2 position);
  void Scroll(Vec2 turns);
  void Press(Key key);  // also each repeat of a key that is held down
  void Release(Key key);
  void Type(std::string text);
  void ReleaseAll();  // the window was hidden or lost the keyboard

  // Begins a frame: what has happened since the last one now shows.
  void NextFrame();

 private:
  enum class Kind { Press, Move, Release, Scroll, KeyPress, KeyRelease, Type };
  struct Event {
    Kind kind;
    int id = 0;  // of the pointer or key
    Vec2 value{};
    std::string text{};
  };
  struct KeyState {
    bool held = false, pressed = false, changed = false;
  };
  bool Apply(Event& event);  // false: has to wait for the next frame
  bool ApplyToPointer(const Event& event);
  bool ApplyToKey(const Event& event);
  std::optional<float> FingerDistance() const;

  std::vector<Event> _events;
  std::vector<Pointer> _pointers;
  std::array<KeyState, static_cast<size_t>(Key::Count)> _keys;
  Vec2 _position, _wheel;
  float _pinch = 0;
};

}  // namespace engine
