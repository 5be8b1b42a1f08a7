/*
 * Builds a SkeletonData from the JSON text of a skeleton. ReadSkeleton makes a Reader for a single
 * call of Read, which goes through the sheet, bones, slots, skins and animations in this order,
 * because the later ones turn names into indices of the earlier ones. What is wrong in an entry is
 * thrown, then caught and logged by the nearest Try, so that the rest of the file still counts.
 * Text that is no JSON object, or that yields no bone, gives a box to look at instead of null.
 */
#include <nlohmann/json.hpp>

#include "engine/core/Fields.h"
#include "engine/core/Log.h"
#include "engine/graphics/Texture.h"
#include "engine/skeleton/SkeletonData.h"

namespace engine {
namespace {

using Json = nlohmann::ordered_json;
using Key = SkeletonAnimation::Key;

// Shares its base with the errors of the JSON library, so one catch of std::exception deals with
// both.
struct Mistake : std::runtime_error {
  using std::runtime_error::runtime_error;
};

// JSON holds doubles, so 1e39 is a fine number there but infinite as a float. It is stopped here,
// before it can spread through the sums of a pose.
float Finite(const Json& number) {
  const auto value = number.get<float>();
  if (!std::isfinite(value)) throw Mistake("a number is out of range");
  return value;
}

// Takes the first two entries and ignores more, which lets a rect of four numbers be read for its
// corner. A shorter list makes at() throw.
Vec2 Point(const Json& pair) { return {Finite(pair.at(0)), Finite(pair.at(1))}; }

Color ReadColor(const std::string& text) {
  Color color;
  if (!ParseField(color, text)) throw Mistake("'" + text + "' is no colour");
  return color;
}

// `values` is the place of the ease in the key, behind the time and the numbers: 2 for [0.5, 90,
// "in"], 3 for [0.5, 10, 20, "in"]. A key that ends before it is linear, while an unknown word is
// a mistake.
SkeletonEase ReadEase(const Json& key, size_t values) {
  static const std::map<std::string, SkeletonEase> kNames = {{"linear", SkeletonEase::Linear},
                                                             {"step", SkeletonEase::Step},
                                                             {"in", SkeletonEase::In},
                                                             {"out", SkeletonEase::Out},
                                                             {"smooth", SkeletonEase::Smooth}};
  if (key.size() <= values) return SkeletonEase::Linear;
  const auto found = kNames.find(key.at(values).get<std::string>());
  if (found == kNames.end()) throw Mistake("no way to ease: " + key.at(values).dump());
  return found->second;
}

// Good for one file: the sheet leaves its texture, size, unit and blend in the members, and all
// later steps use them.
class Reader {
 public:
  Reader(std::string name, const TextureSource& textures)
      : _textures(textures), _data(std::make_shared<SkeletonData>()) {
    _data->name = std::move(name);
  }

  std::shared_ptr<SkeletonData> Read(std::string_view text) {
    Json file;
    try {
      file = Json::parse(text, [](int depth, Json::parse_event_t, const Json&) {
        // Thrown out of the parser itself, so reading ends at once and the catch below turns it
        // into the placeholder.
        if (depth > 32) throw Mistake("its lists lie too deep within each other");
        return true;
      });
      if (!file.is_object()) throw Mistake("is no object");
    } catch (const std::exception& error) {
      LogError("skeleton", _data->name + ": " + error.what());
      return Placeholder();
    }
    // Has to come first: bones need _unit, attachments need _texture and _sheet, and animations
    // need _blend.
    Try("sheet", [&] { ReadSheet(file); });
    Each(Member(file, "bones"), "bones/", [&](const std::string&, const Json& bone) { ReadBone(bone); });
    // Slots must hang on a bone, so nothing further could be read.
    if (_data->bones.empty()) return Placeholder();
    Each(Member(file, "slots"), "slots/", [&](const std::string&, const Json& slot) { ReadSlot(slot); });
    // Makes the "default" skin even when the file has no attachments. An entry "default" among the
    // skins adds to this same skin and replaces attachments of the same name.
    ReadSkin(Member(file, "attachments"), "attachments/", _data->skins["default"]);
    Each(Member(file, "skins"), "skins/", [&](const std::string& skin, const Json& slots) {
      ReadSkin(slots, "skins/" + skin + "/", _data->skins[skin]);
    });
    Each(Member(file, "animations"), "animations/",
         [&](const std::string& animation, const Json& json) { ReadAnimation(animation, json); });
    return _data;
  }

