// The alchemist's cauldron melts several pieces into one new one: three legends into another, or five of a rarity into one
// of the next.
#include "data/lookups/Items.h"
#include "engine/value/Numbers.h"
#include "game/commands/items/CraftingCommands.h"
#include "ui/crafting/bench/CostTile.h"
#include "ui/crafting/bench/Crafting.h"
#include "ui/crafting/bench/UIPanel_Workbench.h"
#include "ui/crafting/bench/WorkPopups.h"
#include "ui/framework/Screens.h"
#include "ui/items/PieceNames.h"

using namespace Crafting;

namespace {

// Smoke, and after a second the new piece.
class CauldronResult : public StatSheetPopup {
 public:
  void Show(const SlotPointer& slot) {
    if (const auto equip = OpenOn(slot, {})) StartRoutine(CoShow(equip));
  }
  bool IsRevealed() const { return _container->IsActive(); }

  FIELDS(StatSheetPopup, _container, _smoke)

 private:
  Task<> CoShow(std::shared_ptr<EquipInfo> equipInfo) {
    _container->SetActive(false);
    PlayEffect(_smoke);
    co_await engine::Seconds(1);
    _container->SetActive(true);
    Celebrate(0.5f);
    ShowStats(*equipInfo);
    ShowOptions(*equipInfo);
  }

  Ref<SceneObject> _container, _smoke;
};

struct UIPanel_EquipAlchemy_Popup_Result final : CauldronResult {};
struct UIPanel_EquipCombine_Popup_Result final : CauldronResult {};

// It costs a red soul stone for each level of the pieces, and the new one has about their level.
class UIPanel_Cauldron : public UIPanel_LinkBench {
 public:
  void Show() override {
    _isBusy = false;
    ShowPart(_result, false);
    UIPanel_LinkBench::Show();
  }

  FIELDS(UIPanel_LinkBench, _cost_redSoul, _textTargetLevel, _btnStart, _result)

 protected:
  struct RegistedInfos {
    EEquipRarity rarity{};  // of the last piece
    int32_t needRedSoulStone = 0, targetLevel = 0;
  };
  using Answer = WebClientController::Callback<bool, int32_t>;

  virtual std::string DescribeResult(const RegistedInfos& infos) const = 0;
  virtual void Request(const std::vector<int32_t>& slot_ids, Answer answer) const = 0;
  // The text with which the back key is refused until the new piece is seen.
  virtual int32_t BusyText() const = 0;

  RegistedInfos GetRegistedInfos() const {
    const std::vector<SlotPointer> pieces = Registered();
    RegistedInfos infos;
    for (const SlotPointer& piece : pieces) {
      infos.rarity = RowIn(piece)->_rarity;
      infos.needRedSoulStone += RowIn(piece)->_item_level;
    }
    if (!pieces.empty())
      infos.targetLevel =
          engine::ToInt32(engine::RoundToEven(infos.needRedSoulStone / static_cast<double>(pieces.size())));
    return infos;
  }

  void Melt() {
    PlayButtonSound();
    if (_isBusy) return;
    if (!IsFull()) return Tell(387 /* There aren't enough materials */);
    if (RefuseWithout({ItemId::kRedSoulStone, GetRegistedInfos().needRedSoulStone}, kLacksRedSoulStones)) return;
    AskThen(Words(244904 /* These melt for good: {0} */, NamesOf(Registered())), Bind(this, [this] {
              if (!IsFull() || _isBusy) return;
              std::vector<int32_t> ids;
              for (const SlotPointer& piece : Registered()) ids.push_back(piece->_id);
              _isBusy = true;
              Request(ids, Bind(this, &UIPanel_Cauldron::OnMelted));
            }));
  }

 private:
  void OnMelted(bool isSuccess, int32_t resultSlotId) {
    if (!std::exchange(_isBusy, false) || !isSuccess) return;
    ClearBench();
    Refresh();
    if (IsRunning()) _result->Show(FindSlot(resultSlotId));
  }

  void FollowSwap(BagSwap swap) override {
    for (const auto& link : _links) swap.Follow(link->_linkedSlotID);
  }

  void Redraw() override {
    UIPanel_LinkBench::Redraw();
    const RegistedInfos infos = GetRegistedInfos();
    _cost_redSoul->ShowItems({ItemId::kRedSoulStone, infos.needRedSoulStone});
    _textTargetLevel->SetText(Registered().empty() ? Words(244004 /* The cauldron is empty */) : DescribeResult(infos));
    _btnStart->interactable = IsFull();
  }

