/*
 * Draws a DrawList as a View sees it, onto the screen or into a texture, with OpenGL ES. Draw has
 * the list planned, brings waiting pictures to the card, fills the map of lights if a draw needs
 * it, and then draws the plan, by way of a surface of its own if the view wants blocks. Colours on
 * the card are multiplied by their opacity; Read divides them again for textures. Copies are found
 * by texture id and forgotten after a Draw once their owner is gone. All steps share OpenGL's
 * state, so their order matters.
 */
#include "engine/graphics/Painter.h"

#include "engine/core/Log.h"
#include "engine/graphics/Gl.h"
#include "engine/graphics/Shaders.h"
#include "engine/graphics/Texture.h"

namespace engine {

using namespace gl;

namespace {

// How many RGBA texels an effect takes in the effects texture. Head tells the shaders this number
// and the next, so both sides agree on the layout.
constexpr int kEffectTexels = static_cast<int>(std::tuple_size_v<DrawPlan::Effect>);
constexpr int kEffectsARow = 64;
constexpr GLint kEffectsUnit = 0, kLightsUnit = 1, kFirstUnit = 2;  // places of textures on the card

bool IsSoftwareRenderer() {
  const auto text = [](GLenum what) { return std::string_view(reinterpret_cast<const char*>(glGetString(what))); };
  // The version counts too: ListHead then writes "#version 320 es", while version 300 would not
  // let a variable pick from an array of samplers.
  return text(GL_RENDERER).find("llvmpipe") != std::string_view::npos &&
         text(GL_VERSION).find("ES 3.2") != std::string_view::npos;
}

// Where the textures of a draw stand, from kFirstUnit on. The software renderer compiles a program anew for each new
// mixture of textures whose sides are and are not powers of two. So there each of these kinds has places of its own, and
// the mixture is always the same.
struct Places {
  int kinds, slots;  // of each kind

  // Four kinds of 7 take 28 places, units 2 to 29. Otherwise 8 places take units 2 to 9, within
  // the 16 that OpenGL ES 3.0 promises a fragment shader.
  static Places ForThisCard() { return IsSoftwareRenderer() ? Places{4, 7} : Places{1, 8}; }
  int Count() const { return kinds * slots; }
  int KindOf(const Texture& texture) const {
    const auto is_power = [](int side) { return std::has_single_bit(static_cast<uint32_t>(std::max(1, side))); };
    // The first bit is for the width, the second for the height: 512 by 300 is kind 1, 300 by 512
    // is kind 2, and 512 by 512 is kind 3.
    return kinds == 1 ? 0 : is_power(texture.Width()) + 2 * is_power(texture.Height());
  }
};

struct Pixels {
  int x, y, width, height;
};

// What the card keeps of a texture.
struct Copy {
  TextureName pixels;
  FramebufferName target;  // once it is drawn into, or read
  // Weak, so that the copy does not keep its texture alive; ForgetUnused goes by it.
  std::weak_ptr<const Texture> owner;

