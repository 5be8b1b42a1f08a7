/*
 * Takes the hero into a stage, or has the server sweep one without entering, with a single request
 * at a time for both. Request resets the field rounds, sends the command for a boss rush or an
 * ordinary stage, and on success saves the boosts and leaves for the dungeon; other answers go to
 * Stay. Outside a village the way there first waits for open requests and reloads the bags. MopUp
 * checks the clear and the free places, then turns the reply into gains for a result panel.
 */
#include "ui/stages/entry/StageEntry.h"

#include "app/scenes/SceneController.h"
#include "core/GameOption.h"
#include "core/Messages.h"
#include "data/GlobalData.h"
#include "data/PlayedHero.h"
#include "data/lookups/Items.h"
#include "data/records/RecordReader.h"
#include "data/tables/TableManager.h"
#include "engine/core/Finisher.h"
#include "engine/value/Json.h"
#include "game/commands/items/ItemCommands.h"
#include "game/dungeon/DungeonInfo.h"
#include "game/items/ItemTool.h"
#include "game/items/inventory/Inventory.h"
#include "game/village/RegionManager.h"
#include "net/http/WebClient.h"
#include "records/Account.h"
#include "records/Database.h"
#include "records/Item.h"
#include "records/Player.h"
#include "ui/framework/Screens.h"
#include "ui/framework/UIManager.h"
#include "ui/hero/UIPanel_PlayerProperty.h"
#include "ui/stages/results/UIPanel_MopupClear.h"

