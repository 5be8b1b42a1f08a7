// What the buttons of the HUD's menu open.
#include "app/scenes/Scenes.h"
#include "app/sound/GameSoundManager.h"
#include "core/GameOption.h"
#include "data/GlobalData.h"
#include "data/PlayedHero.h"
#include "data/lookups/MapObjects.h"
#include "data/tables/TableManager.h"
#include "engine/storage/Preferences.h"
#include "engine/tween/Animator.h"
#include "engine/window/Input.h"
#include "game/commands/account/CharacterCommands.h"
#include "game/dungeon/DungeonInfo.h"
#include "game/hero/Player.h"
#include "game/tutorial/TutorialManager.h"
#include "game/village/RegionManager.h"
#include "game/village/WorldManager.h"
#include "records/Player.h"
#include "ui/framework/Screens.h"
#include "ui/framework/UIManager.h"
#include "ui/framework/UISound.h"
#include "ui/hero/sheet/UIPanel_HeroInformation.h"
#include "ui/hud/UIPanel_HUD.h"
#include "ui/hud/controls/UIHUD_QuickSlots.h"
#include "ui/items/UIPanel_CollectItem.h"
#include "ui/quests/UIPanel_QuestLog.h"
#include "ui/settings/UIPanel_ChangeLocation.h"
#include "ui/settings/UIPanel_Option.h"
#include "ui/shop/UIPanel_CashShop.h"
#include "ui/tutorial/UIPanel_SmartTutorial.h"

using enum EUIPanelType;
using ObserverSystem::Handler;
namespace Msg = ObserverSystem::Msg;

OPERATIONS(UIPanel_HUD, OnBtnOpenOptionWindow, OnClick_QuestWindow, Click_OpenQuestLog, Click_Chat, Click_Emoji,
           Click_Inventory, Click_PlayerInformation, Click_PlayerSkill, Click_PlayerMailBox, Click_Location,
           Click_Portal, Click_BattleSetting, Click_OpenCashShop, Click_OpenCashShop_Soul, Click_OpenCashShop_Gold,
           OnBtnOpenAttendanceReward, OnBtnOpenAttendanceRewardLoop, OnBtnOpenAttendanceEvent, OnBtnOpenRoulette,
           OnClick_Event, OnClick_Pass, OnBtnCollection, OnBtnExitTutorial, OnClick_NewQuest, OnClick_CloseLogBig,
           OnClick_Town, DropDownOnOff, HideTown, OnBtnTownNpc);

namespace {

// The same text serves two refusals: RefusesTownMenu puts it in a box, OnBtnTownNpc tells it as a
// line.
constexpr int32_t kOnlyInTheVillage = 3168;

// The id counts only while a dungeon scene runs, and the scene alone is not enough, since other
// dungeons run in it too.
bool InTutorialDungeon() {
  return Scene_Base::Is<Scene_Dungeon>() && DungeonInfo::Instance()._dungeonID == DungeonInfo::kTutorialDungeon;
}
// The lesson has a scene of its own and a dungeon. Chat, emoji and collection ask for the dungeon
// alone, so they stay open in Scene_Tutorial.
bool InAnyTutorial() { return Scene_Base::Is<Scene_Tutorial>() || InTutorialDungeon(); }

// Both tell the player a text if `refused` holds, and give that back.
bool RefuseWithBox(bool refused, int32_t text) {
  if (refused) TellInBox(text);
  return refused;
}
bool RefuseWithLine(bool refused, int32_t text) {
  if (refused) Tell(text);
  return refused;
}

}  // namespace

// The click sounds even while the HUD is locked; only the answer tells whether to go on. Where a
// handler asks this first, a locked button gives no refusal text. Where it asks last, the refusal
// comes even under the lock, and without this sound.
bool UIPanel_HUD::Pressed() const {
  PlayButtonSound();
  return !_lock_controller;
}

// ---- Screens ----

void UIPanel_HUD::OnBtnOpenOptionWindow() {
  // Pressed is passed over here, so the settings open under _lock_controller as well.
  PlayButtonSound();
  if (RefuseWithBox(InAnyTutorial(), 690 /* The settings can wait */)) return;
  // Read before the next line puts the notice out; the panel's callback gets this copy and so
  // still knows what was lit.
  const bool has_friend_news = NoticeFlag(Badge::Setting);  // nothing else lights it
  SetNotice(Badge::Setting, false);
  OpenPanel<UIPanel_Option>(Panel_Option, [has_friend_news](UIPanel_Option& options) {
    if (has_friend_news) options.ShowFriendNews();
  });
}

