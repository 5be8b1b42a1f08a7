#pragma once

namespace engine {

struct Vec2 {
  float x = 0, y = 0;

  friend constexpr Vec2 operator+(Vec2 a, Vec2 b) { return {a.x + b.x, a.y + b.y}; }
  friend constexpr Vec2 operator-(Vec2 a, Vec2 b) { return {a.x - b.x, a.y - b.y}; }
  friend constexpr Vec2 operator-(Vec2 a) { return {-a.x, -a.y}; }
  friend constexpr Vec2 operator*(Vec2 a, float s) { return {a.x * s, a.y * s}; }
  friend constexpr Vec2 operator*(Vec2 a, Vec2 b) { return {a.x * b.x, a.y * b.y}; }
  friend constexpr Vec2 operator/(Vec2 a, float s) { return {a.x / s, a.y / s}; }
  constexpr Vec2& operator+=(Vec2 b) { return *this = *this + b; }
  constexpr Vec2& operator-=(Vec2 b) { return *this = *this - b; }
  friend constexpr bool operator==(Vec2, Vec2) = default;
  float Length() const { return std::sqrt(x * x + y * y); }
};

// A place, size or rotation in the world. z is depth: it is kept and moved, but never decides what covers what.
struct Vec3 {
  float x = 0, y = 0, z = 0;

  constexpr Vec3() = default;
  constexpr Vec3(float x, float y, float z = 0) : x(x), y(y), z(z) {}
  constexpr Vec3(Vec2 v, float z = 0) : x(v.x), y(v.y), z(z) {}
  constexpr Vec2 xy() const { return {x, y}; }

  friend constexpr Vec3 operator+(Vec3 a, Vec3 b) { return {a.x + b.x, a.y + b.y, a.z + b.z}; }
  friend constexpr Vec3 operator-(Vec3 a, Vec3 b) { return {a.x - b.x, a.y - b.y, a.z - b.z}; }
  friend constexpr Vec3 operator*(Vec3 a, float s) { return {a.x * s, a.y * s, a.z * s}; }
  constexpr Vec3& operator+=(Vec3 b) { return *this = *this + b; }
  friend constexpr bool operator==(Vec3, Vec3) = default;
  float Length() const { return std::sqrt(x * x + y * y + z * z); }
};

// Red, green, blue and opacity, each 0 to 1; not premultiplied.
struct Color {
  float r = 1, g = 1, b = 1, a = 1;

  friend constexpr Color operator*(Color c, Color d) { return {c.r * d.r, c.g * d.g, c.b * d.b, c.a * d.a}; }
  friend constexpr bool operator==(Color, Color) = default;
  constexpr Color WithAlpha(float alpha) const { return {r, g, b, alpha}; }
  // The bytes r, g, b, a in memory order, as vertices carry them.
  constexpr uint32_t Packed() const {
    auto byte = [](float v) { return static_cast<uint32_t>((v > 0 ? (v < 1 ? v : 1.0f) : 0.0f) * 255.0f + 0.5f); };
    return byte(r) | byte(g) << 8 | byte(b) << 16 | byte(a) << 24;
  }
  // From 0xRRGGBB.
  static constexpr Color Hex(uint32_t rgb, float alpha = 1) {
    return {static_cast<float>(rgb >> 16 & 255) / 255, static_cast<float>(rgb >> 8 & 255) / 255,
            static_cast<float>(rgb & 255) / 255, alpha};
  }
};

// A box by its lower left corner (y grows upwards, in the world and in the UI) and its size.
struct Rect {
  float x = 0, y = 0, width = 0, height = 0;

  static constexpr Rect Around(Vec2 center, Vec2 size) {
    return {center.x - size.x / 2, center.y - size.y / 2, size.x, size.y};
  }
  constexpr float Right() const { return x + width; }
  constexpr float Top() const { return y + height; }
  constexpr Vec2 Min() const { return {x, y}; }
  constexpr Vec2 Max() const { return {x + width, y + height}; }
  constexpr Vec2 Size() const { return {width, height}; }
  constexpr Vec2 Center() const { return {x + width / 2, y + height / 2}; }
  constexpr bool Contains(Vec2 p) const { return p.x >= x && p.y >= y && p.x <= Right() && p.y <= Top(); }
  constexpr bool Overlaps(const Rect& o) const { return x < o.Right() && o.x < Right() && y < o.Top() && o.y < Top(); }
  // The smallest box that holds both.
  constexpr Rect With(const Rect& o) const {
    const float left = x < o.x ? x : o.x, bottom = y < o.y ? y : o.y;
    const float right = Right() > o.Right() ? Right() : o.Right(), top = Top() > o.Top() ? Top() : o.Top();
    return {left, bottom, right - left, top - bottom};
  }
  // What lies in both; without a width or height if nothing does.
  constexpr Rect Within(const Rect& o) const {
    const float left = x > o.x ? x : o.x, bottom = y > o.y ? y : o.y;
    const float right = Right() < o.Right() ? Right() : o.Right(), top = Top() < o.Top() ? Top() : o.Top();
    return {left, bottom, right > left ? right - left : 0, top > bottom ? top - bottom : 0};
  }
  friend constexpr bool operator==(const Rect&, const Rect&) = default;
};

// Distances from the four sides of a box.
struct Sides {
  float left = 0, top = 0, right = 0, bottom = 0;
  constexpr Vec2 Sum() const { return {left + right, top + bottom}; }
};

// Moves, turns and scales points of the plane: p -> (a*x + c*y + tx, b*x + d*y + ty).
struct Affine {
  float a = 1, b = 0, c = 0, d = 1, tx = 0, ty = 0;

  constexpr Vec2 Apply(Vec2 p) const { return {a * p.x + c * p.y + tx, b * p.x + d * p.y + ty}; }
  // The same without the move: for directions and sizes.
  constexpr Vec2 ApplyVector(Vec2 v) const { return {a * v.x + c * v.y, b * v.x + d * v.y}; }
  // The box around a box that was moved, turned and scaled.
  constexpr Rect ApplyBox(const Rect& box) const {
    const Vec2 center = Apply(box.Center());
    const auto size = [](float v) { return v < 0 ? -v : v; };
    return Rect::Around(center,
                        {size(a * box.width) + size(c * box.height), size(b * box.width) + size(d * box.height)});
  }
  // First `o`, then this one.
  friend constexpr Affine operator*(const Affine& m, const Affine& o) {
    return {m.a * o.a + m.c * o.b, m.b * o.a + m.d * o.b,          m.a * o.c + m.c * o.d,
            m.b * o.c + m.d * o.d, m.a * o.tx + m.c * o.ty + m.tx, m.b * o.tx + m.d * o.ty + m.ty};
  }
  // The way back. Something scaled to nothing has none: its points all go to the origin.
  constexpr Affine Inverse() const {
    const float det = a * d - b * c;
    if (det == 0) return {0, 0, 0, 0, 0, 0};
    const float i = 1 / det;
    return {d * i, -b * i, -c * i, a * i, (c * ty - d * tx) * i, (b * tx - a * ty) * i};
  }
  static Affine From(Vec2 position, float degrees, Vec2 scale) {
    if (degrees == 0) return {scale.x, 0, 0, scale.y, position.x, position.y};
    const float radians = degrees * 0.017453292f, cosine = std::cos(radians), sine = std::sin(radians);
    return {cosine * scale.x, sine * scale.x, -sine * scale.y, cosine * scale.y, position.x, position.y};
  }
};

}  // namespace engine
