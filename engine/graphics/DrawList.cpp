/*
 * Gathers the triangles of one frame and turns them into as few draws as it can. Add copies each
 * thing into shared runs of vertices and indices, with the clip, group and tint that hold at that
 * moment; Plan then sorts the items, leaves out the hidden ones and joins neighbours that can
 * share a draw. Clear comes before each new frame, and every PushClip and BeginGroup needs its
 * counterpart. The plan only points into the list's own storage.
 */
#include "engine/graphics/DrawList.h"

#include "engine/core/Log.h"
#include "engine/graphics/Texture.h"

namespace engine {

void DrawList::Clear() {
  _vertices.Clear();
  _indices.Clear();
  _effects.clear();
  _items.clear();
  // Place 0 stands for no clip, so real ones count from 1. The numbers in _recent may stay, as
  // NumberOf checks them against _textures.
  _clips.assign(1, {});
  _clip_stack.clear();
  _groups.clear();
  _textures.clear();
  _solids.clear();
  _covers.clear();
}

void DrawList::PushClip(const Rect& area) {
  // Already cut by all clips around it, so an item needs to keep only the innermost number.
  const Rect inside = _clip_stack.empty() ? area : area.Within(_clips[_clip_stack.back()]);
  if (_clips.empty()) _clips.emplace_back();
  _clip_stack.push_back(static_cast<uint16_t>(_clips.size()));
  _clips.push_back(inside);
}

// The area itself stays in _clips, because items added under it still refer to its number.
void DrawList::PopClip() { _clip_stack.pop_back(); }

// Before everything of a higher layer or order, behind everything of a lower one.
static uint64_t KeyOf(int32_t layer, int32_t order) {
  // Flipping the top bit makes unsigned order agree with signed order: -1 becomes 0x7FFFFFFF and 0
  // becomes 0x80000000.
  const auto biased = [](int32_t number) { return static_cast<uint32_t>(number) ^ 0x80000000u; };
  return static_cast<uint64_t>(biased(layer)) << 32 | biased(order);
}

void DrawList::BeginGroup(const Color& tint) {
  // The tint already contains those of the groups around it, so Add multiplies by the last one
  // only.
  _groups.push_back({_items.size(), _groups.empty() ? tint : tint * _groups.back().tint});
}

void DrawList::EndGroup() {
  const auto first = _items.begin() + static_cast<ptrdiff_t>(_groups.back().first_item);
  // The group is sorted by its own layers and orders now, as the loop below gives all its items
  // one key. Sort keeps equal keys in order, so the group then stays together as it is, also as
  // part of an outer group.
  std::stable_sort(first, _items.end(), [](const Item& a, const Item& b) { return a.key < b.key; });
  for (auto item = first; item != _items.end(); ++item) item->key = KeyOf(0, 0);
  _groups.pop_back();
}

uint32_t DrawList::NumberOf(const Texture* texture) {
  // A guess that spares the search: textures whose ids share the low six bits push each other out.
  // A number left from before Clear is caught by comparing the texture itself.
  uint32_t& recent = _recent[texture ? texture->id % _recent.size() : 0];
  if (recent >= _textures.size() || _textures[recent] != texture) recent = FindNumber(texture);
  return recent;
}

uint32_t DrawList::FindNumber(const Texture* texture) {
  // If the search finds nothing, the number is the size, which is just the place the new texture
  // gets.
  const auto number = static_cast<uint32_t>(std::ranges::find(_textures, texture) - _textures.begin());
  if (number == _textures.size()) _textures.push_back(texture);
  return number;
}

static bool HasEffects(const Material& m) {
  return m.grey > 0 || m.dissolve > 0 || m.tone > 0 || m.blink > 0 || (m.shine > 0 && m.shine < 1) || m.clip_left > 0 ||
         m.clip_right > 0 || m.clip_top > 0 || m.clip_bottom > 0 || m.gradient_top != Color() ||
         m.gradient_bottom != Color();
}

static std::array<float, 4> Texel(const Color& color, float last) { return {color.r, color.g, color.b, last}; }

uint16_t DrawList::AddEffect(const Material& m, const DrawItem& item) {
  // Numbers have 16 bits and 0 means none, so whatever comes after 65535 effects is drawn without
  // its own.
  if (_effects.size() == std::numeric_limits<uint16_t>::max()) return 0;
  const Rect area = item.box ? *item.box : BoxAround(item.vertices);
  // From the list's units to 0..1 in that area.
  const Affine box = (item.transform * Affine{area.width, 0, 0, area.height, area.x, area.y}).Inverse();
  constexpr float kFlakes = 12;  // along the longer side, when it dissolves
  // Both sides are scaled alike, which keeps the flakes square: an area of 200 by 100 gets 12 by
  // 6.
  const Vec2 flakes = area.Size() * (kFlakes / std::max({area.width, area.height, 1e-6f}));
  // The shader reads these by place, so the order must change on both sides together. Cuts from
  // the right and top are turned into upper bounds: a clip_right of 0.2 is stored as 0.8.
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
    // Adding 127 rounds to the nearest: 100 * 150 / 255 is 58.8 and gives 59, where plain division
    // would give 58.
    const uint32_t scaled = (a >> shift & 255) * (b >> shift & 255) + 127;
    product |= scaled / 255 << shift;
  }
  return product;
}

