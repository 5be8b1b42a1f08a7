#pragma once
#include <any>

#include "core/EnumName.h"
#include "core/Handler.h"
#include "engine/core/Log.h"
#include "engine/core/SceneObject.h"

// What is handed to a state that is entered. Whole numbers are read back as any whole number; everything else as the
// very type that was given, except that a literal text is a std::string.
class StateParameters {
 public:
  template <class... Args>
  explicit StateParameters(Args&&... args) {
    (_values.push_back(Kept(std::forward<Args>(args))), ...);
  }
  size_t size() const { return _values.size(); }

  template <class T>
  bool Has(size_t index) const {
    return index < _values.size() && std::any_cast<Stored<T>>(&_values[index]);
  }
  // Gives a parameter, or the default when there are fewer. One of another type is an error in the log.
  template <class T>
  T Get(size_t index, T otherwise = T()) const {
    if (Has<T>(index)) return static_cast<T>(*std::any_cast<Stored<T>>(&_values[index]));
    if (index < _values.size())
      engine::LogError("state", "parameter " + std::to_string(index) + " was given as " + _values[index].type().name() +
                                    " and is read as " + typeid(T).name());
    return otherwise;
  }

 private:
  template <class T>
  using Stored = std::conditional_t<std::is_integral_v<T> && !std::is_same_v<T, bool>, int64_t, T>;
  template <class Arg>
  static std::any Kept(Arg&& arg) {
    using T = std::decay_t<Arg>;
    if constexpr (std::is_same_v<T, const char*>)
      return std::string(arg);
    else
      return static_cast<Stored<T>>(std::forward<Arg>(arg));
  }
  std::vector<std::any> _values;
};

template <class T>
class FSMSystem;

// One state of an actor: a component of the actor's object that is enabled while it is the current one. `T` is the
// enumeration of the actor's states.
template <class T>
class FSMState : public engine::Component, public ObserverSystem::Listener {
 public:
  // Once, when the state is added, and again when the machine is told to.
  virtual void OnInited() {}
  virtual void Enter(const StateParameters& /*parameters*/) {}
  // Whoever overrides it calls this one, too: it ends the state's routines, delayed calls and registrations.
  virtual void Exit() {
    StopRoutines();
    ObserverSystem::Handler::RemoveListner(this);
  }
  void OnEvent(const ObserverSystem::Msg::Base& /*msg*/) override {}
  // Called by the owner on the current state: each frame, ten times a second, once a second, late in each frame.
  virtual void Tick() {}
  virtual void Tick_Slow() {}
  virtual void Tick_VerySlow() {}
  virtual void LateTick() {}

  T Id() const { return _id; }
  FSMSystem<T>& pFsm() const { return *_fsm; }

 private:
  friend class FSMSystem<T>;
  void Init(FSMSystem<T>& fsm, T id) {
    _fsm = &fsm;
    _id = id;
    OnInited();
  }
  T _id{};
  FSMSystem<T>* _fsm = nullptr;
};

// The states of one actor, of which at most one is current.
template <class T>
class FSMSystem {
 public:
  FSMSystem() = default;
  FSMSystem(const FSMSystem&) = delete;
  FSMSystem& operator=(const FSMSystem&) = delete;

  // Makes the state on the object and initializes it. None, with a line in the log, if it cannot be added.
  template <class S>
  S* AddState(engine::SceneObject* gameObj, T id) {
    if (_stateList.count(id)) {
      Error("Impossible to add state '" + EnumName(id) + "' because state has already been added");
      return nullptr;
    }
    if (!gameObj || gameObj->IsDestroyed()) {
      Error("gameObj null reference is not allowed");
      return nullptr;
    }
    S& state = gameObj->AddComponent<S>();
    _stateList[id] = &state;
    state.Init(*this, id);
    state.SetEnabled(false);
    return &state;
  }

  // Leaves the current state and enters another, or the same one again. From inside Enter it nests: the inner change
  // is complete when the call returns.
  // The flag is a real bool, so that a forgotten one does not swallow the first parameter.
  void ChangeState(T id) { ChangeState(id, true); }
  template <class... Args>
  void ChangeState(T id, std::same_as<bool> auto isOverrab, Args&&... parameters) {
    const auto found = _stateList.find(id);
    if (found == _stateList.end())
      return Error("Impossible to add transition state '" + EnumName(id) + "'. It was not on the list of stateList");
    if (!isOverrab && _currentState && _currentState->Id() == id) return;
    if (_currentState) {
      _currentState->Exit();
      if (_currentState) _currentState->SetEnabled(false);
    }
    _previousState = _currentState;
    _currentState = found->second;
    _currentState->SetEnabled(true);
    if (_currentState) _currentState->Enter(StateParameters(std::forward<Args>(parameters)...));
  }

  void RemoveState(T Id) {
    const auto found = _stateList.find(Id);
    if (found == _stateList.end())
      return Error("Impossible to delete state '" + EnumName(Id) + "'. It was not on the list of stateList");
    const engine::Ref<FSMState<T>> state = found->second;
    if (_currentState == state) _currentState->Exit();
    _stateList.erase(Id);
    if (_currentState == state) _currentState = nullptr;
    if (_previousState == state) _previousState = nullptr;
    if (state) engine::SceneObject::DestroyComponent(*state);
  }

  void RemoveAllState() {
    if (_currentState) _currentState->Exit();
    for (const auto& [id, state] : std::exchange(_stateList, {}))
      if (state) engine::SceneObject::DestroyComponent(*state);
    _currentState = _previousState = nullptr;
  }

  void ReStateOnInited() {
    for (const auto& [id, state] : _stateList) state->OnInited();
  }

  // None if there is no such state.
  FSMState<T>* GetState(T id) const {
    const auto found = _stateList.find(id);
    return found == _stateList.end() ? nullptr : found->second.get();
  }
  FSMState<T>* GetCurrentState() const { return _currentState.get(); }
  FSMState<T>* GetPreviousState() const { return _previousState.get(); }
  // Only while there is one.
  T GetCurrentStateID() const { return _currentState->Id(); }
  T GetPreviousStateID() const { return _previousState->Id(); }

 private:
  static void Error(const std::string& text) { engine::LogError("state", "FSM ERROR: " + text); }

  std::map<T, engine::Ref<FSMState<T>>> _stateList;
  engine::Ref<FSMState<T>> _currentState;
  engine::Ref<FSMState<T>> _previousState;
};
