/*
 * Plays the lessons of the tutorial in the real game, by tapping where their fingers point.
 * Lessons that lead themselves are obeyed until they close, and the noted mission is checked.
 * Guides whose steps are called from outside get those calls from the test, which then looks for
 * the mark each one shows. The tests also set levels, quests and missions directly, to reach
 * states that would take long to play to. Order matters within a test, as later table rows go on
 * from the screen that earlier ones left.
 */
#include "core/time/TimeScaler.h"
#include "data/GlobalData.h"
#include "data/PlayedHero.h"
#include "game/combat/skills/SkillManager.h"
#include "game/dungeon/DungeonClearManager.h"
#include "game/dungeon/DungeonInfo.h"
#include "game/dungeon/DungeonManager.h"
#include "game/dungeon/states/DungeonState_Game.h"
#include "game/hero/Player.h"
#include "journey/Fingers.h"
#include "journey/Journeys.h"
#include "journey/Sight.h"
#include "records/Player.h"
#include "records/Quest.h"
#include "ui/hero/sheet/UIPanel_HeroInformation.h"
#include "ui/tutorial/Lesson.h"
#include "ui/tutorial/steps/UIPanel_Tutorial_3080_3.h"

namespace {

using Lines = std::vector<std::string>;
using Mission = ETutorialMission;

// The panels that teach one thing each, opened by name in the real game and played by their fingers.
struct LessonsTest : testing::Test {
  LessonsTest() {
    Play({"do village"});
    // Comes after the village has loaded, when there is a hero whose missions can be set back.
    TheHero().ResetTutorial();
  }

  void Play(const Lines& lines) {
    for (const std::string& line : lines) journey.Do(line);
  }
  static bool IsOpen(const std::string& panel) { return std::ranges::count(journey::OpenPanels(), panel) > 0; }
  static bool IsSeen(const std::string& name) { return journey::FindTarget(name, false).lack.empty(); }
  void Sees(const std::string& name) { journey::Reach(journey, name, false); }
  // Presses the place the finger points to and not a named widget, so a finger on the wrong spot
  // makes the lesson fail. The place is looked up after the pause, when the finger has had time to
  // come to rest.
  void TapFinger(const std::string& owner) {
    journey.Until("a finger of " + owner, [&] { return IsSeen(owner + "/Fingertip"); });
    journey.Wait(0.3);
    journey::Press(journey, journey::FindTarget(owner + "/Fingertip", false).point);
    journey.Wait(0.3);
  }
  // Reads the comments of a panel and taps where it points, until it has hidden; counts the taps.
  int32_t Obey(const std::string& panel) {
    int32_t taps = 0;
    // A round taps the comment if one is seen and the finger otherwise, and each counts as one
    // tap. A lesson without end stops at 20, which then differs from the expected count.
    for (journey.Wait(0.3); IsOpen(panel) && taps < 20; ++taps, journey.Wait(0.3)) {
      if (!IsSeen(panel + "/_gbjComment")) {
        TapFinger(panel);
        continue;
      }
      Play({"tap " + panel + "/_gbjComment"});
    }
    return taps;
  }
  template <class Panel>
  Panel& Open(const std::string& name) {
    Play({"open " + name});
    // Throws if no panel of this class is showing, so a wrong name ends the test here.
    return *Lesson::Screens().GetShowingPanels<Panel>().at(0);
  }

