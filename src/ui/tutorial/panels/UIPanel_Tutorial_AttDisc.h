#pragma once
#include "core/Handler.h"
#include "ui/tutorial/TutorialButtonGuideWindow.h"
#include "ui/tutorial/UIPanel_TutorialBase.h"

class UIPanel_HUD;

// Teaches fighting in the first dungeon: it stops the game for a blow, for a skill and for a potion.
class UIPanel_Tutorial_AttDisc final : public UIPanel_TutorialBase, public ObserverSystem::Listener {
 public:
  void Show() override;
  void Hide() override;
  void HideContent();
  void OnBtnComment();

  // Lessons that it does not give by itself.
  Task<> CoHowToUseQuickSlot();
  Task<> CoHowToSwitchOnAutoBattle();
  Task<> CoNoticeAttackSettings();

  void OnCreated() override;
  void OnFrame() override;
  void OnDestroyed() override { DestroyWindow(); }
  void OnEvent(const ObserverSystem::Msg::Base&) override {}
  FIELDS(UIPanel_Base, _gbjComment, _textComment, _gbjLock, _gbjBattleSetCursor, _gbjFingerAction)

 private:
  Task<> CoRunSteps();
  Task<> CoHowToAttack();
  Task<> CoHowToUseHPPotion();
  Task<> CoHowToUseMPPotion();

  void BeginStep(const char* event);
  // Waits until a living monster is near, and turns the hero to it.
  Task<> FaceMonster();
  Task<> AwaitDeaths(size_t count);
  Task<> AwaitWounds();
  // Stops the game until that part of the HUD is tapped, and notes the step.
  Task<> Spotlight(std::string name, TutorialButtonGuideWindow::Hint hint, int32_t step);
  Task<> AwaitComment(std::string text);
  SceneObject* InHud(std::string_view name) const;
  void DestroyWindow();

  Ref<SceneObject> _gbjComment, _gbjLock, _gbjBattleSetCursor, _gbjFingerAction;
  Ref<Text> _textComment;
  std::function<void()> _onTalk;
  Ref<UIPanel_HUD> _panel_hud;
  bool heal = false;  // the quick slots are kept ready
  Ref<TutorialButtonGuideWindow> _tutorial_guide_window;
};
