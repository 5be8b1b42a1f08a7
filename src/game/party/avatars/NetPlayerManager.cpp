/*
 * Takes avatars from the entity pool, lists them in the order of their coming and gives them back.
 * Both ways of spawning pass through Admit, which refuses a connection that is listed already; the
 * avatar then gets its identity from its own Init. Lookups by connection and the random pick walk
 * the list, while a lookup by player id goes through the entity key. That is why leaving has to
 * clear both the list and the key.
 */
#include "game/party/avatars/NetPlayerManager.h"

#include "core/EditorDebug.h"
#include "data/lookups/Rows.h"
#include "game/combat/HeroStatus.h"
#include "game/party/RoomMember.h"
#include "game/party/avatars/NetPlayer_FriendlyPVP.h"
#include "game/party/messages/RoomEntry.h"

using namespace engine;

// Anything but a number of a sensible size reads as 0.
static double ReportedNumber(const ValueMap& map, std::string_view key) {
  const Value* value = map.Find(key);
  const double number = value ? NetRooms::NumberOf(*value).value_or(0) : 0;
  // NaN fails this comparison and gives 0 too. The bound keeps the later conversion to int32_t in
  // range.
  return std::abs(number) <= std::numeric_limits<int32_t>::max() ? number : 0;
}

void NetPlayerManager::OnCreated() {
  pEntityType(EEntityType::NetPlayer);
  EntityManager::OnCreated();
}

void NetPlayerManager::Tick() {
  // Indexing with the size read anew stays valid if a tick adds or removes an avatar, where the
  // iterators of a range loop would not.
  for (size_t i = 0; i < _netPlayers.size(); ++i)
    if (_netPlayers[i]) _netPlayers[i]->Tick();
}

// ---- Who is there ----

std::vector<Ref<NetPlayer>> NetPlayerManager::All() {
  return Instance() ? Instance()->_netPlayers : std::vector<Ref<NetPlayer>>();
}

NetPlayer* NetPlayerManager::GetNetPlayer(std::string_view clientID) const {
  for (const auto& avatar : _netPlayers)
    if (avatar && avatar->pClientID() == clientID) return avatar.get();
  return nullptr;
}

NetPlayer* NetPlayerManager::GetNetPlayer(int32_t player_id) const {
  // The cast holds as long as FindEntity looks only among the avatars that Admit has spawned.
  return static_cast<NetPlayer*>(FindEntity(player_id));
}

NetPlayer* NetPlayerManager::GetNetPlayer_Random_InAlive() const {
  // Starts at a random place and goes round the list once, so a living avatar is found whenever
  // there is one. With four avatars and a start of 3 it tries 3, 0, 1, 2. An empty list must not
  // reach Below.
  const size_t count = _netPlayers.size(), start = count > 0 ? engine().random.Below(count) : 0;
  for (size_t i = 0; i < count; ++i) {
    const Ref<NetPlayer>& avatar = _netPlayers[(start + i) % count];
    if (avatar && !avatar->IsDied_EnterPortal()) return avatar.get();
  }
  return nullptr;
}

// ---- Coming and going ----

template <class Avatar>
Avatar* NetPlayerManager::Admit(std::string_view client_id) {
  if (GetNetPlayer(client_id)) {
    EditorDebug::LogError("이미 추가됨");  // it is there already
    return nullptr;
  }
  Avatar& avatar = EntityManager::Spawn<Avatar>();
  // The caller has to run Init next: only that gives the avatar the connection id by which the
  // check above finds it.
  _netPlayers.push_back(&avatar);
  return &avatar;
}

NetPlayer* NetPlayerManager::Spawn(const NetPlayerClient::Member& member, int32_t team) {
  NetPlayer* avatar = Admit<NetPlayer>(member._clientID);
  if (!avatar) return nullptr;
  avatar->Init(member, team);
  avatar->SetEquips(member._equips, false, true);
  avatar->SetPerks(member._perks, true);
  avatar->SetSkills(member._skills);
  avatar->pHeroStatus()->MaxHp();
  avatar->pHeroStatus()->MaxMp();
  avatar->RefreshParts();
  return avatar;
}

NetPlayer_FriendlyPVP* NetPlayerManager::Spawn_FriendlyPVP(const std::string& client_id, const ValueMap& dic,
                                                           const ValueMap& dicPlayer) {
  const auto whole = [&](std::string_view key) { return ToInt32(RoundToEven(ReportedNumber(dic, key))); };
  const auto number = [&](std::string_view key) { return static_cast<float>(ReportedNumber(dic, key)); };
  const auto* character = RowOf<Table_FriendlyPVP_Character>(whole("selected_hero_id"));
  // The character is looked up first, so an unknown hero id takes nothing from the pool.
  auto* avatar = character ? Admit<NetPlayer_FriendlyPVP>(client_id) : nullptr;
  if (!avatar) return nullptr;

  const Value* name = dicPlayer.Find("name");
  avatar->Init(whole("id"), client_id, *character, name ? name->ToText() : "");
  avatar->_synchronizeInfo = {whole("direction"), number("x"), number("move_speed")};
  avatar->SetMapRoom(0);
  avatar->SetPos(number("x"), number("y"));
  return avatar;
}

void NetPlayerManager::Despawn(std::string_view client_id) {
  // Goes through the avatar's own Despawn, whose overrides also let go of what hangs on it, such
  // as its sign.
  if (NetPlayer* avatar = GetNetPlayer(client_id)) avatar->Despawn();
}

// One that waits in the pool is nobody: its player may come back in another.
void NetPlayerManager::Despawn(Entity* entity) {
  constexpr int32_t kNobody = -1;
  // A second call for the same entity finds nothing to erase and ends here, so it goes back to the
  // pool only once.
  if (!entity || std::erase_if(_netPlayers, [entity](const auto& avatar) { return avatar.get() == entity; }) == 0)
    return;
  EntityManager::Despawn(entity);
  entity->pUniqueKey(kNobody);
}
