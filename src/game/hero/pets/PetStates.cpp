/*
 * Holds what a pet does in each state. Enter loads the body, sets the pet behind its owner and
 * hands over to Idle. Idle and Move then alternate by the horizontal distance to the owner. Door
 * and EnterPortal interrupt them, and their Exit methods restore the pet's look however the state
 * is left.
 */
#include "game/hero/pets/PetStates.h"

#include "app/assets/ResourceManager.h"
#include "core/ScriptExtensions.h"
#include "engine/core/Engine.h"
#include "engine/skeleton/SkeletonRenderer.h"
#include "engine/value/TextFormat.h"
#include "game/hero/Hero.h"
#include "game/map/Map.h"
#include "game/map/MapRoom.h"
#include "game/motion/Motion.h"

using namespace engine;

// Signed: positive when the owner is to the right. Height plays no part.
float PetState::WayToOwner() const { return _pet->pOwner()->GetPosV2().x - _pet->GetPosV2().x; }

float PetState::XBehindOwner() const {
  const Hero& owner = *_pet->pOwner();
  // An owner at x = 5 with direction 1 gives 4.7; with direction -1 it gives 5.3.
  return owner.GetPosV2().x - owner.GetDirection() * Pet::_distance_owner;
}

// ---- Enter ----

void PetState_Enter::Enter(const StateParameters& parameters) { StartRoutine(CoEnter(parameters.Get<int32_t>(0))); }

Task<> PetState_Enter::CoEnter(int32_t tableKey) {
  const auto* row = _pet->_tableInfo = Table_Item_Pet::GetItem(tableKey);
  if (!row) co_return GiveUp(Format("Table_Pet not found(key = {0})", tableKey));
  const Ref<SceneObject> body = co_await ResourceManager::Instance().SpawnAddressable(row->_resource, &object(), 5);
  // Set even if nothing was spawned, so the next test covers both a missing body and one without a
  // skeleton.
  _pet->pGbjResource(body.get());
  if (!_pet->pAnimator()) co_return GiveUp(Format("the pet {0} has no body {1}", tableKey, EnumName(row->_resource)));
  // The pet must be in place before Idle begins to measure the distance. Loading takes time, so
  // JoinOwner reads the owner's room, side and position only now.
  JoinOwner();
  _pet->RefreshSkills();
  pFsm().ChangeState(EPetState::Idle);
}

void PetState_Enter::JoinOwner() {
  Hero& owner = *_pet->pOwner();
  owner._pet = _pet;
  // The reset comes first, as it would wipe out the position set below.
  ScriptExtensions::ResetTransform(object());
  for (Renderer* renderer : object().GetComponentsInChildren<Renderer>(true)) renderer->SetEnabled(true);
  _pet->ResetSetSortingLayerAndOrder();
  _pet->SetMapRoom(owner.pRoomID());
  _pet->pAnimator()->skeleton().scale.x = Motion::Side(owner.GetDirection());
  const Vec3 place = owner.object().Position();
  object().SetPosition({XBehindOwner(), place.y, place.z});
}

void PetState_Enter::GiveUp(const std::string& why) {
  LogError("pet", why);
  // Despawn removes the states, this one included, so callers return at once.
  _pet->Despawn();
}

// ---- Idle and Move ----

void PetState_Idle::Tick_Slow() {
  // Who was put exactly behind its owner stays there, however that sum was rounded.
  constexpr float kSlack = 0.0001f;
  // Walking starts at 0.3001 and stops below 0.3, which keeps the two states from flickering at
  // the border.
  if (std::abs(WayToOwner()) >= Pet::_distance_owner + kSlack) pFsm().ChangeState(EPetState::Move);
}