void DrawList::Copy(const DrawItem& item, const Affine& place, uint32_t color, DrawPlan::Look look, uint32_t texture) {
  // `lit` stays outside of `kind`, so lit and unlit items can still share a draw.
  _items.push_back({.key = KeyOf(item.layer, item.order),
                    .first_vertex = static_cast<uint32_t>(_vertices.Size()),
                    .vertex_count = static_cast<uint32_t>(item.vertices.size()),
                    .first_index = static_cast<uint32_t>(_indices.Size()),
                    .index_count = static_cast<uint32_t>(item.indices.size()),
                    .texture = texture,
                    .kind = {Clip(), item.material && item.material->blend == Blend::Multiply, look.effect != 0},
                    .lit = (look.flags & DrawPlan::Lit) != 0});
  // Indices still count from the item's own first vertex; Plan adds first_vertex when it knows the
  // order.
  std::ranges::copy(item.indices, _indices.Extend(item.indices.size()));

  const uint32_t own = look.flags & DrawPlan::Flat ? 0x00FFFFFF : 0;  // an outline keeps only opacity
  const Affine transform = place;  // a copy, which the vertices written cannot change
  DrawPlan::Vertex* to = _vertices.Extend(item.vertices.size());
  const auto write = [&](auto color_of) {
    for (const Vertex& vertex : item.vertices)
      *to++ = {transform.Apply(vertex.position), vertex.uv, color_of(vertex.color), look};
  };
  // White changes nothing, so the common case copies colours without multiplying.
  if (color == 0xFFFFFFFF && own == 0)
    write(std::identity());
  else
    write([=](uint32_t its) { return Multiply(its | own, color); });
}

// A ring of one-coloured copies below the thing itself: it fits any shape, and nothing bleeds from an atlas.
void DrawList::AddOutline(const DrawItem& item, const Color& tint, DrawPlan::Look look, uint32_t texture) {
  // `look` is a copy, so the flag does not reach the thing itself, which Add copies afterwards
  // with the same key and thus on top.
  look.flags |= DrawPlan::Flat;
  const Color& own = item.material->outline_color;
  // Only the opacity of the tint counts, so the outline fades with the thing but keeps its own
  // colour.
  const uint32_t color = own.WithAlpha(own.a * tint.a).Packed();
  constexpr int kCopies = 12;
  for (int i = 0; i < kCopies; ++i) {
    const float angle = static_cast<float>(i) * 6.2831853f / kCopies;
    const Vec2 aside = Vec2{std::cos(angle), std::sin(angle)} * item.material->outline;
    // The shift comes before the item's transform, so it is in the mesh's units and the outline
    // grows with the thing.
    Copy(item, item.transform * Affine{1, 0, 0, 1, aside.x, aside.y}, color, look, texture);
  }
}

