/*
 * Works out what a quest asks for, how far the hero is with it and where to go next. The quest's
 * type decides how its parameters are read, and AimOf sorts the types into a few aims that
 * NextStep turns into a step for the hero. Progress comes partly from the quest record, which
 * NoteService and NoteVictory write, and partly from the hero's present level, items and stage
 * clears. The last functions follow the main tale and supply rewards, questions, probes and
 * monster names.
 */
#include "data/lookups/Quests.h"

#include "data/lookups/Rows.h"
#include "data/lookups/Stages.h"
#include "data/tables/TableManager.h"
#include "records/Quest.h"
#include "records/Stage.h"
#include "tables/Item.h"

namespace {

// Begun, and neither complete nor paid.
bool IsRunning(const DBGame_tb_player& player, int32_t quest_id) {
  const auto quest = player.GetNpcQuest(quest_id);
  return quest && quest->is_begin && !quest->is_complete && !quest->is_taken_reward;
}

// A template because ordinary and named monsters are counted in lists of different rows. No row
// means no kills yet.
template <class Kills>
int32_t KillsIn(const Kills& kills, int32_t quest_id) {
  const auto found = std::ranges::find_if(kills, [&](const auto& row) { return row->quest_id == quest_id; });
  return found == kills.end() ? 0 : (*found)->kill_count;
}

bool WasClearedSince(const DBGame_tb_player& player, StagePlace stage, int64_t time) {
  // A begin time of 0 matches no clear at all, and a clear at the very moment of beginning doesn't
  // count either.
  return time != 0 && std::ranges::any_of(player.stage_clears, [&](const auto& clear) {
           return clear->dungeon_id == stage.dungeon_id && clear->stage_no == stage.stage_no &&
                  clear->last_clear_date_unix > time;
         });
}

// Each item counts for at most its own part; before the first of the first kind, nothing does.
float CollectedShare(const NpcQuest& quest, const ItemCounter& carried) {
  const std::vector<const NpcQuestItem*> items = ItemsOfQuest(quest);
  double sum = 0;
  for (const NpcQuestItem* item : items) {
    // With 10 and 5 wanted and 4 and 5 carried, the share is (0.4 + 1) / 2 = 0.7. With none of the
    // first item it is 0, however many of the second there are.
    if (item->_item_count > 0) sum += std::min(static_cast<double>(carried(item->_item_id)) / item->_item_count, 1.0);
    if (sum == 0) return 0;
  }
  return items.empty() ? 0 : static_cast<float>(sum / static_cast<double>(items.size()));
}

// Gives the key of the first stage where somebody carries the booty that a quest asks for: 0 if they live nowhere, none
// if no monster carries what it asks for.
std::optional<int32_t> StageOfBooty(const NpcQuest& quest) {
  for (const NpcQuestItem* wanted : ItemsOfQuest(quest)) {
    const auto* item = Table_Item_Base::GetItem(wanted->_item_id);
    // Other kinds of items are passed over; the first booty found settles the answer, and later
    // ones are not looked at.
    if (!item || item->_item_type != EItemType::Booty) continue;
    for (const auto* monster : Table_Character_Monster::_list)
      if (monster->_booty_id == item->_key) return StageOfMonster(monster->_key);
    break;
  }
  return std::nullopt;
}

constexpr int32_t kInTheVillage = 200;  // stands for a dungeon where a quest's monsters come to the village

// A prayer is the end of these, so they lead to the statue also who has prayed before.
bool EndsWithPrayer(const NpcQuest& quest) {
  return quest._key == kQuestOfPrayer || (quest._key >= 101010 && quest._key <= 101520);
}

// Their buttons stand in the layouts of the talks, where `serves` names the same types.
constexpr std::pair<EQuestType, EMapObjectType> kProviders[] = {
    {EQuestType::Item_Evolve, EMapObjectType::BlackSmith},
    {EQuestType::Item_Reinforce, EMapObjectType::BlackSmith},
    {EQuestType::Item_Disassemble, EMapObjectType::BlackSmith},
    {EQuestType::Item_Make, EMapObjectType::BlackSmith},
    {EQuestType::Item_Make, EMapObjectType::Tailor_Normal},
    {EQuestType::Item_Make, EMapObjectType::Npc_Dwarf_Markers},
    {EQuestType::Level_Production, EMapObjectType::BlackSmith},
    {EQuestType::Level_Production, EMapObjectType::Alchemist},
    {EQuestType::Level_Production, EMapObjectType::Tailor_Normal},
    {EQuestType::Level_Production, EMapObjectType::Npc_Dwarf_Markers},
    {EQuestType::Item_Repair, EMapObjectType::Npc_Dwarf_Markers},
    {EQuestType::Item_Buy, EMapObjectType::Merchant},
    {EQuestType::Item_Sell, EMapObjectType::Merchant},
    {EQuestType::Market_Buy, EMapObjectType::Merchant},
    {EQuestType::Market_Sell, EMapObjectType::Merchant},
    {EQuestType::Market_Register, EMapObjectType::Merchant},
    {EQuestType::Item_Warehouse_Put, EMapObjectType::InnHost},
    {EQuestType::Item_Warehouse_Put, EMapObjectType::Npc_Dwarf_VillageHead},
    {EQuestType::Item_Warehouse_Put, EMapObjectType::Npc_Grinery_VillageHead},
    {EQuestType::Item_Warehouse_Get, EMapObjectType::InnHost},
    {EQuestType::Item_Warehouse_Get, EMapObjectType::Npc_Dwarf_VillageHead},
    {EQuestType::Item_Warehouse_Get, EMapObjectType::Npc_Grinery_VillageHead},
    {EQuestType::Skill_Learn, EMapObjectType::Witchcraft},
    {EQuestType::Item_Use, EMapObjectType::Npc_Dwarf_Markers},  // of a rune
    {EQuestType::Soulstone_Buy, EMapObjectType::Alchemist},     // a red one
    {EQuestType::Soulstone_Use, EMapObjectType::Witchcraft},
    {EQuestType::Explorer, EMapObjectType::Cemetery},
};

// Gives the key of the stage where the goal of a quest lies, as StageOfBooty does.
std::optional<int32_t> StageOfGoal(const DBGame_tb_player& player, const NpcQuest& quest) {
  // Must come before the lookup of the place: collecting has the aim Stage, but PlaceOfQuest knows
  // no place for it.
  if (quest._quest_type == EQuestType::Item_Collect) return StageOfBooty(quest);
  // Any fight helps towards these goals, so the hero is sent to the last field he has cleared.
  if (AimOf(quest._quest_type) == QuestAim::Level) return LastClearedField(player);
  const StagePlace place = PlaceOfQuest(quest);
  // The key of a stage is the sum of both numbers: dungeon 1000 and stage 5 would give 1005.
  return place.dungeon_id + place.stage_no;
}

}  // namespace

