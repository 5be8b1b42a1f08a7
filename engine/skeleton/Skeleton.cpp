/*
 * Poses a tree of bones from timelines, decides what the slots show and builds triangle meshes
 * from both. Advance moves the track's time, then runs Pose, which works out the bone matrices and
 * then the slots, and tells events last, when listeners can read the new pose. Changes to the
 * figure raise `_changes`; Meshes and WideBox compare it with the count they last worked for and
 * rebuild only when asked. The bone matrices are kept without the figure's scale, so scale, size
 * and colour can be altered without posing again.
 */
#include "engine/skeleton/Skeleton.h"

namespace engine {
namespace {

using Key = SkeletonAnimation::Key;

float Shape(SkeletonEase ease, float t) {
  switch (ease) {
    case SkeletonEase::Step: return 0;
    case SkeletonEase::In: return t * t;
    case SkeletonEase::Out: return t * (2 - t);
    case SkeletonEase::Smooth: return t * t * (3 - 2 * t);
    case SkeletonEase::Linear: break;
  }
  return t;
}

// The keys' value at a time: the first one's before it, the last one's after it.
std::array<float, 4> Sample(const std::vector<Key>& keys, float time) {
  // Finds the first key later than the time; there must be at least one key. Of several keys at
  // the same time the last one wins. As b lies after the time and a does not, the span divided by
  // below cannot be zero.
  size_t next = 0;
  while (next < keys.size() && keys[next].time <= time) ++next;
  if (next == 0) return keys.front().value;
  if (next == keys.size()) return keys.back().value;
  const Key &a = keys[next - 1], &b = keys[next];
  // The ease belongs to the key where the span begins. With Step the part stays 0, so a's value
  // holds until b's time is reached.
  const float part = Shape(a.ease, (time - a.time) / (b.time - a.time));
  std::array<float, 4> value;
  for (size_t i = 0; i < value.size(); ++i) value[i] = a.value[i] + (b.value[i] - a.value[i]) * part;
  return value;
}

// Turns the short way round: from 350 to 10 degrees `turn` is 20, not -340, and a quarter of the
// way gives 10 - 20 * 0.75 = -5, which is 355. Part 1 ends on b's own rotation.
BonePose Between(const BonePose& a, const BonePose& b, float part) {
  const float turn = std::remainder(b.rotation - a.rotation, 360.0f);
  return {a.position + (b.position - a.position) * part, b.rotation - turn * (1 - part),
          a.scale + (b.scale - a.scale) * part};
}

// The slot must be in the list. The target is worked out before the erase, which makes `from`
// invalid: in 0 1 2 3, slot 1 moved by 2 goes to place 3 and gives 0 2 3 1.
void MoveSlot(std::vector<int>& order, int slot, int places) {
  const auto from = std::find(order.begin(), order.end(), slot);
  const auto last = static_cast<ptrdiff_t>(order.size()) - 1;
  const ptrdiff_t to = std::clamp<ptrdiff_t>(from - order.begin() + ptrdiff_t{places}, 0, last);
  order.erase(from);
  order.insert(order.begin() + to, slot);
}

}  // namespace

// `_skin` points into the map inside `_data`, so it stays valid because the skeleton holds on to
// its data.
Skeleton::Skeleton(std::shared_ptr<const SkeletonData> data)
    : _data(std::move(data)),
      _skin(&_data->skins.find("default")->second),
      _local(_data->bones.size()),
      _world(_data->bones.size()),
      _slots(_data->slots.size()) {
  SetToSetupPose();
}

// Does not pose; the new animation shows from the next Advance. The pose kept for blending is the
// one last shown, so a change in the middle of a blend goes on from there without a jump. With
// nothing playing there is no blend.
std::shared_ptr<SkeletonTrack> Skeleton::Play(std::string_view animation, bool loop) {
  const auto found = _data->animations.find(animation);
  if (found == _data->animations.end()) return nullptr;
  if (_track) {
    _track->_ended = true;
    _before = _local;
    _blended = 0;
  }
  // The pointer shares ownership of the whole data, so a track that somebody keeps can outlive the
  // skeleton.
  _track = std::make_shared<SkeletonTrack>(std::shared_ptr<const SkeletonAnimation>(_data, &found->second), loop);
  // The listener may start another animation itself; the caller still gets the track it asked for.
  // The function is copied first, so that a listener may replace `on_start` while it runs.
  const auto started = _track;
  if (const auto tell = on_start) tell(*started);
  return started;
}

// Time does not run backwards: negative steps and speeds count as 0. Blending follows the
// skeleton's speed but not the track's. The local `track` keeps the playing alive if a listener
// replaces it.
void Skeleton::Advance(float seconds) {
  const auto track = _track;
  const float step = std::max(0.0f, seconds * speed), end = track ? track->EndTime() : 0;
  _blended += step;
  if (!track) return Pose();

  const float after = track->_told;
  track->_time += step * std::max(0.0f, track->speed);
  const bool again = track->loop && end > 0 && track->_time >= end;
  if (again) {
    track->_time = std::fmod(track->_time, end);
  } else if (track->_time >= end) {
    track->_time = end;
    track->_ended = !track->loop;
  }
  track->_told = track->_time;
  Pose();
  // A loop that wraps tells in two goes. With an end of 2, a step from 1.9 to 2.2 leaves the time
  // at 0.2: first come the events after 1.9 up to 2, then those after -1 up to 0.2. Starting from
  // -1 lets in events at time 0.
  TellEvents(track, after, again ? end : track->_time);
  if (again) TellEvents(track, -1, track->_told);
}

void Skeleton::TellEvents(const std::shared_ptr<SkeletonTrack>& track, float after, float until) {
  for (const SkeletonEvent& event : track->animation->events) {
    // The lower end is left out and the upper one included, so an event exactly where one step
    // stops is not told again by the next.
    if (event.time <= after || event.time > until) continue;
    if (track != _track) return;  // a listener has started another animation
    if (const auto tell = on_event) tell(*track, event);
  }
}

void Skeleton::Pose() {
  PoseBones();
  PoseSlots();
  ++_changes;
}

void Skeleton::PoseBones() {
  const std::vector<SkeletonBone>& bones = _data->bones;
  // Starts afresh from the setup pose, because the timelines add to it or multiply it; on top of
  // the last pose they would pile up.
  for (size_t i = 0; i < bones.size(); ++i) _local[i] = bones[i].setup;
  if (_track) {
    for (const SkeletonAnimation::BoneTimeline& timeline : _track->animation->bones) {
      const std::array<float, 4> value = Sample(timeline.keys, _track->_time);
      BonePose& pose = _local[static_cast<size_t>(timeline.bone)];
      switch (timeline.channel) {
        case SkeletonAnimation::Channel::Rotate: pose.rotation += value[0]; break;
        case SkeletonAnimation::Channel::Move: pose.position += {value[0], value[1]}; break;
        case SkeletonAnimation::Channel::Scale: pose.scale = pose.scale * Vec2{value[0], value[1]}; break;
      }
    }
    if (!_before.empty()) {
      // A blend time of 0 fails this test at once, so the animation takes over without a
      // transition and nothing is divided by 0.
      if (_blended < _track->animation->blend) {
        const float part = _blended / _track->animation->blend;
        for (size_t i = 0; i < bones.size(); ++i) _local[i] = Between(_before[i], _local[i], part);
      } else {
        _before.clear();
      }
    }
  }
  // One pass is enough because a parent comes before its children, so its matrix is ready when
  // they need it.
  for (size_t i = 0; i < bones.size(); ++i) {
    const Affine local = Affine::From(_local[i].position, _local[i].rotation, _local[i].scale);
    _world[i] = bones[i].parent < 0 ? local : _world[static_cast<size_t>(bones[i].parent)] * local;
  }
}

void Skeleton::PoseSlots() {
  for (size_t i = 0; i < _slots.size(); ++i) {
    _slots[i].color = _data->slots[i].color;
    _slots[i].is_animated = false;
  }
  _animated_order.clear();
  if (!_track) return;
  const SkeletonAnimation& animation = *_track->animation;
  const float time = _track->_time;
  for (const auto& timeline : animation.colors) {
    const std::array<float, 4> value = Sample(timeline.keys, time);
    // A colour timeline replaces the slot's authored colour, where bone timelines build on the
    // setup pose.
    _slots[static_cast<size_t>(timeline.slot)].color = {value[0], value[1], value[2], value[3]};
  }
  for (const auto& timeline : animation.attachments) {
    // The last key reached wins. Before the first one the slot shows what it wears; a reached key
    // whose name is not found shows nothing.
    for (const auto& [from, name] : timeline.keys) {
      if (from > time) break;
      Slot& slot = _slots[static_cast<size_t>(timeline.slot)];
      slot.is_animated = true;
      slot.animated = Fit(FindAttachment(_data->slots[static_cast<size_t>(timeline.slot)].name, name));
    }
  }
  const SkeletonAnimation::OrderKey* moved = nullptr;
  for (const auto& key : animation.order)
    if (key.time <= time) moved = &key;
  // A key without moves puts the slots back into the skeleton's own order. Otherwise the moves are
  // applied one after another to a copy, so later ones count from where earlier ones left things.
  if (!moved || moved->moves.empty()) return;
  _animated_order = _order;
  for (const auto& [slot, places] : moved->moves) MoveSlot(_animated_order, slot, places);
}

// The stretch stands on the left so that it acts on the finished place in the figure, not within
// the bone's own axes. The index must be a valid one.
Affine Skeleton::BoneTransform(int bone) const {
  return Affine{Stretch().x, 0, 0, Stretch().y, 0, 0} * _world[static_cast<size_t>(bone)];
}

Vec2 Skeleton::BonePosition(std::string_view bone) const {
  const int index = _data->FindBone(bone);
  if (index < 0) return {};
  const Affine& world = _world[static_cast<size_t>(index)];
  return Vec2{world.tx, world.ty} * Stretch();
}

std::shared_ptr<const SkeletonAttachment> Skeleton::FindAttachment(std::string_view slot,
                                                                   std::string_view attachment) const {
  const int index = _data->FindSlot(slot);
  if (index < 0) return nullptr;
  for (const SkeletonSkin* skin : {_skin, &_data->skins.find("default")->second}) {
    const auto& worn = (*skin)[static_cast<size_t>(index)];
    if (const auto found = worn.find(attachment); found != worn.end()) return {_data, &found->second};
  }
  return nullptr;
}

// Looks up the bending bones by name once, so that drawing needs only indices. A single missing
// name leaves `bends` false, and the picture then follows its slot's bone.
Skeleton::Worn Skeleton::Fit(std::shared_ptr<const SkeletonAttachment> attachment) const {
  Worn worn{std::move(attachment)};
  if (!worn.attachment || worn.attachment->bones.empty()) return worn;
  for (size_t i = 0; i < worn.attachment->bones.size(); ++i) {
    const int bone = _data->FindBone(worn.attachment->bones[i]);
    if (bone < 0) return worn;
    worn.bones[i] = static_cast<uint16_t>(bone);
  }
  worn.bends = true;
  return worn;
}

bool Skeleton::SetAttachment(std::string_view slot, std::string_view attachment) {
  if (attachment.empty()) return PutAttachment(slot, nullptr);
  auto found = FindAttachment(slot, attachment);
  return found && PutAttachment(slot, std::move(found));
}

// While an animation decides what the slot shows, the new attachment is worn but stays unseen.
bool Skeleton::PutAttachment(std::string_view slot, std::shared_ptr<const SkeletonAttachment> attachment) {
  const int index = _data->FindSlot(slot);
  if (index < 0) return false;
  _slots[static_cast<size_t>(index)].worn = Fit(std::move(attachment));
  ++_changes;
  return true;
}

std::shared_ptr<const SkeletonAttachment> Skeleton::Attachment(std::string_view slot) const {
  const int index = _data->FindSlot(slot);
  return index < 0 ? nullptr : _slots[static_cast<size_t>(index)].worn.attachment;
}

bool Skeleton::SetSkin(std::string_view skin) {
  const auto found = _data->skins.find(skin);
  if (found == _data->skins.end()) return false;
  _skin = &found->second;
  // Hangs up the same names again from the new skin. What was borrowed from another skeleton
  // stays, and so does a piece that neither this skin nor "default" has. Pieces shown by an
  // animation change with the next pose.
  for (size_t i = 0; i < _slots.size(); ++i) {
    const auto& worn = _slots[i].worn.attachment;
    if (worn && worn->owner == _data.get()) SetAttachment(_data->slots[i].name, worn->name);
  }
  return true;
}

// The track goes before the pose is taken, or its timelines would still act. Skin and separators
// stay as they are.
void Skeleton::SetToSetupPose() {
  if (_track) _track->_ended = true;
  _track = nullptr;
  _before.clear();
  _order.resize(_slots.size());
  std::iota(_order.begin(), _order.end(), 0);
  for (size_t i = 0; i < _slots.size(); ++i)
    _slots[i].worn = Fit(FindAttachment(_data->slots[i].name, _data->slots[i].attachment));
  Pose();
}

void Skeleton::MoveInDrawOrder(std::string_view slot, int places) {
  const int index = _data->FindSlot(slot);
  if (index >= 0) MoveSlot(_order, index, places);
  ++_changes;
}

void Skeleton::SetSeparators(std::vector<std::string> slots) {
  _separators = std::move(slots);
  for (size_t i = 0; i < _slots.size(); ++i)
    _slots[i].separates = std::find(_separators.begin(), _separators.end(), _data->slots[i].name) != _separators.end();
  ++_changes;
}

std::span<const SkeletonMesh> Skeleton::Meshes() const {
  // Scale, size and colour are public and change without raising `_changes`, so they are compared
  // here too.
  const Look look{_changes, Stretch(), color};
  if (look != _drawn) Draw();
  _drawn = look;
  return std::span(_meshes).first(_mesh_count);
}

Rect Skeleton::Box(int part) const {
  std::optional<Rect> box;
  for (const SkeletonMesh& mesh : Meshes())
    if (part < 0 || mesh.part == part) box = box ? box->With(mesh.box) : mesh.box;
  return box.value_or(Rect());
}

Rect Skeleton::WideBox() const {
  // The stretch is applied to the stored box on the way out, so a turn to the other side needs no
  // new search.
  if (std::exchange(_wide_box_of, _changes) != _changes) _wide_box = FindWideBox();
  return Affine{Stretch().x, 0, 0, Stretch().y, 0, 0}.ApplyBox(_wide_box);
}

// A corner that several bones pull lies between the places where each of them would have it.
Rect Skeleton::FindWideBox() const {
  std::optional<Rect> box;
  for (size_t i = 0; i < _slots.size(); ++i) {
    // Tint and texture are not looked at, so slots that Draw leaves out can still widen the box.
    const Worn& worn = _slots[i].Shown();
    if (!worn.attachment) continue;
    const Rect around_bone = Rect::Around({}, Vec2{2, 2} * worn.attachment->radius);
    const auto add = [&](int bone) {
      const Rect area = _world[static_cast<size_t>(bone)].ApplyBox(around_bone);
      box = box ? box->With(area) : area;
    };
    if (!worn.bends) add(_data->slots[i].bone);
    for (size_t bone = 0; worn.bends && bone < worn.attachment->bones.size(); ++bone) add(worn.bones[bone]);
  }
  return box.value_or(Rect());
}

void Skeleton::Draw() const {
  size_t& used = _mesh_count;
  used = 0;
  int part = 0;
  for (const int index : _animated_order.empty() ? _order : _animated_order) {
    const Slot& slot = _slots[static_cast<size_t>(index)];
    // Counted before the slot may be skipped, so an empty separator still begins a new part.
    if (slot.separates) ++part;
    const Worn& worn = slot.Shown();
    const auto& shown = worn.attachment;
    const Color tint = slot.color * color;
    if (!shown || !shown->texture || tint.a <= 0) continue;
    // Only neighbours in the order share a mesh, since joining others would change what covers
    // what: textures A A B A in one part give three meshes. Entries beyond `used` stay in the
    // vector for later drawings.
    if (used == 0 || _meshes[used - 1].part != part || _meshes[used - 1].texture != shown->texture) {
      if (_meshes.size() == used) _meshes.emplace_back();
      _meshes[used].part = part;
      _meshes[used].texture = shown->texture;
      _meshes[used++].mesh.Clear();
    }
    AddTo(_meshes[used - 1].mesh, worn, _data->slots[static_cast<size_t>(index)].bone, tint.Packed());
  }
  for (size_t i = 0; i < used; ++i) _meshes[i].box = _meshes[i].mesh.Box();
}

void Skeleton::AddTo(Mesh& mesh, const Worn& worn, int bone, uint32_t tint) const {
  // Copied at a stroke, then brought into place: there are hundreds of corners a figure, in every frame.
  const SkeletonAttachment& attachment = *worn.attachment;
  const size_t first = mesh.vertices.size(), first_index = mesh.indices.size();
  mesh.indices.insert(mesh.indices.end(), attachment.indices.begin(), attachment.indices.end());
  mesh.vertices.insert(mesh.vertices.end(), attachment.vertices.begin(), attachment.vertices.end());
  // The attachment's indices count from its own first corner; behind 4 corners already there, 0 1
  // 2 become 4 5 6.
  for (uint16_t& index : std::span(mesh.indices).subspan(first_index)) index = static_cast<uint16_t>(index + first);
  const std::span<Vertex> vertices = std::span(mesh.vertices).subspan(first);
  for (Vertex& vertex : vertices) vertex.color = tint;
  if (!worn.bends) {
    const Affine place = BoneTransform(bone);
    for (Vertex& vertex : vertices) vertex.position = place.Apply(vertex.position);
    return;
  }
  const size_t count = attachment.bones.size();
  std::array<Affine, SkeletonAttachment::kMostBones> bones;
  for (size_t i = 0; i < count; ++i) bones[i] = _world[worn.bones[i]];
  const Vec2 stretch = Stretch();
  // The pulls lie corner by corner, `count` for each, so the pointer simply runs on. Weights 0.75
  // and 0.25 on places (2, 0) and (6, 0) give (3, 0). The stretch follows once, after the sum.
  const SkeletonAttachment::Pull* pull = attachment.pulls.data();
  for (Vertex& vertex : vertices) {
    Vec2 position;
    for (size_t i = 0; i < count; ++i, ++pull) position += bones[i].Apply(pull->position) * pull->weight;
    vertex.position = position * stretch;
  }
}

}  // namespace engine
