/*
 * Turns both automatic potions on as soon as the panel opens, then lets the player adjust them
 * while time is paused. Show copies the stored options to the toggles without setting off their
 * handlers. Each handler then writes one option and saves it at once, so closing has nothing to
 * confirm. Hide gives back the pause that Show took.
 */
#include "core/GameOption.h"
#include "core/time/TimeScaler.h"
#include "game/hero/PlayerAutoOption.h"
#include "ui/framework/UIPanel_Base.h"
#include "ui/framework/UISound.h"

namespace {

// Switches the automatic potions on, and lets the player say when they are drunk. Time stands still meanwhile.
class UIPanel_AskEnableAutoPotion final : public UIPanel_Base {
 public:
  void Show() override {
    UIPanel_Base::Show();
    PlayerAutoOption& options = Options();
    // Both are on before the player touches anything, and they stay on if the panel is simply
    // closed.
    options._isAutoPotion_HP = options._isAutoPotion_MP = true;
    // Silently, because a change made here is not a press: the handlers would play the button
    // sound and save again.
    _toggle_AutoHP->SetOnSilently(true);
    _toggle_AutoMP->SetOnSilently(true);
    _toggle_AutoHP_PotionValue->SetOnSilently(options._isAutoPotion_HP_PotionValue);
    _toggle_AutoMP_PotionValue->SetOnSilently(options._isAutoPotion_MP_PotionValue);
    ShowThreshold(_toggle_AutoHP_Percent, options._autoPotion_HP_Percent);
    ShowThreshold(_toggle_AutoMP_Percent, options._autoPotion_MP_Percent);
    GameOption::Instance().Save();
    options.Save();
    // The pause is held under this panel's own name. Hide must resume under the same name for the
    // two to match, and both pass over a missing TimeScaler.
    if (TimeScaler* time = TimeScaler::Instance()) time->Pause(TimeScaler::EPauseOwnerType::AskEnableAutoPotion);
  }

  void Hide() override {
    UIPanel_Base::Hide();
    if (TimeScaler* time = TimeScaler::Instance()) time->Resume(TimeScaler::EPauseOwnerType::AskEnableAutoPotion);
  }

  // The toggle brings its new state along, and Choose gets the option itself by reference. The
  // other three switches work the same way.
  void OnBtnAutoPotion_HP(bool on) { Choose(Options()._isAutoPotion_HP, on); }
  void OnBtnAutoPotion_MP(bool on) { Choose(Options()._isAutoPotion_MP, on); }
  void OnBtnAutoPotion_HP_PotionValue(bool on) { Choose(Options()._isAutoPotion_HP_PotionValue, on); }
  void OnBtnAutoPotion_MP_PotionValue(bool on) { Choose(Options()._isAutoPotion_MP_PotionValue, on); }
  void OnBtnAutoPotion_HP_Percent(EAutoPercent percent) {
    // A toggle that goes off may report too. When the choice moves from the threshold at index 1
    // to that at 2, the call for 1 finds its toggle off and is dropped, and only 2 is stored.
    if (IsChosen(_toggle_AutoHP_Percent, percent)) Choose(Options()._autoPotion_HP_Percent, percent);
  }
  void OnBtnAutoPotion_MP_Percent(EAutoPercent percent) {
    if (IsChosen(_toggle_AutoMP_Percent, percent)) Choose(Options()._autoPotion_MP_Percent, percent);
  }

  void OnBtnClose() {
    PlayButtonSound();
    Hide();
  }

  FIELDS(UIPanel_Base, _toggle_AutoHP, _toggle_AutoHP_PotionValue, _toggle_AutoHP_Percent, _toggle_AutoMP,
         _toggle_AutoMP_PotionValue, _toggle_AutoMP_Percent)

 private:
  using Thresholds = std::vector<Ref<Toggle>>;  // by EAutoPercent

  static PlayerAutoOption& Options() { return PlayerAutoOption::Instance(); }

  // The value of the enum is the place in the list, so the order of the toggles in the layout must
  // follow EAutoPercent. A value outside the list lights no toggle, and a negative one turns into
  // a huge index and fails the same test.
  static void ShowThreshold(const Thresholds& toggles, EAutoPercent percent) {
    if (const auto index = static_cast<size_t>(percent); index < toggles.size()) toggles[index]->SetOnSilently(true);
  }
  static bool IsChosen(const Thresholds& toggles, EAutoPercent percent) {
    const auto index = static_cast<size_t>(percent);
    return index < toggles.size() && toggles[index]->IsOn();
  }
  template <class T>
  static void Choose(T& option, T value) {
    PlayButtonSound();
    option = value;
    Options().Save();
  }

  Ref<Toggle> _toggle_AutoHP, _toggle_AutoHP_PotionValue, _toggle_AutoMP, _toggle_AutoMP_PotionValue;
  Thresholds _toggle_AutoHP_Percent, _toggle_AutoMP_Percent;
};
REGISTER_COMPONENT(UIPanel_AskEnableAutoPotion);
OPERATIONS(UIPanel_AskEnableAutoPotion, OnBtnAutoPotion_HP, OnBtnAutoPotion_MP, OnBtnAutoPotion_HP_PotionValue,
           OnBtnAutoPotion_MP_PotionValue, OnBtnAutoPotion_HP_Percent, OnBtnAutoPotion_MP_Percent, OnBtnClose);

}  // namespace
