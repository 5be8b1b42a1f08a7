/*
 * Fills the switches of automatic play from the stored choices and writes clicks back to them.
 * Show runs FillToggles and then ShowSkillIcons; a click goes through OnToggleAuto or
 * ChoosePercent, which change the choice and call Save. Derived classes say through Choices whose
 * choices these are, so both directions work on the same object. The flag _isInitializing keeps
 * the filling from being taken for clicks.
 */
#include "ui/hero/pets/UIPanel_AutoChoices.h"

#include "game/combat/skills/SkillManager.h"
#include "ui/hero/HeroScreens.h"
#include "ui/hero/skills/SkillViews.h"

using namespace HeroScreens;

OPERATIONS(UIPanel_AutoChoices, OnBtnClose, OnBtnChange, OnToggleAuto_Dungeon, OnToggleAuto_Field,
           OnBtnAutoFood_HP_Percent, OnBtnAutoFood_MP_Percent);

void UIPanel_AutoChoices::Show() {
  UIPanel_Base::Show();
  FillToggles();
  ShowSkillIcons();
}

void UIPanel_AutoChoices::OnBtnClose(bool isSound) {
  if (isSound) PlayButtonSound();
  Hide();
}

void UIPanel_AutoChoices::OnBtnChange() {
  PlayButtonSound();
  OpenPanel(EUIPanelType::Panel_PlayerPetChange);
}

// Pairs the toggles of a type with its choice. Both members are references, so writing to
// choice[side] changes the stored options themselves.
UIPanel_AutoChoices::Switch UIPanel_AutoChoices::SwitchOf(ESkillType type) {
  AutoChoices& choices = Choices();
  // The order is that of ESkillType, whose value is the index: AutoSkill_1 is 2 and gives the
  // third entry.
  const Switch switches[] = {
      {_toggle_autoGet, choices._autoGetDropItem}, {_toggle_autoFood, choices._autoFood},
      {_toggle_autoSkill_1, choices._autoSkill_1}, {_toggle_autoSkill_2, choices._autoSkill_2},
      {_toggle_autoSkill_3, choices._autoSkill_3}, {_toggle_autoSkill_4, choices._autoSkill_4},
      {_toggle_autoSkill_5, choices._autoSkill_5},
  };
  return switches[static_cast<size_t>(type)];
}

void UIPanel_AutoChoices::FillToggles() {
  // A stored percent without a toggle of its own marks nothing.
  const auto mark = [](const Toggles& toggles, EAutoPercent percent) {
    if (static_cast<size_t>(percent) < toggles.size()) toggles[static_cast<size_t>(percent)]->SetOn(true);
  };
  // While this is set the handlers return at once, so SetOn here neither plays a sound, saves nor
  // announces.
  _isInitializing = true;
  for (int32_t type = 0; type <= static_cast<int32_t>(ESkillType::AutoSkill_5); ++type) {
    const auto [toggles, choice] = SwitchOf(static_cast<ESkillType>(type));
    for (size_t side = 0; side < choice.size(); ++side) toggles.at(side)->SetOn(choice[side]);
  }
  mark(_toggle_AutoFood_Hp_Percent, Choices()._autoFood_HP_Percent);
  mark(_toggle_AutoFood_Mp_Percent, Choices()._autoFood_MP_Percent);
  _isInitializing = false;
}

void UIPanel_AutoChoices::ShowSkillIcons() {
  // They stand for empty buttons.
  static constexpr texture kIcon_Bf_AutoSkill[] = {texture{242001}, texture{242002}, texture{242003}, texture{242004},
                                                   texture{242005}};
  if (!PlayedSkills()) return;
  const auto& quicks = PlayedSkills()->pQuicks();
  for (size_t i = 0; i < std::min(quicks.size(), _skillIcons.size()); ++i) {
    if (const auto* skill = RowOfSkill(quicks[i]->_linkedSlot)) {
      SetIcon(*_skillIcons[i], skill->_icon);
    } else if (i < std::size(kIcon_Bf_AutoSkill)) {
      // A button without a skill gets the picture of its place; beyond the fifth it keeps what it
      // shows.
      SetIcon(*_skillIcons[i], kIcon_Bf_AutoSkill[i]);
    }
  }
}

void UIPanel_AutoChoices::OnToggleAuto(ESkillType type, size_t side) {
  if (_isInitializing) return;
  PlayButtonSound();
  const auto [toggles, choice] = SwitchOf(type);
  choice[side] = toggles[side]->IsOn();
  Save();
  Announce();
}

void UIPanel_AutoChoices::ChoosePercent(const Toggles& toggles, EAutoPercent percent, EAutoPercent& choice) {
  if (_isInitializing) return;
  PlayButtonSound();
  const auto place = static_cast<size_t>(percent);
  // Only a toggle that is on counts, so one being switched off does not change the choice.
  if (place >= toggles.size() || !toggles[place]->IsOn()) return;
  choice = percent;
  Save();
}

void UIPanel_AutoChoices::OnBtnAutoFood_HP_Percent(EAutoPercent percent) {
  ChoosePercent(_toggle_AutoFood_Hp_Percent, percent, Choices()._autoFood_HP_Percent);
}

void UIPanel_AutoChoices::OnBtnAutoFood_MP_Percent(EAutoPercent percent) {
  ChoosePercent(_toggle_AutoFood_Mp_Percent, percent, Choices()._autoFood_MP_Percent);
}

namespace {

// What the hero does by itself.
class UIPanel_PlayerAutoSkill final : public UIPanel_AutoChoices {
  AutoChoices& Choices() override { return PlayerAutoOption::Instance(); }
  void Save() override { PlayerAutoOption::Instance().Save(); }
  void Announce() override { ObserverSystem::Handler::Broadcast(ObserverSystem::Msg::OnChangedAutoOption()); }
};

}  // namespace

REGISTER_COMPONENT(UIPanel_PlayerAutoSkill);
