/*
 * Stores the flags that are on and passes changes to matching players; setting a flag to its
 * present value returns early and restarts nothing.
 */
#include "engine/tween/Animator.h"

#include "engine/core/SceneObject.h"
#include "engine/tween/TweenPlayer.h"

namespace engine {

REGISTER_COMPONENT(Animator);

void Animator::SetBool(std::string_view flag, bool on) {
  if (on == GetBool(flag)) return;
  if (on) {
    _set.emplace(flag);
  } else {
    _set.erase(_set.find(flag));
  }
  for (TweenPlayer* player : object().GetComponentsInChildren<TweenPlayer>(true))
    if (player->flag == flag) player->GoTo(on);
}

}  // namespace engine
