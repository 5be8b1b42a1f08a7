/*
 * Keeps the hero's quests for NPCs, the kills counted for them and the relationships with NPCs. A
 * quest passes through three flags, begun, complete and rewarded, and the queries differ in which
 * flags and which of a quest's three NPCs they ask for. They all go through Select, which pairs
 * each quest with its table row. Updates overwrite stored records in place and add those that are
 * new.
 */
#include "core/EditorDebug.h"
#include "data/lookups/Quests.h"
#include "engine/value/Numbers.h"
#include "records/Player.h"
#include "records/Quest.h"

namespace {

using Quest = DBGame_tb_player_npcquest;
using Row = Table_NpcQuest::Values;

// The rows of the quests that are wanted, with a word to the log for each that has none if `says_missing`.
std::vector<const Row*> Select(const RecordMap<Quest>& quests, bool says_missing,
                               const std::function<bool(const Quest&, const Row&)>& wants) {
  // The result points at table rows, not at the hero's records. Quests without a row are left out,
  // whether or not they are logged.
  std::vector<const Row*> rows;
  for (const auto& [quest_id, quest] : quests) {
    const Row* row = Table_NpcQuest::GetItem(quest_id);
    if (row && wants(*quest, *row)) rows.push_back(row);
    if (!row && says_missing) engine::LogError("game", "NO Quest ID = " + std::to_string(quest_id));
  }
  return rows;
}

// Begun, but neither complete nor rewarded.
bool IsOpen(const Quest& quest) { return quest.is_begin && !quest.is_complete && !quest.is_taken_reward; }
// A quest can be given, completed and rewarded by three different NPCs; one match is enough.
bool Concerns(const Row& row, EMapObjectType npc) {
  return row._quest_npc == npc || row._complete_npc == npc || row._reward_npc == npc;
}

template <class Counter>
void CountKill(std::vector<std::shared_ptr<Counter>>& counters, int32_t quest_id) {
  const auto found = std::find_if(counters.begin(), counters.end(),
                                  [&](const auto& counter) { return counter->quest_id == quest_id; });
  // The first kill for a quest makes its counter, starting at 1; later kills raise the same one.
  if (found != counters.end()) {
    engine::Increase((*found)->kill_count);
    return;
  }
  auto counter = std::make_shared<Counter>();
  counter->quest_id = quest_id;
  counter->kill_count = 1;
  counters.push_back(std::move(counter));
}

}  // namespace

std::shared_ptr<Quest> DBGame_tb_player::GetNpcQuest(int32_t quest_id) const { return npcquests.Find(quest_id); }

void DBGame_tb_player::UpdateNpcQuest(const std::shared_ptr<Quest>& quest) {
  if (!quest) return;
  const auto stored = npcquests.Find(quest->quest_id);
  // A new quest is stored as the caller's own object, so later changes to that object also reach
  // the hero.
  if (!stored) return npcquests.Set(quest->quest_id, quest);
  // Only the state is copied, into the object that others may already hold.
  stored->is_begin = quest->is_begin;
  stored->is_complete = quest->is_complete;
  stored->is_taken_reward = quest->is_taken_reward;
  stored->progress = quest->progress;
  stored->complete_count = quest->complete_count;
}

void DBGame_tb_player::SetQuestComplete(int32_t quest_id) {
  const auto quest = npcquests.Find(quest_id);
  if (!quest) return;
  // An unknown quest is passed over above, but a known one is expected to have begun.
  EditorDebug::Assert(quest->is_begin);
  quest->is_complete = true;
}

void DBGame_tb_player::SetQuestTakenReward(int32_t quest_id) {
  const auto quest = npcquests.Find(quest_id);
  if (!quest) return;
  EditorDebug::Assert(quest->is_begin && quest->is_complete);
  quest->is_taken_reward = true;
  // Asked after the flag is set, so that HasMorning gets the hero with this reward already taken.
  if (!HasMorning(*this)) return;
  // Raises every relationship to at least kInteractionsOfMorning; a count that is already higher
  // stays.
  for (const auto& known : relationship_with_objects)
    known->interaction_count = std::max(known->interaction_count, kInteractionsOfMorning);
}

