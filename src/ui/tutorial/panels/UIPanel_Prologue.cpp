#include "app/sound/GameSoundManager.h"
#include "core/Analytics.h"
#include "data/GlobalData.h"
#include "engine/tween/Sequence.h"
#include "engine/ui/Ui.h"
#include "enums/Resource.h"
#include "records/Database.h"
#include "ui/framework/UIPanel_Base.h"
#include "ui/framework/UISound.h"

namespace {

constexpr sound kPrologueMusic{249000};

// Tells how it came to be evening: a column of pictures and lines passes by, and then it hides itself.
class UIPanel_Prologue final : public UIPanel_Base {
 public:
  UIPanel_Prologue() { pTweenFade(false); }

  void Show() override {
    UIPanel_Base::Show();
    Analytics::LogEvent("intro_start");
    engine().clock.time_scale = 1;
    GameSoundManager::Instance().PlayMusic(kPrologueMusic, 0.3f, false, 5);
    for (const auto& line : _story_items) line->color.a = 0;
    _story_wrapper->alpha = 0;
    Column().SetAnchoredPosition({0, 1240});
    // Who has made a hero before knows the story.
    _btn_skip->SetActive(GlobalData::Instance()._database->players.size() > 1);
    Tell();
  }

  void Hide() override {
    _timeline.Kill();
    UIPanel_Base::Hide();
    Analytics::LogEvent("intro_hide");
  }

  void OnStroyFinish() {
    GameSoundManager::Instance().StopAllMusic(4);
    FadeTo(*_story_wrapper, 0, 1).RealTime().OnEnd(Bind(this, &UIPanel_Prologue::Hide));
  }

  void OnClick_Skip() {
    PlayButtonSound();
    _btn_skip->SetActive(false);
    _timeline.Kill();
    OnStroyFinish();
  }

  FIELDS(UIPanel_Base, _story_wrapper, _story_items, _btn_skip)

 private:
  RectTransform& Column() const { return *RectTransform::Of(_story_wrapper->object()); }

  void Tell() {
    struct Move {
      float y, seconds;
    };
    // To the next picture, then a drift while its line is read.
    static constexpr Move kMoves[] = {{615, 2},   {605, 1.5f},  {160, 1},   {150, 1.5f},   {-270, 1},  {-280, 1.5f},
                                      {-960, 1},  {-970, 1.5f}, {-1440, 1}, {-1450, 1.5f}, {-2084, 1}, {-2094, 1.5f},
                                      {-2685, 2}, {-2695, 3},   {-3300, 2}, {-3318, 2}};
    static constexpr float kLineTimes[] = {1, 3.5f, 6, 8.5f, 11, 13.5f, 17, 22, 24};
    _timeline.Kill();
    _timeline = engine::Sequence(*this);
    _timeline.Append(FadeTo(*_story_wrapper, 1, 1));
    _timeline.Wait(1);
    for (const Move& move : kMoves)
      _timeline.Append(TweenTo(Column(), &RectTransform::AnchoredPosition, &RectTransform::SetAnchoredPosition,
                               {0, move.y}, move.seconds)
                           .With(Ease::InOutSine));
    for (size_t i = 0; i < std::min(std::size(kLineTimes), _story_items.size()); ++i)
      _timeline.Insert(kLineTimes[i], FadeTo(*_story_items[i], 1, 1));
    _timeline.RealTime().OnEnd([this] { OnStroyFinish(); });
  }

  Ref<CanvasGroup> _story_wrapper;
  std::vector<Ref<Text>> _story_items;  // in the order of reading
  Ref<SceneObject> _btn_skip;
  engine::Sequence _timeline;
};
REGISTER_COMPONENT(UIPanel_Prologue);
OPERATIONS(UIPanel_Prologue, OnClick_Skip);

// A strip that rolls down by itself until the player drags it.
class UIPrologueDragObject final : public Component, public engine::DragListener {
 public:
  std::function<void()> eventDragFinish;  // it has come to one of its ends; again and again while it pushes there

  void OnStarted() override {
    if (!target) target = RectTransform::Of(object());
    targetPosition = target->object().LocalPosition();
  }

  void OnLateFrame() override {
    const float seconds = engine().clock.frame_time;
    _time_delay -= seconds;
    SceneObject& strip = target->object();
    strip.SetLocalPosition(engine::Mix(strip.LocalPosition(), targetPosition, std::min(seconds * 5, 1.0f)));
    if (_auto_drag) Move(-seconds * engine().Get<engine::Ui>().ScreenSize().y / 20);
  }

  void OnDrag(const engine::PointerEvent& event) override {
    if (event.id != 0 || _time_delay > 0) return;
    _auto_drag = false;
    Move(event.moved.y);
  }

  FIELDS(Component, target, _auto_drag, _time_delay)

 private:
  void Move(float by) {
    constexpr float kLowest = -3500, kHighest = 3700;
    targetPosition.y += by;
    if ((targetPosition.y < kLowest || targetPosition.y > kHighest) && eventDragFinish) eventDragFinish();
    targetPosition.y = std::clamp(targetPosition.y, kLowest, kHighest);
  }

  engine::Vec3 targetPosition;
  Ref<RectTransform> target;  // none: its own
  bool _auto_drag = true;
  float _time_delay = 3;  // seconds before a drag counts
};
REGISTER_COMPONENT(UIPrologueDragObject);

}  // namespace
