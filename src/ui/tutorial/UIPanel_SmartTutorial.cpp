/*
 * Gathers the panels that the guidance needs, starts and stops its routines, and moves the fingers
 * they share. COStart fetches the panels and raises `_init_system` last; COShow waits for that
 * flag before it begins the guidance or listens for quest events. The first showing, a paid quest
 * and ResetTutorial all go through RestartHelperProcess, which clears what is running and starts
 * StartPlayStateHelper. There the missions begin at once, and the guides only after the delay and
 * only for a hero whose tutorial is complete.
 */
#include "ui/tutorial/UIPanel_SmartTutorial.h"

#include "app/scenes/Scenes.h"
#include "core/EditorDebug.h"
#include "core/Messages.h"
#include "core/ScriptExtensions.h"
#include "data/GlobalData.h"
#include "data/PlayedHero.h"
#include "game/dungeon/DungeonInfo.h"
#include "records/Player.h"
#include "ui/framework/Reach.h"
#include "ui/hud/UIPanel_HUD.h"
#include "ui/items/cells/UIBaseItemSlot.h"
#include "ui/items/information/UIPanel_ItemInformation.h"
#include "ui/quests/UIPanel_QuestGuide.h"
#include "ui/quests/UIPanel_TodayQuestComplete.h"
#include "ui/stages/entry/UIPanel_AskEnterStage.h"
#include "ui/stages/map/UIPanel_MyDungeonList.h"
#include "ui/tutorial/Lesson.h"

using namespace Lesson;

REGISTER_COMPONENT(UIPanel_SmartTutorial);

void UIPanel_SmartTutorial::ListFields(engine::FieldList& fields) {
  UIPanel_Base::ListFields(fields);
  fields.Add("_finger_rect", _finger_rect);
  fields.Add("_go_wrapper_tutorial_reward", _go_wrapper_tutorial_reward);
  fields.Add("_reward_item_slots", _reward_item_slots);
}

// ---- Its life ----

void UIPanel_SmartTutorial::OnCreated() {
  UIPanel_Base::OnCreated();
  _go_wrapper_tutorial_reward->SetActive(false);
  _finger_rect->SetActive(false);
  // One copy is made for each value of `Finger`, beside the template, which itself stays hidden.
  for (auto& finger : _fingers) finger = &Instantiate(*_finger_rect, _finger_rect->Parent());
  _tutorial_guide_window = &TutorialButtonGuideWindow::Make();
  for (const auto& slot : _reward_item_slots)
    slot->eventOnClick = [this](auto& chosen) { OnClick_TutorialRewardItem(chosen); };
}

// Detached, and not begun with StartRoutine: if StopAll ended it during loading, `_init_system`
// would stay false and COShow would wait for good.
void UIPanel_SmartTutorial::OnStarted() { Detach(COStart()); }

void UIPanel_SmartTutorial::OnDestroyed() {
  if (_tutorial_guide_window) _tutorial_guide_window->object().Destroy();
}

// Making several panels in one frame would let the game stutter.
template <class T>
static Task<engine::Ref<T>> GetPanelInNextFrame(engine::Unowned, EUIPanelType type) {
  co_await engine::NextFrame();
  co_return co_await Lesson::Screens().GetPanel<T>(type);
}

Task<> UIPanel_SmartTutorial::COStart() {
  using enum EUIPanelType;
  UIManager& ui = Screens();
  _panel_hud = co_await ui.GetPanel<UIPanel_HUD>(Panel_HUD);
  if (_panel_hud) _go_hud = &_panel_hud->object();
  _panel_todayquestcomplete = co_await GetPanelInNextFrame<UIPanel_TodayQuestComplete>({}, Panel_TodayQuestComplete);
  _panel_questguide = co_await GetPanelInNextFrame<UIPanel_QuestGuide>({}, Panel_QuestGuide);
  _panel_mydungeonlist = co_await GetPanelInNextFrame<UIPanel_MyDungeonList>({}, Panel_MyDungeonList);
  _panel_raidlobby = co_await GetPanelInNextFrame<UIPanel_Base>({}, Panel_RaidLobby);
  _panel_pvpnormallobby = co_await GetPanelInNextFrame<UIPanel_Base>({}, Panel_PVPLobby);
  _panel_askenterstage = co_await GetPanelInNextFrame<UIPanel_AskEnterStage>({}, Panel_AskEnterStage);
  _panel_iteminformation = co_await GetPanelInNextFrame<UIPanel_ItemInformation>({}, Panel_ItemInformation);
  // Seven of the eight panels cost a frame each, so this comes seven frames after the HUD at the
  // earliest. It does not promise that each panel was found, which is why StopAll tests its
  // pointer.
  _init_system = true;
}

void UIPanel_SmartTutorial::Show() {
  UIPanel_Base::Show();
  Detach(COShow());
}

Task<> UIPanel_SmartTutorial::COShow() {
  co_await engine::Until([this] { return _init_system; });
  if (!_go_hud) co_return EditorDebug::LogError("Can not find HUD!!!"), Hide();
  // The panel may have been hidden during the wait; going on would register the listener again
  // after Hide had removed it.
  if (!IsRunning()) co_return;
  // `exchange` gives back the old value, so this block runs at the first showing only. A later one
  // merely listens again, and guidance that Hide ended returns with the next restart.
  if (!std::exchange(initShow, true)) {
    if (Level() <= 1) processGuide = true;
    RestartHelperProcess(1);
  }
  ObserverSystem::Handler::RegListner(this, EType::OnUpdateNpcQuest);
}

