// How hits are registered, with the caster's attack as it is at that moment, and withdrawn.
#include "core/UtilsChance.h"
#include "game/buffs/CharacterBuffs.h"
#include "game/buffs/legends/LegendBuffs.h"
#include "game/buffs/passives/PassiveBuffs.h"
#include "game/combat/HeroStatus.h"
#include "game/combat/hits/HitManager.h"
#include "game/combat/projectiles/Projectile.h"
#include "game/combat/skills/SkillInfo.h"
#include "game/map/MapRoom.h"

namespace {

using HitInfo = HitManager::HitInfo;

// AbsorbHp is not handed to the target: its first parameter becomes the share that heals, and its
// place in _buffs stays empty. The others are kept as views into the skill's row, so the row has
// to outlive the record.
void TakeHitBuffs(HitInfo& info) {
  const HitManager::ActiveRow& skill = *info._activeInfo;
  const std::array parameters = {&skill._hit0_p, &skill._hit1_p, &skill._hit2_p};
  for (size_t i = 0; i < parameters.size(); ++i) {
    if (skill._hit_buf[i] == EBufType::AbsorbHp)
      info._dmgAbsorbHp = parameters[i]->front();
    else
      info._buffs[i] = {skill._hit_buf[i], *parameters[i]};
  }
}

// What only helps its caster strikes nobody: there would be nothing to dodge.
bool HarmsNobody(const HitInfo& info) {
  // A skill with AbsorbHp alone counts as harmless too, since that left no entry.
  return info._attType == EAttType::None &&
         std::ranges::all_of(info._buffs, [](const auto& buff) { return buff.type == EBufType::None; });
}

// Tells whether a legend lets this hit roll its highest damage, and lets the legend rest then.
bool RollsHighest(const CharacterBuffs& buffs) {
  auto* legend = buffs.GetBuff<Buff_Legend_FixAttMax>();
  // The draw is made only when the legend is ready, and a failed one does not start its rest.
  if (!legend || legend->_remainTime > 0 || !Utils::IsSuccessInChance(legend->_chance)) return false;
  legend->RestartCoolDown();
  return true;
}

float RollDamage(const Character& caster, const HitManager::ActiveRow& skill) {
  const CharacterStatus& status = caster.pStatus();
  const CharacterBuffs& buffs = caster.pBuffs();
  // Decided once, so that the three rolls below share it.
  const bool highest = RollsHighest(buffs);
  const auto roll = [&](int32_t least, int32_t most) {
    const auto at_least_one = [](int32_t attack) { return static_cast<float>(std::max(attack, 1)); };
    // Bounds below 1 are raised to 1, and the range runs on to one above the highest: 10 and 14
    // give 10 to 15, or 14 to 15 when the legend helps, and an attack of 0 gives 1 to 2.
    return caster.engine().random.Range(at_least_one(highest ? most : least), at_least_one(most) + 1);
  };
  // Three separate rolls, each weighted by the skill: rolls of 12, 5 and 1.5 with weights 1, 0.5
  // and 0 and a fixed 3 make 17.5.
  float damage = roll(status.pAttMin_Calculated(), status.pAttMax_Calculated()) * skill._att_tot;
  damage += roll(status.pAttMinPhy_Calculated(), status.pAttMaxPhy_Calculated()) * skill._att_phy;
  damage += roll(status.pAttMinMag_Calculated(), status.pAttMaxMag_Calculated()) * skill._att_mag;
  damage += static_cast<float>(skill._att_fix);
  const SkillInfo::BonusStat stat = SkillInfo::FindBonusStat(status, skill);
  damage += skill._att_stat_value * stat.value * stat.scale;

  // Adds the width of the attack range on top of whatever was rolled: 10 and 14 add 4.
  if (skill._att_type == EAttType::Magic && buffs.HasBuff(EBufType::Perk_15_Devil_1_1))
    damage += static_cast<float>(status.pAttMaxMag_Calculated() - status.pAttMinMag_Calculated());
  if (skill._att_type == EAttType::Physics && buffs.HasBuff(EBufType::Perk_15_Devil_1_0))
    damage += static_cast<float>(status.pAttMaxPhy_Calculated() - status.pAttMinPhy_Calculated());
  return damage;
}

// What counts only for the hero of this device.
void AddPlayerBonuses(HitInfo& info, const HeroStatus& hero) {
  if (!SkillInfo::IsDefaultSkill(info._activeInfo->_key)) {
    const bool physical = info._attType == EAttType::Physics;
    info._damage *= 1 + (physical ? hero._skill_dmg_rate_phy : hero._skill_dmg_rate_mag);
    // A chance of 0.2 with a rate of 0.5 becomes 0.3. A fury of 0.1 comes on afterwards,
    // unmultiplied, to make 0.4, and default skills get it as well.
    info._tot_criChance *= 1 + (physical ? hero._skill_cri_chance_rate_phy : hero._skill_cri_chance_rate_mag);
  }
  info._tot_criChance += hero._cri_chance_fury;
}

void FreezeAttack(HitInfo& info, const Character& caster) {
  const CharacterStatus& status = caster.pStatus();
  // Needs _activeInfo, which AddhitInfo has set by now. The damage is rolled once for the record,
  // not once for each strike.
  info._damage = RollDamage(caster, *info._activeInfo);
  info._tot_criChance = status.pCriChance_Calculated();
  // Turns a bonus into a factor: 0.5 becomes 1.5.
  info._tot_criDmgRate = status.pCriDmgRate_Calculated() + 1;
  info._tot_pieRate = info._attType == EAttType::Physics ? status.pPieRatePhy() : status.pPieRateMag();
  info._tot_accuracy = status.pAccuracy_Calculated();
  info._blind_miss_chance = status._blindMissChance;
  if (const HeroStatus* hero = caster.pHeroStatus()) {
    info._tot_lukCriChance = hero->pLukCriChance();
    info._tot_lukCriDmgRate = hero->pLukCriDmgRate();
    if (caster.pEntityType() == EEntityType::Player) AddPlayerBonuses(info, *hero);
  }
  if (const auto* cruel = caster.pBuffs().GetBuff<Buff_Ps_Cruel>()) {
    info._buffCruelDmgRate = cruel->_dmgRate;
    info._buffCruelTargetHpPercent = cruel->_targetHpPercent;
  }
  if (const auto* chase = caster.pBuffs().GetBuff<Buff_Ps_Chase>()) info._buffChaseDmgRate = chase->_dmgRate;
}

// From the row of a range hit or a body hit.
void TakeLookAndHitStop(HitInfo& info, const auto& row) {
  info._look = {row._eff_hit, row._eff_hit_cri, row._eff_hit_pos, row._eff_hit_snd};
  info._stiffenTime = row._stiffen[0];
  info._stiffenReduceTime = row._stiffen[1];
}

// The caster's box of that name in the world, as far out as a legend lengthens it.
Box ReachOf(const Character& caster, BoxName name) {
  Box reach = caster.GetBoxWorld(name);
  if (const auto* legend = caster.pBuffs().GetBuff<Buff_Legend_SkillRange>()) {
    const Box local = caster.GetBox(name);
    // Each side grows only as far as it lies beyond the caster's own position. A local box from
    // 0.5 to 2 with a rate of 0.5 keeps its near side and gains 1 at the far one.
    reach.min_x += std::min(local.min_x, 0.0f) * legend->_rangeRate;
    reach.max_x += std::max(local.max_x, 0.0f) * legend->_rangeRate;
  }
  return reach;
}

}  // namespace

