/*
 * Works out what guild skills, the market and the guild's supplies mean for a player. A skill's
 * bonus is its value times its level, and a hero gets it only through a valid skill of the own
 * guild. Haggling feeds into the market: its bonus is taken off the basic fee of ten percent.
 */
#include "data/lookups/Guild.h"

#include "data/lookups/Rows.h"
#include "data/tables/TableManager.h"
#include "engine/value/Numbers.h"
#include "records/Guild.h"
#include "records/Player.h"
#include "tables/Item.h"

float GuildSkillBonus(EGuildSkill skill, int32_t level) {
  const auto* row = level == 0 ? nullptr : RowOf<Table_Guild_GuildSkill>(static_cast<int32_t>(skill));
  return row ? row->_value * static_cast<float>(level) : 0;
}

float GuildSkillBonus(EGuildSkill skill, const DBGame_tb_player& hero) {
  const DBGame_tb_guild_skill* at_work = GuildSkillAtWork(skill, hero);
  return at_work ? GuildSkillBonus(skill, at_work->skill_level) : 0;
}

const DBGame_tb_guild_skill* GuildSkillAtWork(EGuildSkill skill, const DBGame_tb_player& hero) {
  if (!hero.HasMyGuild()) return nullptr;
  const auto& skills = hero.guild_info->skills;
  const auto found = std::ranges::find(skills, static_cast<int32_t>(skill), &DBGame_tb_guild_skill::skill_id);
  // The pointer is borrowed from the guild's record and must not outlive it.
  return found != skills.end() && (*found)->IsValid() ? found->get() : nullptr;
}

std::string GuildSkillText(const Table_Guild_GuildSkill::Values& skill, int32_t level) {
  if (level > 0 && (skill._key < 1 || skill._key > 8)) return {};
  // At level 0 the text shows what level 1 would give.
  const float percent = skill._value * 100 * static_cast<float>(std::max(level, 1));
  const bool is_fee = skill._key == static_cast<int32_t>(EGuildSkill::Haggling);
  // Haggling's text names the fee that is left: a bonus of 2 percent shows 8.
  return TableManager::GetString(skill._description_key, is_fee ? 10 - percent : percent);
}

MarketFee MarketFeeOf(int64_t price, int32_t guild_skill_level) {
  const float discount = GuildSkillBonus(EGuildSkill::Haggling, guild_skill_level);
  // In whole millionths, so that the fee of a tenth is exactly that.
  const double share = 100'000 - std::round(static_cast<double>(discount) * 1e6);
  // A discount of 0.02 leaves 80,000 millionths, so a price of 1000 costs 80. Halves go to the
  // even number: a tenth of 125 is 12.
  return {10 - discount * 100, engine::ToInt64(engine::RoundToEven(static_cast<double>(price) * share / 1e6))};
}

int32_t MarketPriceOf(int32_t item_id) {
  constexpr int32_t kLowestPrice = 10;
  const auto* item = Table_Item_Base::GetItem(item_id);
  // A sell price of 2 gives 10, one of 5 gives 15.
  return item ? std::max(3 * item->_sell_price, kLowestPrice) : 0;
}

SupplyState StateOfSupply(int32_t supply, int32_t guild_level, int32_t taken, int32_t points,
                          int32_t remaining_seconds) {
  const auto* row = RowOf<Table_Guild_SupplyBox_ItemCount>(supply);
  // Locked is tested first, so a guild below the level needed sees even a taken supply as locked.
  if (!row || guild_level < row->_need_guild_level || taken == -1) return SupplyState::Locked;
  if (taken == 1) return SupplyState::Taken;
  // Enough points alone don't make it ready; at least one second must remain as well.
  const bool is_collecting = points < row->_need_guild_point || remaining_seconds < 1;
  return is_collecting ? SupplyState::Collecting : SupplyState::Ready;
}
