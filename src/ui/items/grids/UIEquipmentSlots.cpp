/*
 * Fills the cells of worn pieces and finds a cell by its slot or its place. The table kWornPlaces
 * ties things together: its order is that of `_equips`, its positions are the equip ids asked of
 * the inventory, and its names are written on empty cells. Init gives the cells their roles but no
 * slots, so Refresh has to follow before anything worn shows.
 */
#include "ui/items/grids/UIEquipmentSlots.h"

#include "app/scenes/Scenes.h"
#include "game/hero/Player.h"
#include "game/items/inventory/Inventory.h"
#include "ui/framework/Screens.h"
#include "ui/items/ItemScreens.h"

REGISTER_COMPONENT(UIEquipmentSlots);
OPERATIONS(UIEquipmentSlots, Click_ChangeSkin);

namespace {

struct WornPlace {
  EEquipment position;
  int32_t name;  // a text
};
// In the order of the cells.
constexpr WornPlace kWornPlaces[] = {{EEquipment::Weapon, 47},   {EEquipment::Armor, 48}, {EEquipment::Helm, 49},
                                     {EEquipment::Gloves, 50},   {EEquipment::Shoes, 52}, {EEquipment::Earring, 54},
                                     {EEquipment::Necklace, 53}, {EEquipment::Ring, 55}};

}  // namespace

void UIEquipmentSlots::Init(Ref<SceneObject> dragIconParent, Ref<UIDragArea> bags, ItemButtonHandler onItemBtn) {
  // Needs a cell in `_equips` for each of the eight places, as the result is used untested.
  // Refresh needs the same.
  for (const auto [position, name] : kWornPlaces)
    GetItemSlotByPosition(position)->Init(nullptr, {.type = SlotType::Equipment,
                                                    .onItemBtn = onItemBtn,
                                                    .dragIconParent = dragIconParent,
                                                    .dragArea = bags,
                                                    .slot_name = TableManager::GetString(name)});
}

void UIEquipmentSlots::Refresh() {
  for (const auto [position, name] : kWornPlaces)
    GetItemSlotByPosition(position)->ChangeSlot(
        Inventory::Instance().GetEquipSlot_WithEquipID(static_cast<int32_t>(position)));
  InitCustomInfo();
}

void UIEquipmentSlots::InitCustomInfo() {
  if (Hero* hero = Player::Instance()) _portrait->Refresh(hero);
}

void UIEquipmentSlots::Click_ChangeSkin() {
  PlayButtonSound();
  if (!IsInVillage()) return TellInBox(1005 /* Only in the village */);
  OpenPanel(EUIPanelType::Panel_PlayerSkin);
}

UIItemSlot* UIEquipmentSlots::GetItemSlot(const SlotPointer& slot) const {
  // Looks for the very same slot object; one with equal contents is not found.
  const auto found = std::ranges::find_if(_equips, [&](const auto& cell) { return cell->pSlot() == slot; });
  return found == _equips.end() ? nullptr : found->get();
}

UIItemSlot* UIEquipmentSlots::GetItemSlotByPosition(EEquipment position) const {
  // The place in the table is the index of the cell, not the value of the enum: Armor is 2 but
  // lies in cell 1. An unknown position gives 8, which is past the end of eight cells.
  const size_t index = std::ranges::find(kWornPlaces, position, &WornPlace::position) - kWornPlaces;
  return index < _equips.size() ? _equips[index].get() : nullptr;
}
