/*
 * Leads the player's finger to one control and waits for the tap. AwaitTap lets the target come to
 * rest, SetTargetProcess lays the focus, finger and rings on it, and AwaitAnswer puts a callback
 * in one of the event slots and waits until it runs or the target goes. Taps reach the slots only
 * while _interaction is set; Show sets it along with visibility, and SetWaitUntilInteraction
 * clears it until its timer ends. So a wait has to be started after the target is set and the
 * window shown.
 */
#include "ui/tutorial/TutorialButtonGuideWindow.h"

#include "app/assets/ResourceManager.h"
#include "core/EditorDebug.h"
#include "data/tables/TableManager.h"
#include "engine/core/Finisher.h"
#include "engine/ui/Ui.h"
#include "engine/window/Input.h"
#include "game/hero/Player.h"
#include "ui/framework/UIManager.h"
#include "ui/framework/UIPanel_Base.h"
#include "ui/framework/parts/UIEvent.h"
#include "ui/npc/UIPanel_NpcMenu.h"
#include "ui/tutorial/Lesson.h"

using GuideWindow = TutorialButtonGuideWindow;

REGISTER_COMPONENT(TutorialButtonGuideWindow);
OPERATIONS(TutorialButtonGuideWindow, OnClick_Outside);

void AimFinger(SceneObject& finger, const engine::Rect& target) {
  constexpr Vec2 kOffMiddle{0.28f, -0.2f};  // so that the label can be read
  const Vec2 screen = finger.engine().Get<engine::Ui>().ScreenSize();
  const Vec2 seen{std::min(screen.x, screen.y * 9 / 16), std::min(screen.y, screen.x * 16 / 9)};  // in the letter box
  // On a screen of 1920 by 1080 the 9:16 part seen is 607.5 by 1080, so 656.25 is taken off x to
  // measure the tip from the left edge of that part.
  const Vec2 tip = target.Center() + target.Size() * kOffMiddle - (screen - seen) / 2;
  // Near the right edge the hand is mirrored to the left, near the lower edge upwards. With 1080
  // by 1920 seen, that is beyond x = 950.4 and under y = 153.6.
  const Vec2 turn{tip.x > seen.x * 0.88f ? -1.0f : 1.0f, tip.y < seen.y * 0.08f ? -1.0f : 1.0f};
  finger.SetPosition(target.Center() + target.Size() * kOffMiddle * turn);
  finger.SetLocalScale({turn, 1});
}

GuideWindow& GuideWindow::Make() {
  SceneObject& pool = ResourceManager::Instance().pTransPool();
  const Ref<SceneObject> made = pool.engine().Get<engine::LayoutFiles>().Make("TutorialButtonGuideWindow", &pool);
  return made->GetComponent<GuideWindow>()->Show(false);
}

void GuideWindow::OnCreated() {
  for (const auto& bubble : {_heler_left_top, _heler_left_bottom, _heler_right_top, _heler_right_bottom, _heler_pos})
    _text_helper_comments.push_back(bubble->GetComponentInChildren<Text>(true));
  for (Image* image : object().GetComponentsInChildren<Image>(true))
    if (image->object().name == "Timer") _image_timers.push_back(image);
  UIEvent& inside = *_rect_button->GetComponent<UIEvent>();
  inside.onPointerClick = [this](auto&, auto&) { OnClick_Inside(); };
  inside.onPointerDown = [this](auto&, auto&) { OnPointerDown_Inside(); };
  inside.onPointerUp = [this](auto&, auto&) { OnPointerUp_Inside(); };
}

// ---- Whole steps ----

// Screens slide in, and lists take some frames to find their places.
Task<bool> GuideWindow::AwaitRest(Ref<SceneObject> target) {
  constexpr double kLongestWait = 3;
  constexpr int32_t kCalmFrames = 3;
  const double end = engine().clock.real_time + kLongestWait;
  engine::Rect last;
  // A still target normally takes four frames: the first only replaces the empty `last`, and the
  // next three bring calm to 3. A jump of half a unit or more starts the count again.
  for (int32_t calm = 0; target && calm < kCalmFrames && engine().clock.real_time < end;) {
    co_await engine::NextFrame();
    const RectTransform* rect = target && target->IsActiveInScene() ? RectTransform::Of(*target) : nullptr;
    const engine::Rect now = rect ? rect->ScreenRect() : engine::Rect{};
    const bool has_stayed = (now.Min() - last.Min()).Length() + (now.Max() - last.Max()).Length() < 0.5f;
    calm = now.width > 0 && has_stayed ? calm + 1 : 0;
    last = now;
  }
  // When time runs out, a target that still moves is accepted; only one that is gone or hidden
  // gives false.
  co_return target && target->IsActiveInScene();
}

