#pragma once
#include "core/Handler.h"
#include "engine/core/Component.h"

// The script of a scene: its class tells everybody which mode the game is in. It also offers the back key to the open
// panels, and asks whether to quit when none of them wants it.
class Scene_Base : public engine::Component, public ObserverSystem::Listener {
 public:
  // The current scene's; none while a scene changes.
  static Scene_Base* Instance();
  template <class Scene>
  static bool Is() {
    return dynamic_cast<Scene*>(Instance()) != nullptr;
  }

  void OnEvent(const ObserverSystem::Msg::Base&) override {}
  void OnCreated() override;
  void OnStarted() override;
  void OnDestroyed() override;

 protected:
  engine::Task<> COSupportBackButton();
};