std::vector<const NpcQuestItem*> ItemsOfQuest(const NpcQuest& quest) {
  std::vector<const NpcQuestItem*> items;
  const auto add = [&](int32_t key) {
    const NpcQuestItem* item = key == 0 ? nullptr : RowOf<Table_NpcQuest_QuestItem>(key);
    if (item) items.push_back(item);
  };
  // Only for these types do the parameters hold keys of quest items. Elsewhere they are levels,
  // monsters or stages, which must not be looked up here.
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
    // A complete quest still needs its items until the reward is taken.
    const NpcQuest* quest = record->is_begin && !record->is_taken_reward ? Table_NpcQuest::GetItem(id) : nullptr;
    // What a reinforcing quest names doesn't count as needed, though ItemsOfQuest lists it.
    if (!quest || quest->_quest_type == EQuestType::Item_Reinforce) continue;
    for (const NpcQuestItem* item : ItemsOfQuest(*quest)) {
      if (item->_item_id == item_id) return true;
    }
  }
  return false;
}

QuestAim AimOf(EQuestType type) {
  switch (type) {  // without a `default`, so that the compiler asks what a new type means
    case EQuestType::Talk_Npc:
    case EQuestType::TransportItem_ToNpc:
    case EQuestType::TakeItem_FromNpc: return QuestAim::Errand;
    case EQuestType::QuestionAnswer: return QuestAim::Question;
    case EQuestType::Pray: return QuestAim::Prayer;
    case EQuestType::Item_Collect:
    case EQuestType::Monster_Kill:
    case EQuestType::NamedMonster_Kill:
    case EQuestType::Stage_Clear:
    case EQuestType::Probe: return QuestAim::Stage;
    // These two are pursued in the last cleared field, not in a stage that the quest names.
    case EQuestType::Skill_Use:
    case EQuestType::Character_Level: return QuestAim::Level;
    // All of these end as Service. NextStep then asks ProviderOf for an NPC, and where there is
    // none it sends the hero to the NPC who completes the quest.
    case EQuestType::None:
    case EQuestType::Item_Ductile:
    case EQuestType::Item_Evolve:
    case EQuestType::Item_Make:
    case EQuestType::Item_Reinforce:
    case EQuestType::Item_Disassemble:
    case EQuestType::Item_Reform:
    case EQuestType::Item_Buy:
    case EQuestType::Item_Sell:
    case EQuestType::Item_Warehouse_Put:
    case EQuestType::Item_Warehouse_Get:
    case EQuestType::Item_Use:
    case EQuestType::Item_Repair:
    case EQuestType::Market_Buy:
    case EQuestType::Market_Sell:
    case EQuestType::Market_Register:
    case EQuestType::Save_Npc:
    case EQuestType::Explorer:
    case EQuestType::Character_Training:
    case EQuestType::Soulstone_Buy:
    case EQuestType::Soulstone_Use:
    case EQuestType::Use_MapObject:
    case EQuestType::QuestBranching:
    case EQuestType::Level_Production:
    case EQuestType::Skill_Learn: break;
  }
  return QuestAim::Service;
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
    // This leans on the order of EQuestType: types behind Market_Register give false, and the
    // cases above are the exceptions before it. A type added in front of Market_Register gives
    // true unless it joins them.
    default: return type > EQuestType::None && type <= EQuestType::Market_Register;
  }
}