Task<bool> GuideWindow::AwaitTap(Target target, Hint hint) {
  // A window left standing by the step before must not take taps while the new target settles.
  _interaction = false;
  const bool is_there = co_await AwaitRest(target.object);
  if (!is_there) co_return Dismiss(), false;
  // Comes before AwaitAnswer, because setting a target empties the slots of the inside taps.
  SetTarget(target.object.get(), true, hint.scale);
  co_return co_await AwaitAnswer(hint);
}

Task<> GuideWindow::AwaitReading(int32_t text) {
  SetNullTarget();
  co_await AwaitAnswer({.text = text, .tap = Tap::Anywhere});
}

void GuideWindow::Explain(const Hint& hint) {
  if (hint.text == 0) return void(SetHelperAllOff());
  SetComment(TableManager::GetString(hint.text));
  if (!hint.place) return void(SetHelperPosition(hint.corner));
  SetHelperPositionSetting(object().ToWorld(*hint.place - UIManager::Instance()->pCanvas().Reference() / 2));
}

Task<bool> GuideWindow::AwaitAnswer(Hint hint) {
  Explain(hint);
  Job<> tapped;
  auto& event = hint.tap == Tap::Inside  ? _eventClick_Inside
                : hint.tap == Tap::Press ? _eventPointerDown_Inside
                                         : _eventClick;
  event = engine::Finisher(tapped);
  // A lock of 0 starts no timer, and taps count at once, as Show has left _interaction set.
  if (const float lock = hint.lock.value_or(hint.text != 0 ? 2 : 1); lock > 0) SetWaitUntilInteraction(lock);
  // Noted now, because _target may become empty during the wait. That must end it, whereas a step
  // without a target waits for the tap alone.
  const bool has_target = bool(_target);
  co_await engine::Until([&] { return tapped.Done() || (has_target && !(_target && _target->IsActiveInScene())); });
  // `stays` holds only for a tap; a target that went away always closes the window.
  if (!tapped.Done() || !hint.stays) Dismiss();
  co_return tapped.Done();
}

void GuideWindow::Dismiss() {
  _eventClick = _eventClick_Inside = _eventClick_Outside = _eventPointerUp_Inside = _eventPointerDown_Inside = nullptr;
  repeatClick = false;
  Show(false);
}

// ---- The focus ----

GuideWindow& GuideWindow::SetTarget(SceneObject* target, bool show, float scale) {
  return SetTarget(target ? RectTransform::Of(*target) : nullptr, show, scale, true);
}

GuideWindow& GuideWindow::SetTarget(const RectTransform* target, bool show, float scale, bool force_idle) {
  if (target) return SetTargetProcess(target, show, scale, force_idle);
  EditorDebug::LogError("target is null ! Check a target.");
  return *this;
}

GuideWindow& GuideWindow::SetTargetProcess(const RectTransform* target, bool show, float scale, bool force_idle) {
  constexpr Vec2 kNowhere{-180, 250}, kBelowTheBubble{230, 180}, kFrameMargin{10, 10};
  UIManager* ui = UIManager::Instance();
  if (!ui) {
    EditorDebug::LogError("no uimanager instance");
    object().SetParent(&ResourceManager::Instance().pTransPool());
    return *this;
  }
  KillTweens(*_image_dim);
  _image_dim->color = Color{0, 0, 0, 0};
  _eventClick_Inside = _eventClick_Outside = _eventPointerUp_Inside = _eventPointerDown_Inside = nullptr;
  object().SetParent(&ui->object(), engine::Keep::Nothing);
  ui->SetAsLastSibling(object());
  RectTransform::Need(object()).Stretch();
  Show(true);
  _content->SetActive(true);

  _target = target ? &target->object() : nullptr;
  // Needs the new parent and the stretching done before, since the box is converted into the
  // window's own space.
  const engine::Rect area =
      target ? object().ToWorldMatrix().Inverse().ApplyBox(target->ScreenRect()) : engine::Rect::Around(kNowhere, {});
  for (const auto& rect : {_rect_button, _rect_focus}) rect->SetAnchoredPosition(area.Center());
  _rect_button->SetSize(area.Size() * scale);
  // The frame is a little larger than the part that takes taps: a target of 100 by 60 at scale 1.5
  // gives a button of 150 by 90 and a focus of 160 by 100.
  _rect_focus->SetSize(target ? area.Size() * scale + kFrameMargin : Vec2{});
  _frame->SetActive(target != nullptr);
  AimFinger(*_finger, target ? target->ScreenRect() : engine::Rect::Around(object().ToWorld(kBelowTheBubble), {}));
  for (const auto& ring : _image_timers) ring->object().Parent()->SetPosition(_finger->Position());
  HideTimers();

  if (force_idle && Player::Instance()) Player::Instance()->ChangeStateIdle(true);
  return Show(show);
}

