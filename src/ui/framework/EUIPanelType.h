/*
 * Gives each panel one value that serves as both number and name. The number is its place in the
 * list, counted from 0 without gaps, since no enumerator sets its own. The name is what
 * PanelTemplates::TryGetPrefab uses to look up the layout, so renaming an enumerator also changes
 * which layout is found. The functions below the enum sort the types into groups, and a new panel
 * answers false to them until it is put in the lists behind them.
 */
#pragma once

// Every panel of the game, in the order in which they cover each other. The layout content/ui/panels/NAME.xml
// makes the panel of that name. Saved data and the server know some by number: new ones come last.
enum class EUIPanelType : int32_t {
  // None is 0, so a value-initialised variable means no panel, and the panels themselves start
  // with Panel_Black at 1.
  None, Panel_Black, Panel_HUD, Panel_InfiniteDungeonClear, Panel_MatchingCancel, Panel_Dim, Panel_QuestGuide,
  Panel_HUDUserPositionsMinimap, Panel_InnHost, Panel_Tutorial_3010_1, Panel_Tutorial_1010_1,
  Panel_Tutorial_1010_2, Panel_Tutorial_5003_1, Panel_Tutorial_5003_2, Panel_Tutorial_4020_1,
  Panel_Tutorial_4020_2, Panel_Tutorial_3080_1, Panel_Tutorial_AttDesc, Panel_Tutorial_UseSkill,
  Panel_Tutorial_Portal, Panel_Tutorial_Stat_1, Panel_Tutorial_Skill_1, Panel_Tutorial_Perk_1,
  Panel_Tutorial_PostBox_1, Panel_Tutorial_DoorInDungeon, Panel_Logo, Panel_Emoji, Panel_BattleSetting,
  // NpcMenu has no Panel_ in front, and neither has the layout looked up for it, since the name is
  // used whole. Spellings such as Panel_MatchingConfrim count in the same way.
  Panel_PlayerRevive, Panel_PlayerReviveWithReward, NpcMenu, Panel_MatchingConfrim, Panel_SimpleMsg, Panel_Fade,
  Panel_DungeonClear, Panel_StageFailed, Panel_MyDungeonList, Panel_QuestProbe, Panel_PartyJoin,
  Panel_MonsterInformation, Panel_Inventory_WithEquipment, Panel_Reform, Panel_Disassemble, Panel_PotionProduct,
  Panel_ProductExchange, Panel_ProductAlchemy, Panel_EquipFix, Panel_EquipUnseal, Panel_EquipEngraveRunes,
  Panel_Smith, Panel_EquipUpgrade, Panel_EquipGradeUp, Panel_ItemProduct, Panel_EquipAlchemy,
  Panel_EquipCombine, Panel_MakeRedSoul, Panel_SkillManage, Panel_SkillManage_Skill_Detail,
  Panel_SkillManage_Perk_Detail, Panel_Collection, Panel_InfiniteDungeonResult, Panel_AskEnableAutoPotion,
  Panel_MatchingNotice, Panel_Loading, Panel_Login, Panel_SelectServer, Panel_AgreementBox, Panel_NoticeBox,
  Panel_ItemListBox, Panel_TimeOver, Panel_PlayerSelect, Panel_PlayerBuild, Panel_PlayerCustomizing,
  Panel_GMNotice, Panel_GuideMission, Panel_PlayerBuildDetail, Panel_PlayerDelete, Panel_Rank, Panel_HeroInfo,
  Panel_PlayerPet, Panel_PlayerPetChange, Panel_ChangeName, Panel_Tutorial_Stat_2, Panel_Tutorial_Perk_2,
  Panel_Tutorial_Skill_2, Panel_PlayerAutoSkill, Panel_AttendanceReward, Panel_AttendanceLoopReward,
  Panel_AttendanceEvent, Panel_OfflineReward, Panel_Bard, Panel_ItemMerchant, Panel_Alchemist, Panel_Witchcraft,
  Panel_Vagabond, Panel_Tailor, Panel_Tailor_Normal, Panel_Coffin, Panel_Goddess_Statue, Panel_Tomb,
  // Panel_Market is 100. A panel put in anywhere before it would make it 101, and a stored 100
  // would then mean the newcomer or a neighbour.
  Panel_Market, Panel_DungeonNpc_GoblinShop, Panel_Dwarf_Makers, Panel_Dwarf_PubHost, Panel_Dwarf_Scholar,
  Panel_Dwarf_Robot, Panel_Dwarf_VillageExtra1, Panel_Dwarf_VillageExtra2, Panel_Dwarf_VillageExtra3,
  Panel_Dwarf_PubExtra1, Panel_Dwarf_PubExtra2, Panel_Dwarf_PubExtra3, Panel_Dwarf_PubExtra4,
  Panel_Dwarf_PubExtra5, Panel_Dwarf_VillageHead, Panel_Grinery_Medicinalherb, Panel_Grinery_Alchemistgirl,
  Panel_Grinery_Rookiesoldier, Panel_Grinery_VillageHead, Panel_SnowMan, Panel_Knight, Panel_Tutorial_3010_2,
  Panel_Tutorial_3080_2, Panel_Tutorial_3080_3, Panel_Tutorial_1010_3, Panel_Tutorial_5003_3,
  Panel_Tutorial_5003_4, Panel_Tutorial_4020_3, Panel_Tutorial_4020_4, Panel_Inventory_WithStore,
  Panel_Inventory_WithHouseBookcase, Panel_Inventory_WithHouseDecocase, Panel_Warehouse_Put,
  Panel_Warehouse_Get, Panel_ItemTrade, Panel_QuestLog, Panel_TodayQuestComplete, Panel_SetBoostItemCount,
  Panel_MegaPhone, Panel_Roulette, Panel_Tutorial_TrackingQuest_1, Panel_Tutorial_TrackingQuest_2,
  Panel_Tutorial_TrackingQuestDetail_1, Panel_Tutorial_TrackingQuestDetail_2,
  Panel_Tutorial_TrackingQuestDetail_3, Panel_NpcQuestReward, Panel_PopupProducts, Panel_Guild,
  Panel_AskRewardWithAds, Panel_PlayerSkin, Panel_PlayerProperty, Panel_StageClear, Panel_Tutorial,
  Panel_GlobalChat, Panel_Prologue, Panel_Maintenance, Panel_AskEnterBossRush, Panel_AskEnterStage,
  Panel_RaidLobby, Panel_RaidReward, Panel_PVPLobby, Panel_MopupDungeon, Panel_MopupClear, Panel_FieldCount,
  Panel_PlayerLevelUp, Panel_NetPlayerInformation, Panel_CashShop, Panel_CashShopItem_PurchasedResult,
  Panel_HUDTop, Panel_ItemInformation, Panel_ItemDropStage, Panel_Tutorial_3010_3, Panel_SkinItemPopup,
  Panel_CashItemDuration, Panel_UsingBox, Panel_Banner, Panel_AskPetBuy, Panel_Pass, Panel_GlobalEvent,
  Panel_PVPCharacterSelect, Panel_LockPattern, Panel_Review, Panel_SetItemInfo, Panel_Option, Panel_Coupon,
  Panel_InvateFriend, Panel_AmbientColor, Panel_ChangeLocation, Panel_PlayerFriend, Panel_PlayerMailbox,
  Panel_SettingNotification, Panel_Quality, Panel_Tutorial_PostBox_2, Panel_PVPNormalReward, Panel_RankReward,
  Panel_AntiBurnInMode, Panel_AskEscape, Panel_MessageBox, Panel_SmartTutorial, Panel_TutorialComplete,
  // A new panel goes after Panel_LetterBox and gets 205; the assertion below still holds then.
  Panel_ContentsInformation, Panel_Wait, Panel_WaitGlobal, Panel_Cheater, Panel_LetterBox,
};
// Stops the build when a panel is added or removed above Panel_LetterBox, as the last number then
// shifts. Two panels that trade places leave it at 204, so their order has to be watched by hand.
static_assert(static_cast<int32_t>(EUIPanelType::Panel_LetterBox) == 204);

// Covers the whole screen: while one of them is open, the HUD is off.
bool IsFullScreen(EUIPanelType type);
// Lies over the game without stopping it: hints, badges, curtains.
bool IsBackdrop(EUIPanelType type);
// True just for the types listed for it, not for every name with Tutorial in it:
// Panel_Tutorial_PostBox_2 gives false.
bool IsTutorial(EUIPanelType type);