void UIPanel_HUD::OnClick_QuestWindow() {
  // Under the lock the && ends the test early, so no box appears.
  if (Pressed() && !RefuseWithBox(InAnyTutorial(), 691 /* a quest log after the lesson */)) OpenPanel(Panel_QuestLog);
}

void UIPanel_HUD::Click_OpenQuestLog() {
  if (!Pressed()) return;
  // Set before the panel opens, so that the log finds it there. OnClick_QuestWindow leaves the
  // value as it is.
  UIPanel_QuestLog::startup_questtype = EDailyQuestType::All;
  OpenPanel(Panel_QuestLog);
}

void UIPanel_HUD::Click_Chat() {
  // The refusal stands first: in the tutorial dungeon the box comes even when the HUD is locked.
  if (!RefuseWithBox(InTutorialDungeon(), 3196 /* no chat in the lesson */) && Pressed()) OpenPanel(Panel_GlobalChat);
}

void UIPanel_HUD::Click_Emoji() {
  if (!RefuseWithBox(InTutorialDungeon(), 3197 /* no faces in the lesson */) && Pressed()) OpenPanel(Panel_Emoji);
}

void UIPanel_HUD::Click_Inventory() {
  // The notice below goes out only when the bags really open; a refused press in a duel leaves it
  // lit.
  if (!Pressed() || RefuseWithLine(Scene_Base::Is<Scene_FriendlyPVP>(), 692 /* no bags in a duel */)) return;
  SetNotice(Badge::Inventory, false);
  OpenPanel(Panel_Inventory_WithEquipment);
}

void UIPanel_HUD::Click_PlayerInformation() {
  if (!Pressed() || RefuseWithLine(Scene_Base::Is<Scene_FriendlyPVP>(), 693 /* no sheet in a duel */)) return;
  SetNotice(Badge::Information, false);
  ShowHeroInformation();
}

// Opens the sheet for the player's own hero without asking about lock, sound, scene or badge.
// Click_PlayerInformation settles those before it calls this.
void UIPanel_HUD::ShowHeroInformation() {
  OpenPanel<UIPanel_HeroInformation>(Panel_HeroInfo, [](auto& sheet) { sheet.Init(Player::Instance()); });
}

void UIPanel_HUD::Click_PlayerSkill() {
  if (!Pressed() || RefuseWithLine(Scene_Base::Is<Scene_FriendlyPVP>(), 694 /* no skills to change in a duel */))
    return;
  SetNotice(Badge::Skill, false);
  OpenPanel(Panel_SkillManage);
}

void UIPanel_HUD::Click_PlayerMailBox() {
  // The lock is read directly instead of through Pressed, so no click is played here, and a locked
  // HUD shows no box either.
  if (_lock_controller || RefuseWithBox(InAnyTutorial(), 695 /* Your mailbox is in the village. */)) return;
  SetNotice(Badge::Mail, false);
  OpenPanel(Panel_PlayerMailbox);
}

void UIPanel_HUD::Click_Location() {
  // Channels can be changed in a village and on a field stage. In a dungeon both tests fail, the
  // flag is true and text 696 is told.
  const bool has_no_channel = !IsInVillage() && !Scene_Base::Is<Scene_FieldStage>();
  if (!Pressed() || RefuseWithLine(has_no_channel, 696 /* You can't change channels here. */)) return;
  OpenPanel<UIPanel_ChangeLocation>(Panel_ChangeLocation, [](auto& channels) {
    // The panel only hands back the chosen name; the change itself is left to whoever listens for
    // OnChangeChannel.
    channels.eventchangeLocation = [](const std::string& name) { Handler::Broadcast(Msg::OnChangeChannel(name)); };
  });
}

void UIPanel_HUD::Click_Portal() {
  if (!Pressed()) return;
  // In a village the portal leads to the choice of a dungeon, with an empty callback as nothing
  // has to follow its closing. Elsewhere the press is only broadcast.
  IsInVillage() ? SelectDungeon({}) : Handler::Broadcast(Msg::OnBtn_Portal());
}

void UIPanel_HUD::Click_BattleSetting() {
  if (!Pressed()) return;
  auto& preferences = engine().Get<engine::Preferences>();
  // Written at every press, not just the first, and saved before the panel opens.
  preferences.SetInt("SHOWN_BATTLE_SETTING", 1);
  preferences.Save();
  OpenPanel(Panel_BattleSetting);
}

void UIPanel_HUD::Click_OpenCashShop() {
  if (!Pressed()) return;
  OpenPanel(Panel_CashShop);
  SetNotice(Badge::BonusCash, false);
}

