/*
 * Lets the player set how the hero fights by himself and drinks potions, and saves each choice at
 * once. UIPanel_AutoPotions does the potion part for two panels that extend its Show. Showing
 * fills the toggles silently from the stored options, so that their handlers don't run; a click on
 * a potion toggle goes through Choose, which changes the option by reference and saves it. Potion
 * choices live in PlayerAutoOption, fighting and moving in GameOption, and automatic battle also
 * in the preferences.
 */
#include "ui/settings/BattleSettings.h"

#include "core/GameOption.h"
#include "engine/storage/Preferences.h"
#include "game/hero/PlayerAutoOption.h"
#include "ui/framework/Screens.h"
#include "ui/framework/UIPanel_Base.h"
#include "ui/framework/UISound.h"

void ChooseAutoBattle(bool on) {
  GameOption::Instance()._isAutoBattle = on;
  // Stored the other way round: switching automatic battle on writes 0, switching it off writes 1.
  engine::Engine::Current().Get<engine::Preferences>().SetInt("FIGHT_BY_HAND", !on);  // read at the next start
  GameOption::Instance().Save();
}

namespace {

// Lets the player say when potions are drunk. Time stands still meanwhile.
class UIPanel_AutoPotions : public UIPanel_Base {
 public:
  void Show() override {
    UIPanel_Base::Show();
    const PlayerAutoOption& options = Options();
    _toggle_AutoHP->SetOnSilently(options._isAutoPotion_HP);
    _toggle_AutoMP->SetOnSilently(options._isAutoPotion_MP);
    _toggle_AutoHP_PotionValue->SetOnSilently(options._isAutoPotion_HP_PotionValue);
    _toggle_AutoMP_PotionValue->SetOnSilently(options._isAutoPotion_MP_PotionValue);
    ShowThreshold(_toggle_AutoHP_Percent, options._autoPotion_HP_Percent);
    ShowThreshold(_toggle_AutoMP_Percent, options._autoPotion_MP_Percent);
  }

  void OnBtnAutoPotion_HP(bool on) { Choose(Options()._isAutoPotion_HP, on); }
  void OnBtnAutoPotion_MP(bool on) { Choose(Options()._isAutoPotion_MP, on); }
  // These two take no state and flip the stored option, so each change of the toggle must lead to
  // exactly one call.
  void OnBtnAutoPotion_HP_PotionValue() { Invert(Options()._isAutoPotion_HP_PotionValue); }
  void OnBtnAutoPotion_MP_PotionValue() { Invert(Options()._isAutoPotion_MP_PotionValue); }

  // These are also called for the toggle that goes off, and then change nothing.
  void OnBtnAutoPotion_HP_Percent(int32_t index) {
    ChooseThreshold(_toggle_AutoHP_Percent, index, Options()._autoPotion_HP_Percent);
  }
  void OnBtnAutoPotion_MP_Percent(int32_t index) {
    ChooseThreshold(_toggle_AutoMP_Percent, index, Options()._autoPotion_MP_Percent);
  }
  // What is stored is the position in the list, not the percentage: 60 percent is index 2.
  void OnBtnAutoPotion_HP_20_Percent() { OnBtnAutoPotion_HP_Percent(0); }
  void OnBtnAutoPotion_HP_40_Percent() { OnBtnAutoPotion_HP_Percent(1); }
  void OnBtnAutoPotion_HP_60_Percent() { OnBtnAutoPotion_HP_Percent(2); }
  void OnBtnAutoPotion_HP_80_Percent() { OnBtnAutoPotion_HP_Percent(3); }
  void OnBtnAutoPotion_MP_20_Percent() { OnBtnAutoPotion_MP_Percent(0); }
  void OnBtnAutoPotion_MP_40_Percent() { OnBtnAutoPotion_MP_Percent(1); }
  void OnBtnAutoPotion_MP_60_Percent() { OnBtnAutoPotion_MP_Percent(2); }
  void OnBtnAutoPotion_MP_80_Percent() { OnBtnAutoPotion_MP_Percent(3); }

  void OnBtnClose() {
    PlayButtonSound();
    Hide();
  }

  FIELDS(UIPanel_Base, _toggle_AutoHP, _toggle_AutoHP_PotionValue, _toggle_AutoHP_Percent, _toggle_AutoMP,
         _toggle_AutoMP_PotionValue, _toggle_AutoMP_Percent)

 protected:
  static PlayerAutoOption& Options() { return PlayerAutoOption::Instance(); }

 private:
  using Thresholds = std::vector<Ref<Toggle>>;  // in the order of the percentages

