#pragma once
#include "data/lookups/DungeonIds.h"

struct DBGame_tb_player;

// What a cleared stage, or another deed, counts for. The server counts, and the client does the same so as not to have to ask.

struct StageClear {
  int32_t dungeon_id = 0, stage_no = 0;
  int32_t normal_kills = 0, elite_kills = 0, boss_kills = 0;

  int32_t Kills() const { return normal_kills + elite_kills + boss_kills; }
};

// Raises the counters of the daily and weekly quests, and those of the guide missions.
void CountClearForQuests(DBGame_tb_player& hero, const StageClear& clear);
void CountClearForMissions(DBGame_tb_player& hero, const StageClear& clear);

// Raises the daily quest that asks for it, and the weekly one if there is one.
enum class Deed { Reinforcing, Producing, Praying };
void CountDeed(DBGame_tb_player& hero, Deed deed);
