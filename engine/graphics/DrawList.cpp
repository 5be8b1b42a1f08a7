#include "engine/graphics/DrawList.h"

#include "engine/core/Log.h"

namespace engine {

void DrawList::Clear() {
  _vertices.clear();
  _indices.clear();
  _effects.clear();
  _items.clear();
  _clips.assign(1, {});
  _clip_stack.clear();
  _groups.clear();
  _textures.clear();
}

void DrawList::PushClip(const Rect& area) {
  Rect inside = area;
  if (!_clip_stack.empty()) {
    const Rect& outer = _clips[_clip_stack.back()];
    const float left = std::max(area.x, outer.x), bottom = std::max(area.y, outer.y);
    inside = {left, bottom, std::max(0.0f, std::min(area.Right(), outer.Right()) - left),
              std::max(0.0f, std::min(area.Top(), outer.Top()) - bottom)};
  }
  if (_clips.empty()) _clips.emplace_back();
  _clip_stack.push_back(static_cast<uint16_t>(_clips.size()));
  _clips.push_back(inside);
}

void DrawList::PopClip() { _clip_stack.pop_back(); }

// Before everything of a higher layer or order, behind everything of a lower one.
static uint64_t KeyOf(int32_t layer, int32_t order) {
  const auto biased = [](int32_t number) { return static_cast<uint32_t>(number) ^ 0x80000000u; };
  return static_cast<uint64_t>(biased(layer)) << 32 | biased(order);
}

void DrawList::BeginGroup(const Color& tint) {
  _groups.push_back({_items.size(), _groups.empty() ? tint : tint * _groups.back().tint});
}

void DrawList::EndGroup() {
  const auto first = _items.begin() + static_cast<ptrdiff_t>(_groups.back().first_item);
  std::stable_sort(first, _items.end(), [](const Item& a, const Item& b) { return a.key < b.key; });
  for (auto item = first; item != _items.end(); ++item) item->key = KeyOf(0, 0);
  _groups.pop_back();
}

uint32_t DrawList::NumberOf(const Texture* texture) {
  uint32_t& recent = _recent[texture ? texture->id % _recent.size() : 0];
  if (recent < _textures.size() && _textures[recent] == texture) return recent;
  recent = static_cast<uint32_t>(std::ranges::find(_textures, texture) - _textures.begin());
  if (recent == _textures.size()) _textures.push_back(texture);
  return recent;
}

static bool HasEffects(const Material& m) {
  return m.grey > 0 || m.dissolve > 0 || m.tone > 0 || m.blink > 0 || (m.shine > 0 && m.shine < 1) ||
         m.clip_left > 0 || m.clip_right > 0 || m.clip_top > 0 || m.clip_bottom > 0 ||
         m.gradient_top != Color() || m.gradient_bottom != Color();
}

static std::array<float, 4> Texel(const Color& color, float last) {
  return {color.r, color.g, color.b, last};
}

uint16_t DrawList::AddEffect(const Material& m, const DrawItem& item) {
  if (_effects.size() == std::numeric_limits<uint16_t>::max()) return 0;
  const Rect area = item.box ? *item.box : BoxAround(item.vertices);
  // From the list's units to 0..1 in that area.
  const Affine box = (item.transform * Affine{area.width, 0, 0, area.height, area.x, area.y}).Inverse();
  constexpr float kFlakes = 12;  // along the longer side, when it dissolves
  const Vec2 flakes = area.Size() * (kFlakes / std::max({area.width, area.height, 1e-6f}));
  _effects.push_back({{{box.a, box.c, box.tx, m.grey},
                       {box.b, box.d, box.ty, m.dissolve},
                       {m.clip_left, 1 - m.clip_right, m.clip_bottom, 1 - m.clip_top},
                       Texel(m.dissolve_color, m.dissolve_edge),
                       Texel(m.tone_color, m.tone * m.tone_color.a),
                       Texel(m.shine_color, m.shine > 0 && m.shine < 1 ? m.shine_color.a : 0),
                       Texel(m.gradient_top, m.gradient_top.a),
                       Texel(m.gradient_bottom, m.gradient_bottom.a),
                       Texel(m.blink_color, m.blink * m.blink_color.a),
                       {m.shine, m.shine_width, flakes.x, flakes.y}}});
  return static_cast<uint16_t>(_effects.size());
}

// The product of two packed colours.
static uint32_t Multiply(uint32_t a, uint32_t b) {
  if (a == 0xFFFFFFFF) return b;
  if (b == 0xFFFFFFFF) return a;
  uint32_t product = 0;
  for (int shift = 0; shift < 32; shift += 8) {
    const uint32_t scaled = (a >> shift & 255) * (b >> shift & 255) + 127;
    product |= scaled / 255 << shift;
  }
  return product;
}

void DrawList::Copy(const DrawItem& item, const Affine& transform, uint32_t color, const DrawPlan::Vertex& look) {
  const auto base = static_cast<uint32_t>(_vertices.size());
  const uint32_t own =
      look.flags & DrawPlan::Flat ? 0x00FFFFFF : 0;  // a one-coloured copy keeps only opacity
  _vertices.resize(base + item.vertices.size());
  DrawPlan::Vertex* to = &_vertices[base];
  for (const Vertex& vertex : item.vertices) {
    *to++ = {transform.Apply(vertex.position), vertex.uv, Multiply(vertex.color | own, color),
             look.effect, look.slot, look.flags};
  }
  const size_t first = _indices.size();
  _indices.resize(first + item.indices.size());
  std::ranges::transform(item.indices, &_indices[first], [base](uint16_t index) { return base + index; });
}

// A ring of one-coloured copies below the thing itself: it fits any shape, and nothing bleeds from an atlas.
void DrawList::AddOutline(const DrawItem& item, const Color& tint, DrawPlan::Vertex look) {
  look.flags |= DrawPlan::Flat;
  const Color& own = item.material->outline_color;
  constexpr int kCopies = 12;
  for (int i = 0; i < kCopies; ++i) {
    const float angle = static_cast<float>(i) * 6.2831853f / kCopies;
    const Vec2 aside = Vec2{std::cos(angle), std::sin(angle)} * item.material->outline;
    Copy(item, item.transform * Affine{1, 0, 0, 1, aside.x, aside.y}, own.WithAlpha(own.a * tint.a).Packed(), look);
  }
}

void DrawList::Add(const DrawItem& item) {
  static const Material plain;
  const Material& material = item.material ? *item.material : plain;
  if (item.vertices.empty() || item.indices.empty()) return;
  if (item.pass == DrawItem::Pass::Outline && material.outline <= 0) return;
  const uint16_t clip = _clip_stack.empty() ? uint16_t{0} : _clip_stack.back();
  if (clip && (_clips[clip].width <= 0 || _clips[clip].height <= 0)) return;

  const Color tint = _groups.empty() ? item.color : item.color * _groups.back().tint;
  const uint32_t texture = NumberOf(item.texture);
  const auto first_vertex = static_cast<uint32_t>(_vertices.size());
  const auto first_index = static_cast<uint32_t>(_indices.size());
  DrawPlan::Vertex look{};
  look.effect = item.material && HasEffects(material) ? AddEffect(material, item) : uint16_t{0};
  look.slot = static_cast<uint8_t>(texture);
  look.flags = static_cast<uint8_t>((material.lit ? DrawPlan::Lit : 0) |
                                    (material.blend == Blend::Add ? DrawPlan::Glow : 0));
  if (material.outline > 0 && item.pass != DrawItem::Pass::Inside) AddOutline(item, tint, look);
  if (item.pass != DrawItem::Pass::Outline) Copy(item, item.transform, tint.Packed(), look);
  _items.push_back({KeyOf(item.layer, item.order), first_vertex,
                    static_cast<uint32_t>(_vertices.size()) - first_vertex, first_index,
                    static_cast<uint32_t>(_indices.size()) - first_index, texture, clip,
                    material.blend == Blend::Multiply, look.effect != 0, material.lit});
}

// By key; equal ones stay in the order in which they came. One pass a byte in which keys differ at all.
void DrawList::Sort() {
  _entries.resize(_items.size());
  uint64_t differing = 0;
  bool sorted = true;
  for (uint32_t i = 0; i < _items.size(); ++i) {
    const uint64_t key = _items[i].key;
    _entries[i] = {key, i};
    differing |= key ^ _items[0].key;
    sorted = sorted && (i == 0 || _items[i - 1].key <= key);
  }
  if (sorted) return;
  _spare.resize(_entries.size());
  for (int shift = 0; shift < 64; shift += 8) {
    if (!(differing >> shift & 255)) continue;
    std::array<uint32_t, 256> place{};
    for (const Entry& entry : _entries) ++place[entry.key >> shift & 255];
    std::exclusive_scan(place.begin(), place.end(), place.begin(), 0u);
    for (const Entry& entry : _entries) _spare[place[entry.key >> shift & 255]++] = entry;
    _entries.swap(_spare);
  }
}

DrawPlan DrawList::Plan(int slots) {
  Sort();
  _sorted_indices.clear();
  _sorted_indices.reserve(_indices.size());
  _bound.clear();
  _draws.clear();
  uint16_t clip = 0;
  for (const Entry& entry : _entries) {
    const Item& item = _items[entry.item];
    const Texture* texture = _textures[item.texture];
    const auto first = static_cast<uint32_t>(_sorted_indices.size());
    bool joins = !_draws.empty() && _draws.back().multiply == item.multiply &&
                 _draws.back().effects == item.effects && clip == item.clip;
    uint32_t slot = 0;
    if (joins) {
      const DrawPlan::Draw& draw = _draws.back();
      while (slot < draw.texture_count && _bound[draw.first_texture + slot] != texture) ++slot;
      joins = slot < static_cast<uint32_t>(slots);
    }
    if (!joins) {
      slot = 0;
      clip = item.clip;
      _draws.push_back({first, 0, static_cast<uint32_t>(_bound.size()), 0, item.multiply, item.effects, false,
                        clip ? std::optional(_clips[clip]) : std::nullopt});
    }
    DrawPlan::Draw& draw = _draws.back();
    if (slot == draw.texture_count) {
      _bound.push_back(texture);
      ++draw.texture_count;
    }
    if (_vertices[item.first_vertex].slot != slot)
      for (uint32_t i = 0; i < item.vertex_count; ++i)
        _vertices[item.first_vertex + i].slot = static_cast<uint8_t>(slot);
    draw.lit |= item.lit;
    draw.index_count += item.index_count;
    _sorted_indices.insert(_sorted_indices.end(), _indices.begin() + item.first_index,
                           _indices.begin() + item.first_index + item.index_count);
  }
  return {_vertices, _sorted_indices, _effects, _bound, _draws};
}

}  // namespace engine
