/*
 * Answers short questions about the hero's progress and the screen, and makes locks that hold a
 * setting for the length of a scope. Progress goes through TheHero, and saving it is a step of its
 * own. WaitingButton searches what is showing for the next button to tap. The back key flag of
 * UIManager is shared: LockBackKey and LetRoam write it, and IsLed reads it.
 */
#include "ui/tutorial/Lesson.h"

#include "app/scenes/Scenes.h"
#include "data/PlayedHero.h"
#include "data/lookups/Quests.h"
#include "engine/ui/Ui.h"
#include "game/commands/account/TutorialCommands.h"
#include "net/http/WebClient.h"
#include "records/Player.h"
#include "records/Quest.h"
#include "ui/hud/UIPanel_HUD.h"
#include "ui/items/ItemScreens.h"
#include "ui/npc/UIPanel_NpcMenu.h"
#include "ui/social/mail/UIPanel_PlayerMailbox.h"

namespace Lesson {

int32_t Level() { return TheHero().stat->level; }
bool IsDone(ETutorialMission mission) { return TheHero().IsTutorialCompleted(mission); }
void Complete(ETutorialMission mission) { TheHero().SetTutorialCompleted(mission); }
void Save() { WebClientController::Save_Tutorial(); }

void Reach(ETutorialMission mission, int32_t step) {
  if (!IsDone(mission)) TheHero().SetTutorialStep(mission, step);
}

void CompleteAndSave(ETutorialMission mission) {
  Complete(mission);
  Save();
}

static bool QuestHas(int32_t quest_id, bool DBGame_tb_player_npcquest::*mark) {
  const auto record = TheHero().GetNpcQuest(quest_id);
  // A quest without a record counts as unmarked, so all three questions answer false.
  return record && (*record).*mark;
}

bool HasBegun(int32_t quest_id) { return QuestHas(quest_id, &DBGame_tb_player_npcquest::is_begin); }
bool HasCompleted(int32_t quest_id) { return QuestHas(quest_id, &DBGame_tb_player_npcquest::is_complete); }
bool WasPaid(int32_t quest_id) { return QuestHas(quest_id, &DBGame_tb_player_npcquest::is_taken_reward); }
bool HasCleared(int32_t dungeon_id, int32_t stage_no) { return TheHero().GetStageClearCount(dungeon_id, stage_no) > 0; }

bool HasClearedStageOf(int32_t quest_id) {
  const NpcQuest* quest = Table_NpcQuest::GetItem(quest_id);
  // The first parameter is read as the dungeon and the second as the stage number. An unknown
  // quest gives false.
  return quest && HasCleared(quest->_params[0], quest->_params[1]);
}

// ---- The screen ----

bool IsInDungeon() { return Scene_Base::Is<Scene_Dungeon>(); }
// While LetRoam holds the flag down this is false, although the tutorial is not complete.
bool IsLed() { return !TheHero().tutorial_complete && Screens()._ignore_back_button; }
bool IsAsking() { return !WebClient::Instance().IsIdle(); }

bool IsUp(EUIPanelType type) {
  const UIPanel_Base* panel = Screens().GetShowingPanel(type);
  return panel && panel->IsRunning();
}

bool IsReadingLetter() {
  const auto* mailbox =
      dynamic_cast<UIPanel_PlayerMailbox*>(Screens().GetShowingPanel(EUIPanelType::Panel_PlayerMailbox));
  return mailbox && mailbox->IsReading();
}

// What has served its turn may have slid out.
static bool IsOnScreen(const Button& button) {
  // The middle decides: a button that is half out of the screen no longer counts.
  const Vec2 middle = RectTransform::Of(button.object())->ScreenRect().Center();
  const Vec2 screen = button.engine().Get<engine::Ui>().ScreenSize();
  return middle.x > 0 && middle.x < screen.x && middle.y > 0 && middle.y < screen.y;
}

SceneObject* WaitingButton() {
  using enum EUIPanelType;
  // From the front; of a panel's buttons the first that shows.
  static constexpr std::pair<EUIPanelType, const char*> kWaysOn[] = {
      {Panel_MessageBox, "_btnOK"},
      {Panel_ContentsInformation, "Close"},
      {Panel_CashShopItem_PurchasedResult, "OK"},
      {Panel_CashShopItem_PurchasedResult, "Skip"},
      {Panel_CashShopItem_PurchasedResult, "_rt_chest_property"},
      {Panel_PlayerLevelUp, "_rect_button_ok"},
      {Panel_NpcQuestReward, "btnOk"},
      {Panel_DungeonClear, "_btnGotoVill"},
  };
  // The order of the table matters twice: it ranks the panels, and then the buttons of the chosen
  // one. If a purchase result shows both OK and Skip, OK is returned.
  const auto front = std::ranges::find_if(kWaysOn, [](const auto& way) { return IsUp(way.first); });
  if (front != std::end(kWaysOn)) {
    const auto buttons = Screens().GetShowingPanel(front->first)->object().GetComponentsInChildren<Button>();
    for (const auto& [type, name] : kWaysOn)
      for (Button* button : buttons)
        if (type == front->first && button->object().name == name && button->IsInteractable() && IsOnScreen(*button))
          return &button->object();
    // A front panel without a ready button ends the search, so that no talk behind it is offered.
    return nullptr;
  }
  for (const UIPanel_NpcMenu* menu : Screens().GetShowingPanels<UIPanel_NpcMenu>())
    if (menu->WaitsForTap()) return &menu->GetNextMark();
  return nullptr;
}

// ---- Locks ----

Lock LockControls() {
  return Lock([hud = Ref(UIPanel_HUD::_Instance())](bool locked) {
    if (hud) hud->_lock_controller = locked;
  });
}

// In a stage the key works all the same: there the player opens and closes screens by itself.
Lock LockBackKey() {
  return Lock([ui = Ref(UIManager::Instance())](bool locked) {
    // IsInDungeon is asked on each call; in a dungeon this writes false even while locking.
    if (ui) ui->_ignore_back_button = locked && !IsInDungeon();
  });
}

Lock LetRoam() {
  // The old value is read before the lock first writes. If it was true, the flag goes to false and
  // back to true at the end. Whatever others write meanwhile is overwritten, so scopes must nest.
  return Lock([ui = Ref(UIManager::Instance()), was_ignored = Screens()._ignore_back_button](bool roams) {
    if (ui) ui->_ignore_back_button = was_ignored && !roams;
  });
}

Lock LockButton(Ref<Button> button) {
  return Lock([button](bool locked) {
    // The end of the scope enables the button, whatever its state was before.
    if (button) button->interactable = !locked;
  });
}

Lock StopTheGame(TimeScaler::EPauseOwnerType owner) {
  return Lock([time = Ref(TimeScaler::Instance()), owner](bool stops) {
    if (time) stops ? time->Pause(owner) : time->Resume(owner);
  });
}

}  // namespace Lesson
