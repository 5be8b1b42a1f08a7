#include "ui/framework/panels/UIPanel_MonsterInformation.h"

#include "core/TimeScaler.h"
#include "data/tables/TableManager.h"
#include "tables/Resource.h"
#include "ui/framework/UISound.h"

REGISTER_COMPONENT(UIStatLine);
REGISTER_COMPONENT(UIPanel_MonsterInformation);
OPERATIONS(UIPanel_MonsterInformation, OnClick_Close);

static constexpr auto kPauseOwner = TimeScaler::EPauseOwnerType::MonsterInformation;

void UIStatLine::Set(const std::string& title, std::string value) {
  object().SetActive(true);
  _title->SetText(title);
  _value->SetText(std::move(value));
}

void UIPanel_MonsterInformation::Show() {
  if (!_monster) return;
  UIPanel_Base::Show();
  _text_name->SetText(TableManager::GetString(_monster->_name));
  _text_desc->SetText(TableManager::GetString(_monster->_description));
  ShowPortrait();
  ShowAttack();
  ShowDefence();
  if (TimeScaler* time = TimeScaler::Instance()) time->Pause(kPauseOwner);
}

void UIPanel_MonsterInformation::Hide() {
  _monster.reset();
  UIPanel_Base::Hide();
  if (TimeScaler* time = TimeScaler::Instance()) time->Resume(kPauseOwner);
}

void UIPanel_MonsterInformation::OnClick_Close() {
  PlayButtonSound();
  Hide();
}

void UIPanel_MonsterInformation::ShowPortrait() {
  const auto* row = Table_Resource_Prefab::GetItem(_monster->_res);
  _portrait->object().SetActive(row != nullptr);
  if (!row) return;
  _portrait->SetLook(engine::SkeletonLook::Find(row->_path));
  _portrait->FitInto(engine::RectTransform::Need(_portrait->object()).ParentRect()->Size() * 0.8f);
}

// ---- Lines ----

static std::string Thousandths(float rate) { return engine::Format("{0}", std::floor(rate * 1000)); }
static std::string Percent(float rate) { return engine::Format("{0} %", std::floor(rate * 1000) * 0.1f); }

// Fills the lines from the top, as far as they go.
class Lines {
 public:
  explicit Lines(const std::vector<Ref<UIStatLine>>& lines) : _lines(lines) {
    for (const auto& line : lines) line->object().SetActive(false);
  }
  void Add(int32_t title_key, std::string value) {
    if (_next < _lines.size()) _lines[_next++]->Set(TableManager::GetString(title_key), std::move(value));
  }

 private:
  const std::vector<Ref<UIStatLine>>& _lines;
  size_t _next = 0;
};

void UIPanel_MonsterInformation::ShowAttack() {
  const MonsterInformation& m = *_monster;
  const float base_attack = static_cast<float>(m._att_min_phy + m._att_min_mag);
  bool is_physical = false, is_magical = false;
  Lines lines(_attributes_1);
  for (const auto& skill : m._skills) {
    if (skill._att_type == EAttType::None) continue;
    lines.Add(skill._name, engine::Format("{0}", std::floor(skill._att_tot * base_attack)));
    is_physical |= skill._att_type == EAttType::Physics;
    is_magical |= skill._att_type == EAttType::Magic;
  }
  if (!is_physical && !is_magical) return;
  lines.Add(621, Thousandths(m._accuracy));
  if (is_physical) lines.Add(622, Percent(m._pie_rate_phy));
  if (is_magical) lines.Add(623, Percent(m._pie_rate_mag));
  lines.Add(624, Thousandths(m._cri_chance));
  lines.Add(625, Percent(m._cri_dmg_rate));
}

void UIPanel_MonsterInformation::ShowDefence() {
  const MonsterInformation& m = *_monster;
  Lines lines(_attributes_2);
  lines.Add(626, std::to_string(m._hp_max));
  lines.Add(627, std::to_string(m._def_phy));
  lines.Add(628, std::to_string(m._def_mag));
  lines.Add(629, Thousandths(m._dod_chance));
  lines.Add(630, Thousandths(m._cri_dod_chance));
  lines.Add(631, Percent(m._cri_dmg_reduce_rate));
  lines.Add(632, engine::Format("{0}", m._move_speed));
}
