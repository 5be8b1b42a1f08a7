// Taking equipment apart, five pieces at a time.
#include "core/GameOption.h"
#include "data/PlayedHero.h"
#include "engine/storage/Preferences.h"
#include "game/commands/items/CraftingCommands.h"
#include "records/Player.h"
#include "ui/crafting/bench/Crafting.h"
#include "ui/crafting/bench/UIPanel_Workbench.h"
#include "ui/crafting/transform/UIDisassembleResult.h"
#include "ui/framework/Screens.h"
#include "ui/items/grids/UIInventorySlots.h"

using namespace Crafting;

namespace {

// Asks up to which rarity the bench may help itself from the bags.
class UIDisassemble_AskAuto final : public Component {
 public:
  using Answer = std::function<void(EEquipRarity rarity, bool repeats)>;

  // `onBtn` runs only if the player says yes.
  void Show(Answer onBtn) {
    _onBtn = std::move(onBtn);
    object().SetActive(true);
    const int32_t kept = engine().Get<engine::Preferences>().GetInt(kRarityKey, 1);
    _rarity = static_cast<EEquipRarity>(kept);
    if (kept >= 1 && kept <= std::ssize(_toggles)) _toggles[kept - 1]->SetOnSilently(true);
    ShowPart(_toggle_auto, TheHero().paiduser);
  }

  void Hide() {
    GameOption& options = GameOption::Instance();
    if (std::exchange(options._auto_disassemble, _toggle_auto->IsOn()) != _toggle_auto->IsOn()) options.Save();
    object().SetActive(false);
  }

  // Each toggle calls it, the one that goes off too.
  void OnChangedOptions(int32_t rarity) {
    if (!_toggles.at(rarity - 1)->IsOn()) return;
    PlayButtonSound();
    _rarity = static_cast<EEquipRarity>(rarity);
    auto& preferences = engine().Get<engine::Preferences>();
    preferences.SetInt(kRarityKey, rarity);
    preferences.Save();
  }

  void OnClick_OnToggleAuto() { PlayButtonSound(); }

  void OnBtnConfrim() {
    OnBtnCancel();
    _onBtn(_rarity, TheHero().paiduser && _toggle_auto->IsOn());
  }

  void OnBtnCancel() {
    PlayButtonSound();
    Hide();
  }

  FIELDS(Component, _toggles, _toggle_auto)

 private:
  static constexpr char kRarityKey[] = "UIDisassemble_AskAuto_EquipRarity";

  std::vector<Ref<Toggle>> _toggles;  // from Common to Epic
  Ref<Toggle> _toggle_auto;
  Answer _onBtn;
  EEquipRarity _rarity = EEquipRarity::Common;
};

class UIPanel_Disassemble final : public UIPanel_LinkBench {
 public:
  void Show() override {
    UIPanel_LinkBench::Show();
    _effect_disassemble->SetActive(false);
    _toggle_AutoAllTake->SetOnSilently(GameOption::Instance()._isAutoAllTake);
    _askAuto->Hide();
    UIDisassembleResult::HoldsAnything() ? ShowResult() : ShowPart(_result, false);
  }

  void OnBtnDisassemble() {
    const std::vector<SlotPointer> pieces = Registered();
    auto go_ahead = Bind(this, [this] { engine::Detach(DoDisassemble(GameOption::Instance()._isAutoAllTake)); });
    if (std::ranges::none_of(pieces, [](const SlotPointer& piece) { return RowIn(piece)->_sell_msg; }))
      return go_ahead();
    PlayButtonSound();
    AskThen(Words(1154 /* There's something precious among them */), go_ahead);
  }

  void OnBtnDisassemble_Auto() {
    PlayButtonSound();
    _inventory_slots->OnClick_CancelBatchSelect_NotSound();
    _askAuto->Show(Bind(
        this, [this](EEquipRarity rarity, bool repeats) { engine::Detach(CoDoDisassembleAuto(rarity, repeats)); }));
  }

  void OnBtnAutoAllTake() {
    PlayButtonSound();
    GameOption::Instance()._isAutoAllTake = _toggle_AutoAllTake->IsOn();
    GameOption::Instance().Save();
  }

  // Sorting moves the items under the links, so the bench is cleared first.
  void OnClick_OderingInventory() {
    PlayButtonSound();
    ClearBench();
    Refresh();
    Inventory::Instance().Ordering_Method_ASC();
  }

