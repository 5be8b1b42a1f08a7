/*
 * Turns a hero's status into named, written lines and puts such lines into labels. DerivedLines
 * pairs each text with the number by which it is compared, using four small helpers. ShowStatLine
 * takes one line, finds its label by name and colours it against the value kept in the caller's
 * map. That map outlives the single call, so what it holds decides the colours of later ones.
 */
#include "ui/hero/StatLines.h"

#include "engine/value/TextFormat.h"
#include "game/combat/HeroStatus.h"

std::vector<StatLine> DerivedLines(const HeroStatus& hero, std::string_view percent_sign) {
  using engine::Format;
  const auto number = [](const char* name, int32_t value) {
    return StatLine{name, std::to_string(value), static_cast<float>(value)};
  };
  const auto range = [](const char* name, int32_t min, int32_t max) {
    // Compared by the middle, cut to a whole number: 10 and 15 give 12. The sum is taken in 64
    // bits because two large int32_t values could overflow.
    return StatLine{name, Format("{0}-{1}", min, max), static_cast<float>((int64_t{min} + max) / 2)};
  };
  const auto percent = [&](const char* name, float rate) {
    return StatLine{name, Format("{0:0.#}", rate * 100).append(percent_sign), rate * 100};
  };
  // Chances are shown in thousandths, rounded down: 0.0625 becomes 62.
  const auto points = [&](const char* name, float chance) { return number(name, FloorToInt(chance * 1000)); };
  // The names are literals, so the views in the lines stay valid after the return. Rates passed
  // with 1 added show the whole and not just the bonus: 0.25 reads 125.
  return {
      number("_text_att_default", hero.pAttDefault()),
      range("_text_att_total", hero.pAttMin_Calculated(), hero.pAttMax_Calculated()),
      range("_text_att_phy", hero.pAttMinPhy_Calculated(), hero.pAttMaxPhy_Calculated()),
      range("_text_att_mag", hero.pAttMinMag_Calculated(), hero.pAttMaxMag_Calculated()),
      percent("_text_cri_dmg_rate", hero.pCriDmgRate_Calculated()),
      percent("_text_pie_rate_phy", hero.pPieRatePhy()),
      percent("_text_pie_rate_mag", hero.pPieRateMag()),
      points("_text_accuracy", hero.pAccuracy_Calculated()),
      points("_text_cri_chance", hero.pCriChance_Calculated()),
      number("_text_def_phy", hero.pDefPhy_Calculated()),
      number("_text_def_mag", hero.pDefMag_Calculated()),
      points("_text_dod_chance", hero.pDodChance_Calculated()),
      points("_text_cri_dod_chance", hero.pCriDodChance_Calculated()),
      percent("_text_cri_dmg_reduce", hero.pCriDmgReduceRate_Calculated()),
      percent("_text_reduce_dot_dmg_rate", hero._reduce_dot_dmg_rate),
      percent("_text_resistant_CC", hero._cc_resistant_tough),
      number("_text_hp_max", hero.pHpMax_Calculated()),
      number("_text_restore_hp", hero.pRestoreHp_Calculated()),
      percent("_text_hp_potion_rate", hero._hp_potion_rate + 1),
      percent("_text_food_rate", hero._food_rate + 1),
      number("_text_mp_max", hero.pMpMax_Calculated()),
      number("_text_restore_mp", hero.pRestoreMp_Calculated()),
      percent("_text_reduce_skill_time", hero._reduce_skill_time_rate),
      percent("_text_mp_potion_rate", hero._mp_potion_rate + 1),
      percent("_text_reduce_skill_mp_rate", hero._reduce_skill_mp_rate),
  };
}

void ShowStatLine(const SceneObject& labels, StatLine line, StatValues& compared) {
  constexpr Color kRisen{0, 1, 0}, kFallen{1, 0, 0}, kSame{1, 1, 1};
  const SceneObject* label = labels.FindDeep(line.name);
  if (!label) return;
  // emplace keeps a value that is already noted. After a first 120, a later 150 turns green and
  // 100 red, while another 120 stays white, as the first was.
  const float before = compared.emplace(line.name, line.value).first->second;
  Text& text = *label->GetComponent<Text>();
  text.color = line.value > before ? kRisen : line.value < before ? kFallen : kSame;
  text.SetText(std::move(line.display));
}
