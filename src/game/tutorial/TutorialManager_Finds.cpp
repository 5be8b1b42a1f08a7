// The scenes that explain what the hero picks up.
#include "data/lookups/Tools.h"
#include "game/items/inventory/Inventory.h"
#include "game/tutorial/TutorialManager.h"
#include "ui/hud/UIPanel_HUD.h"
#include "ui/items/grids/UIInventorySlots.h"
#include "ui/items/screens/UIPanel_Inventory_WithEquipment.h"
#include "ui/tutorial/Lesson.h"
#include "ui/tutorial/dungeon/UIPanel_Tutorial.h"

using namespace engine;

namespace {

constexpr int32_t kShovel = 1308;

// `what` is the key of an item, or a type.
bool Carries(auto what) { return Inventory::Instance().GetItemCountInInventory(what) > 0; }

// Turns to the bag of the first weapon, and finds its cell; none if there is no weapon.
const UIItemSlot* TurnToWeapon(UIInventorySlots& bags) {
  // Slots without item info are passed over before their type is read. The search stops at the
  // first weapon, so with weapons in two bags the earlier slot decides which bag is shown.
  for (const auto& slot : Inventory::Instance().pInvenSlots()) {
    if (!slot->_itemInfo || slot->_itemInfo->Type() != EItemType::Weapon) continue;
    bags.SelectBag(slot->_bag_id);
    return bags.GetItemSlot(slot);
  }
  return nullptr;
}

}  // namespace

Task<> TutorialManager::CoUpdate_Scene_800_GetItem_Weapon() {
  co_await Until([] { return Carries(EItemType::Weapon); });
  co_await Talk(800);
  co_await AwaitEquipping();
  // AwaitEquipping can return with the inventory still open, because an equipped weapon is enough
  // for it. The closing lines therefore wait until the screen is gone.
  co_await Until([] { return !Lesson::IsUp(EUIPanelType::Panel_Inventory_WithEquipment); });
  co_await Talk(810);
}

Task<> TutorialManager::AwaitEquipping() {
  using Screen = UIPanel_Inventory_WithEquipment;
  const auto is_armed = [] { return Inventory::Instance().GetIsEquipWeapon(); };
  const auto is_reading = [] { return Lesson::IsUp(EUIPanelType::Panel_ItemInformation); };
  const Ref<Screen> screen = co_await Lesson::Screens().GetPanel<Screen>(EUIPanelType::Panel_Inventory_WithEquipment);
  // One function both locks and releases, by the value it is given. As a local of the coroutine,
  // the lock lasts until the lesson ends, whether by equipping or by closing the screen.
  const Lesson::Lock only_the_weapon([screen](bool locked) {
    if (screen) screen->pEquipTutorial(locked);
    UIItemSlot::_canSwapInvenToInven = !locked;
  });
  _panel_hud->ShowHudMenuItem(UIPanel_HUD::EHudMenuItem::Inventory, true);
  _uiTutorial->StartScene_800_Equip_1();
  co_await Until([&] { return screen->IsShow(); });
  screen->GoToFirstBag();
  _uiTutorial->StopScene_800_Equip_1();
  const Ref<const UIItemSlot> cell = TurnToWeapon(*screen->InventorySlot());
  co_await NextFrame();  // the cells find their places
  const Vec2 offset = cell ? _uiTutorial->OffsetOfCell(cell->object()) : Vec2{};

  const auto is_over = [&] { return is_armed() || !screen->IsShow(); };
  // The hint gives way while the item information is open and returns when that closes. If the
  // weapon is equipped meanwhile, the loop still waits for the panel to close before it ends. A
  // hero already armed skips the loop.
  while (!is_over()) {
    _uiTutorial->StartScene_800_Equip_2(offset);
    co_await Until([&] { return is_over() || is_reading(); });
    _uiTutorial->StopScene_800_Equip_2();
    co_await Until([&] { return !is_reading(); });
  }
}

Task<> TutorialManager::CoUpdate_Scene_900_GetItem_Map() {
  co_await Until([] { return Carries(ItemId::kDungeonMap); });
  co_await Talk(900);
  // No event ends this hint: the count is looked at once a frame, until no map is left in the
  // inventory.
  for (; Carries(ItemId::kDungeonMap); co_await NextFrame()) _uiTutorial->StartScene_900_Map_1();
  _uiTutorial->StopScene_900_Map_1();
  _uiTutorial->StartScene_900_Map_2();
  co_await Talk(910);
  _uiTutorial->StopScene_900_Map_2();
}

Task<> TutorialManager::CoUpdate_Scene_1000_GetItem_Shovel() {
  co_await Until([] { return Carries(kShovel); });
  // Nothing follows these lines, so the job is not awaited and the routine ends while they are
  // still up.
  Talk(1000);
}

Task<> TutorialManager::CoUpdate_Scene_1200_GetItem_SkillBook() {
  co_await Until([] { return Carries(EItemType::SkillBook); });
  Talk(1200);
}

Task<> TutorialManager::CoUpdate_Scene_1300_GetItem_Potion() {
  co_await Until([] { return Carries(EItemType::Potion); });
  Talk(1300);
}

Task<> TutorialManager::CoUpdate_Scene_600_GetItem_LanternOil() {
  // Oil carried from the start must not count as a find. A count going 2, 0, 1 brings the lines at
  // the 1, not at the 2.
  co_await Until([] { return !Carries(ItemId::kLanternOil); });
  co_await Until([] { return Carries(ItemId::kLanternOil); });
  Talk(600);
}
