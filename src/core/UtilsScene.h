#pragma once
#include "engine/core/Engine.h"

namespace engine {
class Canvas;
class RectTransform;
}  // namespace engine

namespace Utils {

// A new object below `parent`, in place of the nearest one of that name below it; without a parent, at the
// top.
engine::SceneObject& CreateGameObj(std::string objName, engine::SceneObject* parent = nullptr);
template <class T>
T& CreateGameObjWithComponent(std::string objName, engine::SceneObject* parent = nullptr) {
  engine::SceneObject& object =
      parent ? parent->AddChild(std::move(objName)) : engine::Engine::Current().Create(std::move(objName));
  return object.AddComponent<T>();
}

// The first of that name from `parent` itself down, level by level.
engine::SceneObject* FindChildByName(engine::SceneObject* parent, std::string_view childName);

// Leaves an object alone that is so already.
void SetActiveSelf(engine::SceneObject& object, bool activeSelf);
void SetLayerRecursive(engine::SceneObject* root, int32_t layerId);
// "Frame/Title": the names from below `topParent`, or the top object, down to `child`.
std::string GetTransformPath(const engine::SceneObject& child, const engine::SceneObject* topParent = nullptr);

// Where the pivot of a rectangle right below its canvas is on the screen, in pixels, whatever its anchors.
engine::Vec3 GetNotAnchoredPosition(const engine::RectTransform* rect, const engine::Canvas* canvas);
void SetAnchoredPosition(engine::RectTransform* rect, const engine::Canvas* canvas, engine::Vec3 position);

}  // namespace Utils

// Looks below `parent` by name or path, each child's whole tree before the next child.
struct FindChildRecursion {
  static engine::SceneObject* Find(const engine::SceneObject& parent, std::string_view name);
};
