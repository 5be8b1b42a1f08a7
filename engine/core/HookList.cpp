/*
 * Keeps one hook's components sorted while passes run over them. Removal only blanks an entry, so
 * a running pass keeps its indexes; a pass begins with TakeAdded, which drops the blanks and
 * merges in the arrivals.
 */
#include "engine/core/HookList.h"

namespace engine {

void HookList::Remove(Component& component) {
  if (!(component.Class().hooks & _hook)) return;
  const uint64_t key = KeyOf(component);
  auto at =
      std::lower_bound(_entries.begin(), _entries.end(), key, [](const Entry& e, uint64_t k) { return e.key < k; });
  for (; at != _entries.end() && at->key == key; ++at)
    if (at->component) {
      at->component = nullptr;
      _has_holes = true;
    }
  // One that was added since the last pass began stands only here.
  std::erase_if(_added, [&](const Entry& entry) { return entry.component == &component; });
}

void HookList::TakeAdded() {
  if (std::exchange(_has_holes, false)) std::erase_if(_entries, [](const Entry& entry) { return !entry.component; });
  if (_added.empty()) return;
  auto earlier = [](const Entry& a, const Entry& b) { return a.key < b.key; };
  std::sort(_added.begin(), _added.end(), earlier);
  // An index, since the insert may move the storage.
  const auto middle = static_cast<ptrdiff_t>(_entries.size());
  _entries.insert(_entries.end(), _added.begin(), _added.end());
  _added.clear();
  std::inplace_merge(_entries.begin(), _entries.begin() + middle, _entries.end(), earlier);
}

}  // namespace engine
