#include "ui/stages/entry/StageEntry.h"

#include "app/AppInitializer.h"
#include "app/scenes/SceneController.h"
#include "core/GameOption.h"
#include "core/Messages.h"
#include "data/GlobalData.h"
#include "data/records/RecordReader.h"
#include "data/tables/TableManager.h"
#include "engine/value/Json.h"
#include "game/commands/ItemCommands.h"
#include "game/dungeon/DungeonInfo.h"
#include "game/items/Inventory.h"
#include "game/items/ItemTool.h"
#include "net/http/WebClient.h"
#include "records/Account.h"
#include "records/Database.h"
#include "records/Player.h"
#include "ui/framework/UIManager.h"
#include "ui/hero/UIPanel_PlayerProperty.h"
#include "ui/stages/results/UIPanel_MopupClear.h"

namespace StageEntry {

using StageRules::SelectedHero;
using StageRules::Stage;

static void SignOut() {
  const auto leave = [](bool) {
    AppInitializer::Instance().LogoutProcess();
    SceneController::LoadScene("Logo");
  };
  UIManager::Instance()->ShowMessageBox(TableManager::GetString(168 /* The way is blocked. */), EMessageBoxType::OK, leave);
}

static Task<> CoGoToDungeon(Ref<UIManager> ui) {
  constexpr size_t kInstantPet = 4;
  ui->ShowWaitGlobal(true);
  ui->FadeOut(1);
  Job<> all_sent, reloaded;
  WebClient::Instance().WaitForTaskAllDone([all_sent]() mutable { all_sent.Finish(); });
  co_await all_sent;
  WebClientController::Item_GetPlayerInventory([reloaded](bool) mutable { reloaded.Finish(); });
  co_await reloaded;
  const auto& run = SelectedHero().current_stage;
  const bool is_known =
      run && DungeonInfo::Instance().Init(*run, false, GameOption::Instance().last_dungeon_boost[kInstantPet]);
  SceneController::LoadScene(is_known ? "Dungeon" : "WorldRegion");
}

void GoToDungeon() { UIManager::Instance()->StartRoutine(CoGoToDungeon(UIManager::Instance())); }

void Enter(const Stage& stage, WebClientController::Boosts boosts, std::function<void()> stayed) {
  const auto answered = [stayed = std::move(stayed)](WebClientRespose answer) {
    if (answer == WebClientRespose::Success) return GoToDungeon();
    if (answer == WebClientRespose::NoDungeonData) return SignOut();
    if (stayed) stayed();
  };
  WebClientController::EnterStage(stage._dungeon_id, stage._stage_no, boosts, Bind(UIManager::Instance(), answered));
}

// ---- Mopping up ----

static MopupGains ReadGains(const engine::ValueMap& reply) {
  constexpr int32_t kGold = 1;
  MopupGains gains;
  RecordReader{reply}("exp", gains.exp);
  const auto items = engine::ReadJson(TextOf(reply, "items"));
  if (!items || !items->List()) return gains;
  for (const engine::Value& item : *items->List()) {
    if (!item.Map()) continue;
    MopupGains::Item found;
    RecordReader read(*item.Map());
    read("id", found.id);
    read("count", found.count);
    if (found.id == kGold)
      gains.gold += found.count;
    else
      gains.items.push_back(found);
  }
  return gains;
}

static Task<> CoShowGains(Ref<UIManager> ui, int32_t stage_key, MopupGains gains) {
  DBGame_tb_player& hero = SelectedHero();
  const int64_t soul_stones = GlobalData::Instance()._database->account->Cash();
  UIPanel_PlayerProperty::ShowAllChangeAmount(hero.stat->exp, 0, soul_stones, 0, hero.gold, gains.gold);
  hero.AddGold(gains.gold);
  const auto result = co_await ui->GetPanel<UIPanel_MopupClear>(EUIPanelType::Panel_MopupClear);
  if (!result) co_return;
  result->Init(std::move(gains), *Table_Stage_Stage::GetItem(stage_key));
  result->Show();
}

bool MopUp(const Stage& stage, int32_t tickets, std::function<void()> done) {
  constexpr int32_t kRoomForLoot = 18;
  const auto is_free = [](const auto& slot) { return !slot->_itemInfo; };
  if (std::ranges::count_if(Inventory::Instance()._inven_slots, is_free) < kRoomForLoot) {
    UIManager::PopupMessageBox(TableManager::GetString(3162 /* Your bags are too full */));
    return false;
  }
  const auto answered = [&stage, done = std::move(done)](WebClientRespose answer, const engine::ValueMap* reply) {
    if (answer == WebClientRespose::Success && reply)
      UIManager::Instance()->StartRoutine(CoShowGains(UIManager::Instance(), stage._key, ReadGains(*reply)));
    done();
    ObserverSystem::Handler::Broadcast(ObserverSystem::Msg::OnStageRefresh(stage._dungeon_id, stage._stage_no));
  };
  UIManager::Instance()->ShowWait(true);
  WebClientController::MopupStage(stage._dungeon_id, stage._stage_no, tickets, Bind(UIManager::Instance(), answered),
                                  true, false);
  return true;
}

}  // namespace StageEntry
