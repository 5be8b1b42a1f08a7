// Engraving a rune in a piece of equipment.
#include "data/lookups/Production.h"
#include "data/lookups/Rows.h"
#include "engine/text/Markup.h"
#include "game/commands/items/CraftingCommands.h"
#include "game/hero/Player.h"
#include "ui/crafting/bench/CostTile.h"
#include "ui/crafting/bench/Crafting.h"
#include "ui/crafting/bench/UIPanel_Workbench.h"
#include "ui/crafting/transform/UIPanel_EquipEngrave_Popup.h"
#include "ui/framework/Screens.h"
#include "ui/items/PieceNames.h"

using namespace Crafting;

namespace {

constexpr int32_t kRuneOfRoom = 7001, kRuneOfWashing = 7002, kRuneOfNaming = 7007, kRuneOfForgetting = 7009,
                  kRuneOfFang = 7015, kRuneOfSecondFang = 7016;

int32_t SpaceOfRune(int32_t runeKey) {
  const auto* rune = RowOf<Table_Item_Rune>(runeKey);
  return rune ? rune->_cost : 0;
}

// Two runes always fit, and the fangs wherever they are engraved already.
bool FitsInto(const EquipInfo& equip, int32_t runeKey) {
  if (runeKey == kRuneOfRoom || runeKey == kRuneOfWashing) return true;
  if ((runeKey == kRuneOfFang || runeKey == kRuneOfSecondFang) && equip.HasRune(runeKey)) return true;
  return equip._rune_cost_used + SpaceOfRune(runeKey) <= equip._rune_cost;
}

// Finds what that rune has last added: the fangs stay at the end of the list, whatever came after them. For a rune that
// leaves no option it gives the last of the list; none without runes.
const RuneOption* NewestOption(const EquipInfo& equip, int32_t runeKey) {
  const auto& runes = equip._rune_options;
  const auto found = std::ranges::find(runes.rbegin(), runes.rend(), runeKey, &RuneOption::_rune);
  return found != runes.rend() ? &*found : runes.empty() ? nullptr : &runes.back();
}

// Tells what a rune has done. Their texts stand in the order of their keys.
std::string RuneNotice(int32_t runeKey, const EquipInfo& equip, int32_t reforms_before) {
  const int32_t text = 2108 /* Rune space has grown */ + runeKey - kRuneOfRoom;
  if (runeKey == kRuneOfRoom) return Words(text, equip._rune_cost, equip._rune_cost_used);
  if (runeKey == kRuneOfNaming) return Words(text, engine::EscapeMarkup(equip._maker));
  if (runeKey == kRuneOfForgetting) return Words(text, reforms_before - equip._reform);
  const RuneOption* newest = NewestOption(equip, runeKey);
  return Words(text, newest ? ItemTool::GetOptionString_Title(newest->_option) : "");
}

// What an engraving takes, in gold and in space, and for a moment what it has given.
class UIEngrave_Detail final : public Component {
 public:
  // Either may be none. Tells whether the rune can be engraved.
  bool Refresh(const EquipInfo* equip, int32_t runeKey) {
    _cost_wrapper->SetActive(equip != nullptr);
    if (!equip) return false;
    _cost_gold->ShowGold(EngraveGold(*equip->_baseInfo));
    const int32_t used = equip->_rune_cost_used + (runeKey ? SpaceOfRune(runeKey) : 0);
    _materialText->SetText(
        runeKey ? Format("{0} {1}: {2}/{3}", Words(2106 /* Rune */), Words(2107 /* space */), used, equip->_rune_cost)
                : Words(2139 /* Choose a rune */));
    _materialText->color = runeKey && used > equip->_rune_cost ? ChanceColor(0) : Color{};
    return runeKey && FitsInto(*equip, runeKey);
  }

  void ShowNewestOption(const RuneOption* newest) {
    HideNewestOption();
    if (!newest || ItemTool::GetOptionString_Title(newest->_option).empty()) return;
    _optionsAfterEngrave->SetText(EngravedLine(*newest));
    if (IsRunning()) StartRoutine(CoShowNewestOption());
  }

  void HideNewestOption() {
    StopRoutines();
    _new_option_wrapper->SetActive(false);
  }

  FIELDS(Component, _cost_wrapper, _cost_gold, _materialText, _new_option_wrapper, _optionsAfterEngrave)

 private:
  Task<> CoShowNewestOption() {
    _new_option_wrapper->SetActive(true);
    co_await engine::RealSeconds(3);
    _new_option_wrapper->SetActive(false);
  }

  Ref<SceneObject> _cost_wrapper, _new_option_wrapper;
  Ref<CostTile> _cost_gold;
  Ref<Text> _materialText, _optionsAfterEngrave;
};

class UIPanel_Engrave final : public UIPanel_ItemBench {
 public:
  void OnBtnEngrave() {
    PlayButtonSound();
    const SlotPointer piece = Registered(), rune = Rune();
    if (_isEngraving || !piece || !rune || RefuseWithoutGold(EngraveGold(*RowIn(piece)))) return;
    engine::Detach(DoEngrave(piece, rune->ItemKey()));
  }

