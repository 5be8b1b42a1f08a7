#include "game/village/RegionQuest.h"

#include "data/PlayedHero.h"
#include "data/lookups/DungeonIds.h"
#include "data/lookups/Quests.h"
#include "data/lookups/Stages.h"
#include "game/commands/Command.h"
#include "game/village/RegionManager.h"
#include "records/Quest.h"
#include "records/Stage.h"
#include "tables/Item.h"
#include "ui/framework/Screens.h"
#include "ui/framework/UIManager.h"
#include "ui/quests/UIPanel_QuestGuide.h"

using namespace engine;

namespace {

// Dungeons below the first field are the small ones of quests.

// Tells whether the quest asks for booty whose monster lives nowhere.
bool IsBootyOutOfReach(const RegionQuest::Quest& quest) {
  for (const NpcQuestItem* wanted : ItemsOfQuest(quest)) {
    const auto* item = Table_Item_Base::GetItem(wanted->_item_id);
    if (!item || item->_item_type != EItemType::Booty) continue;
    for (const auto* monster : Table_Character_Monster::_list)
      if (monster->_booty_id == item->_key) return StageOfMonster(monster->_key) == 0;
    return false;
  }
  return false;
}

bool HasCleared(int32_t dungeon_id, int32_t stage_no) {
  return std::ranges::any_of(TheHero().stage_clears, [&](const auto& clear) {
    return clear->dungeon_id == dungeon_id && clear->stage_no == stage_no;
  });
}

// A stage opens with the one before it. Only the first field and the first dungeon are led to before any clear.
bool IsStageOpen(const Table_Stage_Stage::Values& stage) {
  if (stage._key < kFirstFieldId || HasCleared(stage._dungeon_id, stage._stage_no)) return true;
  if (stage._stage_no == 1) return stage._dungeon_id == kFirstFieldId || stage._dungeon_id == kFirstDungeonId;
  return HasCleared(stage._dungeon_id, stage._stage_no - 1);
}

}  // namespace

void RegionQuest::QuestGuide(const Quest& quest, std::function<void()> callback) {
  using enum EQuestType;
  switch (quest._quest_type) {
    case Item_Collect:
      if (IsBootyOutOfReach(quest)) return Tell(385 /* That can't be done right now */);
      break;

    case Item_Reinforce:
    case Talk_Npc:
    case TransportItem_ToNpc:
    case TakeItem_FromNpc:
      if (const auto progress = TheHero().GetNpcQuest(quest._key))
        ShowNpcGuide(progress->is_complete ? quest._reward_npc : quest._complete_npc);
      break;

    case Monster_Kill:
    case Stage_Clear:
      if (quest._params[0] == kFirstDungeonId && quest._params[1] == 1) break;
      [[fallthrough]];
    case NamedMonster_Kill:
    case Probe: {
      const StagePlace place = PlaceOfQuest(quest);
      return EnterStageRelationQuest(place.dungeon_id, place.stage_no, std::move(callback));
    }
    default: break;
  }
  if (callback) callback();
}

void RegionQuest::QuestGuide(const std::vector<const Quest*>& quests, const std::function<void()>& callback) {
  if (quests.empty() && callback) callback();
  for (const Quest* quest : quests) QuestGuide(*quest, callback);
}

void RegionQuest::MainQuestGuide(const Quest& quest, int32_t mainQuestId, std::function<void()> callback) {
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
  if (!callback) callback = [] {};
  const Table_Stage_Stage::Values* stage = FindStage(dungeonId, stageNo);
  if (stage && !IsStageOpen(*stage)) Tell(799 /* That road isn't open to you yet */);
  if (!stage || !IsStageOpen(*stage) || dungeonId >= kFirstFieldId) return callback();

  RegionManager::Instance()->EnterStage(dungeonId, stageNo, {}, [callback](WebClientRespose answer) {
    if (answer != WebClientRespose::Success && answer != WebClientRespose::NoDungeonData) callback();
  });
}
