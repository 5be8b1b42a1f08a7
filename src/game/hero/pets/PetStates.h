#pragma once
#include "game/hero/pets/Pet.h"
#include "game/hero/travel/Passage.h"

// A state of a pet. Only x follows the owner: the pet keeps to the floor on which it was put.
class PetState : public FSMState<EPetState> {
 public:
  void OnInited() override { _pet = GetComponent<Pet>(); }

 protected:
  // How far the owner is to the right of the pet.
  float WayToOwner() const;
  // Where it stands when it has caught up.
  float XBehindOwner() const;

  Pet* _pet = nullptr;  // on the same object
};

// Loads its body and takes its place behind the owner. Entered with (the key of its row).
class PetState_Enter final : public PetState {
 public:
  void Enter(const StateParameters& parameters) override;

 private:
  engine::Task<> CoEnter(int32_t tableKey);
  void JoinOwner();
  void GiveUp(const std::string& why);
};

class PetState_Idle final : public PetState {
 public:
  void Enter(const StateParameters&) override { _pet->PlayAnim(EPetAnimType::Idle); }
  void Tick_Slow() override;
};

class PetState_Move final : public PetState {
 public:
  // Works out its speed: it creeps when it is nearly there, matches its owner a little further off, and hurries when it
  // is far behind.
  static float SpeedAt(float gap, float owner_speed);

  void Enter(const StateParameters&) override { _pet->PlayAnim(EPetAnimType::Move); }
  void Tick() override;
  void Exit() override;
};

// Follows its owner into another room. Entered with (the id of the room left, that of the next).
class PetState_Door final : public PetState {
 public:
  void Enter(const StateParameters& parameters) override;
  void Exit() override;

 private:
  engine::Task<> CoUpdate(int32_t room_before, int32_t room_after);
};

class PetState_EnterPortal final : public PetState {
 public:
  void Enter(const StateParameters&) override;
  void Exit() override;

 private:
  PortalPull _pull;
};
