/*
 * Runs a wheel with five spins a day, on which the server decides the prize. Show asks the server
 * and Fill draws the answer; a click on start claims a prize, and OnClaimed then asks for the gift
 * to be mailed and starts the turning. CoTurnWheel ends in CoFinish, which closes the panel. The
 * routines named "countdown", "lamps" and "start button" run side by side, and a step that takes
 * over their part of the screen stops them by that name.
 */
#include "app/sound/GameSoundManager.h"
#include "core/Messages.h"
#include "core/time/TimeUtils.h"
#include "data/GlobalData.h"
#include "data/PlayedHero.h"
#include "data/lookups/CashShop.h"
#include "data/lookups/MapObjects.h"
#include "data/tables/TableManager.h"
#include "engine/storage/Preferences.h"
#include "engine/tween/Sequence.h"
#include "game/commands/Command.h"
#include "game/commands/rewards/RouletteCommands.h"
#include "game/items/ItemTool.h"
#include "records/Player.h"
#include "records/Shop.h"
#include "ui/framework/Screens.h"
#include "ui/framework/UIManager.h"
#include "ui/framework/UIOneLineNotice.h"
#include "ui/framework/UIPanel_Base.h"
#include "ui/framework/UISound.h"

namespace {

constexpr sound BGM_Roulette{248000};
constexpr int32_t kSpinsADay = 5;
constexpr float kSpinSeconds = 4;
constexpr char kWheelAngleKey[] = "ROULETTESTARTANGLE";
// Between these angles the wheel stops for each of its cells.
constexpr std::pair<int32_t, int32_t> kStopAngles[] = {{-25, 24},  {35, 88},   {95, 144},
                                                       {155, 204}, {215, 264}, {275, 324}};

// The prize wheel. The server picks the prize and mails it; the wheel only stops there.
class UIPanel_Roulette final : public UIPanel_Base {
 public:
  // It appears once the server has answered.
  void Show() override {
    // The bool of the answer isn't looked at: Fill goes by the hero's roulette record and shows
    // nothing when there is none.
    WebClientController::Roulette_GetInfo(Bind(this, [this](bool) { Fill(); }));
  }

  void Hide() override {
    GameSoundManager& sounds = GameSoundManager::Instance();
    // Only a spin changes the music, so a panel closed without one leaves the region's music
    // playing. Clearing the flag in the same step keeps a second Hide from starting it over.
    if (std::exchange(_has_changed_music, false)) {
      if (sounds.IsPlayingMusic()) sounds.StopAllMusic(1);
      sounds.PlayMusic(RegionMusic(TheHero().region, 0), 0.5f, true, 5);
    }
    UIPanel_Base::Hide();
  }

  Task<bool> HideByBackButton() override {
    // CoTurnWheel switches the close button off, so the back button is swallowed without effect
    // while the wheel turns.
    if (_btn_close->IsActive()) Hide();
    co_return true;
  }

  void OnClick_Start_Free() {
    PlayButtonSound();
    ResetStartButton();
    AllowSpin(false);
    _text_time_remain_next_view->SetText("");
    // The countdown has to stop here: its next tick would call ShowTimes, which would allow the
    // start button again while the claim is still under way.
    StopRoutine("countdown");
    WebClientController::Roulette_ClaimGift(false, Bind(this, &UIPanel_Roulette::OnClaimed));
  }

  // Ends a spin as the wheel's stopping does; no film is shown.
  void OnClick_GetReward_WithAD() { StartRoutine(CoFinish()); }

  void OnClick_Confirm() {
    PlayButtonSound();
    Hide();
  }

  void OnCreated() override {
    UIPanel_Base::OnCreated();
    _start_angle = engine().Get<engine::Preferences>().GetFloat(kWheelAngleKey);
    _trans_roulette->SetLocalRotation(_start_angle);
  }

  FIELDS(UIPanel_Base, _trans_roulette, _btn_start, _btn_start_disabled, _btn_close, _text_time_remain_next_view,
         _text_time_reset_remains_view_count, _text_view_count, _item_icons, _item_names, _spin_lights, _title_gradient,
         _popup_reward, _reward_item_icon, _reward_item_count)

