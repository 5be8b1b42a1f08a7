/*
 * Gives panels their common life: Show and Hide fade a CanvasGroup, run the event callbacks, stop
 * or resume the time and switch the HUD. _isShow changes as soon as either is called, while the
 * object stays active until FinishHide, so a panel that is active but not open is fading out. Show
 * relies on that to settle callbacks left from the last closing. The fades run in real time and
 * therefore also end while the game is paused.
 */
#include "ui/framework/UIPanel_Base.h"

#include "core/Analytics.h"
#include "core/EnumName.h"
#include "game/village/RegionManager.h"
#include "ui/framework/UIManager.h"
#include "ui/framework/panels/UIPanel_ContentsInformation.h"
#include "ui/hud/UIPanel_Log.h"

REGISTER_COMPONENT(UIPanel_Base);
OPERATIONS(UIPanel_Base, Hide, ShowHelp);

static constexpr float kFadeSeconds = 0.1f;

static void Call(const std::function<void()>& event) {
  const auto copy = event;  // it may clear itself
  if (copy) copy();
}

// Lets layouts write a value by its name.
template <class E>
static bool FindByName(std::string_view text, E& found) {
  // Tries the numbers 0 to 63, so a value from 64 on would not be found. `found` keeps its old
  // value when no name matches.
  for (int32_t number = 0; number < 64; ++number) {
    if (EnumName(static_cast<E>(number)) != text) continue;
    found = static_cast<E>(number);
    return true;
  }
  return false;
}
bool FromText(std::string_view text, EPanelKind& kind) { return FindByName(text, kind); }
bool FromText(std::string_view text, ETopBar& bar) { return FindByName(text, bar); }
bool FromText(std::string_view text, TimeScaler::EPauseOwnerType& owner) { return FindByName(text, owner); }

void UIPanel_Base::ListFields(engine::FieldList& fields) {
  fields.Add("fades", _tweenFade);
  fields.Add("keeps_hud", showHud);
  fields.Add("closes_by_back", _closes_by_back);
  fields.Add("kind", _kind);
  fields.Add("backdrop", _is_backdrop);
  fields.Add("lesson", _is_lesson);
  fields.Add("pauses", _pauses);
  fields.Add("dim", _has_dim);
  fields.Add("top_bar", _top_bar);
}

// Starts invisible, so that the first Show has something to fade from.
void UIPanel_Base::OnCreated() { pCanvasGroup().alpha = 0; }

CanvasGroup& UIPanel_Base::pCanvasGroup() {
  if (auto* group = GetComponent<CanvasGroup>()) return *group;
  CanvasGroup& group = object().AddComponent<CanvasGroup>();
  group.alpha = 0;
  return group;
}

bool UIPanel_Base::IsShow() const {
  const auto* group = GetComponent<CanvasGroup>();
  return _isShow && object().IsActiveInScene() && group && group->alpha == 1;
}

void UIPanel_Base::CancelTween() { KillTweens(pCanvasGroup()); }

void UIPanel_Base::SetButtonInteraction(bool interactable) { engine::SetButtonsInteractable(object(), interactable); }

Job<> UIPanel_Base::Closed() {
  Job<> closed;
  // Takes the one place that AfterClose has: it replaces a callback set before, and a later
  // AfterClose replaces this one.
  AfterClose([closed]() mutable { closed.Finish(); });
  return closed;
}

void UIPanel_Base::Show() {
  // Has to come before CancelTween and before _isShow is set, as it tells from the old state
  // whether a fade out was under way.
  if (!IsOpen()) ForgetClose();
  Analytics::SetCurrentScreen(object().name, "UIPanel");
  Analytics::LogEvent("show_panel_" + EnumName(_uipanel_type));
  engine::SetButtonsInteractable(object(), true, true);
  CancelTween();
  if (const UIManager* manager = UIManager::Instance()) {
    RectTransform& rect = RectTransform::Need(object());
    rect.SetAnchor({0.5f, 0.5f});
    rect.SetSize(manager->pCanvas().Reference());
  }
  Call(eventShow);
  object().SetActive(true);
  if (_tweenFade) {
    // The HUD of a screen goes only when the fade in is complete, so no gap shows behind a half
    // transparent panel.
    FadeTo(pCanvasGroup(), 1, kFadeSeconds).RealTime().OnEnd(Bind(this, [this] { ShowMainCamera(showHud); }));
  } else {
    pCanvasGroup().alpha = 1;
  }
  _isShow = true;
  PauseGame(true);
}

