/*
 * Loads the table rows of a skill and works out from a hero's status what the skill amounts to.
 * Damage joins weighted attack values, a fixed part and a bonus from one chosen stat, then applies
 * the hero's rate for physical or magical skills. Shield and reflected damage are both shares of
 * the hero's maximum hit points, read from the parameters of the skill's buffs on itself.
 */
#include "game/combat/skills/SkillInfo.h"

#include "data/lookups/Skills.h"
#include "game/combat/HeroStatus.h"

namespace {

// That share of the hero's hit points which a parameter of the skill's first buff of that type on itself names.
int32_t HpShareOfSelfBuff(const HeroStatus* status, const SkillInfo::ActiveRow* skill, EBufType type,
                          size_t parameter) {
  if (!status || !skill) return 0;
  const std::array parameters = {&skill->_self0_p, &skill->_self1_p, &skill->_self2_p};
  // Buff i belongs to parameter list i, and the first match ends the search. A parameter of 0.25
  // with 1000 hit points gives 250.
  for (size_t i = 0; i < parameters.size(); ++i)
    if (skill->_self_buf[i] == type)
      return FloorToInt((*parameters[i])[parameter] * static_cast<float>(status->pHpMax_Calculated()));
  return 0;
}

}  // namespace

SkillInfo::SkillInfo(int32_t key) {
  const SkillRows rows = FindSkill(key);
  _baseInfo = rows.base;
  _activeInfo = rows.active;
  _passiveInfo = rows.passive;
  // Without an active row the cool-down stays 0.
  if (_activeInfo) _coolTime = _activeInfo->_cooltime;
}

bool SkillInfo::IsDefaultSkill(int32_t key) { return IsDefaultAttack(key); }

SkillInfo::BonusStat SkillInfo::FindBonusStat(const CharacterStatus& status, const ActiveRow& activeInfo) {
  constexpr float kPerMille = 1000;
  switch (activeInfo._att_stat_type) {
    // Chances are scaled up to thousandths, so a chance of 0.25 counts as 250.
    case ETotalStatus::Tot_CriChance: return {status.pCriChance_Calculated(), kPerMille};
    case ETotalStatus::Tot_DodChance: return {status.pDodChance_Calculated(), kPerMille};
    case ETotalStatus::Tot_Hp: return {static_cast<float>(status.pHpMax_Calculated())};
    case ETotalStatus::Tot_Mp: {
      // A status that is not a hero's has no such value here and adds 0.
      const auto* hero = dynamic_cast<const HeroStatus*>(&status);
      return {hero ? static_cast<float>(hero->pMpMax_Calculated()) : 0};
    }
    default: return {};
  }
}

void SkillInfo::CalculateDamage(const HeroStatus* status, const ActiveRow* activeInfo, int32_t& min, int32_t& max) {
  min = max = 0;
  if (!status || !activeInfo || activeInfo->_att_type == EAttType::None) return;
  const ActiveRow& skill = *activeInfo;
  // Every type left here other than Physics takes the magical rate.
  const float rate = skill._att_type == EAttType::Physics ? status->_skill_dmg_rate_phy : status->_skill_dmg_rate_mag;
  const BonusStat stat = FindBonusStat(*status, skill);
  // With `_att_tot` 1.5, a total of 100 and a fixed part of 20, the attack is 170. A stat of 1000
  // at scale 1 and `_att_stat_value` 0.25 adds 250, and a rate of 0.5 makes 420 into 630. The rate
  // thus raises the fixed part and the bonus too.
  const auto damage = [&](int32_t total, int32_t physical, int32_t magical) {
    const float attack = skill._att_tot * static_cast<float>(total) + skill._att_phy * static_cast<float>(physical) +
                         skill._att_mag * static_cast<float>(magical) + static_cast<float>(skill._att_fix);
    return FloorToInt((attack + stat.value * stat.scale * skill._att_stat_value) * (1 + rate));
  };
  min = damage(status->pAttMin_Calculated(), status->pAttMinPhy_Calculated(), status->pAttMinMag_Calculated());
  max = damage(status->pAttMax_Calculated(), status->pAttMaxPhy_Calculated(), status->pAttMaxMag_Calculated());
}

int32_t SkillInfo::CalculateShield(const HeroStatus* status, const ActiveRow* activeInfo) {
  return HpShareOfSelfBuff(status, activeInfo, EBufType::Shield, 0);
}

// The share is the buff's second parameter here, while a shield has it in the first.
int32_t SkillInfo::CalculateReflex(const HeroStatus* status, const ActiveRow* activeInfo) {
  return HpShareOfSelfBuff(status, activeInfo, EBufType::Bf_ReflexDmg, 1);
}
