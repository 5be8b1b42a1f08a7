#pragma once
#include "data/lookups/Quests.h"
#include "engine/core/Task.h"
#include "tables/NpcChat.h"

// What happens to the hero's quests in a talk with somebody, and the items that quests give and take. The server
// decides; these send the commands and mirror the outcome in records, bags and notices.
namespace NpcQuestChecker {

using Quest = Table_NpcQuest::Values;

// ---- What the played hero has to do, with what it carries

QuestStep NextStep(const Quest& quest);
// From 0 to 1, for a quest that has begun.
float Progress(const Quest& quest);
// Whether the bags hold all the items that the quest names.
bool HasQuestItem(const Quest& quest);
// Notes that the hero has used a service, and shows which quest that has fulfilled. Commands call it when all went well.
void NoteService(EQuestType service, int32_t item_id = 0);

// ---- In a talk. Both go on to their end whoever waits, and then tell which quest it was; none if there was none.

// Completes the first quest that ends at this NPC, or only the selected one. After a refusal the next is tried.
engine::Job<const Quest*> CheckComplete_Converstation(EMapObjectType npc, const Quest* selected_quest = nullptr);
// Claims the reward of the first complete quest that this NPC pays for, or only of the selected one. After a refusal it
// completes one instead.
engine::Job<const Quest*> CheckReward_Converstation(EMapObjectType npc, const Quest* selected_quest = nullptr);

// ---- The items of quests

// Hands out the items of a quest that has just begun.
void ProcessQuestBegin(const Quest& quest);
// Takes or gives the items of a quest that the server has completed.
void ProcessQuestComplete(const Quest& quest);
// Rolls whether looking into this thing completes a quest. True: the command was sent.
bool ProcessQuestProbe(int32_t dungeon_id, int32_t stage_no, EMapObjectType mapObjectType);
void GetQuestItem(int32_t questItemKey);
// Whether the bags have room for what the quest hands out at its beginning.
bool HasRoomForGiftsOf(int32_t quest_id);

// Lists the quests that an NPC can offer now, by key; `None` stands for everybody.
std::vector<const Table_NpcChat_Quest::Values*> GetNewTalk_in_NpcChatQuest(EMapObjectType mapObjectType);

}  // namespace NpcQuestChecker
