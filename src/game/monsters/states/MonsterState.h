#pragma once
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

  // Both are on the same object as the state, and outlive it.
  Monster* _monster = nullptr;
  MonsterStatus* _status = nullptr;
};

using MonsterState = StateOfMonster<EMonsterState>;
using MonsterGuideState = StateOfMonster<EMonsterGuideState>;
