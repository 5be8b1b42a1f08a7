// Out of the village: the first stage, the first field and the first boss.
#include "data/PlayedHero.h"
#include "game/commands/account/TutorialCommands.h"
#include "game/dungeon/DungeonInfo.h"
#include "game/dungeon/DungeonManager.h"
#include "game/hero/Player.h"
#include "game/village/VillagePlace.h"
#include "ui/framework/panels/UIPanel_ContentsInformation.h"
#include "ui/npc/people/UIPanel_Vagabond.h"
#include "ui/stages/entry/UIPanel_AskEnterStage.h"
#include "ui/stages/map/UIPanel_MyDungeonList.h"
#include "ui/tutorial/missions/Missions.h"

static constexpr size_t kFields = 0, kDungeons = 1, kBosses = 2;  // entrances of the map

// ---- Steps over the map ----

Task<> Guide::OpenWorldMap(Hint hint) {
  co_await ClearScreen();
  _panel_hud->ShowHudMenuItem(MenuItem::BattleHome, true);
  co_await Point(GetObjectInHud("Button Battle"), hint);
  _panel_hud->Click_Portal();
  co_await ExpectShown(_panel_mydungeonlist);
}

Task<> Guide::PointAtEntrance(size_t index, Hint hint) {
  const auto& entrances = _panel_mydungeonlist->_dungeon_enterance_points_stage;
  co_await Expect([&] { return index < entrances.size(); });
  co_await Point(entrances[index]->object().FindDeep("Whole"), hint);
}

Task<> Guide::Depart() {
  VillagePlace::Save(Player::Instance()->pRoomID(), Player::Instance()->GetPosV2().x);
  _panel_askenterstage->OnBtnConfrim();
  co_await Expect([] { return false; });
}

// ---- The first stage ----

Task<> Guide::PlayStateHelper_Tutorial_MoveToNpcForQuest4020() {
  if (!IsDue(Quest4020_Rewarded, NewQuest2)) co_return;
  if (WasPaid(kUndercroftQuest)) co_return Complete(Quest4020_Rewarded);
  const auto panel_npc = co_await Fetch<UIPanel_Vagabond>(Panel_Vagabond);
  if (!HasBegun(kUndercroftQuest)) {
    co_await Visit(panel_npc);
    co_await ChooseQuest(panel_npc, kUndercroftQuest);
    Reach(Quest4020_Rewarded, 1);
    co_await SayYes(panel_npc, kUndercroftQuest);
    Reach(Quest4020_Rewarded, 2);
  }
  if (!HasCompleted(kUndercroftQuest) && !HasClearedStageOf(kUndercroftQuest)) co_return co_await LeadToFirstStage();

  co_await Visit(panel_npc);
  co_await Report(panel_npc, kUndercroftQuest);
  co_await SeeReward(panel_npc);
  Reach(Quest4020_Rewarded, 11);
  co_await CheckNPCPanel();
  co_await ClearScreen();
  CompleteAndSave(Quest4020_Rewarded);
}

// Who has lost all of today's tries is left in peace until there are new ones.
Task<> Guide::AwaitEntry(int32_t stage_key) {
  const StageRules::Stage* stage = Table_Stage_Stage::GetItem(stage_key);
  if (!stage || StageRules::CanAffordEntry(*stage)) co_return;
  _panel_hud->ShowHudMenuItem(MenuItem::BattleHome, true);
  co_await RoamUntil([&] { return StageRules::CanAffordEntry(*stage); }, 260000 /* The last entry for today */);
}

