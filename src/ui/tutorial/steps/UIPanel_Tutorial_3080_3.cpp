/*
 * Keeps a hint on the weapon while the upgrade panel is open and its equip slot is empty. Each
 * frame PointItem looks the weapon's slot up again; a changed slot first waits in CoSettle, then
 * CheckBag either points at a bag tab or shows the drag gesture. Nothing is pointed at until
 * GetInventory has filled uiUpgrade.
 */
#include "ui/tutorial/steps/UIPanel_Tutorial_3080_3.h"

#include "data/PlayedHero.h"
#include "game/items/inventory/Inventory.h"
#include "records/Player.h"
#include "tables/NpcQuest.h"
#include "ui/crafting/smithy/UIPanel_EquipUpgrade.h"
#include "ui/items/grids/UIInventorySlots.h"
#include "ui/tutorial/Lesson.h"

using namespace Lesson;
using ReinforceGuide = UIPanel_Tutorial_3080_3;

REGISTER_COMPONENT(UIPanel_Tutorial_3080_3);

// How long the bags take to put their cells in place.
static constexpr float kSettleSeconds = 0.2f;

// Gives the item that the quest asks of that class; 0 if it asks for none.
static int32_t WeaponOfQuest(EClass hero_class) {
  const auto* row = Table_NpcQuest_QuestItem::GetItem(hero_class == EClass::Knight   ? 3081
                                                      : hero_class == EClass::Wizard ? 3082
                                                                                     : 0);
  return row ? row->_item_id : 0;
}

void ReinforceGuide::OnCreated() {
  MenuGuide::OnCreated();
  initCursor = _gesture->from;
}

void ReinforceGuide::Show() {
  MenuGuide::Show();
  // Forgetting the slot makes PointItem treat the weapon it finds as new and wait for the cells
  // again.
  pointToSlot = nullptr;
  StartRoutine(GetInventory());
  PointItem();
}

Task<> ReinforceGuide::GetInventory() {
  uiUpgrade = co_await Screens().GetPanel<UIPanel_EquipUpgrade>(EUIPanelType::Panel_EquipUpgrade);
}

void ReinforceGuide::ShowDragAndDrop() { CheckBag(false); }

void ReinforceGuide::ShowClosePanel() {
  Mark("_gbjCloseReinforcePanel");
  alreadyReinforce = true;
}

void ReinforceGuide::OnFrame() {
  MenuGuide::OnFrame();
  if (alreadyReinforce || !uiUpgrade) return;
  // With something in the equip slot neither branch runs, so the part that the caller has marked
  // stays.
  if (!uiUpgrade->object().IsActive()) {
    _gbjGoToBag->SetActive(false);
    _gbjDragAndDropEquip->SetActive(false);
  } else if (!uiUpgrade->IsEquipSlotNotNull()) {
    PointItem();
  }
}

std::shared_ptr<Slot> ReinforceGuide::FindWeapon() const {
  const Inventory& inventory = Inventory::Instance();
  const auto worn = inventory.GetEquipItems();
  for (const EClass hero_class : {EClass::Knight, EClass::Wizard})
    if (!worn.empty() && worn.front()->Key() == WeaponOfQuest(hero_class)) return inventory.pEquipSlots().front();
  const int32_t own = WeaponOfQuest(static_cast<EClass>(TheHero().player_class));
  // Without a quest item for the hero's class the slot stays as it was, which PointItem takes as
  // no change.
  return own != 0 ? inventory.GetInvenSlotByItemId(own) : pointToSlot;
}

void ReinforceGuide::PointItem() {
  if (runningSettleWait) return;
  const std::shared_ptr<Slot> found = FindWeapon();
  if (found == pointToSlot) return CheckBag(false);
  pointToSlot = found;
  _gbjGoToBag->SetActive(false);
  StartRoutine(CoSettle());
}

Task<> ReinforceGuide::CoSettle() {
  {
    // The flag is tied to this scope, so it is also cleared when the routine is stopped halfway;
    // left set, it would make PointItem return early from then on.
    const Lock waiting([guide = Ref(this)](bool waits) {
      if (guide) guide->runningSettleWait = waits;
    });
    co_await engine::Seconds(kSettleSeconds);
  }
  CheckBag(true);
}

void ReinforceGuide::CheckBag(bool force) {
  if (!pointToSlot || !uiUpgrade || !uiUpgrade->object().IsActive()) return;
  const UIInventorySlots& bags = *uiUpgrade->_inventory_slots;
  // A slot that is no Slot_Inven counts as worn and belongs under the equipment tab. For example,
  // a weapon in bag 2 while bag 1 is selected gets a hint at the tab of bag 2.
  const auto* in_bag = dynamic_cast<const Slot_Inven*>(pointToSlot.get());
  if (!in_bag && !bags.IsSelectedEquippedBag()) return PointAtTab(bags.EquipBagPosition());
  if (in_bag && (bags.IsSelectedEquippedBag() || bags.pSelectedBag() != in_bag->_bag_id))
    return PointAtTab(bags.SelectedBagPosition(in_bag->_bag_id));
  // OnFrame gets here again and again, and without this the gesture would start anew each time.
  if (_gbjDragAndDropEquip->IsActive() && !force) return;
  Mark("_gbjDragAndDropEquip");
  StartRoutine(CoSetTweenPositionFrom());
}

void ReinforceGuide::PointAtTab(engine::Vec3 position) {
  Mark("_gbjGoToBag");
  _gbjGoToBag->Child(0)->SetPosition(position);
}

Task<> ReinforceGuide::CoSetTweenPositionFrom() {
  // The authored start serves until the cells have settled, and remains if the weapon has no cell.
  // The tween works in its parent's space, hence the conversion below.
  _gesture->from = initCursor;
  co_await engine::Seconds(kSettleSeconds);
  if (const UIItemSlot* cell = uiUpgrade->_inventory_slots->GetItemSlot(pointToSlot))
    _gesture->from = _gesture->object().Parent()->ToLocal(cell->object().Position().xy());
}
