/*
 * Draws a skeleton as one figure or as several parts that are sorted on their own. The Skeleton is
 * made when skeleton() is first asked for; OnPose moves it on, and bounds and drawing follow its
 * present pose. SplitAt adds child objects with a SkeletonPart, which look up the renderer at
 * their parent and draw through its DrawPart, so that all parts share one pose. The renderer
 * itself then fills only part 0.
 */
#include "engine/skeleton/SkeletonRenderer.h"

#include "engine/core/Engine.h"
#include "engine/graphics/DrawList.h"

namespace engine {

REGISTER_COMPONENT(SkeletonRenderer);
REGISTER_COMPONENT(SkeletonPart);

// Matches no part, since parts count from 0.
constexpr int kAllParts = -1;

// One empty skeleton, made at the first call and shared by all renderers without a look.
static std::shared_ptr<const SkeletonData> Nobody() {
  static const auto data = [] {
    auto nobody = std::make_shared<SkeletonData>();
    nobody->skins["default"];
    return nobody;
  }();
  return data;
}

// ---- SkeletonRenderer ----

void SkeletonRenderer::ListFields(FieldList& fields) {
  Renderer::ListFields(fields);
  fields.Add("look", _look);
  fields.Add("plays", _plays);
  fields.Add("real_time", real_time);
  fields.Add("by_hand", by_hand);
}

// Const, yet it makes the skeleton when there is none, so even Bounds may do so. Advance(0)
// applies the beginning of the animation, so that a box asked for before the first OnPose fits it.
Skeleton& SkeletonRenderer::skeleton() const {
  if (_skeleton) return *_skeleton;
  _skeleton = std::make_unique<Skeleton>(_look.data ? _look.data : Nobody());
  _skeleton->size = _look.size;
  if (_skeleton->SetSkin(_look.skin)) _skeleton->SetToSetupPose();
  if (_skeleton->Play(_plays, true)) _skeleton->Advance(0);
  return *_skeleton;
}

// References got from skeleton() end here; the next call builds the new one.
void SkeletonRenderer::SetLook(SkeletonLook look) {
  _look = std::move(look);
  _skeleton.reset();
}

void SkeletonRenderer::FitInto(Vec2 room) {
  const Rect body = skeleton().Box();
  // An empty figure keeps its scale, as it would divide by zero.
  if (body.width <= 0 || body.height <= 0) return;
  // The tighter side decides: a body of 2 by 4 in a room of 4 by 4 gets min(2, 1) = 1.
  const float scale = std::min(room.x / body.width, room.y / body.height);
  object().SetLocalScale({scale, scale, 1});
}

void SkeletonRenderer::OnPose() {
  const Clock& clock = engine().clock;
  if (!by_hand) skeleton().Advance(real_time ? clock.real_frame_time : clock.frame_time);
}

Rect SkeletonRenderer::Bounds() const { return object().ToWorldMatrix().ApplyBox(skeleton().Box()); }

// Most figures of a village or a dungeon stand where nobody looks: those need no triangles.
static bool MayBeIn(const Rect& area, const SceneObject& place, const Skeleton& figure) {
  return place.ToWorldMatrix().ApplyBox(figure.WideBox()).Overlaps(area);
}

bool SkeletonRenderer::IsIn(const Rect& area) const {
  // The rough test comes first and spares the base class's test for figures far away.
  return MayBeIn(area, object(), skeleton()) && Renderer::IsIn(area);
}

void SkeletonRenderer::Draw(DrawList& list) {
  DrawItem look = MakeItem();
  look.pass = DrawItem::Pass::Outline;
  // Takes in all parts even when the figure is split, as a SkeletonPart draws no outline.
  if (material.outline > 0) DrawPart(list, kAllParts, look);
  look.pass = DrawItem::Pass::Inside;
  DrawPart(list, 0, look);
}

void SkeletonRenderer::DrawPart(DrawList& list, int part, const DrawItem& look) const {
  DrawItem item = look;
  // The box of the whole figure, also when only one part is drawn.
  item.box = skeleton().Box();
  for (const SkeletonMesh& mesh : skeleton().Meshes()) {
    if (part != kAllParts && mesh.part != part) continue;
    item.vertices = mesh.mesh.vertices;
    item.indices = mesh.mesh.indices;
    item.texture = mesh.texture.get();
    list.Add(item);
  }
}

void SkeletonRenderer::SplitAt(std::vector<std::string> slots, int32_t order_step) {
  for (const SkeletonPart* part : object().GetComponentsInChildren<SkeletonPart>(true))
    if (part->Whole() == this) part->object().Destroy();
  skeleton().SetSeparators(std::move(slots));
  const std::vector<std::string>& separators = skeleton().Separators();
  int32_t count = 0;
  // Goes by the order of drawing, not by that of the list given, so that the count agrees with the
  // parts of the meshes. With sorting_order 10 and a step of 5 the children get 15 and 20.
  for (const int slot : skeleton().DrawOrder()) {
    const std::string& name = skeleton().Data().slots[static_cast<size_t>(slot)].name;
    if (std::ranges::find(separators, name) == separators.end()) continue;
    SceneObject& child = object().AddChild(name);
    child.layer = object().layer;
    SkeletonPart& part = child.AddComponent<SkeletonPart>();
    part.part = ++count;
    part.sorting_layer = sorting_layer;
    part.sorting_order = sorting_order + count * order_step;
  }
}

// ---- SkeletonPart ----

void SkeletonPart::ListFields(FieldList& fields) {
  Renderer::ListFields(fields);
  fields.Add("part", part);
}

// Looked up anew at each call, so a part that is moved to another parent shows that one's
// skeleton, or nothing.
const SkeletonRenderer* SkeletonPart::Whole() const {
  const SceneObject* parent = object().Parent();
  return parent ? parent->GetComponent<SkeletonRenderer>() : nullptr;
}

Rect SkeletonPart::Bounds() const {
  const SkeletonRenderer* whole = Whole();
  return whole ? object().ToWorldMatrix().ApplyBox(whole->skeleton().Box(part)) : Rect();
}

bool SkeletonPart::IsIn(const Rect& area) const {
  const SkeletonRenderer* whole = Whole();
  return whole && MayBeIn(area, object(), whole->skeleton()) && Renderer::IsIn(area);
}

void SkeletonPart::Draw(DrawList& list) {
  const SkeletonRenderer* whole = Whole();
  if (!whole) return;
  DrawItem look = MakeItem();
  // The part's own colour tints that of the whole; white changes nothing.
  look.color = whole->color * color;
  look.material = &whole->material;
  look.pass = DrawItem::Pass::Inside;
  whole->DrawPart(list, part, look);
}

}  // namespace engine
