/*
 * Works out the waits for potions after the hero's perks and moves the three clocks on together.
 */
#include "game/items/ItemCoolTimeManager.h"

#include "game/buffs/CharacterBuffs.h"
#include "game/buffs/perks/PerkBuffs.h"
#include "game/hero/Player.h"

// A perk value of 0.2 turns 5 seconds into 0.8 * 5 = 4; without a player or the perk the full time
// stays.
template <class Perk>
static float ShortenedBy(float seconds) {
  const Player* player = Player::Instance();
  const Perk* perk = player ? player->pBuffs().GetBuff<Perk>() : nullptr;
  return perk ? (1 - perk->_value) * seconds : seconds;
}

float ItemCoolTimeManager::GetMaxTimeHp() const { return ShortenedBy<Buff_Perk_02_Priestess_1_0>(_maxTime_hp); }
float ItemCoolTimeManager::GetMaxTimeMp() const { return ShortenedBy<Buff_Perk_03_Empress_1_0>(_maxTime_mp); }

void ItemCoolTimeManager::Tick(float timeRate) {
  const float passed = engine().clock.frame_time / timeRate;
  _curTime += passed;
  _curTime_hp += passed;
  _curTime_mp += passed;
}
