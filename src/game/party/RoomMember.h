#pragma once
#include "game/party/NetPlayerClient.h"

class EquipInfo;
struct DBStat;

// One of the players in a room, with all that its avatar is made from.
struct NetRooms::NetPlayerClient::Member {
  Member() = default;
  Member(const Member& source) { Copy(source); }
  Member& operator=(const Member&) = delete;

  // Takes over all but `_index` and `_class`. The stats become its own; the items stay shared.
  void Copy(const Member& source);
  // Tells whether both are the same player on the same connection.
  bool Equals(const Member& other) const {
    return _id == other._id && _name == other._name && _clientID == other._clientID;
  }

  int32_t _index = 0;     // its place in the room
  std::string _clientID;  // of its connection
  int32_t _id = 0;        // of the player
  std::string _name;
  int32_t _class = 0;
  int32_t _skin = 0;            // an item key
  std::vector<int32_t> _decos;  // keys of Table_Character_Customizing
  int32_t _petID = 0;
  std::shared_ptr<DBStat> _dbStat;
  std::map<int32_t, std::shared_ptr<EquipInfo>> _equips;  // by slot
  std::map<int32_t, int32_t> _perks;                      // points by perk key
  std::vector<int32_t> _skills;
  bool _hideSkin = false, _hideHelm = false;
};
