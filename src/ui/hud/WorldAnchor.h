#pragma once
#include "ui/framework/Widgets.h"

class Character;
namespace engine {
class SkeletonRenderer;
}

// What a widget of the HUD stays over: the place of an object, or a bone of a skeleton or a character.
class WorldAnchor {
 public:
  static constexpr int16_t kAfterCamera = 100;  // an order for components that follow in their late frame

  WorldAnchor() = default;
  WorldAnchor(SceneObject* target) : _target(target) {}
  WorldAnchor(engine::SkeletonRenderer* skeleton);
  WorldAnchor(Character* character);

  // Puts the widget, which hangs in the middle of a full screen, `offset` units from there. False, and it stays, while
  // the main camera does not show what it follows.
  bool Place(RectTransform& widget, std::string_view bone, Vec2 offset) const;

 private:
  Ref<SceneObject> _target;
  Ref<engine::SkeletonRenderer> _skeleton;
  Ref<Character> _character;  // its skeleton changes with its skin
};