 private:
  // Does one thing of the file; what is wrong with it is logged, and the rest of the file goes on.
  template <class F>
  void Try(const std::string& place, const F& read) {
    // Only what `read` had stored before it threw remains. That is why the readers build a bone,
    // slot or animation aside and add it as their last step.
    try {
      read();
    } catch (const std::exception& error) {
      LogError("skeleton", _data->name + ": " + place + ": " + error.what());
    }
  }

  // Reads each entry of a list or an object.
  template <class F>
  void Each(const Json& entries, const std::string& path, const F& read) {
    // For a list the names are the indices, so the log calls the third bone "bones/2".
    for (const auto& [name, value] : entries.items())
      Try(path + name, [&, &name = name, &value = value] { read(name, value); });
  }

  // A part of an object, or an empty list when it has none.
  static const Json& Member(const Json& parent, const char* key) {
    // Static because a reference to it is returned. Otherwise the reference leads into `parent`,
    // which must stay alive while it is used.
    static const Json none = Json::array();
    const auto found = parent.find(key);
    return found == parent.end() ? none : *found;
  }

  // Knows only the bones read so far, so a name that comes later in the file counts as missing.
  int Find(const std::string& bone) const { return Known(_data->FindBone(bone), "bone", bone); }
  int FindSlot(const std::string& slot) const { return Known(_data->FindSlot(slot), "slot", slot); }
  static int Known(int index, const std::string& kind, const std::string& name) {
    if (index < 0) throw Mistake("no " + kind + " '" + name + "'");
    return index;
  }

  void ReadSheet(const Json& file) {
    // The size of a pixel in units: 400 pixels per unit make 0.0025. The lower limit of 1 keeps a
    // zero or negative number from spoiling the division.
    _unit = 1 / std::max(1.0f, file.value("pixels_per_unit", 400.0f));
    _blend = file.value("blend", 0.0f);
    // A skeleton may do without a picture; then only attachments with a rect fail.
    if (!file.contains("sheet")) return;
    const auto picture = file["sheet"].get<std::string>();
    _texture = _textures(picture);
    _sheet = Point(file.at("size"));
    if (_sheet.x <= 0 || _sheet.y <= 0) throw Mistake("the sheet has no size");
    // The size from the file stays in use with the placeholder, so the texture coordinates still
    // run from 0 to 1 across the sheet.
    if (!_texture) {
      LogError("skeleton", _data->name + ": no picture '" + picture + "'");
      _texture = PlaceholderTexture();
    }
  }

  void ReadBone(const Json& json) {
    SkeletonBone bone;
    bone.name = json.at("name").get<std::string>();
    // A parent must stand before its children, so its index is always the lower one. Bend relies
    // on this.
    if (json.contains("parent")) bone.parent = Find(json["parent"].get<std::string>());
    // Lengths are in pixels and become units here; the scale is a factor and stays as it is.
    if (json.contains("at")) bone.setup.position = Point(json["at"]) * _unit;
    if (json.contains("rotation")) bone.setup.rotation = Finite(json["rotation"]);
    if (json.contains("scale")) bone.setup.scale = Point(json["scale"]);
    _data->bones.push_back(std::move(bone));
  }

  void ReadSlot(const Json& json) {
    SkeletonSlot slot;
    slot.name = json.at("name").get<std::string>();
    slot.bone = Find(json.at("bone").get<std::string>());
    slot.attachment = json.value("wears", "");
    if (json.contains("color")) slot.color = ReadColor(json["color"].get<std::string>());
    _data->slots.push_back(std::move(slot));
  }

