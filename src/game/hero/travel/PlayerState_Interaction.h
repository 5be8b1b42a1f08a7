#pragma once
#include "game/hero/states/HeroState.h"

class Door;
class MapObject;

// Uses what the hero stands at: a thing, a door or the exit portal. It is left in the same frame, unless the player is
// asked something first, which a blow or an item from a quick slot ends, or the hero trades with a goblin.
//
// May be entered with (true) to have the portal of a plain dungeon treated like any other.
class PlayerState_Interaction final : public HeroState {
 public:
  void Enter(const StateParameters& parameters) override;
  void Exit() override;
  void OnEvent(const ObserverSystem::Msg::Base& msg) override;

 private:
  void FindNothing();
  void Use();
  engine::Task<> AskBeforeUse();
  engine::Task<> Trade();

  void UseDoor(Door& door);
  bool Unlock(Door& door);
  bool IsPartyReadyAt(const Door& door) const;
  engine::Task<> ShowAskBossRushPanel();

  void UsePortal();
  void ReturnToVillage();
  void OnPortalAnswer(bool leave);

  engine::Spawned<MapObject> _mapObj;
  bool _isDone = false;  // it has been searched
  bool manualInteractive = false;
};
