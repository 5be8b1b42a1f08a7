#include "app/assets/ReadAhead.h"

#include "engine/assets/Assets.h"
#include "engine/assets/Rehearsal.h"
#include "engine/graphics/Drawings.h"
#include "engine/graphics/Screen.h"
#include "engine/skeleton/SkeletonLook.h"
#include "engine/ui/LayoutFiles.h"

using namespace engine;

namespace {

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
    Rehearsal rehearsal;
    read();
    drawings = std::move(rehearsal.drawings);
    for (const std::string& look : rehearsal.looks) named->looks.push_back(Start(SkeletonLook::Load({}, look)));
  }
  named->sprites = co_await Engine::Current().Get<Drawings>().Load(std::move(drawings));
  for (const auto& look : named->looks) co_await look;
  co_return named;
}

Task<> ReadScreensAhead(Unowned) {
  Engine& engine = Engine::Current();
  LayoutFiles& layouts = engine.Get<LayoutFiles>();
  for (auto& ids = engine.Get<UnreadScreens>().ids; !ids.empty(); ids.pop_back()) {
    do co_await NextFrame();
    while (!engine.Get<Screen>().draws_frames);
    const std::string id = ids.back();
    const std::function<void()> read = [&] { layouts.Read(AsText(*engine.Get<Assets>().LoadNow<Bytes>(id)), id); };
    const auto held = co_await LoadWhatLayoutsName({}, read);
    co_await NextFrame();
    layouts.Find(id.substr(id.rfind('/') + 1));
  }
}

bool AreScreensRead() { return Engine::Current().Get<UnreadScreens>().ids.empty(); }
