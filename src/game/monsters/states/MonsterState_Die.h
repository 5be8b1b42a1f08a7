#pragma once
#include "game/monsters/states/MonsterState.h"

// It falls, drops what it has and is despawned; unless a passive skill lets it rise again, or split into smaller ones.
// Entered with nothing, or with (bool death_sound).
class MonsterState_Die : public MonsterState {
 public:
  void Enter(const StateParameters& parameters) override;
  void Exit() override;

  // Lets it die for good.
  virtual void DoDie();
  // Lets it lie for a moment, then rise with so many hit points.
  void DoRevive(int32_t hp);

  // Whether OnCharacterDie has been told.
  bool pIsSendDieMsg() const { return _isSendDieMsg; }
  // Whether smaller ones will take its place.
  bool pIsDivide() const { return _isDivide; }

 protected:
  // Rolls for its passive skills, and goes on as they decide.
  virtual void MeetFate();
  // Drops what it has, and tells of its death. A boss's loot spreads wider.
  void Announce(bool drops_as_boss);

  float _animTime = 0;  // seconds that its fall takes

 private:
  void Fall(bool with_sound);
  void DecideRevival();
  void DropItems(bool as_boss);
  engine::Task<> CoDie();
  engine::Task<> CoDivide();
  engine::Task<> CoCheckDespawn();
  engine::Task<> CoRevive(int32_t hp);
  engine::Task<> CoCheckRevive();

  bool _isRevive = false, _isDivide = false, _isSendDieMsg = false;
  engine::Tween _bar_fade;
};
