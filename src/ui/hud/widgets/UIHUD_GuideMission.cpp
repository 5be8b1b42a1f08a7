/*
 * Keeps the card of the current guide mission up to date and handles its taps. While enabled, a
 * routine calls Refresh every 1.5 real seconds, and Refresh stores the mission's key and progress.
 * The taps act on those stored values, so what they do matches what the card last showed.
 */
#include "ui/hud/widgets/UIHUD_GuideMission.h"

#include "data/GlobalColors.h"
#include "data/GlobalData.h"
#include "data/PlayedHero.h"
#include "data/lookups/Missions.h"
#include "data/tables/TableManager.h"
#include "game/commands/account/GrowthCommands.h"
#include "ui/framework/Screens.h"
#include "ui/framework/UISound.h"
#include "ui/quests/UIPanel_GuideMission.h"

REGISTER_COMPONENT(UIHUD_GuideMission);
OPERATIONS(UIHUD_GuideMission, OnClick_GuideMission, OnBtnMissionClear);

void UIHUD_GuideMission::OnEnabled() { StartRoutine(CoCheckGuideMission()); }

Task<> UIHUD_GuideMission::CoCheckGuideMission() {
  for (;;) {
    Refresh();
    co_await engine::RealSeconds(1.5);
  }
}

void UIHUD_GuideMission::Refresh() {
  auto* hero = HeroOrNull();
  const GuideMission* mission = hero ? CurrentGuideMission(*hero) : nullptr;
  rewardButton->SetActive(mission != nullptr);
  if (!mission) return;
  const GuideMissionGoal goal = GoalOf(*mission, *hero, GuideMissionView::Card);
  const bool is_done = goal.progress >= 1;
  missionKey = mission->_key;
  // Progress can pass the goal: 1.25 is cut to 1, a full bar and 100%, while 0.4 reads 40%.
  _progress->fill = processingValue = std::min(goal.progress, 1.0f);
  titleMission->SetText(goal.text);
  missionPercent->SetText(engine::Format(is_done ? "<color=#00ee00>{0:0}%</color>" : "{0:0}%", processingValue * 100));
  rewardImg->color = is_done ? GlobalColors::White : GlobalColors::Gray;
  noti->SetActive(is_done);
}

void UIHUD_GuideMission::OnClick_GuideMission() {
  PlayButtonSound();
  OpenPanel(EUIPanelType::Panel_GuideMission);
}

void UIHUD_GuideMission::OnBtnMissionClear() {
  PlayButtonSound();
  if (processingValue >= 1) return Claim();
  // A key without a row in the table leads nowhere.
  if (const GuideMission* mission = Table_Guide_Mission_Main::GetItem(missionKey))
    UIPanel_GuideMission::GoToPlaceOf(*mission);
}

void UIHUD_GuideMission::Claim() {
  // Further taps are ignored until the answer arrives, so one reward is not asked for twice.
  if (std::exchange(_is_claiming, true)) return;
  WebClientController::GetGuideMissionReward(missionKey, Bind(this, [this](int32_t result) {
                                               // Released for any result, so that a failed claim
                                               // can be tried again; Refresh then shows the outcome
                                               // without waiting for the routine.
                                               _is_claiming = false;
                                               if (result == 1) Tell(189 /* A letter has arrived. */);
                                               Refresh();
                                             }));
}
