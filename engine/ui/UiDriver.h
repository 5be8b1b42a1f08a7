#pragma once
#include "engine/core/Geometry.h"

namespace engine {

class Engine;
class RectTransform;

// Uses the UI as a player would, by the names of widgets: for tests, and for journeys through the whole game.
// Each call runs the frames that it takes. Names are as in SceneObject::Find; the first one that shows is
// meant.
class UiDriver {
 public:
  explicit UiDriver(Engine& engine, double frame = 1.0 / 60) : _engine(engine), _frame(frame) {}

  // False, and a log line, if no such widget shows.
  bool Tap(std::string_view name);
  // In pixels.
  bool Drag(std::string_view name, Vec2 way, int frames = 10);
  // Taps the field, then writes.
  bool Type(std::string_view field, std::string text);
  void PressEnter();

  void Press(Vec2 point, int finger = 0);
  void MoveTo(Vec2 point, int finger = 0);
  void Release(int finger = 0);
  void Wait(double seconds);

  RectTransform* Find(std::string_view name) const;

 private:
  Engine& _engine;
  double _frame;
  std::map<int, Vec2> _fingers;
};

}  // namespace engine