void DrawList::Add(const DrawItem& item) {
  if (item.vertices.empty() || item.indices.empty()) return;
  // An empty clip lets nothing through, so neither vertices nor a texture number are spent on it.
  if (Clip() && (_clips[Clip()].width <= 0 || _clips[Clip()].height <= 0)) return;

  const uint32_t texture = NumberOf(item.texture);
  const Color tint = _groups.empty() ? item.color : item.color * _groups.back().tint;
  // A first guess at the slot, and the right one if all textures fit into one draw; Plan sets it
  // anew where it differs.
  DrawPlan::Look look{.slot = static_cast<uint8_t>(texture)};
  if (const Material* material = item.material) {
    if (HasEffects(*material)) look.effect = AddEffect(*material, item);
    look.flags = static_cast<uint8_t>((material->lit ? DrawPlan::Lit : 0) |
                                      (material->blend == Blend::Add ? DrawPlan::Glow : 0));
    if (material->outline > 0 && item.pass != DrawItem::Pass::Inside) AddOutline(item, tint, look, texture);
  }
  // An Outline pass ends here and an Inside pass skips the ring above, so figures of several parts
  // can lay all rings below all parts.
  if (item.pass == DrawItem::Pass::Outline) return;
  Copy(item, item.transform, tint.Packed(), look, texture);
  // Copy has just appended the item, so back() is the thing itself and not one of its outlines.
  if (item.solid.width > 0) _items.back().solid = AddSolid(item, tint);
}

// Only what neither fades nor turns hides anything.
uint16_t DrawList::AddSolid(const DrawItem& item, const Color& tint) {
  // Vertex colours and texture are not looked at, so `solid` may only be given where both are
  // opaque.
  const bool is_plain = !item.material || (item.material->blend == Blend::Alpha && !HasEffects(*item.material));
  const bool is_upright = item.transform.b == 0 && item.transform.c == 0;
  if (!is_plain || !is_upright || tint.Packed() >> 24 != 255) return 0;
  if (_solids.size() == std::numeric_limits<uint16_t>::max()) return 0;
  const Rect area = item.transform.ApplyBox(item.solid);
  _solids.push_back(Clip() ? area.Within(_clips[Clip()]) : area);
  return static_cast<uint16_t>(_solids.size());
}

// By key; equal ones stay in the order in which they came. One pass a byte in which keys differ at all.
void DrawList::Sort() {
  // A radix sort from the lowest byte to the highest. Entries are moved instead of the larger
  // items, and they are filled even if the order is already right, as Plan reads them.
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
    // Orders 0 to 200 in one layer differ in the lowest byte only and need one pass; orders -1 and
    // 0 differ in four bytes and need four.
    if (!(differing >> shift & 255)) continue;
    std::array<uint32_t, 256> place{};
    for (const Entry& entry : _entries) ++place[entry.key >> shift & 255];
    // Turns counts into starting places: 3, 2, 4 become 0, 3, 5.
    std::exclusive_scan(place.begin(), place.end(), place.begin(), 0u);
    // Walking forward keeps entries with equal bytes in order, on which the passes for higher
    // bytes rely.
    for (const Entry& entry : _entries) _spare[place[entry.key >> shift & 255]++] = entry;
    _entries.swap(_spare);
  }
}

// Places are not exact to the last digit: these pixels are surely inside, and no others can be touched.
static Rect PixelsInside(const Rect& area) {
  // A pixel counts if its centre is at least 0.1 inside the edge; in PixelsTouched it may be up to
  // 0.1 outside. A left edge at 10.45 gives 11 here and 10 there, so rounding cannot hide a pixel
  // that shows.
  const float left = std::ceil(area.x - 0.4f), low = std::ceil(area.y - 0.4f);
  return {left, low, std::floor(area.Right() + 0.4f) - left, std::floor(area.Top() + 0.4f) - low};
}
static Rect PixelsTouched(const Rect& area) {
  const float left = std::ceil(area.x - 0.6f), low = std::ceil(area.y - 0.6f);
  return {left, low, std::floor(area.Right() + 0.6f) - left, std::floor(area.Top() + 0.6f) - low};
}