 private:
  // ---- Waiting for a spin ----

  void Fill() {
    const auto& record = TheHero().roulette;
    if (!record) return;
    UIPanel_Base::Show();
    // The panel may be filled again while it is open, so the routines of the last filling end
    // before new ones start.
    StopRoutines();
    _remain_nexttime = record->remain_nexttime;
    _popup_reward->SetActive(false);
    _btn_close->SetActive(true);
    // The count of claimed spins becomes the number of the coming one: 2 claimed shows spin 3 of
    // 5. With all 5 claimed the clamp keeps it at 5 of 5.
    _text_view_count->SetText(TableManager::GetString(
        3033 /* Spin {0} of {1} */, std::clamp(record->claim_count, 0, kSpinsADay - 1) + 1, kSpinsADay));
    ShowPrizes(std::min(record->claim_count, kSpinsADay - 1));
    ShowTimes();
    ShimmerTitle();
    ResetStartButton();
    SetLamps([](size_t) { return false; });
    if (record->claim_count >= kSpinsADay) {
      // ShowTimes may just have allowed the button, so it is locked after that call. Returning
      // before the countdown starts means no tick unlocks it again.
      AllowSpin(false);
      _text_time_remain_next_view->SetText("");
      return TellInBox(3037 /* That's all for today. */);
    }
    if (_remain_nexttime < 0) StartRoutine(CoPresentStartButton(), "start button");
    StartRoutine(CoCountDown(), "countdown");
    StartRoutine(CoBlinkLamps(), "lamps");
  }

  // Cells without a prize are blanked rather than left with the icon of an earlier filling. The
  // loop ends at the shorter of the two lists, so one index fits both.
  void ShowPrizes(int32_t claim_count) {
    const auto prizes = RoulettePrizes(claim_count);
    for (size_t i = 0; i < std::min(_item_icons.size(), _item_names.size()); ++i) {
      const bool has_prize = i < prizes.size();
      _item_icons[i]->object().SetActive(has_prize);
      _item_names[i]->SetText(has_prize ? std::to_string(prizes[i]->_item_count) : "");
      if (has_prize) ItemTool::SetItemIcon(nullptr, _item_icons[i].get(), prizes[i]->_item_id);
    }
  }

  void ShowTimes() {
    const int32_t left_today = engine::ToInt32(std::ceil(GlobalData::Instance().pRemainTimeOfToday()));
    _text_time_remain_next_view->SetText(
        _remain_nexttime > 0 ? TimeUtils::GetRemainTimeString(engine::ToInt64(_remain_nexttime)) : "");
    _text_time_reset_remains_view_count->SetText(
        TableManager::GetString(3031 /* New spins in {0} */, TimeUtils::GetRemainTimeString_5(left_today)));
    AllowSpin(_remain_nexttime <= 0);
  }

  // It has no end of its own and goes on below zero, where ShowTimes shows no waiting time and
  // keeps the button allowed. Fill and a click on start stop it.
  Task<> CoCountDown() {
    for (;;) {
      co_await engine::RealSeconds(1);
      _remain_nexttime -= 1;
      ShowTimes();
    }
  }

  void AllowSpin(bool allowed) {
    _btn_start->SetActive(allowed);
    _btn_start_disabled->SetActive(!allowed);
  }

  // CoPresentStartButton can be cut off at any point, so the routine and the tweens on the button
  // are both stopped before size and angle are put back. Otherwise the button could stay small or
  // tilted, or go on pulsing.
  void ResetStartButton() {
    StopRoutine("start button");
    KillTweensOn(*_btn_start);
    _btn_start->SetLocalScale({1, 1, 1});
    _btn_start->SetLocalRotation(0);
  }

  Task<> CoPresentStartButton() {
    // -1800 degrees are five whole turns, so the button ends upright. This tween isn't awaited; it
    // runs along with the scaling below, which has the same delay and length.
    RotateTo(*_btn_start, -1800, 1).Delay(0.25f).RealTime();
    co_await ScaleTo(*_btn_start, 1.0f, 1).From(0).Delay(0.25f).With(Ease::OutBack).RealTime();
    Image& face = *_btn_start->GetComponent<Image>();
    engine::TweenValue<float>(&face, 0, 1, 0.6f, [&face](float place) { face.effects.shine = place; }).RealTime();
    SetLamps([](size_t) { return true; });
    // This pulse never ends by itself; ResetStartButton kills it.
    ScaleTo(*_btn_start, 0.95f, 0.7f).Delay(1).With(Ease::InOutBack).Loops(engine::Tween::kForever).RealTime();
  }

