/*
 * Sorts the open panels into those that a leap has brought and those that came later, and notes
 * only the latter. While a leap lasts, each call replaces the brought panels with all that are
 * open. Afterwards whatever is not among them counts as reached.
 */
#include "journey/WaysIn.h"

#include "engine/value/TextFormat.h"
#include "game/dungeon/DungeonInfo.h"
#include "game/dungeon/DungeonManager.h"
#include "game/village/RegionManager.h"
#include "journey/Sight.h"
#include "ui/framework/UIManager.h"

namespace journey {

static bool IsInTheStreet() {
  const RegionManager* village = RegionManager::Instance();
  return village && village->GetState() == ERegionState::Play && !UIManager::Instance()->GetShowingTopPanel();
}

void WaysIn::LookAround() {
  if (!UIManager::Instance()) return;
  if (_leap != ELeap::None) {  // what a word has opened takes some frames to come
    if (!IsInTheStreet())
      _leap = ELeap::Away;
    else if (_leap == ELeap::Away)
      _leap = ELeap::None;
  }
  const std::vector<std::string> panels = OpenPanels();
  if (_leap != ELeap::None) return void(_brought = panels);
  // A brought panel that has closed is forgotten, so it counts when it opens again.
  std::erase_if(_brought, [&](const std::string& panel) { return !std::ranges::count(panels, panel); });
  for (const std::string& panel : panels)
    if (!std::ranges::count(_brought, panel)) _reached.insert(panel);
  if (DungeonManager::Instance()) _reached.insert(engine::Format("dungeon {0}", DungeonInfo::Instance()._dungeonID));
}

}  // namespace journey
