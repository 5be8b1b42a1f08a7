#pragma once
#include "ui/npc/people/UIPanel_StoreNpc.h"

class MapObject;

// A goblin who sells in a dungeon. He vanishes when the hero leaves him, or after a minute.
class UIPanel_DungeonNpc_GoblinShop final : public UIPanel_StoreNpc {
 public:
  // Talks and trades with that goblin, until the hero leaves him.
  static Task<> CoMeet(engine::Unowned, engine::Spawned<MapObject> goblin);
  // Ends the talk at once, for who falls in the middle of it. The goblin waits for him.
  static void BreakOff();

  // Call it before Show.
  void InitSetMapObject(MapObject& goblin);
  void Show() override;
  void Hide() override;
  Task<bool> HideByBackButton() override;
  void OnClick_Buy();
  void OnClick_Close() override;
  // Ends the visit, also in the middle of a purchase.
  void CloseWindow();

 private:
  void CloseStore();
  void Vanish();
  void AfterASecond(Step step);

  engine::Spawned<MapObject> _mapObj;
  std::optional<Job<>> _countdown;
};
