/*
 * Keeps signs over heroes' heads, moved each late frame to the higher of two head bones. For the
 * bars, Init picks the solo or the party layout, and Tick_Single then eases both bars. A change of
 * HP or MP restarts one shared countdown, which sets the alpha of the whole sign.
 */
#include "game/hero/overhead/PlayerInfo.h"

#include "engine/core/Engine.h"
#include "engine/graphics/SpriteRenderer.h"
#include "engine/tween/Mix.h"
#include "game/combat/HeroStatus.h"
#include "game/hero/Player.h"
#include "game/party/NetPlayerClient.h"

using namespace engine;

REGISTER_COMPONENT(PlayerInfo);
REGISTER_COMPONENT(PlayerInfo_FriendlyPVP);

void OverheadSign::Place() {
  if (!_player) return;
  const Vec3 top = _player->GetBonePos(ECharBoneType::Top), head = _player->GetBonePos(ECharBoneType::Head_Top);
  object().SetLocalPosition(top.y > head.y ? top : head);
}

// ---- PlayerInfo ----

void PlayerInfo::Init(Hero* hero) {
  _player = hero;
  const HeroStatus* status = hero ? hero->pHeroStatus() : nullptr;
  object().SetActive(status != nullptr);
  if (!status) return;

  const bool is_in_party = NetPlayerClient::Instance().pJoinedRoom();
  _single->SetActive(!is_in_party);
  _multi->SetActive(is_in_party);
  if (is_in_party) {
    int32_t index = 0;
    // Member 0 lights _index1; an index outside 0 to 2 lights none.
    for (const auto& number : {_index1, _index2, _index3}) number->SetActive(index++ == hero->pMemberIndex());
    _hp = _mp = {};
    return;
  }
  // Starting at the present values keeps the first tick from seeing a change or growing the bars
  // from -1.
  _hp = {status->_hp, static_cast<float>(status->_hp)};
  _mp = {status->_mp, static_cast<float>(status->_mp)};
  Hide();
}

void PlayerInfo::OnLateFrame() {
  if (!_player) _player = Player::Instance();
  Place();
  Tick_Single();
}

void PlayerInfo::Hide() {
  Place();
  // This tick takes in a change not yet seen, which would otherwise bring the bars back in the
  // next frame.
  Tick_Single();
  _fadeTime = 0;
  SetAlpha(0);
}

void PlayerInfo::SetAlpha(float alpha) {
  object().Visit<Renderer>(true, [alpha](Renderer& renderer) { return renderer.color.a = alpha, true; });
}

// The step is capped at the whole gap, so a long frame lands on the value instead of passing it.
// With 30 of 120 drawn, 0.75 is clipped from the right; a maximum of 0 clips everything.
bool PlayerInfo::Bar::Follow(int32_t value, int32_t most, float seconds, SpriteRenderer& fill) {
  constexpr float kEagerness = 7;
  drawn = Mix(drawn, static_cast<float>(value), std::min(seconds * kEagerness, 1.0f));
  fill.material.clip_right = most > 0 ? std::clamp(1 - drawn / static_cast<float>(most), 0.0f, 1.0f) : 1;
  return std::exchange(seen, value) != value;
}

void PlayerInfo::Tick_Single() {
  constexpr float kShownSeconds = 3, kFadeSeconds = 0.5f;
  const HeroStatus* status = _player ? _player->pHeroStatus() : nullptr;
  if (!status) return;
  const float seconds = engine().clock.frame_time;
  const bool is_hp_new = _hp.Follow(status->_hp, status->pHpMax_Calculated(), seconds, *_hpProgress);
  const bool is_mp_new = _mp.Follow(status->_mp, status->pMpMax_Calculated(), seconds, *_mpProgress);
  _fadeTime = std::max((is_hp_new || is_mp_new ? kShownSeconds : _fadeTime) - seconds, 0.0f);
  // Opaque until the last half second: 0.25 seconds left give an alpha of 0.5.
  SetAlpha(std::min(_fadeTime / kFadeSeconds, 1.0f));
}

// ---- PlayerInfo_FriendlyPVP ----

void PlayerInfo_FriendlyPVP::Init(Hero* player) {
  _player = player;
  Show();
  Place();
}
