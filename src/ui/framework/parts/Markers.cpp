// Marks on objects of older layouts. They do nothing but say what is there.
#include "engine/core/Log.h"
#include "ui/framework/parts/BibleItems.h"

// Registered here because the class is written wholly in its header.
REGISTER_COMPONENT(BibleItems);

namespace {

class UIFastShader final : public Component {
 public:
  // The parent is null for an object at the root, and its name is then left empty in the message.
  void OnStarted() override {
    const SceneObject* parent = object().Parent();
    engine::LogError("ui", "Remove This Component = " + object().name + " / parent " + (parent ? parent->name : ""));
  }
};
REGISTER_COMPONENT(UIFastShader);

class UIRegisterArena final : public Component {};
REGISTER_COMPONENT(UIRegisterArena);

class AppTrackingTransparencyExample final : public Component {};
REGISTER_COMPONENT(AppTrackingTransparencyExample);

// Has to stand before UIWorldMapMask, whose field refers to it by type.
class UIWorldMap final : public Component {};
REGISTER_COMPONENT(UIWorldMap);

class UIWorldMapMask final : public Component {
 public:
  FIELDS(Component, _map)

 private:
  Ref<UIWorldMap> _map;
};
REGISTER_COMPONENT(UIWorldMapMask);

}  // namespace
