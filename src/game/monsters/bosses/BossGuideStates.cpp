/*
 * Moves a boss's guide between chasing, ordering and waiting. Chasing gives way to an ordering
 * state when a move is due; that state tells the room, waits until the move has been played or its
 * time is over, and goes on. An ordering state falls back to Waiting when this client does not
 * lead.
 */
#include "game/monsters/bosses/BossGuideStates.h"

using namespace engine;

void MonsterGuideState_TimedChase::Tick() {
  // BeginMove is asked only when a move is due, and if it refuses, the chase goes on in the same
  // frame.
  if (WaitsInstead() || (boss().IsMoveDue() && BeginMove())) return;
  Chase();
}

void MonsterGuideState_Ordering::Enter(const StateParameters& parameters) {
  if (!HasLostTheLead()) Order(parameters);
}

bool MonsterGuideState_Ordering::HasLostTheLead() {
  if (Together::IsGameMaster()) return false;
  ChangeTo(EMonsterGuideState::Waiting);
  return true;
}

Task<> MonsterGuideState_Ordering::CoChangeAfter(float seconds, EMonsterGuideState next) {
  for (float elapsed = 0; elapsed < seconds; elapsed += engine().clock.real_frame_time) {
    if (HasLostTheLead()) co_return;
    co_await NextFrame();
  }
  ChangeTo(next);
}

Task<> MonsterGuideState_OrderingMove::CoCheckEnd(EMonsterState move) {
  while (_monster->GetCurrentStateId() == move) co_await NextFrame();
  ChangeTo(Next());
}

void MonsterGuideState_Restless_Idle::Enter(const StateParameters&) {
  if (!WaitsInstead()) ChangeTo(EMonsterGuideState::Move);
}

void MonsterGuideState_Restless_Move::Enter(const StateParameters& parameters) {
  BeginWalk();
  if (!MayDecide()) return ChangeTo(EMonsterGuideState::Waiting);
  Head(parameters.size() > 0 ? parameters.Get<int32_t>(0) : FirstDirection());
}
