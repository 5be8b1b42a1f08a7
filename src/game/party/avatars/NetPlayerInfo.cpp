/*
 * Drives the signs that float over another player's fighter. The party plate is set up once and
 * then reads its avatar anew in every late frame, so nobody has to push hit points to it. It
 * remembers the band it shows and switches the warning objects only when the share has moved into
 * another one. The mark of a friendly match is decided once, in its Init.
 */
#include "game/party/avatars/NetPlayerInfo.h"

#include "game/hero/Player.h"
#include "game/party/avatars/NetPlayer.h"

using namespace engine;

REGISTER_COMPONENT(NetPlayerInfo);
REGISTER_COMPONENT(NetPlayerInfo_FriendlyPVP);

void NetPlayerInfo::Init(NetPlayer* netPlayer) {
  _player = netPlayer;
  _netPlayer = netPlayer;
  int32_t index = 0;
  // The index counts from 0: with 1, only `_index_2` is lit. An index outside 0 to 2 leaves all
  // three dark.
  for (const auto& number : {_index_1, _index_2, _index_3}) number->SetActive(index++ == netPlayer->pMemberIndex());
  ShowIcons(false, false);
  _revive_scrill->SetActive(false);
  ShowBand(HPPercentType::_50_100);
  SetAlpha(1);
}

void NetPlayerInfo::ShowIcons(bool portal, bool interaction) {
  _portalIcon->SetActive(portal);
  _interactionIcon->SetActive(interaction);
}

void NetPlayerInfo::SetAlpha(float a) {
  object().Visit<Renderer>(true, [a](Renderer& renderer) { return renderer.color.a = a, true; });
}

void NetPlayerInfo::OnLateFrame() {
  if (!_netPlayer) return;
  Place();
  _revive_scrill->SetActive(_netPlayer->_isChoicingReiveScroll);
  if (const HPPercentType band = BandOf(_netPlayer->pStatus().pHpPercent()); band != _hpPercentType) ShowBand(band);
}

NetPlayerInfo::HPPercentType NetPlayerInfo::BandOf(float hp_share) {
  // A limit belongs to the band above it: 0.25 gives `_25_50` and 0.5 gives `_50_100`.
  if (hp_share <= 0) return HPPercentType::_0;
  if (hp_share < 0.25f) return HPPercentType::_0_25;
  return hp_share < 0.5f ? HPPercentType::_25_50 : HPPercentType::_50_100;
}

// Band `_0` lights neither warning, just like `_50_100`.
void NetPlayerInfo::ShowBand(HPPercentType band) {
  _hpPercentType = band;
  _hp_50->SetActive(band == HPPercentType::_25_50);
  _hp_25->SetActive(band == HPPercentType::_0_25);
}

void NetPlayerInfo_FriendlyPVP::Init(NetPlayer* netPlayer) {
  _player = netPlayer;
  Show();
  _mark_1->SetActive(Player::Instance() && Player::Instance()->pTeam() == netPlayer->pTeam());
  Place();
}
