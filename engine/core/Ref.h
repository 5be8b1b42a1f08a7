#pragma once

namespace engine {

class TaskFrame;
class Routine;
struct OwnedTasks;

// The generations of all handles ever given out. A handle lives while its generation stands in its slot.
class Handles {
 public:
  static bool Alive(uint32_t slot, uint32_t generation) { return _generations[slot] == generation; }
  static uint32_t Generation(uint32_t slot) { return _generations[slot]; }
  static uint32_t Take();
  static void Release(uint32_t slot);

 private:
  static uint32_t* _generations;
};

// Base of everything that others refer to by `Ref` and whose member functions may be coroutines: scene
// objects, components, and plain objects such as buffs and managers. What it started ends with it.
class TaskOwner {
 public:
  TaskOwner();
  TaskOwner(const TaskOwner&) = delete;
  TaskOwner& operator=(const TaskOwner&) = delete;
  virtual ~TaskOwner();

  // Never reused: the key for maps, where an address would come back.
  uint64_t Id() const { return uint64_t{Handles::Generation(_slot)} << 32 | _slot; }

  // Pooled objects live many lives. Ending one stops what was started in it and empties what was bound to it.
  uint32_t SpawnNumber() const { return _spawn; }
  void EndSpawn();

 protected:
  // Ends all routines started on this object for which `ends` holds.
  void StopRoutinesIf(const std::function<bool(const Routine&)>& ends);
  // Ends all tasks that run in this object or were started on it.
  void EndTasks();
  // Makes every `Ref` to this object read as none, ahead of its destructor.
  void Retire();

 private:
  friend class TaskFrame;
  friend class Routine;
  template <class T>
  friend class Ref;

  uint32_t _slot;
  uint32_t _spawn = 0;
  bool _retired = false;
  std::unique_ptr<OwnedTasks> _tasks;  // made when first needed
};

[[noreturn]] void ThrowEmptyRef(const std::type_info& type);

// A reference that reads as none once its target is destroyed. It may be kept across frames and awaits, and
// copied anywhere; reading it belongs to the game thread. Using an empty one throws.
template <class T>
class Ref {
 public:
  Ref() = default;
  Ref(std::nullptr_t) {}
  Ref(T* target) : _target(target) {
    if (!target) return;
    const TaskOwner& owner = *target;
    _slot = owner._slot;
    _generation = Handles::Generation(_slot);
    if (owner._retired) _target = nullptr;
  }
  template <class U>
  requires std::convertible_to<U*, T*> Ref(const Ref<U>& other) : Ref(other.get()) {}

  T* get() const { return _target && Handles::Alive(_slot, _generation) ? _target : nullptr; }
  explicit operator bool() const { return get() != nullptr; }
  T* operator->() const { return &**this; }
  T& operator*() const {
    T* target = get();
    if (!target) ThrowEmptyRef(typeid(T));
    return *target;
  }
  friend bool operator==(const Ref& a, const Ref& b) { return a.get() == b.get(); }
  friend bool operator==(const Ref& a, const T* b) { return a.get() == b; }

 private:
  T* _target = nullptr;
  uint32_t _slot = 0;
  uint32_t _generation = 0;
};

// A reference to one life of a pooled object: it also reads as none once that spawn has ended, although the object
// may live again for somebody else.
template <class T>
class Spawned {
 public:
  Spawned() = default;
  Spawned(std::nullptr_t) {}
  Spawned(T* target) : _ref(target), _owner(target), _spawn(target ? target->SpawnNumber() : 0) {}
  template <class U>
  requires std::convertible_to<U*, T*> Spawned(const Ref<U>& other) : Spawned(other.get()) {}
  template <class U>
  requires std::convertible_to<U*, T*> Spawned(const Spawned<U>& other) : Spawned(other.get()) {}

  T* get() const {
    T* target = _ref.get();
    // Through the base, so that a header may keep one of a class that it only declares.
    return target && _owner->SpawnNumber() == _spawn ? target : nullptr;
  }
  explicit operator bool() const { return get() != nullptr; }
  T* operator->() const { return &**this; }
  T& operator*() const {
    T* target = get();
    if (!target) ThrowEmptyRef(typeid(T));
    return *target;
  }
  friend bool operator==(const Spawned& a, const Spawned& b) { return a.get() == b.get(); }
  friend bool operator==(const Spawned& a, const T* b) { return a.get() == b; }

 private:
  Ref<T> _ref;
  const TaskOwner* _owner = nullptr;
  uint32_t _spawn = 0;
};

// Logs the exception being handled; hooks, handlers and callbacks are borders that log and go on.
void LogException(std::string_view where);

// A callback that does nothing once its owner, or the owner's present spawn, is gone: the usual way to hand a
// member function or a lambda to a request, a tween or a panel. A result reads as its default then.
template <class Owner, class F>
auto Bind(Owner* owner, F f) {
  return [ref = Ref<Owner>(owner), spawn = owner->SpawnNumber(), f = std::move(f)](auto&&... args) mutable {
    using R = decltype([&] {
      if constexpr (std::is_member_function_pointer_v<F>)
        return (ref.get()->*f)(std::forward<decltype(args)>(args)...);
      else
        return f(std::forward<decltype(args)>(args)...);
    }());
    Owner* target = ref.get();
    if (!target || target->SpawnNumber() != spawn) return R();
    if constexpr (std::is_member_function_pointer_v<F>)
      return R((target->*f)(std::forward<decltype(args)>(args)...));
    else
      return R(f(std::forward<decltype(args)>(args)...));
  };
}

}  // namespace engine
