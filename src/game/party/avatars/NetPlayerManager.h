#pragma once
#include "game/combat/EntityManager.h"
#include "game/party/avatars/NetPlayer.h"

// The avatars of the other members of a room. Who plays alone has none.
class NetPlayerManager final : public EntityManager<NetPlayerManager> {
 public:
  // In the order of their coming.
  const std::vector<engine::Ref<NetPlayer>>& pNetPlayers() const { return _netPlayers; }
  // A copy of that list, which is empty in a scene without a manager.
  static std::vector<engine::Ref<NetPlayer>> All();
  // None if there is no such avatar.
  NetPlayer* GetNetPlayer(std::string_view clientID) const;

  void Tick();
  void Despawn(Entity* entity) override;
  void OnCreated() override;

 private:
  std::vector<engine::Ref<NetPlayer>> _netPlayers;
};
