#include "engine/skeleton/SkeletonRenderer.h"
#include "game/hero/Player.h"

namespace {

// Lets the figure on or below its object face the local player, looking round once a second.
class LookAtPlayer final : public engine::Component {
 public:
  void OnEnabled() override {
    CancelCall("look");
    CallLater(
        "look", 1, [this] { Look(); }, 1);
  }

 private:
  void Look() {
    auto* figure = object().GetComponentInChildren<engine::SkeletonRenderer>(true);
    const Player* player = Player::Instance();
    if (figure && player) figure->skeleton().scale.x = object().Position().x < player->GetPosV2().x ? 1 : -1;
  }
};
REGISTER_COMPONENT(LookAtPlayer);

}  // namespace
