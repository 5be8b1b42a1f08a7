#pragma once
#include "ui/framework/Widgets.h"

class UIEvent;

// Darkens the screen around one control, says a word about it, and keeps fingers off all else. Lessons mostly use it by
// `AwaitTap`, and then do what the control would have done:
//
//   const bool is_tapped = co_await window->AwaitTap(panel->_go_close, {3417 /* And close the box */});
//   if (is_tapped) panel->Hide();
//
// It steps aside for as long as a question, a celebration of the game or a letter is open, so that these can always be
// answered or read.
class TutorialButtonGuideWindow final : public Component {
 public:
  enum class EHelperPosition : int32_t { LeftTop, LeftBottom, RightTop, RightBottom };
  enum class Tap { Inside, Anywhere, Press };  // `Press`: inside, as soon as the finger comes down

  // What is pointed at: an object of the UI, or a component on one.
  struct Target {
    Target(SceneObject* target) : object(target) {}
    Target(const Ref<SceneObject>& target) : object(target) {}
    Target(const Component* target) : object(target ? &target->object() : nullptr) {}
    template <std::derived_from<Component> Part>
    Target(const Ref<Part>& target) : Target(target.get()) {}
    Ref<SceneObject> object;
  };
  // How it is pointed at.
  struct Hint {
    int32_t text = 0;  // the key of the comment; 0 for no bubble
    EHelperPosition corner = EHelperPosition::LeftTop;
    Tap tap = Tap::Inside;
    std::optional<float> lock{};  // real seconds before a tap counts; 2 with a comment and 1 without, unless set
    float scale = 1;              // of the focus
    std::optional<Vec2> place{};  // of the bubble, in place of a corner: from the lower left of the reference screen
    bool stays = false;           // the window is still there after the tap
  };
  static_assert(std::is_trivially_destructible_v<Hint>,
                "Lessons brace it within a co_await, where g++ 12 would destroy it twice: see engine/core/Task.h");

  // Makes a hidden one, which its maker has to destroy.
  static TutorialButtonGuideWindow& Make();

  // ---- Whole steps ----

  // Waits until the target stands still, points at it, and waits for the tap. False if it does not appear within a
  // few seconds, or goes away.
  Task<bool> AwaitTap(Target target, Hint hint);
  // Only says something, until a tap anywhere.
  Task<> AwaitReading(int32_t text);
  // Hides it, and forgets all callbacks.
  void Dismiss();
  // Whether it is shown, and has not stepped aside.
  bool IsInFront() const { return _content->IsActiveInScene(); }

  // ---- Their parts. A new target clears the callbacks, all but `_eventClick`. ----

  // The focus stays where the target is now. Without a target nothing changes.
  TutorialButtonGuideWindow& SetTarget(SceneObject* target, bool show = true, float scale = 1);
  TutorialButtonGuideWindow& SetTarget(const RectTransform* target, bool show, float scale, bool force_idle);
  TutorialButtonGuideWindow& SetNullTarget() { return SetTargetProcess(nullptr, true, 1, true); }
  TutorialButtonGuideWindow& SetTargetProcess(const RectTransform* target, bool show, float scale, bool force_idle);
  TutorialButtonGuideWindow& Show(bool show);
  // The bubble keeps to that side, above or below the focus; where there is no room for it, it takes the other one.
  TutorialButtonGuideWindow& SetHelperPosition(EHelperPosition position);
  TutorialButtonGuideWindow& SetHelperPositionSetting(engine::Vec3 position);
  TutorialButtonGuideWindow& SetHelperAllOff();
  TutorialButtonGuideWindow& SetComment(const std::string& text);
  // Ignores taps for so many real seconds.
  TutorialButtonGuideWindow& SetWaitUntilInteraction(float seconds, std::function<void()> finish = {});

  void OnClick_Inside();
  void OnClick_Outside();
  void OnPointerUp_Inside();
  void OnPointerDown_Inside();

  // Each is called once; with `repeatClick` those of clicks stay.
  std::function<void()> _eventClick, _eventClick_Inside, _eventClick_Outside;
  std::function<void()> _eventPointerUp_Inside, _eventPointerDown_Inside;
  bool repeatClick = false;

  void OnCreated() override;
  void OnFrame() override;
  FIELDS(Component, _content, _rect_button, _rect_focus, _frame, _finger, _heler_left_top, _heler_left_bottom,
         _heler_right_top, _heler_right_bottom, _heler_pos, _image_dim)

 private:
  Task<bool> AwaitRest(Ref<SceneObject> target);
  Task<bool> AwaitAnswer(Hint hint);
  void Explain(const Hint& hint);
  void Fire(std::function<void()>& event) const;
  void Nudge();
  void HideTimers();
  void PlaceBeside(SceneObject& bubble, bool above);
  std::optional<float> TopOfSpeaker() const;
  bool MustStepAside() const;

  Ref<SceneObject> _content;  // all of it
  Ref<RectTransform> _rect_button, _rect_focus;
  Ref<SceneObject> _frame, _finger;
  Ref<SceneObject> _heler_left_top, _heler_left_bottom, _heler_right_top, _heler_right_bottom, _heler_pos;
  std::vector<Ref<Text>> _text_helper_comments;
  std::vector<Ref<Image>> _image_timers;
  Ref<Image> _image_dim;

  Ref<SceneObject> _target;
  bool _interaction = false;
  bool _walks_by_key = false;
  engine::Tween _unlocking;
};

// Lays the tip of a <Finger> on a box of the screen, and turns the hand to where there is room for it.
void AimFinger(SceneObject& finger, const engine::Rect& target);
