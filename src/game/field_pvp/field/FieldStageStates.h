#pragma once
#include "game/field_pvp/field/FieldStageManager.h"
#include "tables/World.h"

class MapObject;
class Player;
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
class FieldStageState_Play final : public FSMState<EFieldStageState> {
 public:
  void Enter(const StateParameters& parameters) override;
  void Exit() override;
  void OnEvent(const ObserverSystem::Msg::Base& msg) override;
  void Tick() override;
  void Tick_Slow() override;
  void Tick_VerySlow() override;

 private:
  void Initialize();
  void RegEvent();
  // Gives the player the buttons, the hero's name and the others: on entry, and whenever the view comes back.
  void OnFinishCameraTransition();
  bool IsPlaying() const;
  void ShowGuildName(const DBGame_GuildInfo* guild);
  void ShowNPCChatWhenWalk();
  engine::Task<> CoShowNPCChatWhenWalk(engine::Ref<MapObject> mapObj);

  engine::Ref<Player> _me;
  EMapObjectType _mapObjType = EMapObjectType::None;  // of what the hero last stood at
  double _last_map_object_chat_time = 0;              // real time before which nobody calls after the hero
  bool _is_first_enter = true;
  bool _isInit = false;
  int32_t _player_level = -1;  // as its name plate has it
};

// There is only one field at a time, so nothing leads here.
class FieldStageState_ChangeField final : public FSMState<EFieldStageState> {};