Rect DrawList::BoxOf(const Item& item) const {
  const auto vertices = std::span<const DrawPlan::Vertex>(_vertices).subspan(item.first_vertex, item.vertex_count);
  // There is at least one vertex, since Add turns away items without.
  Vec2 low = vertices.front().position, high = low;
  for (const DrawPlan::Vertex& vertex : vertices) {
    low = {std::min(low.x, vertex.position.x), std::min(low.y, vertex.position.y)};
    high = {std::max(high.x, vertex.position.x), std::max(high.y, vertex.position.y)};
  }
  const Rect box{low.x, low.y, high.x - low.x, high.y - low.y};
  return item.kind.clip ? box.Within(_clips[item.kind.clip]) : box;
}

bool DrawList::IsHidden(const Rect& pixels) const {
  // One cover must hold the whole box; two that hide it only together do not count. An empty box
  // counts as hidden.
  return pixels.width <= 0 || pixels.height <= 0 || std::ranges::any_of(_hiding, [&](const Hiding& hiding) {
           return hiding.pixels.Contains(pixels.Min()) && hiding.pixels.Contains(pixels.Max());
         });
}

// From the front to the deepest, so that all that may hide an entry is known before it.
void DrawList::LeaveOutHidden(const Affine& to_pixels, const Rect& picture) {
  _hiding.clear();
  constexpr float kLeastPixels = 10'000;  // a smaller cover costs more than it saves
  constexpr size_t kMostCovers = 32;
  const auto hide = [&](const Rect& solid, size_t in_front) {
    const Rect pixels = PixelsInside(to_pixels.ApplyBox(solid)).Within(picture);
    // Without a picture size the area is 0, so no cover is taken and nothing is left out. A cover
    // that lies behind another one adds nothing and is skipped too.
    if (pixels.width * pixels.height >= kLeastPixels && _hiding.size() < kMostCovers && !IsHidden(pixels))
      _hiding.push_back({pixels, in_front});
  };
  // These are drawn after the whole list, so no entry is in front of them.
  for (const Rect& cover : _covers) hide(cover, 0);
  if (_hiding.empty() && _solids.empty()) return;
  auto kept = _entries.end();
  // The last entry is the frontmost. Kept ones gather at the end of the same vector, where writing
  // cannot overtake reading, and the gap at the beginning is erased at last.
  for (auto entry = _entries.end(); entry != _entries.begin();) {
    const Item& item = _items[(--entry)->item];
    // The first test is needed because IsHidden takes an empty box for hidden: without a picture
    // every entry would be dropped. With covers, it also drops what lies outside the picture.
    if (!_hiding.empty() && IsHidden(PixelsTouched(to_pixels.ApplyBox(BoxOf(item))).Within(picture))) continue;
    *--kept = *entry;
    // Taken only after the item itself was tested and kept, so it cannot hide itself. The count
    // includes it, and still holds after the erasing, as it is made from kept entries only.
    if (item.solid) hide(_solids[item.solid - 1u], static_cast<size_t>(_entries.end() - kept));
  }
  _entries.erase(_entries.begin(), kept);
}

void DrawList::BeginDraw(const Item& item, float depth) {
  // Counts start at 0 and grow as items join; first_texture is where the draw's own textures will
  // begin in _bound.
  _draws.push_back({.first_index = static_cast<uint32_t>(_sorted_indices.Size()),
                    .first_texture = static_cast<uint32_t>(_bound.size()),
                    .multiply = item.kind.multiply,
                    .effects = item.kind.effects,
                    .clip = item.kind.clip ? std::optional(_clips[item.kind.clip]) : std::nullopt,
                    .depth = depth});
}

// Gives the item's texture a slot of the last draw. False if all are taken.
bool DrawList::PutIntoSlot(const Item& item, uint32_t slots) {
  DrawPlan::Draw& draw = _draws.back();
  const Texture* texture = _textures[item.texture];
  uint32_t slot = 0;
  while (slot < draw.texture_count && _bound[draw.first_texture + slot] != texture) ++slot;
  // Refuses before anything is changed, so that Plan can begin another draw and try again. That
  // succeeds in an empty draw if there is at least one slot.
  if (slot == slots) return false;
  if (slot == draw.texture_count) {
    _bound.push_back(texture);
    ++draw.texture_count;
  }
  SetSlot(item, slot);
  return true;
}

