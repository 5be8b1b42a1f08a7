/*
 * Holds the helpers that the states of a run share: reaching the run, the hero and the screens,
 * leaving for the village, reporting to the server and showing what a report has brought. Answers
 * that come by callback are turned into jobs, so that a state can simply await them. Nothing is
 * stored here; the helpers work on the game's single instances and on the hero's record, which
 * must be there before they are called.
 */
#include "game/dungeon/states/DungeonState.h"

#include "app/scenes/SceneController.h"
#include "app/sound/GameSoundManager.h"
#include "core/Analytics.h"
#include "core/EditorDebug.h"
#include "data/GlobalData.h"
#include "data/PlayedHero.h"
#include "data/tables/TableManager.h"
#include "engine/core/Finisher.h"
#include "game/commands/adventures/StageCommands.h"
#include "game/hero/Player.h"
#include "game/items/inventory/Inventory.h"
#include "game/monsters/MonsterManager.h"
#include "game/realtime/QvClient.h"
#include "net/http/WebClient.h"
#include "records/Account.h"
#include "records/Database.h"
#include "records/Player.h"
#include "records/Stage.h"
#include "ui/framework/UIManager.h"
#include "ui/hero/UIPanel_PlayerProperty.h"
#include "ui/hud/UIPanel_HUD.h"

using namespace engine;

DungeonInfo& DungeonState::Run() { return DungeonInfo::Instance(); }

Player& DungeonState::Me() { return *Ref(Player::Instance()); }

UIManager& DungeonState::UI() { return *Ref(UIManager::Instance()); }

void DungeonState::StopMusic(float seconds) {
  GameSoundManager::Instance().StopAllMusic(seconds);
  GameSoundManager::Instance().Init();
}

void DungeonState::GoToVillage() { SceneController::LoadScene("WorldRegion"); }

// Needs both a realtime client and a field run, so a state may call it on its way out of any
// stage. The others are told before the channel is left.
void DungeonState::LeaveField() {
  QvClient* realtime = QvClient::Instance();
  if (!realtime || Run()._dungeonEndType != EDungeonEndType::Endress) return;
  realtime->PlayerEvent_FieldLeave();
  realtime->FieldChannel_Leave();
}

void DungeonState::LeaveWithMessage(int32_t text_key) {
  UI().ShowMessageBox(TableManager::GetString(text_key), EMessageBoxType::OK, [](bool) { GoToVillage(); });
}

// The job returned and the one held by the callback are the same, so pressing a button ends the
// wait of whoever awaits it. CoReport passes false the first time and true from then on: the way
// to the village is offered only once a second report has failed too.
Job<bool> DungeonState::AskWhetherToReportAgain(bool may_leave) {
  EditorDebug::Log("NO RESULT");
  Job<bool> answer;
  const auto hear = [answer](bool tries_again) mutable {
    // The change of scene is asked for before the waiting state hears the answer; CoReport then
    // ends with null.
    if (!tries_again) GoToVillage();
    answer.Finish(tries_again);
  };
  UI().ShowMessageBox(TableManager::GetString(260100 /* The result got lost on its way. Is the disk full? */),
                      may_leave ? EMessageBoxType::ConfirmCancel : EMessageBoxType::OK, hear,
                      TableManager::GetString(247043 /* Try again */),
                      TableManager::GetString(247015 /* To the village */));
  return answer;
}

// Without a current stage the run is left untouched, since Init is not reached.
bool DungeonState::TakeCurrentStage(bool useInstantPet) {
  const auto& stage = TheHero().current_stage;
  return stage && Run().Init(*stage, false, useInstantPet);
}

Job<> DungeonState::AllRequestsDone() {
  Job<> done;
  WebClient::Instance().WaitForTaskAllDone(Finisher(done));
  return done;
}

// Sends only the uids of the killed, in three lists: normal, elite and boss. The monster manager
// must still exist. A run entered as a party goes to a command of its own, with the same
// arguments.
Job<std::shared_ptr<DBGame_DungeonClear_Result>> DungeonState::ReportClear(bool is_show_loading) {
  const auto uids = [](const std::vector<MonsterManager::KillInfo>& kills) {
    WebClientController::MonsterUids all;
    for (const auto& kill : kills) all.push_back(kill._uid);
    return all;
  };
  const MonsterManager& monsters = *MonsterManager::Instance();
  const auto report = Run()._isPartyEnterd ? WebClientController::Party_ClearStage : WebClientController::ClearStage;
  Job<std::shared_ptr<DBGame_DungeonClear_Result>> result;
  report(uids(monsters.pKillInfos_Nor()), uids(monsters.pKillInfos_Elite()), uids(monsters.pKillInfos_Boss()),
         Into(result), is_show_loading);
  return result;
}

// Call it after the record has taken in the report, because the old gold is found by subtraction:
// with 1500 now and 200 won, the count runs from 1300 to 1500. Cash is shown with no change.
void DungeonState::ShowGains(const DBGame_DungeonClear_Result& result) {
  const auto& account = GlobalData::Instance()._database->account;
  const int64_t gold_before = TheHero().gold - result.gold;
  UIPanel_PlayerProperty::ShowAllChangeAmount(TheHero().stat->exp, result.exp, account ? account->Cash() : 0, 0,
                                              gold_before, result.gold);
  ObserverSystem::Handler::Broadcast(ObserverSystem::Msg::OnChangedPlayerExp());
}

// Compares the level with the one in the backup of the stats; without a backup there is nothing to
// celebrate. It doesn't touch the backup, so a second call before that changes would celebrate
// again.
bool DungeonState::ShowLevelUp() {
  using ObserverSystem::Msg::OnHUDNotice;
  const DBGame_tb_player& record = TheHero();
  if (!record.backupdata_stat || record.backupdata_stat->level == record.stat->level) return false;
  Analytics::LogEvent("level_up", {{"level", record.stat->level}});
  Me().ShowEffectWithoutReturn(prefab::Effect_Levelup, ECharBoneType::Head_Top, true);
  GameSoundManager::Instance().PlaySFXWithTableNoTask(sound::UI_StageResult_LevelUp);
  ObserverSystem::Handler::Broadcast(OnHUDNotice(OnHUDNotice::Information));
  ObserverSystem::Handler::Broadcast(OnHUDNotice(OnHUDNotice::Skill));
  ObserverSystem::Handler::Broadcast(ObserverSystem::Msg::OnPlayerLevelUp());
  return true;
}

// The way home is hidden throughout the tutorial, and each of the four other items appears once
// its own lesson is completed. Without a HUD nothing happens.
void DungeonState::ShowMenuOfTutorial() {
  using Item = UIPanel_HUD::EHudMenuItem;
  constexpr std::pair<ETutorialMission, Item> kLessons[] = {{ETutorialMission::PlayerStat, Item::HeroInformation},
                                                            {ETutorialMission::SkillAndPerk, Item::Skill},
                                                            {ETutorialMission::ItemEquip_Ring, Item::Inventory},
                                                            {ETutorialMission::CashShop, Item::Shop}};
  UIPanel_HUD* hud = UIPanel_HUD::_Instance();
  if (!hud) return;
  hud->UpdateHudMenuByTutorialStep();
  hud->ShowHudMenuItem(Item::BattleHome, false);
  for (const auto& [mission, item] : kLessons)
    if (TheHero().IsTutorialCompleted(mission)) hud->ShowHudMenuItem(item, true);
}

// Clears the loot list and the gold counter of the run, not the gold that the hero owns.
void DungeonState::BeginAfresh() {
  Inventory::Instance().pBooties().clear();
  Inventory::Instance().getGoldInDungeon = 0;
}