  // Only the call that makes the framebuffer leaves it bound, so callers bind the result
  // themselves.
  GLuint Target() {
    if (!target) target = MakeFramebuffer(pixels);
    return target;
  }
};

// Filtering needs colours multiplied by their opacity, else edges take on the colour of clear pixels.
void Premultiply(std::vector<uint8_t>& pixels) {
  for (size_t i = 0; i < pixels.size(); i += 4) {
    const uint32_t opacity = pixels[i + 3];
    // Adding 127 rounds to the nearest: 200 at opacity 128 gives 25727 / 255 = 100.
    for (size_t c = 0; c < 3; ++c) pixels[i + c] = static_cast<uint8_t>((pixels[i + c] * opacity + 127) / 255);
  }
}

// The way back, and there again, gives the same.
void Divide(std::vector<uint8_t>& pixels) {
  for (size_t i = 0; i < pixels.size(); i += 4) {
    const uint32_t opacity = pixels[i + 3];
    // At 0 there is nothing to divide by, and at 255 nothing would change.
    if (opacity == 0 || opacity == 255) continue;
    // 100 at opacity 128 comes back as 199 instead of 200, but Premultiply makes 100 of that too.
    // A colour above its opacity, such as 100 at 50, would give 510 and not fit a byte, hence the
    // limit.
    for (size_t c = 0; c < 3; ++c)
      pixels[i + c] = static_cast<uint8_t>(std::min(255u, (pixels[i + c] * 255u + opacity / 2) / opacity));
  }
}

std::string Head(bool newest = false) {
  // GLSL wants the version before everything else, so this has to begin the shader's text.
  return std::string(newest ? "#version 320 es\n" : "#version 300 es\n") +
         "precision highp float;\nprecision highp int;\n#define LIGHT_SCALE 2.0\n#define EFFECT_TEXELS " +
         std::to_string(kEffectTexels) + "\n#define EFFECTS_A_ROW " + std::to_string(kEffectsARow) + "\n";
}

// The software renderer runs every branch of a shader, so there the texture is picked by its number. Cards
// may run several triangles in step, for which only branches are right.
std::string ListHead(bool lit, bool effects) {
  const bool picks = IsSoftwareRenderer();
  const Places places = Places::ForThisCard();
  std::string head = Head(picks) + "#define SLOTS " + std::to_string(places.slots) + "\n";
  if (lit) head += "#define LIT\n";
  if (effects) head += "#define EFFECTS\n";
  head += "uniform sampler2D textures[" + std::to_string(places.Count()) + "];\nvec4 Texel(int slot, vec2 at) {\n";
  // Writes one branch for each slot, with constant numbers as version 300 demands. When the
  // texture is picked by its number, none are written.
  for (int slot = 0; slot < places.slots && !picks; ++slot) {
    const std::string number = std::to_string(slot);
    head += "  if (slot == " + number + ") return texture(textures[" + number + "], at);\n";
  }
  return head + (picks ? "  return texture(textures[slot], at);\n}\n" : "  return vec4(0);\n}\n");
}

void SetCamera(const Program& program, const Affine& to_clip) {
  // glUniform works on the program in use, so Use() must come first.
  glUniform4f(program["turn"], to_clip.a, to_clip.b, to_clip.c, to_clip.d);
  glUniform2f(program["move"], to_clip.tx, to_clip.ty);
}

// How bright lit things are where no light falls, as exact as the map of lights says it; none if a light is seen.
std::optional<Color> OnlyShade(const View& view) {
  const auto is_seen = [&](const LightSpot& spot) {
    // Tests the square around the light's circle, so a light just past a corner of the view may
    // still count as seen.
    const Rect around = Rect::Around(spot.position, Vec2{2, 2} * spot.range);
    return spot.intensity * spot.color.a > 0 && view.to_clip.ApplyBox(around).Overlaps({-1, -1, 2, 2});
  };
  if (std::ranges::any_of(view.lights, is_seen)) return {};
  // The map holds half the brightness in 10 bits. 1 becomes 512 / 1023 * 2, about 1.001, and
  // anything above 2 becomes 2. Without the same rounding, lit things would change slightly when a
  // light comes into view.
  const auto exact = [](float value) { return std::round(std::clamp(value / 2, 0.0f, 1.0f) * 1023) / 1023 * 2; };
  return Color{exact(view.ambient.r), exact(view.ambient.g), exact(view.ambient.b), 1};
}

}  // namespace

// Everything the painter owns on the card. The members already call OpenGL as they are made, and
// again when they go, so a context must be current both times.
struct Painter::Parts {
  // Plain, lit, with effects (which may be lit).
  std::array<Program, 3> list{Program(ListHead(false, false), shaders::kListVertex, shaders::kListFragment),
                              Program(ListHead(true, false), shaders::kListVertex, shaders::kListFragment),
                              Program(ListHead(true, true), shaders::kListVertex, shaders::kListFragment)};
  Program light{Head(), shaders::kLightVertex, shaders::kLightFragment};
  Program blocks{Head(), shaders::kBlocksVertex, shaders::kBlocksFragment};
  // `corners` has no attributes: lights and blocks are drawn as strips of four vertices without
  // any buffer.
  VertexArrayName corners = MakeVertexArray(), triangles = MakeVertexArray();
  BufferName vertices = MakeBuffer(), indices = MakeBuffer();
  // Holds numbers, not a picture: mixing neighbouring texels would mix unrelated values.
  TextureName effects = MakeTexture(GL_NEAREST, GL_NEAREST);
  // How many rows the effects texture has room for; it only grows.
  int effect_rows = 0;
  const Places places = Places::ForThisCard();
  // They fill the places that a draw leaves free and stand in for a missing texture.
  std::vector<TextureName> white;  // one of each kind
  Surface light_map, scene;
  std::unordered_map<uint64_t, Copy> copies;
  int width = 1, height = 1;
  bool has_rehearsed = false;

