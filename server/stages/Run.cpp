/*
 * Draws what waits for a hero in a stage and closes the run once its end is reported. Constructing
 * a RunMaker replaces the hero's Run; Populate, or direct calls of AddMonster and AddObject, then
 * fill the new one. Monsters and items are noted twice under one uid: in `record`, which goes to
 * the client, and in the Run, from which bounties and loot are claimed later. A caller should
 * therefore grant the entry before it constructs the maker, as the last run is lost from then on.
 */
#include "server/stages/Run.h"

#include "data/records/ClearCounters.h"
#include "records/Player.h"
#include "records/Stage.h"
#include "server/Command.h"
#include "server/quests/NpcQuests.h"
#include "server/stages/Earnings.h"
#include "server/stages/Mine.h"
#include "tables/Monster.h"

namespace server {

const Run* CloseRun(const Call& call) {
  Run& run = call.world.Book<Run>(*call.hero);
  // The call must name the run that is open, so a late report about another stage cannot end the
  // present one.
  if (!run.is_open || run.dungeon_id != call.Int("dungeon_id") || run.stage_no != call.Int("stage_no")) return nullptr;
  // Only the flag changes: monsters, loot and start time stay for the caller to read, while a
  // second report of the same end gets nullptr.
  run.is_open = false;
  return &run;
}

RunMaker::RunMaker(World& world, HeroRecord& hero, const StageRow& stage)
    : _world(world), _hero(hero), _stage(stage), _run(world.Book<Run>(hero)) {
  // The reset drops the old monsters and quest counts. Loot moves on only from a field, and for
  // one round only, since what the old run held as earlier_loot goes with it.
  Run earlier = std::exchange(_run, {});
  if (IsFieldId(earlier.dungeon_id)) _run.earlier_loot = std::move(earlier.loot);
  _run.id = record.id = world.NextId();
  _run.dungeon_id = record.dungeon_id = stage._dungeon_id;
  _run.stage_no = record.stage_no = stage._stage_no;
  _run.began = world.clock.Now();
  _run.is_open = true;
  record.player_id = hero.id;
  record.stage_level = stage._stage_level;
  record.room_count = world.random.RangeInclusive(stage._room_min, stage._room_max);
  record.extra = world.random.RangeInclusive(stage._extra_min, stage._extra_max);
  record.seed = world.random.Range(0, INT32_MAX);
}

void RunMaker::Populate() {
  // Quest monsters must come first: their number lowers that of the normal ones, and
  // AddQuestMonsters empties the lists it borrows. Named ones are not taken off the elites.
  AddQuestMonsters();
  const auto wanted = static_cast<int32_t>(record.monster_quest.size());
  if (const auto* row = Table_Stage_Monster_Normal::GetItem(_stage._key))
    AddMonsters(*row, row->_w, Rank::Normal, wanted);
  if (const auto* row = Table_Stage_Monster_Elite::GetItem(_stage._key)) AddMonsters(*row, row->_w, Rank::Elite);
  if (const auto* row = Table_Stage_Monster_Boss::GetItem(_stage._key)) AddMonsters(*row, row->_weight, Rank::Boss);
  if (!IsFieldId(_stage._dungeon_id)) AddContainers();
}

DBGame_tb_player_stage_monster& RunMaker::AddMonster(int32_t monster_id, int32_t level, Bounty bounty,
                                                     const std::vector<Item>& items) {
  auto& list = bounty.rank == Rank::Boss    ? record.monster_boss
               : bounty.rank == Rank::Elite ? record.monster_elite
                                            : record.monster_normal;
  // The monster lives behind a shared_ptr, so the returned reference stays good when the list
  // grows or its pointers move to another list.
  DBGame_tb_player_stage_monster& monster = *list.emplace_back(std::make_shared<DBGame_tb_player_stage_monster>());
  monster.uid = NextUid();
  monster.id = monster_id;
  monster.level = level;
  monster.exp = bounty.exp;
  monster.gold = bounty.gold;
  monster.items = Hide(items);
  _run.monsters[monster.uid] = bounty;
  return monster;
}

void RunMaker::AddObject(int32_t map_object, const std::vector<Item>& items) {
  auto& object = *record.map_object.emplace_back(std::make_shared<DBGame_tb_player_stage_map_object>());
  object.uid = NextUid();
  object.id = map_object;
  object.items = Hide(items);
}

Bounty RunMaker::DrawBounty(const Stage_MonstersRow& row, Rank rank) {
  return {rank, _world.random.RangeInclusive(row._exp_min, row._exp_max),
          _world.random.RangeInclusive(row._gold_min, row._gold_max)};
}

// They are worth as much as the stage's own: a named one as an elite.
void RunMaker::AddQuestMonsters() {
  const Stage_MonstersRow* normal = Table_Stage_Monster_Normal::GetItem(_stage._key);
  const Stage_MonstersRow* elite = Table_Stage_Monster_Elite::GetItem(_stage._key);
  // Quest monsters take their worth from these two rows, so a stage that lacks either gets none.
  if (!normal || !elite) return;
  for (const Quarry& quarry : QuarriesIn(_hero, _stage._dungeon_id, _stage._stage_no)) {
    const Rank rank = quarry.is_named ? Rank::Elite : Rank::Normal;
    auto& added = quarry.is_named ? record.monster_elite : record.monster_normal;
    for (int32_t left = quarry.count; left > 0; --left) {
      auto& monster = AddMonster(quarry.monster_id, quarry.level, DrawBounty(quarry.is_named ? *elite : *normal, rank),
                                 DrawItemsOf(quarry.monster_id, rank));
      monster.quest_id = quarry.quest_id;
      monster.quest_owner_id = _hero.id;
    }
    // AddMonster files by rank, so the new ones are moved from the stage's list to the quest's.
    // Emptying the list keeps the next quarry from moving them again.
    std::ranges::move(std::exchange(added, {}),
                      std::back_inserter(quarry.is_named ? record.named_monster_quest : record.monster_quest));
    _run.quest_monsters[quarry.quest_id] = quarry.count;
  }
}

// Some of the stage's own always stay: a run of nothing but quest monsters is not reported as cleared.
void RunMaker::AddMonsters(const Stage_MonstersRow& row, std::span<const int32_t> weights, Rank rank,
                           int32_t fewer_by) {
  const int32_t count = _world.random.RangeInclusive(row._count_min, row._count_max);
  // At least a third of the count stays, rounded up: of 10 with 8 quest monsters, max(2, 4) leaves
  // 4; with 3 it leaves 7.
  for (int32_t left = std::max(count - fewer_by, (count + 2) / 3); left > 0; --left) {
    // When no index is drawn the first column serves. An id of 0 is an empty column and uses up
    // its turn, so fewer monsters than counted may appear.
    const int32_t monster_id = row._id[DrawIndex(_world, weights).value_or(0)];
    if (monster_id == 0) continue;
    AddMonster(monster_id, DrawLevel(row), DrawBounty(row, rank), DrawItemsOf(monster_id, rank));
  }
}

// In the mine a monster's level is its strength in percent, which rises with the hero's upgrades.
int32_t RunMaker::DrawLevel(const Stage_MonstersRow& row) {
  if (_stage._dungeon_id != kMineId) return _world.random.RangeInclusive(row._level_min, row._level_max);
  const auto* upgrade = MineUpgradeOf(_world, _hero, _stage._stage_no);
  // A ratio of 1.25 becomes level 125. Rounding keeps a product that falls just short of a whole
  // number from losing a percent.
  return upgrade ? static_cast<int32_t>(std::lround(upgrade->_monster_power_ratio * 100)) : 100;
}

// The client furnishes the rooms from the same list, but only what the server adds holds anything.
// One for each room, drawn from the stage's furniture; some of that is only to look at.
void RunMaker::AddContainers() {
  const auto* furniture = Table_Stage_MapEnv::GetItem(_stage._key);
  if (!furniture) return;
  // Empty draws are not recorded but cost a try, so the loop ends even if nothing holds anything:
  // 6 rooms allow 24 tries and at most 6 containers.
  for (int32_t tries = 4 * record.room_count; tries > 0 && std::ssize(record.map_object) < record.room_count; --tries) {
    const int32_t map_object = furniture->_id[DrawIndex(_world, furniture->_w).value_or(0)];
    const std::vector<Item> items = DrawContents(_world, _stage, map_object);
    if (!items.empty()) AddObject(map_object, items);
  }
}

// An elite always leaves something. Booty that a quest asks for is carried by every second monster that has it.
std::vector<Item> RunMaker::DrawItemsOf(int32_t monster_id, Rank rank) {
  std::vector<Item> items = DrawLoot(_world, _stage, rank == Rank::Boss ? LootOf::Boss : LootOf::Monster, monster_id);
  // The elite's extra comes from a container's loot, on top of what its own kind drops.
  if (rank == Rank::Elite) std::ranges::move(DrawLoot(_world, _stage, LootOf::Container), std::back_inserter(items));
  const auto* monster = Table_Character_Monster::GetItem(monster_id);
  if (monster && IsSought(_hero, monster->_booty_id) && _world.random.Below(2) == 0)
    items.push_back(MakeItem(_world.random, monster->_booty_id));
  return items;
}

std::vector<std::shared_ptr<DBGame_tb_player_stage_item>> RunMaker::Hide(const std::vector<Item>& items) {
  std::vector<std::shared_ptr<DBGame_tb_player_stage_item>> hidden;
  for (const Item& drawn : items) {
    // The bonus is applied before the item is stored, so the client's row and the loot that is
    // handed out later agree.
    const Item item = WithBonus(_world, _hero, _stage, drawn);
    DBGame_tb_player_stage_item& row = *hidden.emplace_back(std::make_shared<DBGame_tb_player_stage_item>());
    row.item_uid = NextUid();
    PutInto(row, item);
    _run.loot[row.item_uid] = item;
  }
  return hidden;
}

// One counter serves monsters, objects and items: run 42 hands out 42-1, 42-2 and so on. The run's
// id in front keeps loot of the earlier round apart from that of the new one.
std::string RunMaker::NextUid() { return std::to_string(_run.id) + "-" + std::to_string(++_uids); }

}  // namespace server
