#include "Sample.h"
#include "ui/tutorial/steps/UIPanel_Tutorial_3080_3.h"

using enum EUIPanelType;

// Shows a guide, and takes one of its steps.
template <class Guide>
static Sample::Show AtStep(EUIPanelType type, void (Guide::*step)()) {
  return [=](UIManager& ui) {
    ui.ShowPanel(type);
    (Get<Guide>(ui, type).*step)();
  };
}

static const Sample lessons[] = {
    {"Panel_Tutorial", "do village\ncellar\nsee asleep, or dead\ntap _gbjTalkDim"},
    {"Panel_Tutorial_Skill_1", "do village\nopen Panel_Tutorial_Skill_1\nwait 1"},
    {"Panel_Tutorial_Skill_2", "do village\ntap Button Skill\nopen Panel_Tutorial_Skill_2"},
    {"Panel_Tutorial_Perk_1", "do village\nopen Panel_Tutorial_Perk_1"},
    {"Panel_Tutorial_Perk_2", "do village\ntap Button Skill\nopen Panel_Tutorial_Perk_2\ntap TabPerks"},
    {"Panel_Tutorial_Stat_2", "do hero-sheet\nopen Panel_Tutorial_Stat_2\ntap TabDetail"},
    {"Panel_Tutorial_PostBox_1", "do village\nopen Panel_Tutorial_PostBox_1"},
    {"Panel_Tutorial_PostBox_2", "do village\ntap Btn_MailBox\nopen Panel_Tutorial_PostBox_2"},
    {"Panel_Tutorial_TrackingQuest_2", "do village\ntap Btn_Quest\nopen Panel_Tutorial_TrackingQuest_2"},
    {"Panel_Tutorial_UseSkill", "do village\nenter 101\nrun Game\nopen Panel_Tutorial_UseSkill\nsee is a skill"},
    {"Panel_Tutorial_1010_1", "do village", AtStep(Panel_Tutorial_1010_1, &UIPanel_Tutorial_1010_1::ShowGoToInnDoor)},
    {"Panel_Tutorial_5003_2", "do village", AtStep(Panel_Tutorial_5003_2, &UIPanel_Tutorial_5003_2::ShowGoToWitchcraft)},
    {"Panel_Tutorial_3010_2", "do village\nuse Merchant\ndo menu", AtStep(Panel_Tutorial_3010_2, &UIPanel_Tutorial_3010_2::ShowGoToShop)},
    {"Panel_Tutorial_3080_3", "do village\ngive 11000 1\nbench Panel_EquipUpgrade\nbag-of 11000\nopen Panel_Tutorial_3080_3"},
};
