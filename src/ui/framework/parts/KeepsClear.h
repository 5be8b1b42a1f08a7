#pragma once
#include "ui/framework/Widgets.h"

// Marks what the player reads: titles, questions, what the guide says. Notices keep off it.
class KeepsClear final : public Component {
 public:
  // Finds how far a box of the screen has to move up to cover none of them, or else down; 0 where there is no room.
  static float WayAround(engine::Rect box);

  void OnEnabled() override;
  void OnDisabled() override;
};
