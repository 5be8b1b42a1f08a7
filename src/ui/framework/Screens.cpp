#include "ui/framework/Screens.h"

#include "ui/framework/UIManager.h"

void Tell(const std::string& line) { UIManager::ShowSimpleErrorMsg(line); }
void TellInBox(std::string message) { UIManager::PopupMessageBox(std::move(message)); }

void AskThen(std::string question, std::function<void()> yes) {
  UIManager::PopupMessageBox(std::move(question), EMessageBoxType::ConfirmCancel, [yes](bool confirmed) {
    if (confirmed) yes();
  });
}
