#pragma once
#include "engine/skeleton/SkeletonData.h"

namespace engine {

// One playing of an animation. Whoever started it may keep it: it reads as ended once another one has taken
// its place, or once it has played to its end.
class SkeletonTrack {
 public:
  SkeletonTrack(std::shared_ptr<const SkeletonAnimation> animation, bool loop)
      : animation(std::move(animation)), loop(loop) {}

  const std::shared_ptr<const SkeletonAnimation> animation;
  const bool loop;
  float speed = 1;

  float Time() const { return _time; }  // seconds into the animation
  float EndTime() const { return animation->duration; }
  bool Ended() const { return _ended; }

 private:
  friend class Skeleton;
  float _time = 0;
  float _told = -1;  // events up to this time have been told
  bool _ended = false;
};

// What a skeleton looks like now: triangles over one texture. `part` counts the separators below it.
struct SkeletonMesh {
  int part = 0;
  std::shared_ptr<Texture> texture;
  Mesh mesh;
  Rect box;  // around the mesh
};

// A posed figure of bones that wears pictures and plays animations. It is small: everything heavy is shared.
class Skeleton {
 public:
  explicit Skeleton(std::shared_ptr<const SkeletonData> data);
  const SkeletonData& Data() const { return *_data; }

  float speed = 1;   // of all animations
  Vec2 scale{1, 1};  // of the whole figure; x below 0 faces left
  float size = 1;    // multiplies `scale`, for figures that come in several sizes
  Color color;       // of the whole figure
  std::function<void(SkeletonTrack&)> on_start;
  std::function<void(SkeletonTrack&, const SkeletonEvent&)> on_event;

  // Takes the place of what is playing. None, and nothing changes, when there is no such animation.
  std::shared_ptr<SkeletonTrack> Play(std::string_view animation, bool loop);
  const std::shared_ptr<SkeletonTrack>& Playing() const { return _track; }
  // Moves the time on, poses the bones, then tells the events that were passed.
  void Advance(float seconds);

  // In the figure's own space, facing included; (0, 0) when there is no such bone.
  Vec2 BonePosition(std::string_view bone) const;
  // The same for an index of the data's bones, with rotation and scale.
  Affine BoneTransform(int bone) const;

  // False when the slot or the attachment is missing. An empty name takes off what hangs there.
  bool SetAttachment(std::string_view slot, std::string_view attachment);
  // What this skeleton's skins hold for a slot, worn or not; none when missing.
  std::shared_ptr<const SkeletonAttachment> FindAttachment(std::string_view slot, std::string_view attachment) const;
  // Hangs up any skeleton's attachment, or none. False when the slot is missing.
  bool PutAttachment(std::string_view slot, std::shared_ptr<const SkeletonAttachment> attachment);
  // What hangs on a slot; none when nothing does.
  std::shared_ptr<const SkeletonAttachment> Attachment(std::string_view slot) const;

  // Attachments come from this skin first, then from "default". False when there is no such skin.
  bool SetSkin(std::string_view skin);
  // Bones, attachments, colours and draw order as authored; what is playing stops.
  void SetToSetupPose();

  // Slot indices, back to front.
  const std::vector<int>& DrawOrder() const { return _order; }
  // Towards the viewer by `places`, or back; stops at the ends.
  void MoveInDrawOrder(std::string_view slot, int places);
  // From now on each of these slots begins a new part of the drawing.
  void SetSeparators(std::vector<std::string> slots);
  const std::vector<std::string>& Separators() const { return _separators; }

  // What it looks like now, back to front. Valid until the skeleton changes.
  std::span<const SkeletonMesh> Meshes() const;
  // Around one part of the drawing, or (-1) around all of it.
  Rect Box(int part = -1) const;
  // One that holds all of it but is wider, and far sooner found: for figures that nobody may see.
  Rect WideBox() const;

 private:
  struct Worn {
    std::shared_ptr<const SkeletonAttachment> attachment;
    std::array<uint16_t, SkeletonAttachment::kMostBones> bones{};  // of this skeleton, which bend it
    bool bends = false;
  };
  struct Slot {
    Worn worn;
    Worn animated;  // instead, while an animation says so
    bool is_animated = false;
    bool separates = false;
    Color color;

    const Worn& Shown() const { return is_animated ? animated : worn; }
  };

  Worn Fit(std::shared_ptr<const SkeletonAttachment> attachment) const;
  void Pose();
  void PoseBones();
  void PoseSlots();
  void TellEvents(const std::shared_ptr<SkeletonTrack>& track, float after, float until);
  Vec2 Stretch() const { return scale * size; }
  void Draw() const;
  Rect FindWideBox() const;
  void AddTo(Mesh& mesh, const Worn& worn, int bone, uint32_t tint) const;

  std::shared_ptr<const SkeletonData> _data;
  const SkeletonSkin* _skin;
  std::shared_ptr<SkeletonTrack> _track;
  std::vector<BonePose> _local;
  std::vector<BonePose> _before;  // the pose that the current animation took over
  float _blended = 0;             // seconds since then
  std::vector<Affine> _world;     // without `scale`
  std::vector<Slot> _slots;
  std::vector<int> _order, _animated_order;  // the second is empty unless an animation moves slots
  std::vector<std::string> _separators;

  // The meshes, and what they were made for.
  struct Look {
    uint32_t changes = 0;
    Vec2 stretch;
    Color color;
    friend bool operator==(const Look&, const Look&) = default;
  };
  uint32_t _changes = 1;
  mutable uint32_t _wide_box_of = 0;
  mutable Rect _wide_box;  // without `scale`
  mutable Look _drawn;
  mutable std::vector<SkeletonMesh> _meshes;
  mutable size_t _mesh_count = 0;
};

}  // namespace engine
