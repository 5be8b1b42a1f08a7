#pragma once
#include "enums/Combat.h"
#include "ui/framework/Widgets.h"

class Buff;
class Character;
namespace engine {
class SpriteRenderer;
}

// The picture of one buff: in the Image of its object, or in its SpriteRenderer when it stands in the world.
class UIBuffIcon final : public Component {
 public:
  void Show(const Buff& buff, int32_t sortingLayer, int32_t sortingOrder);
  void Hide();

 private:
  EBufType _buffType{};
};

// A row of the buffs that a character has. Its child "_buffIconSource" is the first of them, and is copied.
class UIBuffIcons final : public Component {
 public:
  // Follows that character from now on.
  void Show(Character* owner);
  UIBuffIcon& GetBuffIcon(size_t index);

  void OnCreated() override;
  void OnFixedStep() override;
  FIELDS(Component, _buffIconSource, _gap, _buffIconMax)

 private:
  Ref<SceneObject> _buffIconSource;
  float _gap = 36;  // from one icon to the next
  int32_t _buffIconMax = 15;
  std::vector<Ref<UIBuffIcon>> _buffIcons;
  Ref<Character> _owner;
};
