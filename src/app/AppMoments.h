#pragma once
#include "engine/core/Task.h"

// Moments in the app's life at which higher rooms do their part: the app knows when, they know what.
//
//   static const bool registered = AtMoment(AppMoment::LeaveMonsters, [] { MonsterManager::DespawnAll(); });
enum class AppMoment {
  StartServices,   // the lasting object has started: add what must outlive all scenes
  LoadOptions,     // what the player has chosen on this device
  StartPurchases,  // before the village, at each login
  StartAds,        // the same
  // A scene is left; in this order:
  LeaveBuffs,
  LeaveNetPlayers,
  LeaveColliders,
  LeaveMonsters,
  LeavePets,
  // The player logs out, or goes back to choose another hero.
  DropDungeon,
};

bool AtMoment(AppMoment moment, std::function<void()> part);
void RunMoment(AppMoment moment);

// What has to be prepared once before the first fight; the loading screen waits for it.
bool AtPreparation(std::function<engine::Job<>()> part);
std::vector<engine::Job<>> StartPreparations();
