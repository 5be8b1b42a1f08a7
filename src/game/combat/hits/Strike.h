#pragma once
#include "game/combat/hits/Blow.h"
#include "game/combat/hits/HitManager.h"

class Monster;

// One strike of a hit record on one character, from the first roll to the last sound. It lives for one call.
//
// Listeners of the event bus run in the middle of it. They may hurt, heal or kill either fighter, and the strike goes
// on; so nothing that was looked up in an earlier step is used in a later one.
class Strike {
 public:
  Strike(HitManager::HitInfo& info, Character& caster, Character& target)
      : _info(info), _caster(caster), _target(target) {}

  // True when it landed; false when it was cancelled or avoided, or carries no damage.
  bool Resolve();

 private:
  // ---- Whether it lands ----
  bool IsCancelled();
  ECriType RollCritical();
  EDodgeType RollAvoidance();
  bool RollDodge() const;
  void TellAvoidance(EDodgeType dodge);
  bool KillsInstantly();

  // ---- How hard. Each takes the damage so far. ----
  float AfterDefence(float damage) const;
  float WithCritical(float damage);
  float WithBonuses(float damage, float dagger_factor) const;
  float AfterPlayersGuard(float damage);
  float AfterProtections(float damage);
  float WithLegends(float damage);
  float DaggerFactor() const;

  // ---- What comes of it ----
  void HitCameraShake() const;
  void StopTime();
  void ChooseSounds(Blow& blow) const;
  Blow Describe(float damage) const;
  void Land(const Blow& blow);
  void Publish(const Blow& blow) const;
  void ShowWord(ECharacTextType word) const;

  bool IsDefaultAttack() const;
  bool IsCritical() const { return _critical != ECriType::Normal; }
  bool IsCasterAlive() const { return !_caster.IsDied_EnterPortal(); }
  bool IsByLivingPlayer() const { return _caster.pEntityType() == EEntityType::Player && IsCasterAlive(); }
  bool IsOnPlayer() const { return _target.pEntityType() == EEntityType::Player; }
  Monster* StruckMonster() const;

  HitManager::HitInfo& _info;
  Character& _caster;
  Character& _target;
  ECriType _critical = ECriType::Normal;
  bool _isBlocked = false, _isWithstood = false;
};
