// What the player sees of requests: a spinner while they run, a message when they fail.
#include "net/http/WebClient.h"
#include "ui/framework/UIManager.h"

static void ShowWait(bool show, bool loading_bar) {
  constexpr EUIPanelType panel = EUIPanelType::Panel_Wait;
  UIManager* manager = UIManager::Instance();
  if (!manager) return;
  const bool is_hidden = manager->GetShowingPanel(panel) && !manager->IsShowingPanel(panel);
  if (show || !is_hidden) manager->ShowWait(show, loading_bar);  // idle requests hide it every frame
}

static bool ShowError(const std::string& text, const std::string& button, std::function<void()> closed) {
  UIManager* manager = UIManager::Instance();
  if (!manager) return false;
  manager->ShowMessageBox(
      text, EMessageBoxType::OK,
      [closed = std::move(closed)](bool) {
        if (closed) closed();
      },
      button);
  return true;
}

[[maybe_unused]] static const bool is_set = [] {
  WebClient::Surroundings& around = WebClient::Around();
  around.show_wait = ShowWait;
  around.show_error = ShowError;
  return true;
}();
