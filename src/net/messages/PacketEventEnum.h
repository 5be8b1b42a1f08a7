#pragma once

// What an event on the realtime channel says: `cmd` of a PlayerEvent::EventPacket. Beside each stands the
// message that its `data` holds.
enum class PacketEventEnum : int32_t {
  Error_NotConnectedPlayer = -1,
  None = 0,
  AILogin = 1,

  LobbyError = 1000,
  WorldGMNotice = 1001,            // StringValues
  WorldMegaPhone = 1002,           // StringValues
  WorldBoastItem = 1003,           // BoastItem
  WorldBoastItemReinforce = 1004,  // BoastItemReinforce
  WorldGuildJoin = 1005,           // IntValues
  WorldGuildLeave = 1006,          // IntValues
  WorldGuildCommand = 1007,        // GuildCmd
  WorldRecordRaid = 1008,          // RaidRecord

  RetrieveError = 2000,
  RetrievePlayerInVillage = 2001,       // IntValues
  RetrievePlayerInStage = 2002,         // StringValues
  RetrieveFriendPlayerLocation = 2003,  // IntValues

  PlayerError = 3000,
  PlayerLogin = 3001,        // Login
  PlayerChat = 3002,         // Chat
  PlayerMove = 3003,         // PlayerMove
  PlayerEmoji = 3004,        // IntValues
  PlayerOldChat = 3005,      // asks with Channel, answered by OldChat
  PlayerPrivateChat = 3006,  // Chat
  PlayerGuildChat = 3007,
  PlayerEnterVillage = 3008,      // PlayerInfo
  PlayerLeaveVillage = 3009,      // IntValues
  PlayerSkillChanged = 3010,      // PlayerSkillChanged
  PlayerDecoChanged = 3011,       // PlayerDecoChanged
  PlayerEquipmentChanged = 3012,  // PlayerEquipChanged
  PlayerPerkChanged = 3013,       // PlayerPerkChanged
  PlayerPerkChangedOne = 3014,    // PlayerPerkChangedOne
  PlayerSkinChanged = 3015,       // IntValues
  PlayerStatusChanged = 3016,     // PlayerStatusChanged
  PlayerOptionsChanged = 3017,    // PlayerOptionChanged
  PlayerRoomIdChanged = 3018,     // IntValues
  PlayerPetChanged = 3019,        // IntValues
  PlayerGuildChanged = 3020,      // PlayerGuildChanged
  PlayerFriendConnect = 3021,     // IntValues
  PlayerFriendDisonnect = 3022,   // IntValues
  PlayerFriendStateChanged = 3023,
  PlayerRequestFriend = 3024,   // StringValues
  PlayerAcceptFriend = 3025,    // PlayerLocaiton
  PlayerRemoveFriend = 3026,    // IntValues
  PlayerEnteredDungeon = 3027,  // IntValues
  PlayerUpdateLocation = 3028,  // PlayerLocaiton
  PlayerLogout = 3029,          // IntValues
  EntityDamaged = 3030,         // HitResult
  PlayerFieldJoin = 3031,       // FieldRecord
  PlayerFieldLeave = 3032,      // IntValues
  PlayerFieldRecord = 3033,     // FieldRecord

  ChannelError = 4000,
  ChannelGetAllVillage = 4001,  // asks with IntValues, answered by MapChannels
  ChannelJoin = 4002,           // MapChannel, both ways
  ChannelLeave = 4003,          // IntValues
  Ping = 4004,

  MonsterError = 5000,
  MonsterRequestGetAll = 5001,  // asks with IntValues, answered by Monsters
  MonsterClear = 5002,
  MonsterMove = 5003,    // MonsterMove
  MonsterSkill = 5004,   // MonsterSkill
  MonsterAttack = 5005,  // HitInfos
  MonsterDead = 5006,    // IntValues
  MonsterRegen = 5007,   // Monster
};
