/*
 * Shows a duel from the count-down to the outcome, for two kinds of match that share the same
 * screen. In both, Show calls Open, a routine counts down, BeginFight primes the bars, and a
 * second routine feeds them each frame. The friendly duel takes its phases and times from the
 * network client and its messages. The duel with a copy advances the match itself, one second at a
 * time, from its own routines.
 */
#include "ui/hud/widgets/UIHUD_DuelInfo.h"

#include "core/Messages.h"
#include "game/combat/HeroStatus.h"
#include "game/field_pvp/PVPSystemManager.h"
#include "game/field_pvp/copy/AIPlayer.h"
#include "game/field_pvp/friendly/Player_FriendlyPVP.h"
#include "game/party/NetPlayerClient.h"
#include "game/party/avatars/NetPlayerManager.h"
#include "game/party/avatars/NetPlayer_FriendlyPVP.h"
#include "ui/framework/UISound.h"
#include "ui/hud/widgets/UIHUD_Status.h"

REGISTER_COMPONENT(UIHUD_DuelSide);
REGISTER_COMPONENT(UIHUD_FriendlyPVPInfo);
REGISTER_COMPONENT(UIHUD_PVPNormalInfo);

// ---- One side ----

void UIHUD_DuelSide::Reset(const Hero* fighter, bool has_lives) {
  if (fighter) _textName->SetText(fighter->pHeroStatus()->_name);
  _slider->fill = _imgHighlight->fill = 1;
  _imgHighlight->color.a = 0;
  // Has to go back to full along with the images, because ShowLives only ever counts down.
  _life = kLives;
  for (const Ref<Image>& life : _lifes) {
    life->object().SetActive(has_lives);
    life->color.a = 1;
  }
}

void UIHUD_DuelSide::Begin(const Hero* fighter) {
  if (!fighter) return;
  // Starts at three times the maximum: with 1000 hit points _hp and _hp_target are 3000. The first
  // update then sees a drop to 1000, so the bar flashes and begins to drain.
  _hp = static_cast<float>(fighter->pStatus().pHpMax_Calculated()) * (kLives + 1);
  _hp_target = engine::ToInt32(_hp);
}

void UIHUD_DuelSide::Update_Status(const Hero* fighter) {
  if (!fighter) return;
  const int32_t now = fighter->IsDied_EnterPortal() ? 0 : fighter->pStatus()._hp;
  // The exchange stores the new target and compares it with the old one, so only a loss flashes;
  // healing just moves the bar.
  if (now < std::exchange(_hp_target, now)) {
    KillTweens(*_imgHighlight);
    FadeTo(*_imgHighlight, 0, 1).From(1);
  }
  // Large hits drain fast, and the end eases in.
  const float way = static_cast<float>(now) - _hp;
  // With 200 to go and a frame of 0.02 seconds the step is (200 * 5 + 20) * 0.02 = 20.4. The
  // constant 20 keeps the last bit from crawling, and the clamp below stops the bar exactly on its
  // target.
  const float step = (std::abs(way) * 5 + 20) * engine().clock.real_frame_time;
  _hp += std::clamp(way, -step, step);
  _slider->fill = _imgHighlight->fill = ShareOfWhole(_hp, fighter->pStatus().pHpMax_Calculated());
}

void UIHUD_DuelSide::ShowLives(int32_t lives) {
  // Going from 2 lives to 0 fades image 1 and then image 0. As _life follows, calling this each
  // frame starts each fade only once, and a negative count is taken as 0.
  for (; _life > std::max(lives, 0); --_life)
    if (const auto index = static_cast<size_t>(_life - 1); index < _lifes.size()) FadeTo(*_lifes[index], 0, 0.5f);
}

// ---- Both kinds of duel ----

