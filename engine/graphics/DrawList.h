#pragma once
#include "engine/graphics/Material.h"
#include "engine/graphics/Sprite.h"

namespace engine {

// One thing to draw: triangles over one texture.
struct DrawItem {
  std::span<const Vertex> vertices;
  std::span<const uint16_t> indices;
  const Texture* texture = nullptr;    // none: plain white
  const Material* material = nullptr;  // none: a plain Material
  // What covers what: the higher layer (see SortingLayers), then the higher order, then what was added later.
  int layer = 0;
  int32_t order = 0;
  Affine transform{};  // from the mesh's units into those of the list
  Color color{};       // multiplies the colour of every vertex
  // The box that effects run over, in the mesh's units; none: the one around the vertices. Figures of several
  // things give one for all, and draw all outlines before the rest.
  std::optional<Rect> box{};
  // The part that hides all below it, unless it is turned, faded or cut; in the mesh's units.
  Rect solid{};
  enum class Pass { Whole, Outline, Inside } pass = Pass::Whole;
};

// What the graphics card gets for all of a DrawList: one run of vertices, and a few draws over it.
struct DrawPlan {
  struct Look {
    alignas(4) uint16_t effect;  // 0, or 1 + the place in `effects`
    uint8_t slot;                // which of the draw's textures
    uint8_t flags;               // of the below
  };
  struct Vertex {
    Vec2 position, uv;
    uint32_t color;
    Look look;
  };
  enum : uint8_t { Lit = 1, Glow = 2, Flat = 4 };
  // The numbers of a material with effects, as the shader reads them: four floats a texel.
  using Effect = std::array<std::array<float, 4>, 10>;
  struct Draw {
    uint32_t first_index, index_count;
    uint32_t first_texture, texture_count;  // in `textures`
    bool multiply, effects, lit;
    std::optional<Rect> clip;
    float depth;  // 0 is in front of all covers
  };
  // Draws that are deeper need not be painted there: something in front will hide them.
  struct Cover {
    Rect pixels;
    float depth;
  };
  std::span<const Vertex> vertices;
  std::span<const uint32_t> indices;
  std::span<const Effect> effects;
  std::span<const Texture* const> textures;
  std::span<const Draw> draws;
  std::span<const Cover> covers;  // from the deepest to the front
};

// Items one after the other that are written once, right after room was made for them.
template <class T>
class Run {
 public:
  void Clear() { _size = 0; }
  size_t Size() const { return _size; }
  T& operator[](size_t index) { return _items[index]; }
  operator std::span<const T>() const { return {_items.get(), _size}; }
  // Room for more, not yet filled.
  T* Extend(size_t count) {
    if (_size + count > _capacity) Grow(_size + count);
    _size += count;
    return &_items[_size - count];
  }

 private:
  void Grow(size_t least) {
    _capacity = std::max(least, _capacity * 2);
    auto larger = std::make_unique_for_overwrite<T[]>(_capacity);
    std::copy_n(_items.get(), _size, larger.get());
    _items = std::move(larger);
  }
  std::unique_ptr<T[]> _items;
  size_t _size = 0, _capacity = 0;
};

// What one camera or the UI shows in one frame. Renderers add their triangles afresh each frame, older
// renderers first. Vertices and materials are copied at once; only the textures must live until the frame is
// drawn.
class DrawList {
 public:
  void Clear();
  void Add(const DrawItem& item);
  // Until the matching PopClip, only what is inside `area` (in the units of the list) and all clips around it
  // shows.
  void PushClip(const Rect& area);
  void PopClip();
  // What is added until the matching EndGroup keeps its order among itself, and stands together at this place
  // of the default layer; `tint` multiplies all its colours.
  void BeginGroup(const Color& tint);
  void EndGroup();

  // Something that is drawn after this whole list hides what lies in `area`.
  void Cover(const Rect& area) { _covers.push_back(area); }
  // Where this list hides all that was drawn before it.
  std::span<const Rect> Solids() const { return _solids; }

  // Sorts and joins all that was added. Valid until the list is changed; a draw uses at most `slots`
  // textures. What is hidden is left out if it is known where the list is drawn: `to_pixels` leads into a
  // picture of that size.
  DrawPlan Plan(int slots, const Affine& to_pixels = {}, Vec2 size = {});

 private:
  struct Item {
    uint64_t key;  // layer, then order
    uint32_t first_vertex, vertex_count, first_index, index_count;
    uint32_t texture;
    // What one draw has in common.
    struct Kind {
      uint16_t clip;
      bool multiply, effects;
      friend bool operator==(const Kind&, const Kind&) = default;
    } kind;
    bool lit;
    uint16_t solid;  // 0, or 1 + the place in `_solids`
  };
  struct Entry {
    uint64_t key;
    uint32_t item;
  };
  // A cover, and how many entries it does not hide: its own, and all in front of it.
  struct Hiding {
    Rect pixels;
    size_t in_front;
  };
  struct Group {
    size_t first_item;
    Color tint;
  };
  uint32_t NumberOf(const Texture* texture);
  uint32_t FindNumber(const Texture* texture);
  uint16_t AddEffect(const Material& material, const DrawItem& item);
  void AddOutline(const DrawItem& item, const Color& tint, DrawPlan::Look look, uint32_t texture);
  void Copy(const DrawItem& item, const Affine& place, uint32_t color, DrawPlan::Look look, uint32_t texture);
  uint16_t Clip() const { return _clip_stack.empty() ? uint16_t{0} : _clip_stack.back(); }
  uint16_t AddSolid(const DrawItem& item, const Color& tint);
  void Sort();
  void LeaveOutHidden(const Affine& to_pixels, const Rect& picture);
  Rect BoxOf(const Item& item) const;
  bool IsHidden(const Rect& pixels) const;
  void BeginDraw(const Item& item, float depth);
  bool PutIntoSlot(const Item& item, uint32_t slots);
  void SetSlot(const Item& item, uint32_t slot);

  Run<DrawPlan::Vertex> _vertices;
  Run<uint16_t> _indices;  // each item's count from its own first vertex
  Run<uint32_t> _sorted_indices;
  std::vector<DrawPlan::Effect> _effects;
  std::vector<Item> _items;
  std::vector<Entry> _entries, _spare;
  std::vector<Rect> _clips;  // by number; 0 is none
  std::vector<uint16_t> _clip_stack;
  std::vector<Group> _groups;
  std::vector<const Texture*> _textures;  // by number
  std::array<uint32_t, 64> _recent{};     // numbers of textures lately used, by the low bits of their ids
  std::vector<const Texture*> _bound;
  std::vector<DrawPlan::Draw> _draws;
  std::vector<Rect> _solids, _covers;
  std::vector<Hiding> _hiding;  // from the front to the deepest
  std::vector<DrawPlan::Cover> _planned_covers;
};

// The sorting layers by name, lowest first. The game names them once at start; "Default" is 0 and always
// there.
class SortingLayers {
 public:
  // The names above "Default", from the lowest to the highest.
  static void Set(std::vector<std::string> names);
  // The layer's place; an unknown name is logged and gives 0.
  static int Find(std::string_view name);
  static std::string_view Name(int layer);
};

}  // namespace engine
