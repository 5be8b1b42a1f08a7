#pragma once
#include "engine/core/Component.h"
#include "engine/core/Geometry.h"

enum class EEquipRarity : int32_t;

// The item that pops up over the hero who uses it: it bounces in, drifts up and fades.
class UseItem_Effect final : public engine::Component {
 public:
  // Plays it at a place of the world, with `unscaledTime` also while the game is paused. It ends with its object inactive.
  void Init(int32_t itemKey, engine::Vec3 position, bool unscaledTime = false);
  // Outlines the item in `fixedColor`; where that is (0, 0, 0, 0), in the colour of the rarity.
  void UpdateIconOutlineColor(EEquipRarity rarity, engine::Color fixedColor);

 private:
  engine::Task<> CoPlay(int32_t itemKey, engine::Vec3 position, bool unscaledTime);
};
