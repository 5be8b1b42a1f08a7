#pragma once
#include "enums/World.h"
#include "tables/NpcChat.h"
#include "tables/NpcQuest.h"

// What happens to the hero's quests in a talk with somebody, and the items that quests give and take. The server
// decides; these send the commands and mirror the outcome in records, bags and notices.
namespace NpcQuestChecker {

using Quest = Table_NpcQuest::Values;
// Hears, exactly once, which quest it was; none if there was none.
using CheckResult = std::function<void(const Quest*)>;

// Completes the first quest that ends at this NPC, or only the selected one. After a refusal the next is tried.
void CheckComplete_Converstation(EMapObjectType mapObjectType, CheckResult checkResultCallback,
                                 std::vector<int32_t> exceptQuestIds = {}, const Quest* selected_quest = nullptr);
// Claims the reward of the first complete quest that this NPC pays for. A refusal goes on with the completion check.
void CheckReward_Converstation(const Quest* selected_quest, EMapObjectType mapObjectType,
                               CheckResult checkResultCallback, std::vector<int32_t> exceptQuestIds = {});

// Hands out the items of a quest that has just begun.
void ProcessQuestBegin(const Quest& quest);
// Takes or gives the items of a quest that the server has completed.
void ProcessQuestComplete(const Quest& quest);
// Rolls whether looking into this thing completes a quest. True: the command was sent.
bool ProcessQuestProbe(int32_t dungeon_id, int32_t stage_no, EMapObjectType mapObjectType);
void GetQuestItem(int32_t questItemKey);
// Whether the bags have room for what the quest hands out at its beginning.
bool HasRoomForGiftsOf(int32_t quest_id);
// Whether the bags hold all the items that the quest names.
bool HasQuestItem(const Quest& quest);

// Lists the quests that an NPC can offer now, by key; `None` stands for everybody.
std::vector<const Table_NpcChat_Quest::Values*> GetNewTalk_in_NpcChatQuest(EMapObjectType mapObjectType);

}  // namespace NpcQuestChecker