void UIPanel_HUD::Click_OpenCashShop_Soul() {
  if (!Pressed()) return;
  // The callback turns the shop to its page, so this button and the gold one share a panel with
  // Click_OpenCashShop and differ only in where it starts.
  OpenPanel<UIPanel_CashShop>(Panel_CashShop, [](auto& shop) { shop.GoToSoul(); });
  SetNotice(Badge::BonusCash, false);
}

// Unlike the other two ways into the shop, this one leaves the BonusCash badge as it is.
void UIPanel_HUD::Click_OpenCashShop_Gold() {
  if (Pressed()) OpenPanel<UIPanel_CashShop>(Panel_CashShop, [](auto& shop) { shop.GoToGold(); });
}

void UIPanel_HUD::OnBtnOpenAttendanceReward() {
  if (Pressed()) OpenPanel(Panel_AttendanceReward);
}

void UIPanel_HUD::OnBtnOpenAttendanceRewardLoop() {
  if (!Pressed()) return;
  // The badge's object is switched off directly, as in OnClick_Event, and not through SetNotice.
  BadgeObject(Badge::DailyCheck).SetActive(false);
  OpenPanel(Panel_AttendanceLoopReward);
}

void UIPanel_HUD::OnBtnOpenAttendanceEvent() {
  if (Pressed()) OpenPanel(Panel_AttendanceEvent);
}

void UIPanel_HUD::OnBtnOpenRoulette() {
  if (Pressed()) OpenPanel(Panel_Roulette);
}

void UIPanel_HUD::OnClick_Event() {
  if (!Pressed()) return;
  BadgeObject(Badge::GlobalEvent).SetActive(false);
  OpenPanel(Panel_GlobalEvent);
}

void UIPanel_HUD::OnClick_Pass() {
  if (Pressed()) OpenPanel(Panel_Pass);
}

void UIPanel_HUD::OnBtnCollection() {
  if (RefuseWithBox(InTutorialDungeon(), 3195 /* Your collection has to wait */) || !Pressed()) return;
  // The book is given a way back to CheckCollection on this HUD, which runs whenever it calls
  // eventRefreshNoti. The badge goes out right away and does not wait for that.
  OpenPanel<UIPanel_CollectItem>(Panel_Collection, [refresh = Bind(this, &UIPanel_HUD::CheckCollection)](auto& book) {
    book.eventRefreshNoti = refresh;
  });
  SetNotice(Badge::Collection, false);
}

// Leaving takes two answers: the player confirms, then TutorialComplete calls back. The callback
// ignores its bool, so the lesson ends whichever value comes. TutorialManager is looked up only at
// that moment, because the lesson may be gone by then.
void UIPanel_HUD::OnBtnExitTutorial() {
  PlayButtonSound();
  const auto leave = [](bool) {
    if (TutorialManager* lesson = TutorialManager::Instance()) lesson->Exit();
  };
  UIManager::PopupMessageBox(TableManager::GetString(697 /* Skip the lesson? */), EMessageBoxType::ConfirmCancel,
                             [leave](bool confirmed) {
                               if (confirmed) WebClientController::TutorialComplete(leave);
                             });
}

// The music changes and the button disappears before the quest is looked up, so both happen even
// if _new_quest has no row in the table. Only with a row is the guide shown and then started on
// the quest.
void UIPanel_HUD::OnClick_NewQuest() {
  GameSoundManager::Instance().PlayMusic(sound::BGM_Worldmap);
  _go_quest_new->SetActive(false);
  const auto* quest = Table_NpcQuest::GetItem(_new_quest);
  if (!quest) return;
  UsePanel<UIPanel_SmartTutorial>(Panel_SmartTutorial, [quest](auto& guide) {
    guide.Show();
    guide.ClickQuestTrackingStart(quest);
  });
}

void UIPanel_HUD::OnClick_CloseLogBig() { engine().Get<engine::Input>().text_line.Close(); }

// ---- The short cuts to the people of the village ----