  void ReadSkin(const Json& slots, const std::string& path, SkeletonSkin& skin) {
    // A skin has one map of attachments for each slot, at the slot's index. The slots must
    // therefore be complete before the first skin is read.
    skin.resize(_data->slots.size());
    Each(slots, path, [&](const std::string& slot, const Json& attachments) {
      const auto index = static_cast<size_t>(FindSlot(slot));
      Each(attachments, path + slot + "/", [&](const std::string& name, const Json& json) {
        // The right side is evaluated first, so an attachment that fails leaves no empty entry
        // behind.
        skin[index][name] = ReadAttachment(name, _data->slots[index].bone, json);
      });
    });
  }

  SkeletonAttachment ReadAttachment(const std::string& name, int bone, const Json& json) {
    SkeletonAttachment attachment;
    attachment.name = name;
    // A plain pointer, since the data holds the attachment: a shared one would be a circle that is
    // never freed.
    attachment.owner = _data.get();
    // Without a rect it has a name to be worn by, but no corners and nothing to draw.
    if (!json.contains("rect")) return attachment;
    if (!_texture) throw Mistake("there is no sheet to cut it from");
    const Json& rect = json["rect"];
    const Vec2 corner = Point(rect), size{Finite(rect.at(2)), Finite(rect.at(3))};
    // In pixels of the sheet, like the rect, not counted from the rect's corner. It becomes the
    // origin of the attachment.
    const Vec2 pivot = json.contains("pivot") ? Point(json["pivot"]) : corner + size / 2;
    const Affine turn = Affine::From({}, json.value("rotation", 0.0f), {_unit, _unit});
    const Json grid = json.value("grid", Json{1, 1});
    // At most 33 * 33 = 1089 corners come of this, which 16-bit indices can count.
    const int columns = std::clamp(grid.at(0).get<int>(), 1, 32), rows = std::clamp(grid.at(1).get<int>(), 1, 32);
    attachment.texture = _texture;
    for (int row = 0; row <= rows; ++row)
      for (int column = 0; column <= columns; ++column) {
        const Vec2 part{static_cast<float>(column) / static_cast<float>(columns),
                        static_cast<float>(row) / static_cast<float>(rows)};
        const Vec2 pixel = corner + size * part;
        // Rows of the sheet count downwards but the skeleton's y goes up, hence pivot.y - pixel.y.
        // The texture coordinates keep the direction of the sheet.
        attachment.vertices.push_back(
            {turn.Apply({pixel.x - pivot.x, pivot.y - pixel.y}), {pixel.x / _sheet.x, pixel.y / _sheet.y}});
        // The last row and column only close the cells before them; no cell begins there.
        if (row == rows || column == columns) continue;
        // With 2 columns a row has 3 corners. The cell at row 0, column 1 has at = 1 and below =
        // 4, and its triangles are 4, 5, 2 and 4, 2, 1. Some of these corners are added only in
        // later rounds of the loop.
        const int at = row * (columns + 1) + column, below = at + columns + 1;
        for (int index : {below, below + 1, at + 1, below, at + 1, at})
          attachment.indices.push_back(static_cast<uint16_t>(index));
      }
    if (json.contains("bones")) Bend(attachment, bone, json["bones"]);
    for (const Vertex& corner : attachment.vertices)
      attachment.radius = std::max(attachment.radius, corner.position.Length());
    // A bent corner also has a place as seen from each bone that pulls it, and that can be farther
    // out than its place at the slot's bone.
    for (const SkeletonAttachment::Pull& pull : attachment.pulls)
      attachment.radius = std::max(attachment.radius, pull.position.Length());
    attachment.radius *= 1.01f;  // for what gets lost in rounding
    return attachment;
  }

