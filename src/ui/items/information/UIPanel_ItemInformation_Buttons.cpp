// What can be done with an item from its page.
#include "app/scenes/Scenes.h"
#include "core/EditorDebug.h"
#include "data/PlayedHero.h"
#include "data/lookups/Items.h"
#include "game/commands/account/ServiceCommands.h"
#include "game/items/ItemTool.h"
#include "game/items/inventory/Inventory.h"
#include "records/Account.h"
#include "records/Item.h"
#include "ui/crafting/smithy/UIPanel_EquipGradeUp.h"
#include "ui/crafting/smithy/UIPanel_EquipUpgrade.h"
#include "ui/framework/Screens.h"
#include "ui/items/ItemScreens.h"
#include "ui/items/cells/ItemDrops.h"
#include "ui/items/information/UIPanel_ItemInformation.h"
#include "ui/npc/people/UIPanel_Witchcraft.h"
#include "ui/stages/finder/UIPanel_ItemDropStage.h"

using namespace ItemScreens;

// Decides which buttons the item page shows for the place its item lies in, and carries out what a
// press asks for. Most presses run through Choose and PassOn, which hide the page and hand the
// button and the slot to the opener's handler. Others first put a question, open another panel
// with the item, or send the request that frees a bound piece. They share _slot, which may be
// empty or hold another item by the time an answer or reply arrives, so late steps check it again.
OPERATIONS(UIPanel_ItemInformation, OnClick_Close, OnClick_Wear, OnClick_PutInnwarehouse, OnClick_GetInnwarehouse,
           OnClick_Buy, OnClick_MailToSeller, OnClick_Sell, OnClick_Regist, OnClick_Take, OnClick_Clear,
           OnClick_Discard, OnClick_Use, OnClick_Reinforce, OnClick_GradeUp, OnClick_LearnSkill, OnClick_DropStage,
           OnClick_ReleaseVested);

void UIPanel_ItemInformation::RefreshBottomMenuButtons() {
  // Without a table row for the item, the buttons stay as they were.
  if (!RowIn(_slot)) return;
  // The shine loops for as long as its button exists, hidden or not. It is stopped here, and
  // ShowBagButtons starts it again if the piece is still bound.
  StopRoutine("Shine");
  for (const auto& button : _buttons->Children()) button->SetActive(false);
  ShowButtonsOfSlotType();
  // The row goes too when no button was switched on, as happens for a slot type that falls to the
  // default case.
  _buttons->SetActive(std::ranges::any_of(_buttons->Children(), [](const auto& button) { return button->IsActive(); }));
}

