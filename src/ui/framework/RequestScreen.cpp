// How the player sees that a request is on its way, or has failed.
#include "net/http/WebClient.h"
#include "ui/framework/UIManager.h"

static void ShowWait(bool show, bool loading_bar) {
  if (UIManager* manager = UIManager::Instance()) manager->ShowWait(show, loading_bar);
}

static void ShowError(std::string text, std::string button, std::function<void()> closed) {
  if (UIManager* manager = UIManager::Instance())
    manager->ShowMessageBox(
        std::move(text), EMessageBoxType::OK, [closed = std::move(closed)](bool) { closed(); }, std::move(button));
}

[[maybe_unused]] static const bool registered = [] {
  WebClient::Around().show_wait = ShowWait;
  WebClient::Around().show_error = ShowError;
  return true;
}();
