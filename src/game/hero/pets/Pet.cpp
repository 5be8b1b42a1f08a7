/*
 * Drives a pet through a state machine, from the loading of its body to its despawn. Init builds
 * the states and enters the first, which loads the body and links the pet to its owner. From then
 * on ticks go to the current state, while messages about rooms, options and despawned entities can
 * change the state, refresh the markers or end the pet. The body may be missing at any time before
 * loading ends, so the methods that use the skeleton test _animator first.
 */
#include "game/hero/pets/Pet.h"

#include "app/assets/ResourceManager.h"
#include "app/camera/SpriteOrderLayer.h"
#include "core/Messages.h"
#include "engine/graphics/ParticleSystem.h"
#include "engine/skeleton/SkeletonRenderer.h"
#include "game/buffs/CharacterBuffs.h"
#include "game/combat/Effects.h"
#include "game/hero/Player.h"
#include "game/hero/PlayerAutoOption.h"
#include "game/hero/pets/PetStates.h"

using namespace engine;
using ObserverSystem::Handler;
namespace Msg = ObserverSystem::Msg;

// ---- Life ----

void Pet::Init(Hero* owner, int32_t tableKey, bool isInstancePet) {
  _owner = owner;
  _isInstancePet = isInstancePet;
  // The owner is read without a test, so callers must pass one.
  const bool is_mine = owner->pEntityType() == EEntityType::Player;
  SetSortingLayerAndOrder(is_mine ? SpriteOrderLayer::My_Pet : SpriteOrderLayer::Others_Pet, pUniqueKey());
  InitStates();
  // The states must exist by now. The key travels as parameter 0 to PetState_Enter, which may
  // despawn the pet within this call if the key is unknown.
  _fsm.ChangeState(EPetState::Enter, true, tableKey);
}

void Pet::InitStates() {
  // Clears what an earlier Init may have registered before adding the five states afresh.
  _fsm.RemoveAllState();
  _fsm.AddState<PetState_Enter>(&object(), EPetState::Enter);
  _fsm.AddState<PetState_Idle>(&object(), EPetState::Idle);
  _fsm.AddState<PetState_Move>(&object(), EPetState::Move);
  _fsm.AddState<PetState_Door>(&object(), EPetState::Door);
  _fsm.AddState<PetState_EnterPortal>(&object(), EPetState::EnterPortal);
}

void Pet::OnSpawn() {
  Entity::OnSpawn();
  for (const EType type : {EType::OnChangeStartedPlayerMapRoom, EType::OnChangeStartedNetPlayerMapRoom,
                           EType::OnDespawnEntiy, EType::OnChangedPetOption})
    Handler::RegListner(this, type);
}

void Pet::Despawn() {
  // Makes a second call harmless, for instance when the owner's despawn message follows a despawn
  // by other means.
  if (!pIsSpawned()) return;
  _fsm.RemoveAllState();
  RemoveSkills();
  // The owner may have a newer pet by now, whose link must stay.
  if (_owner && _owner->_pet == this) _owner->_pet = nullptr;
  // The body goes back before the pointer to it is cleared in the next step; clearing it also
  // drops the animator.
  ResourceManager::Instance().DespawnGbj(_gbjResource);
  pGbjResource(nullptr);
  // Otherwise the next body's first PlayAnim could be taken for a repeat and skipped.
  _curAnimType = EPetAnimType::None;
  StopChildParticles();
  Handler::RemoveListner(this);
  Entity::Despawn();
}

void Pet::OnEvent(const Msg::Base& msg) {
  // Generic because the two room messages are different types with the same room fields. A pet
  // without a body ignores doors: JoinOwner will later read the room in which the owner is by
  // then.
  const auto follow = [this](const auto& passage) {
    if (_animator) _fsm.ChangeState(EPetState::Door, true, passage._roomID_1, passage._roomID_2);
  };
  switch (msg._type) {
    case EType::OnDespawnEntiy:
      if (msg.As<Msg::OnDespawnEntiy>()._entity == pOwner()) Despawn();
      break;
    case EType::OnChangeStartedNetPlayerMapRoom:
      if (const auto& passage = msg.As<Msg::OnChangeStartedNetPlayerMapRoom>(); passage._character == pOwner())
        follow(passage);
      break;
    case EType::OnChangeStartedPlayerMapRoom:
      // This message names no character here, so the pet must belong to the local player; the net
      // message above is matched by its character instead.
      if (IsPlayersPet()) follow(msg.As<Msg::OnChangeStartedPlayerMapRoom>());
      break;
    case EType::OnChangedPetOption: return RefreshSkills();
    default: break;
  }
}

bool Pet::IsPlayersPet() const { return _owner && pOwner() == Player::Instance(); }

// ---- States ----

