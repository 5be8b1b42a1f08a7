#pragma once
#include "engine/core/Component.h"
#include "engine/tween/Tween.h"

class Monster;
class MonsterStatus;
class UIBuffIcons;
namespace engine {
class SpriteRenderer;
}

// The parts of one kind of bar.
class MonsterInfoCoutrol final : public engine::Component {
 public:
  engine::Ref<engine::SceneObject> _hpBack, _hpBack_quest;  // the frame, and that for a monster of the hero's quest
  engine::Ref<engine::SpriteRenderer> _hpProgress;
  engine::Ref<UIBuffIcons> _buffIcons;

  void ListFields(engine::FieldList& fields) override;
};

// The bar over a monster's head, from its first wound on: it drains towards the hit points that are left, and flashes at
// each wound. Bosses have theirs in the HUD instead.
class MonsterInfo final : public engine::Component {
 public:
  // Follows that monster, below which it hangs.
  void Init(Monster& monster);
  void SetAlpha(float alpha);
  // The table key of its monster; 0 without one.
  int32_t GetMonsterBaseKey() const;

  void OnLateFrame() override;
  void ListFields(engine::FieldList& fields) override;

 private:
  bool IsWorthShowing() const;
  void Flash();

  engine::Ref<MonsterInfoCoutrol> _normal, _elite;
  engine::Ref<MonsterInfoCoutrol> _control;  // the one in use; none for a boss
  engine::Spawned<Monster> _monster;
  float _hp = -1;           // what it shows
  int32_t _target_hp = -1;  // what it is on its way to
  engine::Tween _flash;
};
