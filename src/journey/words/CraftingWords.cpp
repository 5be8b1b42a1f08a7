// Ways to the workbenches, without the walk to their owners.
#include "game/items/inventory/Inventory.h"
#include "journey/Journey.h"
#include "journey/Sight.h"
#include "ui/crafting/production/UIPanel_ItemProduct.h"
#include "ui/items/ItemScreens.h"
#include "ui/items/grids/UIInventorySlots.h"

namespace journey {

static void OpenBench(Journey& journey, Arguments arguments) {
  const std::string name = arguments.Word();
  const auto bench = PanelNamed(name);
  if (!bench) throw Failure("there is no such bench");
  // Without a number the panel opens like any other. A number picks the owner, is cast unchecked,
  // and works only for benches that are a UIPanel_ItemProduct.
  if (arguments.IsEmpty()) {
    UIManager::Instance()->ShowPanel(*bench);
  } else {
    const auto owner = static_cast<UIPanel_ItemProduct::EOwnerType>(arguments.Number());
    UsePanel<UIPanel_ItemProduct>(*bench, [owner](UIPanel_ItemProduct& panel) { panel.Show(owner); });
  }
  // Waits until the panel is open, so the next line of the journey can use it.
  journey.Do("panel " + name);
}

static void TurnToItem(Journey& journey, Arguments arguments) {
  const auto slot = Inventory::Instance().GetInvenSlotByItemId(static_cast<int32_t>(arguments.Number()));
  if (!slot) throw Failure("the bags hold no such item");
  // Every grid under the UI turns to the bag that holds the item; the frame after it lets them
  // show it.
  for (auto* bags : UIManager::GO()->GetComponentsInChildren<UIInventorySlots>()) bags->SelectBag(slot->_bag_id);
  journey.Frame();
}

AT_START {
  AddShortcut("bench", OpenBench);
  AddWord("bag-of", TurnToItem);
}

}  // namespace journey