  void ShimmerTitle() {
    Text& title = *_title_gradient;
    // Each filling comes through here, and without this the old shimmer would write the same two
    // colours as the new one.
    KillTweens(title);
    // The top and the bottom of the gradient each draw their own random colour, so they drift
    // apart. Each takes 2 seconds to reach it and 5 to fade from it.
    for (Color* tone : {&title.effects.gradient_top, &title.effects.gradient_bottom}) {
      engine::Random& random = engine().random;
      const Color bright{random.Unit(), random.Unit(), random.Unit(), 1};
      const auto paint = [tone](Color color) { *tone = color; };
      engine::Sequence shimmer(title);
      shimmer.Append(engine::TweenValue<Color>(&title, *tone, bright, 2, paint));
      shimmer.Append(engine::TweenValue<Color>(&title, bright, Color{}, 5, paint));
    }
  }

  // ---- Spinning ----

  void OnClaimed(bool is_granted, std::shared_ptr<RouletteClaimData> claim) {
    using ObserverSystem::Msg::OnHUDNotice;
    // A refusal, an answer without data and an id that the table doesn't know all give null here,
    // and so take the same way out.
    const auto* prize = is_granted && claim ? Table_Roulette::GetItem(claim->roulette_id) : nullptr;
    if (prize) {
      _remain_nexttime = static_cast<float>(claim->remain_nexttime);
      // The request goes out before the wheel starts, so its answer has the length of the spin to
      // arrive before CoFinish looks at it.
      TakeGift();
      StartRoutine(CoTurnWheel(*prize));
    } else {
      Tell(256008 /* The wheel isn't ready */);
    }
    ObserverSystem::Handler::Broadcast(OnHUDNotice(OnHUDNotice::Roulette, false));
  }

  void TakeGift() {
    // Cleared before asking, so a failed or late answer can't leave the success of an earlier spin
    // standing for CoFinish to announce.
    _is_gift_mailed = false;
    const auto take = Bind(this, [this](bool is_mailed) {
      _is_gift_mailed = is_mailed;
      if (!is_mailed) Tell(420 /* That didn't work. */);
    });
    WebClientController::Roulette_GetGift(false, take);
  }

  // The prize is taken by value, so the coroutine has its own row to read after its waits.
  Task<> CoTurnWheel(Table_Roulette::Values prize) {
    GameSoundManager& sounds = GameSoundManager::Instance();
    sounds.StopAllMusic(1);
    sounds.PlayMusic(BGM_Roulette, 0.5f, true, 1);
    _has_changed_music = true;
    StopRoutine("lamps");
    // It takes over the name "lamps", so whoever stops the lamps needn't know which pattern is
    // running.
    StartRoutine(CoChaseLamps(), "lamps");
    _btn_close->SetActive(false);

    // Brings the resting angle into 0 to 360, as earlier spins leave it far below zero: -1380
    // becomes -300, then 60. The wheel looks the same at both, but from 60 it makes just the turns
    // drawn for this spin.
    const float from = std::fmod(std::fmod(_start_angle, 360.0f) + 360, 360.0f);
    DrawFinishAngle(prize._cell_index);
    co_await RotateTo(*_trans_roulette, _finish_angle, kSpinSeconds).From(from).With(Ease::InOutSine).RealTime();
    // The hero's record learns the new waiting time only once the wheel has stopped. It is looked
    // up and tested here, after the wait, rather than before it.
    if (const auto& record = TheHero().roulette) record->remain_nexttime = _remain_nexttime;
    sounds.PlaySFX(GameSound::ui_btn_common);
    _start_angle = _finish_angle;
    // OnCreated reads this back, so a newly made panel shows the wheel where the last spin left
    // it.
    engine().Get<engine::Preferences>().SetFloat(kWheelAngleKey, _finish_angle);
    engine().Get<engine::Preferences>().Save();

    ItemTool::SetItemIcon(nullptr, _reward_item_icon.get(), prize._item_id);
    _reward_item_count->SetText(engine::Format("{0:N0}", prize._item_count));
    _popup_reward->SetActive(true);
    ScaleTo(*_popup_reward, 1.0f, 0.25f).From(0).With(Ease::OutBack).RealTime();
    co_await CoFinish();
  }

