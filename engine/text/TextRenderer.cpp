/*
 * Draws a text in the world through a TextLayout that works in hundredths of a unit. Bounds and
 * Draw both call Build, which hands the current fields to the layout; unchanged fields cost only
 * comparisons. FromParts then brings the meshes back to the object's units.
 */
#include "engine/text/TextRenderer.h"

#include "engine/core/SceneObject.h"
#include "engine/graphics/DrawList.h"

namespace engine {

REGISTER_COMPONENT(TextRenderer);

// Letters are laid out in hundredths of a unit, and drawn as finely as figures are.
static constexpr float kParts = 100, kPixelsAPart = 4;

void TextRenderer::ListFields(FieldList& fields) {
  Renderer::ListFields(fields);
  fields.Add("text", text);
  fields.Add("font", font);
  fields.Add("font_size", font_size);
  fields.Add("bold", bold);
  fields.Add("markup", markup);
  fields.Add("align", align);
  fields.Add("width", width);
  fields.Add("outline", outline);
  fields.Add("outline_color", outline_color);
}

const std::vector<TextMesh>& TextRenderer::Build() const {
  // A font size of 0.12 becomes 12 here, drawn at 48 pixels.
  _layout.Set(text, {.font = font, .size = font_size * kParts, .bold = bold, .markup = markup});
  // A box without height puts the chosen row of the text at y = 0.
  _layout.Place({.size = {width * kParts, 0}, .anchor = align, .wrap = width > 0});
  // Alpha is left out and goes into the item's colour in Draw, so fading doesn't rebuild the
  // meshes.
  return _layout.Build({.color = color.WithAlpha(1), .outline = outline * kParts, .outline_color = outline_color},
                       kPixelsAPart);
}

// From hundredths, counted from the left end, to the object's units.
static Affine FromParts(TextAnchor align, float width) {
  const int column = static_cast<int>(align) % 3;  // left, center, right
  // A width of 2 with a centered text shifts by -1, which puts the box's middle at the object.
  return {1 / kParts, 0, 0, 1 / kParts, -width * static_cast<float>(column) / 2, 0};
}

Rect TextRenderer::Bounds() const {
  std::optional<Rect> box;
  for (const TextMesh& part : Build()) box = box ? box->With(part.mesh.Box()) : part.mesh.Box();
  return box ? (object().ToWorldMatrix() * FromParts(align, width)).ApplyBox(*box) : Rect();
}

void TextRenderer::Draw(DrawList& list) {
  DrawItem item = MakeItem();
  item.transform = item.transform * FromParts(align, width);
  item.color = {1, 1, 1, color.a};
  for (const TextMesh& part : Build()) {
    item.vertices = part.mesh.vertices;
    item.indices = part.mesh.indices;
    item.texture = part.page.get();
    list.Add(item);
  }
}

}  // namespace engine
