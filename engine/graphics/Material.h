#pragma once
#include "engine/core/Geometry.h"

namespace engine {

enum class Blend : uint8_t {
  Alpha,     // covers what is below
  Add,       // brightens it: fire, light, magic
  Multiply,  // darkens it: shadows
};

// How a thing is drawn beyond its texture and colour. Every effect is off at first; those that have a place
// run over the box around the thing's own mesh, whatever its texture: 0 is the left or lower edge, 1 the
// other.
struct Material {
  Blend blend = Blend::Alpha;
  bool lit = false;  // dark without ambient colour and lights; false: always fully bright

  float grey = 0;  // 0..1: how much of the colour is gone

  float outline = 0;  // width in the units of the mesh; 0 has none
  Color outline_color = Color::Hex(0x1A1326);

  // How much is cut away from each side, 0..1 of the box.
  float clip_left = 0, clip_right = 0, clip_top = 0, clip_bottom = 0;

  float dissolve = 0;          // 0 whole .. 1 gone, eaten away in flakes
  float dissolve_edge = 0.1f;  // width of the burning edge, 0..1
  Color dissolve_color{1, 0.6f, 0.2f, 1};

  float tone = 0;  // 0..1: how far the hue goes over to `tone_color`; light and dark stay
  Color tone_color{1, 0.8f, 0.55f, 1};

  float shine = 0;  // where a slanted band of light is: 0 still outside on the left .. 1 outside on the right
  float shine_width = 0.2f;
  Color shine_color{1, 1, 1, 0.8f};

  // Multiplied in, from the upper edge to the lower one.
  Color gradient_top{}, gradient_bottom{};

  float blink = 0;  // 0..1: how far everything goes over to `blink_color`, as when hit
  Color blink_color{};

  // The numbers by the names above, also as "outline_color.a" and (0 or 1) "lit", for whoever has them as
  // text: layouts, tweens, data. An unknown name is refused: false, or none.
  bool Set(std::string_view name, float value);
  std::optional<float> Get(std::string_view name) const;

  friend bool operator==(const Material&, const Material&) = default;
};

// As authored: "lit, grey=0.5, blend=add, outline_color=#FFC857".
bool ParseField(Material& material, std::string_view text);

}  // namespace engine
