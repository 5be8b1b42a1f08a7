#pragma once
#include "game/dungeon/DungeonInfo.h"

// Everything that a monster is told when it comes out of the pool.
struct MonsterSpawn {
  std::string uid;  // the server's name for it; empty for summons
  int32_t team = 0;
  std::string name;                       // only field monsters show it
  int32_t questId = 0, questOwnerId = 0;  // the quest that it counts for, 0 for none, and whose that is
  int32_t characterKey = 0;               // of Table_Character_Monster
  int32_t level = 1;
  int32_t rewardGold = 0, rewardExp = 0;
  bool isShowExpText = false;
  int32_t direction = 0;  // from 1 up it faces right, else left
  std::vector<DungeonInfo::MonsterInfo::ItemInfo> dropItems;
  int32_t roomID = 0;
  float x = 0;  // a plain monster picks its own place
  bool isSummoned = false;
  std::string summonerUniqueKey;  // the summoner's client id
  float spawnDelay = 0;           // seconds that it stays unseen
  bool isFade = false;
  int32_t raid_hp = 0, raid_hp_max = 0;  // from 1 up they replace its own
};