namespace {

// The position of a row is its key: row n describes button n of _town_button_array and is what
// OnBtnTownNpc finds under index n. Move or insert rows only together with the buttons, and keep
// at least as many rows as buttons, since ShowNpcButtonByTown reads a row for each button.
struct TownNpc {
  int32_t region;
  EMapObjectType npc;
  int32_t trade;  // a text
};
// Rows 0 to 5 are Wickhollow, 6 to 10 Coalhearth and 11 to 14 Greenmantle.
constexpr TownNpc kTownNpcs[] = {
    {WorldManager::kWickhollow, EMapObjectType::Alchemist, 243009 /* Alchemy */},
    {WorldManager::kWickhollow, EMapObjectType::InnHost, 234544 /* Inn */},
    {WorldManager::kWickhollow, EMapObjectType::Vagabond, 234545 /* A new start */},
    {WorldManager::kWickhollow, EMapObjectType::Witchcraft, 234501 /* Skills */},
    {WorldManager::kWickhollow, EMapObjectType::BlackSmith, 234546 /* Smithy */},
    {WorldManager::kWickhollow, EMapObjectType::Merchant, 243017 /* Shop */},
    {WorldManager::kCoalhearth, EMapObjectType::Npc_Dwarf_scholar, 234547 /* Books */},
    {WorldManager::kCoalhearth, EMapObjectType::Npc_Dwarf_barhostess, 243018 /* Kitchen */},
    {WorldManager::kCoalhearth, EMapObjectType::Npc_Dwarf_Robot, 243027 /* Travel */},
    {WorldManager::kCoalhearth, EMapObjectType::Npc_Dwarf_Markers, 234548 /* Runes */},
    {WorldManager::kCoalhearth, EMapObjectType::Npc_Dwarf_VillageHead, 234549 /* Warehouse */},
    {WorldManager::kGreenmantle, EMapObjectType::Npc_Grinery_Alchemistgirl, 244063 /* Herb Lore */},
    {WorldManager::kGreenmantle, EMapObjectType::Npc_Grinery_Medicinalherb, 243014 /* Exchange */},
    {WorldManager::kGreenmantle, EMapObjectType::Npc_Grinery_Rookiesoldier, 243008 /* Potions */},
    {WorldManager::kGreenmantle, EMapObjectType::Npc_Grinery_VillageHead, 234544 /* Inn */},
};

// A missing hero counts as one who has not finished the lessons. The || stops at the first
// refusal, so one press never brings two boxes.
bool RefusesTownMenu() {
  auto* hero = HeroOrNull();
  return RefuseWithBox(!hero || !hero->tutorial_complete, 715 /* After the lessons */) ||
         RefuseWithBox(!IsInVillage(), kOnlyInTheVillage);
}

}  // namespace

void UIPanel_HUD::ShowNpcButtonByTown() {
  const int32_t region = TheHero().region;
  for (size_t i = 0; i < _town_button_array.size(); ++i) {
    SceneObject& button = *_town_button_array[i];
    // In a village the buttons of that region stay on: in Coalhearth 6 to 10. Outside the villages
    // only button 0 is left. Hidden buttons get their texts as well.
    button.SetActive(WorldManager::IsVillage(region) ? kTownNpcs[i].region == region : i == 0);
    button.GetComponentInChildren<Text>(true)->SetText(engine::Format("{0}\n<size=15><color=#DCC094>{1}</color></size>",
                                                                      NpcName(kTownNpcs[i].npc),
                                                                      TableManager::GetString(kTownNpcs[i].trade)));
  }
}

void UIPanel_HUD::OnClick_Town() {
  // The animator's own flag is the only record of whether the list is open, so each toggle reads
  // it back and flips it.
  if (!RefusesTownMenu() && Pressed()) townAni->SetBool("OpenTown", !townAni->GetBool("OpenTown"));
}

// Flips the list after a delay of 0.1, reading the flag when the call runs and not when it is
// asked for. It skips Pressed, so neither the sound nor the lock plays a part.
void UIPanel_HUD::DropDownOnOff() {
  if (!RefusesTownMenu())
    CallLater("town", 0.1, [this] { townAni->SetBool("OpenTown", !townAni->GetBool("OpenTown")); });
}

void UIPanel_HUD::HideTown() { townAni->SetBool("OpenTown", false); }

// One press closes one thing: an open picker goes first and leaves the town list alone. The list's
// flag is read before HideTown clears it, so the result is true only if something was closed.
Task<bool> UIPanel_HUD::HideByBackButton() {
  if (object().GetComponentInChildren<UIHUD_QuickSlots>(true)->ClosePicker()) co_return true;
  const bool is_open = townAni->GetBool("OpenTown");
  HideTown();
  co_return is_open;
}

void UIPanel_HUD::OnBtnTownNpc(int32_t index) {
  // Outside a village the text comes even under the lock. A locked HUD or an index outside the
  // table, such as -1 or 15, is passed over in silence.
  if (!IsInVillage()) return Tell(kOnlyInTheVillage);
  if (_lock_controller || index < 0 || index >= std::ssize(kTownNpcs)) return;
  if (RegionManager* village = RegionManager::Instance()) village->ShowNpcDialog(kTownNpcs[index].npc);
}

// Without a RegionManager nothing opens, and eventHide is not called from here.
void UIPanel_HUD::SelectDungeon(std::function<void()> eventHide) {
  if (RegionManager* village = RegionManager::Instance()) village->SelectDungeon(std::move(eventHide));
}