GuideWindow& GuideWindow::Show(bool show) {
  // Drops a running wait; otherwise its end could set _interaction on a window that has been
  // hidden.
  _unlocking.Kill();
  object().SetActive(show);
  _interaction = show;
  return *this;
}

bool GuideWindow::MustStepAside() const {
  using enum EUIPanelType;
  const UIManager* ui = UIManager::Instance();
  const auto comes_first = [&](EUIPanelType type) {
    const UIPanel_Base* panel = ui->GetShowingPanel(type);
    // A panel that holds the target itself does not push the window aside, so its buttons can be
    // taught.
    return panel && panel->IsRunning() && !(_target && _target->IsBelow(panel->object()));
  };
  return ui && (Lesson::IsReadingLetter() ||
                std::ranges::any_of(
                    std::array{Panel_MessageBox, Panel_AskEscape, Panel_AskEnableAutoPotion, Panel_PlayerLevelUp},
                    comes_first));
}

void GuideWindow::OnFrame() {
  _content->SetActive(!MustStepAside());
  _finger->SetActive(_interaction);
  // Only the pad is taught by a press, and some steps with the arrow keys are as good.
  const auto& input = engine().Get<engine::Input>();
  const bool walks = input.IsHeld(engine::Key::Left) || input.IsHeld(engine::Key::Right);
  // exchange gives the state of the last frame, so this fires once, when the walking keys are let
  // go.
  if (std::exchange(_walks_by_key, walks) && !walks && IsInFront()) OnPointerDown_Inside();
}

// ---- The bubble ----

GuideWindow& GuideWindow::SetHelperAllOff() {
  for (const auto& bubble : {_heler_left_top, _heler_left_bottom, _heler_right_top, _heler_right_bottom, _heler_pos})
    bubble->SetActive(false);
  return *this;
}

GuideWindow& GuideWindow::SetHelperPosition(EHelperPosition position) {
  SetHelperAllOff();
  switch (position) {
    case EHelperPosition::LeftTop: PlaceBeside(*_heler_left_top, true); break;
    case EHelperPosition::LeftBottom: PlaceBeside(*_heler_left_bottom, false); break;
    case EHelperPosition::RightTop: PlaceBeside(*_heler_right_top, true); break;
    case EHelperPosition::RightBottom: PlaceBeside(*_heler_right_bottom, false); break;
  }
  return *this;
}

// In a talk the bubble stays above the head of whoever speaks.
std::optional<float> GuideWindow::TopOfSpeaker() const {
  const auto* talk = _target ? _target->GetComponentInParent<UIPanel_NpcMenu>() : nullptr;
  const SceneObject* picture = talk ? talk->object().FindDeep("_npc_painting") : nullptr;
  if (!picture) return std::nullopt;
  return object().ToWorldMatrix().Inverse().ApplyBox(RectTransform::Of(*picture)->ScreenRect()).Max().y;
}

