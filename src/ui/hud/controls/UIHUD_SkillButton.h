#pragma once
#include "ui/framework/Widgets.h"

class Player;
class SkillInfo;

// The picture of a skill on its button. It fills as the skill cools down, and is grey while the mana is short.
class UIHUD_SkillButton final : public Component {
 public:
  // None leaves the button empty.
  void SetSkill(const SkillInfo* skill);
  void ShowState(Player& hero, const SkillInfo& skill);

  FIELDS(Component, _back, _cover, _block, _lock)

 private:
  Ref<Image> _back, _cover;
  Ref<SceneObject> _block;  // shows on an empty one
  Ref<SceneObject> _lock;   // with the level that the skill asks for
};
