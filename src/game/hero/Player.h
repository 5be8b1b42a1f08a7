#pragma once
#include "core/FSM.h"
#include "engine/tween/Ease.h"
#include "game/hero/EPlayerState.h"
#include "game/hero/Hero.h"

class Door;
class PlayerInfo;
class PlayerUIHelper;
class SkillInfo;
class SkillQuick;
class UIPlayerName;
struct DBGame_tb_player;

// The hero whom the player steers. Commands only leave a request, which the current state takes up in its next tick.
// A mode makes it and then calls its three ticks:
//
//   auto& player = object.AddComponent<Player>();
//   player.Init(GlobalData::Instance()._selected_player, EEntityType::Player);
//   co_await player.Entered();
class Player : public Hero, public ObserverSystem::Listener {
 public:
  // None outside play.
  static Player* Instance();

  using Hero::Init;
  void Init(const std::shared_ptr<DBGame_tb_player>& playerDB, EEntityType entityType);
  // Done once it is dressed and ready. Until then it may still go to `Idle`, and so cut another state short.
  engine::Job<> Entered() const { return _entered; }

  void Tick() override;
  void Tick_Slow();
  void Tick_VerySlow();

  // ---- Commands ----

  void ChangeMoveType(EMoveType moveType);
  virtual void DoSkill(SkillQuick* quick);
  void DOSkillDefault();
  // Requests the skill, or says why it cannot be cast.
  void SkillProcess(std::shared_ptr<SkillInfo> skillInfo);
  void DoInteraction();
  void DoCreatePortal();
  // Goes through the door, after the one that it is passing now.
  void DoDoor(Door* door);
  void ClearInputInfo();

  // What has been asked for and not yet begun. Only the direction stays after it was taken up.
  EMoveType _clickedMoveType = EMoveType::None;
  std::shared_ptr<SkillInfo> _clickedSkillInfo;
  bool _isClickedInteraction = false;
  bool _isClickedCreatePortal = false;

  EMoveType pClickedMoveType() const { return _clickedMoveType; }
  // 1 while right is held, -1 while left is, else 0.
  float HeldDirection() const;

  // ---- States ----

  EPlayerState GetCurrentStatePlayer() const;
  bool IsIdle() const { return GetCurrentStatePlayer() == EPlayerState::Idle; }
  bool IsWaiting() const { return GetCurrentStatePlayer() == EPlayerState::Waiting; }
  bool IsDoor() const { return GetCurrentStatePlayer() == EPlayerState::Door; }
  bool IsDied_EnterPortal() const override;
  // How far it is with opening a portal, 0 to 1.
  float GetInteractionProgress() const;
  FSMSystem<EPlayerState>& pFsm() { return _fsm; }

  void ChangeStateLoginWarp();
  void ChangeStateWaiting();
  // `force`: also from death and from the portal.
  void ChangeStateIdle(bool force = false);
  void ChangeStateEnterPortal(EPortalEndType endType);
  void ChangeStateCreatePortal();
  // Runs there by itself, through everything.
  void RunToPos(engine::Vec3 position);
  // Lets the states look up the map and the managers again.
  void ReStateOnInited() { _fsm.ReStateOnInited(); }

  // ---- Blows, death and revival ----

  void ControlCC() override;
  void Knockback(float distance, float direction) override;
  void Grab(float time, engine::Ease easeType, float direction, engine::Vec2 targetPos) override;
  void Airborne(engine::Vec2 force, float percentDamage, float direction) override;
  void Damage(int32_t damage) override;
  void Kill(bool isDeathSound) override;
  virtual void SynchronizeHP(int32_t /*hp*/) {}
  void DoRevive_ByReviveScroll();
  void DoRevive_Perk_20_Judgement_2_0();

  bool _isUseReviveScroll = false;
  int32_t _reviveCountByADs = 0;

  // ---- Status and looks ----

  void RefreshStatus(std::shared_ptr<DBStat> dbStat = {}) override;
  void RefreshParts() override;
  void RefreshPassiveAllSkills();
  // Adds the buffs of what it wears, those that the server has kept, and the speed that its guild gives.
  void AddEquipBuffs();
  void AddSavedBuffs();
  void RefreshGuildBuffs();
  void OnChangedInvenItem();
  void OnClearedPerkSlots();
  // Takes the points of the selected hero's record.
  void OnChangedDbStat();
  engine::Job<> ChangeSkin(int32_t skinKey, bool isSameCheck, bool isChangeStateToIdle) override;
  engine::Job<> ChangeDefaultSkin(bool isSameCheck, bool isChangeStateToIdle) override;
  void ResetSetSortingLayerAndOrder() override;

  // ---- Over its head ----

  engine::Ref<PlayerInfo> _playerInfo;  // the bars; only in dungeons
  // Its bubbles and emoticons.
  PlayerUIHelper& pUIHelper();
  void AddNameText();
  virtual void RefreshNameText();
  void ShowNameText(bool show);
  // None in normal PvP, and until it is there.
  UIPlayerName* pPlayerName() const { return _player_name.get(); }

  // In a dungeon far above its level it says now and then how afraid it is.
  enum class EHorrorMonologueType : int32_t { EnemyDodge, Attacked, Other };
  void Monologue_Horror(EHorrorMonologueType type);
  bool _isEnterHighLevel = false;

  // ---- Automatic play. Marker buffs say what is switched on; nothing happens in the village or in friendly PvP. ----

  void RefreshAutoSkills();
  void RemoveSkills();
  void Tick_AutoSkill();       // heals and cleanses
  void Tick_AutoSkill_Late();  // attacks
  void Tick_AutoFood();
  void Tick_AutoPotion();
  void AutoLanternOil();

  // ---- Field stages ----

  int32_t pCurFieldStageNo() const { return _field_stage_no; }
  void FieldStage_GotoLeft() { --_field_stage_no; }
  void FieldStage_GotoRight() { ++_field_stage_no; }
  void SetFieldStage(int32_t stage) { _field_stage_no = stage; }

  engine::SceneObject* pParent() const { return _parent.get(); }
  void OnEvent(const ObserverSystem::Msg::Base& msg) override;
  void OnCreated() override;
  void OnDestroyed() override;
  void OnSpawn() override;
  void Despawn() override;

 protected:
  // Ends every Init: joins its team and the event bus, and enters the first state.
  void BeginPlay();
  virtual void InitStates();
  bool IsIn(std::initializer_list<EPlayerState> states) const;

  FSMSystem<EPlayerState> _fsm;

 private:
  bool CanBeMoved() const;
  bool IsFreeToCast() const;
  void FitPointsToMaxima(int32_t old_hp_max, int32_t old_mp_max);
  void FollowPartyRoom();
  void TickHorror();
  void RunOutOfStage();
  void RunIntoStage();
  void RemoveNameText();
  engine::Task<> CoChangeStateDoor(engine::Ref<Door> door);
  engine::Task<> CoIdleAfter(engine::Job<> change, bool isChangeStateToIdle);

  engine::Ref<engine::SceneObject> _parent;
  engine::Job<> _entered;
  engine::Spawned<UIPlayerName> _player_name;
  // The seconds until the hero may say a frightened line of each type.
  float _remainTime_HorrorMonologue_EnemyDodge = 0, _remainTime_HorrorMonologue_Attacked = 0;
  float _remainTime_HorrorMonologue_Other = 0;
  int32_t _field_stage_no = 0;
};
