/*
 * Gives a material's members names, for whoever has them as text. Set and Get both go through
 * FindNumber, which searches the two tables and hands out a pointer to the member. ParseField
 * splits authored text at its commas, reads blends and whole colours itself, and leaves the rest
 * to Set.
 */
#include "engine/graphics/Material.h"

#include "engine/core/Fields.h"
#include "engine/value/Unicode.h"

namespace engine {

static constexpr std::pair<std::string_view, float Material::*> kNumbers[] = {
    {"grey", &Material::grey},
    {"outline", &Material::outline},
    {"clip_left", &Material::clip_left},
    {"clip_right", &Material::clip_right},
    {"clip_top", &Material::clip_top},
    {"clip_bottom", &Material::clip_bottom},
    {"dissolve", &Material::dissolve},
    {"dissolve_edge", &Material::dissolve_edge},
    {"tone", &Material::tone},
    {"shine", &Material::shine},
    {"shine_width", &Material::shine_width},
    {"blink", &Material::blink},
};
static constexpr std::pair<std::string_view, Color Material::*> kColors[] = {
    {"outline_color", &Material::outline_color}, {"dissolve_color", &Material::dissolve_color},
    {"tone_color", &Material::tone_color},       {"shine_color", &Material::shine_color},
    {"gradient_top", &Material::gradient_top},   {"gradient_bottom", &Material::gradient_bottom},
    {"blink_color", &Material::blink_color},
};

static float* FindNumber(Material& material, std::string_view name) {
  for (const auto& [known, member] : kNumbers)
    if (known == name) return &(material.*member);
  const size_t dot = name.find('.');
  // Exactly one letter must follow the dot: "blink_color.a" has its dot at 11 and a size of 13.
  if (dot == name.npos || name.size() != dot + 2) return nullptr;
  for (const auto& [known, member] : kColors) {
    if (known != name.substr(0, dot)) continue;
    Color& color = material.*member;
    switch (name.back()) {
      case 'r': return &color.r;
      case 'g': return &color.g;
      case 'b': return &color.b;
      case 'a': return &color.a;
    }
  }
  return nullptr;
}

bool Material::Set(std::string_view name, float value) {
  if (name == "lit") {
    lit = value != 0;
    return true;
  }
  float* number = FindNumber(*this, name);
  if (number) *number = value;
  return number != nullptr;
}

std::optional<float> Material::Get(std::string_view name) const {
  if (name == "lit") return lit ? 1.0f : 0.0f;
  // FindNumber wants a material it may change, so a const one is searched through a copy.
  Material copy = *this;
  const float* number = FindNumber(copy, name);
  return number ? std::optional(*number) : std::nullopt;
}

bool ParseField(Material& material, std::string_view text) {
  // Starts from the defaults, so empty text resets everything. After a failure, the effects read
  // so far stay in.
  material = {};
  while (!text.empty()) {
    // Without a comma this is the rest of the text. "grey=0.5, lit" ends first at 8, and nine
    // characters go.
    const size_t end = std::min(text.find(','), text.size());
    const std::string_view effect = Trim(text.substr(0, end));
    text.remove_prefix(std::min(end + 1, text.size()));
    const size_t equals = std::min(effect.find('='), effect.size());
    const std::string_view name = Trim(effect.substr(0, equals)),
                           value = Trim(effect.substr(std::min(equals + 1, effect.size())));
    const auto color = std::ranges::find(kColors, name, &std::pair<std::string_view, Color Material::*>::first);
    // A name without a value means 1, as in "lit".
    float number = 1;
    if (name == "blend") {
      // The place in this list becomes the enum's value, so the order must be that of Blend.
      constexpr std::array<std::string_view, 3> kBlends{"alpha", "add", "multiply"};
      const auto blend = std::ranges::find(kBlends, value);
      if (blend == kBlends.end()) return false;
      material.blend = static_cast<Blend>(blend - kBlends.begin());
    } else if (color != std::end(kColors)) {
      if (!ParseField(material.*color->second, value)) return false;
    } else if ((!value.empty() && !ParseField(number, value)) || !material.Set(name, number)) {
      return false;
    }
  }
  return true;
}

}  // namespace engine
