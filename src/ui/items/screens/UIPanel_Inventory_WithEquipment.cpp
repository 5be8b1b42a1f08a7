/*
 * Shows what the hero wears, the stats that follow from it and the bags, and turns button presses
 * into inventory requests. A request changes nothing on the screen by itself: the inventory's
 * change event comes back through OnEvent, which redraws the grids and the stats. The first Show
 * builds both grids through MakeSlots before anything is refreshed. The stat values last shown are
 * kept between refreshes so that a change can be set against them.
 */
#include "ui/items/screens/UIPanel_Inventory_WithEquipment.h"

#include "core/Messages.h"
#include "data/GlobalData.h"
#include "data/PlayedHero.h"
#include "game/combat/HeroStatus.h"
#include "game/items/inventory/Inventory.h"
#include "game/realtime/QvClient.h"
#include "records/Player.h"
#include "ui/framework/Screens.h"
#include "ui/items/ItemScreens.h"
#include "ui/items/grids/UIInventorySlots.h"
#include "ui/social/chat/UIPanel_MegaPhone.h"

REGISTER_COMPONENT(UIPanel_Inventory_WithEquipment);
OPERATIONS(UIPanel_Inventory_WithEquipment, OnClick_OrderASC, OnClick_OderingInventory, OnClick_ChangeSkin);

void UIPanel_Inventory_WithEquipment::MakeSlots() {
  // Each grid gets the other's area as its drop target. Both share one button handler, so
  // OnItemBtn hears from worn items and bag items alike.
  const UIItemSlot::Role in_bags = CellRole(SlotType::Equipment_Inventory, _equipment_slots->pInArea());
  _inventory_slots->Init(in_bags);
  _equipment_slots->Init(_dragIconParent, _inventory_slots->pInArea(), in_bags.onItemBtn);
}

void UIPanel_Inventory_WithEquipment::Show() {
  UIPanel_WithBags::Show();
  ObserverSystem::Handler::RegListner(this, EType::OnChangedSkin);
  // The fixed step belongs to the whole engine, so a Show without its Hide would leave the changed
  // step in force after the screen is gone.
  engine().clock.fixed_step = GlobalData::Instance()._fixedDeltaTime_2;
}

void UIPanel_Inventory_WithEquipment::Hide() {
  UIPanel_WithBags::Hide();
  _equipment_slots->Release();
  engine().clock.fixed_step = GlobalData::Instance()._fixedDeltaTime_1;
}

Task<bool> UIPanel_Inventory_WithEquipment::HideByBackButton() {
  _equipTutorial ? Tell(1180 /* Put it on first! */) : Hide();
  co_return true;
}

void UIPanel_Inventory_WithEquipment::Refresh() {
  // Forgetting the old values leaves nothing to compare with, so a full redraw shows no rise or
  // fall. OnEvent keeps them.
  _stat_values.clear();
  _equipment_slots->Refresh();
  _inventory_slots->Refresh();
  RefreshPlayerStat();
}

void UIPanel_Inventory_WithEquipment::OnEvent(const ObserverSystem::Msg::Base& msg) {
  const auto* changed = dynamic_cast<const ObserverSystem::Msg::OnChangedInven*>(&msg);
  // The screen listens for two kinds of event, so whatever is not an inventory change is taken for
  // a changed skin. A third kind would need its own test here.
  if (!changed) return _equipment_slots->InitCustomInfo();
  if (changed->equip) _equipment_slots->Refresh();
  _inventory_slots->Refresh();
  RefreshPlayerStat();
}

void UIPanel_Inventory_WithEquipment::RefreshPlayerStat() {
  const HeroStatus* hero = ItemScreens::PlayedStatus();
  if (!hero) return;
  for (const StatLine& line : DerivedLines(*hero, "%")) UpdateTextItem(line);
  const float speed = hero->pMoveSpeed_Calculated();
  UpdateTextItem({"_text_move_speed", engine::Format("{0:F2}", speed), speed});
}

void UIPanel_Inventory_WithEquipment::UpdateTextItem(const StatLine& line) {
  // The line must be drawn before its value is stored. If a stat goes from 120 to 135, drawing
  // still finds 120; the other way round it would compare 135 with itself.
  ShowStatLine(*_stat_lines, line, _stat_values);
  _stat_values.insert_or_assign(std::string(line.name), line.value);
}

static constexpr int32_t kMegaphone = 1337;

// The megaphone is only spent once the line is on its way.
static void ShoutToWorld(const std::string& message) {
  QvClient* realtime = QvClient::Instance();
  if (!realtime || !realtime->WorldEvent_MegaPhone(TheHero().name, message))
    return TellInBox(1182 /* The megaphone only croaked */);
  Inventory::Instance().RequestPacket_UseItem(kMegaphone, 1);
  Tell(1181 /* The whole land has heard you! */);
}

static void OpenMegaphone(const SlotPointer& slot) {
  UsePanel<UIPanel_MegaPhone>(EUIPanelType::Panel_MegaPhone, [slot](UIPanel_MegaPhone& panel) {
    panel._item_slot = slot;
    panel._eventUseItem = ShoutToWorld;
    panel.Show();
  });
}

void UIPanel_Inventory_WithEquipment::OnItemBtn(EItemButtonType button, const SlotPointer& slot) {
  if (button == EItemButtonType::Wear) return Inventory::Instance().RequestPacket_Equip(slot);
  if (button == EItemButtonType::Clear) return Inventory::Instance().RequestPacket_Unequip(slot);
  // Caught before the base class, which could send a use request without a message having been
  // written.
  if (button == EItemButtonType::Use && slot->ItemKey() == kMegaphone) {
    OpenMegaphone(slot);
    return Hide();
  }
  UIPanel_WithBags::OnItemBtn(button, slot);
}

void UIPanel_Inventory_WithEquipment::OnClick_OrderASC() {
  PlayButtonSound();
  Inventory::Instance().Ordering_Method_ASC();
}

void UIPanel_Inventory_WithEquipment::GoToFirstBag() { _inventory_slots->GoToFirstBag(); }
