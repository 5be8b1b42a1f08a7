#pragma once
#include "engine/ui/Event.h"
#include "engine/ui/PointerEvents.h"
#include "engine/ui/Widget.h"

namespace engine {

// A window onto something larger, which the finger pulls along. Only what is inside its rectangle shows and
// can be touched. The content is one of its children. It runs on real time: a paused game can still be
// scrolled.
class ScrollView : public Widget, public DragListener, public HoverListener {
 public:
  Ref<RectTransform> content;
  bool horizontal = false, vertical = true;
  bool locked = false;      // the finger does not move it
  float elasticity = 0.1f;  // seconds that it takes to come back from beyond its ends; 0: it never goes there
  float friction = 0.865f;  // the part of its speed that it loses in a second after the finger let go
  Vec2 velocity;            // of the content, in units a second
  Ref<RectTransform> bar;   // shows where one is; within a parent as high as the way is
  Event<> drag_ended;
  Event<> touched;  // a finger came onto it

  // 0 at the left and lower end, 1 at the right and upper one, and beyond while it is pulled over its ends.
  Vec2 Position() const;
  void SetPosition(Vec2 position);
  void Stop() { velocity = {}; }
  bool IsDragged() const { return _drag_id.has_value(); }
  // By the mouse wheel.
  void Turn(Vec2 turns);

  bool TakesPointer() const override { return true; }
  void PrepareContent(Brush& brush) override;
  void OnDragReady(const PointerEvent&) override { Stop(); }
  bool WantsDrag(Vec2 direction) const override;
  void OnBeginDrag(const PointerEvent& event) override;
  void OnDrag(const PointerEvent& event) override;
  void OnEndDrag(const PointerEvent& event) override;
  void OnPointerEnter(const PointerEvent&) override { touched.Tell(object()); }
  void OnEnabled() override;
  void OnDisabled() override;
  void OnLateFrame() override;
  void ListFields(FieldList& fields) override;

 protected:
  // From the lower left corner of the view to that of the content.
  Vec2 Offset() const;
  void PutContent(Vec2 offset);
  // The nearest offset at which the content covers the view; what is smaller than it stands above and on the
  // left.
  Vec2 Limited(Vec2 offset) const;
  // Where the content wants to come to rest while nobody drags it; `time` is how fast, in seconds.
  struct Rest {
    Vec2 offset;
    float time;
  };
  virtual std::optional<Rest> FindRest(Vec2 offset) const;

 private:
  void ShowBar();
  std::optional<int32_t> _drag_id;
  Vec2 _pulled;  // by the finger since the last frame
};

// One step of a spring that comes to rest at `target` without swinging, in about `time` seconds.
float SmoothDamp(float current, float target, float& velocity, float time, float seconds);

}  // namespace engine
