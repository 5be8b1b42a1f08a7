/*
 * Turns the party avatar into the opponent of a friendly match by exchanging some of its states
 * and by counting lives. The room reports hit points and lives separately: the first can kill it,
 * the second knocks it down.
 */
#include "game/party/avatars/NetPlayer_FriendlyPVP.h"

#include "app/assets/ResourceManager.h"
#include "game/party/avatars/NetPlayerInfo.h"
#include "game/party/states/FriendlyStates.h"

void NetPlayer_FriendlyPVP::Init(int32_t player_id, std::string client_id, const Preset& preset, std::string name) {
  BeginAs(player_id, std::move(client_id));
  _friendPVPInfo = &preset;
  // With the preset's number in place, a first report of the same number knocks nobody down.
  _life = preset._life;
  _fsm.ChangeState(EPlayerState::Enter, true, std::move(name));
}

void NetPlayer_FriendlyPVP::InitStates() {
  using State = EPlayerState;
  NetPlayer::InitStates();
  // Door, EnterPortal and Warp get no successor below, so this avatar is left without them.
  for (const State state : {State::Enter, State::Acrobatics, State::Door, State::EnterPortal, State::Warp})
    _fsm.RemoveState(state);
  _fsm.AddState<NetPlayerState_FriendlyPVP_Enter>(&object(), State::Enter);
  _fsm.AddState<NetPlayerState_FriendlyPVP_Acrobatics>(&object(), State::Acrobatics);
  _fsm.AddState<NetPlayerState_FriendlyPVP_Down>(&object(), State::Down);
}

void NetPlayer_FriendlyPVP::SynchronizeHP(int32_t hp) {
  _status->_hp = hp;
  // With `hp` 0 and one life left it stays as it is; with `hp` 0 and `_life` 0 it dies.
  if (hp < 1 && _life < 1) _fsm.ChangeState(EPlayerState::Die);
}

void NetPlayer_FriendlyPVP::SynchronizeLife(int32_t life) {
  // The new number is stored in any case. 2 to 1 knocks it down; 1 to 1 and 0 to -1 do not.
  if (std::exchange(_life, life) != life && life >= 0) _fsm.ChangeState(EPlayerState::Down);
}

void NetPlayer_FriendlyPVP::ResetSetSortingLayerAndOrder() {
  NetPlayer::ResetSetSortingLayerAndOrder();
  if (_netPlayerInfoPVP) SortRenderers(_netPlayerInfoPVP->object());
}

void NetPlayer_FriendlyPVP::Despawn() {
  if (_netPlayerInfoPVP) ResourceManager::Instance().DespawnGbj(&_netPlayerInfoPVP->object());
  NetPlayer::Despawn();
}
