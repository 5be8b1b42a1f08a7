/*
 * Measures village frames by driving the real game through a headless journey. One figure counts
 * the processor time of painted frames against a single full-screen picture. The other collects
 * draw lists without painting them, first with the hero alone and then with a crowd, and divides
 * the two results. Each journey must have reached the village before the measuring helpers run.
 */
#include <ctime>

#include "app/camera/CameraManager.h"
#include "bench/Figure.h"
#include "engine/graphics/Renderer.h"
#include "engine/graphics/Screen.h"
#include "engine/graphics/Texture.h"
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
  // Asks again until the hero's own info is there; the guests are copies of it.
  journey.Until("a channel", [&] { return QvClient::Instance()->GetPlayerInfo(guest); });
  for (int32_t id = 1; id <= count; ++id) {
    // One message serves for all guests and only its id and x change, so guest 1 gets the hero's
    // id + 1 and x 0.65, guest 31 the id + 31 and x 20.15. Waiting for each arrival keeps the
    // message unchanged meanwhile.
    guest.set_id(guest.id() + 1);
    guest.mutable_position()->set_x(0.65f * static_cast<float>(id));
    const engine::Job<bool> arrival = RegionManager::Instance()->AddVillagePlayer(guest);
    journey.Until("a guest", [&] { return arrival.Done(); });
  }
}

// Everybody turns round once a second.
void KeepCrowdWalking(const engine::Engine& engine) {
  // Frames 0 to 59 give Right, 60 to 119 Left, which is a second each as the frames here last 1/60
  // second. The cast needs every entity of this manager to be an SCNetPlayer.
  for (const engine::Ref<Entity>& guest : SCNetPlayerManager::Instance()->pEntities())
    static_cast<SCNetPlayer&>(*guest)._moveType = engine.clock.frame / 60 % 2 ? EMoveType::Left : EMoveType::Right;
}

// What a frame costs up to the lists that would be handed to the driver, against a fixed piece of work.
double CostOfVillageFrame(journey::Journey& journey) {
  engine::Engine& engine = journey.engine();
  const engine::Camera& camera = CameraManager::Instance()->pMainCamera();
  journey.Wait(2);
  // Gathered once, after the wait, from what the camera shows. Frames that follow may end some of
  // these objects, so each reference is tested again before it draws.
  std::vector<engine::Ref<engine::Renderer>> renderers;
  for (engine::Renderer* renderer : engine.FindAll<engine::Renderer>())
    if (camera.Shows(renderer->object())) renderers.push_back(renderer);
  engine::DrawList list;
  const auto frame = [&] {
    KeepCrowdWalking(engine);
    engine.Advance(1.0 / 60);
    list.Clear();
    for (const auto& renderer : renderers)
      if (renderer && renderer->IsRunning() && renderer->IsIn(camera.Seen())) renderer->Draw(list);
    engine.Get<engine::Screen>().overlay(list);
  };
  std::vector<float> numbers(10'000);
  return bench::Ratio(frame, [&] {
    // Starting from 0, the values go to 1.41, 1.85 and on towards 2. They stay finite, and the
    // work is the same however often it runs.
    for (float& number : numbers) number = std::sqrt(number + 2);
    bench::Keep(numbers);
  });
}

// The time of all threads, as a driver without a graphics card draws on several.
double ProcessorSeconds(const std::function<void()>& work) {
  timespec before{}, after{};
  clock_gettime(CLOCK_PROCESS_CPUTIME_ID, &before);
  work();
  clock_gettime(CLOCK_PROCESS_CPUTIME_ID, &after);
  // The difference in nanoseconds may be negative and still adds up: from 1.9 s to 2.1 s is 1 -
  // 0.8 = 0.2 s.
  return static_cast<double>(after.tv_sec - before.tv_sec) + static_cast<double>(after.tv_nsec - before.tv_nsec) * 1e-9;
}

// What frames cost that are really painted, against filling the screen once with a picture.
double CostOfPainting(journey::Journey& journey) {
  constexpr int kFrames = 10, kTries = 5;
  engine::Screen& screen = journey.engine().Get<engine::Screen>();
  engine::Painter& painter = *screen.painter();
  const auto end = std::make_shared<engine::Texture>(engine::Picture{1, 1, {}});
  const auto picture =
      std::make_shared<engine::Texture>(engine::Picture{512, 512, std::vector<uint8_t>(512 * 512 * 4, 200)});
  engine::Mesh quad;
  // The corners at -1 and 1 span the whole target, with the picture's v running from 0 at y 1 to 1
  // at y -1.
  quad.AddQuad({engine::Vertex{{-1, -1}, {0, 1}}, engine::Vertex{{1, -1}, {1, 1}}, engine::Vertex{{1, 1}, {1, 0}},
                engine::Vertex{{-1, 1}, {0, 0}}});
  engine::DrawList list;
  const auto fill = [&] {
    list.Clear();
    list.Add({.vertices = quad.vertices, .indices = quad.indices, .texture = picture.get()});
    painter.Draw(list, {});
  };
  const auto frame = [&] {
    journey.engine().Advance(1.0 / 60);
    screen.DrawFrame();
  };
  const auto cost = [&](const std::function<void()>& draw) {
    return ProcessorSeconds([&] {
      for (int i = 0; i < kFrames; ++i) {
        draw();
        painter.Read(end.get());  // waits until all is drawn
      }
    });
  };
  // The first run of each is thrown away, or its one-time preparation would count as drawing.
  cost(frame), cost(fill);  // programs and pictures get ready
  // The least of the tries counts, since disturbances only add time. Taking turns lets a slow
  // spell of the machine touch both sides.
  double frames = HUGE_VAL, fills = HUGE_VAL;
  for (int i = 0; i < kTries; ++i) {
    frames = std::min(frames, cost(frame));
    fills = std::min(fills, cost(fill));
  }
  return frames / fills;
}

}  // namespace

FIGURE("village-painted: a painted frame of the village, against filling the screen once with a picture", 6) {
  // Declared before the journey and so destroyed after it: the folders outlast everything that
  // runs in them.
  const journey::FreshFolders folders;
  journey::Journey journey("village-painted", {.headless = true, .settings = {"log_level=error"}});
  journey.Do("do village");
  journey.Wait(2);
  return CostOfPainting(journey);
}

FIGURE("village-crowd: a frame of the village with 31 other heroes walking, against one with none", 3) {
  const journey::FreshFolders folders;
  journey::Journey journey("village-crowd", {.headless = true, .settings = {"log_level=error"}});
  journey.Do("do village");
  journey.Do("walk Statue_Town");
  // Must come before the crowd is invited. Both costs are ratios to the same fixed work, which
  // cancels out in the division: 6 with the crowd and 2 alone give 3.
  const double alone = CostOfVillageFrame(journey);
  InviteCrowd(journey, 31);
  return CostOfVillageFrame(journey) / alone;
}
