// The pads under the thumbs. Both hand what the finger does to the HUD above them.
#include "core/Messages.h"
#include "ui/hud/UIPanel_HUD.h"

using engine::PointerEvent;
using ObserverSystem::Handler;

namespace {

// Walks the hero to the side of its middle on which the finger is; the finger may slide across.
class UIHudPad final : public Component, public engine::PressListener, public engine::DragListener {
 public:
  void OnPointerDown(const PointerEvent& event) override { Follow(event); }
  void OnDrag(const PointerEvent& event) override { Follow(event); }
  void OnPointerUp(const PointerEvent&) override { Release(); }
  void OnEndDrag(const PointerEvent&) override { Release(); }
  void OnDisabled() override { _cur_direction = 0; }
  void DoAction() { Hud().OnBtnActionDown(); }
  FIELDS(Component, pivot)

 private:
  UIPanel_HUD& Hud() const { return *object().GetComponentInParent<UIPanel_HUD>(); }

  void Follow(const PointerEvent& event) {
    const float beside = event.position.x - pivot->ScreenRect().Center().x;
    const int direction = (beside > 0) - (beside < 0);
    if (std::exchange(_cur_direction, direction) == direction) return;
    if (direction > 0) {
      Hud().OnPointerUp_Left();
      Hud().OnPointerDown_Right();
    } else if (direction < 0) {
      Hud().OnPointerUp_Right();
      Hud().OnPointerDown_Left();
    }
  }

  void Release() {
    _cur_direction = 0;
    Hud().OnPointerUp_Right();
    Hud().OnPointerUp_Left();
  }

  Ref<RectTransform> pivot;
  int _cur_direction = 0;  // -1 left, 1 right
};
REGISTER_COMPONENT(UIHudPad);
OPERATIONS(UIHudPad, DoAction);

// Acts on a tap, or once after a second of holding, with a ring over the hero meanwhile. A hit starts the hold anew.
class UIHudKeyPadA final : public Component, public engine::PressListener, public ObserverSystem::Listener {
 public:
  // 0 to 1.
  float GetInteractionProgress() const { return std::clamp(_pressed_time - _threshold, 0.0f, 1.0f); }
  void DoAction() { Hud().OnBtnActionDown(); }

  void OnPointerDown(const PointerEvent&) override {
    _pressed = true;
    _pressed_time = 0;
  }

  void OnPointerUp(const PointerEvent&) override {
    ShowProgress(false);
    // The finger is off: a hold that has fired does not go on acting.
    std::exchange(_pressed, false) ? Hud().OnClick_PadKeyA() : Hud().OnBtnActionUp();
  }

  void OnFrame() override {
    if (!_pressed) return;
    _pressed_time += engine().clock.frame_time;
    if (_pressed_time > _threshold && !_show_progress) return ShowProgress(true);
    if (_pressed_time <= kHoldSeconds) return;
    _pressed = false;
    DoAction();
    ShowProgress(false);
  }

  void OnEvent(const ObserverSystem::Msg::Base&) override {
    if (_pressed) _pressed_time = _threshold;
  }
  void OnEnabled() override { Handler::RegListner(this, EType::OnPlayerDamaged); }
  // A finger that lets go meanwhile is not heard, so the hold ends here.
  void OnDisabled() override {
    Handler::RemoveListner(this);
    _pressed = false;
    ShowProgress(false);
  }

 private:
  static constexpr float _threshold = 0.2f, kHoldSeconds = 1;

  UIPanel_HUD& Hud() const { return *object().GetComponentInParent<UIPanel_HUD>(); }

  void ShowProgress(bool show) {
    if (std::exchange(_show_progress, show) == show) return;
    show ? Handler::Broadcast(ObserverSystem::Msg::ShowActionProgress())
         : Handler::Broadcast(ObserverSystem::Msg::HideActionProgress());
  }

  bool _pressed = false, _show_progress = false;
  float _pressed_time = 0;
};
REGISTER_COMPONENT(UIHudKeyPadA);

}  // namespace
