// The first quest: the innkeeper's pantry, and the level that it brings.
#include "app/scenes/Scenes.h"
#include "game/dungeon/DungeonClearManager.h"
#include "game/dungeon/DungeonInfo.h"
#include "game/hero/Player.h"
#include "game/map/objects/MapObjectManager.h"
#include "ui/hero/UIPanel_PlayerProperty.h"
#include "ui/hero/prompts/UIPanel_PlayerLevelUp.h"
#include "ui/npc/people/UIPanel_InnHost.h"
#include "ui/quests/UIPanel_QuestGuide.h"
#include "ui/tutorial/missions/Missions.h"

// Leads the hero through the first quest: walking to the innkeeper, taking the quest, clearing the
// pantry, returning for the reward and reading the level-up window. The stages run separately and
// tell from the place, the marked missions and the state of the quest whether they have their
// turn, so an interrupted hero can resume. The first stage sets the mark without which the dungeon
// stage does nothing. The last one sets the marks of the whole quest together and, if a level was
// gained, passes straight on to the lesson about stat points.
Task<> Guide::PlayStateHelper_Tutorial_MoveToNpcForQuest1010_Step1() {
  if (!IsInVillage() || IsDone(MoveToNpcForQuest1010_Step1)) co_return;
  // A quest that is taken but not finished needs neither the walk nor the talk; the mark alone
  // lets the later stages go on.
  if (HasBegun(kPantryQuest) && !HasCompleted(kPantryQuest)) co_return Complete(MoveToNpcForQuest1010_Step1);
  co_await TeachWalking();
  if (HasClearedStageOf(kPantryQuest) || HasCompleted(kPantryQuest)) co_return Complete(MoveToNpcForQuest1010_Step2);

  const auto panel_innhost = co_await Fetch<UIPanel_InnHost>(Panel_InnHost);
  co_await Expect([this] { return _panel_hud->CurrentMapObjecType() == EMapObjectType::InnHost; });
  co_await Greet(panel_innhost, {3331 /* Someone's waving at you */, RightTop});
  co_await ChooseQuest(panel_innhost, kPantryQuest, {3332 /* The innkeeper needs help */, RightTop});
  co_await Expect([&] { return panel_innhost->IsShowYesNoMenu(); });
  co_await Point(&panel_innhost->GetCommentTrans(), {3333 /* A pudding on the loose */, LeftBottom});
  co_await SayYes(panel_innhost, kPantryQuest, {3334 /* Say yes */, LeftTop});
  Complete(MoveToNpcForQuest1010_Step1);  // before the talk leads to the pantry
  co_await Until([&] { return !panel_innhost->IsShow(); });
  co_await engine::Seconds(1);
}

// One touch of the pad takes the hero all the way.
Task<> Guide::TeachWalking() {
  const Ref<Player> hero = Player::Instance();
  const Ref<MapObject> host = MapObjectManager::Instance()->GetStaticRegionObject(EMapObjectType::InnHost);
  // The distance below is measured along x only and says nothing across rooms, so in that case the
  // hero is taken there by force.
  if (!host || host->pRoomID() != hero->pRoomID())
    co_return co_await COPlayerMoveToNpcForce(EMapObjectType::InnHost, false);
  // Signed distance to the innkeeper: with the host at 8 and the hero at 3 it is 5, to the right;
  // a negative value means to the left.
  const auto way = [&] { return host->GetPosV2().x - hero->GetPosV2().x; };
  if (std::abs(way()) < kHalfStep || _panel_hud->CurrentMapObjecType() == EMapObjectType::InnHost) co_return;

  co_await ClearScreen();
  co_await Point(GetObjectInHud("PadWrapperPad"), {3330 /* Put your thumb here to walk */, LeftTop, Press});
  const bool goes_right = way() > 0;
  // Holds the pad down in place of the player's thumb. The direction is fixed beforehand, since
  // way() changes its sign if the hero walks past the host. Letting go releases both sides,
  // whichever was pressed.
  const Lock pad([hud = _panel_hud, goes_right](bool is_held) {
    if (!hud) return;
    if (is_held) return goes_right ? hud->OnPointerDown_Right() : hud->OnPointerDown_Left();
    hud->OnPointerUp_Right();
    hud->OnPointerUp_Left();
  });
  // Declared after the pad, so it ends first: the controls are given back, then the pad is let go.
  const Lock controls = LockControls();
  // The distance is turned to count down in either direction, so overshooting ends the walk too.
  // Going left, a way of -5 counts as 5, and a way of 1 beyond the host counts as -1.
  co_await Expect([&] { return (goes_right ? way() : -way()) < kHalfStep; }, 15);
}

