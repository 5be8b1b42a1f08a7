/*
 * Lends entities of one kind out and takes them back, so that they are reused instead of rebuilt.
 * Spawn moves one from the waiting list to the living list, or creates it, and TakeBack moves it
 * back. A key is given at creation and stays through all spawns.
 */
#include "game/combat/EntityManager.h"

#include "core/EditorDebug.h"
#include "core/EnumName.h"

using engine::ClassInfo;
using engine::SceneObject;

// Has to be set before the first Create, which passes the kind to Init and uses its name for
// unnamed objects.
void EntityPool::SetEntityType(EEntityType type) {
  _entityType = type;
  _entityName = EnumName(type);
}

Entity& EntityPool::Spawn(const ClassInfo& entity_class, SceneObject& home, std::string_view objName) {
  Entity* entity = PopPool(entity_class, objName);
  if (!entity) entity = &Create(entity_class, home, objName);
  std::erase_if(_entities, [entity](const engine::Ref<Entity>& other) {
    const bool clashes = other && other->pUniqueKey() == entity->pUniqueKey();
    if (clashes) EditorDebug::LogError("Already _entities has uniquekey ");
    return clashes || !other;
  });
  // Listed before OnSpawn runs, so that Find and TakeBack already know it there.
  _entities.push_back(entity);
  entity->object().SetActive(true);
  entity->OnSpawn();
  return *entity;
}

Entity* EntityPool::PopPool(const ClassInfo& entity_class, std::string_view objName) {
  for (auto waiting = _pool.begin(); waiting != _pool.end();) {
    Entity* entity = waiting->get();
    // Another class stays in the pool for a later request; destroyed entries are dropped on the
    // way. The search starts at the front and TakeBack adds at the back, so the longest waiting is
    // reused first.
    if (entity && *entity->Class().type != *entity_class.type) {
      ++waiting;
      continue;
    }
    waiting = _pool.erase(waiting);
    if (entity) return entity;
    EditorDebug::LogError("PopPool ERROR : objName = " + std::string(objName) + " _entityName = " + _entityName);
  }
  return nullptr;
}

Entity& EntityPool::Create(const ClassInfo& entity_class, SceneObject& home, std::string_view objName) {
  const std::string name(objName.empty() ? _entityName : objName);
  auto& entity =
      static_cast<Entity&>(home.AddChild(name + "_" + std::to_string(_uniqueKey)).AddComponent(entity_class));
  // The object's name ends in this same key, as in "name_7" for key 7.
  entity.Init(_uniqueKey++, _entityType);
  return entity;
}

void EntityPool::TakeBack(Entity* entity, SceneObject& home) {
  if (!entity || entity->pEntityType() != _entityType) return;
  // A second call for the same entity ends here, so it can't enter the pool twice.
  if (std::erase(_entities, entity) == 0) return;
  SceneObject& object = entity->object();
  object.EndSpawns();
  object.SetActive(false);
  object.SetParent(&home, engine::Keep::LocalPlacement);
  object.SetLocalPosition({});  // as a new one: a room takes over its depth, and the pool stands far off
  _pool.push_back(entity);
}

void EntityPool::DespawnAll() {
  // Loops over a copy, since despawning can take entities out of `_entities`. The spawn check
  // skips those that an earlier Despawn has already ended.
  for (const engine::Ref<Entity>& entity : Entities(_entities))
    if (entity && entity->pIsSpawned()) entity->Despawn();
}

void EntityPool::Fill(const ClassInfo& entity_class, SceneObject& home, int32_t capacity) {
  // Only waiting entities are destroyed; living ones return later, so the pool can grow beyond
  // `capacity`.
  for (const engine::Ref<Entity>& waiting : std::exchange(_pool, {}))
    if (waiting) waiting->object().Destroy();
  for (int32_t i = 0; i < capacity; ++i) {
    Entity& entity = Create(entity_class, home, {});
    entity.object().SetActive(false);
    _pool.push_back(&entity);
  }
}

// Searches the living only; a waiting entity's key gives null.
Entity* EntityPool::Find(int32_t uniqueKey) const {
  for (const engine::Ref<Entity>& entity : _entities)
    if (entity && entity->pUniqueKey() == uniqueKey) return entity.get();
  return nullptr;
}
