#pragma once
#include "engine/core/Random.h"
#include "engine/graphics/Renderer.h"

namespace engine {

// A number that is drawn anew each time: "2" or "1.5..2".
struct Between {
  float low = 0, high = 0;

  constexpr Between(float value = 0) : low(value), high(value) {}
  constexpr Between(float low, float high) : low(low), high(high) {}
  float Pick(Random& random) const { return low == high ? low : random.Range(low, high); }
  friend constexpr bool operator==(const Between&, const Between&) = default;
};
bool ParseField(Between& field, std::string_view text);

// Particles that are born together, some seconds after the start: "0.2: 5" or "0: 8..12".
struct ParticleBurst {
  float time = 0;
  int32_t fewest = 0, most = 0;
};
bool ParseField(ParticleBurst& field, std::string_view text);

// Where particles are born.
enum class ParticleShape {
  Point,
  Circle,   // anywhere in it; `area` holds both diameters
  Ring,     // on its edge
  Box,      // anywhere in it
  Surface,  // on what another renderer shows
};
bool FromText(std::string_view text, ParticleShape& shape);

// Many small pictures that are born, fly and fade: fire, sparks, dust, coins. All lengths are in units of the
// object, all angles in degrees.
//
// A whole effect is a system with others below it. When all of them have ended, the first one deactivates its
// object; so pools know that it is free.
class ParticleSystem final : public Renderer {
 public:
  // ---- Births ----
  bool plays = true;  // begins when its object becomes active
  bool loops = true;
  float duration = 5;  // seconds of one round
  float delay = 0;     // seconds before the first one
  float ahead = 0;     // seconds that have passed already when it begins
  Between rate{10};    // particles a second
  std::vector<ParticleBurst> bursts;
  int32_t limit = 1000;  // of particles alive at once
  float share = 1;       // how much of its usual crowd there may be, at least one; 0: none. For what is not authored

  ParticleShape shape = ParticleShape::Point;
  Vec2 area{1, 1};
  Ref<Renderer> surface;

  // ---- A particle at its birth ----
  Between life{1};  // seconds
  Between size{0.2f};
  Between speed{1};
  float direction = 90;       // 90 is up
  float spread = 360;         // how far directions lie apart
  bool outwards = false;      // away from the middle of the shape instead
  Between angle;              // of the picture
  std::vector<Color> colors;  // one of them; none: white

  // ---- And then ----
  float gravity = 0;  // units a second, each second, down in the world
  float drag = 0;     // the share of the speed that is lost in a second
  Between spin;       // degrees a second
  // What size and colour are multiplied with, evenly spread over the life.
  std::vector<float> size_over_life;
  std::vector<Color> color_over_life;
  bool trails = false;  // what has been born stays behind when the object moves
  float floor = -1e6f;  // where particles bounce off the ground, above the object's place
  float bounce = 0.4f;  // how much of the speed is left then

  // ---- Looks ----
  std::vector<SpritePointer> sprites;  // one of them; none: a soft spot of light
  bool flips = false;                  // shows the sprites one after the other during the life
  float stretch = 0;                   // seconds: drawn as long as the way it flies in them, and along it

  bool real_time = false;  // goes on while the game's time stands still
  bool stays = false;      // does not deactivate its object

  std::function<void()> on_floor;  // a particle has touched the ground

  // Goes on after a pause, and otherwise from the start. All of these also mean the systems below, if asked.
  void Play(bool with_children = true);
  void Pause(bool with_children = true);
  // Nothing more is born; what lives dies out.
  void Stop(bool with_children = true);
  // Back to the start, with nothing alive.
  void Rewind(bool with_children = true);
  // By hand, also while it is paused or inactive.
  void Advance(float seconds, bool with_children = true);
  // Whether there is, or will be, anything to see.
  bool IsAlive(bool with_children = true) const;
  bool IsPlaying() const { return _is_giving_birth && !_is_paused; }
  size_t Count() const { return _particles.size(); }

  Rect Bounds() const override;
  void Draw(DrawList& list) override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnPose() override;
  void ListFields(FieldList& fields) override;

 private:
  struct Particle {
    Vec2 position, speed;
    float age, life, size, angle, spin;
    Color color;
    uint32_t look;  // which of the sprites
  };
  // Calls `act` for this one and, if asked, for all below, inactive ones included.
  template <class F>
  void ForAll(bool with_children, F act);
  void Step(float seconds);
  void GiveBirth(float seconds);
  int32_t MostAlive() const;
  void AddParticles(int32_t count);
  Particle MakeParticle();
  bool Move(Particle& particle, float seconds, Vec2 fall) const;  // true when it touches the ground
  void StayBehind();
  const Sprite& SpriteOf(const Particle& particle) const;
  void AddTo(Mesh& mesh, const Particle& particle, const Sprite& sprite) const;

  std::vector<Particle> _particles;
  bool _is_giving_birth = false;
  bool _is_paused = false;
  bool _has_begun = false;  // since its object was last active
  float _time = 0;          // in this round; below 0 in the delay
  float _owed = 0;          // parts of a particle, not yet born
  Affine _place;            // at the last step

  // Triangles of the surface, in units of this object, with the sum of all areas up to each.
  struct Triangle {
    std::array<Vec2, 3> corners;
    float area;
  };
  std::vector<Triangle> _triangles;
  void ReadSurface();
};

}  // namespace engine
