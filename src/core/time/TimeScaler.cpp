/*
 * Drives the clock's time scale from two sides: a table of pause holders, and one timed routine
 * for slow motion or a hit-stop. A pause writes 0, and Resume writes the default scale back once
 * no holder is left. The routines add up real frame time. Each new timed request goes through
 * StopTimed first, so that two routines never write the scale against each other.
 */
#include "core/time/TimeScaler.h"

#include "engine/core/Engine.h"

using engine::Engine;
using engine::NextFrame;
using engine::Task;

namespace {
struct Shared {
  engine::Ref<TimeScaler> instance;
  TimeScaler::Surroundings around;
};
}  // namespace

TimeScaler::Surroundings& TimeScaler::Around() { return Engine::Current().Get<Shared>().around; }
TimeScaler* TimeScaler::Instance() { return Engine::Current().Get<Shared>().instance.get(); }
void TimeScaler::OnCreated() { engine().Get<Shared>().instance = this; }

void TimeScaler::SetScale(float scale) { engine().clock.time_scale = scale; }

void TimeScaler::Pause(EPauseOwnerType ownerType, bool onNetPlay) {
  // A refused pause leaves no switch behind, so GetIsPause stays false for that owner.
  if (Around().in_village() || (!onNetPlay && Around().is_net_playing())) return;
  _pauseSwitches[ownerType] = true;
  SetScale(0);
}

void TimeScaler::Resume(EPauseOwnerType ownerType) {
  // Looks the owner up instead of using [], so that one who never paused gets no entry.
  if (const auto held = _pauseSwitches.find(ownerType); held != _pauseSwitches.end()) held->second = false;
  if (!IsPoase()) SetScale(_defaultTimeScale);
}

bool TimeScaler::GetIsPause(EPauseOwnerType ownerType) const {
  const auto held = _pauseSwitches.find(ownerType);
  return held != _pauseSwitches.end() && held->second;
}

bool TimeScaler::IsPoase() const {
  return std::any_of(_pauseSwitches.begin(), _pauseSwitches.end(), [](const auto& held) { return held.second; });
}

void TimeScaler::ClearPauses() { _pauseSwitches.clear(); }

void TimeScaler::Set_AtDefalut() { SetScale(_defaultTimeScale); }

void TimeScaler::StopTimed() {
  StopRoutines();
  // Only the hit-stop's own end would give up its pause.
  if (GetIsPause(EPauseOwnerType::Stiffen)) _pauseSwitches[EPauseOwnerType::Stiffen] = false;
}

void TimeScaler::Set_ForDuration(float timeScale, float duration) { Set_ForDuration_Slowly(timeScale, duration, 0); }

void TimeScaler::Set_ForDuration_Slowly(float timeScale, float duration, float returnDuraion) {
  StopTimed();
  SetScale(timeScale);
  StartRoutine(CoSlowMotion(timeScale, duration, returnDuraion));
}

Task<> TimeScaler::CoSlowMotion(float timeScale, float duration, float returnDuraion) {
  const auto& clock = engine().clock;
  float counter = 0;
  // A `continue` still passes through the NextFrame in the loop's head, so a held pause lets
  // frames go by without adding to counter.
  for (; counter <= duration; co_await NextFrame()) {
    if (IsPoase()) continue;
    counter += clock.real_frame_time;
    if (counter > duration) break;
  }
  // Blends in a straight line back to the default: from 0.2 to 1 over 2 seconds, the scale is 0.4
  // after half a second. With a returnDuraion of 0 the loop is skipped and the default is set at
  // once.
  for (counter = 0; returnDuraion > 0; co_await NextFrame()) {
    if (IsPoase()) continue;
    counter += clock.real_frame_time;
    if (counter > returnDuraion) break;
    SetScale(timeScale + (_defaultTimeScale - timeScale) * (counter / returnDuraion));
  }
  SetScale(_defaultTimeScale);
}

void TimeScaler::Stiffen(float delay) {
  StopTimed();
  StartRoutine(CoStiffen(delay));
}

Task<> TimeScaler::CoStiffen(float delay) {
  Pause(EPauseOwnerType::Stiffen);
  // Ends on the first frame that reaches the delay: 0.05 at frames of 0.02 seconds takes three.
  for (float counter = 0; counter < delay;) {
    co_await NextFrame();
    counter += engine().clock.real_frame_time;
  }
  Resume(EPauseOwnerType::Stiffen);
}
REGISTER_COMPONENT(TimeScaler);
