#pragma once
#include "engine/graphics/Renderer.h"

// Copies of templates that are used again instead of being made anew. Those that are inactive are free, and are handed
// out in turn; when there is none, one more is made.
class SpawnPool {
 public:
  // The free ones wait below `home`. Each new one is given to `prepare`.
  SpawnPool(engine::SceneObject& home, std::function<void(engine::SceneObject&)> prepare)
      : _home(&home), _prepare(std::move(prepare)) {}

  bool IsPooled(const engine::SceneObject& source) const { return _records.contains(source.Id()); }
  void Preload(const engine::SceneObject& source, int32_t count);
  // A free copy. It is in use from when it is activated.
  engine::SceneObject& Take(const engine::SceneObject& source);
  void TakeBackAll();
  // Destroys the copies of one template, also those in use.
  void Forget(const engine::SceneObject& source);
  // Destroys all copies, also those in use.
  void Clear();

 private:
  struct Look {
    const engine::Renderer* made;  // the template's renderer
    engine::Ref<engine::Renderer> used;
    bool is_skeleton;
  };
  using Looks = std::vector<Look>;
  struct Copy {
    engine::Ref<engine::SceneObject> object;
    std::optional<uint32_t> spawn;  // the last one that was handed out
    Looks looks;
  };
  struct Record {
    std::vector<Copy> copies;
    size_t cursor = 0;
  };
  static Looks LooksOf(const engine::SceneObject& source, const engine::SceneObject& copy);
  Copy& FreeOne(const engine::SceneObject& source, Record& record);

  engine::SceneObject* _home;
  std::function<void(engine::SceneObject&)> _prepare;
  std::unordered_map<uint64_t, Record> _records;  // by the template's id
};