  FIELDS(UIPanel_ItemBench, _slotRune, _detail, _effect)

 private:
  void MakeSlots() override {
    const Inventory& inventory = Inventory::Instance();
    MakeGrid(SlotType::Engrave_Inventory, true);
    MakeView(*_slot_registed, inventory.pSlot_engraveRegisted(), SlotType::Engrave_RegisterItem, kEquipmentCaption);
    MakeView(*_slotRune, inventory.pSlot_engraveRuneRegisted(), SlotType::Engrave_RegisterItem_Rune, 2106 /* Rune */);
  }

  SlotPointer Rune() const {
    const SlotPointer slot = FindSlot(_rune_id);
    return RowIn(slot) && ItemTool::IsRune(slot->ItemKey()) ? slot : nullptr;
  }

  bool IsHelper(const Slot& slot) const override { return ItemTool::IsRune(slot.ItemKey()); }

  void Regist(const SlotPointer& slot) override {
    if (slot->Equip()) return Register(*slot);
    ItemTool::IsRune(slot->ItemKey()) ? OnItemBtn_RegistRune(*slot) : Tell(2145 /* Only equipment and runes */);
  }

  void OnItemBtn_RegistRune(const Slot& slot) {
    if (slot._item_count <= 0) return Tell(2139 /* Choose a rune */);
    if (!Registered()) return Tell(2416 /* Get your equipment ready first */);
    _rune_id = slot._id;
    Refresh();
  }

  void Unregist(const SlotPointer& slot) override {
    if (slot->Equip()) ClearBench();
    _rune_id = kNoSlot;
    Refresh();
  }

  void ClearBench() override {
    UIPanel_ItemBench::ClearBench();
    _rune_id = kNoSlot;
    _detail->HideNewestOption();
  }

  void FollowSwap(BagSwap swap) override {
    UIPanel_ItemBench::FollowSwap(swap);
    swap.Follow(_rune_id);
  }

  void Redraw() override {
    UIPanel_ItemBench::Redraw();
    const SlotPointer piece = Registered(), rune = Rune();
    Mirror(*_slotRune, rune, 1);
    MarkInGrid({piece, rune});
    _btnUpgrade->interactable = _detail->Refresh(piece ? piece->Equip().get() : nullptr, rune ? rune->ItemKey() : 0);
  }

  // It goes on when the bench is closed, so that gold and rune are always taken.
  Task<> DoEngrave(SlotPointer piece, int32_t runeKey) {
    const std::shared_ptr<EquipInfo> equip = piece->Equip();
    const int32_t reforms_before = equip->_reform;
    const Job<bool> answer;
    _isEngraving = true;
    _detail->HideNewestOption();
    WebClientController::Item_Engrave(InvenIdOf(*piece, 0), EquipIdOf(*piece, 0), runeKey, Finisher(answer));
    const bool is_engraved = co_await answer;
    _isEngraving = false;
    if (!is_engraved) co_return;

    if (Player* player = Player::Instance()) player->RefreshParts();
    PayGold(EngraveGold(*equip->_baseInfo));
    Inventory::Instance().ReduceInvenItem(runeKey, 1);
    CheckRuneExist(runeKey);
    BroadcastChangedInven();
    Tell(RuneNotice(runeKey, *equip, reforms_before));
    PlayUISound(sound::UI_Reinforce_Success3);
    PlayEffect(_effect);
    _detail->ShowNewestOption(NewestOption(*equip, runeKey));
  }

  // The next stack of the same rune takes the place of one that is used up.
  void CheckRuneExist(int32_t runeKey) {
    if (Rune() || _rune_id == kNoSlot) return;
    const SlotPointer next = Inventory::Instance().GetRuneSlot(runeKey);
    _rune_id = next ? next->_id : kNoSlot;
  }

  Ref<UIItemSlot> _slotRune;
  Ref<UIEngrave_Detail> _detail;
  Ref<SceneObject> _effect;
  int32_t _rune_id = kNoSlot;  // of its bag slot
  bool _isEngraving = false;
};

}  // namespace

void UIPanel_EquipEngrave_Popup::Show(const SlotPointer& slot, std::function<void()> onEnd, int32_t runeKey) {
  const auto equip = OpenOn(slot, std::move(onEnd));
  if (!equip) return;
  Celebrate();
  ShowLabel(_upgradeLevel, equip->_reinforce > 0 ? NameOfLevel(equip->_reinforce) : "");
  ShowStats(*equip);
  const RuneOption* newest = NewestOption(*equip, runeKey);
  ShowLines({runeKey == kRuneOfWashing ? Words(2109 /* The runes have been washed away */)
             : newest                  ? EngravedLine(*newest)
                                       : ""});
}

REGISTER_COMPONENT(UIPanel_EquipEngrave_Popup);
REGISTER_COMPONENT(UIEngrave_Detail);
REGISTER_COMPONENT(UIPanel_Engrave);
OPERATIONS(UIPanel_Engrave, OnBtnEngrave);
