#pragma once
#include "engine/core/Component.h"
#include "engine/graphics/Material.h"
#include "engine/ui/RectTransform.h"

namespace engine {

class DrawList;
class Texture;
struct Mesh;

// What a widget draws with: the place of its object, and what the groups and controls above have decided.
struct Brush {
  DrawList& list;
  Affine to_screen{};  // from the widget's own units to pixels
  Vec2 shift{};        // in pixels, of a whole tree: content that sinks with its pressed button
  float alpha = 1;
  bool interactable = true;
  bool pressed = false;
  float pixels_per_unit = 1;  // of the canvas
  Rect clip{};                // the screen, or what a scroll view lets through, in pixels

  // `solid` is the part of the mesh that hides all below it.
  void Draw(const Mesh& mesh, const Texture* texture, const Material* material = nullptr, const Rect& solid = {}) const;
  // Lets through only what is inside `area`, in pixels, as well.
  void ClipTo(const Rect& area);
};

// Everything that is seen, touched or measured on the rectangle of its object.
class Widget : public Component {
 public:
  RectTransform& rect() const { return RectTransform::Need(object()); }

  virtual void Draw(const Brush&) {}
  // Changes what this object and all below, or only those below, are drawn with.
  virtual void PrepareLook(Brush&) {}
  virtual void PrepareContent(Brush&) {}
  // Whether it takes the pointer at a point inside its rectangle; what takes nothing lets it through.
  virtual bool TakesPointer() const { return false; }
  // How large it asks to be; 0 if it does not care.
  virtual float PreferredWidth() const { return 0; }
  virtual float PreferredHeight(float /*width*/) const { return 0; }

  void OnEnabled() override;
  void OnDisabled() override;
};

// A widget with a colour.
class Graphic : public Widget {
 public:
  Color color;
  bool takes_pointer = true;
  // Grey, shine, gradient and the like; all off at first.
  Material effects;

  bool TakesPointer() const override { return takes_pointer; }
  void ListFields(FieldList& fields) override;

 protected:
  const Material* UsedEffects() const;
};

// Sees nothing, but takes the pointer: a wall in front of what lies behind it, or room around a small button.
class TouchArea final : public Widget {
 public:
  bool TakesPointer() const override { return true; }
};

}  // namespace engine
