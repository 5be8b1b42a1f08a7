#pragma once
#include "engine/core/HookList.h"
#include "engine/core/Random.h"
#include "engine/core/SceneObject.h"
#include "engine/core/Scheduler.h"
#include "engine/net/Inbox.h"

namespace engine {

// The times of the game. A test may set any of them.
struct Clock {
  uint64_t frame = 0;         // number of the running frame; the first is 1
  double time = 0;            // game seconds since start
  double real_time = 0;       // the same, without time scale
  float frame_time = 0;       // game seconds since the last frame
  float real_frame_time = 0;  // the same, without time scale
  float time_scale = 1;       // 0 stops fixed steps and waits in game time; frame hooks go on
  float fixed_step = 0.02f;   // game seconds between two fixed steps

  // The time of day, in milliseconds since 1970 (UTC). Once set by a test it goes on with the frames.
  int64_t UtcMilliseconds() const;
  int64_t LocalMilliseconds() const { return UtcMilliseconds() + UtcOffsetSeconds() * 1000; }
  int32_t UtcOffsetSeconds() const;
  void SetWallClock(int64_t utc_milliseconds, int32_t utc_offset_seconds);

 private:
  struct Fixed {
    int64_t milliseconds;
    double at;
    int32_t offset;
  };
  std::optional<Fixed> _fixed;
};

// The order of one frame. Services add their work to a phase with `Engine::On`.
enum class Phase {
  Input,
  Deliver,  // what finished outside: loads, replies, socket events, posted work
  FixedSteps,
  Frame,
  Schedule,
  Routines,  // those whose wait is over
  Tweens,
  Pose,  // skeletons and particles
  LateFrame,
  Layout,
  Draw,
  EndOfFrame,  // waits for the end of the frame, scene changes, the destroyed are freed
  Count
};

// The whole running game: clocks, the scene, and one object of each service and singleton. Everything in it
// ends with it, so each test makes its own.
class Engine : public TaskOwner {
 public:
  Engine();
  ~Engine() override;
  // The newest one.
  static Engine& Current();

  Clock clock;
  Random random;  // the game's
  Random shuffle_random;
  Random effect_random;  // particles, shakes: what only looks
  Scheduler scheduler;
  Inbox inbox;  // what other threads have finished: delivered at the start of each frame

  // Runs one frame after `seconds` of real time, with or without a window.
  void Advance(double seconds);
  // Work of a service in each frame, after what was added to the phase before.
  void On(Phase phase, std::function<void()> work);

  // ---- Scenes ----
  // `build` makes the scene's objects.
  void DefineScene(std::string name, std::function<void()> build);
  bool HasScene(std::string_view name) const;
  // Also the running one. It changes at the end of the frame: the old scene's last hooks run, then the new
  // scene is built. False if there is no such scene.
  bool LoadScene(std::string_view name);
  const std::string& SceneName() const { return _scene_name; }

  // A new object at the top of the scene.
  SceneObject& Create(std::string name);
  // Calls `visit` for each live component of the class, while it answers true.
  template <class T, class F>
  void Visit(bool also_inactive, F&& visit) const {
    if (_lasting->Visit<T>(also_inactive, visit)) _scene->Visit<T>(also_inactive, visit);
  }
  // The first live one of the class in the loaded scenes.
  template <class T>
  T* FindFirst(bool also_inactive = false) const {
    T* first = _lasting->GetComponentInChildren<T>(also_inactive);
    return first ? first : _scene->GetComponentInChildren<T>(also_inactive);
  }
  template <class T>
  std::vector<T*> FindAll(bool also_inactive = false) const {
    std::vector<T*> all;
    Visit<T>(also_inactive, [&](T& found) { return all.push_back(&found), true; });
    return all;
  }
  // The first object of that name or path, active or not.
  SceneObject* Find(std::string_view path) const;
  // What is started on it ends with the running scene.
  SceneObject& SceneRoot() const { return *_scene; }
  SceneObject& LastingRoot() const { return *_lasting; }

  // ---- Services: one object of each class. ----
  // The one provided, or a new one made at its first use.
  template <class T>
  T& Get() {
    Service& service = ServiceOf<T>();
    if (!service.object) {
      if constexpr (std::is_default_constructible_v<T>)
        Provide(std::make_unique<T>());
      else
        throw std::logic_error(std::string("nobody provided the service ") + typeid(T).name());
    }
    return *static_cast<T*>(service.object);
  }
  template <class T>
  T* Peek() {
    return static_cast<T*>(ServiceOf<T>().object);
  }
  // Replaces the one there is; services end in the reverse order of their making.
  template <class T>
  T& Provide(std::unique_ptr<T> object) {
    T* raw = object.release();
    Keep(ServiceOf<T>(), raw, [raw] { delete raw; });
    return *raw;
  }

  // ---- The window's life ----
  // Components hear of changes: hidden, or shown again; not of the loss of focus.
  void ShowWindow(bool shown);
  void Quit() { _quitting = true; }
  bool IsQuitting() const { return _quitting; }

 private:
  friend class Component;
  friend class Routine;
  friend class RoutineList;
  friend class Scheduler;
  friend class SceneObject;
  friend class Template;
  using Woken = std::vector<std::pair<std::shared_ptr<Routine>, uint64_t>>;
  struct Service {
    void* object = nullptr;
    std::function<void()> destroy;
    uint64_t made = 0;
  };

  template <class T>
  Service& ServiceOf() {
    static const size_t index = NextServiceIndex();
    if (index >= _services.size() || !_services[index]) MakeService(index);
    return *_services[index];
  }
  static size_t NextServiceIndex();
  void MakeService(size_t index);
  void Keep(Service& service, void* object, std::function<void()> destroy);
  void EndServices();

  void RunPhase(Phase phase);
  void RunFixedSteps();
  void StartPending();
  void AddHooks(Component& component);
  void RemoveHooks(Component& component);
  void ResumeWoken(Woken& woken);
  void ChangeScene();
  void Bury(std::unique_ptr<SceneObject> object);
  void Bury(std::unique_ptr<Component> component);
  void FreeDestroyed();

  Engine* _previous;
  std::array<std::vector<std::function<void()>>, static_cast<size_t>(Phase::Count)> _work;
  std::vector<std::unique_ptr<Service>> _services;
  uint64_t _services_made = 0;

  std::map<std::string, std::function<void()>, std::less<>> _scenes;
  std::string _scene_name;
  std::optional<std::string> _next_scene;
  std::unique_ptr<SceneObject> _scene;
  std::unique_ptr<SceneObject> _lasting;

  HookList _frame_hooks{kFrame};
  HookList _pose_hooks{kPose};
  HookList _late_hooks{kLateFrame};
  HookList _fixed_hooks{kFixedStep};
  std::vector<Ref<Component>> _to_start;
  uint64_t _components_made = 0;
  double _fixed_time = 0;  // game time not yet covered by fixed steps

  RoutineList routines;
  Woken woken;
  Woken end_of_frame;

  std::vector<std::unique_ptr<SceneObject>> _destroyed_objects;
  std::vector<std::unique_ptr<Component>> _destroyed_components;
  bool _is_window_shown = true;
  bool _quitting = false;
};

}  // namespace engine
