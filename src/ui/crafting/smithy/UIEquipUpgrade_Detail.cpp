/*
 * Works out what a piece becomes with one more level and lets the player pay for it. Prepare finds
 * the table row, the future piece and the costs; the Update methods draw from these, setting
 * future values against present ones. StepCard holds what both cards share, while
 * UIEquipUpgrade_Detail adds the chance, the risk of losing the piece and the request. When a
 * result popup ends, it closes the card, which runs the callback.
 */
#include "ui/crafting/smithy/UIEquipUpgrade_Detail.h"

#include "data/PlayedHero.h"
#include "data/lookups/Rows.h"
#include "data/lookups/SmithStep.h"
#include "records/Item.h"
#include "records/Player.h"
#include "ui/crafting/bench/Crafting.h"
#include "ui/crafting/smithy/SmithPopups.h"
#include "ui/framework/Screens.h"
#include "ui/items/PieceNames.h"

using namespace Crafting;

REGISTER_COMPONENT(UIEquipUpgrade_Detail);
OPERATIONS(UIEquipUpgrade_Detail, OnBtnUpgrade);

const ReinforceStep* StepOf(const EquipInfo& equip) {
  // The cap keeps a piece at +15 on row 15, and IsAtTop relies on this: at +7 the next level is 8,
  // but at +15 it is 15, which the piece already has.
  return RowOf<Table_ItemReinforceRatio>(std::min(equip._reinforce + 1, kHighestReinforce));
}

int32_t PlayedChanceOf(const ReinforceStep& step) {
  return ReinforceChance(step, TheHero().upgrade ? TheHero().upgrade->ReinforceSuccessRatioUp() : 0);
}

bool IsPracticeGear(int32_t itemKey) { return itemKey == 1003000 || itemKey == 1003001; }

// ---- What reinforcing and grading up share ----

void StepCard::OnBtnClose(bool isSound) {
  PieceCard::OnBtnClose(isSound);
  // The callback is emptied before it runs, so a second close does not repeat it, and it may
  // itself show the card again with a new one.
  if (const auto closed = std::exchange(callback, nullptr)) closed();
}

bool StepCard::Prepare() {
  _reinforceTableInfo = StepOf(*_equipInfo);
  if (!_reinforceTableInfo) return false;
  _nextLevel = _reinforceTableInfo->_key;
  // AfterStep asks IsAtTop, which compares with `_nextLevel`, so the level has to be set first.
  _after = AfterStep();
  _needGold = ReinforceGold(*_reinforceTableInfo, *_equipInfo->_baseInfo);
  _needReinforceScroll = ReinforceScroll(*_equipInfo->_baseInfo);
  return true;
}

int32_t StepCard::VestedText() const {
  return IsFreedByRune(_equipInfo.get()) ? 2105 /* Free to trade */ : PieceCard::VestedText();
}

void StepCard::UpdateItemProperty() {
  ShowBadge(std::to_string(GradeOfLevel(_nextLevel).step), _nextLevel);
  _text_upgrade_level->SetText(IsAtTop() ? "<color=#21DF22>MAX</color>" : DescribeStep());
}

// A rise of 5 gives " (+5)" and a fall of 3 gives " (-3)", where the minus comes from the number
// itself.
static std::string RiseText(int32_t rise) { return rise == 0 ? "" : Format(rise > 0 ? " (+{0})" : " ({0})", rise); }

static std::string GetStr_Value_Option(const EquipOption& option, int32_t before) {
  const auto text_of = [&](int32_t value) {
    return ItemTool::GetOptionString_Value(option._option, static_cast<float>(value));
  };
  const int32_t growth = ItemTool::SubtractionOption(option._option, option._value, before);
  return Format("<color=#b4bac1>{0}  {1}{2}</color>", ItemTool::GetOptionString_Title(option._option),
                text_of(option._value), growth > 0 ? Format(" (<color=#d8b514>+{0}</color>)", text_of(growth)) : "");
}

void StepCard::UpdateMainStat() {
  const EquipInfo& equip = *_after;
  if (std::ranges::any_of(kMainStats, [&](const MainStat& stat) { return stat.IsOn(equip); }))
    AddTitle(3004 /* Stats */);
  for (const MainStat& stat : kMainStats) {
    if (!stat.IsOn(equip)) continue;
    const std::string most = stat.max ? Format(" - {0}", equip.*stat.max) : "";
    AddMainOption(Format("{0}<color=#D58CFF>  {1}{2}{3}</color>", Words(stat.title), equip.*stat.value, most,
                         RiseText(equip.*stat.value - (*_equipInfo).*stat.value)));
  }
}

void StepCard::AddOptions(int32_t title, std::vector<EquipOption> EquipInfo::*list) {
  const auto &options = (*_after).*list, &before = (*_equipInfo).*list;
  if (!options.empty()) AddTitle(title);
  // The two lists are paired by position, so the present piece needs an entry, in the same order,
  // for each option of the future one.
  for (size_t i = 0; i < options.size(); ++i) AddMainOption(GetStr_Value_Option(options[i], before[i]._value));
}

void StepCard::UpdateOptions() {
  AddOptions(3006 /* Options */, &EquipInfo::_options);
  AddOptions(CraftedOptionsTitle(), &EquipInfo::_produce_options);
  AddRunes(*_after);
  AddDesc(Words(3199 /* By then the smith has added +{0} to its options */, _reinforceTableInfo->_effect_stats));
}

