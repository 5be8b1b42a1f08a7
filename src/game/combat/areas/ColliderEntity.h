#pragma once
#include "engine/tween/Tween.h"
#include "game/combat/Entity.h"

class BuffParameters;
enum class EBufType : int32_t;
enum class ECharacTextType : int32_t;
enum class prefab : int32_t;
enum class sound : int32_t;

// What a skill, a boss or a trap leaves in a room for a while: an area that acts on those in it, or an obstacle. Take
// one from the ColliderEntityManager, then call the Init of its class.
class ColliderEntity : public Entity {
 public:
  virtual void Init(EEntityType casterType);
  using Entity::Init;
  void Despawn() override;

  // Its name in messages of the room; empty for most.
  const std::string& pUID() const { return _uid; }
  engine::SceneObject* pGbjResource() const { return _gbjResource.get(); }
  void pGbjResource(engine::Ref<engine::SceneObject> visual) { _gbjResource = visual; }
  engine::SceneObject* pTransResource() const { return _gbjResource.get(); }

  void ResetSetSortingLayerAndOrder() override;
  void EnableRenderer(bool enable);
  // Plays an effect once, at its place. None for the id 0, and at the lowest graphics quality.
  engine::SceneObject* ShowEffect(prefab effectKey, engine::Vec3 addPos = {});
  // Shakes a part of it sideways for a moment.
  void Shake(engine::SceneObject* part);

 protected:
  void JoinRoom(int32_t roomID);
  // Joins the room, and stands at `x` on its floor.
  void StandOnFloor(int32_t roomID, float x);
  // Spawns its visual, sorts it, and takes its boxes from it.
  void LoadResource(prefab resource);
  void DespawnResource();
  void StopParticles();
  // The characters of its room, the last one first. It is a copy, so that acting on them may change the room.
  std::vector<engine::Ref<Character>> CharactersInRoom() const;
  // Those of them who are players, of any team, and whose body touches the box.
  std::vector<engine::Ref<Character>> PlayersTouching(const Box& box) const;
  static void PlaySound(sound key);
  // Hurts a character past all defence, with a number and a jolt. In a party the room applies it.
  static void Hurt(Character& target, int32_t damage, ECharacTextType text);
  // Gives a living character a buff as its own caster, without any roll. In a party the room applies it.
  static void Afflict(Character& target, EBufType type, const BuffParameters& parameters);

  std::string _uid;
  EEntityType _casterType = EEntityType::None;
  engine::Spawned<engine::SceneObject> _gbjResource;
  engine::Ref<MapRoom> _room;

 private:
  engine::Tween _tween_shake;
};
