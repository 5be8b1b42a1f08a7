/*
 * Drives the popups that other work screens build on: one for the wait and two for the result. The
 * wait runs a routine that repeats a sound and calls OnBeat, while the bar itself is moved by
 * derived classes through `_run`. A result keeps the action it was opened with until OnBtnClose
 * hides it and runs that action once. The stat sheet adds the texts about a piece of equipment,
 * and OpenOn has to come before its other methods fill them.
 */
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
  // A bar still running from an earlier showing would go on filling after the reset to 0.
  _run.Kill();
  _progress->fill = 0;
  ItemTool::SetItemIcon(nullptr, _icon.get(), baseInfo._icon, baseInfo._rarity);
  StartRoutine(CoPlayEffect(beat));
}

Task<> ProgressPopup::CoPlayEffect(sound beat) {
  // The first beat comes at once, the next ones a second apart. The loop has no end of its own, so
  // the routine has to be stopped from outside.
  while (true) {
    if (beat != sound::None) PlayUISound(beat);
    OnBeat();
    co_await engine::Seconds(1);
  }
}

void ProgressPopup::Strike() {
  PlayEffect(_effect_Progress);
  SceneObject& icon = _icon->object();
  // A strike may come while the last one still runs. Each shrinks the icon from 1 to 0.8 in 0.3
  // seconds, and the end action puts it back to full size.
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
  // The action is taken out before it runs, so it may open this popup again with a new one, and a
  // second close does not repeat it.
  if (const auto onEnd = std::exchange(_onEnd, nullptr)) onEnd();
}

std::shared_ptr<EquipInfo> StatSheetPopup::OpenOn(const SlotPointer& slot, std::function<void()> onEnd) {
  const auto equip = RowIn(slot) ? slot->Equip() : nullptr;
  Open(std::move(onEnd));
  // Closing right after opening runs `onEnd`, so a caller that waits for it is not left hanging.
  if (!equip) return OnBtnClose(false), nullptr;
  ItemTool::SetItemIcon(nullptr, _icon.get(), equip.get());
  ItemLines::ShowName(*_name, *equip);
  ShowPart(_upgradeLevel, false);
  ShowPart(_option_legend, false);
  return equip;
}

void StatSheetPopup::ShowStats(const EquipInfo& equip, const EquipInfo& before) {
  using Value = int32_t EquipInfo::*;
  const auto show = [&](Text& label, Value value, Value max = nullptr) {
    // From 120 to 135 gives "135 (+15)", and back again "120 (-15)", where the minus comes from
    // the number. For a range only the lower end is compared: 90 - 140 becoming 100 - 150 shows
    // (+10).
    const int32_t now = equip.*value, growth = now - before.*value;
    std::string text = std::to_string(now) + (max ? Format(" - {0}", equip.*max) : "");
    if (growth != 0)
      text += Format(growth > 0 ? " <color=#6FBF5F>(+{0})</color>" : " <color=#FF9A8F>({0})</color>", growth);
    // A value of 0, or a range whose upper end is 0, is shown as a bare 0, without its growth.
    label.SetText(now != 0 && (!max || equip.*max != 0) ? text : "<color=#948DB0>0</color>");
  };
  show(*_att_phy, &EquipInfo::_att_min_phy, &EquipInfo::_att_max_phy);
  show(*_att_mag, &EquipInfo::_att_min_mag, &EquipInfo::_att_max_mag);
  show(*_def_phy, &EquipInfo::_def_phy);
  show(*_def_mag, &EquipInfo::_def_mag);
  show(*_hp, &EquipInfo::_hp);
  show(*_mp, &EquipInfo::_mp);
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
  // Labels beyond the list get an empty text, which removes lines of an earlier item; lines beyond
  // the labels are dropped.
  for (size_t i = 0; i < _options.size(); ++i) ShowLabel(_options[i], i < lines.size() ? lines[i] : "");
}
