// What a hero's numbers amount to in a fight. HeroStatus_Refresh.cpp builds them.
#include "game/combat/HeroStatus.h"

#include "app/scenes/Scenes.h"
#include "core/Messages.h"
#include "engine/core/Engine.h"
#include "engine/value/Numbers.h"

namespace {

// One explicit conversion, so that the arithmetic below runs in float and is cut to whole numbers
// at a single visible place in each formula.
float Real(int32_t whole) { return static_cast<float>(whole); }

// The two rates multiply each other instead of adding up, and the addition comes after the cut, so
// no rate raises it. Stat 105, rate 0.1, set rate 0.2 and addition 7: 1.1 * 105 * 1.2 = 138.6, cut
// to 138, plus 7 gives 145.
int32_t StatTotal(int32_t stat, float rate, float set_rate, int32_t addition) {
  return FloorToInt((1 + rate) * Real(stat) * (1 + set_rate)) + addition;
}

// A base value, grown by a primary stat and then multiplied.
int32_t Grown(int32_t base, float per_point, int32_t points, float factor) {
  // The points join the base before the factor, so a rate raises both. Base 500, 2.5 per point, 41
  // points and factor 1.5: 602.5 * 1.5 = 903.75, which gives 903.
  return FloorToInt((per_point * Real(points) + Real(base)) * factor);
}

}  // namespace

// ---- Mana ----

void HeroStatus::AddMp(int32_t amount) {
  // The sum is taken in double because two int32 values can overflow when added. A negative amount
  // spends mana, and SetMp brings the result into range. The broadcast follows even if the clamp
  // left the mana as it was.
  SetMp(engine::ToInt32(static_cast<double>(_mp) + amount));
  ObserverSystem::Handler::Broadcast(ObserverSystem::Msg::OnChangePlayerMp());
}

// Tells nobody; a caller that wants OnChangePlayerMp sent goes through AddMp. With a maximum of
// 300, 350 becomes 300 and -20 becomes 0.
void HeroStatus::SetMp(int32_t value) { _mp = std::min(std::max(0, value), pMpMax_Calculated()); }

// A fraction, not a number out of 100: 75 of 300 gives 0.25. A maximum below 1 gives 0 instead of
// a division by zero.
float HeroStatus::pMpPercent() const {
  const int32_t most = pMpMax_Calculated();
  return most < 1 ? 0 : Real(_mp) / Real(most);
}

// ---- Shields ----

void HeroStatus::SetSheld(EShieldType type, int32_t value, int32_t max) {
  // Max only counts the slots. As an index it would lie past the end of the array, and at() would
  // throw.
  if (type == EShieldType::Max) return;
  _shields.at(static_cast<size_t>(type)) = value < 1 ? Shield() : Shield{value, max};
}

void HeroStatus::SetSheldMax(EShieldType type, int32_t max) {
  if (type == EShieldType::Max) return;
  Shield& shield = _shields.at(static_cast<size_t>(type));
  // Lowering the maximum cuts the value down with it, but raising it refills nothing: 80 of 100
  // becomes 50 of 50 with a maximum of 50, and 80 of 150 with one of 150.
  shield = max < 1 ? Shield() : Shield{std::min(shield._value, max), max};
}

// The shields are used up in the order of EShieldType, and the base class gets what is left. With
// shields of 30 and 50, a damage of 100 empties both and passes on 20; a damage of 40 leaves 0 and
// 40 and passes on 0.
void HeroStatus::Damage(int32_t damage) {
  for (Shield& shield : _shields) {
    if (shield._value < 1) continue;
    const int32_t taken = std::min(shield._value, damage);
    shield._value -= taken;
    damage -= taken;
    // A used up shield gives up its maximum too, so that pShieldMax no longer counts it.
    if (shield._value == 0) shield._max = 0;
  }
  CharacterStatus::Damage(damage);
}

// ---- Primary stats ----

