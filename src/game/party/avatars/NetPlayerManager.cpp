#include "game/party/avatars/NetPlayerManager.h"

using namespace engine;

void NetPlayerManager::OnCreated() {
  pEntityType(EEntityType::NetPlayer);
  EntityManager::OnCreated();
}

std::vector<Ref<NetPlayer>> NetPlayerManager::All() {
  return Instance() ? Instance()->_netPlayers : std::vector<Ref<NetPlayer>>();
}

NetPlayer* NetPlayerManager::GetNetPlayer(std::string_view clientID) const {
  for (const auto& avatar : _netPlayers)
    if (avatar && avatar->pClientID() == clientID) return avatar.get();
  return nullptr;
}

void NetPlayerManager::Tick() {
  for (size_t i = 0; i < _netPlayers.size(); ++i)
    if (_netPlayers[i]) _netPlayers[i]->Tick();
}

void NetPlayerManager::Despawn(Entity* entity) {
  EntityManager::Despawn(entity);
  std::erase_if(_netPlayers, [entity](const auto& avatar) { return avatar.get() == entity; });
}