void UIHUD_DuelInfo::Open(const Hero* enemy, int32_t seconds, bool has_lives) {
  object().SetActive(true);
  // Routines of an earlier duel would go on writing over the fresh screen, so they stop before
  // anything is reset.
  _counting.Stop();
  _playing.Stop();
  _countDown->object().SetActive(false);
  for (const Ref<CanvasGroup>& result : {_resultWin, _resultLose, _resultDraw}) result->object().SetActive(false);
  ShowRemainTime(seconds);
  _hpbar_me->Reset(Player::Instance(), has_lives);
  _hpbar_enemy->Reset(enemy, has_lives);
}

void UIHUD_DuelInfo::ShowCountDown(int32_t number) {
  _countDown->SetText(std::to_string(number));
  _countDown->object().SetActive(true);
  ScaleTo(_countDown->object(), 1.0f, 0.3f).From(1.3f).With(Ease::OutCubic);
  PlayUISound(sound::PVP_CountDown);
}

void UIHUD_DuelInfo::BeginFight(const Hero* enemy) {
  _countDown->object().SetActive(false);
  _hpbar_me->Begin(Player::Instance());
  _hpbar_enemy->Begin(enemy);
}

void UIHUD_DuelInfo::ShowRemainTime(int32_t seconds) {
  _textRemainTime->SetText(std::to_string(seconds));
  // Ticks at each call, so callers must come only once per second shown.
  if (seconds <= 9) PlayUISound(sound::PVP_CountDown);
}

void UIHUD_DuelInfo::SetFinish(bool isDraw, int32_t winTeam) {
  // A draw goes before the winning team. Without a hero the outcome is shown as lost.
  const bool has_won = !isDraw && Player::Instance() && Player::Instance()->pTeam() == winTeam;
  const Ref<CanvasGroup> shown = isDraw ? _resultDraw : has_won ? _resultWin : _resultLose;
  for (const Ref<CanvasGroup>& result : {_resultWin, _resultLose, _resultDraw})
    result->object().SetActive(result == shown);
  SceneObject& label = shown->object();
  if (isDraw) {
    FadeTo(*shown, 1, 0.5f).From(0).RealTime();
  } else if (has_won) {
    ScaleTo(label, 1.0f, 0.5f).From(5).With(Ease::OutQuart).RealTime();
    Image* ribbon = label.GetComponent<Image>();
    engine::TweenValue<float>(ribbon, 0, 1, 1, [ribbon](float shine) { ribbon->effects.shine = shine; })
        .Delay(0.5f)
        .RealTime();
  } else {
    FadeTo(*shown, 1, 2).From(0).RealTime();
    // Slides down by 20 to the place that the label has now.
    LocalMoveYTo(label, label.LocalPosition().y, 2).From(label.LocalPosition().y + 20).RealTime();
  }
}

// ---- With another player ----

static const NetPlayer_FriendlyPVP* FriendlyRival() {
  // Looked up anew at each use, as the rival can be absent; the bars accept null and then keep
  // what they show.
  const NetPlayerManager* others = NetPlayerManager::Instance();
  if (!others || others->pNetPlayers().empty()) return nullptr;
  return dynamic_cast<const NetPlayer_FriendlyPVP*>(others->pNetPlayers().front().get());
}

void UIHUD_FriendlyPVPInfo::Show() {
  ObserverSystem::Handler::RegListner(this, EType::OnChangedNetClientState);
  ObserverSystem::Handler::RegListner(this, EType::OnNetClientFinish);
  Open(FriendlyRival(), _remainTime = 90, true);
  // The client may have become ready before the listener was registered, and that message would
  // not come again.
  if (NetPlayerClient::Instance().pGameState() == ENetGameState::NETGAMESTATE_READY_TO_PLAY)
    OnChangedNetClientState_Ready();
}

