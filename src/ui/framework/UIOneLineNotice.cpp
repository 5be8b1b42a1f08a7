/*
 * Makes short-lived lines of text under the UIManager's object and animates them in real time.
 * General notices pass through a filter for repeats and a queue, whose count lives in a Notices
 * record of the current engine; gold and experience lines skip both. SetText sets up the whole
 * life of a notice at once, as delayed tweens, and the last of them destroys it. OnDestroyed then
 * gives its place in the queue back.
 */
#include "ui/framework/UIOneLineNotice.h"

#include "core/Handler.h"
#include "core/Messages.h"
#include "data/tables/TableManager.h"
#include "ui/framework/UIManager.h"
#include "ui/framework/UISound.h"
#include "ui/framework/parts/KeepsClear.h"

REGISTER_COMPONENT(UIOneLineNotice);

static constexpr float DEFAULT_HEIGHT = 150, kGainHeight = 120, kRise = 20;
static constexpr float kSeconds = 2, kNoticeFadeSeconds = 0.25f, kDistance = 1.5f;  // between two notices

namespace {
struct Notices {
  int32_t _noti_count = 0;  // under way
  std::string _last_formatted_notice;
  double _time_for_formatted_notice = 0;  // real time from which the last text may come again
};
Notices& Current() { return engine::Engine::Current().Get<Notices>(); }
}  // namespace

UIOneLineNotice* UIOneLineNotice::Make(std::string_view layout) {
  UIManager* manager = UIManager::Instance();
  if (!manager) return nullptr;
  SceneObject* made = manager->engine().Get<engine::LayoutFiles>().Make(layout, &manager->object());
  if (!made) return nullptr;
  manager->SetAsLastSibling(*made);
  return made->GetComponent<UIOneLineNotice>();
}

// A line that has yet to be read need not come once more: after many rewards at once it would lie over later screens.
bool UIOneLineNotice::IsWaiting(std::string_view text) {
  const UIManager* manager = UIManager::Instance();
  return manager && std::ranges::any_of(manager->object().Children(), [=](const auto& child) {
           // A start that is not yet past marks a notice as waiting; one that has begun no longer
           // holds back the same text.
           const auto* notice = child->template GetComponent<UIOneLineNotice>();
           return notice && notice->_begins >= manager->engine().clock.real_time && notice->pText() == text;
         });
}

void UIOneLineNotice::Spawn_UIOneLineNotice(std::string text, float startY) {
  Notices& notices = Current();
  const double now = engine::Engine::Current().clock.real_time;
  if (text == notices._last_formatted_notice && now < notices._time_for_formatted_notice) return;
  if (IsWaiting(text)) return;
  notices._last_formatted_notice = text;
  // Set only when a notice gets through, so refused repeats do not lengthen the second.
  notices._time_for_formatted_notice = now + 1;
  UIOneLineNotice* notice = Make("UIOneLineNotice");
  // The count before the increment is the place in the queue: with two under way the third gets 2
  // and waits 2 * 1.5 = 3 s.
  if (notice) notice->SetText(std::move(text), startY + DEFAULT_HEIGHT, notices._noti_count++);
}

// A gain of the world is told behind whatever opens next, that of a trade in front of its panel.
static void ShowGain(UIOneLineNotice* notice, std::string text) {
  if (!notice) return;
  UIManager& panels = *UIManager::Instance();
  // Make has put it last among its siblings, in front; with no panel showing it goes to the back
  // instead.
  if (!panels.GetShowingTopPanel()) panels.SetAsFirstSibling(notice->object());
  // Takes place 0 by default, so it starts at once whatever is queued.
  notice->SetText(std::move(text), kGainHeight);
}

void UIOneLineNotice::Spawn_CollectingGoldNotice(int64_t gold) {
  ShowGain(Make("UIText_Gold"), "G+" + std::to_string(gold));
}

void UIOneLineNotice::Spawn_CollectingExpNotice(int64_t exp) {
  ShowGain(Make("UIText_Exp"), "EXP+" + std::to_string(exp));
}

void UIOneLineNotice::Noti_Received_Mailitem() {
  using ObserverSystem::Msg::OnHUDNotice;
  PlayUISound(sound::Quest_Reward);
  Spawn_UIOneLineNotice(TableManager::GetString(189 /* A letter has come */));
  ObserverSystem::Handler::Broadcast(OnHUDNotice(OnHUDNotice::Mail, true));
}

const std::string& UIOneLineNotice::pText() const { return _text->GetText(); }

void UIOneLineNotice::SetText(std::string text, float startY, int32_t notice_count) {
  _text->SetText(std::move(text));
  CanvasGroup& group = *GetComponent<CanvasGroup>();
  group.alpha = 0;
  RectTransform& moving = _rect_wrapper ? *_rect_wrapper : _text->rect();
  // The new text has to be laid out first, since raise_others copies the height a few lines below.
  moving.LayoutNow();
  moving.object().SetLocalPosition({0, startY, 0});

  const float delay = static_cast<float>(notice_count) * kDistance;
  // IsWaiting compares this with the clock.
  _begins = engine().clock.real_time + delay;
  // Whatever opens meanwhile can be read.
  const auto keep_clear = [this, &moving] {
    const float way = KeepsClear::WayAround(moving.ScreenRect());
    // Shifts the notice's own object and leaves the local position of `moving` to the tween.
    if (way != 0) object().SetPosition(object().Position() + engine::Vec3{0, way, 0});
  };
  // What can still be read makes room.
  const auto raise_others = [this, height = moving.Size().y] {
    for (const auto& child : object().Parent()->Children()) {
      const auto* other = child->GetComponent<UIOneLineNotice>();
      // Passes over itself and those still at alpha 0, which wait for their turn.
      if (other && other != this && other->_rect_wrapper && child->GetComponent<CanvasGroup>()->alpha > 0)
        LocalMoveYTo(*child, child->LocalPosition().y + height, kNoticeFadeSeconds).RealTime();
    }
  };
  // Notices start 1.5 s apart but last 2.25 s, so the one before is still visible for 0.75 s and
  // has to move up. One without a delay raises nobody.
  if (delay > 0) engine().scheduler.CallLater(this, delay, raise_others, 0, /*real=*/true);
  LocalMoveYTo(moving.object(), startY + kRise, kSeconds).Delay(delay).RealTime().OnStep(keep_clear);
  FadeTo(group, 1, kNoticeFadeSeconds).Delay(delay).RealTime().OnEnd(Bind(this, &UIOneLineNotice::PlayShine));
  // At place 2 the fade out starts at 3 + 2 = 5 s, and the object goes at 5.25 s.
  FadeTo(group, 0, kNoticeFadeSeconds).Delay(delay + kSeconds).RealTime().OnEnd(Bind(this, [this] {
    object().Destroy();
  }));
}

void UIOneLineNotice::PlayShine() {
  if (!_shine) return;
  TweenValue<float>(_shine.get(), 0, 1, 0.6f, [shine = _shine](float at) { shine->effects.shine = at; }).RealTime();
}

// Also when a scene change takes it away.
void UIOneLineNotice::OnDestroyed() { Current()._noti_count = std::max(Current()._noti_count - 1, 0); }
