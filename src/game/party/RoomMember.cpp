// Who is in a room, and how they leave it.
#include "game/party/RoomMember.h"

#include "core/Messages.h"
#include "game/combat/projectiles/ProjectileManager.h"
#include "game/items/ItemInfo.h"
#include "game/monsters/MonsterManager.h"
#include "game/party/avatars/NetPlayerManager.h"
#include "records/Item.h"
#include "records/Player.h"

using namespace engine;

namespace {

// The result is null when there is no avatar manager, so callers check it before use.
NetPlayer* AvatarOf(const std::string& client_id) {
  const NetPlayerManager* avatars = NetPlayerManager::Instance();
  return avatars ? avatars->GetNetPlayer(client_id) : nullptr;
}

// A shot belongs to the player whose client id its caster carries. A shot without a caster is left
// alone.
void DespawnShotsOf(const std::string& client_id) {
  const ProjectileManager* shots = ProjectileManager::Instance();
  if (!shots) return;
  // `auto` without a reference gives the loop a list of its own, so despawning a shot cannot upset
  // the iteration if the manager drops it from its list.
  const auto in_flight = shots->pProjectiles();
  for (auto shot = in_flight.rbegin(); shot != in_flight.rend(); ++shot) {
    const Character* caster = *shot ? (*shot)->pCaster() : nullptr;
    if (caster && caster->pClientID() == client_id) (*shot)->Despawn();
  }
}

// Works for whatever option type has `ToDictionary`. The order is kept, and an empty vector gives
// an empty list.
template <class Option>
ValueList DescribeOptions(const std::vector<Option>& options) {
  ValueList described;
  for (const Option& option : options) described.push_back(option.ToDictionary());
  return described;
}

}  // namespace

// The two fields left out stay 0 in a member built by the copy constructor, and keep their old
// values in one that existed before.
void NetPlayerClient::Member::Copy(const Member& source) {
  _clientID = source._clientID;
  _id = source._id;
  _name = source._name;
  _skin = source._skin;
  _decos = source._decos;
  _petID = source._petID;
  _dbStat = source._dbStat ? std::make_shared<DBStat>(*source._dbStat) : nullptr;
  _equips = source._equips;
  _perks = source._perks;
  _skills = source._skills;
  _hideSkin = source._hideSkin;
  _hideHelm = source._hideHelm;
}

// The list keeps ownership, so the pointer is good only while the member stays in it. The
// projection reaches through the smart pointers, which must therefore not be null.
NetPlayerClient::Member* NetPlayerClient::GetMember(std::string_view client_id) const {
  const auto member = std::ranges::find(_members, client_id, &Member::_clientID);
  return member == _members.end() ? nullptr : member->get();
}

// An unknown id removes nobody, yet the monsters are still refitted and the party update still
// goes out.
void NetPlayerClient::RemoveMember(int32_t member_id) {
  std::string client_id;
  if (const auto member = std::ranges::find(_members, member_id, &Member::_id); member != _members.end()) {
    // Copied before the erase, which may destroy the member that holds the string.
    client_id = (*member)->_clientID;
    _members.erase(member);
  }
  // Comes after the erase, so that anything worked out from the member list no longer counts the
  // one who left.
  if (VerifyPartyGameMarster()) ShrinkMonstersToParty();
  if (!client_id.empty()) {
    // Shots are found through their caster, so they go while the avatar is still there.
    DespawnShotsOf(client_id);
    if (NetPlayer* avatar = AvatarOf(client_id)) avatar->Despawn();
  }
  ObserverSystem::Handler::Broadcast(ObserverSystem::Msg::OnPartyUpdate("refresh", {}));
}

void NetPlayerClient::ShrinkMonstersToParty() {
  const MonsterManager* monsters = MonsterManager::Instance();
  if (!monsters) return;
  for (const auto& [id, monster] : monsters->pMonsters()) {
    if (!monster) continue;
    MonsterStatus& status = monster->pStatus();
    // Kept because `RefreshHPMax` may lower the points. If they fall from 900 to 600, the report
    // carries 600 - 900 = -300; if they do not fall, only the maximum is reported.
    const int32_t hp_before = status._hp;
    status.RefreshHPMax();
    AddPacket_Monster_SetHPMax(monster->pClientID(), status.pHpMax_Calculated());
    if (status._hp < hp_before) AddPacket_Monster_AdjustHP(monster->pClientID(), status._hp - hp_before);
  }
}

void NetPlayerClient::RemovePlayer(const std::string& client_id) {
  if (_channelType != EChannelType::Arena_NvsN || _arenaType != EArenaType::Normal) return;
  NetPlayer* avatar = AvatarOf(client_id);
  if (!avatar) return;
  // Read before the despawn, since the broadcast afterwards still needs it.
  const int32_t player_id = avatar->pUniqueKey();
  avatar->Despawn();
  ObserverSystem::Handler::Broadcast(ObserverSystem::Msg::OnRemoveNetPlayer(player_id));
}

// Gives nothing for a null item, for an item that is not equipment, and for equipment without base
// info.
std::optional<ValueMap> NetPlayerClient::GetJson_ByEquipItem(const ItemInfo* itemInfo) {
  const auto* equip = dynamic_cast<const EquipInfo*>(itemInfo);
  if (!equip || !equip->_baseInfo) return std::nullopt;
  ValueMap described{
      {"key", equip->_baseInfo->_key},
      {"att_min_phy", equip->_att_min_phy_WhenStarted},
      {"att_max_phy", equip->_att_max_phy_WhenStarted},
      {"att_min_mag", equip->_att_min_mag_WhenStarted},
      {"att_max_mag", equip->_att_max_mag_WhenStarted},
      {"def_phy", equip->_def_phy_WhenStarted},
      {"def_mag", equip->_def_mag_WhenStarted},
      {"hp", equip->_hp_WhenStarted},
      {"mp", equip->_mp_WhenStarted},
      {"reinforce_level", equip->_reinforce},
      {"reform", equip->_reform},
      {"set_id", 0},
      {"skin_id", equip->_skin_id},
      {"rune_cost", equip->_rune_cost},
      {"rune_cost_used", equip->_rune_cost_used},
  };
  // The key is missing altogether when no maker is known, whereas the three option lists below are
  // present even when empty.
  if (equip->_raw_options && !equip->_raw_options->maker.empty()) described["maker"] = equip->_raw_options->maker;
  described["options"] = DescribeOptions(equip->_options);
  described["produce_options"] = DescribeOptions(equip->_produce_options);
  described["runes"] = DescribeOptions(equip->_rune_options);
  return described;
}