void StepCard::UpdateNeedItem() {
  ShowPart(_btnUpgrade, !IsAtTop());
  _scroll_wrapper_needItem->SetActive(!IsAtTop());
  // A missing price is drawn as 0, but it does not make the step free: RefuseWithoutMeans turns it
  // down.
  _cost_gold->ShowGold(_needGold.value_or(0));
  _cost_scroll->ShowItems(_needReinforceScroll.value_or(ItemCount{}));
}

bool StepCard::RefuseWithoutMeans(bool takes_gold) const {
  // The comma runs Tell first and then returns true. Both prices must exist, even when
  // `takes_gold` is false and the gold itself goes unchecked.
  if (!_needGold || !_needReinforceScroll) return Tell(230 /* The item can't be reinforced */), true;
  return (takes_gold && RefuseWithoutGold(*_needGold)) || RefuseWithout(*_needReinforceScroll);
}

std::shared_ptr<EquipInfo> StepCard::AfterStep() const {
  // The step is taken on a copy of the record, so the player's piece keeps its values. At the top
  // no step is taken, and the card shows no growth.
  const auto record = std::make_shared<DBGame_tb_item_option>(*_equipInfo->_raw_options);
  if (!IsAtTop()) ItemTool::TakeStep(_equipInfo->Type(), *record);
  return ItemTool::CreateEquip(_equipInfo->Key(), record);
}

std::shared_ptr<EquipInfo> StepCard::KeepPiece() const {
  const auto kept = std::make_shared<EquipInfo>(*_equipInfo);
  // Copying the piece copies just the pointer to its record. Without a record of its own, the kept
  // piece would change along with the real one.
  if (kept->_raw_options) kept->_raw_options = std::make_shared<DBGame_tb_item_option>(*kept->_raw_options);
  return kept;
}

// ---- Reinforcing ----

void UIEquipUpgrade_Detail::Show(int32_t inven_id, int32_t equip_id, int32_t protect_inven_id,
                                 std::function<void()> on_close) {
  _protect_inven_id = protect_inven_id;
  callback = std::move(on_close);
  Open(inven_id, equip_id);
}

std::string UIEquipUpgrade_Detail::DescribeStep() {
  constexpr int32_t kMillion = 1'000'000;
  const int32_t chance = PlayedChanceOf(*_reinforceTableInfo), step = GradeOfLevel(_equipInfo->_reinforce).step;
  ShowChance(ChanceText(chance), static_cast<float>(chance) / 10'000);
  // Chances count in millionths, so 10,000 make one percent: a chance of 253,000 is 25.3%, and the
  // risk is 747,000 / 10,000, shown as 74.7%.
  ShowLabel(_text_risk, IsAtRisk() ? Words(244901 /* If it fails ({0}), it shatters */,
                                           Format("{0:0.##}%", (kMillion - chance) / 10'000.0f))
                                   : "");
  return Format("{0} > {1}", step, step + 1);
}

bool UIEquipUpgrade_Detail::IsAtRisk() const {
  // The piece is at risk when no protection scroll is laid down, the step has a protection to
  // offer, and the hero's own chance, bonus included, falls short of certainty.
  return _protect_inven_id == kNoSlot && ItemTool::ProtectionOf(*_equipInfo->_raw_options).count > 0 &&
         PlayedChanceOf(*_reinforceTableInfo) < 1'000'000;
}

void UIEquipUpgrade_Detail::OnBtnUpgrade() {
  PlayButtonSound();
  if (_isWorking || RefuseWithoutMeans(true)) return;
  auto begin = Bind(this, [this] {
    // The player may take a while to answer the question, so the card checks again that no work
    // has begun.
    if (!_isWorking) StartRoutine(CoUpgrade());
  });
  const bool is_dear = EquipIdOf(*_slot) != kNoSlot || IsPrecious(*_slot);
  // The question is put if the piece is both dear and at risk; otherwise the work begins at once.
  if (!is_dear || !IsAtRisk()) return begin();
  AskThen(Words(244902 /* {0} may shatter. Go on? */, NamesOf({_slot})), begin);
}

Task<> UIEquipUpgrade_Detail::CoUpgrade() {
  constexpr int32_t kDestroyed = 0, kReinforced = 1, kSpared = 2;
  // Taken before the request, because both popups need the piece as it was.
  const auto prevSelectEquip = KeepPiece();
  const Job<int32_t> answer;
  Inventory::Instance().RequestPacket_ReinforceItem(_slot, _needReinforceScroll->item_id, _needReinforceScroll->count,
                                                    _protect_inven_id, Finisher(answer));
  const int32_t result = co_await CoWork(answer);
  if (result == Inventory::kNotAnswered) co_return;

  const auto close = Bind(this, [this] { OnBtnClose(false); });
  if (result == kReinforced) {
    _popupSuccess->Show(_slot, close, *prevSelectEquip);
  } else {
    // Any answer but kReinforced counts as a failure. The scroll is reported as used up if the
    // piece was spared and a scroll had been laid down.
    _popupFailed->Show(*prevSelectEquip, result == kDestroyed, result == kSpared && _protect_inven_id != kNoSlot,
                       close);
  }
}
