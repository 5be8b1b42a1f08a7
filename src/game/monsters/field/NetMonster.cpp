/*
 * Plays a monster whose orders come from outside: Init prepares identity, place and states, then
 * Move, DoSkill and Damage carry out single orders. Loading the body runs apart from the states,
 * so orders can change the state while it is still under way. Move and Skill fall back to Idle
 * when they end. Orders to move or cast are dropped once the monster has died, which keeps the
 * death state from being left.
 */
#include "game/monsters/field/NetMonster.h"

#include "app/assets/ResourceManager.h"
#include "core/Messages.h"
#include "data/GlobalColors.h"
#include "engine/value/TextFormat.h"
#include "game/hero/Hero.h"
#include "game/monsters/states/MonsterMoves.h"
#include "game/monsters/states/MonsterState_Arrival.h"
#include "game/monsters/states/MonsterState_Die.h"
#include "game/monsters/states/MonsterState_Skill.h"
#include "game/motion/Motion.h"
#include "ui/framework/UIManager.h"
#include "ui/hud/UIPlayerName.h"

using namespace engine;

namespace {

// Fetches the body itself, and goes on doing so when an order has already ended the state.
class NetMonsterState_Enter final : public MonsterState_Enter {
 public:
  // The mind is set up at once and the body only after loading. If SetUpMind fails it has already
  // despawned the monster, so nothing is loaded.
  void Enter(const StateParameters& parameters) override {
    const auto spawn = parameters.Get<MonsterSpawn>(0);
    if (SetUpMind(spawn)) Detach(CoLoad(spawn));
  }

 private:
  // Takes the spawn by value because the routine goes on after Enter has returned and its local
  // copy is gone.
  Task<> CoLoad(MonsterSpawn spawn) {
    co_await _monster->LoadMonsterResource(spawn.characterKey, spawn.questId);
    const bool is_dying = _monster->IsDied();
    // A monster that died while its body was loading is given none, and its arrival is not
    // announced.
    if (!is_dying && SetUpBody(spawn)) {
      // If an order has moved the machine on, this state is no longer there to run a fade, so the
      // fade is left out.
      if (pFsm().GetCurrentState() != this) spawn.isFade = false;
      Appear(spawn);
    }
  }
};

using NetMonsterState_SpawnDelay = MonsterState_SpawnDelay;
using NetMonsterState_Waiting = MonsterState_Waiting;

class NetMonsterState_Idle final : public MonsterState {
 public:
  void Enter(const StateParameters&) override { _monster->PlayAnim(ECharacterAnimType::Idle); }
};

// Walks for as long as the way takes at its speed. Entered with (float x).
class NetMonsterState_Move final : public MonsterState {
 public:
  void Enter(const StateParameters& parameters) override { StartRoutine(CoUpdate(parameters.Get<float>(0))); }
  // Walking scales the animation speed to the monster's pace; without this reset the next state
  // would play at that scale.
  void Exit() override {
    Motion::SetAnimSpeed(*_monster, 1);
    MonsterState::Exit();
  }

 private:
  Task<> CoUpdate(float target_x) {
    const int32_t direction = X() < target_x ? 1 : -1;
    const float speed = _status->pMoveSpeed_Calculated();
    // From x 2 to x 8 at speed 3 this gives direction 1 and 2 seconds. A speed of 0 gives no
    // duration, which avoids the division and leads straight to Idle.
    const float duration = speed > 0 ? std::abs(target_x - X()) / speed : 0;
    // The clock runs on while the monster is restrained, so the time is not made up afterwards. An
    // obstacle ends the walk early.
    for (float elapsed = 0; elapsed < duration; elapsed += MonsterMoves::FrameTime()) {
      if (_monster->IsRestrained())
        _monster->PlayAnim(ECharacterAnimType::Idle);
      else if (!MonsterMoves::Walk(*_monster, direction))
        break;
      co_await NextFrame();
    }
    ChangeTo(EMonsterState::Idle);
  }
};

// Goes through the motions of a skill and gives itself its buffs, but strikes nobody. Its sounds go by the clock.
class NetMonsterState_Skill final : public MonsterState_Skill {
  void OnCastBegun() override {
    // Each sound waits in a routine of its own, so a long delay does not hold up the next. An
    // empty sound key marks an unused slot.
    for (size_t i = 0; i < _activeInfo->_snd.size(); ++i)
      if (_activeInfo->_snd[i] != sound{}) StartRoutine(CoPlayLater(_activeInfo->_snd[i], _activeInfo->_snd_delay[i]));
  }
  Task<> CoPlayLater(sound key, float delay) {
    if (delay > 0) co_await Seconds(delay);
    co_await PlaySkillSFX(key);
  }
  void OnStartedSkillAnim(size_t, SkeletonTrack&) override {}
  void Strike() override {}
  void ChangeStateToNext() override {
    // A skill can run out after the monster has died; changing to Idle then would end its dying.
    if (!_monster->IsDied()) ChangeTo(EMonsterState::Idle);
  }
};

// Neither rises again nor splits.
class NetMonsterState_Die final : public MonsterState_Die {
  void MeetFate() override { DoDie(); }
};

}  // namespace

// The change of state comes last: Enter runs on it and needs the states to be set, and the sorting
// order later uses the unique key.
void NetMonster::Init(int32_t id, const MonsterSpawn& spawn) {
  pUniqueKey(id);
  pClientID(std::to_string(id));
  TakeIdentity(spawn);
  StandAt(spawn.roomID, spawn.x);
  AddNamePlate(spawn.name);
  InitStates();
  _fsm.ChangeState(EMonsterState::Enter, true, spawn);
}

void NetMonster::InitStates() {
  _fsm.RemoveAllState();
  SetState<NetMonsterState_Enter>(EMonsterState::Enter);
  SetState<NetMonsterState_SpawnDelay>(EMonsterState::SpawnDelay);
  SetState<NetMonsterState_Waiting>(EMonsterState::Waiting);
  SetState<NetMonsterState_Idle>(EMonsterState::Idle);
  SetState<NetMonsterState_Move>(EMonsterState::Move);
  SetState<NetMonsterState_Skill>(EMonsterState::Skill);
  SetState<NetMonsterState_Die>(EMonsterState::Die);
}

void NetMonster::AddNamePlate(const std::string& name) {
  // An empty name, or one of only spaces and tabs, gets no plate; nor does any monster while there
  // is no HUD to hang it on.
  if (name.find_first_not_of(" \t") == std::string::npos || !UIManager::HUDRoot()) return;
  _uiName = ResourceManager::Instance().SpawnNow(prefab::UIPlayerName, UIManager::HUDRoot());
  auto* plate = _uiName ? _uiName->GetComponent<UIPlayerName>() : nullptr;
  if (!plate) return;
  plate->Init(this, Format("<color=#d8b514>{0}</color>", name), {0, 5});
  plate->SetMedal(0);
  plate->SetColor(GlobalColors::MonsterName);
}

void NetMonster::Move(float x) {
  if (!IsDied()) _fsm.ChangeState(EMonsterState::Move, true, x);
}

void NetMonster::DoSkill(int32_t skillKey, Hero& target) {
  // Only the side of the target goes into the state, as 1 or -1 at the moment of the order; a hero
  // who crosses over later does not change it.
  if (!IsDied()) _fsm.ChangeState(EMonsterState::Skill, true, skillKey, MonsterMoves::Towards(GetPosV2().x, target));
}

void NetMonster::Damage(int32_t damage) {
  if (TakesDamage()) DamageProcess(damage);
}