// The first parameter is a key of the monster or probe tables, but for clearing a stage it is the
// dungeon itself and the second is the stage. Types without a place of their own, collecting among
// them, get an empty one.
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

// ---- How far a hero is with a quest

bool HasItemsOfQuest(const NpcQuest& quest, const ItemCounter& carried) {
  // A quest that lists no items passes, since there is nothing to miss.
  return std::ranges::all_of(ItemsOfQuest(quest),
                             [&](const NpcQuestItem* item) { return carried(item->_item_id) >= item->_item_count; });
}

int32_t KillsForQuest(const DBGame_tb_player& player, const NpcQuest& quest) {
  return quest._quest_type == EQuestType::NamedMonster_Kill ? KillsIn(player.npcquest_named_monsters, quest._key)
                                                            : KillsIn(player.npcquest_monsters, quest._key);
}

int32_t KillsWanted(const NpcQuest& quest) {
  const auto* target =
      quest._quest_type == EQuestType::Monster_Kill ? Table_NpcQuest_Monster::GetItem(quest._params[0]) : nullptr;
  // Never below 1, even without a row or with a count of 0. Named monsters and all other types
  // also give 1.
  return target ? std::max(target->_count, 1) : 1;
}

// Collecting, the two level quests and clearing a stage are measured afresh on each call, so
// giving away collected items lowers the progress again. Other types return what the record holds.
float ProgressOfQuest(const DBGame_tb_player& player, const NpcQuest& quest, const ItemCounter& carried) {
  const auto record = player.GetNpcQuest(quest._key);
  if (!record) return 0;
  switch (quest._quest_type) {
    case EQuestType::Item_Collect: return CollectedShare(quest, carried);
    case EQuestType::Character_Level: return player.stat->level >= quest._params[0] ? 1 : 0;
    case EQuestType::Level_Production: return player.stat->produce_level >= quest._params[0] ? 1 : 0;
    case EQuestType::Stage_Clear:
      // A clear from before the quest doesn't help: for a quest begun at 500, a last clear at 400
      // gives 0 and one at 600 gives 1.
      return record->progress >= 1 || WasClearedSince(player, PlaceOfQuest(quest), record->begin_time) ? 1 : 0;
    default: return record->progress;
  }
}

// The NPC who completes the quest is preferred, which saves the hero a walk. Otherwise the order
// of kProviders decides: Item_Make leads to the tailor if the quest ends there, but to the
// blacksmith if it ends with the innkeeper.
EMapObjectType ProviderOf(const NpcQuest& quest) {
  EMapObjectType first = EMapObjectType::None;
  for (const auto& [service, npc] : kProviders) {
    if (service != quest._quest_type) continue;
    if (npc == quest._complete_npc) return npc;
    if (first == EMapObjectType::None) first = npc;
  }
  return first;
}

// Marks the service as done in each running quest of that type, and tells whether a record
// changed. An `item_id` of 0 stands for no particular item and fits whatever a quest lists; a
// quest that lists none accepts every item.
bool NoteService(DBGame_tb_player& player, EQuestType service, int32_t item_id) {
  bool has_changed = false;
  for (const auto& [id, record] : player.npcquests) {
    const NpcQuest* quest = IsRunning(player, id) ? Table_NpcQuest::GetItem(id) : nullptr;
    if (!quest || quest->_quest_type != service) continue;
    const auto items = item_id == 0 ? std::vector<const NpcQuestItem*>() : ItemsOfQuest(*quest);
    if (items.empty() || std::ranges::count(items, item_id, &NpcQuestItem::_item_id) > 0)
      has_changed |= std::exchange(record->progress, 1.0f) < 1;
  }
  return has_changed;
}

