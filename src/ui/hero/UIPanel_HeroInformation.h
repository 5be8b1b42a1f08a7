#pragma once
#include "game/items/ItemInfo.h"
#include "ui/framework/UIPanel_Base.h"

class Hero;

// The sheet of a hero: its looks, its numbers and what it wears.
class UIPanel_HeroInformation final : public UIPanel_Base {
 public:
  // Fills it. Without `equips` it shows what the player's own hero wears.
  void Init(Hero* hero, const EquipMap* equips = nullptr, std::function<void()> onHide = {});
};
