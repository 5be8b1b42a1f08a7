#include "data/lookups/Quests.h"

#include "data/lookups/Rows.h"
#include "data/tables/TableManager.h"
#include "records/Quest.h"

namespace {

// Begun, and neither complete nor paid.
bool IsRunning(const DBGame_tb_player& player, int32_t quest_id) {
  const auto quest = player.GetNpcQuest(quest_id);
  return quest && quest->is_begin && !quest->is_complete && !quest->is_taken_reward;
}

}  // namespace

std::vector<const NpcQuestItem*> ItemsOfQuest(const NpcQuest& quest) {
  std::vector<const NpcQuestItem*> items;
  const auto add = [&](int32_t key) {
    const NpcQuestItem* item = key == 0 ? nullptr : RowOf<Table_NpcQuest_QuestItem>(key);
    if (item) items.push_back(item);
  };
  switch (quest._quest_type) {
    case EQuestType::Item_Collect:
    case EQuestType::Item_Reinforce:
    case EQuestType::Item_Use:
    case EQuestType::TransportItem_ToNpc:
      for (const int32_t key : quest._params) add(key);
      break;
    case EQuestType::TakeItem_FromNpc: add(quest._params[0]); break;
    default: break;
  }
  return items;
}

bool IsNeededByQuest(const DBGame_tb_player& player, int32_t item_id) {
  for (const auto& [id, record] : player.npcquests) {
    const NpcQuest* quest = record->is_begin && !record->is_taken_reward ? Table_NpcQuest::GetItem(id) : nullptr;
    if (!quest || quest->_quest_type == EQuestType::Item_Reinforce) continue;
    for (const NpcQuestItem* item : ItemsOfQuest(*quest)) {
      if (item->_item_id == item_id) return true;
    }
  }
  return false;
}

bool IsCompletedByTalking(EQuestType type) {
  switch (type) {
    case EQuestType::None:
    case EQuestType::Item_Ductile:
    case EQuestType::Item_Reform:
    case EQuestType::Save_Npc:
    case EQuestType::Use_MapObject:
    case EQuestType::QuestionAnswer:
    case EQuestType::QuestBranching:
    case EQuestType::Probe: return false;
    default: return type > EQuestType::None && type <= EQuestType::Market_Register;
  }
}

StagePlace PlaceOfQuest(const NpcQuest& quest) {
  const int32_t target = quest._params[0];
  switch (quest._quest_type) {
    case EQuestType::Monster_Kill:
      if (const auto* row = RowOf<Table_NpcQuest_Monster>(target)) return {row->_gen_dungeon_id, row->_gen_stage_no};
      return {};
    case EQuestType::NamedMonster_Kill:
      if (const auto* row = RowOf<Table_NpcQuest_NamedMonster>(target)) {
        return {row->_gen_dungeon_id, row->_gen_stage_no};
      }
      return {};
    case EQuestType::Probe:
      if (const auto* row = RowOf<Table_NpcQuest_Probe>(target)) return {row->_dungeon_id, row->_stage_no};
      return {};
    case EQuestType::Stage_Clear: return {target, quest._params[1]};
    default: return {};
  }
}

const NpcQuest* CurrentMainQuest(const DBGame_tb_player& player) {
  constexpr int32_t kFirst = 4010;
  std::unordered_set<int32_t> seen;  // a chain that bites its tail has an end, too
  for (int32_t id = kFirst; id != 0 && seen.insert(id).second;) {
    const NpcQuest* quest = RowOf<Table_NpcQuest>(id);
    const auto record = player.GetNpcQuest(id);
    if (!quest || !record || !record->is_taken_reward) return quest;
    id = quest->_next_mainquest;
  }
  return nullptr;
}

std::string RewardLines(const NpcQuest& quest) {
  std::string lines;
  int32_t number = 0;
  for (const int32_t key : quest._reward_item_id) {
    const auto* reward = key == 0 ? nullptr : RowOf<Table_NpcQuest_RewardItem>(key);
    if (!reward) continue;
    lines +=
        engine::Format("\n<color=#ccff00>{0} {1}: {2} x {3:N0}</color>", TableManager::GetString(1448 /* Reward */),
                       ++number, TableManager::GetItemName(reward->_item_id), reward->_item_count);
  }
  return lines;
}

const Table_NpcQuest_Question::Values* DrawQuestion(int32_t quest_id, engine::Random& random) {
  static RowGroups<Table_NpcQuest_Question, &Table_NpcQuest_Question::Values::_quest_id> questions;
  const auto* question = DrawOne(questions[quest_id], random);
  if (!question) EditorDebug::LogError("no question for the quest " + std::to_string(quest_id));
  return question;
}

std::vector<const Table_NpcQuest_Probe::Values*> DrawProbes(const DBGame_tb_player& player, StagePlace stage,
                                                            engine::Random& random) {
  std::vector<const Table_NpcQuest_Probe::Values*> probes;
  for (const auto* probe : Table_NpcQuest_Probe::_list) {
    const bool is_here = probe->_dungeon_id == stage.dungeon_id && probe->_stage_no == stage.stage_no;
    if (!is_here || !IsRunning(player, probe->_key)) continue;
    if (random.Range(0, 100) <= probe->_probe_success_ratio) probes.push_back(probe);
  }
  return probes;
}

const std::string* NameOfQuestMonster(int32_t quest_id) {
  static const std::string kNone;
  const auto* monster = Table_NpcQuest_NamedMonster::GetItem(quest_id);
  if (!monster) return nullptr;
  switch (TableManager::pLanguageType()) {
    case ELanguage::Korean: return &monster->_monster_name;
    case ELanguage::English: return &monster->_english;
    case ELanguage::Chinese_Simplified: return &monster->_chinese_simplified;
    default: return &kNone;
  }
}
