#pragma once
#include "tables/Reward.h"

// The band of ranks that a reward is for: "4 ~ 10" or "11% ~ 30%"; empty when it names none.
std::string RankBandText(const RankRewardRow& reward);
// "Honor Medal 1,000"
std::string RankRewardText(const RankRewardRow& reward);