EPetState Pet::GetCurrentState() const { return _fsm.GetCurrentState() ? _fsm.GetCurrentStateID() : EPetState::None; }

void Pet::Tick() {
  if (auto* state = _fsm.GetCurrentState()) state->Tick();
}

void Pet::Tick_Slow() {
  // Effects that have burnt out are forgotten here, so StopChildParticles does not hand them back
  // a second time.
  std::erase_if(_listParticles, [](const auto& particles) { return !particles || !particles->object().IsActive(); });
  if (auto* state = _fsm.GetCurrentState()) state->Tick_Slow();
}

void Pet::Tick_VerySlow() {
  if (auto* state = _fsm.GetCurrentState()) state->Tick_VerySlow();
}

void Pet::DoEnterPotal() { _fsm.ChangeState(EPetState::EnterPortal); }

void Pet::LeavePortal() {
  // A pet in any other state is left as it is, so a call without a portal has no effect.
  if (GetCurrentState() == EPetState::EnterPortal) _fsm.ChangeState(EPetState::Idle);
}

// ---- Its help ----

void Pet::RemoveSkills() {
  // Refusing every marker takes them all away, through the same call that grants them in
  // RefreshSkills.
  if (_owner) PetOption::Instance().SetMarkers(*_owner, [](EBufType) { return false; });
}

void Pet::RefreshSkills() {
  if (!IsPlayersPet() || !AutoChoices::CountHere()) return;
  PetOption& options = PetOption::Instance();
  // One pass both grants and withdraws, so a switched-off option loses its marker. Bf_AutoPotion
  // is refused here even if its option is on.
  options.SetMarkers(*_owner,
                     [&](EBufType marker) { return marker != EBufType::Bf_AutoPotion && options.IsOnHere(marker); });
}

// ---- Its body ----

void Pet::pGbjResource(SceneObject* body) {
  _gbjResource = body;
  // A body without a skeleton leaves the animator empty, which PetState_Enter treats as a failed
  // load.
  _animator = body ? body->GetComponentInChildren<SkeletonRenderer>(true) : nullptr;
}

std::shared_ptr<SkeletonTrack> Pet::PlayAnim(EPetAnimType animType, bool isForce) {
  // An empty result can mean a repeat, a missing body or None. The type is stored before the body
  // is tested, so CurAnimType tells what was last asked for, not what plays.
  if (!isForce && animType == _curAnimType) return nullptr;
  _curAnimType = animType;
  if (!_animator || animType == EPetAnimType::None) return nullptr;
  return _animator->skeleton().Play(animType == EPetAnimType::Move ? "walk" : "idle", true);
}

Vec3 Pet::GetBonePos(ECharBoneType boneType) const {
  if (!_animator || boneType != ECharBoneType::Body_Center) return {};
  return _animator->skeleton().BonePosition("body_center");
}

void Pet::SetAlpha(float a) {
  if (_animator) _animator->skeleton().color.a = a;
}

void Pet::ResetSetSortingLayerAndOrder() {
  if (_gbjResource) SortRenderers(*_gbjResource);
}

// ---- Effects ----

Job<Ref<SceneObject>> Pet::ShowEffect(prefab id, ECharBoneType boneType, bool isFollow) {
  return Start(CoShowEffect(id, boneType, isFollow));
}

Task<Ref<SceneObject>> Pet::CoShowEffect(prefab id, ECharBoneType boneType, bool isFollow) {
  if (id == prefab{} || !_animator) co_return nullptr;
  const Ref<SceneObject> effect = co_await ResourceManager::Instance().SpawnAddressable(id);
  if (!effect) LogWarning("pet", "there is no effect " + EnumName(id));
  co_return ShowEffect(effect.get(), boneType, isFollow);
}

SceneObject* Pet::ShowEffect(SceneObject* effect, ECharBoneType boneType, bool isFollow) {
  if (!_animator || !effect) return nullptr;
  // The bone's position is relative to the skeleton and must be turned into world space. Bones
  // other than Body_Center give zero, which is the skeleton's origin.
  effect->SetPosition(_animator->object().ToWorld(GetBonePos(boneType).xy()));
  PlayEffect(*effect);
  if (!isFollow) return effect;
  // Only an effect with a ParticleSystem on its own root is remembered for cleaning up; others are
  // attached but not listed.
  if (auto* particles = effect->GetComponent<ParticleSystem>()) _listParticles.emplace_back(particles);
  effect->SetParent(&object());
  return effect;
}

// A parked pet is inactive, and its effects could never burn out.
void Pet::StopChildParticles() {
  // The list is emptied before the walk, so nothing that happens during a despawn can alter what
  // is being walked.
  for (const Spawned<ParticleSystem>& particles : std::exchange(_listParticles, {}))
    if (particles) ResourceManager::Instance().DespawnGbj(&particles->object());
}
