// What the foundation asks of the game. It cannot call upwards, so it declares a few hooks; all are set here.
#include "app/Connections.h"

#include "app/AppInitializer.h"
#include "app/scenes/SceneController.h"
#include "app/scenes/Scenes.h"
#include "core/AtStart.h"
#include "core/time/TimeScaler.h"
#include "data/PlayedHero.h"
#include "data/records/LocalHero.h"
#include "game/combat/skills/PerkManager.h"
#include "game/hero/Player.h"
#include "game/party/NetPlayerClient.h"
#include "net/http/WebClient.h"
#include "records/Player.h"
#include "ui/framework/UIManager.h"
#include "ui/hud/UIPanel_HUD.h"

static void ShowRequestWait(bool show, bool loading_bar) {
  if (UIManager* manager = UIManager::Instance()) manager->ShowWait(show, loading_bar);
}

static void ShowRequestError(std::string text, std::string button, std::function<void()> closed) {
  if (UIManager* manager = UIManager::Instance())
    manager->ShowMessageBox(
        std::move(text), EMessageBoxType::OK, [closed = std::move(closed)](bool) { closed(); }, std::move(button));
}

// Only a login sets the requests going again, and the village logs in only while no hero is chosen.
static void BackToLogo(bool log_out) {
  GlobalData::Instance().ClearPlayer();
  if (log_out) AppInitializer::Instance().LogoutProcess();
  SceneController::LoadScene("Logo");
}

static bool ShowsRoulette() {
  const UIManager* panels = UIManager::Instance();
  return UIPanel_HUD::_p_is_notice_player_roulette() ||
         (panels && panels->IsShowingPanel(EUIPanelType::Panel_Roulette));
}

AT_START {
  WebClient::Surroundings& around = WebClient::Around();
  around.show_wait = ShowRequestWait;
  around.show_error = ShowRequestError;
  around.in_dungeon = Scene_Base::Is<Scene_Dungeon>;
  around.back_to_logo = BackToLogo;
  around.shows_roulette = ShowsRoulette;
}

// Those that the player has spent, and not saved yet.
static int32_t CountUnsavedPoints(const PerkManager& perks) {
  int32_t points = 0;
  for (const auto& slot : perks.pSlots()) {
    const auto record = TheHero().perks.Find(slot->_info->_key);
    points += slot->_point - (record ? record->point : 0);
  }
  return points;
}

static void RefreshLocalHero(std::shared_ptr<DBStat> stat, int32_t remain_perk_points) {
  Player* player = Player::Instance();
  if (!player || !player->_perkmanager) return;
  player->RefreshStatus(std::move(stat));
  player->_perkmanager->pRemainPoint(remain_perk_points - CountUnsavedPoints(*player->_perkmanager));
}

void ConnectFoundation() {
  TimeScaler::Around().in_village = Scene_Base::Is<Scene_WorldRegion>;
  TimeScaler::Around().is_net_playing = NetPlayerClient::pIsNetPlaying;
  engine::Engine::Current().Get<LocalHero>().refresh = RefreshLocalHero;
}
