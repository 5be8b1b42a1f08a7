// Mending a worn weapon or piece of armour.
#include "core/text/HangulHelper.h"
#include "records/Item.h"
#include "ui/crafting/bench/CostTile.h"
#include "ui/crafting/bench/Crafting.h"
#include "ui/crafting/bench/UIPanel_Workbench.h"
#include "ui/crafting/smithy/PieceCard.h"
#include "ui/crafting/smithy/SmithPopups.h"
#include "ui/framework/Screens.h"

using namespace Crafting;

namespace {

// Conditions run from 1, the best, to 12. Those after `kAsForged` are damage; mending brings a piece back to the others.
constexpr int32_t kAsForged = 7, kPlainWeapon = 7, kPlainArmor = 6;

int32_t ConditionOf(const EquipInfo& equip) {
  return ItemTool::IsWeapon(equip.Key()) ? static_cast<int32_t>(equip._weapon_status)
                                         : static_cast<int32_t>(equip._armor_status);
}

// Compares the piece with what it would be, and names chance and costs if anything would be gained.
class UIEquipFix_Detail final : public PieceCard {
 public:
  void Show(int32_t inven_id, int32_t equip_id) { Open(inven_id, equip_id); }

  void OnBtnFix() {
    PlayButtonSound();
    if (_isWorking || !CanBeMended() || RefuseWithoutGold(_repair->gold)) return;
    for (const ItemCount& material : _repair->materials) {
      if (Held(material.item_id) >= material.count) continue;
      const std::string name = HangulHelper::GetPostString3(TableManager::GetItemName(material.item_id), true);
      return Tell(Words(1096 /* You don't have enough: {0} */, name));
    }
    StartRoutine(CoFix());
  }

  FIELDS(PieceCard, _cost_gold, _cost_materials, _popupSuccess, _popupFailed)

 private:
  int32_t BusyText() const override { return 1095 /* Wait for the smith to finish! */; }
  bool CanBeMended() const { return _repair && _fix_effect_count != 0; }
  int32_t RiseOf(MainStat::Value value) const { return value ? (*_newEquipInfo).*value - (*_equipInfo).*value : 0; }

  bool Prepare() override {
    const auto& record = _equipInfo->_raw_options;
    const auto mended = std::make_shared<DBGame_tb_item_option>(record ? *record : DBGame_tb_item_option());
    mended->status = ItemTool::IsWeapon(_equipInfo->Key()) ? kPlainWeapon : kPlainArmor;
    _newEquipInfo = ItemTool::CreateEquip(_equipInfo->Key(), mended);
    _repair = FindRepair(*_equipInfo->_baseInfo, ConditionOf(*_equipInfo));
    if (!_newEquipInfo) return false;
    _fix_effect_count = 0;
    for (const MainStat& stat : kMainStats) _fix_effect_count += (RiseOf(stat.value) > 0) + (RiseOf(stat.max) > 0);
    return true;
  }

  void UpdateItemProperty() override {
    ShowReinforceBadge();
    if (CanBeMended()) ShowChance(Format("{0}%", _repair->percent), _repair->percent);
  }

  void UpdateMainStat() override {
    const auto text_of = [this](MainStat::Value value) {
      return std::to_string((*_equipInfo).*value) + (RiseOf(value) > 0 ? Words(1094 /* (+{0}) */, RiseOf(value)) : "");
    };
    for (const MainStat& stat : kMainStats)
      if (stat.IsOn(*_equipInfo))
        AddMainOption(Words(stat.title) + "  " + text_of(stat.value) + (stat.max ? " - " + text_of(stat.max) : ""));
    if (!CanBeMended()) AddMainOption(Words(1091 /* There's nothing left to mend */));
  }

  void UpdateOptions() override {
    for (const EquipOption& option : _equipInfo->_options)
      AddMainOption(Format("<color=#b4bac1>{0}  {1}</color>", ItemTool::GetOptionString_Title(option._option),
                           ItemTool::GetOptionString_Value(option._option, static_cast<float>(option._value))));
    AddRunes(*_equipInfo);
  }

  void UpdateNeedItem() override {
    _btnUpgrade->interactable = CanBeMended();
    if (!CanBeMended()) return;
    _scroll_wrapper_needItem->SetActive(true);
    _cost_gold->ShowGold(_repair->gold);
    for (size_t i = 0; i < _repair->materials.size(); ++i) _cost_materials.at(i)->ShowItems(_repair->materials[i]);
  }

  // The card stays open, on the piece as it has come out.
  Task<> CoFix() {
    const Job<int32_t> answer;
    Inventory::Instance().RequestPacket_FixItem(_slot, *_repair, Finisher(answer));
    const int32_t result = co_await CoWork(answer);
    if (result != Inventory::kNotAnswered) (result == 1 ? _popupSuccess : _popupFailed)->Show(_slot, {});
  }

  Ref<CostTile> _cost_gold;
  std::vector<Ref<CostTile>> _cost_materials;
  Ref<SmithSheet> _popupSuccess, _popupFailed;
  std::shared_ptr<EquipInfo> _newEquipInfo;  // the piece as it would be
  std::optional<Repair> _repair;
  int32_t _fix_effect_count = 0;  // of its values that would rise
};

class UIPanel_EquipFix final : public UIPanel_ItemBench {
 public:
  void OnBtnFix() {
    PlayButtonSound();
    _detail->Show(_inven_id, _equip_id);
  }

  FIELDS(UIPanel_ItemBench, _detail)

 private:
  void MakeSlots() override {
    MakeGrid(SlotType::Fix_Inventory);
    MakeView(*_slot_registed, Inventory::Instance().pSlot_fix(), SlotType::RegisterItem_Fix, kEquipmentCaption);
  }

  void Regist(const SlotPointer& slot) override {
    slot->Equip() ? Register(*slot) : Tell(1164 /* Only equipment can be mended */);
  }

  std::optional<int32_t> RefusalOf(const Slot& slot) const override {
    const EquipInfo& equip = *slot.Equip();
    const int32_t key = equip.Key(), condition = ConditionOf(equip);
    if (!Table_ItemFixRatio::GetItem(key)) return 1165 /* Nobody knows how to mend this */;
    if ((ItemTool::IsWeapon(key) || ItemTool::IsDefenceStuff(key)) && condition <= kAsForged)
      return 1166 /* This is in good shape */;
    if (!FindRepair(*equip._baseInfo, condition)) return 0;
    return {};
  }

  Ref<UIEquipFix_Detail> _detail;
};

}  // namespace

REGISTER_COMPONENT(UIEquipFix_Detail);
OPERATIONS(UIEquipFix_Detail, OnBtnFix);
REGISTER_COMPONENT(UIPanel_EquipFix);
OPERATIONS(UIPanel_EquipFix, OnBtnFix);
