/*
 * Runs a bench that takes one stack of booty and trades it for red soul stones. Regist admits a
 * slot only if IsWorkpiece accepts it, Redraw previews the stones held, gained and owned
 * afterwards, and OnBtnMake sends the request. The answer comes back in OnMade, which empties the
 * bench and frees the button again.
 */
#include "data/lookups/Items.h"
#include "data/lookups/Production.h"
#include "game/commands/items/ImprovementCommands.h"
#include "ui/crafting/bench/Crafting.h"
#include "ui/crafting/bench/UIPanel_Workbench.h"
#include "ui/framework/Screens.h"

using namespace Crafting;

namespace {

// Turns a whole stack of booty into red soul stones.
class UIPanel_MakeRedSoul final : public UIPanel_ItemBench {
 public:
  void Show() override {
    // Switched off before the base shows the panel, so that the effect of an earlier success is
    // not seen on reopening.
    _successEffects->SetActive(false);
    UIPanel_ItemBench::Show();
  }

  void OnBtnMake() {
    const SlotPointer booty = Registered();
    // The slot is tested first: an empty bench returns before _isMaking is touched, which only
    // OnMade would clear. While an answer is due, further presses do nothing.
    if (!booty || std::exchange(_isMaking, true)) return;
    PlayButtonSound();
    WebClientController::item_change_to_redsoulstone(*booty, Bind(this, &UIPanel_MakeRedSoul::OnMade));
  }

  FIELDS(UIPanel_ItemBench, _curRedSoul, _addRedSoul, _resultRedSoul, _successEffects)

 private:
  void MakeSlots() override {
    MakeGrid(SlotType::MakeRedSoul_Inventory);
    MakeView(*_slot_registed, Inventory::Instance().pSlot_makeRedSoul(), SlotType::RegisterItem_MakeRedSoul,
             244005 /* Booty */);
  }

  bool IsWorkpiece(const Slot& slot) const override {
    return slot._itemInfo->Type() == EItemType::Booty &&
           Table_Item_Redsoulstone_ToRedSoulstone::GetItem(slot.ItemKey());
  }

  void Regist(const SlotPointer& slot) override {
    IsWorkpiece(*slot) ? Register(*slot) : Tell(1243 /* There's no soul in that */);
  }

  void Redraw() override {
    UIPanel_ItemBench::Redraw();
    const SlotPointer booty = Registered();
    const int64_t held = Held(ItemId::kRedSoulStone);
    // One operand is widened before multiplying. At 20 stones a piece, 30 pieces give 600, and 500
    // held become 1100.
    const int64_t yield = booty ? int64_t{RedSoulstonesOf(booty->ItemKey())} * booty->_item_count : 0;
    const char* form = booty ? "<color=#36e400>{0}</color>" : "{0}";
    _curRedSoul->SetText(std::to_string(held));
    _addRedSoul->SetText(Format(form, yield));
    _resultRedSoul->SetText(Format(form, held + yield));
  }

  void OnMade(bool is_made, int64_t /*redsoulstone*/) {
    // Cleared on refusal too, or the button would stay dead.
    _isMaking = false;
    ClearBench();
    BroadcastChangedInven();
    if (!is_made) return Tell(385 /* That can't be done right now */);
    PlayUISound(sound::UI_Reinforce_Success2);
    PlayEffect(_successEffects);
  }

  Ref<Text> _curRedSoul, _addRedSoul, _resultRedSoul;
  Ref<SceneObject> _successEffects;
  bool _isMaking = false;
};

}  // namespace

REGISTER_COMPONENT(UIPanel_MakeRedSoul);
OPERATIONS(UIPanel_MakeRedSoul, OnBtnMake);
