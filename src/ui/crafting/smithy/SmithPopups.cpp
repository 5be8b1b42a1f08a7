/*
 * Shows the smith at work and then what has come of it. A progress popup stores a callback in
 * Show, and DoProgress runs the bar whose end calls it, so Show has to come first. The result
 * popups open on a slot or an item, play their sound and animation, and compare or list the stats
 * of the piece. Reinforcing, mending and unsealing share the base classes and differ in what a tap
 * does and which lines are shown.
 */
#include "ui/crafting/smithy/SmithPopups.h"

#include "engine/tween/Sequence.h"
#include "tables/Production.h"
#include "ui/crafting/bench/Crafting.h"
#include "ui/items/PieceNames.h"

using namespace Crafting;

REGISTER_COMPONENT(UIPanel_EquipUpgrade_Popup_Progress);
OPERATIONS(UIPanel_EquipUpgrade_Popup_Progress, OnClick_ProgressBackground);
REGISTER_COMPONENT(UIPanel_EquipFix_Popup_Progress);
OPERATIONS(UIPanel_EquipFix_Popup_Progress, OnClick_ProgressBackground);
REGISTER_COMPONENT(UIPanel_EquipUpgrade_Popup_Success);
REGISTER_COMPONENT(UIPanel_EquipUpgrade_Popup_Failed);
REGISTER_COMPONENT(UIPanel_EquipFix_Popup_Success);
REGISTER_COMPONENT(UIPanel_EquipFix_Popup_Failed);
REGISTER_COMPONENT(UIPanel_EquipUnseal_Popup_Success);
REGISTER_COMPONENT(UIPanel_EquipUnseal_Popup_Failed);

// ---- The smith at work ----

void SmithProgressPopup::Show(const Table_Item_Base::Values& baseInfo, sound beat, std::function<void()> onEnd) {
  _onEnd = std::move(onEnd);
  Open(baseInfo, beat);
}

void SmithProgressPopup::DoProgress() {
  engine::Sequence run(*this);
  // Adds one stretch of the bar, whose length in time is a share of Pace().
  const auto fill = [&](float to, float share_of_pace) {
    run.Append(engine::TweenTo(*_progress, &Image::fill, to, Pace() * share_of_pace).With(Ease::OutCubic));
  };
  // The bar slows and halts on its way and stops at 0.99, not at full. With a pace of 2 the
  // stretches take 2, 1 and 1.5 seconds and the waits 0.5 and 0.6, so 5.6 seconds in all.
  fill(0.8f, 1);
  fill(0.95f, 0.5f);
  run.Wait(0.5);
  fill(0.99f, 0.75f);
  run.Wait(0.6);
  _run = run.OnEnd(Bind(this, &SmithProgressPopup::End));
}

void SmithProgressPopup::OnBeat() {
  aniObject->skeleton().Play("01_Upgrade_Strike", false);
  Strike();
}

void SmithProgressPopup::End() {
  // The callback is taken out before it is called. It thus runs once at most, and one that shows
  // the popup again does not have its new callback wiped.
  if (const auto onEnd = std::exchange(_onEnd, nullptr)) onEnd();
}

void UIPanel_EquipUpgrade_Popup_Progress::OnClick_ProgressBackground() {
  PlayUISound(sound::UI_Reinforce_Progress_Weapon3);
  // A tap here jumps to the end of the bar instead of waiting for it.
  _run.Complete();
}

void UIPanel_EquipFix_Popup_Progress::OnClick_ProgressBackground() {
  PlayUISound(sound::UI_Reinforce_Progress_Weapon3);
  // A tap here does not shorten the bar; it adds a strike, unless the effect of the last one is
  // still showing.
  if (!_effect_Progress->IsActive()) OnBeat();
}

// ---- What has come of reinforcing ----

void UIPanel_EquipUpgrade_Popup_Success::Show(const SlotPointer& slot, std::function<void()> onEnd,
                                              const EquipInfo& prevItemInfo) {
  const auto equip = OpenOn(slot, std::move(onEnd));
  if (!equip) return;
  aniObject->skeleton().Play("02_Upgrade_Power_Success", false);
  Celebrate();
  ShowLabel(_upgradeLevel, NameOfLevel(equip->_reinforce));
  ShowStats(*equip, prevItemInfo);
  using enum EEquipOption;
  size_t line = 0;
  // The attributes go to the text lines in this order, so _options must hold at least six; at()
  // throws if it is shorter.
  for (const EEquipOption type : {Str, Int, Con, Wis, Dex, Luk})
    ShowOption(*_options.at(line++), type, *equip, prevItemInfo);
}

