#pragma once
#include "engine/graphics/Sprite.h"

namespace engine {

struct SkeletonData;

// Something that hangs on a slot: a part of the skeleton's sheet, flat or bending with several bones, or
// nothing to see ("empty"). Never changed after loading, so skeletons may wear each other's.
struct SkeletonAttachment {
  // How strongly a bone pulls a corner of a bending picture, and where the corner lies in that bone's space.
  struct Pull {
    Vec2 position;
    float weight;
  };

  std::string name;
  std::shared_ptr<Texture> texture;  // none: nothing to see
  std::vector<Vertex> vertices;      // in the space of the slot's bone
  std::vector<uint16_t> indices;
  // Which bones bend the picture; none: it is flat. On another skeleton those of the same names do, and when
  // one is missing it hangs stiff.
  std::vector<std::string> bones;
  std::vector<Pull> pulls;  // for each vertex one for each of `bones`
  float radius = 0;         // no corner lies further from a bone that holds it
  const SkeletonData* owner = nullptr;

  static constexpr size_t kMostBones = 8;
};

// For each slot its attachments by name.
using SkeletonSkin = std::vector<std::map<std::string, SkeletonAttachment, std::less<>>>;

// Where a bone lies in its parent's space.
struct BonePose {
  Vec2 position;
  float rotation = 0;  // degrees, counter-clockwise
  Vec2 scale{1, 1};
};

struct SkeletonBone {
  std::string name;
  int parent = -1;  // always an earlier bone
  BonePose setup;
};

struct SkeletonSlot {
  std::string name;
  int bone = 0;
  std::string attachment;  // worn in the setup pose; empty: none
  Color color;
};

// How a value travels from one key to the next.
enum class SkeletonEase : uint8_t { Linear, Step, In, Out, Smooth };

struct SkeletonEvent {
  float time;  // seconds from the animation's start
  std::string name;
};

// A named movement: keys over time, each list in order of time.
struct SkeletonAnimation {
  enum class Channel : uint8_t { Rotate, Move, Scale };
  struct Key {
    float time;
    SkeletonEase ease;
    std::array<float, 4> value;  // degrees; x and y; a colour's r, g, b, a
  };
  struct BoneTimeline {
    int bone;
    Channel channel;
    std::vector<Key> keys;  // added to the setup pose; scales multiply it
  };
  struct ColorTimeline {
    int slot;
    std::vector<Key> keys;
  };
  struct AttachmentTimeline {
    int slot;
    std::vector<std::pair<float, std::string>> keys;
  };
  // Moves slots up (towards the viewer) or down for a while.
  struct OrderKey {
    float time;
    std::vector<std::pair<int, int>> moves;  // slot, places
  };

  std::string name;
  float duration = 0;  // seconds
  float blend = 0;     // seconds in which the earlier pose passes into this animation
  std::vector<BoneTimeline> bones;
  std::vector<ColorTimeline> colors;
  std::vector<AttachmentTimeline> attachments;
  std::vector<OrderKey> order;
  std::vector<SkeletonEvent> events;
};

// All that skeletons of one kind share. Lengths are in units of the world.
struct SkeletonData {
  std::string name;
  std::vector<SkeletonBone> bones;
  std::vector<SkeletonSlot> slots;                         // back to front
  std::map<std::string, SkeletonSkin, std::less<>> skins;  // "default" is always there
  std::map<std::string, SkeletonAnimation, std::less<>> animations;

  // -1 when missing.
  int FindBone(std::string_view bone) const;
  int FindSlot(std::string_view slot) const;
};

// Gives the picture of a file that a skeleton names, or none.
using TextureSource = std::function<std::shared_ptr<Texture>(const std::string& file)>;

// Reads the format of docs/skeletons.md. A wrong entry is logged with its place and left out; a text that
// cannot be read at all gives a skeleton that shows a chequered box. `name` is the file's, for the log.
std::shared_ptr<SkeletonData> ReadSkeleton(std::string_view json, const std::string& name,
                                           const TextureSource& textures);

}  // namespace engine
