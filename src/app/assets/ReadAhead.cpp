/*
 * Loads what layouts need before they are wanted. A layout is first read as a rehearsal, which
 * only collects the drawings and skeletons it names; these are loaded, and then the layout is read
 * for good while they are held. The ids of screens still to be read are shared by both reading
 * loops, and `ReadScreen` takes an id out when it has finished, so a later call goes on from
 * there.
 */
#include "app/assets/ReadAhead.h"

#include "app/assets/ResourceManager.h"
#include "engine/assets/Assets.h"
#include "engine/assets/Rehearsal.h"
#include "engine/graphics/Drawings.h"
#include "engine/graphics/Screen.h"
#include "engine/skeleton/SkeletonLook.h"
#include "engine/ui/LayoutFiles.h"
#include "tables/Character.h"
#include "tables/Item.h"

using namespace engine;

namespace {

// Keeps the loaded things alive for whoever holds the result of `LoadWhatLayoutsName`, which hands
// it out without its type.
struct NamedByLayouts {
  std::vector<SpritePointer> sprites;
  std::vector<Job<SkeletonLook>> looks;
};

struct UnreadScreens {
  std::vector<std::string> ids = Engine::Current().Get<Assets>().IdsBelow("ui/panels/");
};

}  // namespace

Task<std::shared_ptr<void>> LoadWhatLayoutsName(Unowned, std::function<void()> read) {
  const auto named = std::make_shared<NamedByLayouts>();
  std::vector<std::string> drawings;
  {
    // The rehearsal ends with this block, before the first wait, so it is not in force while other
    // routines run.
    Rehearsal rehearsal;
    read();
    drawings = std::move(rehearsal.drawings);
    // The skeletons begin to load here, before the drawings are waited for, so both load side by
    // side.
    for (const std::string& look : rehearsal.looks) named->looks.push_back(Start(SkeletonLook::Load({}, look)));
  }
  named->sprites = co_await Engine::Current().Get<Drawings>().Load(std::move(drawings));
  for (const auto& look : named->looks) co_await look;
  co_return named;
}

// "ui/panels/Panel_Guild" gives "Panel_Guild"; an id without a slash is its own name.
static std::string NameOfScreen(const std::string& id) { return id.substr(id.rfind('/') + 1); }

static Task<> ReadScreen(Unowned, std::string id) {
  Engine& engine = Engine::Current();
  LayoutFiles& layouts = engine.Get<LayoutFiles>();
  const std::function<void()> read = [&] { layouts.Read(AsText(*engine.Get<Assets>().LoadNow<Bytes>(id)), id); };
  // Held to the end of the routine, so that `Find` below meets drawings that are already loaded.
  const auto held = co_await LoadWhatLayoutsName({}, read);
  // Puts the rehearsal and the real reading into different frames.
  co_await NextFrame();
  layouts.Find(NameOfScreen(id));
  std::erase(engine.Get<UnreadScreens>().ids, id);
}

Task<> ReadLargeScreens(Unowned) {
  // Each has over 600 widgets, which take longer than a frame can spare. The figure `panel-first` tells of a new one.
  static const std::set<std::string> kLarge{"Panel_CashShop", "Panel_CashShopItem_PurchasedResult", "Panel_Guild",
                                            "Panel_HeroInfo"};
  Engine& engine = Engine::Current();
  if (!engine.Get<Screen>().draws_frames) co_return;
  // A copy, because `ReadScreen` erases from the list while this loop walks it.
  const std::vector<std::string> ids = engine.Get<UnreadScreens>().ids;
  for (const std::string& id : ids)
    if (kLarge.contains(NameOfScreen(id))) co_await ReadScreen({}, id);
}

// Screens show many of these at once, and no layout names them.
static Task<> ReadPetsAndCostumes(Unowned) {
  std::vector<prefab> ids;
  for (const auto* pet : Table_Item_Pet::_list) ids.push_back(pet->_resource);
  for (const auto* costume : Table_Character_Skin::_list) ids.push_back(costume->_skin);
  co_await ResourceManager::Instance().AssetRefContainer().Prefab.ReadAhead(std::move(ids));
}

Task<> ReadScreensAhead(Unowned) {
  Engine& engine = Engine::Current();
  if (engine.Get<Screen>().draws_frames && !AreScreensRead()) co_await ReadPetsAndCostumes({});
  // This is the living list, not a copy: the loop ends when it is empty, whoever emptied it. While
  // no frames are drawn it only waits from frame to frame.
  for (const auto& ids = engine.Get<UnreadScreens>().ids; !ids.empty();) {
    co_await NextFrame();
    // The list is looked at again because `ReadLargeScreens` may have taken the last id during the
    // wait.
    if (engine.Get<Screen>().draws_frames && !ids.empty()) co_await ReadScreen({}, ids.back());
  }
}

bool AreScreensRead() { return Engine::Current().Get<UnreadScreens>().ids.empty(); }
