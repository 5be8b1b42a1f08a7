// Breaking the seal of a legend, for red soul stones.
#include "data/lookups/Items.h"
#include "data/lookups/Production.h"
#include "game/commands/items/ImprovementCommands.h"
#include "ui/crafting/bench/CostTile.h"
#include "ui/crafting/bench/Crafting.h"
#include "ui/crafting/bench/UIPanel_Workbench.h"
#include "ui/crafting/smithy/PieceCard.h"
#include "ui/crafting/smithy/SmithPopups.h"
#include "ui/framework/Screens.h"

using namespace Crafting;

namespace {

// The card for breaking a seal. OnBtnUnseal checks the piece and the stones before CoUnseal sends
// the request, and OnBtnBuyRedSoul fills up the stones by trade. Both buttons do nothing while
// `_isWorking` is set.
class UIEquipUnseal_Detail final : public PieceCard {
 public:
  void Show(int32_t inven_id, int32_t equip_id) { Open(inven_id, equip_id); }

  void OnBtnUnseal() {
    PlayButtonSound();
    if (_isWorking) return;
    // Rarity comes before the seal, so a lesser piece is told that it can have none, rather than
    // that its seal is gone.
    if (_equipInfo->_baseInfo->_rarity != EEquipRarity::Legend) return Tell(1099 /* Only legends have a seal */);
    if (!_equipInfo->_is_sealed) return Tell(1100 /* This item isn't sealed */);
    if (!RefuseWithout(_needRedSoul, kLacksRedSoulStones)) StartRoutine(CoUnseal());
  }

  // Trades soul stones for the red ones that are lacking.
  void OnBtnBuyRedSoul() {
    PlayButtonSound();
    // The price is rounded up to whole soul stones, so the trade may bring more red stones than
    // are lacking.
    const int32_t price = PriceOfLacking(), bought = price * kRedSoulStonesForOne;
    if (_isWorking || price == 0) return;
    // Room is needed for all the stones bought, not just for those lacking, and it is checked
    // before the player is asked.
    if (!Inventory::Instance().CheckInsertAllItemToInventory(ItemId::kRedSoulStone, bought))
      return Tell(201 /* Your bags are full */);
    // The reply's values are ignored: the costs are drawn again from what the hero then holds,
    // whether or not the trade went through.
    const auto show_cost = Bind(this, [this](bool, int64_t) { UpdateNeedItem(); });
    AskThen(Words(244068 /* Trade {0} soul stones for {1} red ones? */, price, bought),
            [price, show_cost] { WebClientController::item_soulstone_to_redsoulstone(price, show_cost); });
  }

  FIELDS(PieceCard, _cost_redSoul, _btnBuyRedSoul, _popupSuccess)

 private:
  int32_t BusyText() const override { return 1098 /* Wait until the seal is broken! */; }
  void UpdateItemProperty() override { ShowReinforceBadge(); }

  bool Prepare() override {
    _needRedSoul = {ItemId::kRedSoulStone, UnsealCost(_equipInfo->Key())};
    return true;
  }

  void UpdateMainStat() override {
    // The colours go by position in `kMainStats`, so a stat added or moved there needs the same
    // change here.
    static constexpr const char* kColors[] = {"#D58CFF", "#EBC4FF", "#FFC857", "#FFC857", "#ff5555", "#8FD3F5"};
    const EquipInfo& equip = *_equipInfo;
    for (size_t i = 0; i < std::size(kMainStats); ++i) {
      const MainStat& stat = kMainStats[i];
      if (!stat.IsOn(equip)) continue;
      const std::string value = std::to_string(equip.*stat.value) + (stat.max ? Format(" - {0}", equip.*stat.max) : "");
      AddMainOption(Format("{0} <color={1}>{2}</color>", Words(stat.title), kColors[i], value));
    }
  }

  void UpdateOptions() override {
    for (const EquipOption& option : _equipInfo->_options)
      AddMainOption(ItemTool::GetOptionString(option._option, static_cast<float>(option._value), option._value));
    AddRunes(*_equipInfo);
  }