  Parts();
  Copy& CopyOf(const Texture& texture);
  void MakeCopy(const Texture& texture, Copy& copy);
  void UploadEffects(std::span<const DrawPlan::Effect> effects);
  void DrawLights(const View& view, const Affine& to_clip, Pixels area);
  void Bind(int place, GLuint texture) const;
  void BindWhite() const;
  void Rehearse(Pixels area);
  void DrawCovers(std::span<const DrawPlan::Cover> covers, Pixels area);
  void DrawPlanned(const DrawPlan& plan, const Affine& to_clip, Pixels area, const std::optional<Color>& shade);
  void ForgetUnused();
};

Painter::Parts::Parts() {
  for (int kind = 0; kind < places.kinds; ++kind) {
    // 1 is a power of two and 3 is not, so each white texture is of its own kind: kind 2 is 3 wide
    // and 1 high, as KindOf would have it.
    const int across = kind & 1 ? 1 : 3, up = kind & 2 ? 1 : 3;
    const std::vector<uint8_t> pixels(3 * 3 * 4, 255);
    white.push_back(MakeTexture(GL_LINEAR, GL_LINEAR));
    glTexStorage2D(GL_TEXTURE_2D, 1, GL_RGBA8, across, up);
    glTexSubImage2D(GL_TEXTURE_2D, 0, 0, 0, across, up, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
  }
  // One blank effect gives the texture storage, even if the first plans have no effects.
  UploadEffects(std::array<DrawPlan::Effect, 1>{});

  glBindVertexArray(triangles);
  glBindBuffer(GL_ARRAY_BUFFER, vertices);
  // The vertex array remembers this binding, but not that of GL_ARRAY_BUFFER, which is therefore
  // bound again before each upload.
  glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indices);
  using Vertex = DrawPlan::Vertex;
  const auto place = [](size_t offset) { return reinterpret_cast<const void*>(offset); };
  glVertexAttribPointer(0, 2, GL_FLOAT, GL_FALSE, sizeof(Vertex), place(offsetof(Vertex, position)));
  glVertexAttribPointer(1, 2, GL_FLOAT, GL_FALSE, sizeof(Vertex), place(offsetof(Vertex, uv)));
  glVertexAttribPointer(2, 4, GL_UNSIGNED_BYTE, GL_TRUE, sizeof(Vertex), place(offsetof(Vertex, color)));
  glVertexAttribIPointer(3, 2, GL_UNSIGNED_SHORT, sizeof(Vertex), place(offsetof(Vertex, look)));
  for (GLuint attribute = 0; attribute < 4; ++attribute) glEnableVertexAttribArray(attribute);

  // A program remembers which unit each sampler reads, so once is enough.
  for (const Program& program : list) {
    program.Use();
    for (int place = 0; place < places.Count(); ++place)
      glUniform1i(program[("textures[" + std::to_string(place) + "]").c_str()], kFirstUnit + place);
    glUniform1i(program["effects"], kEffectsUnit);
    glUniform1i(program["lights"], kLightsUnit);
  }
}

// Takes what has been written to the texture since the last time.
Copy& Painter::Parts::CopyOf(const Texture& texture) {
  Copy& copy = copies[texture.id];
  if (copy.pixels && texture.waiting.empty()) return copy;
  // Works on the first unit for draws, which BindWhite and Bind fill again before anything is
  // drawn.
  glActiveTexture(GL_TEXTURE0 + kFirstUnit);
  if (!copy.pixels) MakeCopy(texture, copy);
  glBindTexture(GL_TEXTURE_2D, copy.pixels);
  // Taken in order, as a later picture may cover an earlier one. The exchange leaves the texture
  // with nothing waiting, so nothing is uploaded twice.
  for (auto& [x, y, picture] : std::exchange(texture.waiting, {})) {
    Premultiply(picture.pixels);
    glTexSubImage2D(GL_TEXTURE_2D, 0, x, y, picture.width, picture.height, GL_RGBA, GL_UNSIGNED_BYTE,
                    picture.pixels.data());
  }
  return copy;
}

void Painter::Parts::MakeCopy(const Texture& texture, Copy& copy) {
  const GLint filter = texture.smooth ? GL_LINEAR : GL_NEAREST;
  const int across = std::max(1, texture.Width()), down = std::max(1, texture.Height());
  // The texture must be held by a shared_ptr: otherwise there is no owner, and the next
  // ForgetUnused drops the copy.
  copy.owner = texture.weak_from_this();
  copy.pixels = MakeTexture(filter, filter);
  glTexStorage2D(GL_TEXTURE_2D, 1, GL_RGBA8, across, down);
  // A first picture of the full size will overwrite everything, which spares the clearing.
  const bool is_filled = !texture.waiting.empty() && texture.waiting.front().picture.width == across &&
                         texture.waiting.front().picture.height == down;
  if (is_filled) return;
  // New storage holds undefined pixels, so what no picture covers must be cleared. The scissor
  // would limit that.
  glBindFramebuffer(GL_FRAMEBUFFER, copy.Target());
  glDisable(GL_SCISSOR_TEST);
  glClearColor(0, 0, 0, 0);
  glClear(GL_COLOR_BUFFER_BIT);
}

void Painter::Parts::UploadEffects(std::span<const DrawPlan::Effect> all) {
  glActiveTexture(GL_TEXTURE0 + kEffectsUnit);
  glBindTexture(GL_TEXTURE_2D, effects);
  // Returns only after binding, because the shaders' sampler needs its texture even without new
  // effects.
  if (all.empty()) return;
  // Always a power of two, again so that nothing is compiled anew.
  const int rows = static_cast<int>(std::bit_ceil((all.size() + kEffectsARow - 1) / kEffectsARow));
  constexpr int kWidth = kEffectsARow * kEffectTexels;
  if (rows > effect_rows) {
    effect_rows = rows;
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA32F, kWidth, rows, 0, GL_RGBA, GL_FLOAT, nullptr);
  }
  const int whole = static_cast<int>(all.size()) / kEffectsARow, rest = static_cast<int>(all.size()) % kEffectsARow;
  if (whole) glTexSubImage2D(GL_TEXTURE_2D, 0, 0, 0, kWidth, whole, GL_RGBA, GL_FLOAT, all.data());
  // The last row goes by itself, since reading a whole one would run past the end of the effects.
  if (rest)
    glTexSubImage2D(GL_TEXTURE_2D, 0, 0, whole, rest * kEffectTexels, 1, GL_RGBA, GL_FLOAT,
                    &all[static_cast<size_t>(whole) * kEffectsARow]);
}

