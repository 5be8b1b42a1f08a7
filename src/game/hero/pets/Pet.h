#pragma once
#include "core/FSM.h"
#include "game/combat/Entity.h"
#include "tables/Item.h"

class Hero;
enum class ECharBoneType : int32_t;
namespace engine {
class ParticleSystem;
class SkeletonRenderer;
class SkeletonTrack;
}  // namespace engine

enum class EPetState : int32_t { None, Enter, Idle, Move, Door, EnterPortal };
enum class EPetAnimType : int32_t { None, Idle, Move };

// A hero's companion: it walks behind its owner, follows through doors and portals, and goes when the owner goes.
class Pet final : public Entity, public ObserverSystem::Listener {
 public:
  static constexpr float _distance_owner = 0.3f;  // how far behind its owner it stands

  using Entity::Init;
  // Its body shows once it is loaded. It despawns by itself if `tableKey` is no pet.
  void Init(Hero* owner, int32_t tableKey, bool isInstancePet);

  const Table_Item_Pet::Values* _tableInfo = nullptr;
  const Table_Item_Pet::Values* pTableInfo() const { return _tableInfo; }
  Hero* pOwner() const { return _owner.get(); }
  // Lent for one run, in place of the player's own.
  bool pIsInstancePet() const { return _isInstancePet; }
  EPetState GetCurrentState() const;

  void Tick();
  void Tick_Slow();
  void Tick_VerySlow();
  void DoEnterPotal();
  // Comes back out of it, if its owner does.
  void LeavePortal();

  // Gives the local player the markers of automatic play that the pet's options ask for; and takes all of them away.
  void RefreshSkills();
  void RemoveSkills();

  // ---- Its body ----

  engine::SceneObject* pGbjResource() const { return _gbjResource.get(); }
  // Takes the object as its body, and the skeleton in it as its animator.
  void pGbjResource(engine::SceneObject* body);
  engine::SkeletonRenderer* pAnimator() const { return _animator.get(); }
  EPetAnimType CurAnimType() const { return _curAnimType; }
  // None when it plays that one already and is not forced.
  std::shared_ptr<engine::SkeletonTrack> PlayAnim(EPetAnimType animType, bool isForce = false);
  // Only `Body_Center` is a bone of pets; all others are at its feet.
  engine::Vec3 GetBonePos(ECharBoneType boneType) const;

  engine::Job<engine::Ref<engine::SceneObject>> ShowEffect(prefab id, ECharBoneType boneType, bool isFollow);
  engine::SceneObject* ShowEffect(engine::SceneObject* effect, ECharBoneType boneType, bool isFollow);
  void ShowEffectWithReturn(prefab id, ECharBoneType boneType, bool isFollow) { ShowEffect(id, boneType, isFollow); }
  void StopChildParticles();

  void OnSpawn() override;
  void Despawn() override;
  void SetAlpha(float a) override;
  void ResetSetSortingLayerAndOrder() override;
  void OnEvent(const ObserverSystem::Msg::Base& msg) override;

 private:
  void InitStates();
  bool IsPlayersPet() const;
  engine::Task<engine::Ref<engine::SceneObject>> CoShowEffect(prefab id, ECharBoneType boneType, bool isFollow);

  FSMSystem<EPetState> _fsm;
  engine::Ref<Hero> _owner;
  engine::Ref<engine::SceneObject> _gbjResource;
  engine::Ref<engine::SkeletonRenderer> _animator;
  EPetAnimType _curAnimType = EPetAnimType::None;
  std::vector<engine::Spawned<engine::ParticleSystem>> _listParticles;  // the effects that follow it
  bool _isInstancePet = false;
};
