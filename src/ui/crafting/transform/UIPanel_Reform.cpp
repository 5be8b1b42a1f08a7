// Drawing one option of a piece of equipment anew.
#include "data/GlobalColors.h"
#include "data/lookups/Constants.h"
#include "data/lookups/Items.h"
#include "data/lookups/Production.h"
#include "engine/value/Unicode.h"
#include "game/commands/items/CraftingCommands.h"
#include "ui/crafting/bench/CostTile.h"
#include "ui/crafting/bench/Crafting.h"
#include "ui/crafting/bench/UIPanel_Workbench.h"
#include "ui/framework/Screens.h"

using namespace Crafting;

namespace {

bool IsCombined(const EquipInfo& equip, const EquipOption& option) {
  return option.CombinedOption(equip._baseInfo->_item_level, equip._reinforce);
}

std::string ReformRowText(const EquipInfo& equip, const EquipOption& option) {
  const auto [title, value] = ItemTool::GetOptionColumns(option._option, static_cast<float>(option._value));
  return Format(IsCombined(equip, option) ? "<color=#00ffff>{0}</color> {1}" : "{0} {1}", title,
                engine::ReplaceAll(value, "%", " %"));
}

// The rows of options on the bench, of which the player chooses one, and the question that names the price.
class UIReform_Detail final : public Component {
 public:
  // Lists the options of a piece, with none chosen. The slot may be none.
  void Init(SlotPointer slot) {
    _slot = std::move(slot);
    _selectedOptionIndex = -1;
    const auto equip = _slot ? _slot->Equip() : nullptr;
    for (size_t i = 0; i < _main_options.size(); ++i) {
      const bool is_used = equip && i < equip->_options.size();
      _main_options[i]->SetOnSilently(false);
      ShowPart(_main_options[i], is_used);
      if (is_used) LabelOf(i).SetText(ReformRowText(*equip, equip->_options[i]));
    }
    Show(false);
  }

  // Paints the row of an option that has just been reformed green, and all others plain.
  void Highlight(int32_t index) {
    for (size_t i = 0; i < _main_options.size(); ++i)
      LabelOf(i).color = std::cmp_equal(i, index) ? Color::Hex(0x31C215) : GlobalColors::Default_OptionColor;
  }

  void Show(bool show) {
    object().SetActive(show);
    if (show) Refresh();
  }

  bool IsValidSelectedOption() const { return _selectedOptionIndex >= 0; }

  // The choice stays when its row is unticked.
  void OnValueChange_MainOption() {
    const auto chosen = std::ranges::find_if(_main_options, [](const auto& row) { return row->IsOn(); });
    if (chosen != _main_options.end()) _selectedOptionIndex = static_cast<int32_t>(chosen - _main_options.begin());
  }

  void OnClick_Reform() {
    PlayButtonSound();
    if (RefuseWithoutGold(_needGold) || RefuseWithout(_needItem) || !IsValidSelectedOption()) return;
    auto go_ahead = Bind(this, [this] { engine::Detach(DoReform()); });
    if (!IsCombined(*_slot->Equip(), SelectedOption())) return go_ahead();
    AskThen(Words(1260 /* This option is stronger than chance allows */), go_ahead);
  }

  void OnClick_Close(bool isSound = true) {
    if (isSound) PlayButtonSound();
    Show(false);
  }

  FIELDS(Component, _main_options, _chosen, _cost_gold, _cost_material, _effect)

 private:
  Text& LabelOf(size_t row) const { return *_main_options[row]->object().GetComponentInChildren<Text>(true); }
  const EquipOption& SelectedOption() const { return _slot->Equip()->_options.at(_selectedOptionIndex); }

  void Refresh() {
    const EquipInfo& equip = *_slot->Equip();
    const auto gold = ReformGold(equip._baseInfo->_item_level, equip._reform);
    const auto dust = ReformMaterials();
    _needGold = gold.value_or(0);
    _needItem = {DustOf(*equip._baseInfo), dust.value_or(0)};
    _chosen->SetText(ReformRowText(equip, SelectedOption()));
    _cost_gold->ShowLine(ItemId::kGold, gold ? Words(1258 /* Gold: {0} */, *gold) : "N/A", _needGold);
    const std::string& material = TableManager::GetItemName(_needItem.item_id);
    _cost_material->ShowLine(_needItem.item_id, dust ? Words(1259 /* {0} x {1} */, material, *dust) : "N/A",
                             _needItem.count);
    PlayEquipSound(_slot);
  }

  // It goes on when the bench is closed, so that gold and dust are always taken.
  Task<> DoReform() {
    if (!IsValidSelectedOption()) co_return;
    const int32_t index = _selectedOptionIndex;
    const int64_t gold = _needGold;
    const ItemCount dust = _needItem;
    const Job<bool> answer;
    Show(false);
    WebClientController::Item_Reform(InvenIdOf(*_slot, 0), EquipIdOf(*_slot, 0), index, Finisher(answer));
    const bool is_reformed = co_await answer;
    if (!is_reformed) co_return;

    PayGold(gold);
    Inventory::Instance().ReduceInvenItem(dust.item_id, dust.count);
    BroadcastChangedInven();
    Highlight(index);
    Tell(1261 /* The option has been reformed! */);
    PlayUISound(sound::UI_Reinforce_Success3);
    PlayEffect(_effect);
  }

  std::vector<Ref<Toggle>> _main_options;
  Ref<Text> _chosen;
  Ref<CostTile> _cost_gold, _cost_material;
  Ref<SceneObject> _effect;
  SlotPointer _slot;
  int64_t _needGold = 0;
  ItemCount _needItem;
  int32_t _selectedOptionIndex = -1;
};

class UIPanel_Reform final : public UIPanel_ItemBench {
 public:
  void OnBtnReform() {
    PlayButtonSound();
    _detail->IsValidSelectedOption() ? _detail->Show(true) : Tell(1255 /* Choose an option first */);
  }

  FIELDS(UIPanel_ItemBench, _detail)

 private:
  void MakeSlots() override {
    MakeGrid(SlotType::Reform_Inventory, true);
    MakeView(*_slot_registed, Inventory::Instance().pSlot_reformRegisted(), SlotType::Reform_RegisterItem,
             kEquipmentCaption);
  }

  void Regist(const SlotPointer& slot) override {
    if (!slot->Equip()) return Tell(1254 /* Only equipment can be reformed */);
    if (slot->Equip()->_options.empty()) return Tell(1253 /* This has no options to reform */);
    Register(*slot);
    _detail->Highlight(-1);
  }

  void Redraw() override {
    UIPanel_ItemBench::Redraw();
    _detail->Init(Registered());
  }

  bool OnBackKey() override {
    const bool is_asking = _detail->object().IsActive();
    if (is_asking) _detail->OnClick_Close(false);
    return is_asking;
  }

  Ref<UIReform_Detail> _detail;
};

}  // namespace

REGISTER_COMPONENT(UIReform_Detail);
OPERATIONS(UIReform_Detail, OnValueChange_MainOption, OnClick_Reform, OnClick_Close);
REGISTER_COMPONENT(UIPanel_Reform);
OPERATIONS(UIPanel_Reform, OnBtnReform);
