/*
 * Rolls chances, places collider boxes in the world and looks this device up in a list. All of it
 * works on what is passed in and on the current engine; nothing is kept between calls.
 */
#include "core/UtilsChance.h"

#include "engine/core/BoxCollider.h"
#include "engine/storage/DeviceId.h"
#include "engine/storage/Files.h"
#include "engine/storage/Settings.h"
#include "engine/value/Numbers.h"
#include "engine/value/Unicode.h"

using engine::Engine;
using engine::Rect;
using engine::Vec2;

namespace Utils {

bool IsSuccessInChance(float chance) { return IsSuccessInChance(chance, 1); }

bool IsSuccessInChance(float chance, float total) {
  // Decided before any draw, so a sure success uses up no random number. 0 out of 0 succeeds here
  // too.
  if (chance >= total) return true;
  // Both sides become whole millionths: 0.25 of 1 succeeds when a draw below 1000000 is under
  // 250000. A chance of 0 or less fails, as no draw is below it.
  const int64_t all = engine::ToInt64(total * 1000000), good = engine::ToInt64(chance * 1000000);
  return all > 0 && static_cast<int64_t>(Engine::Current().random.Below(static_cast<uint64_t>(all))) < good;
}

Rect GetBox(const engine::BoxCollider* collider, Vec2 scale) {
  if (!collider) return {};
  return Rect::Around(collider->offset * scale, collider->size * scale);
}

Rect GetWorldBox(const engine::SceneObject& trans, const Rect& box_local) {
  const Vec2 place = trans.Position().xy();
  return {box_local.x + place.x, box_local.y + place.y, box_local.width, box_local.height};
}

bool NamesThisDevice(std::string_view devices) {
  const std::string own = engine::DeviceId(engine::PersistentFolder());
  while (!devices.empty()) {
    const size_t end = std::min(devices.find_first_of("\n,;"), devices.size());
    if (engine::Trim(devices.substr(0, end)) == own) return true;
    // Steps over the separator as well. The last entry has none, and the limit keeps the step from
    // going past the end.
    devices.remove_prefix(std::min(end + 1, devices.size()));
  }
  return false;
}

bool IsInternalTester() { return NamesThisDevice(Engine::Current().Get<engine::Settings>().Text("tester_devices")); }

}  // namespace Utils