  // Switches on the toggle whose index is stored and the others off; a value outside the list
  // leaves them all off.
  static void ShowThreshold(const Thresholds& toggles, auto percent) {
    for (size_t i = 0; i < toggles.size(); ++i) toggles[i]->SetOnSilently(i == static_cast<size_t>(percent));
  }
  template <class Percent>
  static void ChooseThreshold(const Thresholds& toggles, int32_t index, Percent& option) {
    // Going from 40 to 60 percent can call this for index 1, now off, and for index 2, now on.
    // Just the second call passes, so the option isn't set back to the old threshold.
    if (index >= 0 && index < std::ssize(toggles) && toggles[index]->IsOn())
      Choose(option, static_cast<Percent>(index));
  }
  static void Invert(bool& option) { Choose(option, !option); }
  // Both parameters share T, so the value must have the option's exact type, hence the cast in
  // ChooseThreshold. The option has to be part of Options(), since that is what gets saved.
  template <class T>
  static void Choose(T& option, T value) {
    PlayButtonSound();
    option = value;
    Options().Save();
  }

  Ref<Toggle> _toggle_AutoHP, _toggle_AutoHP_PotionValue, _toggle_AutoMP, _toggle_AutoMP_PotionValue;
  Thresholds _toggle_AutoHP_Percent, _toggle_AutoMP_Percent;
};
OPERATIONS(UIPanel_AutoPotions, OnBtnAutoPotion_HP, OnBtnAutoPotion_MP, OnBtnAutoPotion_HP_PotionValue,
           OnBtnAutoPotion_MP_PotionValue, OnBtnAutoPotion_HP_20_Percent, OnBtnAutoPotion_HP_40_Percent,
           OnBtnAutoPotion_HP_60_Percent, OnBtnAutoPotion_HP_80_Percent, OnBtnAutoPotion_MP_20_Percent,
           OnBtnAutoPotion_MP_40_Percent, OnBtnAutoPotion_MP_60_Percent, OnBtnAutoPotion_MP_80_Percent, OnBtnClose);

// Switches the automatic potions on as it opens.
class UIPanel_AskEnableAutoPotion final : public UIPanel_AutoPotions {
 public:
  void Show() override {
    // Set before the base class reads the options, or the toggles would still show the old state.
    // Opening the panel is enough; closing it without a click keeps both on.
    Options()._isAutoPotion_HP = Options()._isAutoPotion_MP = true;
    GameOption::Instance().Save();
    Options().Save();
    UIPanel_AutoPotions::Show();
  }
};
REGISTER_COMPONENT(UIPanel_AskEnableAutoPotion);

// How the hero fights by itself.
class UIPanel_BattleSetting final : public UIPanel_AutoPotions {
 public:
  void Show() override {
    UIPanel_AutoPotions::Show();
    // Of the two move-attack toggles below, only the one in use is switched on, so the pair has to
    // exclude each other by itself.
    _toggle_AutoBattle->SetOnSilently(GameOption::Instance()._isAutoBattle);
    (GameOption::Instance()._isMoveAttack ? _toggle_PressAttack : _toggle_NonPressAttack)->SetOnSilently(true);
  }

  void OnBtnAutoBattle(bool on) {
    PlayButtonSound();
    ChooseAutoBattle(on);
    // ChooseAutoBattle has saved GameOption and the preference; PlayerAutoOption is a store of its
    // own.
    Options().Save();
  }

  void OnBtnMoveAttack(bool attacks_while_moving) {
    PlayButtonSound();
    GameOption::Instance()._isMoveAttack = attacks_while_moving;
    GameOption::Instance().Save();
  }
  void OnBtnMoveAttack_NonPressAttack() { OnBtnMoveAttack(false); }
  void OnBtnMoveAttack_PressAttack() { OnBtnMoveAttack(true); }

  // What the hero does by itself, skill by skill.
  void OnBtnAutoPlay() {
    PlayButtonSound();
    OpenPanel(EUIPanelType::Panel_PlayerAutoSkill);
  }

  // The fight goes on behind it, so no other settings come back.
  void OnBtnBlackPanel() {
    PlayButtonSound();
    // Has to be set up before Hide, so that it is in place when the panel closes.
    AfterClose([] { OpenPanel(EUIPanelType::Panel_AntiBurnInMode); });
    Hide();
  }

  FIELDS(UIPanel_AutoPotions, _toggle_AutoBattle, _toggle_NonPressAttack, _toggle_PressAttack)

 private:
  Ref<Toggle> _toggle_AutoBattle, _toggle_NonPressAttack, _toggle_PressAttack;
};
REGISTER_COMPONENT(UIPanel_BattleSetting);
OPERATIONS(UIPanel_BattleSetting, OnBtnAutoBattle, OnBtnMoveAttack_NonPressAttack, OnBtnMoveAttack_PressAttack,
           OnBtnAutoPlay, OnBtnBlackPanel);

}  // namespace