  void OnClick_OrderASC() {
    UIManager::Instance()->ShowMessageBox(Words(1982 /* Tidy up your bags? */), EMessageBoxType::ConfirmCancel,
                                          Bind(this,
                                               [this](bool confirmed) {
                                                 if (confirmed) OnClick_OderingInventory();
                                               }),
                                          Words(1983 /* Tidy up */));
  }

  FIELDS(UIPanel_LinkBench, _btnDisassemble, _result, _effect_disassemble, _toggle_AutoAllTake, _askAuto)

 private:
  void MakeSlots() override {
    MakeGrid(SlotType::Disassemble_Inventory);
    MakeViews(Inventory::Instance().pSlots_disassembleRegisted(), SlotType::Disassemble_RegisterItem);
  }

  int32_t WrongItemText() const override { return 1153 /* Only equipment from your bags can be taken apart */; }

  void Redraw() override {
    UIPanel_LinkBench::Redraw();
    _btnDisassemble->interactable = !Registered().empty();
  }

  bool OnBackKey() override {
    const bool is_asking = _askAuto->object().IsActive();
    if (is_asking) _askAuto->Hide();
    return is_asking;
  }

  // Both grids stay on the same bag.
  void ShowResult() {
    _inventory_slots->OnClick_CancelBatchSelect_NotSound();
    _result->Init(_inventory_slots->pSelectedBag(),
                  Bind(this, [this] { _inventory_slots->SelectBag(_result->pInventorySlots()->pSelectedBag()); }));
  }

  // Takes apart what lies on the bench. Tells whether that has worked, and with `isAutoTake` whether all of the yield has
  // found room.
  Task<bool> DoDisassemble(bool isAutoTake) {
    std::vector<int32_t> ids;
    for (const SlotPointer& piece : Registered()) ids.push_back(piece->_id);
    if (ids.empty() || std::exchange(_isDisassembling, true)) co_return false;
    ids.resize(5, kNoSlot);
    PlayEffect(_effect_disassemble);
    PlayUISound(sound::UI_Disassemble);
    const Job<int32_t> answer;
    WebClientController::Item_Disassemble_Many(ids[0], ids[1], ids[2], ids[3], ids[4], Finisher(answer));
    const int32_t result = co_await answer;
    _isDisassembling = false;
    if (result == 0) Tell(385 /* That can't be done right now */);
    if (result != 1) {
      _effect_disassemble->SetActive(false);
      co_return false;
    }
    ClearBench();
    Refresh();
    Tell(1155 /* All in pieces! */);
    ShowResult();
    if (!isAutoTake) co_return true;
    co_return co_await _result->TakeAll();
  }

  // Lays the first pieces of the bags on the bench that are no rarer than that. Tells whether there were any.
  bool FillBench(EEquipRarity rarity) {
    ClearBench();
    for (const auto& slot : Inventory::Instance().pInvenSlots()) {
      const auto equip = RowIn(slot) ? slot->Equip() : nullptr;
      if (equip && equip->_baseInfo->_rarity <= rarity && !equip->_cursed && !Link(slot)) break;
    }
    Refresh();
    return !Registered().empty();
  }

  Task<> CoDoDisassembleAuto(EEquipRarity rarityType, bool auto_disassemble) {
    constexpr int32_t kLongestWait = 10;
    bool goes_on = FillBench(rarityType);
    if (!goes_on) co_return Tell(1984 /* There's nothing to take apart */);
    while (goes_on) {
      UIManager::Instance()->ShowWaitGlobal(true, kLongestWait);
      const bool is_done = co_await DoDisassemble(true);
      goes_on = is_done && auto_disassemble && FillBench(rarityType);
    }
    UIManager::Instance()->ShowWaitGlobal(false);
  }

  Ref<Button> _btnDisassemble;
  Ref<UIDisassembleResult> _result;
  Ref<SceneObject> _effect_disassemble;
  Ref<Toggle> _toggle_AutoAllTake;
  Ref<UIDisassemble_AskAuto> _askAuto;
  bool _isDisassembling = false;
};

}  // namespace

REGISTER_COMPONENT(UIDisassemble_AskAuto);
OPERATIONS(UIDisassemble_AskAuto, OnChangedOptions, OnClick_OnToggleAuto, OnBtnConfrim, OnBtnCancel);
REGISTER_COMPONENT(UIPanel_Disassemble);
OPERATIONS(UIPanel_Disassemble, OnBtnDisassemble, OnBtnDisassemble_Auto, OnBtnAutoAllTake, OnClick_OderingInventory,
           OnClick_OrderASC);
