/*
 * Shows the voice, the hints and fingers, the black and the logo that lie over the HUD. StartTalk
 * prepares the box and the clock and hands the lines to CoTalk, which shows them one by one
 * through CoShowLine and CoPass, sets the clock going again and calls `onEnd`; several scenes put
 * up their hint there. Talks count real time, because the game usually stands still meanwhile.
 * Most hints share `_gbjFinger_1`, so one scene is to be stopped before the next is started.
 */
#include "ui/tutorial/dungeon/UIPanel_Tutorial.h"

#include "core/GameOption.h"
#include "data/lookups/Tutorial.h"
#include "engine/tween/TweenPlayer.h"
#include "engine/window/Input.h"
#include "ui/tutorial/Lesson.h"
#include "ui/tutorial/TutorialButtonGuideWindow.h"
#include "ui/tutorial/steps/GuideMark.h"

REGISTER_COMPONENT(UIPanel_Tutorial);

namespace {

constexpr char kTalkRoutine[] = "CoTalk";
constexpr Color kBlack{0, 0, 0, 1};
// In the panel's units. OffsetOfCell subtracts it and StartScene_800_Equip_2 adds it back: a cell
// at (-130, -170) gives the offset (100, 0), and the drag starts at (-130, -170) again.
constexpr Vec2 kFirstCell{-230, -170};

// Lets a finger tap, or hold still.
void LetTap(SceneObject& finger, bool taps) {
  finger.GetComponentInChildren<engine::PositionTween>(true)->SetEnabled(taps);
}

}  // namespace

void UIPanel_Tutorial::OnCreated() {
  UIPanel_Base::OnCreated();
  // Kept because StartScene_800_Equip_2 moves the hint; adding to its current place would let the
  // offsets pile up from call to call.
  _equip_hint_place = RectTransform::Of(*_gbjScene_800_Equip_2)->AnchoredPosition();
}

void UIPanel_Tutorial::Show() {
  UIPanel_Base::Show();
  GameOption::Instance()._isAutoBattle = true;
  // This also puts out locks, talk and black, so whatever is to be seen must be started after
  // Show.
  for (const auto& child : object().Children()) child->SetActive(false);
}

bool UIPanel_Tutorial::IsBlocking() const {
  return _gbjControlLock->IsActive() || _gbjControlLock_2->IsActive() || _gbjTalkDim->IsActive();
}

// ---- The black and the logo ----

void UIPanel_Tutorial::StartFadeIn(float fadeTime) {
  _fadeInOut->object().SetActive(true);
  ColorTo(*_fadeInOut, kBlack.WithAlpha(0), fadeTime).From(kBlack).RealTime().OnEnd([this] {
    _fadeInOut->object().SetActive(false);
  });
}

void UIPanel_Tutorial::StartFadeOut(float fadeTime) {
  _fadeInOut->object().SetActive(true);
  // The image stays on when the black is reached, until StartFadeIn takes it away.
  ColorTo(*_fadeInOut, kBlack, fadeTime).From(kBlack.WithAlpha(0)).RealTime();
}

void UIPanel_Tutorial::ShowLogo() {
  _logo->object().SetActive(true);
  _logoDim->object().SetActive(true);
  FadeTo(*_logo, 1, 2).From(0).RealTime();
  // After 5 seconds of waiting and 3 of fading the screen is black at second 8. HideLogo fades
  // only the logo and leaves this black standing.
  ColorTo(*_logoDim, kBlack, 3).From(kBlack.WithAlpha(0)).Delay(5).RealTime();
}

void UIPanel_Tutorial::HideLogo() { FadeTo(*_logo, 0, 2).RealTime(); }

// ---- Talks ----

Job<> UIPanel_Tutorial::StartTalk(Talks talks, TalkManner manner, std::function<void()> onEnd) {
  if (manner.checkTimeScale) engine().clock.time_scale = manner.timeScale;
  // CoTalk reads this at its end, so the manner of the latest talk decides whether the clock is
  // set to 1.
  _tempCheckTimeScale = manner.checkTimeScale;
  _gbjTalk->object().SetActive(true);
  // An earlier talk may have left the box faded out.
  _gbjTalk->alpha = 1;
  _gbjTalkDim->SetActive(manner.isLock);
  EmptyLines();
  return StartRoutine(CoTalk(std::move(talks), manner, std::move(onEnd)), kTalkRoutine);
}