Task<> Guide::LeadToFirstStage() {
  co_await AwaitEntry(kFirstDungeonId + 1);
  const auto reach = [](int32_t step) { Reach(Quest4020_Rewarded, step); };
  const auto explanation = co_await Fetch<UIPanel_ContentsInformation>(Panel_ContentsInformation);
  co_await OpenWorldMap({3370 /* Here's where the roads begin */, LeftTop});
  reach(3);
  co_await PointAtEntrance(kDungeons, {247082 /* Tap the dungeons */, RightTop});
  reach(4);
  _panel_mydungeonlist->_dungeon_enterance_points_stage[kDungeons]->OnClick_ShowDungeonMapList();
  co_await NextFrame();
  if (explanation->IsRunning()) {
    co_await engine::Seconds(0.4);
    co_await _tutorial_guide_window->AwaitTap(explanation->btnClose, {});  // unless the player has been quicker
    explanation->Hide();
    reach(5);
    co_await Until([&] { return !explanation->IsRunning(); });
  }
  const auto& doors = _panel_mydungeonlist->_stages_dungeon->_stages;
  co_await Expect([&] { return !doors.empty(); });
  co_await Point(doors.front(), {3371 /* The first stage */, LeftBottom});
  doors.front()->OnBtnStage();
  reach(6);

  const auto question = _panel_askenterstage;
  co_await ExpectShown(question);
  co_await Point(question->_go_wrapper_info, {3372 /* This tells you what's waiting inside */, RightTop, Anywhere});
  reach(7);
  co_await Point(question->_reward_scrollrect->object().Parent(),
                 {3423 /* What a victory brings */, RightTop, Anywhere});
  reach(8);
  co_await Point(question->_go_ticket, {3373 /* Going in costs an entry */, RightTop, Anywhere});
  reach(9);
  co_await Point(question->_go_btn_enter);
  reach(10);
  co_await Depart();
}

Task<> Guide::CheckNPCPanel() {
  co_await Until([] { return TheHero().GetTutorialStep(Quest4020_Rewarded) == 11 && WasPaid(kUndercroftQuest); });
  while (Screens().IsShowingPanel(Panel_Vagabond)) {
    co_await NextFrame();
    Screens().HidePanel(Panel_Vagabond);
  }
}

// ---- The first field ----

static constexpr int32_t kHasGrown = 9;  // a step: all that the field had to teach

Task<> Guide::PlayStateHelper_Tutorial_FirstField() {
  if (IsDue(FirstField, SkillAndPerk)) co_await LeadToFirstField();
  if (IsInDungeon() && DungeonInfo::Instance()._dungeonID == DungeonInfo::kFirstField && !IsDone(FirstField))
    co_await LeadThroughFirstField();
}

Task<> Guide::LeadToFirstField() {
  constexpr int32_t kKnowsTheFields = 20;  // a level
  if (Level() >= kKnowsTheFields || TheHero().GetTutorialStep(FirstField) == kHasGrown) co_return Complete(FirstField);
  co_await Say(3387 /* Outside the walls are the fields */);
  Reach(FirstField, 1);
  co_await OpenWorldMap();
  Reach(FirstField, 3);
  co_await PointAtEntrance(kFields, {3389 /* Tap the fields */, LeftTop});
  _panel_mydungeonlist->_dungeon_enterance_points_stage[kFields]->OnClick_ShowDungeonMapList();
  Reach(FirstField, 4);
  const auto list = _panel_mydungeonlist->_stages_field;
  co_await Expect([&] { return list->IsRunning() && !list->_stages.empty() && !IsUp(Panel_ContentsInformation); });
  co_await Point(list->_stages.front(), {3390 /* Start with the nearest one */, LeftBottom});
  list->OnBtnStage_0();
  Reach(FirstField, 5);
  co_await ExpectShown(_panel_askenterstage);
  co_await Frames(4);
  co_await Point(_panel_askenterstage->_go_wrapper_info, {.tap = Anywhere});
  Reach(FirstField, 6);
  co_await Point(_panel_askenterstage->_go_btn_enter);
  Reach(FirstField, 7);
  co_await Depart();
}

