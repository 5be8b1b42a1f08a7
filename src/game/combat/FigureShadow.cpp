#include "engine/graphics/SpriteRenderer.h"
#include "engine/skeleton/SkeletonRenderer.h"
#include "game/combat/Character.h"
#include "game/map/MapRoom.h"

namespace {

// The shadow below the skeleton of its parent. It fades with the figure, and stays on the floor under one that flies.
class FigureShadow final : public engine::Component {
 public:
  void OnStarted() override {
    _picture = GetComponent<engine::SpriteRenderer>();
    _figure = object().GetComponentInParent<engine::SkeletonRenderer>();
  }
  void OnParentChanged(const engine::SceneObject&, engine::Keep) override { _knows_fighter = false; }

  void OnLateFrame() override {
    if (!_picture || !_figure) return;
    if (!std::exchange(_knows_fighter, true)) _fighter = object().GetComponentInParent<Character>();
    const MapRoom* room = _fighter ? _fighter->FindRoom() : nullptr;
    const float height = room ? std::max(0.0f, _fighter->GetPosV2().y - room->GetPos_Bottom()) : 0;
    _picture->color.a = _figure->skeleton().color.a * std::max(0.0f, 1 - height / kHighest);
    if (height != std::exchange(_height, height)) object().SetLocalPosition({0, -height / _figure->object().Scale().y});
  }

 private:
  static constexpr float kHighest = 1.5f;  // from there on a figure has none

  engine::Ref<engine::SpriteRenderer> _picture;
  engine::Ref<engine::SkeletonRenderer> _figure;
  engine::Ref<Character> _fighter;
  bool _knows_fighter = false;
  float _height = 0;
};
REGISTER_COMPONENT(FigureShadow);

}  // namespace
