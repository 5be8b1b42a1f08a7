/*
 * Puts the question about leaving in front of its siblings each time it shows. Either answer
 * clicks and hides the panel; confirming also hands the quit to LeaveRunThen.
 */
#include "game/dungeon/LeavingEarly.h"
#include "ui/framework/UIManager.h"
#include "ui/framework/UIPanel_Base.h"
#include "ui/framework/UISound.h"

namespace {

// Asks whether to leave the game, which waits for the answer.
class UIPanel_AskEscape final : public UIPanel_Base {
 public:
  void Show() override {
    UIPanel_Base::Show();
    if (UIManager* manager = UIManager::Instance()) manager->SetAsLastSibling(object());
  }

  bool HeedsBackInLessons() const override { return true; }

  void OnBtnConfirm() {
    PlayButtonSound();
    Hide();
    // Quitting is passed on as a callback, so LeaveRunThen decides when it runs.
    LeaveRunThen([] { engine::Engine::Current().Quit(); });
  }

  void OnBtnCancel() {
    PlayButtonSound();
    Hide();
  }
};
REGISTER_COMPONENT(UIPanel_AskEscape);
OPERATIONS(UIPanel_AskEscape, OnBtnConfirm, OnBtnCancel);

}  // namespace
