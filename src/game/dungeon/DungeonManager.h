#pragma once
#include "core/Singleton.h"
#include "data/records/RetrieveQueue.h"
#include "game/modes/ModeManager.h"

namespace PlayerEvent {
class Chat;
}

enum class EDungeonState : int32_t {
  Connect = 0,  // signs in by itself; only for trying a dungeon scene alone
  Enter = 1,
  Enter_BossRush = 2,
  Game = 3,
  PlayerDead = 4,
  Result = 5,
  NextLevel = 6,
  ReEnterBossRush = 7,  // has no state: the next boss comes with a new scene
  Retry = 8,
};

// Drives the dungeon scene: it owns the states of a run, from building the stage to reporting its end.
class DungeonManager final : public ModeManager<EDungeonState, Singleton<DungeonManager>> {
 public:
  // `Connect` before the scene has started.
  EDungeonState GetCurrentStateId() const;

  // Seconds until the exit portal of a cleared stage opens; below 0 once it has been asked for.
  float ExitDungeonCountDown = 0;
  void SetCountDown(float time) { ExitDungeonCountDown = time; }

  // Shows a line of the realtime channel's chat. An old one was said before the player came.
  void InsertChat(const PlayerEvent::Chat& chat, bool oldChat);
  static void SetChatMessage(const PlayerEvent::Chat& chat, bool oldChat);
  // Notes a speaker who has no avatar here, to ask the realtime server about them.
  void InsertRetrievePlayer(int32_t player_id) { _retrive_force_player_ids.Insert(player_id); }

  void OnStarted() override;
  void OnLateFrame() override;

 private:
  void InitStates();
  engine::Task<> CoRetrievePlayerInfo();

  RetrieveQueue _retrive_force_player_ids;
};
