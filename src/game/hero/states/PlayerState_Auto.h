#pragma once
#include "game/hero/states/BasicStates.h"

class AvailableInterativeMapObject;
class Character;
class Door;

// Plays by itself while the player asks for nothing: it walks up to the nearest enemy and strikes, and in a room that
// is clear searches what stands there and goes on to the next. Learned skills are left to the hero's automatic ticks.
class PlayerState_Auto final : public PlayerState_Move {
 public:
  // Whether the option is on, in a dungeon or in a PvP match that has begun.
  static bool IsWanted();

  void Enter(const StateParameters&) override;
  void Tick() override;
  void Exit() override { StopWalking(); }

 private:
  void AutoBattle();
  void AutoBattleProcess();
  const Character* FindNearestMonster() const;
  const Character* FindNearestAIEnemyPlayer() const;
  void AutoBattleMonster(const Character& monster) { Fight(monster, GetDefaultSkill(), true); }
  void AutoBattleHero(const Character& rival);
  void Fight(const Character& enemy, const std::shared_ptr<SkillInfo>& attack, bool may_strike);
  bool IsSkillReadyWithin(float range) const;

  engine::Task<> ActingAfterWaiting(float seconds);
  void ImprovedAutoBattle();
  void DebuffRemover();
  bool AutoObject();
  void StopAt(AvailableInterativeMapObject& goblin);
  bool AutoGoDoor();
  const Door* FindDoor() const;
  // Walks towards x, digging through what is in the way, or interacts if it is nearer than `near`.
  void Approach(float x, float near);
  void Dig(float direction);
  void Stand();

  bool doWaiting = false;  // it pauses before it moves on in a clear room
};
