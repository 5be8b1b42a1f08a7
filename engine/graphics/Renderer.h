#pragma once
#include "engine/core/Component.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/Sprite.h"

namespace engine {

class DrawList;
struct DrawItem;

// A sorting layer by its place; authored by its name.
struct SortingLayer {
  int32_t place = 0;

  constexpr SortingLayer(int32_t place = 0) : place(place) {}
  constexpr operator int32_t() const { return place; }
};
bool ParseField(SortingLayer& field, std::string_view text);

class Renderer;

// Draws the renderers below its object itself, in place of the cameras: the UI does.
class Overlay : public Component {
 public:
  virtual void Add(Renderer& renderer) = 0;
  virtual void Remove(Renderer& renderer) = 0;
};

// Whatever cameras see of a scene object: sprites, meshes, particles, skeletons, texts in the world.
class Renderer : public Component {
 public:
  Color color;
  SortingLayer sorting_layer;
  int32_t sorting_order = 0;  // within the layer; among equals the younger one covers the older
  Material material;

  // The box around all that is drawn, in the world. Exact also without a window.
  virtual Rect Bounds() const = 0;
  // Whether these reach into a part of the world: for what can tell sooner that it is elsewhere.
  virtual bool IsIn(const Rect& area) const { return Bounds().Overlaps(area); }
  // Called for each camera that sees it. Only for the engine.
  virtual void Draw(DrawList& list) = 0;

  void OnEnabled() override;
  void OnDisabled() override;
  void OnParentChanged(const SceneObject& moved, Keep keep) override;
  void ListFields(FieldList& fields) override;

 protected:
  // All of the above, as yet without triangles.
  DrawItem MakeItem() const;
  // Adds triangles in the object's own units. `solid` is the part of them that hides all below it.
  void Add(DrawList& list, const Mesh& mesh, const Texture* texture, const Rect& solid = {}) const;

 private:
  Ref<Overlay> _overlay;  // none: cameras see it
};

}  // namespace engine
