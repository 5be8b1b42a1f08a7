#pragma once
#include "game/combat/EntityManager.h"
#include "game/party/avatars/NetPlayer.h"

class NetPlayer_FriendlyPVP;

// The avatars of the other members of a room. Who plays alone has none.
class NetPlayerManager final : public EntityManager<NetPlayerManager> {
 public:
  // In the order of their coming.
  const std::vector<engine::Ref<NetPlayer>>& pNetPlayers() const { return _netPlayers; }
  // A copy of that list, which is empty in a scene without a manager.
  static std::vector<engine::Ref<NetPlayer>> All();
  // These give none if there is no such avatar.
  NetPlayer* GetNetPlayer(std::string_view clientID) const;
  NetPlayer* GetNetPlayer(int32_t player_id) const;
  NetPlayer* GetNetPlayer_Random_InAlive() const;

  // Makes the avatar of a party member, for the caller to place. None if that connection has one already.
  NetPlayer* Spawn(const NetPlayerClient::Member& member, int32_t team);
  // Makes the opponent of a friendly match from the room's maps of the player and of its hero, and puts it into the
  // arena. Also none for a character that there is not.
  NetPlayer_FriendlyPVP* Spawn_FriendlyPVP(const std::string& client_id, const engine::ValueMap& dic,
                                           const engine::ValueMap& dicPlayer);

  void Tick();
  void Despawn(std::string_view client_id);
  void Despawn(Entity* entity) override;
  void OnCreated() override;

 private:
  // Takes an avatar from the pool for that connection; none if it has one.
  template <class Avatar>
  Avatar* Admit(std::string_view client_id);

  std::vector<engine::Ref<NetPlayer>> _netPlayers;
};
