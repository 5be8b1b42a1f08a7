/*
 * Builds the scene objects that a fighting mode needs, steers the hero from button messages and
 * points the camera at the hero's room. MakeMapAndManagers has to run first, because ShowRoomOf
 * uses the map it creates. Steering needs ListenToSteering once, and then Steer for each message
 * that arrives.
 */
#include "game/modes/Modes.h"

#include "app/camera/CameraManager.h"
#include "core/Messages.h"
#include "core/UtilsScene.h"
#include "game/combat/areas/ColliderEntityManager.h"
#include "game/combat/projectiles/ProjectileManager.h"
#include "game/hero/Player.h"
#include "game/hero/pets/PetManager.h"
#include "game/items/ItemCoolTimeManager.h"
#include "game/map/Map.h"
#include "game/map/drops/DropItemManager.h"
#include "game/map/objects/MapObjectManager.h"
#include "game/monsters/MonsterManager.h"
#include "game/party/avatars/NetPlayerManager.h"

namespace Modes {

engine::SceneObject& MakeMapAndManagers(engine::SceneObject& owner) {
  using Utils::CreateGameObjWithComponent;
  // The managers go below this displaced object, while the map goes directly below the owner and
  // so keeps the owner's place.
  engine::SceneObject* pool = &owner.AddChild("ObjectPool");
  pool->SetPosition({9999, 9999, 9999});
  CreateGameObjWithComponent<ColliderEntityManager>("ColliderEntities", pool);
  CreateGameObjWithComponent<NetPlayerManager>("NetPlayers", pool);
  CreateGameObjWithComponent<MonsterManager>("Monsters", pool);
  CreateGameObjWithComponent<MapObjectManager>("MapObjects", pool);
  CreateGameObjWithComponent<DropItemManager>("DropItems", pool);
  CreateGameObjWithComponent<ProjectileManager>("Projectiles", pool);
  CreateGameObjWithComponent<PetManager>("Pets", pool);
  CreateGameObjWithComponent<ItemCoolTimeManager>("ItemCoolTimeManager", pool);
  CreateGameObjWithComponent<Map>("Map", &owner);
  return *pool;
}

void ListenToSteering(ObserverSystem::Listener* listener) {
  for (const EType type : {EType::OnBtnLeft_Down, EType::OnBtnLeft_Up, EType::OnBtnRight_Down, EType::OnBtnRight_Up})
    ObserverSystem::Handler::RegListner(listener, type);
}

bool Steer(Player& hero, const ObserverSystem::Msg::Base& msg) {
  // Stops the hero only if the released button is the one being followed. Press left, press right,
  // release left: the direction is Right by then, so the hero goes on to the right.
  const auto let_go = [&hero](EMoveType direction) {
    if (hero.pClickedMoveType() == direction) hero.ChangeMoveType(EMoveType::None);
  };
  switch (msg._type) {
    case EType::OnBtnLeft_Down: hero.ChangeMoveType(EMoveType::Left); break;
    case EType::OnBtnRight_Down: hero.ChangeMoveType(EMoveType::Right); break;
    case EType::OnBtnLeft_Up: let_go(EMoveType::Left); break;
    case EType::OnBtnRight_Up: let_go(EMoveType::Right); break;
    default: return false;
  }
  return true;
}

void ShowRoomOf(const Player& hero) {
  // The map and the camera manager must both exist by now, since their pointers are used without a
  // test.
  Map& map = *Map::Instance();
  CameraManager& camera = *CameraManager::Instance();
  // The same test decides two things: the map's rectangle is refreshed, and the camera is held
  // inside it, only when there is a single room.
  const bool is_one_room = map.pRoomCount() == 1;
  if (is_one_room) map.RefreshMapRect();
  map.Show(hero.pRoomID(), 2);
  camera.pAddY(0);
  camera.pIsInMapArea(is_one_room);
  camera.FollowPlayer();
}

}  // namespace Modes