void UIPanel_SmartTutorial::Hide() {
  StopAll();
  ObserverSystem::Handler::RemoveListner(this, EType::OnUpdateNpcQuest);
  UIPanel_Base::Hide();
}

void UIPanel_SmartTutorial::OnEvent(const ObserverSystem::Msg::Base& msg) {
  // While the tutorial is not complete, a restart here would break off the mission that is
  // running.
  if (msg.As<ObserverSystem::Msg::OnUpdateNpcQuest>().reward_quest_id == 0 || !TheHero().tutorial_complete) return;
  // From level 2 on this drops the active lead that the player may have asked for; the guides then
  // only mark again.
  processGuide = Level() <= 1;
  RestartHelperProcess(1);
}

// ---- Starting and stopping ----

void UIPanel_SmartTutorial::StopAll() {
  // The routines end first, or one of them could put back a finger or window that is taken down
  // below.
  StopRoutines();
  if (_panel_questguide && _panel_questguide->IsRunning()) _panel_questguide->Hide();
  HideAllFinger();
  _tutorial_guide_window->Dismiss();
}

void UIPanel_SmartTutorial::RestartHelperProcess(float delay) {
  StopAll();
  StartRoutine(StartPlayStateHelper(delay));
}

void UIPanel_SmartTutorial::ResetTutorial() {
  // The records are reset before the restart because the missions read from them which one is due.
  TheHero().ResetTutorial();
  RestartHelperProcess(1);
}

Task<> UIPanel_SmartTutorial::StartPlayStateHelper(float delay) {
  constexpr int32_t kLevelForTheMine = 30, kFirstGathering = 3060;
  StartRoutine(PlayStateHelper_TutorialChapter());
  co_await engine::Seconds(delay);
  // The hero may have gone during the delay.
  if (!HeroOrNull() || !TheHero().tutorial_complete) co_return;

  const bool knows_the_mine = TheHero().IsStageCleared(kMineId, 1) || TheHero().IsStageCleared(kMineId, 2);
  // Who has asked for the way of a quest is not led to the mine.
  if (Level() < kLevelForTheMine || knows_the_mine || processGuide)
    StartQuestGuides();
  else
    StartRoutine(MineDungeonGuide());

  const DungeonInfo& run = DungeonInfo::Instance();
  if (IsInVillage()) {
    StartRoutine(PlayStateHelper_TodayQuestChecker());
    StartRoutine(PlayStateHelper_SkillInfo());
  } else if (HasBegun(kFirstGathering) && !HasCompleted(kFirstGathering) &&
             run._dungeonID == DungeonInfo::kFirstField && run._stage_no == 1) {
    StartRoutine(PlayStateHelper_TutorialFieldGuide());
  }
  CallLater("MoveToSavedNpcForce", 1, [this] { MoveToSavedNpcForce(); });
}

void UIPanel_SmartTutorial::StartQuestGuides() {
  constexpr char kName[] = "quest guides";
  // Both routines bear one name, so a repeated call replaces the earlier pair and does not run a
  // second beside it.
  StopRoutine(kName);
  StartRoutine(PlayStateHelper_CheckNpcQuestYes(), kName);
  StartRoutine(PlayStateHelper_GoToNpc_ForQuest(1), kName);
}

// ---- Fingers ----

void UIPanel_SmartTutorial::ShowFinger(size_t index, const SceneObject* target) {
  if (!target) return EditorDebug::Log("target is null ");
  const RectTransform* rect = RectTransform::Of(*target);
  // Only targets with a RectTransform are tested for reach; others get an empty rectangle around
  // their position. A null target, by contrast, leaves the finger as it was.
  if (rect && !IsWithinReach(*target)) return HideFinger(index);  // something has opened over it
  _fingers.at(index)->SetActive(true);
  AimFinger(*_fingers[index], rect ? rect->ScreenRect() : engine::Rect::Around(target->Position().xy(), {}));
}

void UIPanel_SmartTutorial::ShowFinger(size_t index, engine::Vec3 local_position) {
  // `at` throws for an index of kFingers (6) or more, whereas HideFinger ignores one.
  _fingers.at(index)->SetActive(true);
  AimFinger(*_fingers[index], engine::Rect::Around(object().ToWorld(local_position.xy()), {}));
}

void UIPanel_SmartTutorial::HideFinger(size_t index) {
  if (index < kFingers && _fingers[index]) _fingers[index]->SetActive(false);
}

void UIPanel_SmartTutorial::HideAllFinger() {
  for (size_t index = 0; index < kFingers; ++index) HideFinger(index);
}

bool UIPanel_SmartTutorial::IsExistVisibleFinger() const { return std::ranges::any_of(_fingers, IsSeen); }

bool UIPanel_SmartTutorial::IsHudVisible() const { return IsSeen(_go_hud) && !Screens().GetShowingTopPanel(); }

SceneObject* UIPanel_SmartTutorial::GetObjectInHud(std::string_view name) const {
  return _go_hud ? ScriptExtensions::FindObject(*_go_hud, name, true) : nullptr;
}
