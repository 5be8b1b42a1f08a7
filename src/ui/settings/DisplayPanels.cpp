/*
 * Holds the panels for the picture: a frame counter, quality and frame rate, brightness, and a
 * black screen for long fights. The quality and brightness panels change things while open and
 * save GameOption when they hide. A changed quality then asks for a restart, which first clears
 * away what was made for the old one, while a new font is written only once the run is left. The
 * counter and its toggle share a preference, so the label follows within a second of game time.
 */
#include "app/assets/ResourceManager.h"
#include "app/scenes/Brightness.h"
#include "core/GameOption.h"
#include "engine/storage/Preferences.h"
#include "engine/window/Window.h"
#include "game/dungeon/LeavingEarly.h"
#include "game/hero/Player.h"
#include "game/hero/states/PlayerState_Auto.h"
#include "game/monsters/MonsterManager.h"
#include "game/party/avatars/NetPlayerManager.h"
#include "game/village/SCNetPlayerManager.h"
#include "ui/framework/UIManager.h"
#include "ui/framework/UIPanel_Base.h"
#include "ui/framework/UISound.h"
#include "ui/settings/Restart.h"

namespace {

// Counts the frames of each second of game time, if the player wants it. It is a part of the HUD, and has no panel type.
class UIPanel_FPS final : public UIPanel_Base {
 public:
  static bool IsWanted() { return engine::Engine::Current().Get<engine::Preferences>().GetInt(kKey) == 1; }
  static void SetWanted(bool wanted) { engine::Engine::Current().Get<engine::Preferences>().SetInt(kKey, wanted); }

  void OnCreated() override {}  // not to be shown first
  void OnFrame() override {
    ++_frames;
    _seconds += engine().clock.frame_time;
    if (_seconds < 1) return;
    _label->SetText(IsWanted() ? std::to_string(_frames) : "");
    // What exceeds the second is dropped, not carried over: with frames of 0.3 s, the fourth ends
    // at 1.2 s and the label reads 4.
    _frames = 0;
    _seconds = 0;
  }

  FIELDS(UIPanel_Base, _label)

 private:
  static constexpr char kKey[] = "SHOW_FRAME_COUNT";

  Ref<Text> _label;
  int32_t _frames = 0;
  float _seconds = 0;
};
REGISTER_COMPONENT(UIPanel_FPS);

// How finely and how often the game is drawn. Another quality or font takes a new start.
class UIPanel_Quality final : public UIPanel_Base {
 public:
  using Quality = GameOption::GraphicQuality;

  void Show() override {
    UIPanel_Base::Show();
    const GameOption& options = GameOption::Instance();
    _old_quality = options._quality;
    // An unlisted rate becomes 30, so the search below finds a match. Otherwise it would give
    // index 3, past the three rates.
    if (std::ranges::count(kFrameRates, options._targetFrameRate) == 0) SetFrameRate(kFrameRates[0]);
    // These toggles must be in the order of the enum's values, and those below in the order of
    // kFrameRates: 45 gives index 1.
    _toggles[static_cast<size_t>(options._quality)]->SetOnSilently(true);
    _toggles_fps[static_cast<size_t>(std::ranges::find(kFrameRates, options._targetFrameRate) - kFrameRates)]
        ->SetOnSilently(true);
    _toggles_font[options._font_kr == 1]->SetOnSilently(true);
    _toggle_shake->SetOnSilently(options._shake_camera);
    _toggle_count->SetOnSilently(UIPanel_FPS::IsWanted());
  }

  void Hide() override {
    UIPanel_Base::Hide();
    GameOption::Instance().Save();
    const Quality quality = GameOption::Instance()._quality;
    // Compared with the quality at opening, so trying another and going back asks nothing. Without
    // a Show before it, value_or yields the present quality; the reset below keeps a second Hide
    // from asking again.
    if (_old_quality.value_or(quality) != quality) AskBeforeRestart(664 /* The village has to be redrawn */, RedrawAll);
    _old_quality.reset();
  }

  void OnClick_QualityFast() { SetQuality(Quality::Fastest); }
  void OnClick_QualitySimple() { SetQuality(Quality::Simple); }
  void OnClick_QualityGood() { SetQuality(Quality::Good); }
  void OnClick_QualityBeautiful() { SetQuality(Quality::Beautiful); }
  void OnClick_QualityFantastic() { SetQuality(Quality::Fantastic); }
  void OnClick_30Fps() { SetFrameRate(30); }
  void OnClick_45Fps() { SetFrameRate(45); }
  void OnClick_60Fps() { SetFrameRate(60); }
  void OnClick_FontCuty() { SetFont(0); }
  void OnClick_FontNormal() { SetFont(1); }
  void OnClick_ShakeCamera(bool shakes) { GameOption::Instance()._shake_camera = shakes; }
  void OnClick_CountFrames(bool counts) { UIPanel_FPS::SetWanted(counts); }

  void OnClick_Close() {
    PlayButtonSound();
    Hide();
  }

  FIELDS(UIPanel_Base, _toggles, _toggles_fps, _toggles_font, _toggle_shake, _toggle_count)

 private:
  static constexpr int32_t kFrameRates[] = {30, 45, 60};

  static void SetQuality(Quality quality) {
    PlayButtonSound();
    // Nothing is redrawn yet; Hide compares and asks.
    GameOption::Instance()._quality = quality;
  }