// Light is soft, so a map of a quarter of the size is enough.
void Painter::Parts::DrawLights(const View& view, const Affine& to_clip, Pixels area) {
  light_map.Fit(std::max(1, area.width / 4), std::max(1, area.height / 4), GL_RGB10_A2, true);
  glBindFramebuffer(GL_FRAMEBUFFER, light_map.framebuffer);
  glViewport(0, 0, light_map.width, light_map.height);
  // Halved, so that brightness up to 2 fits into a map that ends at 1. The lights are then added
  // on top.
  glClearColor(view.ambient.r / 2, view.ambient.g / 2, view.ambient.b / 2, 1);
  glClear(GL_COLOR_BUFFER_BIT);
  glBlendFunc(GL_ONE, GL_ONE);
  glBindVertexArray(corners);
  light.Use();
  SetCamera(light, to_clip);
  for (const LightSpot& spot : view.lights) {
    const float strength = spot.intensity * spot.color.a;
    // A range of 0 would also be divided by below.
    if (strength <= 0 || spot.range <= 0) continue;
    // Both in radians, the cone halved: 90 degrees give 0.785, which is 45 degrees to each side.
    const float turn = spot.direction * 0.017453292f, half = std::clamp(spot.cone, 0.0f, 360.0f) * 0.0087266462f;
    const bool all_around = spot.cone >= 360;
    glUniform4f(light["circle"], spot.position.x, spot.position.y, spot.range, spot.height / spot.range);
    glUniform3f(light["color"], spot.color.r * strength, spot.color.g * strength, spot.color.b * strength);
    const bool is_above = spot.height > 0;
    glUniform3f(light["axis"], is_above ? 0 : std::cos(turn), is_above ? 0 : std::sin(turn), is_above ? 1 : 0);
    // The cosines at 60% of the half cone and at its rim: for 90 degrees about 0.89 and 0.71. No
    // cosine is as low as -2 or -3, so all around every direction lies within both.
    glUniform2f(light["edges"], all_around ? -2 : std::cos(half * 0.6f), all_around ? -3 : std::cos(half));
    glDrawArrays(GL_TRIANGLE_STRIP, 0, 4);
  }
}

