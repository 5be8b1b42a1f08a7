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

// ---- What a type of quest asks

enum class QuestAim {
  Errand,    // to go and see somebody
  Question,  // to answer the one who gave it
  Prayer,    // to pray at the statue
  Stage,     // something that waits in a stage: monsters, booty, a thing to search, or the stage itself
  Level,     // to grow, or to show what one has learned, best in a field
  Service,   // to learn, make, trade or use something; then to see who completes it
};
QuestAim AimOf(EQuestType type);
// Whether talking to the completing NPC can complete a quest of that type. The others complete by what is
// done.
bool IsCompletedByTalking(EQuestType type);
// Whether others wait while it runs. Quests that last for days go on beside them.
inline bool HoldsOthersBack(const NpcQuest& quest) { return quest._is_multiple_quest == 0; }

// Where the target of a quest is; 0 when it has no place.
struct StagePlace {
  int32_t dungeon_id = 0, stage_no = 0;
};
StagePlace PlaceOfQuest(const NpcQuest& quest);

// ---- How far a hero is with a quest

// A prayer at the statue is its end.
inline constexpr int32_t kQuestOfPrayer = 2015;

// Its pay brings letters of thanks.
inline constexpr int32_t kLastQuestOfTale = 4620;

// In the morning everybody counts as an old friend, and has other things to say.
inline constexpr int32_t kInteractionsOfMorning = 100;
bool HasMorning(const DBGame_tb_player& player);

// Tells how many of an item the hero carries. Client and server each keep bags of their own.
using ItemCounter = std::function<int64_t(int32_t item_id)>;
bool HasItemsOfQuest(const NpcQuest& quest, const ItemCounter& carried);
int32_t KillsForQuest(const DBGame_tb_player& player, const NpcQuest& quest);
int32_t KillsWanted(const NpcQuest& quest);
// From 0 to 1, for a quest that has begun. A stage counts if it was cleared since then.
float ProgressOfQuest(const DBGame_tb_player& player, const NpcQuest& quest, const ItemCounter& carried);

// Who offers the service that a quest asks for: whoever waits for it, if he does himself. None where nobody's is needed.
EMapObjectType ProviderOf(const NpcQuest& quest);
// Notes that the hero has used a service. The running quests that ask for it are fulfilled then; with an `item_id`, only
// those that name it, or none. Answers whether that has changed any. Client and server both call it wherever a service has
// gone well.
bool NoteService(DBGame_tb_player& player, EQuestType service, int32_t item_id = 0);
// The same for a stage that was won: its hero has used the skills on the bar.
bool NoteVictory(DBGame_tb_player& player);

// What the hero has to do next for a quest. Whoever leads, points or tells reads it here.
struct QuestStep {
  enum Deed {
    Nothing,  // it is over, or nobody can tell
    TalkTo,   // somebody, to take the quest, to complete it or to be paid
    Use,      // a service of somebody's; the quest's type says which
    PrayAt,   // the statue
    Enter,    // a stage
    Duel,     // in the arena
  } deed = Nothing;
  EMapObjectType npc = EMapObjectType::None;
  int32_t stage_key = 0;  // of the stage to enter; 0 when what is sought lives nowhere
};
QuestStep NextStep(const DBGame_tb_player& player, const NpcQuest& quest, const ItemCounter& carried);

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
