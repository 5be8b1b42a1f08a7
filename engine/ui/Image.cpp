/*
 * Turns a box, a look and a fill into a mesh and hands it to the brush. For the four straight
 * sides Image cuts the box before the mesh is made; for a round it makes the whole mesh first and
 * lets KeepPassed cut it. Setting a sprite and loading one share a counter, so that a late load
 * cannot replace a newer choice. RawImage shows a part of a texture, without fill or looks.
 */
#include "engine/ui/Image.h"

#include "engine/graphics/SpriteMesh.h"

namespace engine {

REGISTER_COMPONENT(Image);
REGISTER_COMPONENT(RawImage);

bool FromText(std::string_view text, FillFrom& from) {
  static constexpr std::array<std::string_view, 5> names{"left", "right", "bottom", "top", "around"};
  const auto found = std::find(names.begin(), names.end(), text);
  if (found == names.end()) return false;
  // The names stand in the order of the enum, so the index is the value: "bottom" is 2.
  from = static_cast<FillFrom>(found - names.begin());
  return true;
}

// A picture, or a plain colour, in a box. `uv` runs from its lower left corner.
static void AddBox(Mesh& mesh, const Rect& box, const Rect& uv, Color color) {
  const uint32_t packed = color.Packed();
  mesh.AddQuad({Vertex{box.Min(), uv.Min(), packed}, Vertex{{box.Right(), box.y}, {uv.Right(), uv.y}, packed},
                Vertex{box.Max(), uv.Max(), packed}, Vertex{{box.x, box.Top()}, {uv.x, uv.Top()}, packed}});
}

// Around keeps the whole box, as KeepPassed cuts it later. A quarter from the right of a box 200
// wide at x = 0 starts at 150 and is 50 wide.
static Rect Filled(const Rect& box, float fill, FillFrom from) {
  fill = std::clamp(fill, 0.0f, 1.0f);
  const float width = box.width * fill, height = box.height * fill;
  switch (from) {
    case FillFrom::Left: return {box.x, box.y, width, box.height};
    case FillFrom::Right: return {box.Right() - width, box.y, width, box.height};
    case FillFrom::Bottom: return {box.x, box.y, box.width, height};
    case FillFrom::Top: return {box.x, box.Top() - height, box.width, height};
    case FillFrom::Around: break;
  }
  return box;
}

// Leaves of one quad only what the hand of a clock has passed after this part of a round.
static void KeepPassed(Mesh& mesh, float part) {
  if (mesh.vertices.size() != 4 || part >= 1) return;
  const std::array<Vertex, 4> corners{mesh.vertices[0], mesh.vertices[1], mesh.vertices[2], mesh.vertices[3]};
  const auto at = [&](float across, float up) {
    const auto between = [&](Vec2 Vertex::*what) {
      return corners[0].*what + (corners[1].*what - corners[0].*what) * across +
             (corners[3].*what - corners[0].*what) * up;
    };
    return Vertex{between(&Vertex::position), between(&Vertex::uv), corners[0].color};
  };
  mesh.Clear();
  if (part <= 0) return;
  // A fan about the centre. For a quarter its rim is the middle of the top edge, the upper right
  // corner and, as the stop at 0.375 is cut to 0.25, the middle of the right edge: two triangles.
  mesh.vertices.push_back(at(0.5f, 0.5f));
  for (const float stop : {0.0f, 0.125f, 0.375f, 0.625f, 0.875f, 1.0f}) {  // above, and at the corners
    const float angle = std::min(stop, part) * 6.2831853f, x = std::sin(angle), y = std::cos(angle);
    const float reach = 0.5f / std::max(std::abs(x), std::abs(y));
    mesh.vertices.push_back(at(0.5f + x * reach, 0.5f + y * reach));
    if (stop >= part) break;
  }
  for (uint16_t i = 2; i < mesh.vertices.size(); ++i)
    mesh.indices.insert(mesh.indices.end(), {0, static_cast<uint16_t>(i - 1), i});
}

// How many units a pixel of the sprite is large.
static float UnitsPerPixel(const Sprite& sprite) { return 100 / sprite.pixels_per_unit; }

// ---- Image ----

void Image::ListFields(FieldList& fields) {
  Graphic::ListFields(fields);
  fields.Add("sprite", _sprite);
  fields.Add("pressed", pressed);
  fields.Add("disabled", disabled);
  fields.Add("fill", fill);
  fields.Add("fill_from", fill_from);
  fields.Add("keeps_aspect", keeps_aspect);
  fields.Add("tiled", tiled);
}

void Image::SetSprite(SpritePointer sprite) {
  // Counts even if the sprite is the same, so that a load still under way finds its number
  // outdated and drops its result.
  ++_request;
  if (std::exchange(_sprite, std::move(sprite)) != _sprite) rect().MarkLayout();
}

Vec2 Image::NativeSize() const {
  if (!_sprite) return {};
  return Vec2{static_cast<float>(_sprite->width), static_cast<float>(_sprite->height)} * UnitsPerPixel(*_sprite);
}

void Image::Draw(const Brush& brush) {
  if (fill <= 0 || color.a <= 0) return;
  static Mesh mesh;
  mesh.Clear();
  Rect box = rect().LocalRect();
  const bool is_whole = fill >= 1 || fill_from != FillFrom::Around;  // and no piece of a round
  // Off goes before pressed, and a look that is not set gives way to the next.
  const SpritePointer& look = !brush.interactable && disabled ? disabled : brush.pressed && pressed ? pressed : _sprite;
  if (!look) {
    box = Filled(box, fill, fill_from);
    AddBox(mesh, box, {}, color);
    if (fill_from == FillFrom::Around) KeepPassed(mesh, fill);
    return brush.Draw(mesh, nullptr, UsedEffects(), is_whole && color.Packed() >> 24 == 255 ? box : Rect());
  }

  // Goes by the shape of `_sprite`, whichever look is shown. A native size of 50 x 50 in a box of
  // 200 x 100 is scaled by 2, the smaller ratio, and centred.
  if (keeps_aspect && NativeSize().x > 0 && NativeSize().y > 0) {
    const Vec2 native = NativeSize();
    box = Rect::Around(box.Center(), native * std::min(box.width / native.x, box.height / native.y));
  }
  const bool has_borders = look->left + look->right + look->top + look->bottom > 0;
  const Rect solid = AddSprite(mesh, *look,
                               tiled         ? SpriteMode::Tiled
                               : has_borders ? SpriteMode::Sliced
                                             : SpriteMode::Stretched,
                               box, Filled(box, fill, fill_from), UnitsPerPixel(*look), color.Packed());
  if (fill_from == FillFrom::Around) KeepPassed(mesh, fill);
  // For a piece of a round the rectangle from AddSprite no longer holds, since KeepPassed has cut
  // the mesh after it was worked out.
  brush.Draw(mesh, look->texture.get(), UsedEffects(), is_whole ? solid : Rect());
}

// ---- RawImage ----

void RawImage::Draw(const Brush& brush) {
  if (!texture) return;
  static Mesh mesh;
  mesh.Clear();
  // `part` counts from below but v from above, so v is turned: the whole texture runs from 1 at
  // the bottom to 0 at the top.
  AddBox(mesh, rect().LocalRect(), {part.x, 1 - part.y, part.width, -part.height}, color);
  brush.Draw(mesh, texture.get(), UsedEffects());
}

}  // namespace engine
