#pragma once
#include "engine/core/Engine.h"
#include "game/monsters/Monster.h"

// What all states of a monster have, those of its guide too: the monster, and its numbers.
template <class Id>
class StateOfMonster : public FSMState<Id> {
 public:
  void OnInited() override {
    _monster = this->template GetComponent<Monster>();
    _status = &_monster->pStatus();
  }

 protected:
  // Leaves this state for another, or for itself anew. A routine that calls it must return at once.
  template <class... Parameters>
  void ChangeTo(Id id, Parameters&&... parameters) {
    this->pFsm().ChangeState(id, true, std::forward<Parameters>(parameters)...);
  }
  // Wanders or rests, as chance has it.
  void ChangeToMoveOrIdle() { ChangeTo(this->engine().random.Range(0, 2) == 1 ? Id::Move : Id::Idle); }
  // Begins to chase whoever is in sight; false if there is nobody. `alert`: it is surprised.
  bool ChaseWhoIsInSight(bool alert = true) {
    Entity* target = _monster->FindNearestEnemy_InSight();
    if (target) ChangeTo(Id::Chase, alert, target);
    return target != nullptr;
  }
  float X() const { return this->object().Position().x; }

  // Both are on the same object as the state, and outlive it.
  Monster* _monster = nullptr;
  MonsterStatus* _status = nullptr;
};

using MonsterState = StateOfMonster<EMonsterState>;
using MonsterGuideState = StateOfMonster<EMonsterGuideState>;
