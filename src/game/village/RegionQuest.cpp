/*
 * Turns the next step of a quest into something the player can follow. QuestGuide asks
 * NpcQuestChecker for the step, then either passes the stage to EnterStageRelationQuest or has
 * CoShowNpcGuide point at an NPC. A callback travels along with the attempt to enter a stage,
 * whereas with an arrow it runs without waiting for the panel to load.
 */
#include "game/village/RegionQuest.h"

#include "data/PlayedHero.h"
#include "data/lookups/DungeonIds.h"
#include "data/lookups/Quests.h"
#include "data/lookups/Stages.h"
#include "game/quests/NpcQuestChecker.h"
#include "game/village/RegionManager.h"
#include "records/Quest.h"
#include "ui/framework/Screens.h"
#include "ui/framework/UIManager.h"
#include "ui/quests/UIPanel_QuestGuide.h"

using namespace engine;

void RegionQuest::QuestGuide(const Quest& quest, std::function<void()> callback) {
  const QuestStep step = NpcQuestChecker::NextStep(quest);
  const StagePlace place = PlaceOfQuest(quest);
  if (step.deed == QuestStep::Enter && step.stage_key == 0) return Tell(385 /* That can't be done right now */);
  // A dungeon id of 0 means that the quest has no place of its own, and the step falls through to
  // the NPC.
  if (step.deed == QuestStep::Enter && place.dungeon_id != 0)
    return EnterStageRelationQuest(place.dungeon_id, place.stage_no, std::move(callback));
  if (step.npc != EMapObjectType::None) ShowNpcGuide(step.npc);
  if (callback) callback();
}

void RegionQuest::QuestGuide(const std::vector<const Quest*>& quests, const std::function<void()>& callback) {
  if (quests.empty() && callback) callback();
  for (const Quest* quest : quests) QuestGuide(*quest, callback);
}

void RegionQuest::MainQuestGuide(const Quest& quest, int32_t mainQuestId, std::function<void()> callback) {
  // A main quest that the hero doesn't have counts as not begun.
  const auto main_quest = TheHero().GetNpcQuest(mainQuestId);
  if (main_quest && main_quest->is_begin) return QuestGuide(quest, std::move(callback));
  ShowNpcGuide(quest._quest_npc);
  if (callback) callback();
}

void RegionQuest::ShowNpcGuide(EMapObjectType target) { StartRoutine(CoShowNpcGuide(target)); }

Task<> RegionQuest::CoShowNpcGuide(EMapObjectType target) {
  const auto guide = co_await UIManager::Instance()->GetPanel<UIPanel_QuestGuide>(EUIPanelType::Panel_QuestGuide);
  if (!guide) co_return;
  guide->Show();
  guide->SetTarget(target);
  guide->ShowGoToNpc();
}

void RegionQuest::EnterStageRelationQuest(int32_t dungeonId, int32_t stageNo, std::function<void()> callback) {
  // Calling an empty std::function throws, so a harmless one takes its place and the paths below
  // need no check.
  if (!callback) callback = [] {};
  const Table_Stage_Stage::Values* stage = FindStage(dungeonId, stageNo);
  const bool is_open = stage && IsOpenOnMap(TheHero(), *stage);
  if (stage && !is_open) Tell(799 /* That road isn't open to you yet */);
  // Only a closed stage is explained to the player. An unknown stage, or an id from kFirstFieldId
  // upwards, just calls back.
  if (!is_open || dungeonId >= kFirstFieldId) return callback();

  // The answer comes later, so the lambda holds its own copy of the callback. Success and
  // NoDungeonData leave it uncalled.
  RegionManager::Instance()->EnterStage(dungeonId, stageNo, {}, [callback](WebClientRespose answer) {
    if (answer != WebClientRespose::Success && answer != WebClientRespose::NoDungeonData) callback();
  });
}
