#pragma once
#include "game/field_pvp/field/FieldStageManager.h"
#include "game/village/WalkingState.h"
#include "tables/World.h"

struct DBGame_GuildInfo;

// Builds the field with the hero in it, and goes on to `Play` within the call.
class FieldStageState_Enter final : public FSMState<EFieldStageState> {
 public:
  void Enter(const StateParameters&) override;

 private:
  void CreateObjects();
  void CreateHero(engine::SceneObject& parent);
  void CreatePools();
  // Goes on after the state has been left.
  engine::Task<> PreloadEffects();

  engine::Ref<engine::SceneObject> _poolTrans;  // far out of sight
};

// The player walks the field. Entered with (true) to announce the start of play again.
class FieldStageState_Play final : public WalkingState<EFieldStageState> {
 public:
  void Enter(const StateParameters& parameters) override;
  void Exit() override;
  void OnEvent(const ObserverSystem::Msg::Base& msg) override;
  void Tick_Slow() override;

 private:
  void Initialize();
  void RegEvent();
  // Gives the player the buttons, the hero's name and the others: on entry, and whenever the view comes back.
  void OnFinishCameraTransition();
  void ShowGuildName(const DBGame_GuildInfo* guild);
  MapObject* WhoCalls() override;

  EMapObjectType _mapObjType = EMapObjectType::None;  // of what the hero last stood at
  bool _is_first_enter = true;
  bool _isInit = false;
};

// There is only one field at a time, so nothing leads here.
class FieldStageState_ChangeField final : public FSMState<EFieldStageState> {};