  void UpdateNeedItem() override {
    _scroll_wrapper_needItem->SetActive(_equipInfo->_is_sealed);
    ShowPart(_btnUpgrade, _equipInfo->_is_sealed);
    _cost_redSoul->ShowItems(_needRedSoul);
    _btnBuyRedSoul->SetActive(PriceOfLacking() > 0);
  }

  // In soul stones; 0 when the hero has enough.
  int32_t PriceOfLacking() const {
    const int32_t lacking = std::max(_needRedSoul.count - Held(ItemId::kRedSoulStone), 0);
    // Rounds up. If one soul stone bought 10 red ones, 23 lacking would cost (23 + 9) / 10 = 3,
    // and none lacking would cost 9 / 10 = 0.
    return (lacking + kRedSoulStonesForOne - 1) / kRedSoulStonesForOne;
  }

  // The stones are taken with the reply, whatever has become of the card by then.
  Job<bool> RequestUnsealing() const {
    Job<bool> answer;
    WebClientController::Item_Unseal(EquipIdOf(*_slot, 0), InvenIdOf(*_slot, 0),
                                     [answer, equip = _equipInfo, cost = _needRedSoul](bool isSuccess) mutable {
                                       if (isSuccess) {
                                         Inventory::Instance().ReduceInvenItem(cost.item_id, cost.count);
                                         equip->_is_sealed = false;
                                         BroadcastChangedInven();
                                       }
                                       // Finish comes last, so that the bag and the seal are up to
                                       // date when CoUnseal goes on.
                                       answer.Finish(isSuccess);
                                     });
    return answer;
  }

  Task<> CoUnseal() {
    _isWorking = true;
    const bool isSuccess = co_await RequestUnsealing();
    // Cleared before the result is looked at, so that the player can try again after a failure.
    _isWorking = false;
    if (!isSuccess) co_return;
    Refresh();
    _popupSuccess->Show(_slot, {});
  }

  Ref<CostTile> _cost_redSoul;
  Ref<SceneObject> _btnBuyRedSoul;
  Ref<SmithSheet> _popupSuccess;
  ItemCount _needRedSoul;
};

// The bench for sealed pieces: it takes equipment alone, names a reason for pieces that have no
// seal to break, and opens the card on the piece laid down.
class UIPanel_EquipUnseal final : public UIPanel_ItemBench {
 public:
  void OnBtnUnseal() {
    PlayButtonSound();
    _detail->Show(_inven_id, _equip_id);
  }

  FIELDS(UIPanel_ItemBench, _detail)

 private:
  void MakeSlots() override {
    MakeGrid(SlotType::Unseal_Inventory);
    MakeView(*_slot_registed, Inventory::Instance().pSlot_unseal(), SlotType::RegisterItem_Unseal, kEquipmentCaption);
  }

  void Regist(const SlotPointer& slot) override {
    slot->Equip() ? Register(*slot) : Tell(1169 /* Only equipment can be unsealed */);
  }

  // The slot must hold equipment, since its item is read without a check; Regist lets nothing else
  // through. An empty result means that the piece may stay.
  std::optional<int32_t> RefusalOf(const Slot& slot) const override {
    if (slot._itemInfo->_baseInfo->_rarity != EEquipRarity::Legend) return 1170 /* Only legends have a seal */;
    if (!slot.Equip()->_is_sealed) return 1171 /* This item isn't sealed */;
    return {};
  }

  Ref<UIEquipUnseal_Detail> _detail;
};

}  // namespace

REGISTER_COMPONENT(UIEquipUnseal_Detail);
OPERATIONS(UIEquipUnseal_Detail, OnBtnUnseal, OnBtnBuyRedSoul);
REGISTER_COMPONENT(UIPanel_EquipUnseal);
OPERATIONS(UIPanel_EquipUnseal, OnBtnUnseal);