void DBGame_tb_player::NpcQuest_KillMonster(int32_t quest_id) {
  const Row* row = Table_NpcQuest::GetItem(quest_id);
  if (!row) return EditorDebug::LogError("there is no quest " + std::to_string(quest_id));
  // The two kinds of kill quest have separate counter lists. Quests of other types count nothing.
  if (row->_quest_type == EQuestType::NamedMonster_Kill) CountKill(npcquest_named_monsters, quest_id);
  if (row->_quest_type == EQuestType::Monster_Kill) CountKill(npcquest_monsters, quest_id);
}

auto DBGame_tb_player::GetBeganNpcQuestAll() const -> NpcQuestRows {
  return Select(npcquests, false, [](const Quest& quest, const Row&) {
    // A quest that is complete but not yet rewarded still belongs here; it drops out once both
    // flags are set.
    return quest.is_begin && !(quest.is_complete && quest.is_taken_reward);
  });
}

auto DBGame_tb_player::GetBeganNpcQuest(EMapObjectType npc) const -> NpcQuestRows {
  return Select(npcquests, false,
                [&](const Quest& quest, const Row& row) { return IsOpen(quest) && row._quest_npc == npc; });
}

auto DBGame_tb_player::GetCompletedNpcQuest(EMapObjectType npc) const -> NpcQuestRows {
  // These are quests still open that end at this NPC. One already marked complete is not among
  // them, but moves on to GetRewardNpcQuest.
  return Select(npcquests, false,
                [&](const Quest& quest, const Row& row) { return IsOpen(quest) && row._complete_npc == npc; });
}

auto DBGame_tb_player::GetRewardNpcQuest(EMapObjectType npc) const -> NpcQuestRows {
  return Select(npcquests, false, [&](const Quest& quest, const Row& row) {
    // The last step: complete, with the reward still to be fetched from this NPC.
    return quest.is_begin && quest.is_complete && !quest.is_taken_reward && row._reward_npc == npc;
  });
}

auto DBGame_tb_player::GetRelatedNpcQuest(EMapObjectType npc) const -> NpcQuestRows {
  // The quest's state plays no part, so quests not begun and those long rewarded are included.
  return Select(npcquests, true, [&](const Quest&, const Row& row) { return Concerns(row, npc); });
}

auto DBGame_tb_player::GetBeganAndCompleteNpcQuest(EMapObjectType npc) const -> NpcQuestRows {
  return Select(npcquests, true, [&](const Quest& quest, const Row& row) {
    // Either of the first two flags is enough, and the reward must still be open.
    return (quest.is_begin || quest.is_complete) && !quest.is_taken_reward && Concerns(row, npc);
  });
}

// ---- Relationships with NPCs ----

static std::shared_ptr<DBGame_tb_player_relationship_with_objects> Find(const DBGame_tb_player& player,
                                                                        int32_t object_id) {
  for (const auto& relationship : player.relationship_with_objects) {
    if (relationship->object_id == object_id) return relationship;
  }
  return nullptr;
}

std::shared_ptr<DBGame_tb_player_relationship_with_objects> DBGame_tb_player::GetRelationship(
    EMapObjectType object) const {
  return Find(*this, static_cast<int32_t>(object));
}

void DBGame_tb_player::UpdateRelationshipForConversation(int32_t object_id) {
  // No relationship is made here: without a stored one the conversation is not counted.
  if (const auto relationship = Find(*this, object_id)) engine::Increase(relationship->conversation_count);
}

void DBGame_tb_player::UpdateRelationship(
    const std::shared_ptr<DBGame_tb_player_relationship_with_objects>& relationship) {
  if (!relationship) return;
  const auto stored = Find(*this, relationship->object_id);
  if (!stored) {
    // A first visit has no stored record yet, so a missing one is worth a warning only when the
    // dialog was opened more than once. The relationship is added either way.
    const bool is_first_visit = relationship->open_dialog_count <= 1;
    if (!is_first_visit) EditorDebug::LogWarning("UPDATE FAILED, So add item");
    return relationship_with_objects.push_back(relationship);
  }
  // The incoming counts replace the stored ones and are not added to them, so they must be totals.
  stored->interaction_count = relationship->interaction_count;
  stored->open_dialog_count = relationship->open_dialog_count;
  stored->conversation_count = relationship->conversation_count;
}