void UIPanel_Base::PauseGame(bool pauses) const {
  TimeScaler* time = _pauses == TimeScaler::EPauseOwnerType::End ? nullptr : TimeScaler::Instance();
  if (time) pauses ? time->Pause(_pauses) : time->Resume(_pauses);
}

void UIPanel_Base::Hide() {
  SetButtonInteraction(false);
  CancelTween();
  // Remembered now, because FinishHide may run after the fade and must know whether this call
  // closed a visible panel.
  const bool was_active = object().IsActive();
  if (was_active) {
    Call(eventHide_Start);
    // Emptied before it runs, so it is called once per closing and may itself set a new one.
    Call(std::exchange(_at_close, nullptr));
  }
  ShowMainCamera(true);
  // From here IsOpen is false, although the object stays active until the fade ends.
  _isShow = false;
  PauseGame(false);
  if (_tweenFade) {
    FadeTo(pCanvasGroup(), 0, kFadeSeconds).RealTime().OnEnd(Bind(this, [this, was_active] {
      FinishHide(was_active);
    }));
  } else {
    FinishHide(was_active);
  }
}

void UIPanel_Base::FinishHide(bool was_active) {
  object().SetActive(false);
  // Hiding a panel that was inactive already runs none of the closing callbacks.
  if (!was_active) return;
  Call(eventHide_End);
  Call(std::exchange(_after_close, nullptr));
}

// A panel that comes back while it fades out has been closed all the same; one that was put away with a scene has not.
void UIPanel_Base::ForgetClose() {
  // Dropped without a call: if the panel was closed, Hide has run it already.
  _at_close = nullptr;
  const auto then = std::exchange(_after_close, nullptr);
  // Still active means that it was fading out. Show is about to kill that fade, and with it the
  // FinishHide that would have made this call, so it is made here.
  if (then && object().IsActive()) then();
}

Task<bool> UIPanel_Base::HideByBackButton() {
  if (_closes_by_back) Hide();
  co_return _closes_by_back;
}

void UIPanel_Base::ShowMainCamera(bool show) {
  UIManager* manager = UIManager::Instance();
  if (_kind != EPanelKind::Screen || !manager) return;
  std::string others;
  if (show) {
    // Leaves this panel out, so only other screens keep the HUD off. With two open, closing the
    // first finds the second's name and the HUD stays off; closing the second finds none and it
    // returns.
    for (const EUIPanelType type : manager->ShowingFullScreens())
      if (type != _uipanel_type) others += " " + EnumName(type);
    EditorDebug::Log("Showing Panels" + others);
  }
  if (SceneObject* hud = UIManager::HUD()) hud->SetActive(show && others.empty());
  if (show) UIPanel_Log::UpdateCanvas();
}

void UIPanel_Base::ShowHelp() {
  Start(UIPanel_ContentsInformation::ShowInformation(UIManager::Instance(), 90002 /* The Dungeons */,
                                                     90003 /* A dungeon has many stages */));
}

void UIPanel_Base::EnterStageRelationQuest(int32_t dungeonID, int32_t stageNumber, std::function<void()> callback) {
  const auto answered = [this, callback](WebClientRespose answer) {
    if (answer == WebClientRespose::Success) {
      // The hero leaves, so whatever was to follow the closing of this panel must not run.
      eventHide_End = nullptr;
    } else if (answer != WebClientRespose::NoDungeonData && callback) {
      callback();
    }
  };
  RegionManager* village = RegionManager::Instance();
  // Counts as a failure, so the callback runs at once, before this returns.
  if (!village) return answered(WebClientRespose::Postponed);
  village->EnterStage(dungeonID, stageNumber, {}, Bind(this, answered));
}