void Painter::Parts::Bind(int place, GLuint texture) const {
  glActiveTexture(GL_TEXTURE0 + static_cast<GLenum>(kFirstUnit + place));
  glBindTexture(GL_TEXTURE_2D, texture);
}

void Painter::Parts::BindWhite() const {
  // Places are grouped by kind: with 7 slots, place 15 belongs to kind 2.
  for (int place = 0; place < places.Count(); ++place) Bind(place, white[static_cast<size_t>(place / places.slots)]);
}

// A program is compiled when something is first drawn with it, and no fight can wait for that. So nothing is drawn with
// each of them beforehand.
void Painter::Parts::Rehearse(Pixels area) {
  const DrawPlan::Cover corner{{0, 0, 1, 1}, 1};
  DrawCovers({&corner, 1}, area);
  // Three equal corners make a triangle without area, so no pixel changes.
  const std::array<DrawPlan::Vertex, 3> nothing{};
  glBindVertexArray(triangles);
  glBindBuffer(GL_ARRAY_BUFFER, vertices);
  glBufferData(GL_ARRAY_BUFFER, sizeof(nothing), nothing.data(), GL_STREAM_DRAW);
  glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
  for (const Program& program : list) {
    program.Use();
    glDrawArrays(GL_TRIANGLES, 0, 3);
  }
}

// Depths only spare pixels that something hides later: nothing is sorted by them, and only the screen has them.
void Painter::Parts::DrawCovers(std::span<const DrawPlan::Cover> covers, Pixels area) {
  glEnable(GL_DEPTH_TEST);
  // Clearing obeys the depth mask, which an earlier call has left off.
  glDepthMask(GL_TRUE);
  glScissor(area.x, area.y, area.width, area.height);
  glClearDepthf(1);
  glClear(GL_DEPTH_BUFFER_BIT);
  for (const auto& [pixels, depth] : covers) {
    // Clearing within a scissor writes the depth of a rectangle without drawing it. Where covers
    // overlap, the later one counts.
    glScissor(area.x + static_cast<int>(pixels.x), area.y + static_cast<int>(pixels.y), static_cast<int>(pixels.width),
              static_cast<int>(pixels.height));
    glClearDepthf(depth);
    glClear(GL_DEPTH_BUFFER_BIT);
  }
  // From here on draws are tested against the covers but leave no depth themselves.
  glDepthMask(GL_FALSE);
}

