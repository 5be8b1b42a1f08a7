/*
 * Ends or blinks things by four kinds of timing: counting fixed steps, counting frame time, a call
 * left with the scheduler, and a routine that waits. Flicker uses its own enabled state as the
 * sign that it is running, so Active and Inactive switch the component as well as the target.
 */
#include "core/spare/Timed.h"

#include "engine/core/Engine.h"
#include "engine/graphics/SpriteRenderer.h"

using engine::FieldList;
using engine::Ref;
using engine::Seconds;
using engine::SpriteRenderer;

REGISTER_COMPONENT(SelfDeactive);
REGISTER_COMPONENT(AutoActiveOff);
REGISTER_COMPONENT(SelfDestruct);
REGISTER_COMPONENT(SpriteRendererFlicker);
REGISTER_COMPONENT(Flicker);
REGISTER_COMPONENT(DelayDestroy);
REGISTER_COMPONENT(PEDestoryTimed);
// Registered by hand under a name that includes the namespace. The constant is not read; its
// initialiser makes the call.
[[maybe_unused]] static const bool registered =
    engine::RegisterComponent("PelmUtilities.AutoDestroy", engine::ClassOf<PelmUtilities::AutoDestroy>());

void SelfDeactive::ListFields(FieldList& fields) { fields.Add("delay", _delay); }
void SelfDeactive::OnFixedStep() {
  _remainTime -= engine().clock.fixed_step;
  // A delay of 0 thus ends with the first fixed step.
  if (_remainTime < 0) object().SetActive(false);
}

void AutoActiveOff::ListFields(FieldList& fields) { fields.Add("max_time", maxTime_); }
void AutoActiveOff::OnFrame() {
  time += engine().clock.frame_time;
  if (time <= maxTime_) return;
  // Cleared before the object goes, so that the next activation gets the full time.
  time = 0;
  object().SetActive(false);
}

void SelfDestruct::ListFields(FieldList& fields) { fields.Add("selfdestruct_in", selfdestruct_in); }
void SelfDestruct::OnStarted() {
  if (selfdestruct_in != 0) engine().scheduler.CallLater(this, selfdestruct_in, [this] { object().Destroy(); });
}

void SpriteRendererFlicker::ListFields(FieldList& fields) {
  fields.Add("time_view", _time_view);
  fields.Add("time_hide", _time_hide);
}
void SpriteRendererFlicker::OnEnabled() {
  // Two routines would switch the same sprite against each other.
  StopRoutines();
  StartRoutine(CoUpdate(GetComponent<SpriteRenderer>()));
}
engine::Task<> SpriteRendererFlicker::CoUpdate(Ref<SpriteRenderer> sprite) {
  while (sprite) {
    sprite->SetEnabled(true);
    co_await Seconds(_time_view);
    // The sprite may have gone during the wait.
    if (sprite) sprite->SetEnabled(false);
    co_await Seconds(_time_hide);
  }
}

void Flicker::ListFields(FieldList& fields) {
  fields.Add("target", _target);
  fields.Add("flicker_max_time", _flickerMaxTime);
  fields.Add("max_time", _maxTime);
}
void Flicker::Show(bool shown) {
  _shown = shown;
  // Each change starts a new blink, whoever asked for it.
  _flickerCurTime = 0;
  if (_target) _target->SetEnabled(shown);
}
void Flicker::Active() {
  Show(false);
  _curTime = 0;
  SetEnabled(true);
}
void Flicker::Active(float flickerMaxTime, float maxTime) {
  _flickerMaxTime = flickerMaxTime;
  _maxTime = maxTime;
  Active();
}
void Flicker::Inactive() {
  // Whatever the phase of the blink, the target is left visible.
  Show(true);
  _curTime = 0;
  SetEnabled(false);
}
void Flicker::OnFrame() {
  _curTime += engine().clock.frame_time;
  // Leaves before the blink below, which could hide the target again after the end.
  if (_curTime > _maxTime) return Inactive();
  _flickerCurTime += engine().clock.frame_time;
  // What exceeds the limit is dropped: with 0.1 and frames of 0.03 the target changes in each
  // fourth frame, every 0.12 seconds.
  if (_flickerCurTime > _flickerMaxTime) Show(!_shown);
}

void PelmUtilities::AutoDestroy::ListFields(FieldList& fields) { fields.Add("time", time); }
void PelmUtilities::AutoDestroy::OnFrame() {
  time -= engine().clock.frame_time;
  if (time < 0) object().Destroy();
}
