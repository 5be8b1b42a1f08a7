#pragma once
#include "engine/value/Value.h"
#include "game/commands/Callbacks.h"
#include "tables/Guild.h"

// Whether a list is wanted in ascending order.
enum class SQLOrderDirection : int32_t { TRUE = 0, FALSE = 1 };

struct DBGame_GuildInfo;
struct DBGame_tb_guild;
struct DBGame_tb_guild_board;
struct DBGame_tb_guild_member;

// Guilds. What needs a guild or a right that the hero lacks is not sent, and fails at once.
namespace WebClientController {

// ---- Finding and joining ----

// Answers at once with a guild that was fetched within the last minute.
void Guild_Get(int32_t guild_id, Callback<std::shared_ptr<DBGame_tb_guild>> callback = {});
// The guild of a player with all that belongs to it. It is not stored.
void GuildInfo_Get(int32_t player_id, Callback<std::shared_ptr<DBGame_GuildInfo>> callback = {}, bool loading = true);
// A page of the list of guilds, or with offset -1 those found by name. `order` is empty, "guild_name", "guild_level",
// "guild_member_count" or "guild_point"; nothing else is sent.
void Guild_GetAll(int32_t offset, const std::string& guild_name, const std::string& order, SQLOrderDirection ascending,
                  Callback<std::optional<Records<DBGame_tb_guild>>> callback = {});
void Guild_Register(const std::string& guild_name, const std::string& intro, int32_t mark0, int32_t mark1,
                    int32_t mark2, bool is_open, bool auto_join, Callback<bool> callback = {});
// A refusal marks the given record as full or closed.
void Guild_RequestJoin(std::shared_ptr<DBGame_tb_guild> guild, Callback<bool> callback = {});
void Guild_CancelJoin(std::shared_ptr<DBGame_tb_guild> guild, Callback<bool> callback = {});
void Guild_Leave(std::shared_ptr<DBGame_tb_guild> guild, Callback<bool> callback = {});

// ---- Settings. The callback hears whether the server took the change; only then is it stored. ----

void Guild_Set_Intro(const std::string& text, Callback<bool> callback = {});
void Guild_Set_Notice(const std::string& text, Callback<bool> callback = {});
void Guild_SetAutoJoin(bool apply_auto_join, Callback<bool> callback = {});
void Guild_SetOpenGuild(bool is_open, Callback<bool> callback = {});
void Guild_SendMail(const std::string& text, Callback<bool> callback = {});
// These two tell the server of what the caller has already changed in the guild's records.
void Guild_SetGradeName(int32_t id, int32_t grade, const std::string& guild_grade_name);
void Guild_SetCofigManageGrade();

// ---- Members ----

using GuildMember = std::shared_ptr<DBGame_tb_guild_member>;
void GuildInfo_ChangeMemberGrade(GuildMember member, int32_t guild_grade, Callback<bool> callback = {});
void Guild_Kick(GuildMember member, Callback<bool> callback = {});
// Accepts a request to join. The callback gets the server's code, 1 for success.
void Guild_JoinApply(GuildMember member, Callback<int32_t> callback = {});
void Guild_JoinReject(GuildMember member, Callback<bool> callback = {});

// ---- Gifts, skills, the board and the supply depots, whose ids run from 120 to 128 ----

// Gives the guild so many of the hero's marks, 1 to 1,000.
void Guild_Exploit(int32_t points, Callback<bool> callback = {});
void Guild_Exploit_ToSupplyDepot(int32_t supply_id, int32_t points, Callback<bool> callback = {});
// Makes the skill work for one more week.
void Guild_ActivateSkill(const Table_Guild_GuildSkill::Values& skill, Callback<bool> callback = {});
void Guild_LevelUpSkill(const Table_Guild_GuildSkill::Values& skill, Callback<bool> callback = {});
void Guild_Get_Board_Contents(int32_t offset, int32_t id_start,
                              Callback<std::optional<Records<DBGame_tb_guild_board>>> callback = {});
void Guild_Write_Board_Contents(const std::string& message);
void Guild_Supply_Depot_Info(Callback<> callback = {});
// The callback gets (true, what the server said of the items, nothing) or (false, none, the text to show).
void Guild_Supply_Depot_Get_Item(int32_t supply_id,
                                 Callback<bool, const engine::ValueMap*, const std::string&> callback = {});

}  // namespace WebClientController
