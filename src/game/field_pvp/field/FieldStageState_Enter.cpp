/*
 * Builds the field scene in one pass and switches to Play before Enter returns. Enter first has
 * CreateObjects make the map, the hero and the pools, then sets up the camera and the HUD around
 * them. The preloading of effects is detached and runs on under Play. The stage number in
 * FieldStageManager decides which field is built, and it has to be set before this state is
 * entered.
 */
#include "app/camera/CameraManager.h"
#include "app/scenes/SceneController.h"
#include "core/UtilsScene.h"
#include "data/GlobalData.h"
#include "data/PlayedHero.h"
#include "game/combat/areas/ColliderEntityManager.h"
#include "game/combat/projectiles/ProjectileManager.h"
#include "game/dungeon/EffectPreloader.h"
#include "game/field_pvp/field/FieldStageStates.h"
#include "game/hero/Player.h"
#include "game/hero/pets/PetManager.h"
#include "game/items/ItemCoolTimeManager.h"
#include "game/map/Map.h"
#include "game/map/drops/DropItemManager.h"
#include "game/map/objects/MapObjectManager.h"
#include "game/monsters/RegionMonsterManager.h"
#include "game/village/SCNetPlayerManager.h"
#include "records/Player.h"
#include "ui/framework/UIManager.h"

using namespace engine;
using Utils::CreateGameObjWithComponent;

void FieldStageState_Enter::Enter(const StateParameters&) {
  engine().clock.time_scale = 1;
  // Leaves before anything is created: stage 0 or a missing hero record sends the player back to
  // the region.
  if (FieldStageManager::_init_field_stage_no == 0 || !HeroOrNull()) return SceneController::LoadScene("WorldRegion");
  object().AddComponent<ItemCoolTimeManager>();
  CreateObjects();

  CameraManager& camera = *CameraManager::Instance();
  camera.SetOrthographicSize(2.13f);
  camera.pAddY(0);
  camera.pIsInMapArea(true);
  camera.FollowPlayer();
  UIManager::Instance()->ShowPanel(EUIPanelType::Panel_HUD);
  pFsm().ChangeState(EFieldStageState::Play);
}

void FieldStageState_Enter::CreateObjects() {
  SceneObject& objects = Utils::CreateGameObj("Objects", &object());
  // A manager that already exists is kept, so a second instance is never made here.
  if (!SCNetPlayerManager::Instance()) CreateGameObjWithComponent<SCNetPlayerManager>("FieldStagePlayers", &objects);
  if (!PetManager::Instance()) CreateGameObjWithComponent<PetManager>("Pets", &objects);
  if (!Map::Instance()) CreateGameObjWithComponent<Map>("Map", &objects);
  Map& map = *Map::Instance();
  // The field must be built before CreateHero, which reads the floor of room 0 from the map.
  map.CreateField_TESTING(FieldStageManager::_init_field_stage_no);
  CreateHero(objects);
  // Sets `_poolTrans`, which PreloadEffects dereferences, so it has to come before the detached
  // call.
  CreatePools();
  // Asks the hero for its room, so the hero must have been placed by now.
  map.Show(Player::Instance()->pRoomID(), 2);
  map.RefreshMapRect();
  Detach(PreloadEffects());
}

void FieldStageState_Enter::CreateHero(SceneObject& parent) {
  const std::shared_ptr<DBGame_tb_player> record = GlobalData::Instance()._selected_player;
  Player& hero = CreateGameObjWithComponent<Player>("Player", &parent);
  hero.Init(record, EEntityType::Player);
  hero.pUIHelper();
  hero.SetFieldStage(FieldStageManager::_init_field_stage_no);
  hero.SetMapRoom(0);
  // Stands the hero at x 0 on the floor of room 0, the room set just before.
  hero.SetPos(0, Map::Instance()->GetPos_CenterBottom(0).y);
  PetManager::Instance()->Spawn(&hero, record->pet_id);
}

// There is no HitManager among them: blows do nothing here.
void FieldStageState_Enter::CreatePools() {
  SceneObject* pool = &object().AddChild("ObjectPool");
  pool->SetPosition({9999, 9999, 9999});
  _poolTrans = pool;
  CreateGameObjWithComponent<ColliderEntityManager>("ColliderEntities", pool);
  CreateGameObjWithComponent<RegionMonsterManager>("Monsters", pool);
  CreateGameObjWithComponent<MapObjectManager>("MapObjects", pool);
  CreateGameObjWithComponent<DropItemManager>("DropItems", pool);
  CreateGameObjWithComponent<ProjectileManager>("Projectiles", pool);
}

Task<> FieldStageState_Enter::PreloadEffects() {
  // The preloader lives in the coroutine's frame, so it lasts until GiveBack although
  // CreateObjects has long returned.
  EffectPreloader effects(*_poolTrans, EffectPreloader::kFieldStage);
  co_await effects.PreloadEffects();
  effects.GiveBack();
}
