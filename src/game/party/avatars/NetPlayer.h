#pragma once
#include "core/FSM.h"
#include "game/hero/EPlayerState.h"
#include "game/hero/RemoteHero.h"
#include "game/motion/StartEffects.h"
#include "game/party/NetPlayerClient.h"

class Door;
class NetPlayerInfo;
namespace engine {
class AudioSource;
}

// The avatar of another member of a room. It decides nothing: the room tells what its player has done, and its states
// play that back. A blow that strikes it here is only reported; its hit points are what the room says.
class NetPlayer : public RemoteHero {
 public:
  // How its player moves, as the room has last told.
  struct SynchronizeInfo {
    int32_t _direction = 0;  // 0 while he stands
    float _x = 0;            // in the world
    float _moveSpeed = 0;    // units a second
  };
  static constexpr int32_t kFullLantern = 300;

  using Hero::Init;
  // Makes it that member's hero, with the player's id as its key.
  void Init(const NetPlayerClient::Member& member, int32_t team);
  // Done once it is dressed, has its plate and has gone to `Idle`; or was despawned before that.
  engine::Job<> Entered() const { return _entered; }
  // Replaces its party plate by a name plate.
  void InitForVillage(std::string player_name, bool is_gm, bool is_my_friend = false, std::string guild_name = {});

  void Tick() override;
  void OnSpawn() override;
  void Despawn() override;

  // ---- What the room tells. The dead only warp and revive. ----

  void EnterPortal();
  void DoDoor(Door* door);
  void DoWarp(int32_t room_id, float x, float y);
  // `canceled`: the skill before was cut short, and its effects go.
  void DoSkill(int32_t skillKey, int32_t direction, bool canceled, float animSpeedRate);
  void CancelSkill();
  void ChangeStateDie();
  void ChangeStateWaiting();
  void DoReviveByReviveScroll();
  void DoRevive_Perk_20_Judgement_2_0();
  // Exactly 0 kills it; in a door or a warp, once it is through. Nothing changes after the run has ended.
  virtual void SynchronizeHP(int32_t hp);
  void ChangeStat(std::shared_ptr<DBStat> stat);
  virtual void SetHideSkinAndHelm(bool hideSkin, bool hideHelm);

  SynchronizeInfo _synchronizeInfo;
  int32_t _lanternOil = kFullLantern;
  bool _isChoicingReiveScroll = false;  // its player is asked whether to use a scroll

  // ---- Blows ----

  void ControlCC() override;
  void Knockback(float distance, float direction) override;
  void Grab(float time, engine::Ease easeType, float direction, engine::Vec2 targetPos) override;
  void Airborne(engine::Vec2 force, float percentDamage, float direction) override;
  void Damage(int32_t damage) override;

  // ---- What it is doing ----

  EPlayerState GetCurrentStatePlayer() const;
  bool IsDied_EnterPortal() const override;
  bool IsWaiting() const { return GetCurrentStatePlayer() == EPlayerState::Waiting; }
  bool IsIdle() const { return GetCurrentStatePlayer() == EPlayerState::Idle; }
  // Whether it is held, pushed, pulled or thrown.
  bool IsCC() const;
  StartEffects& pSkillEffects() { return _skillEffects; }

  // ---- Over its head ----

  // None until it has entered.
  NetPlayerInfo* pNetPlayerInfo() const { return _netPlayerInfo.get(); }
  const std::string& pPlayerName() const { return _player_name; }
  const std::string& pGuild_name() const { return _guild_name; }
  int32_t pPlayerClass() const { return _player_class; }
  void ShowPartyChatMessage(std::string_view pname, std::string msg);
  // Without a party plate it opens a real portal, whatever `isShow` says.
  void ShowPortalIcon(bool isShow);
  void ShowInteractionIcon(bool isShow);
  void ResetSetSortingLayerAndOrder() override;

 protected:
  virtual void InitStates();
  // Begins every Init: gives it its ids, an empty status and its states.
  void BeginAs(int32_t player_id, std::string client_id);

  FSMSystem<EPlayerState> _fsm;
  engine::Job<> _entered;

 private:
  friend class NetPlayerState_Enter;

  bool IsTravelling() const;
  bool CanBeMoved() const { return !IsDied_EnterPortal() && !IsTravelling(); }
  void Synchronize();
  void RemovePartyPlate();
  engine::Task<> CoOpenPortal();

  engine::Spawned<NetPlayerInfo> _netPlayerInfo;
  StartEffects _skillEffects;
  std::string _player_name, _guild_name;  // as its name plate has them
  int32_t _player_class = 0;
  engine::Ref<engine::AudioSource> _sound;  // of the portal that it has opened
};
