#pragma once
#include "core/Singleton.h"

// The singletons of the studio's own utilities.
namespace PelmUtilities {

template <class T>
using NativeSingleton = GenericSingleton<T>;
template <class T>
using Singleton = ::Singleton<T>;

// A component that is looked for in the scene when it is first wanted, and again once it is gone.
template <class T>
class MonoSingleton : public engine::Component {
 public:
  // None while the scene has no active one.
  static T* Instance() {
    engine::Ref<T>& instance = engine::Engine::Current().Get<Holder>().instance;
    if (!instance) instance = engine::Engine::Current().FindFirst<T>();
    return instance.get();
  }

  void OnQuit() override { engine().template Get<Holder>().instance = nullptr; }

 private:
  struct Holder {
    engine::Ref<T> instance;
  };
};

}  // namespace PelmUtilities
