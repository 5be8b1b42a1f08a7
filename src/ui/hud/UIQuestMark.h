#pragma once
#include "ui/hud/WorldAnchor.h"

// The mark over somebody or something that has to do with a quest. It belongs below UIManager::HUDRoot.
class UIQuestMark final : public Component {
 public:
  // Keeps it over an object's place, or over the head of a skeleton or a character.
  void Init(WorldAnchor anchor, Vec2 offset);
  void pOffset(Vec2 offset) { _offset = offset; }
  // Lets go of what it stood over, and hides.
  void Reset();
  // Pops up, or goes.
  void Show(bool show);
  void SetColor(Color color);

  static constexpr int16_t kOrder = WorldAnchor::kAfterCamera;
  void OnLateFrame() override;
  FIELDS(Component, _image)

 private:
  Ref<Image> _image;
  WorldAnchor _anchor;
  Vec2 _offset;
};
