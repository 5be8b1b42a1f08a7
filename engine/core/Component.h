#pragma once
#include "engine/core/Fields.h"
#include "engine/core/Task.h"

namespace engine {

class Component;
class Engine;
class SceneObject;
enum class Keep;

// Which hooks a class has; a component is listed only for those.
enum Hook : uint8_t { kFrame = 1, kLateFrame = 2, kFixedStep = 4, kPose = 8 };

// What the engine knows of a component class.
struct ClassInfo {
  const std::type_info* type;
  uint8_t hooks;
  int16_t order;  // `static constexpr int16_t kOrder`: hooks of lower orders run first
  std::unique_ptr<Component> (*make)();
  // Some classes that it has been found not to be, so that look-ups need not ask again.
  mutable std::array<const std::type_info*, 16> others{};
};

// A part of a scene object: it draws, moves or decides something. Hooks are overridden, never called by hand.
//
// OnCreated runs inside AddComponent (on an inactive object: when that first becomes active), OnStarted once
// before the first frame, after the maker has set the fields.
class Component : public TaskOwner {
 public:
  static constexpr int16_t kOrder = 0;

  virtual void OnCreated() {}
  virtual void OnEnabled() {}
  virtual void OnStarted() {}
  virtual void OnFixedStep() {}
  virtual void OnFrame() {}
  virtual void OnPose() {}  // after all tweens: skeletons and particles move on
  virtual void OnLateFrame() {}
  virtual void OnDisabled() {}
  virtual void OnDestroyed() {}
  virtual void OnWindowShown(bool /*shown*/) {}
  virtual void OnQuit() {}
  // Its object, or one above it, has another parent; or the object's children came, went or changed their order.
  // Both are told in the middle of the change: only take note.
  virtual void OnParentChanged(const SceneObject& /*moved*/, Keep) {}
  virtual void OnChildrenChanged() {}

  // The authored fields, for layouts and copies; begin with the base class's.
  virtual void ListFields(FieldList&) {}

  SceneObject& object() const { return *_object; }
  Engine& engine() const;
  const ClassInfo& Class() const { return *_class; }
  uint64_t Age() const { return _age; }  // counts up with every component made

  bool IsEnabled() const { return _enabled; }
  // Enabled, on an active object, and not destroyed.
  bool IsRunning() const { return _running && !_destroyed; }
  void SetEnabled(bool enabled);

  // Ends when stopped, or when the object or any parent is deactivated; not when only this is disabled.
  // On an inactive object nothing starts.
  template <class T>
  Job<T> StartRoutine(Task<T> task, std::string name = {}) {
    if (!MayStartRoutine()) {
      Job<T> none;
      none.Close();
      return none;
    }
    Routine::Rules rules{.starter = this, .ends_with_deactivation = true, .ends_with_spawn = true};
    rules.name = std::move(name);
    return StartWith(std::move(rules), std::move(task));
  }
  // Ends all that StartRoutine and CallLater began; what was detached goes on.
  void StopRoutines();
  // Several may share a name: all of them end.
  void StopRoutine(std::string_view name);

  // Calls by name, in game time; they end with deactivation. An interval of 0 calls once.
  void CallLater(std::string name, double delay, std::function<void()> call, double interval = 0);
  void CancelCall(std::string_view name) { StopRoutine(name); }
  bool IsCallPending(std::string_view name) const;

  template <class T>
  T* GetComponent() const;  // another one of this object

 private:
  friend class SceneObject;
  friend class Engine;
  friend class HookList;
  template <class T>
  friend const ClassInfo& ClassOf();
  bool MayStartRoutine() const;
  void Begin();  // its object has become active
  void Pause();  // it was disabled, or its object is no longer active
  void Leave();
  void RunLastHooks();

  SceneObject* _object = nullptr;
  const ClassInfo* _class = nullptr;
  uint64_t _age = 0;
  bool _enabled = true;
  bool _running = false;
  bool _created = false;
  bool _started = false;
  bool _destroyed = false;
};

template <class T>
const ClassInfo& ClassOf() {
  static const ClassInfo info = [] {
    uint8_t hooks = 0;
    if (!std::is_same_v<decltype(&T::OnFrame), decltype(&Component::OnFrame)>) hooks |= kFrame;
    if (!std::is_same_v<decltype(&T::OnLateFrame), decltype(&Component::OnLateFrame)>) hooks |= kLateFrame;
    if (!std::is_same_v<decltype(&T::OnFixedStep), decltype(&Component::OnFixedStep)>) hooks |= kFixedStep;
    if (!std::is_same_v<decltype(&T::OnPose), decltype(&Component::OnPose)>) hooks |= kPose;
    return ClassInfo{&typeid(T), hooks, T::kOrder, [] { return std::unique_ptr<Component>(std::make_unique<T>()); }};
  }();
  return info;
}

// Classes that layouts may name. REGISTER_COMPONENT(UIMessageBox) stands in the class's source file.
bool RegisterComponent(const char* name, const ClassInfo& info);
const ClassInfo* FindComponentClass(std::string_view name);
#define REGISTER_COMPONENT(Class)                         \
  [[maybe_unused]] static const bool registered_##Class = \
      ::engine::RegisterComponent(#Class, ::engine::ClassOf<Class>())

}  // namespace engine
