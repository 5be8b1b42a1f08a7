#include "ui/stages/results/UIPanel_RaidReward.h"

#include "core/ToCome.h"

void UIPanel_RaidReward::Show() { ToCome("the reward of a raid"); }