void GuideWindow::PlaceBeside(SceneObject& bubble, bool above) {
  constexpr float kGap = 24, kHandLength = 120;
  bubble.SetActive(true);
  RectTransform& rect = *RectTransform::Of(bubble);
  // The furthest the bubble's middle may lie from the screen's middle: with a reference height of
  // 1280 and a bubble 200 high, 640 - 100 - 24 = 516.
  const float half = rect.Height() / 2, limit = UIManager::Instance()->pCanvas().Reference().y / 2 - half - kGap;
  const float middle = _rect_focus->AnchoredPosition().y, focus = _rect_focus->Height() / 2 + kGap;
  const bool hand_is_above = _finger->LocalScale().y < 0;
  // Room for the hand, whose tip AimFinger sets about a fifth of the height off the middle. A
  // focus 100 high gives 20 + 120 = 140.
  const float hand = _rect_focus->Height() * 0.2f + kHandLength;
  float over = middle + std::max(focus, hand_is_above ? hand : 0) + half;
  const float under = middle - std::max(focus, hand) - half;
  if (const auto head = TopOfSpeaker()) {
    above = true;
    over = std::max(over, *head + kGap + half);
  }
  // Takes the wanted side unless only the other has room. With a limit of 516, a bubble 200 high,
  // a focus 100 high at 426 and the hand below, over is 426 + 74 + 100 = 600 and under 426 - 140 -
  // 100 = 186, so a bubble wanted above goes below. If neither side fits, over is taken and
  // clamped.
  const float y = !_target ? middle : (above ? over <= limit || under < -limit : under < -limit) ? over : under;
  rect.SetAnchoredPosition({rect.AnchoredPosition().x, std::clamp(y, -limit, limit)});
}

GuideWindow& GuideWindow::SetHelperPositionSetting(engine::Vec3 position) {
  SetHelperAllOff();
  _heler_pos->SetActive(true);
  _heler_pos->SetPosition(position);
  return *this;
}

GuideWindow& GuideWindow::SetComment(const std::string& text) {
  for (const auto& label : _text_helper_comments) label->SetText(text);
  return *this;
}

// ---- Taps ----

void GuideWindow::HideTimers() {
  for (const auto& ring : _image_timers) ring->object().Parent()->SetActive(false);
}

GuideWindow& GuideWindow::SetWaitUntilInteraction(float seconds, std::function<void()> finish) {
  _interaction = false;
  _finger->SetActive(false);
  const auto fill = [this](float part) {
    for (const auto& ring : _image_timers) ring->fill = part;
  };
  fill(0);
  for (const auto& ring : _image_timers) ring->object().Parent()->SetActive(true);
  _unlocking.Kill();
  // Runs in real time, so taps are unlocked even while the game is paused.
  _unlocking = engine::TweenValue<float>(this, 0, 1, seconds, fill).With(Ease::Linear).RealTime();
  _unlocking.OnEnd([this, finish = std::move(finish)] {
    HideTimers();
    _interaction = true;
    if (finish) finish();
  });
  return *this;
}

void GuideWindow::Fire(std::function<void()>& event) const {
  // The slot is emptied before the call, so the callback can already set the next one.
  if (const auto call = repeatClick ? event : std::exchange(event, nullptr)) call();
}

void GuideWindow::OnClick_Inside() {
  if (!_interaction) return;
  Fire(_eventClick_Inside);
  Fire(_eventClick);
}

void GuideWindow::OnClick_Outside() {
  if (!_interaction) return;
  // A step that waits for an inside tap answers a miss with a hint, and _eventClick is not fired.
  if ((_eventClick_Inside || _eventPointerDown_Inside) && !_eventClick_Outside) return Nudge();
  Fire(_eventClick_Outside);
  Fire(_eventClick);
}

void GuideWindow::Nudge() {
  // Further misses do not restart a running hint. The dimming stays at its end value until the
  // focus is set anew.
  if (!IsTweening(_rect_focus->object()))
    ScaleTo(_rect_focus->object(), 1, 0.5f).From(1.2f).With(Ease::InBack).RealTime();
  if (!IsTweening(*_image_dim)) ColorTo(*_image_dim, {0, 0, 0, 0.4f}, 1).From({0, 0, 0, 0}).RealTime();
}

void GuideWindow::OnPointerUp_Inside() {
  // Unlike clicks, presses and releases are used up even with repeatClick.
  if (_interaction && _eventPointerUp_Inside) std::exchange(_eventPointerUp_Inside, nullptr)();
}

void GuideWindow::OnPointerDown_Inside() {
  if (_interaction && _eventPointerDown_Inside) std::exchange(_eventPointerDown_Inside, nullptr)();
}
