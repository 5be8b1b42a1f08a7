/*
 * Registers a picture for each tutorial guide, in two tables of samples. Those in the first are
 * reached by their way alone, a list of steps walked in a running game. Those in the second also
 * need a method of the guide called once the way has ended, and AtStep makes the function that
 * does so. It shows the panel first and calls the method on it afterwards, so the way must already
 * have brought the game to the place that the guide points at.
 */
#include "Sample.h"
#include "ui/tutorial/steps/UIPanel_Tutorial_3080_3.h"

using enum EUIPanelType;

// Shows a guide, and takes one of its steps.
template <class Guide>
static Sample::Show AtStep(EUIPanelType type, void (Guide::*step)()) {
  // Guide is deduced from the method, and a pointer to an inherited method has the type of the
  // class that declares it. So Get may be asked for a shared base such as QuestMenuGuide, and the
  // type has to say which panel is meant. Both are captured by value, as the function runs long
  // after AtStep has returned.
  return [=](UIManager& ui) {
    ui.ShowPanel(type);
    (Get<Guide>(ui, type).*step)();
  };
}

// The order within a way matters: for Panel_Tutorial_Perk_2 the guide is opened before TabPerks is
// tapped, so it is there to see the tap. In Panel_Tutorial_TrackingQuestDetail_2 the literal is
// split inside a step, and the space that ends one piece makes "tap Btn_Quest" of the two.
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
    {"Panel_Tutorial_Stat_1", "do village\nopen Panel_Tutorial_Stat_1"},
    {"Panel_Tutorial_TrackingQuest_1", "do village\nopen Panel_Tutorial_TrackingQuest_1"},
    {"Panel_Tutorial_TrackingQuestDetail_1", "do village\nopen Panel_Tutorial_TrackingQuestDetail_1"},
    {"Panel_Tutorial_TrackingQuestDetail_2",
     "do village\nquest-anew 4050\nopen Panel_Vagabond\ntap Paying the Toll\ndo take-quest\ndo leave\ntap "
     "Btn_Quest\npanel Panel_QuestLog\n"
     "open Panel_Tutorial_TrackingQuestDetail_2"},
    {"Panel_Tutorial_DoorInDungeon",
     "do gate\nplain-hero knight 10\nrestart\ndo village\nenter 101\nrun Game\nopen Panel_Tutorial_DoorInDungeon"},
    {"Panel_Tutorial_Portal",
     "do village\nenter 101\nrun Game\nopen Panel_Tutorial_Portal\npatience 120\nsee Tap to finish"},
    {"Panel_Tutorial_3080_3",
     "do village\ngive 11000 1\nbench Panel_EquipUpgrade\nbag-of 11000\nopen Panel_Tutorial_3080_3"},
};

// ---- Guides whose caller takes the steps ----

static constexpr char kInTheInn[] = "do village\nuse Inn\nroom 1";

// Each row names its panel twice, as the picture's name and as the type given to AtStep, and the
// two must agree. InnDoorGuide and QuestMenuGuide serve several panels, so their methods alone
// would not tell which one to show. The rows that start inside the inn share kInTheInn, and a
// change to it moves them together.
static const Sample guides[] = {
    {"Panel_Tutorial_1010_1", "do village", AtStep(Panel_Tutorial_1010_1, &UIPanel_Tutorial_1010_1::ShowGoToInnDoor)},
    {"Panel_Tutorial_1010_2", kInTheInn, AtStep(Panel_Tutorial_1010_2, &UIPanel_Tutorial_1010_2::ShowGoToInnHost)},
    {"Panel_Tutorial_1010_3", "do village\nopen Panel_InnHost\ndo menu",
     AtStep(Panel_Tutorial_1010_3, &QuestMenuGuide::ShowGoToQuestMenu)},
    {"Panel_Tutorial_3010_1", "do village", AtStep(Panel_Tutorial_3010_1, &UIPanel_Tutorial_3010_1::ShowGoToMerchant)},
    {"Panel_Tutorial_3010_2", "do village\nuse Merchant\ndo menu",
     AtStep(Panel_Tutorial_3010_2, &UIPanel_Tutorial_3010_2::ShowGoToShop)},
    {"Panel_Tutorial_3010_3", "do village\nstore\ntap _store_slots/Item_1001\npanel Panel_ItemInformation",
     AtStep(Panel_Tutorial_3010_3, &UIPanel_Tutorial_3010_3::ShowGoToInvenBuy)},
    {"Panel_Tutorial_3080_1", "do village", AtStep(Panel_Tutorial_3080_1, &UIPanel_Tutorial_3080_1::ShowGoToSmith)},
    {"Panel_Tutorial_3080_2", "do village\nuse Smithy\ndo menu",
     AtStep(Panel_Tutorial_3080_2, &UIPanel_Tutorial_3080_2::ShowGoToReinforce)},
    {"Panel_Tutorial_4020_1", kInTheInn, AtStep(Panel_Tutorial_4020_1, &InnDoorGuide::ShowGoToInnDoorOut)},
    {"Panel_Tutorial_4020_2", "do village", AtStep(Panel_Tutorial_4020_2, &UIPanel_Tutorial_4020_2::ShowGoToVagabond)},
    {"Panel_Tutorial_4020_3", "do village\nuse Vagabond",
     AtStep(Panel_Tutorial_4020_3, &QuestMenuGuide::ShowGoToQuestComplete)},
    {"Panel_Tutorial_4020_4", "do village\nuse Vagabond\ndo menu",
     AtStep(Panel_Tutorial_4020_4, &UIPanel_Tutorial_4020_4::ShowGoToDungeon)},
    {"Panel_Tutorial_5003_1", kInTheInn, AtStep(Panel_Tutorial_5003_1, &InnDoorGuide::ShowGoToInnDoorOut)},
    {"Panel_Tutorial_5003_2", "do village",
     AtStep(Panel_Tutorial_5003_2, &UIPanel_Tutorial_5003_2::ShowGoToWitchcraft)},
    {"Panel_Tutorial_5003_3",
     "do village\nquest-anew 4390\nopen Panel_InnHost\ntap Taller than Yesterday\ndo take-quest",
     AtStep(Panel_Tutorial_5003_3, &QuestMenuGuide::ShowGoToQuestReward)},
    {"Panel_Tutorial_5003_4", "do village\nuse Witchcraft\ndo menu\ntap LearnASkill",
     AtStep(Panel_Tutorial_5003_4, &UIPanel_Tutorial_5003_4::ShowGoToLearn_2)},
};
