/*
 * Takes the quests of NPCs from their beginning to their reward and tells stages what those quests
 * need. A hero has one record per quest in `npcquests`: beginning creates it, kills and other
 * deeds move its progress, completing checks the aim against the hero's state, and rewarding pays
 * by letter. The flags `is_begin`, `is_complete` and `is_taken_reward` keep that order. Kills are
 * tied to the hero's `Run`, which holds how many monsters of a quest are still to be defeated.
 * Visits to NPCs are counted here too, and a daily check replaces a lost pair of items that later
 * tasks need.
 */
#include "server/quests/NpcQuests.h"

#include "core/AtStart.h"
#include "data/lookups/MapObjects.h"
#include "data/lookups/NpcChat.h"
#include "data/lookups/Quests.h"
#include "data/lookups/Reinforce.h"
#include "enums/Combat.h"
#include "records/Account.h"
#include "records/Player.h"
#include "records/Quest.h"
#include "server/Command.h"
#include "server/home/Warehouse.h"
#include "server/rules/Bags.h"
#include "server/rules/Post.h"
#include "server/rules/Wealth.h"
#include "server/stages/Run.h"
#include "tables/Item.h"

namespace server {
namespace {

using QuestRecord = DBGame_tb_player_npcquest;

// A null record counts as not running, so callers may pass the result of a lookup as it is. A
// quest that is complete but not yet rewarded does not run either.
bool IsRunning(const QuestRecord* quest) { return quest && quest->is_begin && !quest->is_complete; }

// Ids without a row in the table are passed over, so callers can use each pointer without a check,
// and each of these quests has a record.
std::vector<const NpcQuest*> RunningQuests(const HeroRecord& hero) {
  std::vector<const NpcQuest*> quests;
  for (const auto& [id, record] : hero.npcquests)
    if (const NpcQuest* quest = Table_NpcQuest::GetItem(id); quest && IsRunning(record.get())) quests.push_back(quest);
  return quests;
}

// ---- What a quest asks ----

// Kills are counted in a row of the hero, which a quest that is begun anew sets back.
template <class Row>
void BeginCounting(std::vector<std::shared_ptr<Row>>& kills, const QuestRecord& quest) {
  // The old row goes before the new one is added, so a quest has one row and kills of an earlier
  // round do not count in the next.
  std::erase_if(kills, [&](const auto& row) { return row->quest_id == quest.quest_id; });
  Row& row = *kills.emplace_back(std::make_shared<Row>());
  row.id = quest.id;
  row.player_id = quest.player_id;
  row.quest_id = quest.quest_id;
}

// Equipment is only handed to who can wear it.
std::vector<Item> QuestItemsFor(const HeroRecord& hero, const NpcQuest& quest) {
  // The class matters for `Item_Reinforce` alone; for any other type the whole list is returned.
  // Beginning, completing and rewarding all ask here, so they hand out and take back the same
  // items.
  std::vector<Item> items;
  for (const NpcQuestItem* item : ItemsOfQuest(quest)) {
    if (IsForClass(item->_item_id, hero.player_class) || quest._quest_type != EQuestType::Item_Reinforce)
      items.push_back(MakePlainItem(item->_item_id, item->_item_count));
  }
  return items;
}

bool WantsItemsBack(const NpcQuest& quest) {
  // For these two types `IsFulfilled` looks into the bags, and `CompleteQuest` then takes out what
  // it found there.
  return quest._quest_type == EQuestType::Item_Collect || quest._quest_type == EQuestType::TransportItem_ToNpc;
}

// What a hero's counters tell also counts when it was done before the quest began. Without a `default`, so that the
// compiler asks what a new type means.
bool IsFulfilled(World& world, HeroRecord& hero, const NpcQuest& quest) {
  const DBGame_tb_player_guide_mission& done = *hero.guide_mission;
  switch (quest._quest_type) {
    case EQuestType::Item_Collect:
    case EQuestType::TransportItem_ToNpc:
      return HasItemsOfQuest(quest, [&](int32_t item) { return CountInBags(hero, item); });
    case EQuestType::Monster_Kill:
    case EQuestType::NamedMonster_Kill: return KillsForQuest(hero, quest) >= KillsWanted(quest);
    // The two parameters name the stage, and a single clear is enough, whenever it was made.
    case EQuestType::Stage_Clear: return hero.GetStageClearCount(quest._params[0], quest._params[1]) > 0;
    case EQuestType::Character_Level: return hero.stat->level >= quest._params[0];
    case EQuestType::Level_Production: return hero.stat->produce_level >= quest._params[0];
    // Any gold spent in the hero's life will do, not only gold spent since the quest began.
    case EQuestType::Item_Buy: return world.Book<Lifetime>(hero).done.stat_gold_use > 0;
    case EQuestType::Item_Reinforce: return done.mission_reinforce > 0;
    case EQuestType::Skill_Learn: return done.mission_learn_skill > 0;
    // Here the aim is only to have room, because `CompleteQuest` puts the items into the bags
    // right after this check.
    case EQuestType::TakeItem_FromNpc: return HasRoom(hero, QuestItemsFor(hero, quest));
    case EQuestType::Probe: {
      // The place of the hero's run is compared at the moment of asking, so a run in another stage
      // does not fulfil the quest, even if he was in the right one before.
      const Run& run = world.Book<Run>(hero);
      const StagePlace place = PlaceOfQuest(quest);
      return run.dungeon_id == place.dungeon_id && run.stage_no == place.stage_no;
    }
    // These happen on the client alone.
    case EQuestType::None:
    // For these types the client's request to complete the quest is all that is needed, apart from
    // the quest that has to be complete before it.
    case EQuestType::Talk_Npc:
    case EQuestType::Save_Npc:
    case EQuestType::QuestionAnswer:
    case EQuestType::QuestBranching:
    case EQuestType::Use_MapObject: return true;
    // `NoteService` sets these.
    case EQuestType::Item_Evolve:
    case EQuestType::Item_Make:
    case EQuestType::Item_Disassemble:
    case EQuestType::Item_Sell:
    case EQuestType::Item_Warehouse_Put:
    case EQuestType::Item_Warehouse_Get:
    case EQuestType::Item_Use:
    case EQuestType::Item_Repair:
    case EQuestType::Market_Buy:
    case EQuestType::Market_Sell:
    case EQuestType::Market_Register:
    case EQuestType::Soulstone_Buy:
    case EQuestType::Soulstone_Use:
    case EQuestType::Skill_Use:
    case EQuestType::Explorer:
    case EQuestType::Character_Training:
    // The record is used without a check for null, so it must already be among the hero's quests
    // when this is asked.
    case EQuestType::Pray: return hero.GetNpcQuest(quest._key)->progress >= 1;
    // Nobody counts these, and no quest asks for them.
    case EQuestType::Item_Ductile:
    case EQuestType::Item_Reform: return true;
  }
  // Only a value outside the enumeration gets here, and it counts as not fulfilled.
  return false;
}

// Tells the client what is true already, so that nobody is sent to do it again.
void UpdateProgress(World& world, HeroRecord& hero, const NpcQuest& quest, QuestRecord& record) {
  // Progress is only ever raised here, never set back, and the quest is not completed by it:
  // `CompleteQuest` asks `IsFulfilled` again. Kills and items to collect are left out unless
  // `AimOf` puts their type among services or levels.
  const QuestAim aim = AimOf(quest._quest_type);
  const bool counts_from_before =
      aim == QuestAim::Service || aim == QuestAim::Level || quest._quest_type == EQuestType::Stage_Clear;
  if (counts_from_before && IsFulfilled(world, hero, quest)) record.progress = 1;
}

// An id of 0 means that nothing is required. A quest that is begun anew has a fresh record, so it
// does not count as completed until it is done once more.
bool HasCompleted(const HeroRecord& hero, int32_t quest_id) {
  const auto quest = hero.GetNpcQuest(quest_id);
  return quest_id == 0 || (quest && quest->is_complete);
}

// ---- Begin, complete, reward ----

Answer BeginQuest(const Call& call) {
  // Every refusal comes before the first change, so a hero who is turned away keeps his bags and
  // his old record as they were.
  constexpr int32_t kBegunAlready = 2, kDoneAlready = -1, kTooEarly = -3, kNoRoom = -2;
  HeroRecord& hero = *call.hero;
  const NpcQuest* quest = Table_NpcQuest::GetItem(call.Int("quest_id"));
  if (!quest) return CodedResult(0);
  const auto before = hero.GetNpcQuest(quest->_key);
  // A completed quest whose reward is still waiting also stops a new beginning, since the new
  // record would replace it and the reward with it.
  if (before && !before->is_taken_reward) return CodedResult(kBegunAlready);
  const int32_t pause = quest->_repeat_interval;
  // The pause runs from the beginning of the last round, not from its end: begun at 1000 with an
  // interval of 600, it is open again at 1600. With `_repeat` at 0 it can be done once.
  if (before && (quest->_repeat == 0 || call.world.clock.SecondsUntil(before->begin_time + pause, pause) > 0))
    return CodedResult(kDoneAlready);
  const QuestOffer* offer = OfferOfQuest(quest->_key);
  // A quest without an offer has no conditions here, and of several required quests each must be
  // complete.
  if (offer && !std::ranges::all_of(offer->_need_quest_complete, [&](int32_t id) { return HasCompleted(hero, id); }))
    return CodedResult(kTooEarly);
  // These two types need their items for the task itself, so they are handed out now;
  // `TakeItem_FromNpc` gives its items on completion. Room is asked for the whole list before the
  // first item moves, so nobody gets half of it.
  if (quest->_quest_type == EQuestType::TransportItem_ToNpc || quest->_quest_type == EQuestType::Item_Reinforce) {
    const std::vector<Item> items = QuestItemsFor(hero, *quest);
    if (!HasRoom(hero, items)) return CodedResult(kNoRoom);
    for (const Item& item : items) PutIntoBags(hero, item);
  }

  const auto record = std::make_shared<QuestRecord>();
  record->id = call.world.NextId();
  record->player_id = hero.id;
  record->quest_id = quest->_key;
  record->is_begin = true;
  // Of the earlier round only this count is carried over. The flags and the progress start afresh
  // with the new record.
  record->complete_count = before ? before->complete_count : 0;
  record->begin_time = call.world.clock.Now();
  // The record has to be stored before `UpdateProgress`, because `IsFulfilled` finds it through
  // the hero for the types that go by progress.
  hero.npcquests.Set(quest->_key, record);
  UpdateProgress(call.world, hero, *quest, *record);
  if (quest->_quest_type == EQuestType::Monster_Kill) BeginCounting(hero.npcquest_monsters, *record);
  if (quest->_quest_type == EQuestType::NamedMonster_Kill) BeginCounting(hero.npcquest_named_monsters, *record);
  return CodedResult(1, record->ToMap());
}

// The caller must make sure that the quest is running, for each call raises `complete_count`
// again.
void MarkComplete(QuestRecord& quest) {
  quest.is_complete = true;
  quest.progress = 1;
  ++quest.complete_count;
}

Answer CompleteQuest(const Call& call) {
  constexpr int32_t kNotYet = 0, kNotBegun = -3;
  HeroRecord& hero = *call.hero;
  const NpcQuest* quest = Table_NpcQuest::GetItem(call.Int("quest_id"));
  const auto record = hero.GetNpcQuest(call.Int("quest_id"));
  // An unknown id, a quest not begun and one already completed all get this same code. A repeated
  // request therefore cannot take or give the items twice.
  if (!quest || !IsRunning(record.get())) return CodedResult(kNotBegun);
  if (!HasCompleted(hero, quest->_need_complete) || !IsFulfilled(call.world, hero, *quest)) return CodedResult(kNotYet);
  // Of the types with items, those wanted back leave the bags and those of `TakeItem_FromNpc`
  // enter them. Pieces given for `Item_Reinforce` stay with the hero.
  for (const Item& item : QuestItemsFor(hero, *quest)) {
    if (WantsItemsBack(*quest)) TakeFromBags(hero, item.id, item.count);
    if (quest->_quest_type == EQuestType::TakeItem_FromNpc) PutIntoBags(hero, item);
  }
  MarkComplete(*record);
  return CodedResult(1, record->ToMap());
}

// Neither lookup is checked, so the NPC must be a known map object whose name has a text. The
// reference points into the table's own row.
const std::string& NameOf(EMapObjectType npc) { return Table_String::GetItem(FindMapObject(npc)->_name)->_english; }

// Reward keys without a row are skipped, and if nothing remains no letter is sent. Experience and
// fame are not in the letter; `RewardQuest` adds them directly.
void SendQuestRewards(World& world, const HeroRecord& hero, const NpcQuest& quest) {
  std::vector<Item> items;
  for (const int32_t key : quest._reward_item_id)
    if (const auto* reward = Table_NpcQuest_RewardItem::GetItem(key))
      items.push_back(MakeItem(world.random, reward->_item_id, reward->_item_count, reward->_item_options));
  if (items.empty()) return;
  // A statue writes to nobody: whoever has sent the hero to it tells of it.
  const bool is_statue = quest._reward_npc == EMapObjectType::Statue_Town;
  SendLetter(world, hero.id, Letter::DailyQuest, items, quest._reward_message,
             NameOf(is_statue ? quest._quest_npc : quest._reward_npc));
}

// Whether the hero has two equal pieces that are ready for their next grade, in the warehouse, too, or in a letter.
bool HasTwins(World& world, HeroRecord& hero) {
  // A piece is known by its id and its reinforce level, and `insert` reports false for a pair
  // already seen. Two pieces of item 500 at level 10 are twins, while one at 9 and one at 10 are
  // not.
  std::set<std::pair<int32_t, int32_t>> seen;
  const auto is_second = [&](const Item& item) {
    const ReinforceStep* step = item.options ? NextReinforceStep(item.options->reinforce_level) : nullptr;
    return step && step->_merge != 0 && !seen.insert({item.id, item.options->reinforce_level}).second;
  };
  const auto lies_in = [&](const auto& row) { return is_second(ItemIn(*row.second)); };
  const auto is_stored = [&](const auto& stack) { return is_second(ItemIn(stack)); };
  // One set serves all four searches, so a pair is found even if one piece is worn and the other
  // lies in the warehouse. The search ends at the first pair.
  return std::ranges::any_of(hero.inventory, lies_in) || std::ranges::any_of(hero.equipment, lies_in) ||
         std::ranges::any_of(world.Book<Warehouse>(world.AccountOf(hero)).stacks, is_stored) ||
         std::ranges::any_of(hero.mails,
                             [&](const auto& mail) { return std::ranges::any_of(UntakenItemsOf(*mail), is_second); });
}

// A later errand and a mission want a grade-up. Whoever has parted with the smith's twins before that gets two others.
void SendTwinsAgain(World& world, HeroRecord& hero) {
  constexpr int32_t kQuestOfTwins = 6010;
  const auto quest = hero.GetNpcQuest(kQuestOfTwins);
  // Either reason is enough: the mission for a grade-up is still open, or a running quest asks for
  // one.
  const bool wants_them = hero.guide_mission->mission_gradeup == 0 ||
                          std::ranges::count(RunningQuests(hero), EQuestType::Item_Evolve, &NpcQuest::_quest_type) > 0;
  // The search through all the hero's things comes last, after the cheaper conditions. It also
  // looks into letters, so while the new pair waits there untaken, the next day does not send
  // another.
  if (quest && quest->is_taken_reward && wants_them && !HasTwins(world, hero))
    SendQuestRewards(world, hero, *Table_NpcQuest::GetItem(kQuestOfTwins));
}

// Whoever has been helped writes a letter at the tale's end. Its texts and its present have the key of who writes.
void SendLettersOfThanks(World& world, const HeroRecord& hero) {
  // A set, so that an NPC who gave several quests still writes only once.
  std::set<EMapObjectType> helped;
  for (const auto& [id, record] : hero.npcquests)
    if (const NpcQuest* quest = Table_NpcQuest::GetItem(id); quest && record->is_taken_reward)
      helped.insert(quest->_quest_npc);
  for (const EMapObjectType npc : helped) {
    // The keys lie ten apart: NPC 7 has the key `Letter::Thanks` + 70. Without a text under that
    // key there is no letter, while a missing present only leaves the letter empty.
    const int32_t key = static_cast<int32_t>(Letter::Thanks) + 10 * static_cast<int32_t>(npc);
    if (!Table_DB_Language::GetItem(key)) continue;
    const auto* present = Table_NpcQuest_RewardItem::GetItem(key);
    std::vector<Item> items;
    if (present) items.push_back(MakeItem(world.random, present->_item_id, present->_item_count));
    SendLetter(world, hero.id, static_cast<Letter>(key), items, 0, NameOf(npc));
  }
}

Answer RewardQuest(const Call& call) {
  HeroRecord& hero = *call.hero;
  const NpcQuest* quest = Table_NpcQuest::GetItem(call.Int("quest_id"));
  const auto record = hero.GetNpcQuest(call.Int("quest_id"));
  // A reward already taken is refused here, before anything is paid.
  if (!quest || !record || record->is_taken_reward) return Result(0);
  // The client takes a prayer for the end of its quest without asking.
  if (IsRunning(record.get()) && quest->_quest_type == EQuestType::Pray && IsFulfilled(call.world, hero, *quest))
    MarkComplete(*record);
  if (!record->is_complete) return Result(0);

  // The mark is set before the letters of thanks are written, since those go only to givers of
  // rewarded quests and the last quest's giver should be among them.
  hero.SetQuestTakenReward(quest->_key);
  // These items were handed out on completion and are held only until the reward, so they leave
  // the bags again now.
  if (quest->_quest_type == EQuestType::TakeItem_FromNpc)
    for (const Item& item : QuestItemsFor(hero, *quest)) TakeFromBags(hero, item.id, item.count);
  AddExperience(hero, quest->_reward_exp);
  hero.stat->fame += quest->_reward_fame;
  SendQuestRewards(call.world, hero, *quest);
  if (quest->_key == kLastQuestOfTale) SendLettersOfThanks(call.world, hero);
  return Result(1);
}

// Only as many kills count as there are of the quest's monsters in the run. The inner result is the progress.
Answer CountQuestKill(const Call& call) {
  HeroRecord& hero = *call.hero;
  const NpcQuest* quest = Table_NpcQuest::GetItem(call.Int("quest_id"));
  const auto record = hero.GetNpcQuest(call.Int("quest_id"));
  if (!quest || !IsRunning(record.get())) return Error("no such quest");
  // A reference, so that the decrease stays in the run. A quest that has no monsters there is
  // refused because its number is below 1.
  int32_t& alive = call.world.Book<Run>(hero).quest_monsters[quest->_key];
  if (alive < 1) return Error("no such monster");
  --alive;
  hero.NpcQuest_KillMonster(quest->_key);
  // Both numbers are made floats first, or the division would give 0 until the end: 3 of 8 is
  // 0.375. Kills beyond the number wanted stay at 1. The quest still has to be completed by its
  // own command.
  record->progress =
      std::min(static_cast<float>(KillsForQuest(hero, *quest)) / static_cast<float>(KillsWanted(*quest)), 1.0f);
  return Result(Result(record->progress));
}

// ---- Getting to know people ----

Answer CountVisit(const Call& call) {
  constexpr int32_t kMostAtOnce = 100;
  using Relationship = DBGame_tb_player_relationship_with_objects;
  const auto npc = static_cast<EMapObjectType>(call.Int("object_id"));
  if (!FindMapObject(npc)) return Error("no such object");
  auto known = call.hero->GetRelationship(npc);
  // The first visit creates the row. The extra interactions are given only then, so later visits
  // cannot earn them again.
  if (!known) {
    known = call.hero->relationship_with_objects.emplace_back(std::make_shared<Relationship>());
    known->id = call.world.NextId();
    known->player_id = call.hero->id;
    known->object_id = call.Int("object_id");
    if (HasMorning(*call.hero)) known->interaction_count = kInteractionsOfMorning;
  }
  // The client's numbers are limited, and neither counter can fall: -5 counts as 0, a dialog opens
  // at most once per call, and 250 conversations count as 100.
  known->open_dialog_count += std::clamp(call.Int("increase_open_dialog"), 0, 1);
  known->conversation_count += std::clamp(call.Int("increase_conversation"), 0, kMostAtOnce);
  return Result(known->ToMap());
}

AT_START {
  AddCommands({
      {"/npcquest/begin", ForHero(BeginQuest)},
      {"/npcquest/complete", ForHero(CompleteQuest)},
      {"/npcquest/get_reward", ForHero(RewardQuest)},
      {"/npcquest/kill_monster", ForHero(CountQuestKill)},
      {"/relationship_with_objects/update", ForHero(CountVisit)},
  });
  Whenever().new_day.Add(SendTwinsAgain);
  Whenever().loading.Add([](World& world, HeroRecord& hero, engine::ValueMap& map) {
    // Things done since the last loading may have fulfilled a running quest, so progress is
    // renewed before the list is written into the map.
    for (const NpcQuest* quest : RunningQuests(hero))
      UpdateProgress(world, hero, *quest, *hero.GetNpcQuest(quest->_key));
    map["npcquests"] = ToList(hero.npcquests);
  });
}

}  // namespace

std::vector<Quarry> QuarriesIn(const HeroRecord& hero, int32_t dungeon_id, int32_t stage_no) {
  std::vector<Quarry> quarries;
  for (const NpcQuest* quest : RunningQuests(hero)) {
    const StagePlace place = PlaceOfQuest(*quest);
    // Kills from earlier runs are taken off, so a quest that has all its kills puts no more
    // monsters into the stage, even before it is completed.
    const int32_t left = KillsWanted(*quest) - KillsForQuest(hero, *quest);
    if (place.dungeon_id != dungeon_id || place.stage_no != stage_no || left < 1) continue;
    if (quest->_quest_type == EQuestType::Monster_Kill) {
      // The parameter is the key of a row that must exist. With 10 wanted, 4 defeated and a
      // `_gen_max_count` of 5, 6 are left and 5 appear; after those, the next run has 1.
      const auto& target = *Table_NpcQuest_Monster::GetItem(quest->_params[0]);
      quarries.push_back(
          {quest->_key, target._monster_id, target._monster_level, std::min(left, target._gen_max_count), false});
    } else if (quest->_quest_type == EQuestType::NamedMonster_Kill) {
      const auto& target = *Table_NpcQuest_NamedMonster::GetItem(quest->_params[0]);
      // A named monster appears once per run, however many are still wanted.
      quarries.push_back({quest->_key, target._monster_id, target._monster_level, 1, true});
    }
  }
  return quarries;
}

bool IsSought(const HeroRecord& hero, int32_t item_id) {
  // Only quests that collect items count here. If 5 are wanted the item is sought with 4 in the
  // bags and no longer with 5, and one quest that still lacks it is enough.
  for (const NpcQuest* quest : RunningQuests(hero))
    for (const NpcQuestItem* item : ItemsOfQuest(*quest))
      if (quest->_quest_type == EQuestType::Item_Collect && item->_item_id == item_id &&
          CountInBags(hero, item_id) < item->_item_count)
        return true;
  return false;
}

}  // namespace server
