/*
 * Carries what all buffs have in common: their clock, their shares of the owner's status, and
 * their end. A share is written down in `_shares` and added to the status, so that the same amount
 * can be taken out again later. Since a rebuild of the status wipes what buffs added, each buff
 * remembers the number of the rebuild that holds its shares. `Share`, `Reapply` and
 * `CancelApplying` compare that number with the status before they touch it.
 */
#include "game/buffs/Buff.h"

#include "core/Singleton.h"
#include "core/time/SecondsSinceStart.h"
#include "data/lookups/Buffs.h"
#include "game/buffs/CharacterBuffs.h"
#include "game/combat/Character.h"
#include "game/combat/HeroStatus.h"
#include "game/monsters/MonsterStatus.h"

using namespace engine;

namespace {

struct BuffIds : GenericSingleton<BuffIds> {
  int32_t last_issued = 0;
};

float RealTime() { return static_cast<float>(SecondsSinceStart()); }

template <class Status, class Number>
void AddTo(CharacterStatus& any_status, Number Status::*field, float amount) {
  auto* status = dynamic_cast<Status*>(&any_status);
  if (!status) return;
  if constexpr (std::is_integral_v<Number>)
    status->*field += FloorToInt(amount);
  else
    status->*field += amount;
}

}  // namespace

// The shares count as being in the status from the start, though there are none yet. So a `Share`
// in the constructor of a derived class acts at once, without a `Reapply`.
Buff::Buff(const BuffOrigin& origin, Entrance entrance)
    : _owner(origin.owner),
      _status(origin.owner.pOwner()->pStatus()),
      _hero(origin.owner.pOwner()->pHeroStatus()),
      _isItem(origin.isItem),
      _isSkin(origin.isSkin),
      _type(origin.type),
      _tableInfo(&origin.row),
      _parameters(origin.parameters),
      _caster(origin.caster),
      _sharedInRebuild(_status._rebuilds) {
  if (entrance == Entrance::Shown) ShowEffect();
  if (entrance != Entrance::Silent) PlaySfx();
}

void Buff::OnDestroy() {
  // Set first, so that a later `Reapply` can't put the shares back into the status for good.
  _hasEnded = true;
  ReleaseEffects();
  StopSound();
  ObserverSystem::Handler::RemoveListner(this);
  CancelApplying();
}

void Buff::End() { _owner.Remove(this); }

int32_t Buff::WholeParam(size_t index) const { return FloorToInt(Param(index)); }
Character& Buff::Owner() const { return *_owner.pOwner(); }

// ---- Types ----

const Table_Buff::Values* Buff::GetBuff(EBufType type) { return FindBuff(type); }

bool Buff::IsDot(EBufType type) { return KindOf(type) == EBufKind::Dot; }
bool Buff::IsCC(EBufType type) { return TakesControl(type) || KindOf(type) == EBufKind::Hindrance; }
bool Buff::TakesControl(EBufType type) { return KindOf(type) == EBufKind::Control; }
bool Buff::IsDebuff(EBufType type) { return IsDot(type) || IsCC(type) || KindOf(type) == EBufKind::Weakness; }
bool Buff::IsHeroPassive(EBufType type) { return KindOf(type) == EBufKind::HeroPassive; }

// ---- Unique keys ----

int32_t Buff::pNewBuffID() {
  int32_t& id = BuffIds::Instance().last_issued;
  // Starting over at 0 keeps the increment from overflowing; the id after the largest is 1 again.
  if (id == std::numeric_limits<int32_t>::max()) id = 0;  // a key from outside can raise it that far
  return ++id;
}

void Buff::pNewBuffID(int32_t last_issued) { BuffIds::Instance().last_issued = last_issued; }

// ---- Time ----

float Buff::FrameTime() { return Engine::Current().clock.frame_time; }

bool Buff::RunsOut(bool& isOn, float& seconds) {
  if (!isOn) return false;
  seconds -= FrameTime();
  // Exactly 0 still counts as on. With 0.01 seconds left, a frame of 0.02 switches it off.
  isOn = seconds >= 0;
  return !isOn;
}

float Buff::pRemainTime() const { return _realTimeCheck ? _endTime - RealTime() : _secondsLeft; }

// Writes only to the clock in use, so `_realTimeCheck` must be set before this is called. In real
// time, 0 seconds end the buff at its next tick.
void Buff::SetTime(float seconds) {
  if (_realTimeCheck)
    _endTime = RealTime() + seconds;
  else
    _secondsLeft = seconds == 0 ? std::numeric_limits<float>::max() : seconds;
}

void Buff::SetEndTime(float real_time) {
  if (_realTimeCheck) _endTime = real_time;
}

// A buff on game time that was never given a time starts with 0 seconds, and so expires in the
// first tick whose frame took any time.
bool Buff::Tick() {
  if (_realTimeCheck) return _endTime <= RealTime();
  _secondsLeft -= FrameTime();
  return _secondsLeft < 0;
}

// ---- Shares of the status ----

bool Buff::AreSharesInStatus() const { return _sharedInRebuild == _status._rebuilds; }

void Buff::AddToStatus(const StatField& field, float amount) {
  std::visit([&](auto member) { AddTo(_status, member, amount); }, field);
}

void Buff::Share(StatField field, float amount) {
  auto share = std::ranges::find(_shares, field, &StatShare::field);
  if (share == _shares.end()) share = _shares.insert(share, {field, 0});
  // The new amount is noted even while the shares are out of the status; the next `Reapply` adds
  // it then. Otherwise a change from 5 to 8 takes out 5 and puts in 8.
  const float before = std::exchange(share->amount, amount);
  if (before == amount || !AreSharesInStatus()) return;
  AddToStatus(field, -before);
  AddToStatus(field, amount);
}

// Tells the noted amount, whether or not the status holds it at the moment.
float Buff::ShareOf(StatField field) const {
  const auto share = std::ranges::find(_shares, field, &StatShare::field);
  return share == _shares.end() ? 0 : share->amount;
}

void Buff::Reapply() {
  // Equal numbers mean that this very rebuild holds the shares already, and adding them again
  // would count them twice.
  if (_hasEnded || AreSharesInStatus()) return;
  for (const auto& [field, amount] : _shares) AddToStatus(field, amount);
  _sharedInRebuild = _status._rebuilds;
}

void Buff::CancelApplying() {
  // After a rebuild the status no longer holds these shares, and subtracting them would take away
  // what was never added. Clearing the number makes a second call do nothing.
  if (AreSharesInStatus())
    for (const auto& [field, amount] : _shares) AddToStatus(field, -amount);
  _sharedInRebuild.reset();
}

// ---- Events ----

void Buff::Listen(EType type) { ObserverSystem::Handler::RegListner(this, type); }

void Buff::OnEvent(const ObserverSystem::Msg::Base& msg) {
  const auto keep_alive = weak_from_this().lock();  // what it sets off may remove it
  React(msg);
}
