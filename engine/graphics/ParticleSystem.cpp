/*
 * Simulates and draws a swarm of short-lived sprites whose positions and speeds are in the
 * object's own units. OnPose feeds each frame's time to Advance, which cuts it into short Steps. A
 * Step first makes up for the object's movement, then ages and moves the particles, and lets new
 * ones be born last, so that these are first drawn at age zero. Play has to come before births,
 * since it sets the clock and the place from which movement is measured. Draw only reads the
 * particles and turns them into textured quads, one mesh for each run of the same texture.
 */
#include "engine/graphics/ParticleSystem.h"

#include "engine/core/Engine.h"
#include "engine/graphics/DrawList.h"
#include "engine/graphics/Texture.h"
#include "engine/tween/Mix.h"
#include "engine/value/Numbers.h"

namespace engine {

REGISTER_COMPONENT(ParticleSystem);

// ---- What layouts write ----

bool ParseField(Between& field, std::string_view text) {
  // "3..5" gives low 3 and high 5, while a lone "3" gives 3 for both. When the second half cannot
  // be read, the low value has already been written.
  const size_t dots = text.find("..");
  if (dots == text.npos) {
    if (!ParseField(field.low, text)) return false;
    field.high = field.low;
    return true;
  }
  return ParseField(field.low, text.substr(0, dots)) && ParseField(field.high, text.substr(dots + 2));
}

// Reads a time, a colon and a count: "0.5:3..5" means three to five particles half a second into
// the run.
bool ParseField(ParticleBurst& field, std::string_view text) {
  const size_t colon = text.find(':');
  Between count;
  if (colon == text.npos || !ParseField(field.time, text.substr(0, colon)) ||
      !ParseField(count, text.substr(colon + 1)))
    return false;
  // Clamping comes before the cast, because a float beyond the range of int32_t has no defined
  // result there. Negative counts become 0.
  field.fewest = static_cast<int32_t>(std::clamp(count.low, 0.0f, 1e4f));
  field.most = static_cast<int32_t>(std::clamp(count.high, 0.0f, 1e4f));
  return true;
}

bool FromText(std::string_view text, ParticleShape& shape) {
  // The place of a name in this array becomes the enum's value, so the order must match that of
  // ParticleShape. An unknown name leaves the shape as it was.
  constexpr std::array<std::string_view, 5> kNames{"point", "circle", "ring", "box", "surface"};
  const auto found = std::ranges::find(kNames, text);
  if (found == kNames.end()) return false;
  shape = static_cast<ParticleShape>(found - kNames.begin());
  return true;
}

// The strings are the names that layouts write, so changing one cuts off the layouts that use it.
// `share` and `on_floor` are not listed here.
void ParticleSystem::ListFields(FieldList& fields) {
  Renderer::ListFields(fields);
  fields.Add("plays", plays);
  fields.Add("loops", loops);
  fields.Add("duration", duration);
  fields.Add("delay", delay);
  fields.Add("ahead", ahead);
  fields.Add("rate", rate);
  fields.Add("bursts", bursts);
  fields.Add("limit", limit);
  fields.Add("shape", shape);
  fields.Add("area", area);
  fields.Add("surface", surface);
  fields.Add("life", life);
  fields.Add("size", size);
  fields.Add("speed", speed);
  fields.Add("direction", direction);
  fields.Add("spread", spread);
  fields.Add("outwards", outwards);
  fields.Add("angle", angle);
  fields.Add("colors", colors);
  fields.Add("gravity", gravity);
  fields.Add("drag", drag);
  fields.Add("spin", spin);
  fields.Add("size_over_life", size_over_life);
  fields.Add("color_over_life", color_over_life);
  fields.Add("trails", trails);
  fields.Add("floor", floor);
  fields.Add("bounce", bounce);
  fields.Add("sprites", sprites);
  fields.Add("flips", flips);
  fields.Add("stretch", stretch);
  fields.Add("real_time", real_time);
  fields.Add("stays", stays);
}

// ---- Playing ----

template <class F>
void ParticleSystem::ForAll(bool with_children, F act) {
  act(*this);
  if (!with_children) return;
  // The check keeps this system, which has had its turn above, from being acted on twice when it
  // is among those found.
  for (ParticleSystem* system : object().GetComponentsInChildren<ParticleSystem>(true))
    if (system != this) act(*system);
}

void ParticleSystem::Play(bool with_children) {
  ForAll(with_children, [](ParticleSystem& system) {
    // Only a system that is neither running nor paused starts afresh. A paused one goes on where
    // it was, and playing a running one changes nothing.
    const bool begins = !system._is_giving_birth && !system._is_paused;
    system._is_paused = false;
    system._has_begun = true;
    if (!begins) return;
    system._is_giving_birth = true;
    // Time starts below zero and births wait until it reaches zero, which is how the delay works.
    system._time = -system.delay;
    system._owed = 0;
    // Without this, the first step would take all movement since the last one as having happened
    // just now, and shift particles that are still alive.
    system._place = system.object().ToWorldMatrix();
    // Lives through the first seconds at once, so that the effect appears in full swing. Particles
    // left from an earlier run prevent it, as they would age by that time too. Children are left
    // out because ForAll reaches each of them with its own `ahead`.
    if (system.ahead > 0 && system._particles.empty()) system.Advance(system.ahead, false);
  });
}

void ParticleSystem::Pause(bool with_children) {
  ForAll(with_children, [](ParticleSystem& system) { system._is_paused = true; });
}

void ParticleSystem::Stop(bool with_children) {
  // Ends the births only. The pause is lifted as well, so that the living particles can finish
  // their lives.
  ForAll(with_children, [](ParticleSystem& system) { system._is_giving_birth = system._is_paused = false; });
}

// Empties the system and sets its clock back, but leaves it running, paused or stopped as it was.
void ParticleSystem::Rewind(bool with_children) {
  ForAll(with_children, [](ParticleSystem& system) {
    system._particles.clear();
    system._time = -system.delay;
    system._owed = 0;
  });
}

bool ParticleSystem::IsAlive(bool with_children) const {
  if (_is_giving_birth || !_particles.empty()) return true;
  // The visitor answers true for a system that is done, so a visit that comes out false has met a
  // living one.
  return with_children && !object().Visit<ParticleSystem>(true, [this](const ParticleSystem& system) {
    return &system == this || !system.IsAlive(false);
  });
}

void ParticleSystem::OnEnabled() {
  Renderer::OnEnabled();
  if (plays) Play(false);
}

void ParticleSystem::OnDisabled() {
  Renderer::OnDisabled();
  // With these flags left standing, Play would take the system for one still running when it is
  // enabled again, and would not set its clock back.
  _is_giving_birth = _is_paused = _has_begun = false;
  _particles.clear();
}

void ParticleSystem::OnPose() {
  const Clock& clock = engine().clock;
  if (!_is_paused) Advance(real_time ? clock.real_frame_time : clock.frame_time, false);
  // A system that has never been played is not alive either; `_has_begun` keeps it from switching
  // its object off before its first Play.
  if (!_has_begun || stays || IsAlive()) return;
  const SceneObject* parent = object().Parent();
  // A system below another one leaves the switching off to the upper one, whose children may still
  // be busy.
  if (!parent || !parent->GetComponentInParent<ParticleSystem>()) object().SetActive(false);
}

void ParticleSystem::Advance(float seconds, bool with_children) {
  // Long frames are cut up so that motion, drag and bounces stay much the same at low frame rates:
  // 0.05 s becomes a step of 0.033 and one of 0.017. Zero seconds make no step at all.
  constexpr float kLongestStep = 1.0f / 30;
  ForAll(with_children, [&](ParticleSystem& system) {
    for (float left = seconds; left > 0; left -= kLongestStep) system.Step(std::min(left, kLongestStep));
  });
}

// ---- Births ----

void ParticleSystem::GiveBirth(float seconds) {
  if (!_is_giving_birth) return;
  Random& random = engine().effect_random;
  const float before = _time;
  _time += seconds;
  if (_time < 0) return;
  // The start counts and the end does not, so a burst on the border between two steps fires
  // exactly once. One at time 0 fires in the first step after the delay.
  const auto burst_until = [&](float from, float until) {
    for (const ParticleBurst& burst : bursts)
      if (burst.time >= from && burst.time < until) AddParticles(random.RangeInclusive(burst.fewest, burst.most));
  };
  // In the step that ends the delay, only the part after zero counts. Fractions are carried over:
  // at a rate of 50, a step of 1/30 s owes 1.67, which gives one birth and leaves 0.67 for the
  // next step. Births refused by the limit are not made up for later.
  _owed += rate.Pick(random) * std::min(seconds, _time);
  AddParticles(ToInt32(_owed));
  _owed -= std::floor(_owed);
  burst_until(std::max(before, 0.0f), std::min(_time, duration));
  if (_time < duration) return;
  _is_giving_birth = loops && duration > 0;
  if (!_is_giving_birth) return;
  // The remainder runs into the next round, whose early bursts are due at once. With a duration of
  // 1, a step from 0.98 to 1.01 fires the bursts from 0.98 up to 1, then those from 0 up to 0.01.
  _time = std::fmod(_time, duration);
  burst_until(0, _time);
}

int32_t ParticleSystem::MostAlive() const {
  if (share <= 0) return 0;
  if (share >= 1) return limit;
  // A limit that its births never reach would make the share change nothing.
  const float lifetime = (life.low + life.high) / 2;
  // An estimate of how many live at once: births per second times the mean life, plus each burst
  // at its fullest. With a rate of 10, a life of 2 and looping, that is 20; a share of 0.5 then
  // allows 10, even if the limit is 100.
  float usual = (rate.low + rate.high) / 2 * (loops ? lifetime : std::min(lifetime, duration));
  for (const ParticleBurst& burst : bursts) usual += static_cast<float>(burst.most);
  const float whole = usual > 0 ? std::min(usual, static_cast<float>(limit)) : static_cast<float>(limit);
  return std::max(1, ToInt32(RoundToEven(static_cast<double>(whole) * share)));
}

void ParticleSystem::AddParticles(int32_t count) {
  // Each particle takes four corners of the mesh, so 65535 corners hold 16383 particles.
  constexpr int32_t kMeshHolds = 65535 / 4;
  // Becomes negative when the share or the limit has been lowered below the number alive. Nothing
  // is born then, and the surplus dies off by age.
  count = std::min(count, std::min(MostAlive(), kMeshHolds) - static_cast<int32_t>(_particles.size()));
  if (count <= 0) return;
  // Read once for the whole batch, as the surface may have changed since the last one.
  if (shape == ParticleShape::Surface) ReadSurface();
  for (int32_t i = 0; i < count; ++i) _particles.push_back(MakeParticle());
}

// The unit vector at an angle counted counter-clockwise from the right: 90 gives straight up.
static Vec2 Towards(float degrees) {
  const float radians = degrees * 0.017453292f;
  return {std::cos(radians), std::sin(radians)};
}

ParticleSystem::Particle ParticleSystem::MakeParticle() {
  Random& random = engine().effect_random;
  Particle particle{};
  switch (shape) {
    case ParticleShape::Point: break;
    case ParticleShape::Circle:
      // The square root spreads the births evenly over the disc. A quarter of its area lies within
      // half the radius, and a draw of 0.25 lands just there; without the root they would crowd in
      // the middle.
      particle.position = Towards(random.Range(0.0f, 360.0f)) * std::sqrt(random.Unit()) * area * 0.5f;
      break;
    case ParticleShape::Ring: particle.position = Towards(random.Range(0.0f, 360.0f)) * area * 0.5f; break;
    case ParticleShape::Box: particle.position = Vec2{random.Unit() - 0.5f, random.Unit() - 0.5f} * area; break;
    case ParticleShape::Surface:
      if (_triangles.empty()) break;
      const float at = random.Range(0.0f, _triangles.back().area);
      // The areas are running sums, so larger triangles are hit more often. With sums of 2 and 8,
      // a draw of 5 falls to the second, which gets three births for each one of the first.
      const auto triangle = std::ranges::lower_bound(_triangles, at, {}, &Triangle::area);
      const auto& [a, b, c] = triangle->corners;
      float u = random.Unit(), v = random.Unit();
      // Half of the pairs fall in the other half of the parallelogram and are folded back into the
      // triangle: 0.8 and 0.7 become 0.2 and 0.3.
      if (u + v > 1) u = 1 - u, v = 1 - v;
      particle.position = a + (b - a) * u + (c - a) * v;
  }
  const Vec2 away = particle.position;
  // A particle born right at the middle has no way outwards and takes the written direction. The
  // spread lies half to each side: direction 90 with a spread of 40 gives 70 to 110.
  const Vec2 way =
      outwards && away.Length() > 0 ? away / away.Length() : Towards(direction + (random.Unit() - 0.5f) * spread);
  particle.speed = way * speed.Pick(random);
  // Kept above zero because the age is divided by it when drawing.
  particle.life = std::max(life.Pick(random), 1e-3f);
  particle.size = size.Pick(random);
  particle.angle = angle.Pick(random);
  particle.spin = spin.Pick(random);
  if (!colors.empty()) particle.color = colors[random.Below(colors.size())];
  particle.look = sprites.empty() || flips ? 0 : static_cast<uint32_t>(random.Below(sprites.size()));
  return particle;
}

// Lets the surface draw itself, and takes the triangles.
void ParticleSystem::ReadSurface() {
  // Cleared even when there is no surface; births then happen at the object's middle.
  _triangles.clear();
  if (!surface) return;
  struct Scratch {
    DrawList list;  // keeps its memory from one reading to the next
  };
  DrawList& list = engine().Get<Scratch>().list;
  list.Clear();
  surface->Draw(list);
  const DrawPlan plan = list.Plan(8);
  // Births are in the object's own units, so the drawn corners are brought there from the world.
  const Affine to_own = object().ToWorldMatrix().Inverse();
  float sum = 0;
  for (size_t i = 0; i + 2 < plan.indices.size(); i += 3) {
    const auto corner = [&](size_t n) { return to_own.Apply(plan.vertices[plan.indices[i + n]].position); };
    const std::array<Vec2, 3> corners{corner(0), corner(1), corner(2)};
    const Vec2 a = corners[1] - corners[0], b = corners[2] - corners[0];
    // The cross product is twice the area, which does as well, since only the proportions matter.
    // Storing the running sum keeps the list in rising order, as the search in MakeParticle needs.
    _triangles.push_back({corners, sum += std::abs(a.x * b.y - a.y * b.x)});
  }
}

// ---- Lives ----

// Keeps what is alive where it is in the world, when the object has moved.
void ParticleSystem::StayBehind() {
  const Affine now = object().ToWorldMatrix();
  // Leads from the old own units through the world to the new ones: after a move of 3 to the
  // right, a particle at x 1 is at x -2. The place is updated even without trails, so that
  // switching them on later causes no jump.
  const Affine back = now.Inverse() * std::exchange(_place, now);
  // A matrix without a determinant, as from an object scaled to nothing, would flatten all
  // particles for good.
  if (!trails || back.a * back.d == back.b * back.c) return;
  for (Particle& particle : _particles) {
    particle.position = back.Apply(particle.position);
    particle.speed = back.ApplyVector(particle.speed);
  }
}

void ParticleSystem::Step(float seconds) {
  StayBehind();
  // Gravity pulls down in the world however the object is turned. Normalising keeps the object's
  // scale out of its strength.
  const Vec2 down = _place.Inverse().ApplyVector({0, -1});
  const Vec2 fall = down.Length() > 0 ? down / down.Length() * gravity * seconds : Vec2();
  bool has_landed = false;
  std::erase_if(_particles, [&](Particle& particle) {
    particle.age += seconds;
    if (particle.age >= particle.life) return true;
    has_landed |= Move(particle, seconds, fall);
    return false;
  });
  // Called once a step however many have landed, and only after the walk over the particles has
  // ended.
  if (has_landed && on_floor) on_floor();
  GiveBirth(seconds);
}

bool ParticleSystem::Move(Particle& particle, float seconds, Vec2 fall) const {
  // The clamp stops strong drag from turning a particle round: 40 over 1/30 s would otherwise give
  // a factor of -0.33.
  particle.speed = (particle.speed + fall) * std::max(0.0f, 1 - drag * seconds);
  particle.position += particle.speed * seconds;
  particle.angle += particle.spin * seconds;
  // One that is already rising is let go even below the floor, so it does not land again while on
  // its way up.
  if (particle.position.y >= floor || particle.speed.y >= 0) return false;
  particle.position.y = floor;
  particle.speed = {particle.speed.x * bounce, -particle.speed.y * bounce};
  particle.spin *= bounce;
  return true;
}

// ---- Drawing ----

// The value at a share of the life, between those that are written.
template <class T>
static T AtShare(const std::vector<T>& values, float share, T otherwise) {
  if (values.empty()) return otherwise;
  // With three values, a share of 0.75 gives place 1.5, halfway between the second and the third.
  // The limits on both indices keep a share of 1 within the list.
  const float place = share * static_cast<float>(values.size() - 1);
  const size_t first = std::min(static_cast<size_t>(place), values.size() - 1);
  const T &from = values[first], &to = values[std::min(first + 1, values.size() - 1)];
  return Mix(from, to, place - static_cast<float>(first));
}

Rect ParticleSystem::Bounds() const {
  if (_particles.empty()) return {};
  Vec2 low = _particles.front().position, high = low;
  float largest = 0, growth = 1, tallness = 1;
  for (const float factor : size_over_life) growth = std::max(growth, factor);
  for (const SpritePointer& sprite : sprites)  // a size is that of its width
    if (sprite && sprite->width > 0)
      tallness = std::max(tallness, static_cast<float>(sprite->height) / static_cast<float>(sprite->width));
  for (const Particle& particle : _particles) {
    low = {std::min(low.x, particle.position.x), std::min(low.y, particle.position.y)};
    high = {std::max(high.x, particle.position.x), std::max(high.y, particle.position.y)};
    // A whole size is left as room on each side. That covers a quad turned to any angle, as half
    // the diagonal of a square is only 0.71 of its side.
    largest = std::max({largest, particle.size * growth * tallness, stretch * particle.speed.Length()});
  }
  const Vec2 room{largest, largest};
  return object().ToWorldMatrix().ApplyBox(Rect::Around((low + high) / 2, high - low + room * 2));
}

// White, full in the middle and clear at the edge.
static const Sprite& Spot() {
  static const Sprite spot = [] {
    constexpr int kSide = 64;
    Picture picture{kSide, kSide, {}};
    for (int y = 0; y < kSide; ++y)
      for (int x = 0; x < kSide; ++x) {
        const Vec2 from_middle =
            Vec2{static_cast<float>(x) + 0.5f, static_cast<float>(y) + 0.5f} * (2.0f / kSide) - Vec2{1, 1};
        const float left = std::max(0.0f, 1 - from_middle.Length());
        // The last value is the alpha, a smooth curve that is flat at both ends: 1 in the middle,
        // 0.5 halfway out, and 0 from the rim into the corners.
        for (const float value : {1.0f, 1.0f, 1.0f, left * left * (3 - 2 * left)})
          picture.pixels.push_back(static_cast<uint8_t>(value * 255));
      }
    return Sprite{.texture = std::make_shared<Texture>(std::move(picture)), .width = kSide, .height = kSide};
  }();
  return spot;
}

const Sprite& ParticleSystem::SpriteOf(const Particle& particle) const {
  size_t look = particle.look;
  // Runs through the sprites once in a life: with four of them, a share of 0.6 gives 2.4 and so
  // the third.
  if (flips) look = static_cast<size_t>(particle.age / particle.life * static_cast<float>(sprites.size()));
  // Falling back on the spot makes sure of a texture, which Draw and AddTo use without asking.
  return look < sprites.size() && sprites[look] && sprites[look]->texture ? *sprites[look] : Spot();
}

void ParticleSystem::Draw(DrawList& list) {
  // Shared by all systems, so it has to be emptied before use.
  static Mesh mesh;
  mesh.Clear();
  const Texture* texture = nullptr;
  for (const Particle& particle : _particles) {
    const Sprite& sprite = SpriteOf(particle);
    if (texture != sprite.texture.get()) {
      // Hands over what has gathered before the texture changes. Particles are not sorted by
      // texture, so they keep their order and later births lie on top.
      Add(list, mesh, texture);
      mesh.Clear();
      texture = sprite.texture.get();
    }
    AddTo(mesh, particle, sprite);
  }
  Add(list, mesh, texture);
}

void ParticleSystem::AddTo(Mesh& mesh, const Particle& particle, const Sprite& sprite) const {
  const float share = particle.age / particle.life;
  const float across = particle.size * AtShare(size_over_life, share, 1.0f);
  // The size is the width, and the height follows the picture: a sprite of 32 by 64 at size 10 is
  // 20 high.
  const float up = across * static_cast<float>(sprite.height) / static_cast<float>(std::max(sprite.width, 1));
  const float speed = particle.speed.Length();
  const bool stretched = stretch > 0 && speed > 0;
  const Vec2 right = stretched ? particle.speed / speed : Towards(particle.angle);
  // A stretched particle lies along its flight and ignores its angle. At speed 300 and a stretch
  // of 0.1 it is 30 long, but never shorter than its normal width.
  const Vec2 x = right * (stretched ? std::max(across, speed * stretch) : across) * 0.5f;
  const Vec2 y = Vec2{-right.y, right.x} * up * 0.5f;
  const Vec2 at = particle.position;

  const Vec2 pixel{1 / static_cast<float>(sprite.texture->Width()), 1 / static_cast<float>(sprite.texture->Height())};
  const Vec2 from = Vec2{static_cast<float>(sprite.x), static_cast<float>(sprite.y)} * pixel;
  const Vec2 to = from + Vec2{static_cast<float>(sprite.width), static_cast<float>(sprite.height)} * pixel;
  const uint32_t tint = (particle.color * AtShare(color_over_life, share, Color())).Packed();
  // Sprites count their rows from the top while y points up here, so the lower corners take
  // `to.y`.
  mesh.AddQuad({Vertex{at - x - y, {from.x, to.y}, tint}, Vertex{at + x - y, to, tint},
                Vertex{at + x + y, {to.x, from.y}, tint}, Vertex{at - x + y, from, tint}});
}

}  // namespace engine