int32_t HeroStatus::pStrTot() const { return StatTotal(_str, _str_rate, _str_rate_set, _str_add); }
int32_t HeroStatus::pIntTot() const { return StatTotal(_int, _int_rate, _int_rate_set, _int_add); }
int32_t HeroStatus::pDexTot() const { return StatTotal(_dex, _dex_rate, _dex_rate_set, _dex_add); }
int32_t HeroStatus::pConTot() const { return StatTotal(_con, _con_rate, _con_rate_set, _con_add); }
int32_t HeroStatus::pWisTot() const { return StatTotal(_wis, _wis_rate, _wid_rate_set, _wis_add); }
int32_t HeroStatus::pLukTot() const { return StatTotal(_luk, _luk_rate, _luk_rate_set, _luk_add); }

// ---- Life and movement ----

int32_t HeroStatus::pHpMax_Calculated() const {
  // _add_hp and collectionHp come after the factor, so _hp_rate does not raise them.
  return Grown(_hp_max, Formula(ETotalStatus::Tot_Hp), pConTot(), 1 + _hp_rate) + _add_hp + collectionHp;
}

int32_t HeroStatus::pMpMax_Calculated() const {
  return Grown(_mp_max, Formula(ETotalStatus::Tot_Mp), pWisTot(), 1 + _mp_rate) + _add_mp + collectionMp;
}

int32_t HeroStatus::pRestoreHp_Calculated() const {
  // Only the share of the stat is cut to a whole number; the base is whole already.
  return _restore_hp + FloorToInt(Formula(ETotalStatus::Tot_RestoreHp) * Real(pConTot()));
}

int32_t HeroStatus::pRestoreMp_Calculated() const {
  return _restore_mp + FloorToInt(Formula(ETotalStatus::Tot_RestoreMp) * Real(pWisTot()));
}

float HeroStatus::pMoveSpeed_Calculated() const {
  // The cap applies after all bonuses, so speed beyond it has no effect here. A speed of 2.0
  // counts in full in the village and as 1.7 elsewhere.
  constexpr float kFastestInVillage = 2.5f, kFastest = 1.7f;
  return std::min(CharacterStatus::pMoveSpeed_Calculated(), IsInVillage() ? kFastestInVillage : kFastest);
}

// ---- Attack ----

int32_t HeroStatus::BareAttack() const {
  // Reads the plain fields, not the totals, so the rates and additions of the primary stats do not
  // count. Points from equipment options do, since SetOption adds them to these fields. The five
  // columns of the row follow the order of the terms below, and _luk has no part.
  const auto weight = [this](size_t stat) { return Formula(ETotalStatus::Tot_Att_Default, stat); };
  return FloorToInt(weight(0) * Real(_str) + weight(1) * Real(_int) + weight(2) * Real(_dex) + weight(3) * Real(_con) +
                    weight(4) * Real(_wis));
}

// Reading also stores the result in _att_default, which is why that field is mutable.
int32_t HeroStatus::pAttDefault() const { return _att_default = BareAttack() + collectionAttack; }

int32_t HeroStatus::pAttMinPhy_Calculated() const {
  return std::max(1, Grown(_att_min_phy, Formula(ETotalStatus::Tot_Att_Phy), pStrTot(), 1 + _att_rate_phy));
}

int32_t HeroStatus::pAttMaxPhy_Calculated() const {
  // The extra rate joins the same sum instead of multiplying it. With 120 before the factor and
  // both rates at 0.25, the low end is 120 * 1.25 = 150 and the high end 120 * 1.5 = 180.
  const float factor = 1 + _att_rate_phy + _att_max_rate_phy;
  return std::max(1, Grown(_att_max_phy, Formula(ETotalStatus::Tot_Att_Phy), pStrTot(), factor));
}

int32_t HeroStatus::pAttMinMag_Calculated() const {
  return std::max(1, Grown(_att_min_mag, Formula(ETotalStatus::Tot_Att_Mag), pIntTot(), 1 + _att_rate_mag));
}

int32_t HeroStatus::pAttMaxMag_Calculated() const {
  const float factor = 1 + _att_rate_mag + _att_max_rate_mag;
  return std::max(1, Grown(_att_max_mag, Formula(ETotalStatus::Tot_Att_Mag), pIntTot(), factor));
}