void UIPanel_ItemInformation::ShowButtonsOfSlotType() {
  using enum SlotType;
  const auto show = [](const auto&... buttons) { (buttons->SetActive(true), ...); };
  // Slots on a bench hold the id of the bag slot they stand for. If this slot's id is 7 and a
  // bench slot links to 7, the item is already laid down and can be cleared; otherwise it can be
  // registered.
  const auto show_for_bench = [&](const auto& bench) {
    const bool lies_there =
        std::ranges::any_of(bench, [this](const auto& slot) { return slot->_linkedSlotID == _slot->_id; });
    show(lies_there ? _btn_clear : _btn_regist, _btn_discard);
  };
  const Inventory& inventory = Inventory::Instance();
  switch (_slotType) {
    case Equipment: return show(_btn_clear), ShowSmithButton();
    case Equipment_Inventory: return ShowBagButtons();
    case RegisterItem_Market:
    case RegisterItem_Upgrade:
    case Disassemble_RegisterItem:
    case Engrave_RegisterItem:
    case Engrave_RegisterItem_Rune:
    case RegisterItem_EquipAlchemy:
    case RegisterItem_EquipCombine:
    case RegisterItem_UpgradeChanceUp:
    case RegisterItem_UpgradeProtect:
    case RegisterItem_UpgradeSacrifice: return show(_btn_clear);
    case Market_Inventory:
    case Upgrade_Inventory:
    // An item in a Slot_Equip can be registered from here but not thrown away.
    case Reform_Inventory: return _slot->As<Slot_Equip>() ? show(_btn_regist) : show(_btn_regist, _btn_discard);
    case Store: return show(_btn_buy);
    case Store_Inventory:
      // The sell button stays in view but can't be pressed while the store's permission is
      // BuyOnly.
      _btn_sell->GetComponent<Button>()->interactable = inventory._storePermission != StorePermission::BuyOnly;
      return show(_btn_sell, _btn_discard);
    case Warehouse: return show(_btn_GetInnWarehouse);
    case Warehouse_Inventory: return show(_btn_PutInnWarehouse, _btn_discard);
    case Market_Product: return show(_btn_buy, _btn_mail_to_seller);
    case Disassemble_Inventory: return show_for_bench(inventory.pSlots_disassembleRegisted());
    case EquipAlchemy_Inventory: return show_for_bench(inventory.pSlots_equipAlchemyRegisted());
    case EquipCombine_Inventory: return show_for_bench(inventory.pSlots_equipCombineRegisted());
    case DisassembleResult_Inventory: return show(_btn_discard);
    case DisassembleResult: return show(_btn_take);
    case Fix_Inventory:
    case Unseal_Inventory:
    case MakeRedSoul_Inventory: return show(_btn_regist);
    case MaterialIndex:
    case CollectionItem: return show(_btn_drop_stage);
    default: return;
  }
}

// Needs a slot with a table row, which RefreshBottomMenuButtons has checked; the row is
// dereferenced here without another look.
void UIPanel_ItemInformation::ShowBagButtons() {
  const auto& row = *RowIn(_slot);
  if (_slot->Equip() && _slot->_vested && !IsFreedByRune(_slot->_itemInfo.get())) {
    _btn_releaseVested->SetActive(true);
    StartRoutine(ShinyReleaseVested(), "Shine");
  }
  if (ItemTool::IsAbleToEquip(row)) {
    ShowPart(_btn_wear, true);
    // Gear that the hero can't wear still shows the button, only greyed out: both the level and
    // the class must fit.
    _btn_wear->interactable = ItemTool::CanIWearingThis_Level(row) &&
                              ItemTool::IsAbleToEquipForPlayer(row, static_cast<EClass>(TheHero().player_class));
    ShowSmithButton();
  } else {
    _btn_use->SetActive(ItemTool::IsUsableOnInventoryWindow(row._key));
  }
  _btn_discard->SetActive(true);
  // Independent of the use button, so a skill book can show both.
  _btn_learnSkill->SetActive(row._item_type == EItemType::SkillBook && IsInVillage() &&
                             IsForClass(row._key, TheHero().player_class));
}

// Shows at most one button. The step that follows the present reinforce level decides: a merging
// step leads to grading up, another to reinforcing, and no further step shows neither. The slot
// must hold an item, as _itemInfo is read unchecked.
void UIPanel_ItemInformation::ShowSmithButton() {
  const auto& record = _slot->_itemInfo->_raw_options;
  if (!record || !IsInVillage() || IsPracticeGear(_slot->ItemKey())) return;
  if (const ReinforceStep* next = NextReinforceStep(record->reinforce_level))
    (next->_merge ? _btn_gradeUp : _btn_reinforce)->SetActive(true);
}

Task<> UIPanel_ItemInformation::ShinyReleaseVested() {
  const Ref<Image> button = _btn_releaseVested->GetComponent<Image>();
  while (button) {
    // The tween isn't awaited, so the 5 seconds count from its start: 0.8 seconds of shine, then
    // 4.2 of rest.
    engine::TweenValue<float>(button.get(), 0, 1, 0.8f, [button](float way) {
      button->effects.shine = way;
    }).RealTime();
    co_await engine::RealSeconds(5);
  }
}

void UIPanel_ItemInformation::OnClick_Close(bool isSound) {
  if (isSound) PlayButtonSound();
  Hide();
}