// Keeps the hero in the field until it has gained a level, unless it has outgrown the field. The monsters only come once
// step 8 is reached.
Task<> Guide::LeadThroughFirstField() {
  constexpr int32_t kHasOutgrownIt = 14;  // a level
  const auto go_home = [this] {
    Complete(FirstField);
    WebClientController::Save_Tutorial(Bind(_panel_hud.get(), [hud = _panel_hud](bool) { hud->Click_Portal(); }));
  };
  co_await Until([this] { return IsSeen(_go_hud); });
  co_await NextFrame();
  if (!IsDone(Quest3080_Rewarded)) {  // it has strayed here, and may leave when it likes
    Reach(FirstField, 8);
    co_return _panel_hud->ShowHudMenuItem(MenuItem::BattleHome, true);
  }
  if (Level() >= kHasOutgrownIt) {
    Reach(FirstField, 8);
    co_await Until([] { return DungeonManager::Instance()->GetCurrentStateId() == EDungeonState::Game; });
    _panel_hud->ShowHudMenuItem(MenuItem::BattleHome, true);
    go_home();
    co_return co_await KeepPointingHome();
  }

  co_await Say(3391 /* In the fields the monsters keep coming */);
  _panel_hud->ShowHudMenuItem(MenuItem::BattleHome, false);
  Reach(FirstField, 8);
  const int32_t old_level = Level();
  co_await Until([&] { return Level() != old_level; });
  Reach(FirstField, kHasGrown);
  Save();
  co_await Comes([] { return IsUp(Panel_PlayerLevelUp); }, 5);
  co_await Until([] { return !IsUp(Panel_PlayerLevelUp); });

  _panel_hud->ShowHudMenuItem(MenuItem::BattleHome, true);
  const Hint way_home{3395 /* Tap here when you've had enough */, LeftTop};
  for (bool is_tapped = false; !is_tapped;) {
    Job<> keeper = StartRoutine(ShowTutorialGuideField());
    is_tapped = co_await _tutorial_guide_window->AwaitTap(GetObjectInHud("Button Battle"), way_home);
    keeper.Stop();
  }
  go_home();
  co_await engine::Seconds(1);
  co_await KeepPointingHome();
}

// One tap may not be enough: a step or a blow cuts the opening of the portal short.
Task<> Guide::KeepPointingHome() {
  for (; Player::Instance() && !Player::Instance()->IsDied_EnterPortal(); co_await NextFrame()) {
    const bool is_opening = Player::Instance()->GetCurrentStatePlayer() == EPlayerState::CreatePortal;
    IsHudVisible() && !is_opening ? ShowFinger(kOnWay, GetObjectInHud("Button Battle")) : HideFinger(kOnWay);
  }
  HideFinger(kOnWay);
}

Task<> Guide::ShowTutorialGuideField() {
  for (;;) {
    co_await engine::Seconds(1);
    if (!IsWindowUp() && IsSeen(_go_hud)) _tutorial_guide_window->Show(true);
  }
}

// ---- The first boss ----

Task<> Guide::PlayStateHelper_Tutorial_BossBattle() {
  if (!IsDue(BossBattle, CashShop)) co_return;
  if (HasCleared(kFirstDungeonId, 4)) co_return CompleteAndSave(BossBattle);
  co_await ClearScreen();
  co_await Say(3408 /* The floor is trembling */);
  Reach(BossBattle, 1);
  co_await OpenWorldMap();
  Reach(BossBattle, 2);
  co_await PointAtEntrance(kBosses, {3410 /* This is where the bosses live */, RightTop});
  _panel_mydungeonlist->OnClick_EnterancePoint_Stage(*_panel_mydungeonlist->_dungeon_enterance_points_stage[kBosses]);
  const auto list = _panel_mydungeonlist->_stages_boss;
  co_await Expect([&] { return list->IsRunning() && !list->_stage_items.empty(); });
  list->OnDungeonItemPageChanged(0);
  co_await Frames(15);
  co_await Point(list->_stage_items.front()->tutorialBox, {3411 /* That's the one */, RightTop});
  list->_stage_items.front()->OnBtnBossStage();
  Reach(BossBattle, 3);

  const auto question = _panel_askenterstage;
  co_await ExpectShown(question);
  co_await Frames(4);
  co_await Point(question->_go_wrapper_info, {.tap = Anywhere, .lock = 2});
  Reach(BossBattle, 4);
  co_await Point(question->_go_ticket, {.tap = Anywhere, .lock = 2});
  Reach(BossBattle, 5);
  co_await Point(question->_go_btn_enter);
  CompleteAndSave(BossBattle);
  co_await Depart();
}
