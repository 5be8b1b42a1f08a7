/*
 * Gives the states of a duel their shared steps: the music, the way back to the village, and the
 * building of the arena behind the loading screen. The building steps are coroutines for a derived
 * state to await one after another. MakeManagers creates the map that BuildMap and PlaceInArena
 * reach through its instance, and ShowLoading fetches the panel that the later steps use without a
 * check, so both have to come first.
 */
#include "game/field_pvp/PVPState.h"

#include "app/camera/CameraManager.h"
#include "app/scenes/SceneController.h"
#include "app/sound/GameSoundManager.h"
#include "core/UtilsScene.h"
#include "data/tables/TableManager.h"
#include "game/combat/areas/ColliderEntityManager.h"
#include "game/combat/hits/HitManager.h"
#include "game/combat/projectiles/ProjectileManager.h"
#include "game/hero/Player.h"
#include "game/items/ItemCoolTimeManager.h"
#include "game/map/Map.h"
#include "game/modes/Modes.h"
#include "ui/framework/UIManager.h"
#include "ui/framework/panels/UIPanel_Loading.h"

using namespace engine;

// The loading screen gets this long to show each of its steps.
static constexpr float kStepSeconds = 0.2f;

Player& PVPState::Me() { return *Ref(Player::Instance()); }

UIManager& PVPState::UI() { return *Ref(UIManager::Instance()); }

void PVPState::StopMusic() {
  GameSoundManager::Instance().StopAllMusic(1);
  GameSoundManager::Instance().Init();
}

void PVPState::PlayDungeonBGM(float delay) {
  // StopMusic is static, so the callback captures nothing and holds no pointer to this state.
  CallLater("PlayDungeonBGM", delay, [] {
    StopMusic();
    GameSoundManager::Instance().PlayMusic(sound::BGM_PVP, 0.4f, true, 5);
  });
}

void PVPState::GoToVillage() {
  StopMusic();
  SceneController::LoadScene("WorldRegion");
}

// ---- Building ----

void PVPState_Building::MakeManagers() {
  using Utils::CreateGameObjWithComponent;
  StopMusic();
  GameSoundManager::Instance().PlayMusic(sound::BGM_PVP_SelectCharacter, 0.2f, true, 1);
  SceneObject* pool = &object().AddChild("ObjectPool");
  pool->SetPosition({9999, 9999, 9999});
  // The projectiles, colliders and item cool times hang under this far-off object. The map hangs
  // under the state's own object instead, so the offset does not move it.
  _poolTrans = pool;
  CreateGameObjWithComponent<ProjectileManager>("Projectiles", pool);
  CreateGameObjWithComponent<ColliderEntityManager>("ColliderEntities", pool);
  CreateGameObjWithComponent<Map>("Map", &object());
  CreateGameObjWithComponent<ItemCoolTimeManager>("ItemCoolTimeManager", pool);
  object().AddComponent<HitManager>();
}

Task<> PVPState_Building::ShowLoading() {
  _loadingPanel = co_await UI().GetPanel<UIPanel_Loading>(EUIPanelType::Panel_Loading);
  _loadingPanel->Show();
  co_await Seconds(kStepSeconds);
  _loadingPanel->InitSteps(4);
}

Task<> PVPState_Building::BuildMap(int32_t mapKey) {
  co_await Map::Instance()->CreateMap_FriendlyPVP(Table_FriendlyPVP_Map::GetItem(mapKey));
  _loadingPanel->UpdateText(TableManager::GetString(170 /* Sweeping the arena... */));
  co_await Seconds(kStepSeconds);
}

void PVPState_Building::PlaceInArena(Hero& fighter, float x) {
  fighter.SetRegion(0);
  fighter.SetMapRoom(0);
  // The offset counts from the bottom centre of room 0: fighters placed at -3 and 3 stand six
  // units apart, on the same ground line.
  fighter.SetPos(Map::Instance()->GetPos_CenterBottom(0) + Vec2{x, 0});
}

Task<> PVPState_Building::Advance(int32_t text_key) {
  _loadingPanel->IncreaseProgress();
  _loadingPanel->UpdateText(TableManager::GetString(text_key));
  co_await Seconds(kStepSeconds);
}

Task<> PVPState_Building::SayReady(float seconds) {
  // Sets the progress to 1 outright, so the bar ends full however many times Advance was called.
  _loadingPanel->UpdateProgress(1, TableManager::GetString(179 /* Ready. Fight! */), false);
  co_await Seconds(seconds);
}

Task<> PVPState_Building::ShowArena() {
  StopMusic();
  // This second covers the fade of the music, and the loading screen stays up meanwhile. The hero
  // must be in its room by now, since the next steps show the room it is in.
  co_await Seconds(1);
  _loadingPanel->Hide();
  Modes::ShowRoomOf(Me());
  co_await UI().ShowPanel(EUIPanelType::Panel_HUD);
}

void PVPState_Building::ZoomOutFromHero() { CameraManager::Instance()->ZoomOut(1, 1, 1); }
