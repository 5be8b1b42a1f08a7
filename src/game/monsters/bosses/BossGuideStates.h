#pragma once
#include "game/monsters/bosses/BossStates.h"
#include "game/monsters/guide/MonsterGuideStates.h"
#include "game/party/Together.h"

// What the guides of bosses are made of. In a party the game master's guide orders a boss's moves from the room, and
// every client plays them with the boss's own states.

// A boss goes straight for the heroes.
class MonsterGuideState_Boss_Waiting final : public MonsterGuideState_Waiting {
  void HandOver() override { ChangeTo(EMonsterGuideState::Chase); }
};

// Chases until the boss's move is due.
class MonsterGuideState_TimedChase : public StateOfBoss<TimedBoss, MonsterGuideState_Chase> {
 public:
  void Tick() final;

 protected:
  // Goes to the state that orders the move; false if that has to wait.
  virtual bool BeginMove() = 0;
  virtual void Chase() { MonsterGuideState_Chase::Tick(); }
};

// The same for a move that needs no target.
template <EMonsterGuideState kMove>
class MonsterGuideState_ChaseUntil : public MonsterGuideState_TimedChase {
  bool BeginMove() final { return ChangeTo(kMove), true; }
};

// Tells the room of something; on any client but the game master's it goes back to waiting.
class MonsterGuideState_Ordering : public MonsterGuideState_Deciding {
 public:
  void Enter(const StateParameters& parameters) final;

 protected:
  virtual void Order(const StateParameters& parameters) = 0;
  // Goes back to waiting, and says so, once this client is no longer the game master's.
  bool HasLostTheLead();
  // Goes on to `next` after so many real seconds.
  engine::Task<> CoChangeAfter(float seconds, EMonsterGuideState next);
  void TellPlace(float x) const { Together::Tell(&RoomSender::AddPacket_Monster_SetPositionX, ClientID(), x); }
  const std::string& ClientID() const { return _monster->pClientID(); }
  int32_t RoomID() const { return _monster->pRoomID(); }
};

// Orders a move, and stays until that has come back from the room and been played.
class MonsterGuideState_OrderingMove : public MonsterGuideState_Ordering {
 public:
  void EndCheck(EMonsterState move) { StartRoutine(CoCheckEnd(move)); }

 protected:
  virtual EMonsterGuideState Next() const { return EMonsterGuideState::Chase; }

 private:
  engine::Task<> CoCheckEnd(EMonsterState move);
};

// ---- The guide of a boss who never rests goes to Move from everywhere ----

class MonsterGuideState_Restless_Waiting final : public MonsterGuideState_Waiting {
  void HandOver() override { ChangeTo(EMonsterGuideState::Move); }
};

class MonsterGuideState_Restless_WaitingMainState final : public MonsterGuideState_WaitingMainState {
  void HandOver() override { ChangeTo(EMonsterGuideState::Move); }
};

class MonsterGuideState_Restless_Idle final : public MonsterGuideState_Deciding {
 public:
  void Enter(const StateParameters& parameters) override;
};

// Entered with nothing, or with (int32_t direction).
class MonsterGuideState_Restless_Move : public MonsterGuideState_Walking {
 public:
  void Enter(const StateParameters& parameters) override;

 protected:
  virtual int32_t FirstDirection() const = 0;
  void Head(int32_t direction) { TellDirection(_heading = direction); }

  int32_t _heading = 1;
};
