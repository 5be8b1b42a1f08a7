/*
 * Takes a component from creation to its last hooks, and runs the routines and named calls that
 * belong to it. Begin and Pause follow the switching of the component and its object; Leave cuts
 * it off when it is destroyed, and RunLastHooks comes later, when the engine frees it. Flags
 * change before the hooks they stand for, so a hook that switches its own component does not set
 * itself off again.
 */
#include "engine/core/Component.h"

#include "engine/core/Engine.h"
#include "engine/core/Log.h"

namespace engine {

Task<> CallAfter(Unowned, double delay, std::function<void()> call, double interval, bool real);

static void RunHook(Component& component, void (Component::*hook)(), std::string_view name) {
  try {
    (component.*hook)();
  } catch (...) {
    LogException(name);
  }
}

Engine& Component::engine() const { return _object->engine(); }

void Component::SetEnabled(bool enabled) {
  if (_enabled == enabled) return;
  _enabled = enabled;
  if (!enabled)
    Pause();
  else if (_object->IsActiveInScene())
    Begin();
}

void Component::Begin() {
  if (_destroyed) return;
  if (!std::exchange(_created, true)) RunHook(*this, &Component::OnCreated, "OnCreated");
  // OnCreated may have disabled or destroyed the component, so everything is asked again.
  if (!_enabled || _running || _destroyed || !_object->IsActiveInScene()) return;
  _running = true;
  // A first start waits for StartPending, which calls OnStarted and only then lists the frame
  // hooks.
  if (_started)
    engine().AddHooks(*this);
  else
    engine()._to_start.push_back(this);
  RunHook(*this, &Component::OnEnabled, "OnEnabled");
}

void Component::Pause() {
  if (!_running || _destroyed) return;
  _running = false;
  engine().RemoveHooks(*this);
  RunHook(*this, &Component::OnDisabled, "OnDisabled");
}

// Leaves _running as it is: RunLastHooks reads it to learn whether OnDisabled is still owed.
void Component::Leave() {
  if (std::exchange(_destroyed, true)) return;
  if (_running) engine().RemoveHooks(*this);
  EndSpawn();
  EndTasks();
}

void Component::RunLastHooks() {
  if (std::exchange(_running, false)) RunHook(*this, &Component::OnDisabled, "OnDisabled");
  if (std::exchange(_created, false)) RunHook(*this, &Component::OnDestroyed, "OnDestroyed");
  // The last hooks may have started tasks again.
  EndTasks();
  Retire();
}

bool Component::MayStartRoutine() const {
  if (_object->IsActiveInScene() && !_destroyed) return true;
  LogWarning("routine", "not started: \"" + _object->name + "\" is inactive");
  return false;
}

void Component::StopRoutines() {
  StopRoutinesIf([](const Routine& routine) { return routine.rules().ends_with_deactivation; });
}

void Component::StopRoutine(std::string_view name) {
  StopRoutinesIf([&](const Routine& routine) { return routine.rules().name == name; });
}

void Component::CallLater(std::string name, double delay, std::function<void()> call, double interval) {
  StartRoutine(CallAfter(Unowned{}, delay, std::move(call), interval, false), std::move(name));
}

bool Component::IsCallPending(std::string_view name) const {
  bool pending = false;
  // The test answers false each time, so this only looks and stops nothing.
  const_cast<Component*>(this)->StopRoutinesIf([&](const Routine& routine) {
    pending |= routine.IsRunning() && routine.rules().name == name;
    return false;
  });
  return pending;
}

static auto& ComponentClasses() {
  // Made at first use, because classes register while the statics of other source files are being
  // set up.
  static std::map<std::string, const ClassInfo*, std::less<>> classes;
  return classes;
}

bool RegisterComponent(const char* name, const ClassInfo& info) {
  // A name already taken keeps its first class, and the answer is false.
  return ComponentClasses().emplace(name, &info).second;
}

const ClassInfo* FindComponentClass(std::string_view name) {
  const auto found = ComponentClasses().find(name);
  return found == ComponentClasses().end() ? nullptr : found->second;
}

}  // namespace engine
