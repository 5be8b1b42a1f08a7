#pragma once
#include "core/Handler.h"
#include "core/Singleton.h"
#include "enums/World.h"

class MapRoom;
class Monster;

// Keeps the score of a stage's clear condition: monsters killed, rooms seen, and the time of a raid.
class DungeonClearManager final : public Singleton<DungeonClearManager>, public ObserverSystem::Listener {
 public:
  // Takes the condition and its targets from the run, and begins to count anew.
  void Init();

  // A stage is cleared only in full: the targets below are for the player to see, and decide nothing.
  bool GetIsSuccess() const { return GetIsPerfect(); }
  bool GetIsPerfect() const;
  // Whether the death of this monster completes a kill. A boss and its summons are one kill, and so are a monster and
  // the parts that it splits into.
  bool AllDie(const Monster& monster) const;
  // Whether the stage cannot be cleared without going into that room.
  bool IsNeededForGoal(const MapRoom& room) const;

  // Begins the half minute in which the raid boss is hit, and broadcasts OnClearDungeon at its end.
  void StartRaidTimer();

  EDungeonClearCondition pCondition() const { return _condition; }
  int32_t pRoom_Cur() const { return static_cast<int32_t>(_rooms.size()); }
  int32_t pRoom_Target() const { return _room_target; }
  int32_t pKill_Cur() const { return _kill_cur; }
  int32_t pKill_Cur_Elite() const { return _kill_cur_elite; }
  int32_t pKill_Cur_Boss() const { return _kill_cur_boss; }
  int32_t pKill_target() const { return _kill_target; }
  float pMonster_kill_rate() const { return _monster_kill_rate; }  // percent

  double _time_began = 0;  // the engine's real time when the stage began

  void OnCreated() override;
  void OnEvent(const ObserverSystem::Msg::Base& msg) override;

 private:
  void BeginExploring();
  void CountDeath(const Monster& monster);
  engine::Task<> CoRaidTimer();

  EDungeonClearCondition _condition{};
  float _explorerRate = 0, _monster_kill_rate = 0;
  std::set<int32_t> _rooms;  // those that the hero has been in
  int32_t _room_target = 0;
  int32_t _kills_completed = 0;  // deaths for which AllDie has held
  int32_t _kill_cur = 0, _kill_cur_elite = 0, _kill_cur_boss = 0, _kill_target = 0;
};
