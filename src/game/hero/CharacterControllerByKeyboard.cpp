#include "app/camera/CameraManager.h"
#include "engine/window/Input.h"

namespace {

// For looking around while working on a room: moves its object by the arrow keys, and the view with it.
class CharacterControllerByKeyboard final : public engine::Component {
 public:
  void OnFrame() override {
    using engine::Key;
    const auto& input = engine().Get<engine::Input>();
    const auto axis = [&](Key less, Key more) { return static_cast<float>(input.IsHeld(more) - input.IsHeld(less)); };
    const engine::Vec2 way{axis(Key::Left, Key::Right), axis(Key::Down, Key::Up)};
    if (way.Length() > 0)
      object().SetPosition(object().Position() + way * (_speed * engine().clock.frame_time / way.Length()));
  }
  void OnLateFrame() override {
    if (CameraManager* cameras = CameraManager::Instance()) cameras->Move(object().Position().xy());
  }
  FIELDS(engine::Component, _speed)

 private:
  float _speed = 2;  // units a second
};
REGISTER_COMPONENT(CharacterControllerByKeyboard);

}  // namespace
