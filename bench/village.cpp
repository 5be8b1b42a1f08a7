#include "app/camera/CameraManager.h"
#include "bench/Figure.h"
#include "engine/graphics/Renderer.h"
#include "engine/graphics/Screen.h"
#include "game/realtime/QvClient.h"
#include "game/village/RegionManager.h"
#include "game/village/SCNetPlayer.h"
#include "game/village/SCNetPlayerManager.h"
#include "journey/Journey.h"
#include "journey/Journeys.h"
#include "net/messages/player_event.proto.txt.pb.h"

namespace {

// Doubles of the hero, spread over the whole village.
void InviteCrowd(journey::Journey& journey, int32_t count) {
  PlayerEvent::PlayerInfo guest;
  journey.Until("a channel", [&] { return QvClient::Instance()->GetPlayerInfo(guest); });
  for (int32_t id = 1; id <= count; ++id) {
    guest.set_id(guest.id() + 1);
    guest.mutable_position()->set_x(0.65f * static_cast<float>(id));
    const engine::Job<bool> arrival = RegionManager::Instance()->AddVillagePlayer(guest);
    journey.Until("a guest", [&] { return arrival.Done(); });
  }
}

// Everybody turns round once a second.
void KeepCrowdWalking(const engine::Engine& engine) {
  for (const engine::Ref<Entity>& guest : SCNetPlayerManager::Instance()->pEntities())
    static_cast<SCNetPlayer&>(*guest)._moveType = engine.clock.frame / 60 % 2 ? EMoveType::Left : EMoveType::Right;
}

// What a frame costs up to the lists that would be handed to the driver, against a fixed piece of work.
double CostOfVillageFrame(journey::Journey& journey) {
  engine::Engine& engine = journey.engine();
  const engine::Camera& camera = CameraManager::Instance()->pMainCamera();
  journey.Wait(2);
  std::vector<engine::Ref<engine::Renderer>> renderers;
  for (engine::Renderer* renderer : engine.FindAll<engine::Renderer>())
    if (camera.Shows(renderer->object())) renderers.push_back(renderer);
  engine::DrawList list;
  const auto frame = [&] {
    KeepCrowdWalking(engine);
    engine.Advance(1.0 / 60);
    list.Clear();
    for (const auto& renderer : renderers)
      if (renderer && renderer->IsRunning() && renderer->Bounds().Overlaps(camera.Seen())) renderer->Draw(list);
    engine.Get<engine::Screen>().overlay(list);
  };
  std::vector<float> numbers(10'000);
  return bench::Ratio(frame, [&] {
    for (float& number : numbers) number = std::sqrt(number + 2);
    bench::Keep(numbers);
  });
}

}  // namespace

FIGURE("village-crowd: a frame of the village with 31 other heroes walking, against one with none", 3) {
  const journey::FreshFolders folders;
  journey::Journey journey("village-crowd", {.headless = true, .settings = {"log_level=error"}});
  journey.Do("do village");
  journey.Do("walk Statue_Town");
  const double alone = CostOfVillageFrame(journey);
  InviteCrowd(journey, 31);
  return CostOfVillageFrame(journey) / alone;
}
