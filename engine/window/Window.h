#pragma once
#include "engine/graphics/Picture.h"

namespace engine {

class Input;
class Painter;

// The game's window, or an invisible one where there is no display. It owns the OpenGL context.
class Window {
 public:
  struct Options {
    std::string title;
    Picture icon;
    int width = 720, height = 1280;
    bool visible = true;
  };
  explicit Window(const Options& options);
  ~Window();

  // In pixels.
  int Width() const;
  int Height() const;
  // None if there is no OpenGL here: the game then runs without a picture.
  Painter* painter() const;

  // Reports what the player did to `input`. False once the system wants the game to end.
  bool Poll(Input& input);
  bool IsAskedToClose() const;  // since the last Poll, by its X or the keys for that
  bool IsShown() const;         // neither hidden nor made small
  // Shows what has been drawn.
  void Swap();

 private:
  struct Parts;
  std::unique_ptr<Parts> _parts;
};

// Paces the main loop: says how long each frame took, and waits until the next one is due.
class FrameTimer {
 public:
  // Frames a second; 0 runs as fast as it can. May change at any time.
  void SetTarget(int frames_a_second) { _target = frames_a_second; }
  int Target() const { return _target; }
  // Waits, then gives the seconds since the last call, at most a third after a stall.
  double Next();

 private:
  using Clock = std::chrono::steady_clock;
  int _target = 60;
  std::optional<Clock::time_point> _last;
};

}  // namespace engine