// `shade` is how bright lit things are if that is the same everywhere.
void Painter::Parts::DrawPlanned(const DrawPlan& plan, const Affine& to_clip, Pixels area,
                                 const std::optional<Color>& shade) {
  glBindVertexArray(triangles);
  glBindBuffer(GL_ARRAY_BUFFER, vertices);
  glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(plan.vertices.size_bytes()), plan.vertices.data(),
               GL_STREAM_DRAW);
  glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(plan.indices.size_bytes()), plan.indices.data(),
               GL_STREAM_DRAW);
  const Program* current = nullptr;
  for (const DrawPlan::Draw& draw : plan.draws) {
    // With the same shade everywhere, lit draws without effects go with the plain program and need
    // no map of lights.
    const Program& program = list[draw.effects ? 2 : draw.lit && !shade ? 1 : 0];
    if (&program != current) {
      program.Use();
      SetCamera(program, to_clip);
      // OpenGL ignores uniforms that a program does not have, so this may be set for each of them.
      if (shade) glUniform3f(program["shade"], shade->r, shade->g, shade->b);
      current = &program;
    }
    GLint kinds = 0;
    for (int slot = 0; slot < static_cast<int>(draw.texture_count); ++slot) {
      const Texture* texture = plan.textures[draw.first_texture + static_cast<size_t>(slot)];
      const int kind = texture ? places.KindOf(*texture) : 0;
      // Slot 3 with kind 2 goes to place 2 * 7 + 3 = 17 on the software renderer. Draw must have
      // called CopyOf for the texture before, or at() throws.
      Bind(kind * places.slots + slot, texture ? copies.at(texture->id).pixels : white[static_cast<size_t>(kind)]);
      // Two bits for each slot tell the shader the kind: kind 2 in slot 3 adds 128. With a single
      // kind this stays 0.
      kinds |= kind << 2 * slot;
    }
    glUniform1i(program["kinds"], kinds);
    if (draw.clip) {
      // Drawing into a texture turns the y axis over, so either corner may be the lower one.
      const Vec2 a = to_clip.Apply(draw.clip->Min()), b = to_clip.Apply(draw.clip->Max());
      const auto pixel = [](float at, int start, int size) {
        // Clamping keeps the scissor within the area: in one that starts at 100 and is 400 wide, 0
        // gives 300 and anything beyond 1 gives 500.
        return start + static_cast<int>(std::lround((std::clamp(at, -1.0f, 1.0f) + 1) / 2 * static_cast<float>(size)));
      };
      const int left = pixel(std::min(a.x, b.x), area.x, area.width),
                right = pixel(std::max(a.x, b.x), area.x, area.width);
      const int low = pixel(std::min(a.y, b.y), area.y, area.height),
                high = pixel(std::max(a.y, b.y), area.y, area.height);
      glScissor(left, low, right - left, high - low);
    } else {
      glScissor(area.x, area.y, area.width, area.height);
    }
    // Gives the whole draw a single depth, whatever its vertices say.
    glDepthRangef(draw.depth, draw.depth);
    // Multiplying gives below * (colour + 1 - opacity): a colour of 0.25 at opacity 0.5 leaves
    // 0.75 of it, and a fully clear pixel changes nothing.
    glBlendFunc(draw.multiply ? GL_DST_COLOR : GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    glDrawElements(GL_TRIANGLES, static_cast<GLsizei>(draw.index_count), GL_UNSIGNED_INT,
                   reinterpret_cast<const void*>(size_t{draw.first_index} * sizeof(uint32_t)));
  }
}

