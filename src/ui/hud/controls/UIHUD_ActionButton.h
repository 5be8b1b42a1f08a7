#pragma once
#include "enums/World.h"
#include "ui/framework/Widgets.h"

// The big button under the right thumb. Its picture says what the hero would do where it stands.
class UIHUD_ActionButton final : public Component, public engine::PressListener {
 public:
  void ShowAttack() { ShowPicture(_actionTex_Attack); }
  // Shows what is done with a map object of that kind.
  void ShowFor(EMapObjectType kind);

  void OnPointerDown(const engine::PointerEvent&) override;
  void OnPointerUp(const engine::PointerEvent&) override;
  FIELDS(Component, _actionIcon, _actionTex_Search, _actionTex_Door, _actionTex_Talk, _actionTex_Touch,
         _actionTex_Attack)

 private:
  void ShowPicture(const engine::SpritePointer& picture);

  Ref<Image> _actionIcon;
  engine::SpritePointer _actionTex_Search, _actionTex_Door, _actionTex_Talk, _actionTex_Touch, _actionTex_Attack;
};
