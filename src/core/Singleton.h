#pragma once
#include "engine/core/Engine.h"

// A plain object made at its first use; it ends with the engine.
template <class T>
class GenericSingleton {
 public:
  static T& Instance() { return engine::Engine::Current().Get<T>(); }
};

// A component that can be reached from everywhere while it exists. Overrides of the two hooks call these.
template <class T>
class Singleton : public engine::Component {
 public:
  // None before the component exists and after it is destroyed. A second one takes the place of the first.
  static T* Instance() { return TheInstance().get(); }

  void OnCreated() override { TheInstance() = GetComponent<T>(); }
  void OnDestroyed() override { TheInstance() = nullptr; }

 private:
  struct Holder {
    engine::Ref<T> instance;
  };
  static engine::Ref<T>& TheInstance() { return engine::Engine::Current().Get<Holder>().instance; }
};

// A component that is made at its first use, on an object of its own that outlives all scenes.
template <class T>
T& LastingInstance(const char* object_name) {
  struct Holder {
    engine::Ref<T> instance;
  };
  engine::Engine& engine = engine::Engine::Current();
  engine::Ref<T>& instance = engine.Get<Holder>().instance;
  if (!instance) instance = engine.FindFirst<T>(true);
  if (!instance) {
    engine::SceneObject& object = engine.Create(object_name);
    object.SurviveSceneLoads();
    instance = &object.AddComponent<T>();
  }
  return *instance;
}
