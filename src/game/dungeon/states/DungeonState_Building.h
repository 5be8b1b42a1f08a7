#pragma once
#include "game/dungeon/states/DungeonState.h"

class UIPanel_Loading;

// A state that builds a stage in an empty scene, behind the loading screen.
class DungeonState_Building : public DungeonState {
 protected:
  // Makes the managers of all entities, and the map.
  void MakeManagers();
  // Makes what resolves the hits and keeps the score.
  void MakeReferees();
  // Makes the hero in the first room, which must be there. It is dressed and ready when this ends.
  engine::Task<> MakePlayer();
  void SpawnPet();

  // Puts the loading screen up, and reads the stage's drawings behind it.
  engine::Task<> ShowLoading();
  // Writes the text of that key on the loading screen; 0 leaves the one that is there.
  void Say(int32_t text_key);
  // Also moves its bar on.
  void Advance(int32_t text_key);
  // Shows the hero's room, and the camera to it.
  void ShowFirstRoom();

  engine::Ref<engine::SceneObject> _poolTrans;  // far out of sight
  engine::Ref<UIPanel_Loading> _loadingPanel;
};