// ---- Wishes for the screen behind ----

void UIPanel_ItemInformation::Choose(EItemButtonType button) {
  PlayButtonSound();
  PassOn(button);
}

// With a handler the page hides first and the handler runs afterwards. Without one, Discard, Use,
// Regist and Take leave the page open, the other buttons close it, and either way only an error is
// logged.
void UIPanel_ItemInformation::PassOn(EItemButtonType button) {
  using enum EItemButtonType;
  // Copied before Hide, so that the call below doesn't depend on what closing does to the fields.
  const SlotPointer slot = _slot;
  const ItemButtonHandler handler = _onBtn;
  if (!slot) return;  // it is closing already
  if (handler || (button != Discard && button != Use && button != Regist && button != Take)) Hide();
  handler ? handler(button, slot) : EditorDebug::LogError("The item's page has nobody to pass a button on to");
}

// The answer counts only for the item that the question was about.
void UIPanel_ItemInformation::AskToPassOn(std::string question, EItemButtonType button) {
  // While the question is open the slot may be emptied or refilled. The item is therefore kept
  // from the moment of asking and compared by pointer; a different one drops the answer.
  AskThen(std::move(question), Bind(this, [this, button, item = _slot->_itemInfo] {
            if (_slot && _slot->_itemInfo == item) PassOn(button);
          }));
}

void UIPanel_ItemInformation::OnClick_Clear() {
  // Whether the block of needed stats is visible decides if a warning comes first. Choose plays
  // the button sound itself, hence the return before the call below.
  if (!_slot || !_need_item_stat_wrapper->IsActiveInScene()) return Choose(EItemButtonType::Clear);
  PlayButtonSound();
  AskToPassOn(TableManager::GetString(1236 /* Without it, you'll be too weak */), EItemButtonType::Clear);
}

void UIPanel_ItemInformation::OnClick_Discard() {
  const auto* row = RowIn(_slot);
  if (!row) return;
  if (Scene_Base::Is<Scene_Tutorial>()) return Tell(1237 /* Better keep that for the lesson */);
  if (PlayedLevel() <= 2 && row->_item_type == EItemType::SkillBook) return Tell(1238 /* Keep your skill books */);
  // With nobody to pass the wish to, no question is asked; Choose leads to the logged error.
  if (!_onBtn) return Choose(EItemButtonType::Discard);
  PlayButtonSound();
  // Both texts receive name and count. A count of 1 takes the text that names only the item, a
  // count of 3 the one that fills {1} with 3.
  const int32_t question = _slot->_item_count >= 2 ? 1240 /* Throw {0} x {1} away? */ : 1239 /* Throw {0} away? */;
  AskToPassOn(TableManager::GetString(question, TableManager::GetItemName(row->_key), _slot->_item_count),
              EItemButtonType::Discard);
}

void UIPanel_ItemInformation::OnClick_Use() {
  static constexpr int32_t kUsableAnywhere[] = {1336, 1337, 1367};
  if (!_slot) return;
  PlayButtonSound();
  const bool is_away = Scene_Base::Is<Scene_Dungeon>() || Scene_Base::Is<Scene_Tutorial>();
  const int32_t key = _slot->ItemKey();
  // Away from the village, only items that the bag window could use are refused. Key 1336 passes
  // because it is listed, and an item the window can't use passes on to the handler as well.
  if (is_away && !std::ranges::count(kUsableAnywhere, key) && ItemTool::IsUsableOnInventoryWindow(key))
    return Tell(1241 /* Only in the village */);
  PassOn(EItemButtonType::Use);
}

// ---- Ways to other screens ----