  void SetFrameRate(int32_t frames) {
    GameOption::Instance()._targetFrameRate = frames;
    // The timer takes the new rate at once, so this option needs no restart.
    engine().Get<engine::FrameTimer>().SetTarget(frames);
  }

  void SetFont(int32_t font_set) {
    const int32_t present = GameOption::Instance()._font_kr;
    if (present == font_set) return;
    _toggles_font[present == 1]->SetOnSilently(true);  // it stays if the player does
    // The font is written in the callback and not before, since Hide saves GameOption and would
    // otherwise store a font the player hadn't agreed to.
    LeaveRunThen([font_set] {
      GameOption::Instance()._font_kr = font_set;
      GameOption::Instance().Save();
      RestartFromLogo();
    });
  }

  // Pooled objects were made for the old quality.
  static void RedrawAll() {
    // A manager or the hero may not exist, so each is tested. Spawned figures go before the
    // resources are cleared, and the restart comes last.
    if (auto* monsters = MonsterManager::Instance()) monsters->DespawnAll();
    if (auto* party = NetPlayerManager::Instance()) party->DespawnAll();
    if (auto* others = SCNetPlayerManager::Instance()) others->DespawnAll();
    if (Player* hero = Player::Instance()) hero->ChangeStateWaiting();
    ResourceManager::Instance().Clear();
    RestartFromLogo();
  }

  std::vector<Ref<Toggle>> _toggles, _toggles_fps, _toggles_font;
  Ref<Toggle> _toggle_shake, _toggle_count;
  std::optional<Quality> _old_quality;  // while it shows
};
REGISTER_COMPONENT(UIPanel_Quality);
OPERATIONS(UIPanel_Quality, OnClick_QualityFast, OnClick_QualitySimple, OnClick_QualityGood, OnClick_QualityBeautiful,
           OnClick_QualityFantastic, OnClick_30Fps, OnClick_45Fps, OnClick_60Fps, OnClick_FontCuty, OnClick_FontNormal,
           OnClick_ShakeCamera, OnClick_CountFrames, OnClick_Close);

// Sets the brightness with the picture as preview. Moving the slider just shows the value; the
// option takes it from the slider on Hide, so closing keeps what is seen.
class UIPanel_AmbientColor final : public UIPanel_Base {
 public:
  void Show() override {
    SetBrightness(GameOption::Instance()._ambientLight);
    UIPanel_Base::Show();
  }

  void Hide() override {
    UIPanel_Base::Hide();
    GameOption::Instance()._ambientLight = _slider->Value();
    GameOption::Instance().Save();
  }

  void OnChangeSlider(float brightness) { Brightness::Show(brightness); }

  void OnClick_SetDefault() {
    PlayButtonSound();
    SetBrightness(Brightness::kUsual);
  }

  void OnBtnClose() {
    PlayButtonSound();
    Hide();
  }

  FIELDS(UIPanel_Base, _slider)

 private:
  void SetBrightness(float brightness) {
    _slider->SetValueSilently(brightness);
    // Reads the value back from the slider, so the picture matches the slider even where it limits
    // the value.
    OnChangeSlider(_slider->Value());
  }

  Ref<Slider> _slider;
};
REGISTER_COMPONENT(UIPanel_AmbientColor);
OPERATIONS(UIPanel_AmbientColor, OnChangeSlider, OnClick_SetDefault, OnBtnClose);

// A black screen for long automatic battles. Three quick taps take it away.
class UIPanel_AntiBurnInMode final : public UIPanel_Base {
 public:
  void Show() override {
    UIPanel_Base::Show();
    const bool fights_on = PlayerState_Auto::IsWanted();
    _text->SetText(TableManager::GetString(fights_on ? 248143 /* the hero fights on */ : 248188 /* it does not */));
    // Taps from the last showing must not count towards the three.
    _count = 0;
    _lastTime = 0;
    // A fade left from a showing less than six seconds ago would go on dimming the new text.
    KillTweens(*_text);
    _text->color = {};
    FadeTo(*_text, 0, 1).Delay(5).RealTime();
  }

  void OnClick() {
    PlayButtonSound();
    const double now = engine().clock.real_time;
    // std::exchange hands back the previous tap's time and stores this one. The limit holds
    // between neighbouring taps: 10.0, 10.5 and 11.2 count 1, 2, 3 and hide the screen, while
    // 10.0, 10.5 and 11.4 count 1, 2, 1.
    _count = now > std::exchange(_lastTime, now) + 0.8 ? 1 : _count + 1;
    if (_count >= 3) Hide();
  }

  void OnEnabled() override { ShowFrame(false); }
  void OnDisabled() override { ShowFrame(true); }  // also when the run ends behind it

  FIELDS(UIPanel_Base, _text)

 private:
  // That of a screen which is taller or wider than the game lies over all panels.
  static void ShowFrame(bool shown) {
    const UIManager* panels = UIManager::Instance();
    const UIPanel_Base* frame = panels ? panels->GetShowingPanel(EUIPanelType::Panel_LetterBox) : nullptr;
    // The frame is made transparent and not hidden, so that it still counts as showing and is
    // found again when this screen goes. Without a manager or a frame nothing happens.
    if (frame) frame->GetComponent<CanvasGroup>()->alpha = shown ? 1 : 0;
  }

  Ref<Text> _text;
  int32_t _count = 0;
  double _lastTime = 0;
};
REGISTER_COMPONENT(UIPanel_AntiBurnInMode);
OPERATIONS(UIPanel_AntiBurnInMode, OnClick);

}  // namespace
