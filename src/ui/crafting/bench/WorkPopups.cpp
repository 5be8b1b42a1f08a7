#include "ui/crafting/bench/WorkPopups.h"

#include "data/GlobalColors.h"
#include "ui/crafting/bench/Crafting.h"
#include "ui/items/information/ItemLines.h"

using namespace Crafting;

OPERATIONS(ResultPopup, OnBtnClose);

// ---- Progress ----

void ProgressPopup::Open(const Table_Item_Base::Values& baseInfo, sound beat) {
  Hide();
  object().SetActive(true);
  _run.Kill();
  _progress->fill = 0;
  ItemTool::SetItemIcon(nullptr, _icon.get(), baseInfo._icon, baseInfo._rarity);
  StartRoutine(CoPlayEffect(beat));
}

Task<> ProgressPopup::CoPlayEffect(sound beat) {
  while (true) {
    if (beat != sound::None) PlayUISound(beat);
    OnBeat();
    co_await engine::Seconds(1);
  }
}

void ProgressPopup::Strike() {
  PlayEffect(_effect_Progress);
  SceneObject& icon = _icon->object();
  engine::KillTweens(icon);
  engine::ScaleTo(icon, 0.8f, 0.3f).From(1).With(Ease::OutBounce).OnEnd([&icon] { icon.SetLocalScale({1, 1, 1}); });
}

// ---- Results ----

void ResultPopup::Open(std::function<void()> onEnd) {
  _onEnd = std::move(onEnd);
  object().SetActive(true);
}

void ResultPopup::Celebrate(float seconds) {
  PlayEffect(_effect_Success);
  engine::ScaleTo(_icon->object(), 1, seconds).From(0).With(Ease::OutBack);
  PlayUISound(sound::UI_Reinforce_Success1);
}

void ResultPopup::OnBtnClose(bool isSound) {
  if (isSound) PlayButtonSound();
  object().SetActive(false);
  if (const auto onEnd = std::exchange(_onEnd, nullptr)) onEnd();
}

std::shared_ptr<EquipInfo> StatSheetPopup::OpenOn(const SlotPointer& slot, std::function<void()> onEnd) {
  const auto equip = RowIn(slot) ? slot->Equip() : nullptr;
  Open(std::move(onEnd));
  if (!equip) return OnBtnClose(false), nullptr;
  ItemTool::SetItemIcon(nullptr, _icon.get(), equip.get());
  ItemLines::ShowName(*_name, *equip);
  ShowPart(_upgradeLevel, false);
  ShowPart(_option_legend, false);
  return equip;
}

void StatSheetPopup::ShowStats(const EquipInfo& equip, bool shows_growth) {
  const auto show = [shows_growth](Text& label, std::string value, bool is_there, bool has_changed, int32_t growth) {
    if (shows_growth && has_changed)
      value += Format(growth >= 0 ? " <color=#6FBF5F>(+{0})</color>" : " <color=#FF9A8F>({0})</color>", growth);
    label.SetText(is_there ? value : "<color=#948DB0>0</color>");
  };
  const auto show_range = [&](Text& label, int32_t min, int32_t max, int32_t first_min, int32_t first_max) {
    show(label, Format("{0} - {1}", min, max), min != 0 && max != 0, min != first_min || max != first_max,
         min - first_min);
  };
  const auto show_value = [&](Text& label, int32_t value, int32_t first) {
    show(label, std::to_string(value), value != 0, value != first, value - first);
  };
  show_range(*_att_phy, equip._att_min_phy, equip._att_max_phy, equip._att_min_phy_WhenStarted,
             equip._att_max_phy_WhenStarted);
  show_range(*_att_mag, equip._att_min_mag, equip._att_max_mag, equip._att_min_mag_WhenStarted,
             equip._att_max_mag_WhenStarted);
  show_value(*_def_phy, equip._def_phy, equip._def_phy_WhenStarted);
  show_value(*_def_mag, equip._def_mag, equip._def_mag_WhenStarted);
  show_value(*_hp, equip._hp, equip._hp_WhenStarted);
  show_value(*_mp, equip._mp, equip._mp_WhenStarted);
}

void StatSheetPopup::ShowOptions(const EquipInfo& equip) {
  std::vector<std::string> lines;
  for (const EquipOption& option : equip._options)
    lines.push_back(Format("{0}  <color=#D8B514>{1}</color>", ItemTool::GetOptionString_Title(option._option),
                           ItemTool::GetOptionString_Value(option._option, static_cast<float>(option._value))));
  for (const RuneOption& rune : equip._rune_options) lines.push_back(EngravedLine(rune));
  ShowLines(lines);
  if (equip._baseInfo->_rarity != EEquipRarity::Legend) return;
  ShowLabel(_option_legend, ItemTool::GetLegendOptionString(equip.Key(), equip._is_sealed, equip._reinforce,
                                                            equip._reinforce, GlobalColors::_legendOpt_white,
                                                            ItemLines::kNotApplied, GlobalColors::_legendOpt_white));
}

void StatSheetPopup::ShowLines(const std::vector<std::string>& lines) {
  for (size_t i = 0; i < _options.size(); ++i) ShowLabel(_options[i], i < lines.size() ? lines[i] : "");
}