void Painter::Parts::ForgetUnused() {
  std::erase_if(copies, [](const auto& entry) { return entry.second.owner.expired(); });
}

Painter::Painter() : _parts(std::make_unique<Parts>()) {}

Painter::~Painter() {
  // Textures that live on get their pixels back as one waiting picture, which the next painter can
  // upload like any other.
  for (const auto& [id, copy] : _parts->copies)
    if (const auto texture = copy.owner.lock()) texture->waiting = {{0, 0, Read(texture.get())}};
}

void Painter::Resize(int width, int height) {
  // Draw and Read can thus count on a screen of at least one pixel.
  _parts->width = std::max(1, width);
  _parts->height = std::max(1, height);
}

void Painter::Draw(DrawList& list, const View& view) {
  Parts& parts = *_parts;
  const Texture* target = view.target;
  const auto width = static_cast<float>(target ? target->Width() : parts.width);
  const auto height = static_cast<float>(target ? target->Height() : parts.height);
  Pixels area{static_cast<int>(std::lround(view.viewport.x * width)),
              static_cast<int>(std::lround(view.viewport.y * height)), 0, 0};
  // Rounds the edges, not the size, so neighbouring views meet: halves of 101 pixels become 51 and
  // 50.
  area.width = static_cast<int>(std::lround(view.viewport.Right() * width)) - area.x;
  area.height = static_cast<int>(std::lround(view.viewport.Top() * height)) - area.y;
  if (area.width <= 0 || area.height <= 0) return;
  Affine to_clip = view.to_clip;
  if (target) {  // the first row of a texture is its top one
    to_clip = Affine{1, 0, 0, -1, 0, 0} * to_clip;
    // Counts from the top row now: a viewport over the lowest quarter of 100 rows starts at 75.
    area.y = target->Height() - area.y - area.height;
  }
  // The plan is made in pixels of the area: the matrix below takes -1..1 to 0..size.
  const Vec2 size{static_cast<float>(area.width), static_cast<float>(area.height)};
  const DrawPlan plan =
      list.Plan(parts.places.slots, Affine{size.x / 2, 0, 0, size.y / 2, size.x / 2, size.y / 2} * to_clip, size);
  // Before all drawing, as a new copy is bound while it is made.
  for (const Texture* texture : plan.textures)
    if (texture) parts.CopyOf(*texture);
  // Framebuffer 0 is the screen.
  const GLuint output = target ? parts.CopyOf(*target).Target() : 0;

  glEnable(GL_BLEND);
  // The map of lights is cleared and drawn whole, so neither test may be left on from before.
  glDisable(GL_DEPTH_TEST);
  glDisable(GL_SCISSOR_TEST);
  // The exchange comes last, so a view into a texture or with blocks does not use up the one
  // rehearsal.
  const bool rehearses = !target && view.block < 2 && !std::exchange(parts.has_rehearsed, true);
  const LightSpot far_off{.position = {1e6f, 1e6f}};
  if (rehearses) parts.DrawLights({.lights = {&far_off, 1}}, to_clip, area);
  const std::optional<Color> shade = OnlyShade(view);
  // The program with effects is always built with LIT, so a lit draw with effects needs the map
  // even when the shade is the same everywhere.
  const auto needs_lights = [&](const DrawPlan::Draw& draw) { return draw.lit && (draw.effects || !shade); };
  if (std::ranges::any_of(plan.draws, needs_lights)) parts.DrawLights(view, to_clip, area);
  const Pixels shown = area;
  const bool coarse = view.block >= 2;
  if (coarse) {
    parts.scene.Fit(area.width, area.height, GL_RGBA8, true, true);
    // The surface is only as large as the area, so drawing starts at its corner; `shown` remembers
    // where the result goes.
    area.x = area.y = 0;
  }
  glBindFramebuffer(GL_FRAMEBUFFER, coarse ? GLuint{parts.scene.framebuffer} : output);
  glViewport(area.x, area.y, area.width, area.height);
  glEnable(GL_SCISSOR_TEST);
  glScissor(area.x, area.y, area.width, area.height);
  // The surface still holds its last picture, so it is cleared even if the view does not ask for
  // it. Other views without a colour draw over what is there.
  if (view.clear || coarse) {
    const Color color = view.clear.value_or(Color{0, 0, 0, 0});
    glClearColor(color.r * color.a, color.g * color.a, color.b * color.a, color.a);
    glClear(GL_COLOR_BUFFER_BIT);
  }
  // Last of all: a surface that was made above has taken the place of another texture.
  parts.UploadEffects(plan.effects);
  glActiveTexture(GL_TEXTURE0 + kLightsUnit);
  glBindTexture(GL_TEXTURE_2D, parts.light_map.texture);
  // A place could still hold the texture that is drawn into now, and reading it at the same time
  // is undefined.
  parts.BindWhite();
  if (rehearses) parts.Rehearse(area);
  if (!target && !coarse) parts.DrawCovers(plan.covers, area);
  parts.DrawPlanned(plan, to_clip, area, shade);
  glDisable(GL_DEPTH_TEST);
  if (coarse) {
    glActiveTexture(GL_TEXTURE0);
    glBindTexture(GL_TEXTURE_2D, parts.scene.texture);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR_MIPMAP_LINEAR);
    // The smaller copies come from what was just drawn, so they are made after it and before the
    // blocks read them.
    glGenerateMipmap(GL_TEXTURE_2D);
    glBindFramebuffer(GL_FRAMEBUFFER, output);
    glViewport(shown.x, shown.y, shown.width, shown.height);
    glScissor(shown.x, shown.y, shown.width, shown.height);
    // The surface kept its opacity, so the output still shows where nothing was drawn.
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    parts.blocks.Use();
    glUniform1i(parts.blocks["scene"], 0);
    glUniform2f(parts.blocks["size"], static_cast<float>(shown.width), static_cast<float>(shown.height));
    glUniform1f(parts.blocks["block"], view.block);
    glBindVertexArray(parts.corners);
    glDrawArrays(GL_TRIANGLE_STRIP, 0, 4);
  }
  // Only now, as the draws above look their copies up.
  parts.ForgetUnused();
}