void UIPanel_Tutorial::StopTalk() {
  _gbjTalk->object().SetActive(false);
  _gbjTalkDim->SetActive(false);
  // The end of CoTalk is then not reached: `onEnd` is not called, and the clock keeps the scale
  // that the talk gave it.
  StopRoutine(kTalkRoutine);
}

void UIPanel_Tutorial::EmptyLines() {
  for (const auto& box : _textTalks) box->SetText("");
}

Task<> UIPanel_Tutorial::CoTalk(Talks talks, TalkManner manner, std::function<void()> onEnd) {
  constexpr float kFadeSeconds = 0.5f;
  _gbjTalkNext->SetActive(false);
  for (size_t line = 0; line < talks.size(); ++line) {
    const size_t box = line % _textTalks.size();
    if (box == 0) EmptyLines();
    co_await CoShowLine(_textTalks[box], talks[line], manner);
  }
  // Without `isAutoHide` the last lines and the dim stay up, though the clock is still released
  // below.
  if (manner.isAutoHide) {
    co_await CoPass(kFadeSeconds, manner.isInput, [this](float time) { _gbjTalk->alpha = 1 - time / kFadeSeconds; });
    _gbjTalk->object().SetActive(false);
    _gbjTalkDim->SetActive(false);
  }
  // The clock comes before `onEnd`, since that may start another talk which stops the game again.
  if (_tempCheckTimeScale) engine().clock.time_scale = 1;
  if (onEnd) onEnd();
}

Task<> UIPanel_Tutorial::CoShowLine(Ref<Text> box, std::string line, TalkManner manner) {
  box->SetText(manner.isInput ? line + "  " : line);
  if (manner.isStartFade)
    co_await CoPass(0.5f, manner.isInput, [&](float time) { box->color = Color{}.WithAlpha(2 * time); });
  // A tap may have cut the fade short. It only completes the line; leaving it takes another tap.
  box->color = Color{};
  if (!manner.isInput) co_return co_await engine::RealSeconds(3);

  const RectTransform& rect = box->rect();
  // In a box 400 wide, a text of 300 puts the sign 200 + 150 = 350 from the box's position. A
  // longer text counts as 400, so the sign goes no further than 400.
  const float half_width = std::min(box->PreferredWidth(), rect.Width()) / 2;
  _gbjTalkNext->SetAnchoredPosition(rect.AnchoredPosition() + Vec2{rect.Width() / 2 + half_width, 0});
  // Off during the first second, on during the next, and so on.
  const auto blink = [this](float time) { _gbjTalkNext->SetActive(static_cast<int64_t>(time) % 2 == 1); };
  co_await CoPass(std::numeric_limits<float>::infinity(), true, blink);
  _gbjTalkNext->SetActive(false);
}

Task<> UIPanel_Tutorial::CoPass(float seconds, bool ends_by_tap, std::function<void(float)> show) {
  // `show` gets 0 first but never the full time, so callers set the final state themselves.
  for (float time = 0; time < seconds; time += engine().clock.real_frame_time) {
    show(time);
    // Waiting before the test keeps a tap that ended one pass from ending the next within the same
    // frame.
    co_await engine::NextFrame();
    const engine::Pointer* finger = engine().Get<engine::Input>().Find(0);
    if (ends_by_tap && finger && finger->pressed) break;
  }
}

// ---- Fingers ----

Vec2 UIPanel_Tutorial::PlaceOf(std::string_view widget, Vec2 otherwise) const {
  const RectTransform* found = GuideMark::FindOnScreen(widget);
  return found ? object().ToLocal(found->ScreenRect().Center()) : otherwise;
}

Vec2 UIPanel_Tutorial::OffsetOfCell(const SceneObject& cell) const {
  return object().ToLocal(RectTransform::Of(cell)->ScreenRect().Center()) - kFirstCell;
}

void UIPanel_Tutorial::Point(SceneObject& finger, Vec2 place) {
  finger.SetActive(true);
  AimFinger(finger, engine::Rect::Around(object().ToWorld(place), {}));
}

void UIPanel_Tutorial::StartHint(SceneObject& hint, Vec2 place) {
  hint.SetActive(true);
  Point(*_gbjFinger_1, place);
}

void UIPanel_Tutorial::StopHint(SceneObject& hint) {
  // This hides the first finger, whichever scene has placed it.
  hint.SetActive(false);
  HideFinger();
}

