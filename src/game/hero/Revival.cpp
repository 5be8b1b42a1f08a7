/*
 * Tells whether and by what a fallen hero can be raised, and does the raising. The checks change
 * nothing, and spending is kept apart from standing up: CoSpendFeather only uses up the item and
 * reports the answer, and GetUp only moves the hero out of its fallen state. A caller therefore
 * waits for true before it calls GetUp.
 */
#include "game/hero/Revival.h"

#include "game/dungeon/DungeonInfo.h"
#include "game/hero/Player.h"
#include "game/hero/states/PlayerState_Die.h"
#include "game/items/inventory/Inventory.h"
#include "game/party/Together.h"
#include "game/shop/ADManagerWrapper.h"
#include "ui/framework/UIManager.h"
#include "ui/tutorial/UIPanel_SmartTutorial.h"

using namespace engine;

static constexpr int32_t kFeather = 1321, kBoundFeather = 1352;

bool Revival::IsFeather(int32_t item_key) { return item_key == kFeather || item_key == kBoundFeather; }

int32_t Revival::FeatherInBags() {
  // The order of this list is the order of spending: with both kinds in the bags, 1352 is given.
  for (const int32_t key : {kBoundFeather, kFeather})
    if (Inventory::Instance().GetItemCountInInventory(key) > 0) return key;
  return 0;
}

bool Revival::IsFilmReady() {
  const Player* hero = Player::Instance();
  return hero && hero->_reviveCountByADs == 0 && ADManagerWrapper::IsReady();
}

// A window of guided play waits for a tap of its own.
static bool IsBeingTaught() {
  // The panel alone is not enough: its guide window must exist and be running too.
  const UIManager* panels = UIManager::Instance();
  const auto* guide =
      panels ? dynamic_cast<UIPanel_SmartTutorial*>(panels->GetShowingPanel(EUIPanelType::Panel_SmartTutorial))
             : nullptr;
  return guide && guide->_tutorial_guide_window && guide->_tutorial_guide_window->IsRunning();
}

bool Revival::IsAllowedHere() {
  return !DungeonInfo::Instance().IsForBeginners() && !IsBeingTaught() && !Together::IsOn();
}

Task<bool> Revival::CoSpendFeather() {
  Inventory& bags = Inventory::Instance();
  bags.BatchSelectionMode = false;  // the hero may have fallen while the player was ticking items
  const auto feathers = bags.GetInvenItemSlotsAll(FeatherInBags());
  if (feathers.empty()) co_return false;
  // The callback shares the flag, so the flag outlives this coroutine if the answer comes late. It
  // stays false until the server agrees.
  const auto is_spent = std::make_shared<bool>(false);
  // In two steps: g++ 12 destroys a callback that is made within a co_await twice.
  Job<> used = bags.RequestPacket_UseItem(feathers.front(), 1, [is_spent](bool agreed) { *is_spent = agreed; });
  co_await used;
  co_return *is_spent;
}

void Revival::GetUp() {
  // In any other state nothing happens. There must be a player when this is called.
  if (auto* fallen = dynamic_cast<PlayerState_Die*>(Player::Instance()->pFsm().GetCurrentState()))
    fallen->Revive_UseReviveScroll();
}
