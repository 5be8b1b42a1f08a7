#pragma once
#include "core/Handler.h"
#include "core/Messages.h"
#include "core/Singleton.h"
#include "game/combat/Entity.h"

// The entities of one manager: those in play, and those that wait to be used again.
class EntityPool {
 public:
  using Entities = std::vector<engine::Ref<Entity>>;

  void SetEntityType(EEntityType type);
  // Hands out a waiting entity of exactly this class, or makes one below `home`.
  Entity& Spawn(const engine::ClassInfo& entity_class, engine::SceneObject& home, std::string_view objName);
  // Ends the entity's spawn and parks it below `home`. What is not in play here is left alone.
  void TakeBack(Entity* entity, engine::SceneObject& home);
  void DespawnAll();
  void Fill(const engine::ClassInfo& entity_class, engine::SceneObject& home, int32_t capacity);

  const Entities& Spawned() const { return _entities; }
  Entity* Find(int32_t uniqueKey) const;

 private:
  Entity* PopPool(const engine::ClassInfo& entity_class, std::string_view objName);
  Entity& Create(const engine::ClassInfo& entity_class, engine::SceneObject& home, std::string_view objName);

  EEntityType _entityType = EEntityType::None;
  std::string _entityName;
  Entities _pool;      // in the order of their return
  Entities _entities;  // in the order of their spawns
  int32_t _uniqueKey = 10000000;
};

// The base of every manager of entities of one kind, a singleton of its scene. It hands them out, and takes them
// back when they tell OnDespawnEntiy.
//
//   class PetManager final : public EntityManager<PetManager> {
//     void OnCreated() override { EntityManager::OnCreated(), pEntityType(EEntityType::Pet); }
//     Pet* Spawn(Hero& owner) { Pet& pet = EntityManager::Spawn<Pet>(); ... }
template <class T>
class EntityManager : public Singleton<T>, public ObserverSystem::Listener {
 public:
  void OnCreated() override {
    Singleton<T>::OnCreated();
    ObserverSystem::Handler::RegListner(this, EType::OnDespawnEntiy);
  }
  void OnDestroyed() override {
    ObserverSystem::Handler::RemoveListner(this);
    Singleton<T>::OnDestroyed();
  }
  void OnEvent(const ObserverSystem::Msg::Base& msg) override {
    if (msg._type == EType::OnDespawnEntiy) Despawn(msg.As<ObserverSystem::Msg::OnDespawnEntiy>()._entity);
  }

  // Hands out an active entity of exactly the class C, on which OnSpawn has run.
  template <std::derived_from<Entity> C>
  C& Spawn(std::string_view objName = {}) {
    return static_cast<C&>(_entityPool.Spawn(engine::ClassOf<C>(), pTrans(), objName));
  }
  // Takes an entity back that has despawned; to end one, call its own Despawn. Those of other kinds come by too.
  virtual void Despawn(Entity* entity) { _entityPool.TakeBack(entity, pTrans()); }
  virtual void DespawnAll() { _entityPool.DespawnAll(); }
  // Replaces those that wait by so many new ones.
  template <std::derived_from<Entity> C>
  void InitPool(int32_t capacity) {
    _entityPool.Fill(engine::ClassOf<C>(), pTrans(), capacity);
  }

  // Those in play, the oldest first. Copy the list if the walk may spawn or despawn one.
  const EntityPool::Entities& pEntities() const { return _entityPool.Spawned(); }
  // Finds one in play by its key; none if there is none.
  Entity* FindEntity(int32_t uniqueKey) const { return _entityPool.Find(uniqueKey); }
  engine::SceneObject& pTrans() const { return this->object(); }
  void pEntityType(EEntityType type) { _entityPool.SetEntityType(type); }

 private:
  EntityPool _entityPool;
};
