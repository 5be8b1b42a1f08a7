/*
 * Moves the view to another member of the party and swaps the hero's light for a copy under this
 * object. OnCreated makes the copy and puts the object to sleep; from then on the object's active
 * state tells whether it is following. StartFollow and StopFollow test that state first, so
 * repeated calls do nothing. The camera is moved by CoFollow, the light by a tween that StopFollow
 * kills.
 */
#include "game/spare/NetPlayerFollower.h"

#include "app/camera/CameraManager.h"
#include "game/hero/Player.h"
#include "game/map/Lantern.h"
#include "game/party/avatars/NetPlayerManager.h"

using namespace engine;

REGISTER_COMPONENT(NetPlayerFollower);

// In a dungeon the hero's light hangs on its lantern.
static Light* LightOfHero() {
  const Component* bearer = Player::Instance();
  // The lantern wins over the hero when both are there; with neither there is no light to copy,
  // and both light references stay empty.
  if (Lantern::Instance()) bearer = Lantern::Instance();
  return bearer ? bearer->object().GetComponentInChildren<Light>(true) : nullptr;
}

void NetPlayerFollower::OnCreated() {
  _light_player = LightOfHero();
  if (_light_player) {
    SceneObject& copy = Instantiate(_light_player->object(), &object());
    copy.SetLocalPosition({0, 0.32f, -1.5f});
    copy.SetLocalAngles({});
    copy.SetLocalScale({1, 1, 1});
    _light_follow = copy.GetComponent<Light>();
  }
  object().SetActive(false);
}

void NetPlayerFollower::StartFollow() {
  if (object().IsActive()) return;
  object().SetActive(true);
  if (_light_player) _light_player->SetEnabled(false);
  // Without a copied light the zoom and the lantern's sprites are left alone as well, since
  // LightUp does those too.
  if (_light_follow) LightUp();
  StartRoutine(CoFollow());
}

void NetPlayerFollower::StopFollow() {
  if (!object().IsActive()) return;
  _sequence.Kill();
  if (_light_player) _light_player->SetEnabled(true);
  if (Lantern* lantern = Lantern::Instance()) lantern->UpdateSprites();
  object().SetActive(false);
}

void NetPlayerFollower::LightUp() {
  Light& light = *_light_follow;
  light.SetEnabled(true);
  light.range = 10;
  light.intensity = 1;
  light.color = {};
  // The cone runs between 85 and 90, half a second a turn, until the tween is killed.
  _sequence = TweenTo(light, &Light::cone, 90, 0.5f).From(85).Loops(Tween::kForever, true);
  CameraManager::Instance()->ZoomOut(0.5f);
  if (Lantern* lantern = Lantern::Instance()) lantern->UpdateSprites(Lantern::EDarknessLevel::Level_1);
}

Hero* NetPlayerFollower::Target() {
  const std::vector<Ref<NetPlayer>> avatars = NetPlayerManager::All();
  if (avatars.empty()) return nullptr;
  // With 3 avatars, 0 to 2 name an avatar, 3 names the local hero, and 4 or more, as after the
  // party has shrunk, starts again at 0.
  if (_followNetPlayerIndex > avatars.size()) _followNetPlayerIndex = 0;
  if (_followNetPlayerIndex == avatars.size()) return Player::Instance();
  return avatars[_followNetPlayerIndex].get();
}

Task<> NetPlayerFollower::CoFollow() {
  constexpr float kGlideSeconds = 0.5f;
  // Chosen once, so the view stays with this hero until the routine ends. With no avatars it is
  // null and the loop never runs.
  const Spawned<Hero> target = Target();
  const Ref<CameraManager> cameras = CameraManager::Instance();
  const Vec2 start = cameras->object().Position().xy(), above{0, cameras->pAddY()};
  for (float elapsed = 0; target && cameras; elapsed += engine().clock.real_frame_time) {
    // Mixes from the fixed start to where the target is now. At 0.25 s the easing gives 0.75 of
    // the way; from 0.5 s on it gives 1, and the view sits on the target.
    cameras->Move(
        Mix(start, target->GetPosV2() + above, EaseAt(Ease::OutQuad, std::min(elapsed / kGlideSeconds, 1.0f))));
    co_await NextFrame();
  }
}
