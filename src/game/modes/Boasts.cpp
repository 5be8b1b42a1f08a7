/*
 * Takes one waiting boast from its queue in GlobalData and broadcasts it with its fields. Each
 * call handles at most one, so the caller sets the pace.
 */
#include "game/modes/Boasts.h"

#include "core/Handler.h"
#include "core/Messages.h"
#include "data/GlobalData.h"

// Moves the front out before pop destroys it. The boast has left the queue before it is broadcast,
// and an empty queue gives no value.
template <class Boast>
static std::optional<Boast> TakeOldest(std::queue<Boast>& boasts) {
  if (boasts.empty()) return {};
  Boast oldest = std::move(boasts.front());
  boasts.pop();
  return oldest;
}

bool Boasts::ShowNextFind() {
  const auto boast = TakeOldest(GlobalData::Instance()._boast_data);
  if (!boast) return false;
  ObserverSystem::Handler::Broadcast(ObserverSystem::Msg::OnNetwork_BoastItemShow(
      boast->type, boast->name, boast->level, boast->item_id, boast->data));
  return true;
}

bool Boasts::ShowNextReinforcement() {
  const auto boast = TakeOldest(GlobalData::Instance()._boast_reinforce_data);
  if (!boast) return false;
  ObserverSystem::Handler::Broadcast(ObserverSystem::Msg::OnNetwork_BoastItemReinforceShow(
      boast->type, boast->name, boast->level, boast->item_id, boast->item_reinforce, boast->data));
  return true;
}