// ---- Registering ----

template <class Info>
Info& HitManager::AddhitInfo(EHitType hitType, Character& caster, const ActiveRow& activeInfo,
                             bool isAttackShovelObstacle) {
  // The record lives on the heap, so the reference handed out stays good while the vector grows,
  // until the record is dropped.
  auto& info = static_cast<Info&>(*_hitInfos.emplace_back(std::make_unique<Info>()));
  info._hitType = hitType;
  info._caster = &caster;
  info._room = caster.FindRoom();
  info._activeInfo = &activeInfo;
  info._casterHpPercent = caster.pStatus().pHpPercent();
  info._attType = activeInfo._att_type;
  info._isAttackShovelObstacle = isAttackShovelObstacle;
  TakeHitBuffs(info);
  // Without an attack type nothing is rolled, damage and chances stay 0, and no legend is used up.
  if (info._attType != EAttType::None) FreezeAttack(info, caster);
  // An ended record is still returned, so callers can fill it in as usual; it is dropped later.
  // One that may dig is kept even if it harms nobody.
  info._isOver = HarmsNobody(info) && !isAttackShovelObstacle;
  return info;
}

HitManager::HitRangeInfo& HitManager::AddHitRange(Character& caster, const ActiveRow& activeInfo,
                                                  const RangeRow& rangeInfo, ECriType criType,
                                                  bool isAttackShovelObstacle, bool publish_damaged) {
  const Box reach = ReachOf(caster, rangeInfo._hit_collider);
  HitRangeInfo& info = AddHitRange(caster, activeInfo, rangeInfo, reach, isAttackShovelObstacle);
  info._criType = criType;
  info._publish_damaged = publish_damaged;
  return info;
}

