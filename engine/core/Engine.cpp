/*
 * Drives the game frame by frame and owns what lives in it: two trees of objects, the services and
 * the lists of hooks. Advance sets the clock, then goes through the phases in a fixed order and
 * resumes woken routines in between. Destroyed objects and components are only put aside by Bury;
 * they get their last hooks and are freed at the end of the frame, after a scene change if one was
 * asked for. Exceptions from hooks and phase work are logged, and the frame goes on.
 */
#include "engine/core/Engine.h"

#include <ctime>

#include "engine/core/Log.h"

namespace engine {

// The newest engine. Each remembers the one before it and puts it back when it ends, so engines
// must end in the reverse order of their making.
static Engine* current = nullptr;

// ---- Time of day ----

int64_t Clock::UtcMilliseconds() const {
  // Set to 5000 when real_time was 2, it reads 6500 when real_time is 3.5.
  if (_fixed) return _fixed->milliseconds + std::llround((real_time - _fixed->at) * 1000);
  return std::chrono::duration_cast<std::chrono::milliseconds>(std::chrono::system_clock::now().time_since_epoch())
      .count();
}

int32_t Clock::UtcOffsetSeconds() const {
  if (_fixed) return _fixed->offset;
  const time_t now = std::time(nullptr);
  std::tm local{};
  localtime_r(&now, &local);
  return static_cast<int32_t>(local.tm_gmtoff);
}

void Clock::SetWallClock(int64_t utc_milliseconds, int32_t utc_offset_seconds) {
  _fixed = {utc_milliseconds, real_time, utc_offset_seconds};
}

// ---- Life ----

Engine& Engine::Current() {
  if (!current) throw std::logic_error("there is no engine");
  return *current;
}

Engine::Engine() : _previous(std::exchange(current, this)) {
  for (auto* root : {&_scene, &_lasting}) {
    root->reset(new SceneObject(*this, "scene"));
    (*root)->_is_root = true;
    (*root)->_running = true;
  }
}

// The order matters: OnQuit runs while all objects and services still exist, then the objects go,
// then the engine's tasks, and the services last, since last hooks may still use them. The second
// round takes what ending services destroyed or started.
Engine::~Engine() {
  Visit<Component>(true, [](Component& component) {
    try {
      component.OnQuit();
    } catch (...) {
      LogException("OnQuit");
    }
    return true;
  });
  for (auto* root : {&_scene, &_lasting}) {
    while (!(*root)->_children.empty()) (*root)->_children.back()->Destroy();
    FreeDestroyed();
  }
  EndTasks();
  EndServices();
  FreeDestroyed();
  EndTasks();
  current = _previous;
}

// ---- One frame ----

void Engine::On(Phase phase, std::function<void()> work) {
  _work[static_cast<size_t>(phase)].push_back(std::move(work));
}

void Engine::RunPhase(Phase phase) {
  auto& works = _work[static_cast<size_t>(phase)];
  for (size_t i = 0; i < works.size(); ++i) {
    try {
      works[i]();
    } catch (...) {
      LogException("frame");
    }
  }
}

// All times are set before any work runs, so the whole frame sees the same ones.
void Engine::Advance(double seconds) {
  ++clock.frame;
  clock.real_frame_time = static_cast<float>(seconds);
  clock.frame_time = static_cast<float>(seconds * clock.time_scale);
  clock.real_time += seconds;
  clock.time += seconds * clock.time_scale;

  RunPhase(Phase::Input);
  inbox.Deliver();
  RunPhase(Phase::Deliver);
  // Repeated after the routines and after the tweens, so that a routine woken by them goes on in
  // this frame and not in the next.
  ResumeWoken(woken);
  RunFixedSteps();
  StartPending();
  _frame_hooks.Run<&Component::OnFrame>("OnFrame");
  RunPhase(Phase::Frame);
  scheduler.Pass(*this);
  RunPhase(Phase::Schedule);
  routines.RunReady(*this);
  RunPhase(Phase::Routines);
  ResumeWoken(woken);
  RunPhase(Phase::Tweens);
  ResumeWoken(woken);
  _pose_hooks.Run<&Component::OnPose>("OnPose");
  RunPhase(Phase::Pose);
  _late_hooks.Run<&Component::OnLateFrame>("OnLateFrame");
  RunPhase(Phase::LateFrame);
  RunPhase(Phase::Layout);
  RunPhase(Phase::Draw);
  ResumeWoken(end_of_frame);
  RunPhase(Phase::EndOfFrame);
  if (_next_scene) ChangeScene();
  FreeDestroyed();
}

void Engine::RunFixedSteps() {
  _fixed_time += clock.frame_time;
  // A frame of 0.05 with steps of 0.02 runs two and carries about 0.01 over to the next frame. The
  // time scale is asked before each step, because a step may stop the game.
  while (clock.fixed_step > 0 && _fixed_time >= clock.fixed_step && clock.time_scale != 0) {
    _fixed_time -= clock.fixed_step;
    _fixed_hooks.Run<&Component::OnFixedStep>("OnFixedStep");
    RunPhase(Phase::FixedSteps);
  }
}

void Engine::StartPending() {
  for (size_t i = 0; i < _to_start.size(); ++i) {  // grows while it runs
    Component* component = _to_start[i].get();
    // What was disabled meanwhile is dropped here; Begin lists it again when it is enabled. One
    // listed twice is started once, thanks to _started.
    if (!component || !component->IsRunning() || component->_started) continue;
    try {
      component->OnStarted();
    } catch (...) {
      LogException("OnStarted");
    }
    component->_started = true;  // not before: what switches itself off and on meanwhile gets its hooks once
    // If OnStarted switched it off, Begin adds the hooks later, as _started is now set.
    if (component->IsRunning()) AddHooks(*component);
  }
  _to_start.clear();
}

void Engine::AddHooks(Component& component) {
  if (!component.Class().hooks) return;
  for (HookList* hooks : {&_fixed_hooks, &_frame_hooks, &_pose_hooks, &_late_hooks}) hooks->Add(component);
}

void Engine::RemoveHooks(Component& component) {
  if (!component.Class().hooks) return;
  for (HookList* hooks : {&_fixed_hooks, &_frame_hooks, &_pose_hooks, &_late_hooks}) hooks->Remove(component);
}

void Engine::ResumeWoken(Woken& list) {
  // The list is emptied first, so a routine that waits again while it is resumed lands in the next
  // round. An entry whose ticket no longer matches belongs to an earlier wait and is passed over.
  for (const auto& [routine, ticket] : std::exchange(list, {}))
    if (routine->_root && routine->_wait == Routine::Wait::Wake && routine->_ticket == ticket) routine->Resume();
}

// ---- Scenes ----

SceneObject& Engine::Create(std::string name) { return _scene->AddChild(std::move(name)); }

// A direct match in either tree wins over a deep one, and the lasting tree is asked before the
// scene.
SceneObject* Engine::Find(std::string_view path) const {
  for (const auto* root : {&_lasting, &_scene})
    if (SceneObject* found = (*root)->Find(path)) return found;
  for (const auto* root : {&_lasting, &_scene})
    if (SceneObject* found = (*root)->FindDeep(path)) return found;
  return nullptr;
}

void Engine::DefineScene(std::string name, std::function<void()> build) { _scenes[std::move(name)] = std::move(build); }
bool Engine::HasScene(std::string_view name) const { return _scenes.find(name) != _scenes.end(); }

bool Engine::LoadScene(std::string_view name) {
  if (!HasScene(name)) {
    LogError("scene", "there is no scene \"" + std::string(name) + "\"");
    return false;
  }
  // Only noted here, so the caller's objects stay alive until the frame ends. The last call in a
  // frame wins.
  _next_scene = name;
  return true;
}

void Engine::ChangeScene() {
  _scene->EndTasks();
  while (!_scene->_children.empty()) _scene->_children.back()->Destroy();
  // The old scene's last hooks must run before the new one is built, or they could find its
  // objects.
  FreeDestroyed();
  // Emptied before the build, so a scene may ask for another one while it is built; that change
  // comes a frame later.
  _scene_name = *std::exchange(_next_scene, std::nullopt);
  try {
    _scenes.find(_scene_name)->second();
  } catch (...) {
    LogException("scene " + _scene_name);
  }
}

void Engine::Bury(std::unique_ptr<SceneObject> object) { _destroyed_objects.push_back(std::move(object)); }
void Engine::Bury(std::unique_ptr<Component> component) { _destroyed_components.push_back(std::move(component)); }

void Engine::FreeDestroyed() {
  // The last hooks may destroy more.
  while (!_destroyed_objects.empty() || !_destroyed_components.empty()) {
    // Taken out of the members first, since last hooks may add to them. This batch is freed only
    // after all its hooks have run, so they can still reach each other.
    const auto components = std::exchange(_destroyed_components, {});
    const auto objects = std::exchange(_destroyed_objects, {});
    for (const auto& component : components) component->RunLastHooks();
    for (const auto& object : objects) object->RunLastHooks();
  }
}

// ---- Services ----

size_t Engine::NextServiceIndex() {
  // Counted for the whole program: a class has the same index in every engine.
  static size_t next = 0;
  return next++;
}

void Engine::MakeService(size_t index) {
  // May leave empty places for classes not used yet. Services are held by pointer, so references
  // to them outlast the growth.
  _services.resize(std::max(index + 1, _services.size()));
  _services[index] = std::make_unique<Service>();
}

void Engine::Keep(Service& service, void* object, std::function<void()> destroy) {
  if (service.object) service.destroy();
  // The number is given after the object was constructed. A service that gets another one in its
  // constructor therefore has the higher number and ends first, while the other still exists.
  service = {object, std::move(destroy), ++_services_made};
}

void Engine::EndServices() {
  // Searched anew each time, because a service that ends may make another, which must end too.
  for (;;) {
    Service* newest = nullptr;
    for (const auto& service : _services)
      if (service && service->object && (!newest || service->made > newest->made)) newest = service.get();
    if (!newest) return;
    // Cleared before the call, so Peek finds nothing while the service is being destroyed.
    newest->object = nullptr;
    std::exchange(newest->destroy, nullptr)();
  }
}

void Engine::ShowWindow(bool shown) {
  // Being told the same state twice calls no hooks.
  if (std::exchange(_is_window_shown, shown) == shown) return;
  Visit<Component>(true, [&](Component& component) {
    try {
      component.OnWindowShown(shown);
    } catch (...) {
      LogException("OnWindowShown");
    }
    return true;
  });
}

}  // namespace engine
