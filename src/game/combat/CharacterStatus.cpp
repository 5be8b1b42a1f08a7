/*
 * Keeps a fighter's hit points within their limits, ends a timed weakening of its attack, and
 * turns base values and rates into those that count in a fight. Changes of hit points are summed
 * as double, so that large amounts cannot overflow before the conversion back. The upper limit
 * comes from the virtual pHpMax_Calculated, so a subclass moves it for healing and percentage
 * alike.
 */
#include "game/combat/CharacterStatus.h"

#include "engine/value/Numbers.h"

int32_t FloorToInt(float value) { return engine::ToInt32(std::floor(value)); }

// A base of 15 with a rate of 0.1 gives 16.5, so 16.
static int32_t WithRate(int32_t value, float rate) { return FloorToInt((1 + rate) * static_cast<float>(value)); }

void CharacterStatus::Damage(int32_t damage) { _hp = std::max(0, engine::ToInt32(static_cast<double>(_hp) - damage)); }

void CharacterStatus::AddHp(int32_t hp) { SetHp(engine::ToInt32(static_cast<double>(_hp) + hp)); }

void CharacterStatus::SetHp(int32_t hp) { _hp = std::min(std::max(0, hp), pHpMax_Calculated()); }

float CharacterStatus::pHpPercent() const {
  const int32_t most = pHpMax_Calculated();
  // Without a positive maximum the share is 0, which avoids dividing by zero.
  return most < 1 ? 0 : static_cast<float>(_hp) / static_cast<float>(most);
}

void CharacterStatus::TickDetermination(float seconds) {
  if (!_determination) return;
  _determination_time -= seconds;
  if (_determination_time >= 0) return;
  _att_min_phy += _determination_phy_min;
  _att_max_phy += _determination_phy_max;
  _att_min_mag += _determination_mag_min;
  _att_max_mag += _determination_mag_max;
  // Cleared so that the attack is given back just once.
  _determination = false;
}

float CharacterStatus::pMoveSpeed_Calculated() const { return std::max(0.1f, _move_speed * (1 + _move_speed_rate)); }
float CharacterStatus::pSkillAnimSpeed_Calculated() const { return std::clamp(_skill_anim_speed_rate, 0.5f, 2.0f); }

int32_t CharacterStatus::pAttMinPhy_Calculated() const { return WithRate(_att_min_phy, _att_rate_phy); }
int32_t CharacterStatus::pAttMaxPhy_Calculated() const { return WithRate(_att_max_phy, _att_rate_phy); }
int32_t CharacterStatus::pAttMinMag_Calculated() const { return WithRate(_att_min_mag, _att_rate_mag); }
int32_t CharacterStatus::pAttMaxMag_Calculated() const { return WithRate(_att_max_mag, _att_rate_mag); }
int32_t CharacterStatus::pDefPhy_Calculated() const { return WithRate(_def_phy, _def_rate_phy); }
int32_t CharacterStatus::pDefMag_Calculated() const { return WithRate(_def_mag, _def_rate_mag); }