  // Ties each corner to the bones, the nearer the stronger.
  void Bend(SkeletonAttachment& attachment, int slot_bone, const Json& bones) {
    // Where the bones stand in the setup pose. One pass is enough, because a parent's entry is
    // filled before its children ask for it.
    std::vector<Affine> world(_data->bones.size());
    for (size_t i = 0; i < world.size(); ++i) {
      const BonePose& setup = _data->bones[i].setup;
      const Affine local = Affine::From(setup.position, setup.rotation, setup.scale);
      const int parent = _data->bones[i].parent;
      world[i] = parent < 0 ? local : world[static_cast<size_t>(parent)] * local;
    }
    std::vector<size_t> pullers;
    for (const Json& bone : bones) {
      attachment.bones.push_back(bone.get<std::string>());
      pullers.push_back(static_cast<size_t>(Find(attachment.bones.back())));
    }
    // Throwing here drops the whole attachment, not only its bending.
    if (pullers.size() > SkeletonAttachment::kMostBones) throw Mistake("too many bones bend one picture");
    for (const Vertex& vertex : attachment.vertices) {
      const Vec2 corner = world[static_cast<size_t>(slot_bone)].Apply(vertex.position);
      // The pulls of all corners lie in one list, as many for each corner as there are bones and
      // in the order of those bones. With 3 bones, corner 2 has the pulls 6 to 8.
      const size_t first = attachment.pulls.size();
      float total = 0;
      for (const size_t bone : pullers) {
        // One pixel more, so that a corner right on a bone does not divide by zero.
        const float distance = (corner - Vec2{world[bone].tx, world[bone].ty}).Length() + _unit;
        // The cube makes the pull fade fast: distances of 1 and 2 give 1 and 0.125, which the
        // division by the total turns into 0.89 and 0.11.
        const float weight = 1 / (distance * distance * distance);
        // The corner as seen from this bone, so that it follows when the bone turns, moves or
        // grows.
        attachment.pulls.push_back({world[bone].Inverse().Apply(corner), weight});
        total += weight;
      }
      // With a sum of 1, the weighted mean over the bones in the setup pose is the corner itself.
      for (size_t i = first; i < attachment.pulls.size(); ++i) attachment.pulls[i].weight /= total;
    }
  }

  // A timeline with a mistake is left out and the others stay, but a mistake outside the lists,
  // such as a bad duration, costs the whole animation.
  void ReadAnimation(const std::string& name, const Json& json) {
    SkeletonAnimation animation;
    animation.name = name;
    animation.blend = json.value("blend", _blend);
    const std::string path = "animations/" + name + "/";
    Each(Member(json, "bones"), path + "bones/",
         [&](const std::string& bone, const Json& channels) { ReadBoneTimelines(animation, Find(bone), channels); });
    Each(Member(json, "colors"), path + "colors/", [&](const std::string& slot, const Json& keys) {
      animation.colors.push_back({FindSlot(slot), ReadKeys(animation, keys, [](const Json& key) {
                                    const Color color = ReadColor(key.at(1).get<std::string>());
                                    return Key{0, ReadEase(key, 2), {color.r, color.g, color.b, color.a}};
                                  })});
    });
    Each(Member(json, "attachments"), path + "attachments/", [&](const std::string& slot, const Json& keys) {
      SkeletonAnimation::AttachmentTimeline timeline{FindSlot(slot), {}};
      for (const Json& key : keys) timeline.keys.emplace_back(Time(animation, key), key.at(1).get<std::string>());
      animation.attachments.push_back(std::move(timeline));
    });
    Each(Member(json, "order"), path + "order/", [&](const std::string&, const Json& key) {
      SkeletonAnimation::OrderKey moved{Time(animation, key), {}};
      for (const auto& [slot, places] : key.at(1).items()) moved.moves.emplace_back(FindSlot(slot), places.get<int>());
      animation.order.push_back(std::move(moved));
    });
    Each(Member(json, "events"), path + "events/", [&](const std::string&, const Json& key) {
      animation.events.push_back({Time(animation, key), key.at(1).get<std::string>()});
    });
    // Comes after all timelines, since Time has raised the duration to the last key by then. A
    // duration in the file wins, even if it is shorter.
    animation.duration = json.value("duration", animation.duration);
    // Asked this way round, so that NaN is refused as well.
    if (!(animation.duration >= 0 && animation.duration < 1e6f)) throw Mistake("the duration is out of range");
    _data->animations[name] = std::move(animation);
  }