engine::Tween UIPanel_Tutorial::StartDragging(SceneObject& hint, Vec2 from, Vec2 to) {
  // An older drag must not go on moving the finger, and the new one starts from where StartHint
  // puts it.
  KillTweens(*_gbjFinger_1);
  StartHint(hint, from);
  LetTap(*_gbjFinger_1, false);
  return engine::LocalMoveTo(*_gbjFinger_1, to, 1).With(Ease::OutSine).Loops(engine::Tween::kForever);
}

void UIPanel_Tutorial::StopDragging(SceneObject& hint) {
  KillTweens(*_gbjFinger_1);
  StopHint(hint);
  LetTap(*_gbjFinger_1, true);
}

// ---- Scenes ----

void UIPanel_Tutorial::StartScene_200_Lantern(Talks talks) {
  StartTalk(std::move(talks), {}, [this] {
    // The widget is looked up when the talk is over, so the finger goes to where it stands by
    // then.
    StartHint(*_gbjScene_200_Lantern, PlaceOf("QuickSlot_Source0", {-145, -183}));
  });
}

Job<> UIPanel_Tutorial::StopScene_2_Lantern(Talks talks, std::function<void()> onEnd) {
  StopHint(*_gbjScene_200_Lantern);
  return StartTalk(std::move(talks), {.isAutoHide = false}, std::move(onEnd));
}

void UIPanel_Tutorial::StartScene_300_Move(Talks talks) {
  StartTalk(std::move(talks), {}, [this] { StartHint(*_gbjScene_300_Move, PlaceOf("Button_Right", {-40, -480})); });
}

Job<> UIPanel_Tutorial::StopScene_300_Move(Talks talks, std::function<void()> onEnd) {
  StopHint(*_gbjScene_300_Move);
  return StartTalk(std::move(talks), {}, std::move(onEnd));
}

void UIPanel_Tutorial::StartScene_400_Shelf(Talks talks) {
  StartTalk(std::move(talks), {}, [this] { StartHint(*_gbjScene_400_Shelf, PlaceOf("Button_Action", {280, -480})); });
}

void UIPanel_Tutorial::StartScene_800_Equip_1() {
  _gbjScene_800_Equip_1->SetActive(true);
  // The third finger is used here, which HideFinger and StopHint do not touch.
  Point(*_gbjFinger_3, PlaceOf("Button Inventory", {265, -530}));
}

void UIPanel_Tutorial::StopScene_800_Equip_1() {
  _gbjScene_800_Equip_1->SetActive(false);
  _gbjFinger_3->SetActive(false);
}

void UIPanel_Tutorial::StartScene_800_Equip_2(Vec2 addPos) {
  RectTransform::Of(*_gbjScene_800_Equip_2)->SetAnchoredPosition(_equip_hint_place + addPos);
  StartDragging(*_gbjScene_800_Equip_2, kFirstCell + addPos, PlaceOf("_equipment_slots/_portrait", {-110, 250}))
      .RealTime();
}

void UIPanel_Tutorial::StartScene_900_Map_1() { StartHint(*_gbjScene_900_Map, PlaceOf("QuickSlots", {25, -183})); }
void UIPanel_Tutorial::StartScene_900_Map_2() { Point(*_gbjFinger_1, PlaceOf("MiniMap", {-220, 330})); }

void UIPanel_Tutorial::StartScene_1300_QuickSlots() {
  const Vec2 middle = PlaceOf("QuickSlots", {0, -183}), half_way{100, 0};
  // Around a middle of (0, -183) the finger sweeps from (100, -183) to (-100, -183).
  StartDragging(*_gbjScene_1300_QuickSlots, middle + half_way, middle - half_way);
}

Task<> UIPanel_Tutorial::CoLevelUp() {
  constexpr TalkManner kAside{.isLock = false, .isStartFade = false, .checkTimeScale = false};
  LockControl(true);
  co_await engine::RealSeconds(1);
  // `pause` holds the game until the routine ends. The talks therefore leave the clock alone, and
  // LockControl, not their dim, keeps fingers off the HUD.
  const Lesson::Lock pause = Lesson::StopTheGame(TimeScaler::EPauseOwnerType::Tutorial_LevelUp);
  co_await StartTalk(TutorialTalk(1600), kAside);
  Point(*_gbjFinger_1, PlaceOf("Button Player Info", {23, -600}));
  Point(*_gbjFinger_2, PlaceOf("Button Skill", {160, -600}));
  co_await engine::RealSeconds(2);
  co_await StartTalk(TutorialTalk(1610), kAside);
  HideFinger();
  _gbjFinger_2->SetActive(false);
  LockControl(false);
}
