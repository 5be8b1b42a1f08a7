#pragma once
#include "game/combat/EntityManager.h"

class AIPlayer;
struct DBGame_tb_player;

// The copies of other players' heroes that fight by themselves. The mode that makes it calls its ticks.
class AIPlayerManager final : public EntityManager<AIPlayerManager> {
 public:
  // Makes a copy of that hero, which the caller then puts into a room. None if the player has one already.
  AIPlayer* Spawn(std::shared_ptr<DBGame_tb_player> player_data, bool enemy);
  // Takes that player's copy out of the game, if there is one.
  void Despawn(int32_t player_id);

  // In the order of their spawns.
  const std::vector<engine::Ref<AIPlayer>>& pAiPlayers() const { return _aiPlayers; }
  // Both give none if there is none.
  AIPlayer* GetAIPlayer(int32_t player_id) const;
  AIPlayer* GetNetPlayer_Random_InAlive() const;

  void Tick();
  void Tick_Slow();
  void Tick_VerySlow();

  void Despawn(Entity* entity) override;
  void OnCreated() override;

 private:
  void TickAll(void (AIPlayer::*tick)());

  std::vector<engine::Ref<AIPlayer>> _aiPlayers;
};
