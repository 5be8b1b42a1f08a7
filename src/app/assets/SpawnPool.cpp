/*
 * Keeps a record of copies for each template and hands out those that are inactive. `Take` asks
 * `FreeOne` for a copy, ends a spawn that is still open, and puts back the look of the template.
 * Nothing marks a copy as taken except its being active, so the caller has to activate it before
 * asking for more.
 */
#include "app/assets/SpawnPool.h"

#include "core/effects/AutoDestroy.h"
#include "engine/skeleton/SkeletonRenderer.h"

using engine::Keep;
using engine::Renderer;
using engine::SceneObject;
using engine::SkeletonRenderer;

// Pairs renderers by order and type, and passes over those that only the copy has: A, B in the
// template and A, C, B in the copy give the pairs A-A and B-B. After the first one without a
// partner the rest stay unpaired.
SpawnPool::Looks SpawnPool::LooksOf(const SceneObject& source, const SceneObject& copy) {
  Looks looks;
  const std::vector<Renderer*> copied = copy.GetComponentsInChildren<Renderer>(true);
  auto next = copied.begin();
  for (const Renderer* made : source.GetComponentsInChildren<Renderer>(true)) {
    next = std::find_if(next, copied.end(), [made](const Renderer* one) { return typeid(*one) == typeid(*made); });
    if (next == copied.end()) break;
    looks.push_back({made, *next++, dynamic_cast<const SkeletonRenderer*>(made) != nullptr});
  }
  return looks;
}

void SpawnPool::Preload(const SceneObject& source, int32_t count) {
  // This makes the record even when `count` is 0, so the template counts as pooled from then on.
  Record& record = _records[source.Id()];
  for (int32_t i = 0; i < count; ++i) {
    SceneObject& copy = Instantiate(source, _home);
    copy.SetActive(false);
    // An effect that destroyed itself at its end would be lost to the pool.
    for (AutoDestroy* end : copy.GetComponentsInChildren<AutoDestroy>(true)) end->OnlyDeactivate = true;
    _prepare(copy);
    record.copies.push_back({&copy, {}, LooksOf(source, copy)});
  }
}

// With three copies and the cursor at 2, it tries 2, 0 and 1. Copies destroyed elsewhere are null
// and are passed over. The reference holds only until the record grows.
SpawnPool::Copy& SpawnPool::FreeOne(const SceneObject& source, Record& record) {
  for (size_t tried = 0; tried < record.copies.size(); ++tried) {
    Copy& copy = record.copies[record.cursor];
    if (++record.cursor == record.copies.size()) record.cursor = 0;
    if (copy.object && !copy.object->IsActive()) return copy;
  }
  Preload(source, 1);
  return record.copies.back();
}

SceneObject& SpawnPool::Take(const SceneObject& source) {
  Copy& copy = FreeOne(source, _records[source.Id()]);
  SceneObject& object = *copy.object;
  // One that switched itself off has not ended its last spawn yet.
  if (copy.spawn == object.SpawnNumber()) object.EndSpawns();
  copy.spawn = object.SpawnNumber();
  for (const auto& [made, used, is_skeleton] : copy.looks) {
    // The renderer may have been destroyed since the copy was made.
    if (!used) continue;
    used->color = made->color;
    used->material = made->material;
    if (is_skeleton)
      static_cast<SkeletonRenderer&>(*used).real_time = static_cast<const SkeletonRenderer&>(*made).real_time;
  }
  return object;
}

void SpawnPool::TakeBackAll() {
  for (auto& [id, record] : _records) {
    for (Copy& copy : record.copies) {
      if (!copy.object || copy.object->IsDestroyed()) continue;
      // Inactive copies are brought home too, as they may still hang below an object of a scene.
      copy.object->SetParent(_home);
      if (!copy.object->IsActive()) continue;
      copy.object->EndSpawns();
      copy.object->SetActive(false);
    }
  }
}

void SpawnPool::Forget(const SceneObject& source) {
  // The record leaves the map before its copies are destroyed, so nothing that runs meanwhile can
  // find them.
  const auto record = _records.extract(source.Id());
  if (!record) return;
  for (const Copy& copy : record.mapped().copies)
    if (copy.object) copy.object->Destroy(true);
}

// The map is emptied first, for the same reason as in `Forget`.
void SpawnPool::Clear() {
  for (auto& [id, record] : std::exchange(_records, {}))
    for (Copy& copy : record.copies)
      if (copy.object) copy.object->Destroy(true);
}
