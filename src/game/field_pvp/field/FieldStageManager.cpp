/*
 * Runs the scene of a shared field on top of the shared place manager. Starting it registers the
 * three states and enters the first; after that this code only adds how a chat line looks and
 * where somebody may stand.
 */
#include "game/field_pvp/field/FieldStageManager.h"

#include "core/Messages.h"
#include "game/field_pvp/field/FieldStageStates.h"
#include "game/map/Map.h"
#include "net/messages/player_event.proto.txt.pb.h"

using namespace engine;

REGISTER_COMPONENT(FieldStageManager);
REGISTER_COMPONENT(FieldMap);

void FieldStageManager::OnStarted() {
  // The shared start comes first, and the slow ticks begin only when there is a current state to
  // receive them.
  SharedPlaceManager::OnStarted();
  InitStates();
  StartSlowTicks();
}

void FieldStageManager::InitStates() {
  _fsm.RemoveAllState();
  _fsm.AddState<FieldStageState_Enter>(&object(), EFieldStageState::Enter);
  _fsm.AddState<FieldStageState_Play>(&object(), EFieldStageState::Play);
  _fsm.AddState<FieldStageState_ChangeField>(&object(), EFieldStageState::ChangeField);
  _fsm.ChangeState(EFieldStageState::Enter);
}

void FieldStageManager::WriteChatLine(const PlayerEvent::Chat& chat, bool /*isOldChat*/) {
  using ChatMessage = ObserverSystem::Msg::OnNetwork_ChatMessage;
  // The group goes over by its number, so the values of the network message and of this enum must
  // agree.
  const auto group = static_cast<ChatMessage::ChatMessageGroup>(chat.group());
  ObserverSystem::Handler::Broadcast(ChatMessage(ChatLine("[Lv.{0}] {1} : {2}", chat), group));
}

// A map without rooms is one wide plain.
std::optional<Vec2> FieldStageManager::FindPlace(int32_t room_id, float x) const {
  constexpr float kHorizon = 1000;
  if (!Map::Instance() || Map::Instance()->pRoomCount() > 0) return SharedPlaceManager::FindPlace(room_id, x);
  // NaN is caught first, because clamp would pass it through; it becomes 0. An x of 1500 becomes
  // 1000, and the height is always 0.
  return Vec2{std::isnan(x) ? 0 : std::clamp(x, -kHorizon, kHorizon), 0};
}