  // Both the end of a spin and OnClick_GetReward_WithAD come here. The mail notice appears only if
  // the server has confirmed the mailing by the end of this second.
  Task<> CoFinish() {
    co_await engine::RealSeconds(1);
    if (_is_gift_mailed) UIOneLineNotice::Noti_Received_Mailitem();
    Hide();
  }

  void DrawFinishAngle(int32_t cell_index) {
    engine::Random& random = engine().random;
    float stop = std::fmod(_start_angle, 360.0f);
    // Cells count from 1. A 0 turns into a huge size_t and fails the test just as 7 does, and the
    // wheel then stops where it stood. Cell 2 draws from 35 to 88, say 60.
    if (const auto cell = static_cast<size_t>(cell_index - 1); cell < std::size(kStopAngles))
      stop = static_cast<float>(random.RangeInclusive(kStopAngles[cell].first, kStopAngles[cell].second));
    // Subtracting three to five whole turns makes the wheel run towards smaller angles without
    // changing the cell: 60 with four turns gives -1380.
    _finish_angle = stop - 360 * static_cast<float>(random.RangeInclusive(3, 5));
  }

  // ---- The lamps around it ----

  void SetLamps(const std::function<bool(size_t)>& is_on) {
    for (size_t i = 0; i < _spin_lights.size(); ++i) _spin_lights[i]->SetActive(is_on(i));
  }

  // Even and odd lamps change places every second, until the routine is stopped.
  Task<> CoBlinkLamps() {
    for (size_t turn = 0;; ++turn) {
      SetLamps([turn](size_t lamp) { return lamp % 2 == turn % 2; });
      co_await engine::RealSeconds(1);
    }
  }

  // Seven times round, lighting them and putting them out in turn.
  Task<> CoChaseLamps() {
    const double begin = engine().clock.real_time;
    // Real time drives the rounds, so seven of them fill the spin at any frame rate. With 10
    // lamps, after 1 second, rounds is 1.75 and reached is 7; round 1 is odd, so lamps 0 to 7 are
    // out and 8 and 9 still lit.
    for (double rounds = 0; rounds < 7; rounds = (engine().clock.real_time - begin) / kSpinSeconds * 7) {
      const auto reached = static_cast<size_t>(std::fmod(rounds, 1) * static_cast<double>(_spin_lights.size()));
      const bool lights = static_cast<int32_t>(rounds) % 2 == 0;
      SetLamps([=](size_t lamp) { return (lamp <= reached) == lights; });
      co_await engine::NextFrame();
    }
    // The chase lasts as long as the spin; blinking fills the time until the panel closes.
    co_await CoBlinkLamps();
  }

  Ref<SceneObject> _trans_roulette, _btn_start, _btn_start_disabled, _btn_close, _popup_reward;
  Ref<Text> _text_time_remain_next_view, _text_time_reset_remains_view_count, _text_view_count, _title_gradient;
  std::vector<Ref<Image>> _item_icons;
  std::vector<Ref<Text>> _item_names;  // they tell the counts
  std::vector<Ref<SceneObject>> _spin_lights;
  Ref<Image> _reward_item_icon;
  Ref<Text> _reward_item_count;
  // In degrees: where the wheel rests, and where the running spin will end. Both can lie several
  // turns below zero.
  float _start_angle = 0, _finish_angle = 0;
  float _remain_nexttime = 0;  // seconds until the next spin
  bool _is_gift_mailed = false, _has_changed_music = false;
};
REGISTER_COMPONENT(UIPanel_Roulette);
OPERATIONS(UIPanel_Roulette, OnClick_Start_Free, OnClick_GetReward_WithAD, OnClick_Confirm);

}  // namespace
