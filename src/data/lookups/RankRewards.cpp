/*
 * Turns a reward row into the two texts a player reads, its band and its item; a band given in
 * ranks goes before one given in shares.
 */
#include "data/lookups/RankRewards.h"

#include "data/tables/TableManager.h"

std::string RankBandText(const RankRewardRow& reward) {
  if (reward._rank_min >= 1 && reward._rank_max >= 1) {
    const bool is_single = reward._rank_min >= reward._rank_max;
    return engine::Format(is_single ? "{0:N0}" : "{0:N0} ~ {1:N0}", reward._rank_min, reward._rank_max);
  }
  if (reward._rank_ratio_min < 0 || reward._rank_ratio_max <= 0) return {};
  const auto percent = [](float share) { return std::clamp(std::floor(share * 100), 0.0f, 100.0f); };
  const float low = percent(reward._rank_ratio_min);
  // The band starts one percent above its lower share, so that neighbours don't overlap: 0.1 to
  // 0.3 reads "11% ~ 30%". From 0 it stays 0.
  return engine::Format("{0:N0}% ~ {1:N0}%", low == 0 ? 0 : low + 1, percent(reward._rank_ratio_max));
}

std::string RankRewardText(const RankRewardRow& reward) {
  return engine::Format("{0} {1:N0}", TableManager::GetItemName(reward._reward_item_id), reward._reward_item_count);
}
