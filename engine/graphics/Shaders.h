/*
 * Holds the GLSL for three jobs: the triangles of a draw list, the lights on the light map, and a
 * picture shown in coarse squares. The list's vertex program unpacks `look` into slot, switches
 * and effect, and its fragment program applies texture, effect and light in that order. A slot
 * also carries its texture's kind: slot 1 of kind 2 becomes 1 + 2 * SLOTS. Lights are divided by
 * LIGHT_SCALE when written and multiplied by it when read, so both programs need the same value.
 * Names such as SLOTS and EFFECT_TEXELS have to be defined ahead of these texts.
 */
#pragma once

// The programs that run on the graphics card. All colours there are premultiplied by their opacity.
namespace engine::shaders {

// Whatever a draw list holds. Variants: LIT reads the light map, EFFECTS the numbers of materials.
// `Texel(slot, at)` is written by the painter, for as many textures as the card takes at once.
constexpr std::string_view kListVertex = R"(
layout(location = 0) in vec2 position;
layout(location = 1) in vec2 uv;
layout(location = 2) in vec4 color;
layout(location = 3) in uvec2 look;  // effect; slot and flags
uniform vec4 turn;
uniform vec2 move;
uniform int kinds;  // two bits for the texture in each slot
out vec2 at;
out vec4 tint;
flat out int slot;
flat out vec3 switches;  // lit, glow, flat

#ifdef LIT
out vec2 seen;
#else
uniform vec3 shade;  // of all that is lit
#endif
#ifdef EFFECTS
uniform highp sampler2D effects;
out vec2 place;
flat out ivec2 effect;  // of its first texel
#endif

void main() {
  gl_Position = vec4(turn.xy * position.x + turn.zw * position.y + move, 0, 1);
  at = uv;
  tint = vec4(color.rgb * color.a, color.a);
  slot = int(look.y & 255u);
  slot += (kinds >> 2 * slot & 3) * SLOTS;
  switches = vec3(look.y >> 8u & 1u, look.y >> 9u & 1u, look.y >> 10u & 1u);
#ifdef LIT
  seen = gl_Position.xy * 0.5 + 0.5;
#else
  tint.rgb *= mix(vec3(1), shade, switches.x);
#endif
#ifdef EFFECTS
  int number = int(look.x) - 1;
  effect = number < 0 ? ivec2(-1) : ivec2(number % EFFECTS_A_ROW * EFFECT_TEXELS, number / EFFECTS_A_ROW);
  place = vec2(0);
  if (number >= 0) {
    vec4 across = texelFetch(effects, effect, 0), up = texelFetch(effects, effect + ivec2(1, 0), 0);
    place = vec2(dot(across.xyz, vec3(position, 1)), dot(up.xyz, vec3(position, 1)));
  }
#endif
})";

// Colours are premultiplied, so each one mixed in is first multiplied with color.a. Dissolving
// compares noise with `gone`: at an edge width of 0.1, noise 0.5 and gone 0.5, left is 0.5 + 0.1 -
// 0.55 = 0.05, half burn colour and half its own. At gone 1 it is noise - 1, below 0 everywhere,
// so nothing remains. Outlines return after the cut and the dissolving, before any recolouring.
// Glow writes opacity 0, which adds light under the usual premultiplied blending.
constexpr std::string_view kListFragment = R"(
in vec2 at;
in vec4 tint;
flat in int slot;
flat in vec3 switches;
out vec4 result;

#ifdef LIT
in vec2 seen;
uniform sampler2D lights;
#endif

#ifdef EFFECTS
uniform highp sampler2D effects;
in vec2 place;
flat in ivec2 effect;

vec4 Number(int i) { return texelFetch(effects, effect + ivec2(i, 0), 0); }

float Hash(vec2 p) {
  p = fract(p * vec2(0.1031, 0.1030) + 0.17);
  p += dot(p, p.yx + 33.33);
  return fract((p.x + p.y) * p.x * 7.13);
}

float Flakes(vec2 p) {
  vec2 cell = floor(p), part = fract(p);
  part = part * part * (3.0 - 2.0 * part);
  return mix(mix(Hash(cell), Hash(cell + vec2(1, 0)), part.x),
             mix(Hash(cell + vec2(0, 1)), Hash(cell + vec2(1, 1)), part.x), part.y);
}