  // A mistake in one channel ends the reading of this bone, but the channels added before it
  // remain.
  void ReadBoneTimelines(SkeletonAnimation& animation, int bone, const Json& channels) {
    using Channel = SkeletonAnimation::Channel;
    for (const auto& [name, keys] : channels.items()) {
      if (name == "rotate") {
        animation.bones.push_back({bone, Channel::Rotate, ReadKeys(animation, keys, [](const Json& key) {
                                     return Key{0, ReadEase(key, 2), {Finite(key.at(1))}};
                                   })});
      } else if (name == "move" || name == "scale") {
        const bool move = name == "move";
        // Only moves are lengths in pixels: at 400 pixels per unit, a move by 40 becomes 0.1.
        const float unit = move ? _unit : 1;
        animation.bones.push_back(
            {bone, move ? Channel::Move : Channel::Scale, ReadKeys(animation, keys, [unit](const Json& key) {
               return Key{0, ReadEase(key, 3), {Finite(key.at(1)) * unit, Finite(key.at(2)) * unit}};
             })});
      } else {
        throw Mistake("a bone cannot '" + name + "'");
      }
    }
  }

  template <class F>
  std::vector<Key> ReadKeys(SkeletonAnimation& animation, const Json& json, const F& read) {
    std::vector<Key> keys;
    for (const Json& entry : json) {
      Key key = read(entry);
      // `read` gives only the ease and the values; the time is the first entry in every kind of
      // key and is set here.
      key.time = Time(animation, entry);
      // Equal times are refused too, so there is always a span above zero to divide by between two
      // neighbours.
      if (!keys.empty() && key.time <= keys.back().time) throw Mistake("the keys are not in order of time");
      keys.push_back(key);
    }
    // Whoever gets a timeline from here can count on a first and a last key.
    if (keys.empty()) throw Mistake("there is no key");
    return keys;
  }

  // A key's time; an animation lasts until its last key unless it says otherwise.
  static float Time(SkeletonAnimation& animation, const Json& key) {
    const float time = Finite(key.at(0));
    if (time < 0) throw Mistake("a time is below 0");
    // Reading a time also lengthens the animation, so a key's time should be read through here and
    // not straight from the JSON.
    animation.duration = std::max(animation.duration, time);
    return time;
  }

  // Fills the data already begun, which keeps its name. Texture, sheet and unit must be set before
  // ReadAttachment, which works with them.
  std::shared_ptr<SkeletonData> Placeholder() {
    _data->bones = {{"root", -1, {}}};
    _data->slots = {{"box", 0, "box", {}}};
    _texture = PlaceholderTexture();
    _sheet = {32, 32};
    _unit = 1.0f / 80;
    _data->skins["default"].resize(1);
    // The pivot is the middle of the lower edge, so the box stands on the root: 32 / 80 = 0.4
    // units high, and from -0.2 to 0.2 across.
    _data->skins["default"][0]["box"] = ReadAttachment("box", 0, {{"rect", {0, 0, 32, 32}}, {"pivot", {16, 32}}});
    return _data;
  }

  // Only referred to, so it must outlive the reader.
  const TextureSource& _textures;
  std::shared_ptr<SkeletonData> _data;
  std::shared_ptr<Texture> _texture;
  Vec2 _sheet;
  float _unit = 1, _blend = 0;
};

// Of several entries with the same name the first is found; -1 means none.
template <class T>
int IndexOf(const std::vector<T>& list, std::string_view name) {
  for (size_t i = 0; i < list.size(); ++i)
    if (list[i].name == name) return static_cast<int>(i);
  return -1;
}

}  // namespace

int SkeletonData::FindBone(std::string_view bone) const { return IndexOf(bones, bone); }
int SkeletonData::FindSlot(std::string_view slot) const { return IndexOf(slots, slot); }

std::shared_ptr<SkeletonData> ReadSkeleton(std::string_view json, const std::string& name,
                                           const TextureSource& textures) {
  return Reader(name, textures).Read(json);
}

}  // namespace engine
