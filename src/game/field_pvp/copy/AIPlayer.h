#pragma once
#include "core/FSM.h"
#include "game/hero/EPlayerState.h"
#include "game/hero/Hero.h"
#include "game/items/ItemInfo.h"

class SkillInfo;

// A copy of another player's hero, built from that player's record, whose states decide all that it does. An enemy hunts
// the local hero; an ally keeps near it. AIPlayerManager makes and ticks it.
class AIPlayer final : public Hero {
 public:
  using Hero::Init;
  // Makes it that hero, with the player's id as its key.
  void Init(std::shared_ptr<DBGame_tb_player> player_data, bool enemy);
  // Done once it is dressed and has its buffs and hit points, or has been despawned before that.
  engine::Job<> Entered() const { return _entered; }

  void Tick() override;
  void Tick_Slow();
  void Tick_VerySlow();

  // Draws a skill that is ready and suits its class, else its default attack.
  std::shared_ptr<SkillInfo> SelectRandomSkill();
  void ClearSelectedSkill() { _selected_skillinfo = nullptr; }
  // The keys of the skills on its buttons.
  std::vector<int32_t> pSkills() const;

  FSMSystem<EPlayerState>& pFsm() { return _fsm; }
  EPlayerState GetCurrentStateID() const;

  // ---- Blows. It cannot be grabbed. ----

  bool IsDied_EnterPortal() const override;
  void Damage(int32_t damage) override;
  void ControlCC() override;
  void Knockback(float distance, float direction) override;
  void Airborne(engine::Vec2 force, float percentDamage, float direction) override;

  // ---- Status and looks ----

  const EquipMap& pEquips() const { return _equips; }
  void SetEquips(EquipMap equips, bool refresh);
  std::vector<std::shared_ptr<EquipInfo>> GetEquipsForDouble() const override;
  void RefreshStatus(std::shared_ptr<DBStat> dbStat = {}) override;
  void RefreshPassiveAllSkills();
  void RefreshParts() override;
  void SetActive(bool active) { object().SetActive(active); }

  void Despawn() override;

 private:
  friend class AIPlayerState_Enter;
  void InitStates();

  std::shared_ptr<DBGame_tb_player> _player_data;
  FSMSystem<EPlayerState> _fsm;
  EquipMap _equips;
  std::shared_ptr<SkillInfo> _selected_skillinfo;
  engine::Job<> _entered;
};
