#include "ui/quests/UITodayQuest.h"

#include "core/ToCome.h"

bool UITodayQuest::CanGetReward() {
  ToCome("whether a daily or weekly reward waits");
  return false;
}