namespace StageEntry {

using StageRules::Stage;

// On a slow line a second tap would cost a second entry, or another ticket. So one request runs at a time: whoever
// answers it holds this, and lets go of it first.
static std::weak_ptr<const int> g_request;

// Gives null while another request is held. g_request is a weak pointer, so the token lives only
// as long as the callbacks that hold it; if they are dropped unanswered, the next request can
// begin.
static std::shared_ptr<const int> BeginRequest() {
  std::shared_ptr<const int> request;
  if (g_request.expired()) g_request = request = std::make_shared<const int>();
  return request;
}

static bool HasInstantPet() {
  constexpr size_t kInstantPet = 4;
  return GameOption::Instance().last_dungeon_boost[kInstantPet];
}

Task<> CoPackBags(engine::Unowned) {
  Job<> all_sent, reloaded;
  WebClient::Instance().WaitForTaskAllDone(engine::Finisher(all_sent));
  // Inventory asked for before the earlier requests end could lack the changes they make.
  co_await all_sent;
  WebClientController::Item_GetPlayerInventory(engine::Finisher(reloaded));
  co_await reloaded;
}

static Task<> CoGoToDungeon(Ref<UIManager> ui) {
  ui->ShowWaitGlobal(true);
  ui->FadeOut(1);
  co_await CoPackBags({});
  // Read only after the wait. Without a current stage, or if Init fails, the world region is
  // loaded instead of the dungeon.
  const auto& run = TheHero().current_stage;
  SceneController::LoadScene(run && DungeonInfo::Instance().Init(*run, false, HasInstantPet()) ? "Dungeon"
                                                                                               : "WorldRegion");
}

void GoToDungeon() {
  if (RegionManager* village = RegionManager::Instance()) return village->GoToDungeon(false, HasInstantPet());
  UIManager::Instance()->StartRoutine(CoGoToDungeon(UIManager::Instance()));
}

static void Stay(WebClientRespose answer, bool is_boss_rush) {
  // A screen that has asked to be opened again after the stage is not.
  GameOption::Instance()._show_force_panel_on_regionstate_play = {};
  GameOption::Instance()._show_worldmap_item = GameOption::EWorldMapItems::None;
  // These two answers open no box and leave the wait sign as it is; only the saved panel and map
  // item have been cleared.
  if (answer == WebClientRespose::Postponed || answer == WebClientRespose::NotAvailable) return;
  UIManager::Instance()->ShowWaitGlobal(false);
  if (is_boss_rush) return TellInBox(318 /* You can't go in there right now */);
  // The button pressed makes no difference: the box's callback logs out either way.
  UIManager::PopupMessageBox(TableManager::GetString(168 /* The way is blocked. */), EMessageBoxType::OK,
                             [](bool) { RegionManager::LogOut(); });
}

void Request(int32_t dungeon_id, int32_t stage_no, WebClientController::Boosts boosts,
             WebClientController::EntryCallback answered) {
  const auto request = BeginRequest();
  // Nothing is sent while another request is out. The caller hears Postponed at once, so a screen
  // that has locked itself can unlock again.
  if (!request) return answered ? answered(WebClientRespose::Postponed) : void();
  const auto* dungeon = Table_Stage_Dungeon::GetItem(dungeon_id);
  const bool is_boss_rush = dungeon && dungeon->_type == EDungeonType::BossRush;
  DungeonInfo::Instance().InitFieldRound(DungeonInfo::FieldRoundMax);
  // `held` keeps the token alive for as long as this callback exists.
  const auto go_on = Bind(UIManager::Instance(), [=, held = request](WebClientRespose answer) {
    // Let go before `answered` runs, so that the callback can begin a request of its own.
    g_request.reset();
    if (answered) answered(answer);
    if (answer != WebClientRespose::Success) return Stay(answer, is_boss_rush);
    // Stored before GoToDungeon, which reads them through HasInstantPet.
    GameOption::Instance().last_dungeon_boost = boosts;
    GoToDungeon();
  });
  is_boss_rush ? WebClientController::EnterBossRushStage(go_on)
               : WebClientController::EnterStage(dungeon_id, stage_no, boosts, go_on);
}

void Enter(const Stage& stage, WebClientController::Boosts boosts, std::function<void()> stayed) {
  // `stayed` runs on whatever is not Success, including the immediate Postponed.
  Request(stage._dungeon_id, stage._stage_no, boosts, [stayed = std::move(stayed)](WebClientRespose answer) {
    if (answer != WebClientRespose::Success && stayed) stayed();
  });
}

// ---- Mopping up ----

static MopupGains ReadGains(const engine::ValueMap& reply) {
  MopupGains gains;
  RecordReader{reply}("exp", gains.amount_exp);
  // The items come as JSON text inside the reply. If it does not parse or is no list, the gains
  // hold just the experience.
  const auto items = engine::ReadJson(TextOf(reply, "items"));
  if (!items || !items->List()) return gains;
  for (const engine::Value& item : *items->List()) {
    if (!item.Map()) continue;
    const auto slot = std::make_shared<Slot_Reward>();
    int32_t id = 0, vested = 0;
    std::shared_ptr<DBGame_tb_item_option> options;
    RecordReader read(*item.Map());
    read("id", id);
    read("count", slot->_item_count);
    read("vested", vested);
    read("options", options);
    slot->_vested = vested != 0;
    // Gold is summed instead of getting a slot: entries of 300 and 200 make 500. An item that
    // CreateItem cannot make is left out.
    if (id == ItemId::kGold)
      gains.amount_gold += slot->_item_count;
    else if ((slot->_itemInfo = ItemTool::CreateItem(id, options)))
      gains.slots.push_back(slot);
  }
  return gains;
}

static Task<> CoShowGains(Ref<UIManager> ui, int32_t stage_key, MopupGains gains) {
  DBGame_tb_player& hero = TheHero();
  const int64_t soul_stones = GlobalData::Instance()._database->account->Cash();
  // Has to come before AddGold, as it takes the old gold and the gain separately: 1000 and 500,
  // where afterwards it would get 1500 and 500.
  UIPanel_PlayerProperty::ShowAllChangeAmount(hero.stat->exp, 0, soul_stones, 0, hero.gold, gains.amount_gold);
  hero.AddGold(gains.amount_gold);
  const auto result = co_await ui->GetPanel<UIPanel_MopupClear>(EUIPanelType::Panel_MopupClear);
  if (!result) co_return;
  result->Init(std::move(gains), *Table_Stage_Stage::GetItem(stage_key));
  result->Show();
}

// On false `done` will not run, so the caller has to restore its own state. That happens for a
// stage not yet cleared, for too few free places and while another request is out.
bool MopUp(const Stage& stage, int32_t tickets, std::function<void()> done) {
  if (!StageRules::HasClear(stage._dungeon_id, stage._stage_no)) {
    Tell(3177 /* Clear this stage first. */);
    return false;
  }
  constexpr int32_t kRoomForLoot = 18;
  const auto is_free = [](const auto& slot) { return !slot->_itemInfo; };
  // Counts the slots without an item: 17 are refused, 18 are enough.
  const auto room = std::ranges::count_if(Inventory::Instance().pInvenSlots(), is_free);
  if (room < kRoomForLoot) {
    TellInBox(247083 /* A sweep needs {0} free places */, kRoomForLoot, room);
    return false;
  }
  const auto request = BeginRequest();
  if (!request) return false;
  // `stage` is captured by reference and has to outlive the request. `done` is called unchecked,
  // so it must not be empty.
  const auto answered = [&stage, request, done = std::move(done)](WebClientRespose answer,
                                                                  const engine::ValueMap* reply) {
    g_request.reset();
    // The reply is read before the routine starts, so the routine owns its gains and does not need
    // `reply` to stay alive.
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
