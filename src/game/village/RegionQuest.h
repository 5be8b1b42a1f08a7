#pragma once
#include "engine/core/Component.h"
#include "tables/NpcQuest.h"

// Leads the hero to what a quest needs: with an arrow to an NPC, or straight into the stage. Each operation calls back
// when it is done or cannot go on, unless the hero leaves the village for it.
class RegionQuest final : public engine::Component {
 public:
  using Quest = Table_NpcQuest::Values;

  void QuestGuide(const Quest& quest, std::function<void()> callback = {});
  // Calls back once for each quest, and once for an empty list.
  void QuestGuide(const std::vector<const Quest*>& quests, const std::function<void()>& callback = {});
  // Points at the NPC who gives the quest, until the main quest has begun.
  void MainQuestGuide(const Quest& quest, int32_t mainQuestId, std::function<void()> callback = {});
  void ShowNpcGuide(EMapObjectType target);
  // Tells the player when the stage is still closed. It enters only the small dungeons of quests.
  void EnterStageRelationQuest(int32_t dungeonId, int32_t stageNo, std::function<void()> callback = {});

 private:
  engine::Task<> CoShowNpcGuide(EMapObjectType target);
};
