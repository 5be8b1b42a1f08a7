#pragma once
#include "records/Player.h"
#include "tables/NpcQuest.h"

namespace engine {
class Random;
}

// The quests of the village NPCs: what they ask, where, and for what.

using NpcQuest = Table_NpcQuest::Values;
using NpcQuestItem = Table_NpcQuest_QuestItem::Values;

// The items that a quest hands over, asks for or takes back.
std::vector<const NpcQuestItem*> ItemsOfQuest(const NpcQuest& quest);
// Whether throwing an item away would spoil a quest that the hero has begun.
bool IsNeededByQuest(const DBGame_tb_player& player, int32_t item_id);
// Whether talking to the completing NPC can complete a quest of that type. The others complete by what is
// done.
bool IsCompletedByTalking(EQuestType type);

// Where the target of a quest is; 0 when it has no place.
struct StagePlace {
  int32_t dungeon_id = 0, stage_no = 0;
};
StagePlace PlaceOfQuest(const NpcQuest& quest);

// The first quest of the main chain whose reward the hero has not taken; none after the last.
const NpcQuest* CurrentMainQuest(const DBGame_tb_player& player);

// A line for each item of the reward, to be put after the offer.
std::string RewardLines(const NpcQuest& quest);

// One of the questions that a quest asks; none when it has none.
const Table_NpcQuest_Question::Values* DrawQuestion(int32_t quest_id, engine::Random& random);

// What the hero's quests make stand in a stage this time.
std::vector<const Table_NpcQuest_Probe::Values*> DrawProbes(const DBGame_tb_player& player, StagePlace stage,
                                                            engine::Random& random);

// The monster of a quest has a name of its own; none when the quest has no such monster.
const std::string* NameOfQuestMonster(int32_t quest_id);