void DrawList::SetSlot(const Item& item, uint32_t slot) {
  // All vertices of an item carry the same slot, so the first one speaks for them.
  if (_vertices[item.first_vertex].look.slot == slot) return;
  for (uint32_t i = 0; i < item.vertex_count; ++i)
    _vertices[item.first_vertex + i].look.slot = static_cast<uint8_t>(slot);
}

DrawPlan DrawList::Plan(int slots, const Affine& to_pixels, Vec2 size) {
  // The order matters: hiding relies on sorted entries, and the draws below on the covers it
  // finds.
  Sort();
  LeaveOutHidden(to_pixels, {0, 0, size.x, size.y});
  _sorted_indices.Clear();
  _bound.clear();
  _draws.clear();
  // Where all textures fit, every draw has all of them.
  const bool all_fit = _textures.size() <= static_cast<size_t>(slots);
  Item::Kind kind{};
  // Covers and draws share one row of depths, in which everything is behind the covers that follow it.
  size_t covers_in_front = _hiding.size();
  // Draws take the even places and covers the odd ones between. One cover gives a step of 0.25:
  // draws in front at 0, the cover at 0.25, draws behind at 0.5. The deepest place stays below 1.
  const auto depth_of = [step = 0.5f / static_cast<float>(_hiding.size() + 1)](size_t place) {
    return static_cast<float>(place) * step;
  };
  _planned_covers.clear();
  for (size_t i = _hiding.size(); i-- > 0;) _planned_covers.push_back({_hiding[i].pixels, depth_of(2 * i + 1)});
  for (size_t i = 0; i < _entries.size(); ++i) {
    Item& item = _items[_entries[i].item];
    // One plain thing between two with effects, as the backs in a crowd of bars, is not worth two more draws.
    if (kind.effects && i + 1 < _entries.size() && _items[_entries[i + 1].item].kind == kind) item.kind.effects = true;
    // From the deepest entry forward, covers are passed one by one. Of 5 entries and a cover with
    // in_front 2, entries 0 to 2 lie behind it; at entry 3, its own, 2 are left and it no longer
    // counts.
    const size_t covers_before = covers_in_front;
    while (covers_in_front > 0 && _hiding[covers_in_front - 1].in_front >= _entries.size() - i) --covers_in_front;
    const float depth = depth_of(2 * covers_in_front);
    // A draw has only one depth, so passing a cover begins a new one even if the kind is the same.
    const bool joins = !_draws.empty() && item.kind == kind && covers_in_front == covers_before;
    if (!joins) BeginDraw(item, depth);
    if (all_fit) {
      SetSlot(item, item.texture);
    } else if (!PutIntoSlot(item, static_cast<uint32_t>(slots))) {
      BeginDraw(item, depth);
      PutIntoSlot(item, static_cast<uint32_t>(slots));
    }
    kind = item.kind;
    DrawPlan::Draw& draw = _draws.back();
    // One lit item makes the whole draw lit; the flag in each vertex still tells which items are.
    draw.lit |= item.lit;
    draw.index_count += item.index_count;
    const uint32_t first = item.first_vertex;
    // From here on indices count from the start of all vertices: 0, 1, 2 of an item with
    // first_vertex 100 become 100, 101, 102. The sum can pass 16 bits, hence the wider type.
    std::transform(&_indices[item.first_index], &_indices[item.first_index] + item.index_count,
                   _sorted_indices.Extend(item.index_count), [first](uint16_t index) { return first + index; });
  }
  if (all_fit) {
    // Nothing was bound during the loop, so first_texture is 0 in every draw and a texture's
    // number is its slot.
    _bound = _textures;
    for (DrawPlan::Draw& draw : _draws) draw.texture_count = static_cast<uint32_t>(_bound.size());
  }
  return {_vertices, _sorted_indices, _effects, _bound, _draws, _planned_covers};
}

}  // namespace engine