void UIHUD_FriendlyPVPInfo::OnEvent(const ObserverSystem::Msg::Base& msg) {
  if (msg._type == EType::OnNetClientFinish) {
    const auto& end = msg.As<ObserverSystem::Msg::OnNetClientFinish>();
    return SetFinish(end._isDraw, end._winTeam);
  }
  // Only two types are registered, so whatever is not the finish is a change of state.
  const ENetGameState state = msg.As<ObserverSystem::Msg::OnChangedNetClientState>()._state;
  if (state == ENetGameState::NETGAMESTATE_READY_TO_PLAY) OnChangedNetClientState_Ready();
  if (state == ENetGameState::NETGAMESTATE_PLAYING) OnChangedNetClientState_Playing();
}

void UIHUD_FriendlyPVPInfo::OnChangedNetClientState_Ready() {
  // Ready can be handled from Show as well as from a message; stopping first leaves a single
  // count-down.
  _counting.Stop();
  _counting = Start(CoUpdate_CountDown());
}

void UIHUD_FriendlyPVPInfo::OnChangedNetClientState_Playing() {
  _counting.Stop();
  _playing.Stop();
  BeginFight(FriendlyRival());
  _playing = Start(CoUpdate());
}

Task<> UIHUD_FriendlyPVPInfo::CoUpdate_CountDown() {
  // Has no end of its own: the start of play or the next Open stops it. Starting from -1 makes the
  // first number appear at once.
  for (int32_t shown = -1;; co_await engine::NextFrame()) {
    const int32_t count = NetPlayerClient::Instance().pCountDown();
    if (std::exchange(shown, count) != count) ShowCountDown(count);
  }
}

Task<> UIHUD_FriendlyPVPInfo::CoUpdate() {
  for (;;) {
    co_await engine::NextFrame();
    const int32_t seconds = NetPlayerClient::Instance().pRemainTime();
    if (std::exchange(_remainTime, seconds) != seconds) ShowRemainTime(seconds);
    _hpbar_me->Update_Status(Player::Instance());
    _hpbar_enemy->Update_Status(FriendlyRival());
    if (const auto* hero = dynamic_cast<const Player_FriendlyPVP*>(Player::Instance()))
      _hpbar_me->ShowLives(hero->_life);
    if (FriendlyRival()) _hpbar_enemy->ShowLives(FriendlyRival()->_life);
  }
}

// ---- With the copy of a rival ----

static const Hero* CopiedRival() { return PVPSystemManager::Instance()._aiplayer_for_pvp_normal.get(); }

void UIHUD_PVPNormalInfo::Show() {
  Open(CopiedRival(), 99, false);
  // Open stops the two routines of the base class, but _timing belongs to this one.
  _timing.Stop();
  _counting = Start(CoUpdate_CountDown());
}

Task<> UIHUD_PVPNormalInfo::CoUpdate_CountDown() {
  PVPSystemManager& match = PVPSystemManager::Instance();
  while (!match._is_begin) {
    // Each number stands for a second before the match counts on. If the match has already begun,
    // the loop is skipped and the fight starts directly.
    ShowCountDown(PVPSystemManager::MAX_COUNT_DOWN - match._count_down);
    co_await engine::Seconds(1);
    match.CountDownProcess();
  }
  CoUpdate_Playing();
}

void UIHUD_PVPNormalInfo::CoUpdate_Playing() {
  BeginFight(CopiedRival());
  _playing = Start(COUpdate());
  _timing = Start(COUpdateRemainTime());
}

Task<> UIHUD_PVPNormalInfo::COUpdate() {
  for (;; co_await engine::NextFrame()) {
    _hpbar_me->Update_Status(Player::Instance());
    _hpbar_enemy->Update_Status(CopiedRival());
  }
}

Task<> UIHUD_PVPNormalInfo::COUpdateRemainTime() {
  PVPSystemManager& match = PVPSystemManager::Instance();
  // Stops when the time is up or as soon as the match has a result, so the clock freezes at the
  // last number shown.
  while (match._timer > 0 && match.GetPVPNormalResult() == PVPSystemManager::EPVPResult::None) {
    ShowRemainTime(engine::ToInt32(match._timer));
    match.ProcessTimer();
    co_await engine::Seconds(1);
  }
}