// Opens a bench of the smith, and lays the piece on it once it is there.
template <class Bench>
Task<> UIPanel_ItemInformation::CoTakeToSmith(EUIPanelType type, void (Bench::*lay_down)(int32_t, bool)) {
  // Kept in the coroutine, since _slot may change during the waits below.
  const SlotPointer slot = _slot;
  if (!slot) co_return;
  OpenPanel(type);
  const Ref<Bench> bench = co_await UIManager::Instance()->GetPanel<Bench>(type);
  co_await engine::RealSeconds(0.2);
  // The bench is tested after the wait, as it may be gone by then. The flag tells it whether the
  // id belongs to a Slot_Equip.
  if (bench) ((*bench).*lay_down)(slot->_id, slot->As<Slot_Equip>() != nullptr);
  Hide();
}

void UIPanel_ItemInformation::OnClick_Reinforce() {
  PlayButtonSound();
  // The method's class determines Bench, so the panel type must name a panel of that same class.
  StartRoutine(CoTakeToSmith(EUIPanelType::Panel_EquipUpgrade, &UIPanel_EquipUpgrade::SetReinforceItem));
}

void UIPanel_ItemInformation::OnClick_GradeUp() {
  StartRoutine(CoTakeToSmith(EUIPanelType::Panel_EquipGradeUp, &UIPanel_EquipGradeUp::SetGradeUpItem));
}

void UIPanel_ItemInformation::OnClick_LearnSkill() {
  PlayButtonSound();
  UIManager& ui = *UIManager::Instance();
  if (ui.IsShowingPanel(EUIPanelType::Panel_Inventory_WithEquipment))
    ui.HidePanel(EUIPanelType::Panel_Inventory_WithEquipment);
  Hide();
  UIPanel_Witchcraft::OpenAtBooks();
}

void UIPanel_ItemInformation::OnClick_DropStage() {
  if (!RowIn(_slot)) return;
  PlayButtonSound();
  // The page stays open for now and hands over its own Hide for the other panel to call.
  UIPanel_ItemDropStage::Open(_slot->_itemInfo, Bind(this, &UIPanel_ItemInformation::Hide));
}

// ---- Freeing a bound piece ----

int32_t UIPanel_ItemInformation::GetSoulForReleaseVested() const {
  // Level 40 costs 200, level 100 costs 500, and level 120 would cost 600 but stays at 500.
  // Without a table row the price is 0.
  constexpr int32_t kPerLevel = 5, kMost = 500;
  return RowIn(_slot) ? std::min(RowIn(_slot)->_item_level * kPerLevel, kMost) : 0;
}

void UIPanel_ItemInformation::OnClick_ReleaseVested() {
  PlayButtonSound();
  if (!RowIn(_slot) || ItemDrops::RefuseCursed(*_slot) || IsFreedByRune(_slot->_itemInfo.get())) return;
  const int32_t price = GetSoulForReleaseVested();
  // The quoted price goes along with the answer, so the balance is checked against the sum that
  // the player agreed to.
  AskThen(TableManager::GetString(1234 /* Free it for {0} soul stones? */, price),
          Bind(this, [this, item = _slot->_itemInfo, price] { ReleaseVested(*item, price); }));
}

// Runs after the player's answer, so both the balance and the slot's item are checked now; the
// item must be the very same object, not just an equal one.
void UIPanel_ItemInformation::ReleaseVested(const ItemInfo& asked_about, int32_t price) {
  if (TheAccount().Cash() < price) return Tell(447 /* Not enough soul stones */);
  if (!_slot || _slot->_itemInfo.get() != &asked_about) return Tell(420 /* That didn't work */);
  // The page may have closed before the reply, so the slot is tested again. After success the
  // buttons are chosen anew along with the rest of the page.
  WebClientController::Item_ChangeVested(_slot->_id, Bind(this, [this](bool is_free) {
                                           if (!is_free || !_slot) return;
                                           StartRoutine(CoShowReleased());
                                           RefreshBottomMenuButtons();
                                           Refresh();
                                         }));
}

Task<> UIPanel_ItemInformation::CoShowReleased() {
  _effect_ReleaseVested->SetActive(true);
  co_await engine::RealSeconds(2);
  _effect_ReleaseVested->SetActive(false);
}
