#include "engine/ui/Image.h"

#include "engine/ui/Theme.h"

namespace engine {

REGISTER_COMPONENT(Image);
REGISTER_COMPONENT(RawImage);

bool FromText(std::string_view text, FillFrom& from) {
  static constexpr std::array<std::string_view, 4> names{"left", "right", "bottom", "top"};
  const auto found = std::find(names.begin(), names.end(), text);
  if (found == names.end()) return false;
  from = static_cast<FillFrom>(found - names.begin());
  return true;
}

// Adds the part of a picture that lies inside `shown`. `uv` runs from the lower left corner of `box`.
static void AddPart(Mesh& mesh, const Rect& box, const Rect& uv, const Rect& shown, uint32_t color) {
  const Vec2 low{std::max(box.x, shown.x), std::max(box.y, shown.y)};
  const Vec2 high{std::min(box.Right(), shown.Right()), std::min(box.Top(), shown.Top())};
  if (low.x >= high.x || low.y >= high.y) return;
  const auto at = [&](float x, float y) {
    return Vertex{{x, y},
                  {uv.x + (x - box.x) / box.width * uv.width, uv.y + (y - box.y) / box.height * uv.height},
                  color};
  };
  mesh.AddQuad({at(low.x, low.y), at(high.x, low.y), at(high.x, high.y), at(low.x, high.y)});
}

static Rect Filled(const Rect& box, float fill, FillFrom from) {
  fill = std::clamp(fill, 0.0f, 1.0f);
  const float width = box.width * fill, height = box.height * fill;
  switch (from) {
    case FillFrom::Left:
      return {box.x, box.y, width, box.height};
    case FillFrom::Right:
      return {box.Right() - width, box.y, width, box.height};
    case FillFrom::Bottom:
      return {box.x, box.y, box.width, height};
    case FillFrom::Top:
      return {box.x, box.Top() - height, box.width, height};
  }
  return box;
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
}

void Image::SetSprite(SpritePointer sprite) {
  ++_request;
  if (std::exchange(_sprite, std::move(sprite)) != _sprite) rect().MarkLayout();
}

void Image::SetSprite(Job<SpritePointer> loading) {
  ++_request;
  Detach(ShowWhenLoaded(std::move(loading)));
}

Task<> Image::ShowWhenLoaded(Job<SpritePointer> loading) {
  const uint32_t request = _request;
  SpritePointer sprite = co_await loading;
  if (request == _request) SetSprite(std::move(sprite));
}

Vec2 Image::NativeSize() const {
  if (!_sprite) return {};
  return Vec2{static_cast<float>(_sprite->width), static_cast<float>(_sprite->height)} *
         UnitsPerPixel(*_sprite);
}

void Image::Draw(const Brush& brush) {
  if (fill <= 0 || color.a <= 0) return;
  static Mesh mesh;
  mesh.Clear();
  Rect box = rect().LocalRect();
  const uint32_t packed = color.Packed();
  const SpritePointer& look = !brush.interactable && disabled ? disabled
                              : brush.pressed && pressed      ? pressed
                                                              : _sprite;
  if (!look) {
    AddPart(mesh, box, {}, Filled(box, fill, fill_from), packed);
    return brush.Draw(mesh, nullptr, UsedEffects());
  }

  const Sprite& sprite = *look;
  if (keeps_aspect && NativeSize().x > 0 && NativeSize().y > 0) {
    const Vec2 native = NativeSize();
    box = Rect::Around(box.Center(), native * std::min(box.width / native.x, box.height / native.y));
  }
  // The lines that cut the picture, in pixels from its lower left corner, and where they come to lie.
  const auto w = static_cast<float>(sprite.width), h = static_cast<float>(sprite.height);
  const auto left = static_cast<float>(sprite.left), right = static_cast<float>(sprite.right);
  const auto low = static_cast<float>(sprite.bottom), high = static_cast<float>(sprite.top);
  // Borders keep their size, unless there is no room even for them.
  const float unit = UnitsPerPixel(sprite);
  const float across = std::min(unit, left + right > 0 ? box.width / (left + right) : unit);
  const float up = std::min(unit, low + high > 0 ? box.height / (low + high) : unit);
  const std::array<float, 4> from_x{0, left, w - right, w}, from_y{0, low, h - high, h};
  const std::array<float, 4> to_x{box.x, box.x + left * across, box.Right() - right * across, box.Right()};
  const std::array<float, 4> to_y{box.y, box.y + low * up, box.Top() - high * up, box.Top()};

  const Rect shown = Filled(box, fill, fill_from);
  const auto texture_width = static_cast<float>(sprite.texture->Width());
  const auto texture_height = static_cast<float>(sprite.texture->Height());
  for (size_t y = 0; y < 3; ++y) {
    for (size_t x = 0; x < 3; ++x) {
      const Rect uv{(static_cast<float>(sprite.x) + from_x[x]) / texture_width,
                    (static_cast<float>(sprite.y) + h - from_y[y]) / texture_height,
                    (from_x[x + 1] - from_x[x]) / texture_width,
                    (from_y[y] - from_y[y + 1]) / texture_height};
      AddPart(mesh, {to_x[x], to_y[y], to_x[x + 1] - to_x[x], to_y[y + 1] - to_y[y]}, uv, shown, packed);
    }
  }
  brush.Draw(mesh, sprite.texture.get(), UsedEffects());
}

// ---- RawImage ----

void RawImage::Draw(const Brush& brush) {
  if (!texture) return;
  static Mesh mesh;
  mesh.Clear();
  const Rect box = rect().LocalRect();
  AddPart(mesh, box, {part.x, 1 - part.y, part.width, -part.height}, box, color.Packed());
  brush.Draw(mesh, texture.get(), UsedEffects());
}

}  // namespace engine
