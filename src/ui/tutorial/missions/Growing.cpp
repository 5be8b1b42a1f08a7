// What a hero gains with its levels: stat points, skills and perks.
#include "app/scenes/Scenes.h"
#include "data/PlayedHero.h"
#include "game/hero/Player.h"
#include "ui/framework/UIMessageBox.h"
#include "ui/hero/sheet/UIPanel_HeroInformation.h"
#include "ui/hero/skills/UIPanel_SkillManage.h"
#include "ui/tutorial/missions/Missions.h"

// Teaches the player to use what levels bring, first the stat points and later the skills and
// perks. Both lessons leave at once when the place or the earlier mission is not right, merely
// show the menu button again once learned, and mark themselves done when there is no point to
// spend. Otherwise they wait for a level and for talks to end, then lead through the panel,
// pointing at each control before the code carries out its action. The stat lesson hands the
// spending and saving to SpendStatPoints.
Task<> Guide::PlayStateHelper_Tutorial_HeroInformation() {
  if (!IsInVillage() || !IsDone(MoveToNpcForQuest1010_Step3) || Screens().IsShowingPanel(Panel_PlayerLevelUp))
    co_return;
  if (IsDone(PlayerStat)) co_return _panel_hud->ShowHudMenuItem(MenuItem::HeroInformation, true);
  // With nothing to spend the lesson is marked all the same, because the first new quest and the
  // mailbox both wait for PlayerStat.
  if (TheHero().stat->remain_stat == 0) co_return CompleteAndSave(PlayerStat);
  co_await Until([] { return Level() >= 2 && !Screens().IsShowNpcMenu(); });

  const auto panel_heroinfo = co_await Fetch<UIPanel_HeroInformation>(Panel_HeroInfo);
  co_await ClearScreen();
  _panel_hud->ShowHudMenuItem(MenuItem::HeroInformation, true);
  co_await Point(GetObjectInHud("Button Player Info"), {3344 /* New level, new muscles! */, LeftTop});
  UIPanel_HUD::ShowHeroInformation();
  co_await ExpectShown(panel_heroinfo);
  co_await Point(panel_heroinfo->_tabBtns.at(1), {3345 /* Here are your stats */, RightBottom});
  panel_heroinfo->_tabBtns[1]->SetOnSilently(true);
  panel_heroinfo->OnTabBtn_Detail();
  co_await Point(panel_heroinfo->TutorialStep2_Stat_Remains,
                 {3346 /* These points are yours to spend */, LeftTop, Anywhere});
  // Asked again after the taps above. With no points left, SpendStatPoints would skip its loop but
  // still ask the player to save and confirm.
  if (TheHero().stat->remain_stat > 0) co_await SpendStatPoints(panel_heroinfo);
  co_await Point(panel_heroinfo->TutorialStep2_Stat, {3351 /* Look how far you've come! */, RightBottom});
  co_await Point(panel_heroinfo->TutorialStep_Close, {.lock = 0});
  panel_heroinfo->Hide();
  CompleteAndSave(PlayerStat);
}

// Needs the detail tab to be open. The points are placed one by one, then saved, and the save is
// confirmed in a message box.
Task<> Guide::SpendStatPoints(Ref<UIPanel_HeroInformation> panel_heroinfo) {
  const Target plus =
      IsKnight() ? panel_heroinfo->TutorialStep2_Stat_StrAdd : panel_heroinfo->TutorialStep2_Stat_IntAdd;
  Hint hint =
      IsKnight() ? Hint{3347 /* A knight needs strong arms */, LeftBottom} : Hint{3348 /* A sharp mind */, RightBottom};
  hint.lock = 1;
  hint.stays = true;
  // Counted down from a single reading, so the loop does not depend on when the hero's own figure
  // changes. Three points give three taps.
  for (int32_t remains = TheHero().stat->remain_stat; remains > 0; --remains) {
    co_await Point(plus, hint);
    IsKnight() ? panel_heroinfo->OnClick_STR_1() : panel_heroinfo->OnClick_INT_1();
    // Only the first tap is held back for long. With five points the locks add up to 1.4 instead
    // of 5.
    hint.lock = 0.1f;
  }
  co_await Point(panel_heroinfo->TutorialStep2_Stat_Save, {3349 /* Now keep it that way */, LeftTop});
  panel_heroinfo->OnClick_Save();
  const auto panel_msgbox = co_await Fetch<UIMessageBox>(Panel_MessageBox);
  co_await ExpectShown(panel_msgbox);
  co_await Point(panel_msgbox->_btnConfirm, {3350 /* Yes, quite sure */, LeftBottom});
  panel_msgbox->OnBtnConfirm();
  co_await Settle();
}

Task<> Guide::PlayStateHelper_Tutorial_SkillAndPerk() {
  constexpr int32_t kLevelOfPerks = 11;
  co_await NextFrame();
  if (!IsInVillage() || !IsDone(Quest3080_Rewarded)) co_return;
  if (IsDone(SkillAndPerk)) co_return _panel_hud->ShowHudMenuItem(MenuItem::Skill, true);
  if (TheHero().stat->remain_skill_point == 0) co_return CompleteAndSave(SkillAndPerk);
  {
    // Reaching level 11 can take long, so the hero may roam meanwhile. The braces give this lock
    // back before the screen is cleared for the lesson.
    const Lock freedom = LetRoam();
    co_await Until([] { return Level() >= kLevelOfPerks && !Screens().IsShowNpcMenu(); });
  }

  const auto panelSkillPerkManager = co_await Fetch<UIPanel_SkillManage>(Panel_SkillManage);
  co_await FetchPanel(Panel_SkillManage_Perk_Detail);
  co_await ClearScreen();
  _panel_hud->ShowHudMenuItem(MenuItem::Skill, true);
  // Sets the toggle and calls the tab's handler, so that the marked button and the page shown
  // agree.
  const auto turn_to = [&](size_t toggle, UIPanel_SkillManage::ETabType tab) {
    panelSkillPerkManager->_tabBtns.at(toggle)->SetOnSilently(true);
    panelSkillPerkManager->OnTabBtn(tab);
  };
  co_await Point(GetObjectInHud("Button Skill"), {3424 /* Open your skills */, LeftTop});
  Reach(SkillAndPerk, 1);
  panelSkillPerkManager->Show();
  // The panel may come up on the perks, but the first hint speaks of skills.
  if (!panelSkillPerkManager->pIsShowSkills()) turn_to(0, UIPanel_SkillManage::ETabType::Skill);
  co_await ExpectShown(panelSkillPerkManager);
  const auto perkView = panelSkillPerkManager->_perk;
  co_await Point(panelSkillPerkManager->_skills, {3425 /* All your skills are here */, RightTop, Anywhere});
  Reach(SkillAndPerk, 2);
  co_await Point(panelSkillPerkManager->_tabBtns.at(1), {3426 /* And these are the signs */, LeftTop});
  Reach(SkillAndPerk, 3);
  turn_to(1, UIPanel_SkillManage::ETabType::Perk);
  co_await Point(perkView->_listView, {3427 /* Perks change how you fight */, RightTop});
  Reach(SkillAndPerk, 4);
  co_await Point(perkView->_remainPoint, {3428 /* Every tenth level gives a point */, RightTop, Anywhere});
  Reach(SkillAndPerk, 5);
  co_await Point(perkView->btnClose, {.lock = 2});
  CompleteAndSave(SkillAndPerk);
  panelSkillPerkManager->OnBtnClose();
  // The mission ends only when the panel is gone, so that whatever follows does not start beneath
  // it.
  co_await Until([&] { return !panelSkillPerkManager->IsShow(); });
}
