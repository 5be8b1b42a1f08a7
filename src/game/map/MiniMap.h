#pragma once
#include "core/Handler.h"
#include "core/Singleton.h"

class MapRoom;
class TreasureBox_Gold;
enum class prefab : int32_t;
namespace engine {
class Camera;
}

// Draws the rooms around the hero into a small picture: its camera's target. A room brightens once it is free of
// monsters, and shows its doors and gold chests once the hero has been in it. Make it when map and hero stand.
class MiniMap final : public Singleton<MiniMap>, public ObserverSystem::Listener {
 public:
  // Draws up the map as it is now; again for each floor of a tower.
  void Init();
  // Shows the doors and gold chests of all rooms; false if they have all been seen.
  bool Uncover();
  // None if its template is missing.
  engine::Camera* pCamera() const { return _camera.get(); }

  void OnCreated() override;
  void OnEvent(const ObserverSystem::Msg::Base& msg) override;

 private:
  struct Room {
    engine::Ref<engine::SceneObject> _gbj;                         // its tile
    std::map<int32_t, engine::Ref<engine::SceneObject>> _mapObjs;  // markers by their cells
  };

  void Init_Camera();
  void Init_Rooms();
  void Init_PlayerSimbol();
  engine::SceneObject* AddMarker(Room& tile, const MapRoom& room, int32_t cellID, prefab symbol);
  void OnCameraMoved();
  void OnChangePlayerMapRoom(int32_t playerRoomID);
  void OnOpenedGoldTreasureBox(const TreasureBox_Gold& treasureBoxGold);
  void BrightenIfFree(int32_t roomID);

  engine::Ref<engine::Camera> _camera;
  engine::Ref<engine::SceneObject> _gbjRoomsParent;
  std::map<int32_t, Room> _rooms;
};
