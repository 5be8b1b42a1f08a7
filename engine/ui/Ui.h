#pragma once
#include "engine/core/Ref.h"
#include "engine/ui/PointerEvents.h"

namespace engine {

class Canvas;
class Component;
class DrawList;
class Engine;
class RectTransform;
class SceneObject;
class TextInput;
struct Brush;

// All canvases of an engine: lays them out, draws them over the world and hands them the fingers. It also
// begins each frame of the Input. A service: engine.Get<Ui>().
class Ui {
 public:
  Ui();

  // In pixels; 720 x 1280 without a window. Canvases follow it from the next frame on.
  Vec2 ScreenSize() const;

  // The front-most object that takes the pointer at a point of the screen.
  SceneObject* Hit(Vec2 point) const;
  // All of them, from front to back; on one canvas or on all.
  std::vector<SceneObject*> HitAll(Vec2 point, const Canvas* only = nullptr) const;
  bool IsOverUi(Vec2 point) const { return Hit(point) != nullptr; }

  // Everything that shows, in pixels of the screen, from back to front.
  void Draw(DrawList& list) const;

  // Brings all that waits for it up to date. Every frame does it before it draws.
  void Layout();
  void WaitForLayout(RectTransform& rect);

  Ref<TextInput> focused;  // the field that is written into

  // As if the player had waited since his last press: the next one counts, whatever it hits.
  void ForgetLastPress() { _last_press = {}; }

  void Add(Canvas& canvas);
  void Remove(Canvas& canvas);

 private:
  struct Finger {
    PointerEvent event;
    Ref<SceneObject> pressed_hit;         // what it came down on
    Ref<Component> pressed, dragged;      // who was told of the press, and of the drag
    std::vector<Ref<Component>> entered;  // who knows that it is over them
    bool has_left = false;                // it has moved far enough to drag
  };
  struct LastPress {
    Vec2 place;
    Ref<Component> meant;  // who heard of it, or would have
    double time = -1;      // -1: long ago
  };
  static void DrawTree(const Canvas& canvas, const SceneObject& object, const Brush& outer);
  static void Prepare(const RectTransform& rect, Brush& brush);
  // Calls `visit` from front to back while it answers true.
  static bool VisitHits(const SceneObject& object, Vec2 point, const std::function<bool(SceneObject&)>& visit);
  // What a finger touches: the UI, or else something in the world.
  SceneObject* Under(const PointerEvent& event) const;
  float Pixels(float units) const;  // on a canvas of 720 x 1280
  bool HasJustComeUp(const Component* pressed) const;
  Component* TakePress(Component* pressed, Vec2 place);
  void FollowScreen();
  void ReadFingers();
  void Press(Finger& finger);
  void Move(Finger& finger);
  void Release(Finger& finger);
  void UpdateHover(Finger& finger, bool is_down);

  Engine& _engine;
  Vec2 _fitted_to{720, 1280};
  std::vector<Ref<Canvas>> _canvases;  // from back to front
  std::vector<Ref<RectTransform>> _waiting;
  bool _is_laying_out = false;
  std::map<int32_t, Finger> _fingers;
  LastPress _last_press;
};

}  // namespace engine