vec4 WithEffects(vec4 color, bool one_coloured) {
  vec4 inside = Number(2), burn = Number(3), last = Number(9);
  color *= step(inside.x, place.x) * step(place.x, inside.y) * step(inside.z, place.y) * step(place.y, inside.w);

  float gone = Number(1).w;
  float flakes = 0.65 * Flakes(place * last.zw) + 0.35 * Flakes(place * last.zw * 2.7 + 5.0);
  float left = flakes + burn.w - gone * (1.0 + burn.w);  // up to the edge's width it burns
  if (gone > 0.0) color *= step(0.0, left);
  if (one_coloured) return color;

  vec4 top = Number(6), bottom = Number(7), gradient = mix(bottom, top, place.y);
  color *= vec4(gradient.rgb * gradient.a, gradient.a);
  float light = dot(color.rgb, vec3(0.299, 0.587, 0.114));
  vec3 stone = light * mix(vec3(0.93, 0.87, 1.22), vec3(1), light);  // a pure grey looks dead beside colours
  color.rgb = mix(color.rgb, stone, Number(0).w);
  vec4 tone = Number(4), shine = Number(5), blink = Number(8);
  color.rgb = mix(color.rgb, mix(light * tone.rgb * 1.6, vec3(color.a), light * light * 0.25), tone.w);
  float band = abs(place.x + place.y * 0.35 - mix(-last.y, 1.35 + last.y, last.x)) / max(last.y * 0.5, 1e-3);
  color.rgb += shine.rgb * color.a * shine.w * smoothstep(1.0, 0.2, band);
  color.rgb = mix(color.rgb, blink.rgb * color.a, blink.w);
  if (gone > 0.0) color.rgb = mix(burn.rgb * color.a, color.rgb, smoothstep(0.0, max(burn.w, 1e-3), left));
  return color;
}
#endif

void main() {
  vec4 texel = Texel(slot, at);
  // An outline leaves out what only shimmers.
  vec4 color = tint * mix(texel, vec4(smoothstep(0.4, 0.8, texel.a)), switches.z);
#ifdef EFFECTS
  if (effect.x >= 0) color = WithEffects(color, switches.z > 0.5);
#endif
#ifdef LIT
  color.rgb *= mix(vec3(1), texture(lights, seen).rgb * LIGHT_SCALE, switches.x);
#endif
  result = vec4(color.rgb, color.a * (1.0 - switches.y));
})";

// One light on the light map.
constexpr std::string_view kLightVertex = R"(
uniform vec4 turn;
uniform vec2 move;
uniform vec4 circle;  // middle, range, height in ranges
out vec2 from_middle;

void main() {
  from_middle = vec2(gl_VertexID & 1, gl_VertexID >> 1) * 2.0 - 1.0;
  vec2 position = circle.xy + from_middle * circle.z;
  gl_Position = vec4(turn.xy * position.x + turn.zw * position.y + move, 0, 1);
})";

// Distances are in ranges, so the light ends at 1 whatever its size: at height 0 the strength is 1
// in the middle, 0.75 * 0.75 / 1.5 = 0.375 halfway and 0 at the rim, and the corners of the square
// stay dark. The small minimum keeps the division finite in the middle. Cosines shrink as angles
// grow, so the outer edge of the cone is the lower bound of smoothstep.
constexpr std::string_view kLightFragment = R"(
in vec2 from_middle;
uniform vec3 color;
uniform vec4 circle;
uniform vec3 axis;   // of the cone
uniform vec2 edges;  // the cosines where it begins to fade and where it ends
out vec4 result;

void main() {
  vec3 way = vec3(from_middle, circle.w);
  float distance2 = dot(way, way);
  float left = max(0.0, 1.0 - distance2);
  float strength = left * left / (1.0 + 2.0 * distance2);
  float angle = dot(way, axis) * inversesqrt(max(distance2, 1e-5));
  strength *= smoothstep(edges.y, edges.x, angle);
  result = vec4(color * strength / LIGHT_SCALE, 1);
})";

// The whole viewport from another picture, in squares of `block` pixels.
constexpr std::string_view kBlocksVertex = R"(
out vec2 at;

void main() {
  at = vec2(gl_VertexID & 1, gl_VertexID >> 1);
  gl_Position = vec4(at * 2.0 - 1.0, 0, 1);
})";

// Squares are counted from the middle of the picture, so the pattern stays centred. At size 100
// and block 10, pixel 57 is 7 from the middle; floor(0.7 + 0.5) = 1 gives 60, the middle of its
// square from 55 to 65. An outer square can have its middle beyond the picture, hence the clamp.
// The level grows with the block, 2.5 for 8 pixels, so the scene needs its smaller levels filled
// to give an average and not one pixel.
constexpr std::string_view kBlocksFragment = R"(
in vec2 at;
uniform sampler2D scene;
uniform vec2 size;
uniform float block;
out vec4 result;

void main() {
  vec2 middle = size * 0.5;
  vec2 square = (floor((at * size - middle) / block + 0.5) * block + middle) / size;
  result = textureLod(scene, clamp(square, vec2(0), vec2(1)), max(0.0, log2(block) - 0.5));
})";

}  // namespace engine::shaders
