// The panels that cover the screen while the game waits.
#include "ui/framework/UIManager.h"
#include "ui/framework/panels/UIPanel_Wait.h"

static constexpr double kLongestRequest = 10, kHideDelay = 0.2;

Job<> UIManager::ShowWait(bool show, bool visible_loading_bar) {
  return Start(CoShowWait(EUIPanelType::Panel_Wait, show, kLongestRequest, visible_loading_bar));
}

Job<> UIManager::ShowWaitGlobal(bool show, int32_t force_hide_sec, bool visible_loading_bar) {
  return Start(CoShowWait(EUIPanelType::Panel_WaitGlobal, show, force_hide_sec, visible_loading_bar));
}

Task<> UIManager::CoShowWait(EUIPanelType panelType, bool show, double longest, bool visible_loading_bar) {
  const Ref<UIPanel_Wait> panel = co_await GetPanel<UIPanel_Wait>(panelType);
  if (!panel || (!show && !panel->IsShow())) co_return;
  if (!show) co_return panel->HideAfter(kHideDelay);
  if (!panel->IsShow()) {
    panel->VisibleLoadingBar(visible_loading_bar);
    panel->Show();
  }
  if (longest <= 0) co_return;
  panel->StopTimer();  // the next request is covered, too: on a slow line a second tap would send it again
  panel->HideAfter(longest);
}
