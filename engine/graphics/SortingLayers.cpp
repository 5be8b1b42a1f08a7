/*
 * Keeps one program-wide list of names, in which a layer's number is its index and "Default" holds
 * 0.
 */
#include "engine/core/Log.h"
#include "engine/graphics/DrawList.h"

namespace engine {

static std::vector<std::string>& Names() {
  static std::vector<std::string> names{"Default"};
  return names;
}

// Set({"Back", "Front"}) makes Back 1 and Front 2; numbers found earlier may now mean other names.
void SortingLayers::Set(std::vector<std::string> names) {
  names.insert(names.begin(), "Default");
  Names() = std::move(names);
}

int SortingLayers::Find(std::string_view name) {
  const auto found = std::ranges::find(Names(), name);
  if (found != Names().end()) return static_cast<int>(found - Names().begin());
  LogWarning("drawing", "unknown sorting layer: " + std::string(name));
  return 0;
}

// The view points into the list, so use it before the next Set.
std::string_view SortingLayers::Name(int layer) {
  return layer >= 0 && static_cast<size_t>(layer) < Names().size()
             ? std::string_view(Names()[static_cast<size_t>(layer)])
             : std::string_view();
}

}  // namespace engine
