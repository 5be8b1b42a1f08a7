/*
 * Queues what is reported and turns the queue into the state of one frame. The reporting calls
 * only append to _events; NextFrame clears what belonged to the last frame, then feeds the queue
 * through Apply in order until an event has to wait. An event waits when it would hide a press or
 * release that has not been seen yet, so a quick tap spreads over two frames.
 */
#include "engine/window/Input.h"

namespace engine {

const Pointer* Input::Find(int id) const {
  const auto found = std::ranges::find(_pointers, id, &Pointer::id);
  return found == _pointers.end() ? nullptr : &*found;
}

void Input::Press(int id, Vec2 position) { _events.push_back({Kind::Press, id, position}); }
void Input::Move(int id, Vec2 position) { _events.push_back({Kind::Move, id, position}); }
void Input::Release(int id, Vec2 position) { _events.push_back({Kind::Release, id, position}); }
void Input::Scroll(Vec2 turns) { _events.push_back({Kind::Scroll, 0, turns}); }
void Input::Press(Key key) { _events.push_back({Kind::KeyPress, static_cast<int>(key)}); }
void Input::Release(Key key) { _events.push_back({Kind::KeyRelease, static_cast<int>(key)}); }
void Input::Type(std::string text) { _events.push_back({Kind::Type, 0, {}, std::move(text)}); }

void Input::ReleaseAll() {
  for (const Pointer& pointer : _pointers) Release(pointer.id, pointer.position);
  for (size_t key = 0; key < _keys.size(); ++key)
    if (_keys[key].held) Release(static_cast<Key>(key));
}

std::optional<float> Input::FingerDistance() const {
  if (_pointers.size() != 2) return {};
  return (_pointers[1].position - _pointers[0].position).Length();
}

void Input::NextFrame() {
  std::erase_if(_pointers, [](const Pointer& pointer) { return pointer.released; });
  for (Pointer& pointer : _pointers) pointer.pressed = false, pointer.moved = {};
  for (KeyState& key : _keys) key.pressed = key.changed = false;
  _wheel = {};
  // Measured once lifted fingers are gone and before new events count, so a finger that lands
  // causes no jump: without two fingers at both measurements the pinch is 0. From 100 pixels apart
  // to 130 gives 30.
  const std::optional<float> distance = FingerDistance();

  // What has to wait holds back all that came later.
  const auto waiting = std::ranges::find_if_not(_events, [this](Event& event) { return Apply(event); });
  _events.erase(_events.begin(), waiting);

  const std::optional<float> now = FingerDistance();
  _pinch = distance && now ? *now - *distance : 0;
}

bool Input::Apply(Event& event) {
  switch (event.kind) {
    case Kind::Press:
    case Kind::Move:
    case Kind::Release: return ApplyToPointer(event);
    case Kind::KeyPress:
    case Kind::KeyRelease: return ApplyToKey(event);
    case Kind::Scroll: _wheel += event.value; break;
    case Kind::Type: text_line.Insert(event.text); break;
  }
  return true;
}

bool Input::ApplyToPointer(const Event& event) {
  const auto pointer = std::ranges::find(_pointers, event.id, &Pointer::id);
  const bool is_down = pointer != _pointers.end();
  if (event.kind == Kind::Press && is_down) return !pointer->released;  // pressed again after a release: next frame
  // When press and release arrive together, the release waits while pressed is set, shows in the
  // next frame, and the pointer is erased in the one after.
  if (event.kind == Kind::Release && is_down && pointer->pressed) return false;
  // The first pointer alone steers _position; while none is down, a hovering mouse does.
  if (_pointers.empty() || event.id == _pointers.front().id) _position = event.value;
  if (event.kind == Kind::Press) {
    _pointers.push_back({event.id, event.value, {}, true, false});
  } else if (is_down) {
    // Several moves in one frame add up: x from 10 to 13 to 18 gives 8.
    pointer->moved += event.value - pointer->position;
    pointer->position = event.value;
    pointer->released = event.kind == Kind::Release;
  }
  return true;
}

bool Input::ApplyToKey(const Event& event) {
  KeyState& key = _keys[static_cast<size_t>(event.id)];
  const bool press = event.kind == Kind::KeyPress;
  // Releases still reach the key state below, so a key held before the line opened does not stay
  // held after it closes.
  if (press && text_line.IsOpen()) {
    text_line.Press(static_cast<Key>(event.id));
    return true;
  }
  // Repeats of a held key end here, before they could hold up the queue.
  if (key.held == press) return true;
  if (key.changed) return false;
  key.held = press;
  key.pressed = press;
  key.changed = true;
  return true;
}

}  // namespace engine
