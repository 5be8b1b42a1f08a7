#pragma once
#include "game/hero/PlayerAutoOption.h"
#include "ui/framework/UIPanel_Base.h"

// A window with the switches of automatic play: those of the hero, or those of its pet. Every change is saved at once.
// Layouts have the switches as the widget <AutoSwitches>.
class UIPanel_AutoChoices : public UIPanel_Base {
 public:
  enum class ESkillType : int32_t {
    AutoGetDropItem,
    AutoFood,
    AutoSkill_1,
    AutoSkill_2,
    AutoSkill_3,
    AutoSkill_4,
    AutoSkill_5
  };

  void Show() override;
  void OnBtnClose(bool isSound = true);
  // Opens the choice of pets.
  void OnBtnChange();

  // Each takes over what its toggle says.
  void OnToggleAuto_Dungeon(ESkillType type) { OnToggleAuto(type, 0); }
  void OnToggleAuto_Field(ESkillType type) { OnToggleAuto(type, 1); }
  void OnBtnAutoFood_HP_Percent(EAutoPercent percent);
  void OnBtnAutoFood_MP_Percent(EAutoPercent percent);

  FIELDS(UIPanel_Base, _toggle_autoGet, _toggle_autoFood, _toggle_autoSkill_1, _toggle_autoSkill_2, _toggle_autoSkill_3,
         _toggle_autoSkill_4, _toggle_autoSkill_5, _toggle_AutoFood_Hp_Percent, _toggle_AutoFood_Mp_Percent,
         _skillIcons)

 protected:
  virtual AutoChoices& Choices() = 0;
  virtual void Save() = 0;
  // Tells the game that a switch has changed.
  virtual void Announce() = 0;

 private:
  using Toggles = std::vector<Ref<Toggle>>;
  struct Switch {
    Toggles& toggles;
    AutoChoices::Switch& choice;
  };
  Switch SwitchOf(ESkillType type);
  void OnToggleAuto(ESkillType type, size_t side);
  void ChoosePercent(const Toggles& toggles, EAutoPercent percent, EAutoPercent& choice);
  void FillToggles();
  void ShowSkillIcons();

  // Pairs: in dungeons, in fields.
  Toggles _toggle_autoGet, _toggle_autoFood, _toggle_autoSkill_1, _toggle_autoSkill_2, _toggle_autoSkill_3,
      _toggle_autoSkill_4, _toggle_autoSkill_5;
  Toggles _toggle_AutoFood_Hp_Percent, _toggle_AutoFood_Mp_Percent;
  std::vector<Ref<Image>> _skillIcons;
  bool _isInitializing = false;
};