bool NoteVictory(DBGame_tb_player& player) {
  const auto has_skills = [](const auto& bar) { return std::ranges::any_of(bar->slots, std::identity()); };
  // A single filled slot on one of the bars is enough. With empty bars NoteService isn't called,
  // and the victory leaves no trace in the records.
  return std::ranges::any_of(player.skill_quickslot, has_skills) && NoteService(player, EQuestType::Skill_Use);
}

// The order of the checks matters. The record's flags come first, so a quest not begun, paid or
// complete is settled before its type is looked at; only a running one goes on to its aim.
QuestStep NextStep(const DBGame_tb_player& player, const NpcQuest& quest, const ItemCounter& carried) {
  const auto record = player.GetNpcQuest(quest._key);
  if (!record || !record->is_begin) return {QuestStep::TalkTo, quest._quest_npc};
  if (record->is_taken_reward) return {};
  if (record->is_complete) return {QuestStep::TalkTo, quest._reward_npc};
  const QuestAim aim = AimOf(quest._quest_type);
  // The quests of EndsWithPrayer lead to the statue whatever their progress says. Other prayers do
  // so until the progress reaches 1, and then fall through to the NPC who completes them.
  if (EndsWithPrayer(quest) || (aim == QuestAim::Prayer && record->progress < 1))
    return {QuestStep::PrayAt, EMapObjectType::Statue_Town};
  if (quest._quest_type == EQuestType::Character_Training && record->progress < 1) return {QuestStep::Duel};
  // A service without a provider falls through to the talk below, because its aim isn't outside.
  if (aim == QuestAim::Service && ProgressOfQuest(player, quest, carried) < 1)
    if (const EMapObjectType provider = ProviderOf(quest); provider != EMapObjectType::None)
      return {QuestStep::Use, provider};
  const bool is_outside = aim == QuestAim::Stage || aim == QuestAim::Level;
  if (!is_outside || ProgressOfQuest(player, quest, carried) >= 1) return {QuestStep::TalkTo, quest._complete_npc};
  // No stage can be entered for this, so the step stays empty.
  if (PlaceOfQuest(quest).dungeon_id == kInTheVillage) return {};
  const auto stage = StageOfGoal(player, quest);
  // Only a missing stage gives an empty step; a key of 0 still gives Enter.
  return stage ? QuestStep{QuestStep::Enter, EMapObjectType::None, *stage} : QuestStep{};
}

bool HasMorning(const DBGame_tb_player& player) {
  constexpr int32_t kQuestOfMorning = 4610;  // tells what keeps it
  const auto quest = player.GetNpcQuest(kQuestOfMorning);
  // Completing the quest isn't enough; its reward must have been taken.
  return quest && quest->is_taken_reward;
}

// Walks the chain from its first quest and stops at the first whose reward isn't taken, begun or
// not. Null means that the chain is finished, runs in a circle or names a quest without a row.
const NpcQuest* CurrentMainQuest(const DBGame_tb_player& player) {
  constexpr int32_t kFirst = 4010;
  std::unordered_set<int32_t> seen;  // a chain that bites its tail has an end, too
  for (int32_t id = kFirst; id != 0 && seen.insert(id).second;) {
    const NpcQuest* quest = RowOf<Table_NpcQuest>(id);
    const auto record = player.GetNpcQuest(id);
    // One return serves two cases: for a missing row `quest` is null, and otherwise it is the
    // quest to do.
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
    // Skipped before the number goes up, so the list has no gaps: if the keys are 7, 0 and 9 and
    // both rows exist, the lines are numbered 1 and 2. Each line starts with a line break, ready
    // to follow other text.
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
  // Logged, but null is still returned, so the caller must be ready for it.
  if (!question) EditorDebug::LogError("no question for the quest " + std::to_string(quest_id));
  return question;
}

std::vector<const Table_NpcQuest_Probe::Values*> DrawProbes(const DBGame_tb_player& player, StagePlace stage,
                                                            engine::Random& random) {
  std::vector<const Table_NpcQuest_Probe::Values*> probes;
  for (const auto* probe : Table_NpcQuest_Probe::_list) {
    const bool is_here = probe->_dungeon_id == stage.dungeon_id && probe->_stage_no == stage.stage_no;
    if (!is_here || !IsRunning(player, probe->_key)) continue;
    // Each probe gets a roll of its own, so one call can yield several or none. The roll comes
    // last, so probes elsewhere or of quests that aren't running use up no random numbers.
    if (random.Range(0, 100) <= probe->_probe_success_ratio) probes.push_back(probe);
  }
  return probes;
}

const std::string* NameOfQuestMonster(int32_t quest_id) {
  // Static, because a pointer to it is returned and must outlive the call. Null is kept for an id
  // without a row, so a caller can tell that from a language without a name here.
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