HitManager::HitRangeInfo& HitManager::AddHitRange(Character& caster, const ActiveRow& activeInfo,
                                                  const RangeRow& rangeInfo, const Box& attBox,
                                                  bool isAttackShovelObstacle) {
  auto& info = AddhitInfo<HitRangeInfo>(EHitType::Range, caster, activeInfo, isAttackShovelObstacle);
  info._hitRangeInfo = &rangeInfo;
  info._leftStartDelay = rangeInfo._delay_hit_start;
  info._attBox = attBox;
  TakeLookAndHitStop(info, rangeInfo);
  return info;
}

void HitManager::AddHitBody(Character& caster, const ActiveRow& activeInfo, const BodyRow& bodyInfo) {
  auto& info = AddhitInfo<HitBodyInfo>(EHitType::Body, caster, activeInfo, false);
  info._hitBodyInfo = &bodyInfo;
  // Keeps the box's name and not the box: StepBody looks it up in each pass, so it follows the
  // caster and is not lengthened by the legend in ReachOf.
  info._hitColliderName = bodyInfo._hit_collider;
  TakeLookAndHitStop(info, bodyInfo);
}

void HitManager::AddhitProjectile(Character& caster, const ActiveRow& activeInfo, Projectile& projectile,
                                  bool isAttackShovelObstacle) {
  auto& info = AddhitInfo<HitProjectileInfo>(EHitType::Projectile, caster, activeInfo, isAttackShovelObstacle);
  const Projectile::ProjectileRow& row = *projectile.pHitProjectileInfo();
  info._owner = &projectile;
  // The row's one effect serves for critical hits too. The hit-stop times are not filled in and
  // stay 0.
  info._look = {row._eff_hit, row._eff_hit, row._eff_hit_pos, row._eff_hit_snd};
  const auto* legend = caster.pBuffs().GetBuff<Buff_Legend_DefaultProjectileThrough>();
  // Drawn once, so by this legend a projectile pierces for its whole flight or not at all; other
  // skills make no draw.
  info._forceThrough =
      legend && SkillInfo::IsDefaultSkill(activeInfo._key) && Utils::IsSuccessInChance(legend->_chance);
}

HitManager::HitTargetInfo& HitManager::AddHitTarget(Character& caster, const ActiveRow& activeInfo, Character& target) {
  auto& info = AddhitInfo<HitTargetInfo>(EHitType::Target, caster, activeInfo, false);
  info._target = &target;
  return info;
}

// ---- Withdrawing ----

template <class F>
void HitManager::EndRecordsIf(F ends) {
  for (const std::unique_ptr<HitInfo>& info : _hitInfos)
    if (ends(*info)) info->_isOver = true;
  // In a pass records are only marked: erasing would destroy the one that is striking and shift
  // the indices of the loop. LateTick drops them after it.
  if (!_isLateTick) DropEndedRecords();
}

void HitManager::DropEndedRecords() {
  std::erase_if(_hitInfos, [](const std::unique_ptr<HitInfo>& info) { return info->_isOver; });
}

void HitManager::RemoveHitBody(const Character& caster) {
  EndRecordsIf([&](const HitInfo& info) { return info._hitType == EHitType::Body && info._caster == &caster; });
}

void HitManager::RemoveHitProjectile(const Projectile& projectile) {
  EndRecordsIf([&](const HitInfo& info) {
    return info._hitType == EHitType::Projectile && static_cast<const HitProjectileInfo&>(info)._owner == &projectile;
  });
}

void HitManager::Clear() {
  // Within a pass this also keeps the records not yet reached from striking.
  EndRecordsIf([](const HitInfo&) { return true; });
}

size_t HitManager::CountRecords() const {
  // Records marked but not yet dropped are left out.
  return static_cast<size_t>(std::ranges::count(_hitInfos, false, &HitInfo::_isOver));
}
