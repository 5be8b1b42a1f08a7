#pragma once

struct DBGame_tb_player_friend;
namespace PlayerEvent {
class GuildCmd;
class PlayerLocaiton;
}  // namespace PlayerEvent

// News of friends and of the guild. They mend the hero's records until the game's server is asked again.
namespace Events {

// None for who is no friend of the hero.
std::shared_ptr<DBGame_tb_player_friend> FindFriend(int32_t player_id);
// Loads the list anew if it is on show: whoever opens it loads it anyway.
void RefreshFriendsPanel();

void ParseEvent_RetrieveFriendPlayerLocation(int32_t asker);
void ParseEvent_PlayerFriendConnect(int32_t player_id);
void ParseEvent_PlayerFriendDisconnect(int32_t player_id);
void ParseEvent_PlayerRequestFriend(const std::string& asker_name);
void ParseEvent_PlayerAcceptFriend(const PlayerEvent::PlayerLocaiton& location);
void ParseEvent_PlayerRemoveFriend(int32_t player_id);
void ParseEvent_PlayerEnteredDungeon(int32_t player_id, int32_t dungeon_id);
void ParseEvent_PlayerUpdateLocation(const PlayerEvent::PlayerLocaiton& location);

// Loads the guild anew: its news and blessings, and what each member has given.
void ReloadGuild();
void ParseEvent_GuildJoin(int32_t guild_id, int32_t player_id);
void ParseEvent_GuildLeave(int32_t guild_id, int32_t player_id, int32_t is_kicked);
void ParseEvent_GuildCommand(const PlayerEvent::GuildCmd& command);

}  // namespace Events
