#pragma once
#include "core/Singleton.h"

// Tells how long ago the hero last used an item, an HP potion and an MP potion. Each play scene makes its own, in which
// everything may be used at once; whoever uses something sets its clock back to 0.
class ItemCoolTimeManager final : public Singleton<ItemCoolTimeManager> {
 public:
  // Seconds between two uses.
  static constexpr float _maxTime = 0.5f, _maxTime_hp = 5, _maxTime_mp = 5;
  // The same, less what the hero's perks take off.
  float GetMaxTimeHp() const;
  float GetMaxTimeMp() const;

  // Moves the clocks on by one frame; a rate above 1 slows them.
  void Tick(float timeRate);

  // Seconds since the last use.
  float pCurTime() const { return _curTime; }
  float pCurTime_hp() const { return _curTime_hp; }
  float pCurTime_mp() const { return _curTime_mp; }
  void pCurTime(float seconds) { _curTime = seconds; }
  void pCurTime_hp(float seconds) { _curTime_hp = seconds; }
  void pCurTime_mp(float seconds) { _curTime_mp = seconds; }

  float _curTime = _maxTime, _curTime_hp = _maxTime_hp, _curTime_mp = _maxTime_mp;
};