Task<> Guide::PlayStateHelper_Tutorial_FirstDungeon() {
  if (!IsInDungeon() || DungeonInfo::Instance()._dungeonID != DungeonInfo::kTutorialDungeon) co_return;
  if (!IsDone(MoveToNpcForQuest1010_Step1)) co_return;
  if (IsDone(PortalToVillage) || IsDone(Quest1010_DoorInDungeon) || IsDone(Quest1010_AttDesc)) co_return;
  Screens().ShowPanel(Panel_Tutorial_AttDesc);
  // The manager may not exist yet, so each poll tests for it before asking about success.
  co_await Until([] { return DungeonClearManager::Instance() && DungeonClearManager::Instance()->GetIsSuccess(); });
  co_await engine::Seconds(3);

  _panel_hud->ShowHudMenuItem(MenuItem::BattleHome, true);
  const Hint way_home{.text = 3343 /* This takes you back to the village */, .lock = 0};
  const bool is_tapped = co_await _tutorial_guide_window->AwaitTap(GetObjectInHud("Button Battle"), way_home);
  // Without a tap the portal is not used here, and the routine goes on to keep pointing home.
  if (is_tapped) {
    _panel_hud->Click_Portal();
    Reach(PortalToVillage, 1);
  }
  co_await engine::Seconds(1.5);
  co_await KeepPointingHome();
  // A tap only reaches step 1. The mission counts as done when the window of the cleared dungeon
  // is up.
  co_await Until([] { return Screens().IsShowingPanel(Panel_DungeonClear); });
  Complete(PortalToVillage);
}

// For who has taken the quest but is not in the pantry: a word with the innkeeper leads there.
Task<> Guide::ShowWayBackToPantry() {
  const Lock freedom = LetRoam();
  // The player moves freely here, so every frame works out afresh what to point at instead of
  // following fixed steps.
  while (!HasClearedStageOf(kPantryQuest)) {
    const bool is_there = _panel_hud->CurrentMapObjecType() == EMapObjectType::InnHost;
    const auto talks = Screens().GetShowingPanels<UIPanel_NpcMenu>();
    const Component* entry = talks.empty() || IsAsking() ? nullptr : talks.front()->FindQuestButton(kPantryQuest);
    // The quest's entry in an open talk comes first, then the action button beside the innkeeper.
    // Anywhere else there is no finger, and the direction guide below takes over.
    const SceneObject* next = entry                        ? &entry->object()
                              : is_there && IsHudVisible() ? GetObjectInHud("Button_Action")
                                                           : nullptr;
    next ? ShowFinger(kOnWay, next) : HideFinger(kOnWay);
    const bool shows_way = !is_there && IsHudVisible();
    // Acts only on a change, so the guide is not started anew in every frame.
    if (shows_way != _panel_questguide->IsRunning())
      shows_way ? ShowDirection(EMapObjectType::InnHost) : _panel_questguide->Hide();
    co_await NextFrame();
  }
  // The last pass may have left the finger showing.
  HideFinger(kOnWay);
}

Task<> Guide::PlayStateHelper_Tutorial_MoveToNpcForQuest1010_Step3() {
  if (!IsInVillage() || IsDone(MoveToNpcForQuest1010_Step3) || !HasBegun(kPantryQuest)) co_return;
  if (!HasCompleted(kPantryQuest)) co_await ShowWayBackToPantry();
  // Must be read before the report, because the reward may raise the level and the difference is
  // what reveals it.
  const int32_t player_level = Level();
  const auto is_there = [this] { return _panel_hud->CurrentMapObjecType() == EMapObjectType::InnHost; };
  if (!WasPaid(kPantryQuest)) {
    const auto panel_innhost = co_await Fetch<UIPanel_InnHost>(Panel_InnHost);
    if (!is_there()) co_await COPlayerMoveToNpcForce(EMapObjectType::InnHost, false);
    co_await Expect(is_there);
    co_await Greet(panel_innhost, {3338 /* The pantry is quiet again */, RightTop});
    co_await Report(panel_innhost, kPantryQuest, {3338, RightTop});
  }
  // Sets the marks of the whole quest, also those of lessons the hero passed by, so that none of
  // them comes up afterwards. One save then covers all eleven.
  for (const ETutorialMission mission :
       {MoveToNpcForQuest1010_Step1, MoveToNpcForQuest1010_Step2, MoveToNpcForQuest1010_Step3, Quest1010_AttDesc,
        Quest1010_DoorInDungeon, PortalToVillage, HowToAttack, HowToUseHPPotion, HowToUseMPPotion, HowToUseQuickSlot,
        Quest1010_Rewarded})
    Complete(mission);
  Save();

  co_await Frames(3);  // the experience follows the reward
  // No level was gained, so there is no level-up window to explain.
  if (Level() == player_level) co_return co_await ClearScreen();
  co_await ExplainLevelUp();
  Complete(FirstDungeon);
  co_await PlayStateHelper_Tutorial_HeroInformation();
}

Task<> Guide::ExplainLevelUp() {
  const auto panel_levelup = co_await Fetch<UIPanel_PlayerLevelUp>(Panel_PlayerLevelUp);
  co_await Screens().HidePanel(Panel_InnHost);
  co_await ExpectShown(panel_levelup);
  {
    // Keeps the window's buttons from answering until the text has been tapped away; the braces
    // release them before the OK button is pointed at.
    const Lock buttons([panel_levelup](bool locked) {
      if (panel_levelup) panel_levelup->pCanvasGroup().interactable = !locked;
    });
    co_await engine::RealSeconds(1.66);
    for (auto* bar : Screens().GetShowingPanels<UIPanel_PlayerProperty>()) bar->KeepLevelUpPanel();
    co_await Point(
        panel_levelup->TutorialStep1,
        {.text = 3339 /* You've reached a new level! */, .corner = RightTop, .tap = Anywhere, .stays = true});
    Reach(FirstDungeon, 8);
  }
  co_await Point(panel_levelup->_rect_button_ok, {.tap = Anywhere});
  panel_levelup->OnClick_Close();
  Reach(FirstDungeon, 9);
}
