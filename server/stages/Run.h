#pragma once
#include "records/Stage.h"
#include "server/Command.h"
#include "server/stages/Loot.h"

namespace server {

enum class Rank { Normal, Elite, Boss };

// What a monster of a run is worth once it is killed.
struct Bounty {
  Rank rank = Rank::Normal;
  int32_t exp = 0, gold = 0;
  KEEPS(rank, exp, gold)
};

// The stage that a hero is in, or was in last: what was drawn for it, and has not been claimed yet.
struct Run {
  int32_t id = 0, dungeon_id = 0, stage_no = 0;
  int32_t began = 0;     // seconds since 1970
  bool is_open = false;  // its end has not been reported
  int32_t gold_found = 0;
  int32_t colossus_hp = 0;                 // what the Colossus had left as a raid began
  std::map<std::string, Bounty> monsters;  // all three by their uids
  std::map<std::string, Item> loot;
  std::map<std::string, Item> earlier_loot;   // of the round before, which still lies about while the next is entered
  std::map<int32_t, int32_t> quest_monsters;  // how many live, by quest

  BOOK("run", id, dungeon_id, stage_no, began, is_open, gold_found, colossus_hp, monsters, loot, earlier_loot,
       quest_monsters)
};

// Ends the hero's run, if it is open and the one that the call names with "dungeon_id" and "stage_no". None otherwise.
const Run* CloseRun(const Call& call);

// Begins a hero's run in place of the last one. It is told who waits there, and notes that both in the hero's `Run` and
// in the record for the client.
class RunMaker {
 public:
  RunMaker(World& world, HeroRecord& hero, const StageRow& stage);

  // Draws the monsters and containers that the stage's tables and the hero's quests ask for.
  void Populate();
  DBGame_tb_player_stage_monster& AddMonster(int32_t monster_id, int32_t level, Bounty bounty,
                                             const std::vector<Item>& items);
  void AddObject(int32_t map_object, const std::vector<Item>& items);
  // Draws what one of a row's monsters is worth.
  Bounty DrawBounty(const Stage_MonstersRow& row, Rank rank);

  DBGame_tb_player_stage record;

 private:
  void AddQuestMonsters();
  void AddMonsters(const Stage_MonstersRow& row, std::span<const int32_t> weights, Rank rank, int32_t fewer_by = 0);
  void AddContainers();
  int32_t DrawLevel(const Stage_MonstersRow& row);
  std::vector<Item> DrawItemsOf(int32_t monster_id, Rank rank);
  std::vector<std::shared_ptr<DBGame_tb_player_stage_item>> Hide(const std::vector<Item>& items);
  std::string NextUid();

  World& _world;
  HeroRecord& _hero;
  const StageRow& _stage;
  Run& _run;
  int32_t _uids = 0;
};

}  // namespace server