// With an owner speed of 1, a gap of 0.35 is halfway to 0.4 and gives 0.1 + 0.9 * 0.125 = 0.2125.
// From 0.4 to 0.43 the pet keeps pace, and at 0.63 it runs at 1.3 to catch up.
float PetState_Move::SpeedAt(float gap, float owner_speed) {
  constexpr float kSlowest = 0.1f, kFastest = 2.5f;
  constexpr float kKeepsPaceFrom = 0.4f, kHurriesFrom = 0.43f;
  if (gap >= kHurriesFrom) return std::min(owner_speed + (gap - kHurriesFrom) * 1.5f, kFastest);
  const float part = std::clamp((gap - Pet::_distance_owner) / (kKeepsPaceFrom - Pet::_distance_owner), 0.0f, 1.0f);
  return Mix(kSlowest, owner_speed, EaseAt(Ease::InCubic, part));
}

void PetState_Move::Tick() {
  const float way = WayToOwner();
  if (std::abs(way) < Pet::_distance_owner) return pFsm().ChangeState(EPetState::Idle);
  const float speed = SpeedAt(std::abs(way), _pet->pOwner()->pStatus().pMoveSpeed_Calculated());
  if (SkeletonRenderer* figure = _pet->pAnimator()) {
    figure->skeleton().scale.x = Motion::Side(way);
    // The walk never plays slower than normal, even while the pet creeps; Exit sets the rate back
    // for the other states.
    figure->skeleton().speed = std::max(speed, 1.0f);
  }
  // Scaling by the frame time keeps the pace the same at any frame rate. Only x changes.
  _pet->SetPos(_pet->GetPosV2() + Vec2{Motion::Side(way) * speed * engine().clock.frame_time, 0});
}

void PetState_Move::Exit() {
  PetState::Exit();
  if (SkeletonRenderer* figure = _pet->pAnimator()) figure->skeleton().speed = 1;
}

// ---- Door ----

void PetState_Door::Enter(const StateParameters& parameters) {
  // The room left and the room entered, in the order in which Pet::OnEvent passes them.
  StartRoutine(CoUpdate(parameters.Get<int32_t>(0), parameters.Get<int32_t>(1)));
}

Task<> PetState_Door::CoUpdate(int32_t room_before, int32_t room_after) {
  const Map* map = Map::Instance();
  const MapRoom* before = map ? map->GetRoom(room_before) : nullptr;
  const MapRoom* after = map ? map->GetRoom(room_after) : nullptr;
  // Tested before RemoveFromMap, so a pet with an unknown room stays where it is registered.
  if (!before || !after) co_return pFsm().ChangeState(EPetState::Idle);
  _pet->RemoveFromMap();
  _pet->PlayAnim(EPetAnimType::Idle, true);

  if (_pet->pOwner()->pEntityType() == EEntityType::Player && before->pDepth() != after->pDepth()) {
    co_await Seconds(0.5f);  // the rooms come to the hero, and so to the pet
  } else {
    const Passage::Progress hop = [this, floor = after->GetPos_Bottom()](float part) {
      // Acts only at part 0, to put the pet behind its owner on the new floor. The owner is tested
      // because it may have gone during the passage.
      if (part == 0 && _pet->pOwner()) _pet->SetPos(XBehindOwner(), floor);
    };
    co_await Passage::ThroughTheDark({}, _pet->pAnimator(), hop);
  }
  _pet->SetMapRoom(room_after);
  pFsm().ChangeState(EPetState::Idle);
}

void PetState_Door::Exit() {
  // Also runs when the passage is cut short, which could otherwise leave the pet dark.
  Passage::Light(_pet->pAnimator());
  PetState::Exit();
}

// ---- EnterPortal ----

void PetState_EnterPortal::Enter(const StateParameters&) {
  _pet->ShowEffectWithReturn(prefab::Effect_Portal_Enter, ECharBoneType::None, false);
  _pull.Begin(object());
}

void PetState_EnterPortal::Exit() {
  // Undone on every way out, so the pet does not keep what the pull did to it.
  _pull.Undo(object());
  PetState::Exit();
}
