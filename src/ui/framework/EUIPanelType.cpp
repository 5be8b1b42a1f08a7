/*
 * Sorts panel types into three fixed lists and answers, through one shared search, whether a type
 * is in a given list. The lists do not exclude each other: Panel_Tutorial is both backdrop and
 * tutorial, while Panel_MessageBox is in none and gets false from all three questions. Nothing is
 * derived from a panel's name or number.
 */
#include "ui/framework/EUIPanelType.h"

using enum EUIPanelType;

namespace {

// A new panel does not count as full-screen until it is listed here. No entry is also a backdrop.
constexpr EUIPanelType kFullScreen[] = {
    Panel_EquipUpgrade, Panel_Reform, Panel_Disassemble, Panel_ItemProduct, Panel_SkillManage, Panel_Option,
    Panel_PlayerMailbox, Panel_Market, Panel_ItemInformation, Panel_HeroInfo, Panel_CashShop,
    Panel_Inventory_WithEquipment, Panel_Inventory_WithStore, Panel_MyDungeonList, Panel_QuestLog,
    Panel_Collection, Panel_AttendanceLoopReward, Panel_GlobalChat,
};

// None is listed too, so IsBackdrop(None) is true.
constexpr EUIPanelType kBackdrops[] = {
    None, Panel_Black, Panel_HUD, Panel_Dim, Panel_QuestGuide, Panel_Tutorial_3010_1, Panel_Tutorial_1010_1,
    Panel_Tutorial_1010_2, Panel_Tutorial_5003_1, Panel_Tutorial_5003_2, Panel_Tutorial_4020_1,
    Panel_Tutorial_4020_2, Panel_Tutorial_3080_1, Panel_Tutorial_AttDesc, Panel_Tutorial_UseSkill,
    Panel_Tutorial_Portal, Panel_Tutorial_Stat_1, Panel_Tutorial_Skill_1, Panel_Tutorial_Perk_1,
    Panel_Tutorial_PostBox_1, Panel_Tutorial_DoorInDungeon, Panel_Logo, Panel_Emoji, Panel_SimpleMsg,
    Panel_Fade, Panel_GMNotice, Panel_Tutorial_Stat_2, Panel_Tutorial_Perk_2, Panel_Tutorial_Skill_2,
    Panel_Tutorial_3010_2, Panel_Tutorial_3080_2, Panel_Tutorial_3080_3, Panel_Tutorial_1010_3,
    Panel_Tutorial_5003_3, Panel_Tutorial_5003_4, Panel_Tutorial_4020_3, Panel_Tutorial_4020_4,
    Panel_Tutorial_TrackingQuest_1, Panel_Tutorial_TrackingQuest_2, Panel_Tutorial_TrackingQuestDetail_1,
    Panel_Tutorial_TrackingQuestDetail_2, Panel_Tutorial_TrackingQuestDetail_3, Panel_PlayerProperty,
    Panel_Tutorial, Panel_HUDTop, Panel_Tutorial_3010_3, Panel_SmartTutorial, Panel_Wait, Panel_WaitGlobal,
    Panel_Cheater, Panel_LetterBox,
};

// Every entry is also in kBackdrops, so a new one has to go into both lists if it is to lie over
// the game. The name does not decide: Panel_SmartTutorial is a backdrop only.
constexpr EUIPanelType kTutorials[] = {
    Panel_Tutorial_3010_1, Panel_Tutorial_1010_1, Panel_Tutorial_1010_2, Panel_Tutorial_5003_1,
    Panel_Tutorial_5003_2, Panel_Tutorial_4020_1, Panel_Tutorial_4020_2, Panel_Tutorial_AttDesc,
    Panel_Tutorial_UseSkill, Panel_Tutorial_Portal, Panel_Tutorial_Stat_1, Panel_Tutorial_Skill_1,
    Panel_Tutorial_Perk_1, Panel_Tutorial_PostBox_1, Panel_Tutorial_DoorInDungeon, Panel_Tutorial_Stat_2,
    Panel_Tutorial_Perk_2, Panel_Tutorial_Skill_2, Panel_Tutorial_3010_2, Panel_Tutorial_1010_3,
    Panel_Tutorial_5003_3, Panel_Tutorial_5003_4, Panel_Tutorial_4020_3, Panel_Tutorial_4020_4,
    Panel_Tutorial_TrackingQuest_1, Panel_Tutorial_TrackingQuest_2, Panel_Tutorial_TrackingQuestDetail_1,
    Panel_Tutorial_TrackingQuestDetail_2, Panel_Tutorial_TrackingQuestDetail_3, Panel_Tutorial,
    Panel_Tutorial_3010_3,
};

// The span lets arrays of different lengths share one linear search; order and duplicates in them
// do not change the answer.
bool Has(std::span<const EUIPanelType> set, EUIPanelType type) {
  return std::find(set.begin(), set.end(), type) != set.end();
}

}  // namespace

bool IsFullScreen(EUIPanelType type) { return Has(kFullScreen, type); }
bool IsBackdrop(EUIPanelType type) { return Has(kBackdrops, type); }
bool IsTutorial(EUIPanelType type) { return Has(kTutorials, type); }
