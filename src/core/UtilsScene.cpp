/*
 * Creates, finds and marks scene objects, and converts UI positions between anchored units and
 * screen pixels. Both conversions go through AnchorOnScreen, so one undoes the other as long as
 * the anchors, the canvas scale and the screen size stay the same.
 */
#include "core/UtilsScene.h"

#include "engine/ui/Canvas.h"
#include "engine/ui/RectTransform.h"
#include "engine/ui/Ui.h"

using engine::Canvas;
using engine::RectTransform;
using engine::SceneObject;
using engine::Vec2;
using engine::Vec3;

namespace Utils {

SceneObject& CreateGameObj(std::string objName, SceneObject* parent) {
  if (!parent) return engine::Engine::Current().Create(std::move(objName));
  // CreateGameObjWithComponent does not make this search, so there a second object of the same
  // name can arise.
  if (SceneObject* old = parent->FindDeep(objName)) old->Destroy();
  return parent->AddChild(std::move(objName));
}

SceneObject* FindChildByName(SceneObject* parent, std::string_view childName) {
  if (!parent || parent->name == childName) return parent;
  return parent->FindDeep(childName);
}

void SetActiveSelf(SceneObject& object, bool activeSelf) {
  if (object.IsActive() != activeSelf) object.SetActive(activeSelf);
}

void SetLayerRecursive(SceneObject* root, int32_t layerId) {
  if (!root) return;
  root->layer = layerId;
  for (const auto& child : root->Children()) SetLayerRecursive(child.get(), layerId);
}

std::string GetTransformPath(const SceneObject& child, const SceneObject* topParent) {
  std::string path = child.name;
  for (const SceneObject* at = child.Parent(); at && at != topParent; at = at->Parent()) {
    // Without `topParent` the topmost object is left out: for Title in Frame in Root the path is
    // "Frame/Title". A `topParent` that is not above `child` never ends the walk, and the path
    // then begins with Root.
    if (!topParent && !at->Parent()) break;
    path = at->name + "/" + path;
  }
  return path;
}

// The middle between the anchors, in pixels of the screen.
static Vec2 AnchorOnScreen(const RectTransform& rect) {
  // Anchors are fractions, taken here of the whole screen: 0 and 1 on a width of 1000 give 500.
  return (rect.AnchorMin() + rect.AnchorMax()) * 0.5f * rect.engine().Get<engine::Ui>().ScreenSize();
}

Vec3 GetNotAnchoredPosition(const RectTransform* rect, const Canvas* canvas) {
  if (!rect) return {};
  // Anchored units become pixels by the canvas scale: 100 units at a factor of 2 are 200 pixels.
  // Without a canvas a unit counts as one pixel.
  const Vec2 position = rect->AnchoredPosition() * (canvas ? canvas->ScaleFactor() : 1);
  return {position + AnchorOnScreen(*rect), rect->object().LocalPosition().z};
}

void SetAnchoredPosition(RectTransform* rect, const Canvas* canvas, Vec3 position) {
  if (!rect) return;
  rect->SetAnchoredPosition((position.xy() - AnchorOnScreen(*rect)) / (canvas ? canvas->ScaleFactor() : 1));
  // Read only after the anchored position is set, so that its effect on x and y is kept and z
  // alone is replaced.
  const Vec3 place = rect->object().LocalPosition();
  rect->object().SetLocalPosition({place.x, place.y, position.z});
}

}  // namespace Utils

// Asks `parent` first, then descends child by child. A match deep below the first child therefore
// wins over a nearer one below the second, unlike in FindChildByName, and the name of `parent`
// itself is not compared.
SceneObject* FindChildRecursion::Find(const SceneObject& parent, std::string_view name) {
  if (SceneObject* found = parent.Find(name)) return found;
  for (const auto& child : parent.Children())
    if (SceneObject* found = Find(*child, name)) return found;
  return nullptr;
}