  const journey::FreshFolders folders;
  journey::Journey journey{"lessons", {.headless = true, .in_step = true}};
};

TEST_F(LessonsTest, EachPairLeadsFromTheHudThroughItsScreenAndNotesItsMission) {
  struct Pair {
    std::string name;
    Mission mission;
    // Comments and fingers of the second panel together. The finger of the lead-in is tapped
    // separately and does not count.
    int32_t taps;
    // Brings the next pair back to the HUD. Where it holds only "gone", the lesson itself must
    // close the screen.
    Lines leave;
  };
  const Pair pairs[] = {
      {"Skill", Mission::Skill, 5, {"back", "wait 0.5", "back", "gone Panel_SkillManage"}},
      {"Perk", Mission::Perk, 7, {"back", "wait 0.5", "back", "gone Panel_SkillManage"}},
      {"Stat", Mission::PlayerStat, 7, {"gone Panel_HeroInfo"}},
      {"PostBox", Mission::Mail, 1, {"back", "gone Panel_PlayerMailbox"}},
      {"TrackingQuestDetail", Mission::QuestDetail, 3, {"gone Panel_QuestLog"}},
  };
  Play({"quest-done 4390", "do again", "panel Panel_HUD", "gone Panel_Loading", "wait 2"});
  for (const Pair& pair : pairs) {
    SCOPED_TRACE(pair.name);
    // Set back to 0, so that the 1 checked below can only come from this lesson.
    TheHero().SetTutorialStep(pair.mission, 0);
    TheHero().GetNpcQuest(3080)->is_taken_reward = false;  // for the log to list
    const std::string lead_in = "Panel_Tutorial_" + pair.name + "_1", steps = "Panel_Tutorial_" + pair.name + "_2";
    Play({"open " + lead_in});
    TapFinger(lead_in);
    Play({"panel " + steps, "gone " + lead_in});
    EXPECT_EQ(Obey(steps), pair.taps);
    EXPECT_EQ(TheHero().GetTutorialStep(pair.mission), 1);
    Play(pair.leave);
  }
}

TEST_F(LessonsTest, TheQuestLogCanBeLeftWhereTheStoryWaitsForTheHeroToGrow) {
  const std::string steps = "Panel_Tutorial_TrackingQuest_2";
  TheHero().GetNpcQuest(3080)->is_taken_reward = false;
  const int32_t level = std::exchange(TheHero().stat->level, 0);  // for which nobody has a quest
  Play({"open Panel_Tutorial_TrackingQuest_1"});
  TapFinger("Panel_Tutorial_TrackingQuest_1");
  Play({"tap " + steps + "/_gbjComment"});
  TapFinger(steps);
  Play({"see will have work for you at level"});
  // Pressing where the tab lies must end the lesson and close the log with it.
  journey::Press(journey, journey::FindTarget("Tab_Daily", false).point);
  Play({"gone Panel_QuestLog", "gone " + steps});
  // The real level returns only after the lesson has run its course at level 0.
  TheHero().stat->level = level;
  EXPECT_EQ(TheHero().GetTutorialStep(Mission::TrackingQuest), 1);
}

TEST_F(LessonsTest, FollowingTheStoryEndsTheLessonOfTheQuestLog) {
  const std::string steps = "Panel_Tutorial_TrackingQuest_2";
  Play({"quest-anew 4010", "tap Btn_Quest", "panel Panel_QuestLog", "open " + steps});
  // The log is open already, so two taps are enough, and the mission must be noted just as after
  // the full way.
  EXPECT_EQ(Obey(steps), 2);
  EXPECT_EQ(TheHero().GetTutorialStep(Mission::TrackingQuest), 1);
}

TEST_F(LessonsTest, TheSkillLessonTurnsToTheGridForASkillOutOfView) {
  const SkillManager& skills = *Player::Instance()->_skillmanager;
  // With its first two skills on buttons, the hero's first spare one is the last of the list.
  for (const size_t i : {0, 1}) skills.pQuicks()[i]->_linkedSlot = skills.pSlots()[i];
  Play({"tap Button Skill", "panel Panel_SkillManage", "wait 0.3"});
  Play({"open Panel_Tutorial_Skill_2", "tap _gbjComment"});
  // The finger has to be in view to be tapped, so the list must have turned to the skill by now.
  // The detail panel proves that the finger points at it.
  TapFinger("Panel_Tutorial_Skill_2");
  Play({"panel Panel_SkillManage_Skill_Detail"});
}

TEST_F(LessonsTest, AnInterruptedLessonLeavesNothingLockedAndNoMissionUndone) {
  // Done beforehand, so that the last check can show that an interrupted repetition does not undo
  // it.
  Lesson::Complete(Mission::PlayerStat);
  Play({"tap Button Player Info", "panel Panel_HeroInfo", "open Panel_Tutorial_Stat_2"});
  // Asked for while another lesson runs, it must not open, and the sheet below must stay without
  // its back button.
  Lesson::Screens().ShowPanel(EUIPanelType::Panel_Tutorial_Perk_1);
  Play({"wait 0.2"});
  const auto& sheet = *Lesson::Screens().GetShowingPanels<UIPanel_HeroInformation>().at(0);
  EXPECT_FALSE(sheet.pIsBackButton());
  EXPECT_FALSE(IsOpen("Panel_Tutorial_Perk_1"));

  // Hides the lesson from outside in the middle of its steps. The back button, the guild button
  // and the pace of the game must all be given back, though the lesson did not get to its end.
  Lesson::Screens().HidePanel(EUIPanelType::Panel_Tutorial_Stat_2);
  EXPECT_TRUE(sheet.pIsBackButton());
  EXPECT_TRUE(sheet.object().FindDeep("_btn_show_guild")->GetComponent<Button>()->interactable);
  EXPECT_EQ(journey.engine().clock.fixed_step, GlobalData::Instance()._fixedDeltaTime_1);
  Play({"tap _btn_close", "gone Panel_HeroInfo"});
  EXPECT_TRUE(Lesson::IsDone(Mission::PlayerStat));
}

// One step of a guide whose caller takes the steps: what leads there, the call, and the widget that it then marks.
struct GuideStep {
  std::string panel;
  // Played before the panel opens. If empty, the step starts on the screen where the previous one
  // ended.
  Lines before;
  std::function<void(LessonPanel&)> call;
  std::string mark;
};

template <class Guide>
std::function<void(LessonPanel&)> Call(void (Guide::*step)()) {
  return [step](LessonPanel& panel) { (dynamic_cast<Guide&>(panel).*step)(); };
}

TEST_F(LessonsTest, VillageGuidesPointTheWayUntilTheirTargetIsInSight) {
  struct Way {
    std::string panel;
    std::function<void(LessonPanel&)> start;
    std::string target;
    Lines then{};
  };
  // The order counts: the row for the inn's door ends by going inside, and the rows after it look
  // for things that are found there.
  const Way ways[] = {
      {"3010_1", Call(&UIPanel_Tutorial_3010_1::ShowGoToMerchant), "Merchant"},
      {"3080_1", Call(&UIPanel_Tutorial_3080_1::ShowGoToSmith), "Smithy"},
      {"4020_2", Call(&UIPanel_Tutorial_4020_2::ShowGoToVagabond), "Vagabond"},
      {"5003_2", Call(&UIPanel_Tutorial_5003_2::ShowGoToWitchcraft), "Witchcraft"},
      {"1010_1", Call(&UIPanel_Tutorial_1010_1::ShowGoToInnDoor), "Inn", {"use Inn", "room 1"}},
      {"1010_2", Call(&UIPanel_Tutorial_1010_2::ShowGoToInnHost), "InnHost"},
      {"4020_1", Call(&InnDoorGuide::ShowGoToInnDoorOut), "Door_To_Village"},
      {"5003_1", Call(&InnDoorGuide::ShowGoToInnDoorOut), "Door_To_Village"},
  };
  for (const Way& way : ways) {
    SCOPED_TRACE(way.panel);
    const std::string name = "Panel_Tutorial_" + way.panel;
    auto& guide = Open<VillageGuide>(name);
    way.start(guide);
    Play({"wait 0.2"});
    Sees(name + "/_cursors");
    // Which side the target lies on is not fixed here. The test asks that a side's arrow is active
    // exactly when the mark for that side is seen.
    EXPECT_EQ(guide.object().FindDeep("_left")->IsActive(), IsSeen("_gbjGoLeft/_shown"));
    EXPECT_EQ(guide.object().FindDeep("_right")->IsActive(), IsSeen("_gbjGoRight/_shown"));
    Play({"walk " + way.target});
    // With the target in sight the guide must point down at it and drop both side marks.
    Sees(name + "/_down");
    EXPECT_FALSE(IsSeen("_gbjGoLeft") || IsSeen("_gbjGoRight"));
    guide.Hide();
    Play(way.then);
  }
}

TEST_F(LessonsTest, TheWanderersGuidePointsToTheStagesWhileHisIsNotCleared) {
  auto& quest = *TheHero().GetNpcQuest(4020);
  quest.is_complete = quest.is_taken_reward = false;
  // Without a cleared stage and with the quest unfinished, the guide must send the hero to the
  // stages and not to the vagabond.
  TheHero().stage_clears.clear();
  Open<UIPanel_Tutorial_4020_2>("Panel_Tutorial_4020_2").ShowGoToVagabond();
  Sees("_gbjGoHomeBtn/_shown");
  EXPECT_FALSE(IsSeen("_gbjGoToVagabond") || IsSeen("_gbjGoRight") || IsSeen("_gbjGoActionBtn"));
  // Written straight into the record, without word to the guide, which has to notice the change by
  // itself and swap its marks.
  quest.is_complete = true;
  Sees("_gbjGoToVagabond/_cursors");
  EXPECT_FALSE(IsSeen("_gbjGoHomeBtn"));
}

TEST_F(LessonsTest, MenuGuidesMarkOneControlAtATime) {
  const auto quest_menu = Call(&QuestMenuGuide::ShowGoToQuestMenu);
  const GuideStep steps[] = {
      {"3010_2", {"use Merchant", "do menu"}, quest_menu, "_gbjGoToQuestMenu"},
      {"1010_3", {}, quest_menu, "_gbjGoToQuestMenu"},
      {"4020_3", {}, quest_menu, "_gbjGoToQuestMenu"},
      {"5003_3", {}, Call(&QuestMenuGuide::ShowGoToQuestComplete), "_gbjGoToQuestComplete"},
      {"3010_2", {}, Call(&UIPanel_Tutorial_3010_2::ShowGoToShop), "_gbjGoToShop"},
      {"3010_3",
       {"tap _go_btn_consume_menu"},
       [](LessonPanel& guide) {
         // This step takes a position, so Call, which wraps only steps without arguments, cannot
         // be used.
         dynamic_cast<UIPanel_Tutorial_3010_3&>(guide).ShowGoToInvenSelectKey({200, 600});
       },
       "_gbjGoToSelectKey"},
      {"3010_3", {"tap _store_slots/Item_1001"}, Call(&UIPanel_Tutorial_3010_3::ShowGoToInvenBuy), "_gbjGoToBuy"},
      {"3010_3", {"tap _btn_buy"}, Call(&UIPanel_Tutorial_3010_3::ShowGoToInvenTradeOk), "_gbjGoToTradeOk"},
      {"4020_4",
       {"wait 0.3", "back", "wait 0.3", "back", "do menu", "do leave", "use Vagabond", "do menu"},
       Call(&UIPanel_Tutorial_4020_4::ShowGoToDungeon),
       "_gbjGoToDungeon"},
      {"5003_4",
       {"do leave", "use Witchcraft", "do menu"},
       Call(&UIPanel_Tutorial_5003_4::ShowGoToLearn_1),
       "_gbjLearn_1"},
      {"3080_2",
       {"do leave", "use Smithy", "do menu"},
       Call(&UIPanel_Tutorial_3080_2::ShowGoToReinforce),
       "_gbjGoToReinforce"},
  };
  for (const GuideStep& step : steps) {
    SCOPED_TRACE(step.panel + " " + step.mark);
    Play(step.before);
    auto& guide = Open<MenuGuide>("Panel_Tutorial_" + step.panel);
    step.call(guide);
    Sees(step.mark + "/_shown");
    // Counts the active children, since a mark left over from another step would still let the
    // check above pass.
    EXPECT_EQ(std::ranges::count_if(guide.object().Children(), &SceneObject::IsActive), 1);
    guide.Hide();
  }
}

TEST_F(LessonsTest, TheReinforceGuideFollowsTheWeaponToTheAnvil) {
  const std::string name = "Panel_Tutorial_3080_3";
  // Weapon and material are in the bag before the bench opens, as the lesson needs both from its
  // start.
  Play({"dice good", "give 11000 1", "give 1380 1", "bench Panel_EquipUpgrade", "bag-of 11000", "tap _equipBtn"});
  auto& guide = Open<UIPanel_Tutorial_3080_3>(name);
  TapFinger("_gbjGoToBag");
  journey.Until("the gesture", [] { return IsSeen("_gesture"); });
  Play({"wait 1.6", "drag _inventory_slots/Item_11000 _anvil"});
  // From here on the test plays the caller: it asks for a step, taps the finger that appears and
  // only then asks for the next. Each tap works the real control, so the following step depends on
  // it.
  guide.ShowGoToReinforce();
  TapFinger(name);
  guide.ShowGoToReinforceDetail();
  // Only one of the two steps may be shown, so asking for the detail must end the one before.
  EXPECT_FALSE(guide.IsShowGoToReinforce());
  TapFinger(name);
  Play({"tap Screen", "see Reinforced!"});
  guide.ShowGoToClosePopup();
  TapFinger(name);
  guide.ShowClosePanel();
  TapFinger(name);
  Play({"gone Panel_EquipUpgrade"});
}

TEST_F(LessonsTest, TheGuidesOfARunLeadThroughItsDoorsAndHome) {
  Play({"enter 101", "run Game", "open Panel_Tutorial_UseSkill"});
  Lesson::Screens().ShowPanel(EUIPanelType::Panel_Tutorial_DoorInDungeon);
  Play({"wait 0.2"});
  EXPECT_FALSE(IsOpen("Panel_Tutorial_DoorInDungeon")) << "a hero of level 60 knows the way";

  // Lowered just while both guides open, because the level decides whether they may. Restoring it
  // afterwards must not close them.
  const int32_t level = std::exchange(TheHero().stat->level, 29);
  Play({"open Panel_Tutorial_DoorInDungeon", "open Panel_Tutorial_Portal"});
  TheHero().stat->level = level;
  Sees("_gbjGoToInnDoor/_cursors");
  Play({"see That button is a skill"});
  // The skill lesson stops the game's time until it is obeyed, and the level-up lesson below must
  // also leave it running.
  EXPECT_TRUE(TimeScaler::Instance()->IsPoase());
  EXPECT_EQ(Obey("Panel_Tutorial_UseSkill"), 1);

  // Starts the level-up lesson directly, so the hero does not have to earn a level first.
  engine::Detach(DungeonManager::Instance()->GetComponent<DungeonState_Game>()->CoCheckLevelUpTutorial());
  Play({"listen You've grown a level!", "listen your elbows", "wait 0.2"});
  EXPECT_FALSE(TimeScaler::Instance()->IsPoase());

  // No tap ends this guide. It has to go as the run moves on, which may take long, hence the
  // patience; the shorter one is set again below.
  Play({"patience 120", "gone Panel_Tutorial_DoorInDungeon"});

  TapFinger("Panel_Tutorial_Portal");
  Play({"patience 15", "run Result"});
  EXPECT_TRUE(Lesson::IsDone(Mission::Quest1010_DoorInDungeon));
  EXPECT_TRUE(Lesson::IsDone(Mission::PortalToVillage));
}

TEST_F(LessonsTest, InAnEndlessRunTheWayHomeIsShownOnlyForAMoment) {
  Play({"enter 101", "run Game", "patience 120", "open Panel_Tutorial_Portal"});
  journey.Until("the goal", [] { return DungeonClearManager::Instance()->GetIsSuccess(); });
  // Changed only once the goal is reached, so the guide that was opened earlier meets an endless
  // run when it shows itself.
  DungeonInfo::Instance()._dungeonEndType = EDungeonEndType::Endress;
  Sees("Panel_Tutorial_Portal/_shown");
  // No one taps the guide here. It must hide within 2.2 seconds and still count as done.
  Play({"wait 2.2"});
  EXPECT_FALSE(IsSeen("Panel_Tutorial_Portal/_shown"));
  EXPECT_TRUE(Lesson::IsDone(Mission::PortalToVillage));
}

}  // namespace