  bool OnBackKey() override {
    if (!_isBusy && !_result->IsOpen()) return false;
    _isBusy || !_result->IsRevealed() ? Tell(BusyText()) : _result->OnBtnClose(false);
    return true;
  }

  Ref<CostTile> _cost_redSoul;
  Ref<Text> _textTargetLevel;
  Ref<Button> _btnStart;
  Ref<CauldronResult> _result;
  bool _isBusy = false;  // a request is on its way
};

class UIPanel_EquipAlchemy final : public UIPanel_Cauldron {
 public:
  void OnBtnAlchemy() { Melt(); }

 private:
  void MakeSlots() override {
    MakeGrid(SlotType::EquipAlchemy_Inventory);
    MakeViews(Inventory::Instance().pSlots_equipAlchemyRegisted(), SlotType::RegisterItem_EquipAlchemy);
  }

  int32_t WrongItemText() const override { return 1160 /* Only equipment from your bags can be transmuted */; }
  int32_t BusyText() const override { return 1156 /* Wait until the smoke clears! */; }

  int32_t RefusalOf(const Table_Item_Base::Values& piece) const override {
    return piece._rarity == EEquipRarity::Legend ? 0 : 1159 /* Only legendary equipment can be transmuted */;
  }

  std::string DescribeResult(const RegistedInfos& infos) const override {
    if (infos.targetLevel >= 100) return Words(1158 /* Result: level 100 */);
    return Words(1157 /* Result: level {0} to {1} */, infos.targetLevel, std::min(infos.targetLevel + 10, 100));
  }

  void Request(const std::vector<int32_t>& ids, Answer answer) const override {
    WebClientController::Item_Make_Legend(ids.at(0), ids.at(1), ids.at(2), std::move(answer));
  }
};

class UIPanel_EquipCombine final : public UIPanel_Cauldron {
 public:
  void OnBtnCombine() { Melt(); }

 private:
  void MakeSlots() override {
    MakeGrid(SlotType::EquipCombine_Inventory);
    MakeViews(Inventory::Instance().pSlots_equipCombineRegisted(), SlotType::RegisterItem_EquipCombine);
  }

  int32_t WrongItemText() const override { return 1163 /* Only equipment from your bags can be combined */; }
  int32_t BusyText() const override { return 1161 /* Wait until the smoke clears! */; }

  int32_t RefusalOf(const Table_Item_Base::Values& piece) const override {
    using enum EEquipRarity;
    constexpr int32_t kLeastLevel = 30;
    const EEquipRarity wanted = GetRegistedInfos().rarity;
    if (wanted == Epic && piece._rarity != Epic) return 1144 /* Add only epic items to these */;
    if (wanted == Rare && piece._rarity != Rare) return 1143 /* Add only rare items to these */;
    if (wanted == None && piece._rarity == Legend) return 1141 /* Legendary items can't be combined */;
    if (wanted == None && piece._rarity == Excellent) return 1140 /* Excellent items can't */;
    if (wanted == None && piece._rarity == Common) return 1139 /* Common items can't */;
    return piece._item_level < kLeastLevel ? 1142 /* Only items of level 30 and above */ : 0;
  }

  std::string DescribeResult(const RegistedInfos& infos) const override {
    const auto next = std::min(static_cast<EEquipRarity>(static_cast<int32_t>(infos.rarity) + 1), EEquipRarity::Legend);
    const int32_t level = std::min(infos.targetLevel, 90);
    return Words(1162 /* Result: level {0} to {1}, {2} */, level, level + 10, ItemTool::GetRarityString(next));
  }

  void Request(const std::vector<int32_t>& ids, Answer answer) const override {
    WebClientController::Item_UpgradeRarity(ids.at(0), ids.at(1), ids.at(2), ids.at(3), ids.at(4), std::move(answer));
  }
};

}  // namespace

REGISTER_COMPONENT(UIPanel_EquipAlchemy_Popup_Result);
REGISTER_COMPONENT(UIPanel_EquipCombine_Popup_Result);
REGISTER_COMPONENT(UIPanel_EquipAlchemy);
OPERATIONS(UIPanel_EquipAlchemy, OnBtnAlchemy);
REGISTER_COMPONENT(UIPanel_EquipCombine);
OPERATIONS(UIPanel_EquipCombine, OnBtnCombine);