// The same attribute may stand in the list several times, so its values are added up; none gives
// 0.
static int32_t SumOf(const std::vector<EquipOption>& options, EEquipOption type) {
  int32_t sum = 0;
  for (const EquipOption& option : options)
    if (option._option == type) sum += option._value;
  return sum;
}

// What crafting has added to an attribute counts with it.
void UIPanel_EquipUpgrade_Popup_Success::ShowOption(Text& line, EEquipOption type, const EquipInfo& equip,
                                                    const EquipInfo& before) {
  const auto text_of = [type](int32_t value) {
    return ItemTool::GetOptionString_Value(type, static_cast<float>(value));
  };
  // The change compares only the drawn options, so what crafting gave never counts as a gain. With
  // 5 drawn before, 8 now and 4 from crafting, the change is 3 and the value 12, which reads "12
  // (+3)".
  const int32_t drawn = SumOf(equip._options, type), change = drawn - SumOf(before._options, type);
  const int32_t value = drawn + (Table_Item_Production::GetItem(equip.Key()) ? SumOf(equip._produce_options, type) : 0);
  // Zero is greyed, and a value that fell or stayed the same is shown plain, without the
  // difference.
  line.SetText(value == 0    ? "<color=#948DB0>0</color>"
               : change <= 0 ? text_of(value)
                             : Format("<color=#D8B514>{0}<color=#00ee00> (+{1})</color></color>", text_of(value),
                                      text_of(change)));
}

void UIPanel_EquipUpgrade_Popup_Failed::Show(const EquipInfo& itemInfo, bool destoryItem, bool is_protected,
                                             std::function<void()> onEnd) {
  Open(std::move(onEnd));
  PlayUISound(sound::UI_Reinforce_Failed);
  // The icon is made of halves that both carry the same picture, so that they can part when the
  // piece breaks.
  for (const auto& half : _icons) ItemTool::SetItemIcon(nullptr, half.get(), &itemInfo);
  aniObject->skeleton().Play("03_Upgrade_Failed", false);
  FailedIconSetting(destoryItem ? 100 : 0);
  _destoryText->SetText(Words(destoryItem    ? 3080 /* It shattered */
                              : is_protected ? 3140 /* The scroll burnt up in its place */
                                             : 244000 /* It is as it was */));
  slotParent->SetActive(destoryItem);
  // Only a destroyed piece leaves something behind; otherwise the slot for it is hidden and stays
  // unfilled.
  if (!destoryItem) return;
  // What is left depends on the level that the piece had reached, so itemInfo has to be the piece
  // as it was before it broke.
  const ItemCount left = DestructionCompensation(itemInfo.Key(), itemInfo._reinforce);
  _compensation->Init(MakePreviewSlot(left.item_id, left.count), {.type = SlotType::Reward, .isShowName = true});
}

void UIPanel_EquipUpgrade_Popup_Failed::FailedIconSetting(float animXValue) {
  // The sign flips for each half. With 100 the first moves to -100 and turns to 20 degrees, the
  // second to 100 and -20. With 0 both stay together and upright.
  float way = -animXValue;
  for (const auto& half : _icons) {
    engine::LocalMoveXTo(half->object(), way, 1).From(0);
    engine::RotateTo(half->object(), -way / 5, 1).From(0);
    way = -way;
  }
}

// ---- What has come of mending and unsealing ----

void SmithSheet::Show(const SlotPointer& slot, std::function<void()> onEnd) {
  const auto equip = OpenOn(slot, std::move(onEnd));
  if (!equip) return;
  _is_success ? Celebrate() : PlayUISound(sound::UI_Reinforce_Failed);
  // The level is named only by sheets that ask for it, and only for a piece that has been
  // reinforced.
  if (_names_level && equip->_reinforce > 0) ShowLabel(_upgradeLevel, NameOfLevel(equip->_reinforce));
  ShowStats(*equip);
  ShowOptions(*equip);
}
