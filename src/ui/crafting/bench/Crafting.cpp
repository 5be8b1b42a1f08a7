/*
 * Helpers shared by the crafting screens: finding slots by id, checking and booking costs, and
 * choosing colours, sounds and effects. The Refuse functions check and tell the player but take
 * nothing; PayGold books the loss without checking, so the check has to come before it.
 */
#include "ui/crafting/bench/Crafting.h"

#include "data/PlayedHero.h"
#include "game/items/inventory/InventoryRequests.h"
#include "records/Player.h"
#include "ui/framework/Screens.h"

namespace Crafting {

SlotPointer FindSlot(int32_t inven_id, int32_t equip_id) {
  const Inventory& inventory = Inventory::Instance();
  // The bag id wins if both are given, even when no slot is found for it.
  if (inven_id != kNoSlot) return inventory.GetInvenSlot(inven_id);
  return equip_id != kNoSlot ? inventory.GetEquipSlot(equip_id) : nullptr;
}

int32_t InvenIdOf(const Slot& slot, int32_t otherwise) { return slot.As<Slot_Inven>() ? slot._id : otherwise; }
int32_t EquipIdOf(const Slot& slot, int32_t otherwise) { return slot.As<Slot_Equip>() ? slot._id : otherwise; }

int32_t Held(int32_t itemKey) { return Inventory::Instance().GetItemCountInInventory(itemKey); }

bool RefuseWithoutGold(int64_t gold) {
  const bool is_short = TheHero().gold < gold;
  if (is_short) Tell(207 /* You don't have enough gold */);
  return is_short;
}

bool RefuseWithout(ItemCount need, int32_t text) {
  // Having exactly the needed count is enough: 3 of 3 passes, 2 of 3 is refused.
  const bool is_short = Held(need.item_id) < need.count;
  if (is_short) Tell(Words(text, TableManager::GetItemName(need.item_id), need.count));
  return is_short;
}

void PayGold(int64_t gold) { InventoryRequests::BookGold(-gold); }
void BroadcastChangedInven() { InventoryRequests::TellChanged(); }

// Green needs exactly 100: 99.9 is still gold, and 69.9 is red.
Color ChanceColor(float percent) { return Color::Hex(percent == 100 ? 0x3FCB19 : percent >= 70 ? 0xD8B514 : 0xF32424); }

sound WorkSound(int32_t itemKey, sound otherwise) {
  using enum sound;
  const auto either = [](sound first, sound second) {
    // Below(2) gives 0 or 1, so both sounds are equally likely.
    return engine::Engine::Current().effect_random.Below(2) == 0 ? first : second;
  };
  if (ItemTool::IsWeapon(itemKey)) return either(UI_Reinforce_Progress_Weapon1, UI_Reinforce_Progress_Weapon2);
  if (ItemTool::IsDefenceStuff(itemKey))
    return either(UI_Reinforce_Progress_Equipment1, UI_Reinforce_Progress_Equipment2);
  if (ItemTool::IsAccessory(itemKey)) return either(UI_Reinforce_Progress_Accessory1, UI_Reinforce_Progress_Accessory2);
  return otherwise;
}

void PlayEquipSound(const SlotPointer& slot) {
  // An empty slot, or an item that is no equipment, stays silent.
  if (RowIn(slot) && slot->Equip()) PlayUISound(RowIn(slot)->_snd_equip);
}

void PlayEffect(const Ref<SceneObject>& effect) {
  // Switching it off first makes an effect that is still showing start over.
  ShowPart(effect, false);
  ShowPart(effect, true);
}

std::string EngravedLine(const RuneOption& rune) {
  const std::string& name = TableManager::GetItemName(rune._rune);
  const std::string title = ItemTool::GetOptionString_Title(rune._option);
  if (title.empty()) return name;
  return Format("{0}: {1}  <color=#D58CFF>{2}</color>", name, title,
                ItemTool::GetOptionString_Value(rune._option, static_cast<float>(rune._valueWhenStarted)));
}

}  // namespace Crafting
