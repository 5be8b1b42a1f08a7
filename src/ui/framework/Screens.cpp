/*
 * Carries lines, questions and panel requests to UIManager. Opening a panel goes from OpenPanel
 * through UsePanel to a detached coroutine that waits for the panel; if there is no manager or no
 * panel, the callback does not run.
 */
#include "ui/framework/Screens.h"

#include "data/PlayedHero.h"
#include "records/Player.h"
#include "ui/framework/UIManager.h"
#include "ui/framework/UIPanel_Base.h"

void Tell(const std::string& line) { UIManager::ShowSimpleErrorMsg(line); }
void TellInBox(std::string message) { UIManager::PopupMessageBox(std::move(message)); }

void TellOfFullBags(int32_t text) {
  const auto open_bags = [](bool confirmed) {
    if (confirmed) OpenPanel(EUIPanelType::Panel_Inventory_WithEquipment);
  };
  if (UIManager* panels = UIManager::Instance())
    panels->ShowMessageBox(TableManager::GetString(text), EMessageBoxType::ConfirmCancel, open_bags,
                           TableManager::GetString(246904 /* To the bags */));
}

bool RequireLessons() {
  if (!TheHero().tutorial_complete) Tell(3219 /* After the lessons */);
  return TheHero().tutorial_complete;
}

void AskThen(std::string question, std::function<void()> yes) {
  UIManager::PopupMessageBox(std::move(question), EMessageBoxType::ConfirmCancel, [yes](bool confirmed) {
    if (confirmed) yes();
  });
}

// The callback is taken by value, as the coroutine can outlive the call that started it.
static Task<> CoUsePanel(Ref<UIManager> panels, EUIPanelType type, std::function<void(UIPanel_Base&)> use) {
  if (const Ref<UIPanel_Base> panel = co_await panels->GetPanel(type)) use(*panel);
}

void UsePanel(EUIPanelType type, std::function<void(UIPanel_Base&)> use) {
  if (UIManager* panels = UIManager::Instance()) engine::Detach(CoUsePanel(panels, type, std::move(use)));
}

void OpenPanel(EUIPanelType type, std::function<void(UIPanel_Base&)> fill) {
  UsePanel(type, [fill = std::move(fill)](UIPanel_Base& panel) {
    panel.Show();
    UIManager::Instance()->BringToFront(panel);
    // Comes last, so that what it sets is not undone by Show, and the panel is already in front.
    if (fill) fill(panel);
  });
}
