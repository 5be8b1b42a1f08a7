#include "game/modes/Modes.h"

#include "app/camera/CameraManager.h"
#include "core/Messages.h"
#include "game/hero/Player.h"
#include "game/map/Map.h"

namespace Modes {

void ListenToSteering(ObserverSystem::Listener* listener) {
  for (const EType type : {EType::OnBtnLeft_Down, EType::OnBtnLeft_Up, EType::OnBtnRight_Down, EType::OnBtnRight_Up})
    ObserverSystem::Handler::RegListner(listener, type);
}

bool Steer(Player& hero, const ObserverSystem::Msg::Base& msg) {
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
  Map& map = *Map::Instance();
  CameraManager& camera = *CameraManager::Instance();
  const bool is_one_room = map.pRoomCount() == 1;
  if (is_one_room) map.RefreshMapRect();
  map.Show(hero.pRoomID(), 2);
  camera.pAddY(0);
  camera.pIsInMapArea(is_one_room);
  camera.FollowPlayer();
}

}  // namespace Modes
