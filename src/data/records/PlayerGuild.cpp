/*
 * Answers what the hero may do in a guild and keeps the request to join one. Membership is read
 * from guild_info, whereas a pending request lives in guild_member. Being master gives the right
 * to manage the guild, and that right in turn includes the narrower ones.
 */
#include "records/Guild.h"
#include "records/Player.h"

namespace {

// The guild that the hero is a member of; none for who only asks to join.
const DBGame_tb_guild* GuildOf(const DBGame_tb_player& player) {
  const DBGame_GuildInfo* info = player.guild_info.get();
  // Grade 0 marks somebody who has only asked to join, so it must not count as membership.
  return info && info->member_me && info->member_me->grade > 0 ? info->guild.get() : nullptr;
}

// Whether the hero's grade is at least the one that the guild's configuration names for a right.
bool HasRight(const DBGame_tb_player& player, int32_t DBGame_tb_guild_config::*lowest_grade) {
  const DBGame_GuildInfo* info = player.guild_info.get();
  if (!info || !info->guild || !info->config) return false;
  const auto member = std::find_if(info->members.begin(), info->members.end(),
                                   [&](const auto& each) { return each->player_id == player.id; });
  // Smaller numbers rank higher. If the configuration says 2, grades 1 and 2 have the right and 3
  // does not; 0 is excluded although it is smaller.
  return member != info->members.end() && (*member)->grade > 0 && (*member)->grade <= (*info->config).*lowest_grade;
}

}  // namespace

bool DBGame_tb_player::HasMyGuild() const {
  const DBGame_tb_guild* guild = GuildOf(*this);
  return guild && guild->id > 0;
}

bool DBGame_tb_player::IsMyGuild(int32_t guild_id) const {
  const DBGame_tb_guild* guild = GuildOf(*this);
  return guild && guild->id == guild_id;
}

bool DBGame_tb_player::IsGuildMaster() const {
  const DBGame_tb_guild* guild = GuildOf(*this);
  return guild && guild->guild_master_id == id;
}

bool DBGame_tb_player::IsGuildAuth_ManageGuild() const {
  return IsGuildMaster() || HasRight(*this, &DBGame_tb_guild_config::grade_manage_guild);
}
bool DBGame_tb_player::IsGuildAuth_ManageMember() const {
  // Whoever may manage the guild passes here whatever grade the configuration names for members.
  return IsGuildAuth_ManageGuild() || HasRight(*this, &DBGame_tb_guild_config::grade_manage_member);
}
bool DBGame_tb_player::IsGuildAuth_ManageResource() const {
  return IsGuildAuth_ManageGuild() || HasRight(*this, &DBGame_tb_guild_config::grade_manage_resource);
}
bool DBGame_tb_player::IsGuildAuth_ManageCash() const {
  return IsGuildAuth_ManageGuild() || HasRight(*this, &DBGame_tb_guild_config::grade_manage_cash);
}

bool DBGame_tb_player::IsWaitingApplyJoinGuild(int32_t guild_id) const {
  // The check against 0 keeps an empty record from matching when the caller passes guild 0.
  return guild_member && guild_member->guild_id != 0 && guild_member->guild_id == guild_id && guild_member->grade == 0;
}

void DBGame_tb_player::SetRequestJoinAGuild(const DBGame_tb_guild& guild) {
  // A new request replaces an earlier one, so one guild at most is waited for. Only this record
  // changes.
  guild_member = std::make_shared<DBGame_tb_guild_member>();
  guild_member->player_id = id;
  guild_member->player_name = name;
  guild_member->player_level = stat ? stat->level : 0;
  guild_member->guild_id = guild.id;
}

void DBGame_tb_player::UnsetRequestJoinAGuild() { guild_member = nullptr; }
