#pragma once
#include "game/commands/Callbacks.h"

// What the hero has to do with NPCs, their quests, and the quests of the day and the week.
namespace WebClientController {

// Counts a visit to the NPC whose map object type is `object_id`.
void UpdateRelationshipWithObjects(int32_t object_id, int32_t increase_open_dialog, int32_t increase_conversation,
                                   Callback<bool> callback = {});

// The callback gets (true, the quest's id) or (false, the server's code).
void NpcQuest_Begin(int32_t quest_id, Callback<bool, int32_t> callback = {});
void NpcQuest_Complete(int32_t quest_id, Callback<bool> callback = {});
// Backs the hero's numbers up; showing and loading the reward is the caller's part.
void NpcQuest_GetReward(int32_t quest_id, Callback<bool> callback = {});
// The callback gets the quest's progress, 0 to 1: the old one when the kill did not count.
void NpcQuest_KillMonster(int32_t quest_id, int32_t monster_id, Callback<float> callback = {});

// Reports a step of a daily quest.
void DailyQeust(int32_t quest_type, int32_t quest_id, Callback<> callback = {});
void RequestReward_TodayQuest(int32_t quest_key, Callback<bool> callback = {});
void RequestReward_WeeklyQuest(int32_t quest_key, Callback<bool> callback = {});
void RequestReward_WeeklyHardQuest(int32_t quest_key, Callback<bool> callback = {});

}  // namespace WebClientController
