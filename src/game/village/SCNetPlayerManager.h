#pragma once
#include "game/combat/EntityManager.h"

class SCNetPlayer;

// The avatars of the other players in a village or on a field, by player id.
class SCNetPlayerManager final : public EntityManager<SCNetPlayerManager> {
 public:
  // Hands out an avatar that has no looks yet: `SCNetPlayer::Init` gives it those.
  SCNetPlayer& Spawn(int32_t player_id);
  // None for a player without an avatar.
  SCNetPlayer* GetPlayer(int32_t player_id) const;
  SCNetPlayer* GetPlayer(std::string_view player_name) const;
  bool Exist(int32_t player_id) const { return GetPlayer(player_id) != nullptr; }
  // Takes the avatar away, with its name plate and its pet.
  void RemovePlayer(int32_t player_id);

  void Despawn(Entity* entity) override;
  void OnCreated() override;
};