// The default attack is added here, on top of the base class's result, so the physical and magical
// values above do not contain it.
int32_t HeroStatus::pAttMin_Calculated() const { return pAttDefault() + CharacterStatus::pAttMin_Calculated(); }
int32_t HeroStatus::pAttMax_Calculated() const { return pAttDefault() + CharacterStatus::pAttMax_Calculated(); }

float HeroStatus::pPieRatePhy() const {
  return Formula(ETotalStatus::Tot_PieRate_Phy) * Real(pStrTot()) + _pie_rate_phy;
}

// The inverse of the getter: it stores only what the stat does not give. If the stat gives 0.25, a
// rate of 0.75 is stored as 0.5. The getter's result still moves when the stat changes later.
void HeroStatus::pPieRatePhy(float rate) {
  _pie_rate_phy = rate - Formula(ETotalStatus::Tot_PieRate_Phy) * Real(pStrTot());
}

float HeroStatus::pPieRateMag() const {
  return Formula(ETotalStatus::Tot_PieRate_Mag) * Real(pIntTot()) + _pie_rate_mag;
}

void HeroStatus::pPieRateMag(float rate) {
  _pie_rate_mag = rate - Formula(ETotalStatus::Tot_PieRate_Mag) * Real(pIntTot());
}

// ---- Defence ----

int32_t HeroStatus::pDefPhy_Calculated() const {
  return Grown(_def_phy, Formula(ETotalStatus::Tot_Def_Phy), pConTot(), 1 + _def_rate_phy) + _add_def_phy +
         collectionDef_phy;
}

int32_t HeroStatus::pDefMag_Calculated() const {
  return Grown(_def_mag, Formula(ETotalStatus::Tot_Def_Mag), pWisTot(), 1 + _def_rate_mag) + _add_def_mag +
         collectionDef_mag;
}

// ---- Chances ----

float HeroStatus::pCriChance_Calculated() const {
  // The collection's share stays outside the factor. With 0.1 from the stat, 0.05 in _cri_chance
  // and a rate of 0.2, the chance is 0.15 * 1.2 = 0.18, plus what the collection gives.
  return collectionCrichance +
         (Formula(ETotalStatus::Tot_CriChance) * Real(pDexTot()) + _cri_chance) * (1 + _cri_chance_rate);
}

float HeroStatus::pCriDodChance_Calculated() const {
  return collectionCriDodChance + CharacterStatus::pCriDodChance_Calculated();
}

float HeroStatus::pCriDmgRate_Calculated() const {
  // Both stats share one coefficient, so a point of either is worth the same.
  return Real(pStrTot() + pIntTot()) * Formula(ETotalStatus::Tot_CriDmgRate) + _cri_dmg_rate;
}

float HeroStatus::pAccuracy_Calculated() const {
  return collectionAccuracy +
         (Formula(ETotalStatus::Tot_Accuracy) * Real(pDexTot()) + _accuracy) * (1 + _accuracy_rate);
}

float HeroStatus::pDodChance_Calculated() const {
  return collectionDodchance +
         (Formula(ETotalStatus::Tot_DodChance) * Real(pDexTot()) + _dod_chance) * (1 + _dod_chance_rate);
}

float HeroStatus::pLukCriChance() const {
  return Formula(ETotalStatus::Tot_LukCriChance) * Real(pLukTot()) + _lukAddCriChance;
}

float HeroStatus::pLukDodChance() const {
  return Formula(ETotalStatus::Tot_LukDodChance) * Real(pLukTot()) + _lukAddDodChance;
}

// The row's first two columns are the ends of the range from which pLukCriDmgRate draws. Neither
// depends on the hero's stats.
float HeroStatus::pLukCriDmgRate_Min() const { return Formula(ETotalStatus::Tot_LukCriDmgRate, 0); }
float HeroStatus::pLukCriDmgRate_Max() const { return Formula(ETotalStatus::Tot_LukCriDmgRate, 1); }

// Uses the engine's shared random source, so each call advances it. Keep the result where one hit
// needs the rate twice.
float HeroStatus::pLukCriDmgRate() const {
  return engine::Engine::Current().random.Range(pLukCriDmgRate_Min(), pLukCriDmgRate_Max());
}
