// The back key.
#include "data/tables/TableManager.h"
#include "ui/framework/UIManager.h"
#include "ui/framework/UIPanel_Base.h"

Task<bool> UIManager::HideByBackButton() {
  if (_ignore_back_button) {
    UIPanel_Base* front = FrontmostWhich([](const UIPanel_Base& each) { return !each.IsBackdrop(); });
    if (!front || !front->HeedsBackInLessons()) co_return false;
    co_return co_await front->HideByBackButton();
  }
  // What the player has not even seen to be waiting only delays the press, and that is meant for what is open by now.
  constexpr double kUnseen = 0.5;
  const double end = engine().clock.real_time + kUnseen;
  const auto is_waiting = [this] {
    return IsShowingPanel(EUIPanelType::Panel_Wait) || IsShowingPanel(EUIPanelType::Panel_WaitGlobal);
  };
  const auto in_front = [this] {
    const UIPanel_Base* panel = FrontmostWhich([](const UIPanel_Base& each) { return !each.IsBackdrop(); });
    return panel ? panel->PanelType() : EUIPanelType::None;
  };
  const EUIPanelType meant = in_front();
  while (is_waiting() && engine().clock.real_time < end) co_await engine::NextFrame();
  if (is_waiting()) {
    ShowSimpleErrorMsg(TableManager::GetString(698 /* Please wait */));
    co_return true;
  }
  if (in_front() != meant) co_return true;
  for (size_t i = object().ChildCount(); i-- > 0;) {
    SceneObject* child = object().Child(i);  // none if answers have taken some away
    auto* panel = child && child->IsActive() ? child->GetComponent<UIPanel_Base>() : nullptr;
    if (panel && !panel->IsOpen()) continue;  // it is fading out already
    try {
      if (panel && co_await panel->HideByBackButton()) co_return true;
    } catch (...) {
      engine::LogException("back key");  // the next panel is asked
    }
  }
  UIPanel_Base* hud = Registered(EUIPanelType::Panel_HUD);
  if (!hud || !hud->object().IsActiveInScene()) co_return false;
  co_return co_await hud->HideByBackButton();
}
