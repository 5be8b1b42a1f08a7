#pragma once
#include "engine/core/Component.h"

namespace engine {

// The running components that have one hook, by order number, then age. Who is added during a pass joins in
// the next one; who is removed is not called again.
class HookList {
 public:
  explicit HookList(uint8_t hook) : _hook(hook) {}

  void Add(Component& component) {
    if (component.Class().hooks & _hook) _added.push_back({KeyOf(component), &component});
  }
  void Remove(Component& component);

  template <void (Component::*Call)()>
  void Run(std::string_view where) {
    TakeAdded();
    const size_t count = _entries.size();
    for (size_t i = 0; i < count;) {
      try {
        for (; i < count; ++i)
          if (Component* component = _entries[i].component) (component->*Call)();
      } catch (...) {
        LogException(where);
        ++i;
      }
    }
  }

 private:
  struct Entry {
    uint64_t key;
    Component* component;  // none where one was removed
  };
  static uint64_t KeyOf(const Component& component) {
    return static_cast<uint64_t>(component.Class().order + 0x8000) << 48 | component._age;
  }
  void TakeAdded();

  uint8_t _hook;
  bool _has_holes = false;
  std::vector<Entry> _entries;
  std::vector<Entry> _added;
};

}  // namespace engine
