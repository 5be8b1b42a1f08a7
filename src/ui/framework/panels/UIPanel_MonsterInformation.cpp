/*
 * Describes one monster: name, description, portrait and two columns of numbers. pMonster has to
 * come before Show, which gives up if there is no monster or it has no table row. ShowAttack and
 * ShowDefence each wrap their column in a Lines, which hides all its lines and then fills and
 * shows one for each Add. Hide forgets the monster and releases the portrait.
 */
#include "ui/framework/panels/UIPanel_MonsterInformation.h"

#include "data/tables/TableManager.h"
#include "engine/value/Numbers.h"
#include "game/combat/skills/SkillInfo.h"
#include "game/monsters/Monster.h"
#include "ui/framework/UISound.h"

REGISTER_COMPONENT(UIPanel_MonsterInformation_Stat_Attribute);
REGISTER_COMPONENT(UIPanel_MonsterInformation);
OPERATIONS(UIPanel_MonsterInformation, OnClick_Close);

void UIPanel_MonsterInformation_Stat_Attribute::Set(const std::string& title, std::string value) {
  object().SetActive(true);
  _title->SetText(title);
  _value->SetText(std::move(value));
}

void UIPanel_MonsterInformation::pMonster(Monster* monster) { _monster = monster; }

void UIPanel_MonsterInformation::Show() {
  const auto* row = _monster ? _monster->pStatus()._tableInfo : nullptr;
  // Leaves before the base Show, so a panel with nothing to tell does not open.
  if (!row) return;
  UIPanel_Base::Show();
  _text_name->SetText(TableManager::GetString(row->_name));
  _text_desc->SetText(TableManager::GetString(row->_description));
  _portrait->Init(row->_res);
  ShowAttack();
  ShowDefence();
}

void UIPanel_MonsterInformation::Hide() {
  // A later Show without a new pMonster therefore finds no row and returns.
  _monster = nullptr;
  UIPanel_Base::Hide();
  _portrait->Release();
}

void UIPanel_MonsterInformation::OnClick_Close() {
  PlayButtonSound();
  Hide();
}

// ---- Lines ----

static std::string RoundedDown(float value) { return std::to_string(engine::ToInt64(std::floor(value))); }
// Rates are shown as whole thousandths: 0.1234 becomes 123, and 1 becomes 1000.
static std::string Thousandths(float rate) { return RoundedDown(rate * 1000); }
// Rounds down to a tenth of a percent: 0.1239 gives floor(123.9) = 123, and so 12.3.
static std::string Percent(float rate) { return engine::Format("{0} %", std::floor(rate * 1000) * 0.1f); }

namespace {

using StatLines = std::vector<Ref<UIPanel_MonsterInformation_Stat_Attribute>>;

// Fills the lines from the top, as far as they go.
class Lines {
 public:
  explicit Lines(const StatLines& lines) : _lines(lines) {
    // Lines that the last monster filled and this one does not need would otherwise stay visible.
    for (const auto& line : lines) line->object().SetActive(false);
  }
  void Add(int32_t title_key, std::string value) {
    // What finds no free line is dropped silently, so the order of the Add calls decides what a
    // short column shows.
    if (_next < _lines.size()) _lines[_next++]->Set(TableManager::GetString(title_key), std::move(value));
  }

 private:
  // Only a reference: the list must outlive this object, as the panel's members do for the locals
  // below.
  const StatLines& _lines;
  size_t _next = 0;
};

}  // namespace

void UIPanel_MonsterInformation::ShowAttack() {
  const MonsterStatus& status = _monster->pStatus();
  const auto base_attack = static_cast<float>(status.pAttMin_Calculated());
  bool is_physical = false, is_magical = false;
  Lines lines(_attributes_1);
  for (const auto& skill : _monster->_skills) {
    const EAttType type = skill->_activeInfo->_att_type;
    // A skill without an attack type gets no line and does not count for the pierce lines.
    if (type == EAttType::None) continue;
    // The damage starts from the lowest attack value: a factor of 1.5 on an attack of 200 shows
    // 300.
    lines.Add(skill->_baseInfo->_name, RoundedDown(skill->_activeInfo->_att_tot * base_attack));
    is_physical |= type == EAttType::Physics;
    is_magical |= type == EAttType::Magic;
  }
  // Accuracy and critical values are left out too when no skill is physical or magical.
  if (!is_physical && !is_magical) return;
  lines.Add(621 /* Accuracy */, Thousandths(status.pAccuracy_Calculated()));
  if (is_physical) lines.Add(622 /* Physical pierce */, Percent(status.pPieRatePhy()));
  if (is_magical) lines.Add(623 /* Magic pierce */, Percent(status.pPieRateMag()));
  lines.Add(624 /* Critical */, Thousandths(status.pCriChance_Calculated()));
  lines.Add(625 /* Critical damage */, Percent(status.pCriDmgRate_Calculated()));
}

void UIPanel_MonsterInformation::ShowDefence() {
  const MonsterStatus& status = _monster->pStatus();
  Lines lines(_attributes_2);
  lines.Add(626 /* HP */, std::to_string(status.pHpMax_Calculated()));
  lines.Add(627 /* Physical defence */, std::to_string(status.pDefPhy_Calculated()));
  lines.Add(628 /* Magic defence */, std::to_string(status.pDefMag_Calculated()));
  lines.Add(629 /* Dodge */, Thousandths(status.pDodChance_Calculated()));
  lines.Add(630 /* Critical dodge */, Thousandths(status.pCriDodChance_Calculated()));
  lines.Add(631 /* Critical damage reduction */, Percent(status.pCriDmgReduceRate_Calculated()));
  lines.Add(632 /* Speed */, engine::Format("{0}", status._move_speed));
}