// Uploads ahead of time, so that the next Draw finds nothing waiting.
void Painter::Take(const Texture& texture) { _parts->CopyOf(texture); }

Picture Painter::Read(const Texture* texture) {
  // None means the screen. CopyOf first uploads what is still waiting, so the result is up to
  // date.
  const GLuint source = texture ? _parts->CopyOf(*texture).Target() : 0;
  Picture picture{texture ? texture->Width() : _parts->width, texture ? texture->Height() : _parts->height, {}};
  const size_t row = static_cast<size_t>(picture.width) * 4;
  picture.pixels.resize(row * static_cast<size_t>(picture.height));
  glBindFramebuffer(GL_FRAMEBUFFER, source);
  glReadPixels(0, 0, picture.width, picture.height, GL_RGBA, GL_UNSIGNED_BYTE, picture.pixels.data());
  // Textures already have their top row first, so only the colours need the way back.
  if (texture) {
    Divide(picture.pixels);
    return picture;
  }
  for (size_t i = 3; i < picture.pixels.size(); i += 4) picture.pixels[i] = 255;
  // OpenGL reads the screen from the bottom up, so rows trade places until they meet; a middle one
  // stays.
  for (size_t top = 0, low = static_cast<size_t>(picture.height) - 1; top < low; ++top, --low)
    std::swap_ranges(&picture.pixels[top * row], &picture.pixels[top * row] + row, &picture.pixels[low * row]);
  return picture;
}

}  // namespace engine
