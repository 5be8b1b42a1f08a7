// The zooms between two depths of the map, and between two floors of the tower.
#include "engine/tween/Ease.h"
#include "game/hero/Player.h"
#include "game/map/Map.h"
#include "game/map/MapRoom.h"
#include "game/village/SCNetPlayerManager.h"

using namespace engine;

// Going from depth 1 to depth 2, the room left grows from 1 to 2 while it fades, and the room
// entered grows from 0.5 to 1 while it appears. Going back out, each runs the other way.
static constexpr float _depthAnimTime = 0.5f, _depthAnimTime_Inside = 1, _depthAnimTime_Outside = 1;  // seconds
static constexpr float kNearScale = 2, kFarScale = 0.5f;
static constexpr int32_t kPassageRange = 2;

// What a passage does to the layer of one room: it grows or shrinks around the hero, and comes or goes.
struct Map::Zoom {
  int32_t roomID;
  float scale_from, scale_to;
  bool appears;
  Ref<SceneObject> layer{};
  std::vector<Ref<MapRoom>> rooms{};

  // Without such a room the layer stays null, and Show and End then do nothing.
  void Begin(Map& map) {
    const MapRoom* room = map.GetRoom(roomID);
    if (!room) return;
    layer = &map.LayerOf(room->pDepth());
    for (MapRoom* near : map.GetRooms(*room, kPassageRange)) {
      near->EnableRenderer(true);
      rooms.push_back(near);
    }
  }

  // Only the scale is eased; the fade follows the time evenly.
  void Show(float part, Vec2 pivot) const {
    if (!layer) return;
    const float scale = std::lerp(scale_from, scale_to, EaseAt(Ease::OutQuad, part));
    layer->SetLocalScale({scale, scale, 1});
    // Holds the pivot still: a point p is drawn at p * scale + pivot * (1 - scale). With the pivot
    // at x = 3 and scale 2 the layer moves to -3, and 3 * 2 - 3 is 3 again.
    layer->SetPosition(pivot * (1 - scale));
    for (const Ref<MapRoom>& room : rooms)
      if (room) room->SetAlpha(appears ? part : 1 - part);
  }

  // The layer must return to scale 1 at the origin, or its rooms would stay displaced. Rooms that
  // vanished get their alpha back too, so that they are opaque when next shown.
  void End() const {
    if (!layer) return;
    layer->SetLocalScale({1, 1, 1});
    layer->SetPosition({});
    for (const Ref<MapRoom>& room : rooms) {
      if (!room) continue;
      room->SetAlpha(1);
      room->EnableRenderer(appears);
    }
  }
};

void Map::DepthAnimation(int32_t roomID_from, int32_t roomID_to, std::function<void()> onComplete) {
  // If a room is missing, or both have the same depth, this counts as going outward.
  const MapRoom *from = FindRoom(roomID_from), *to = FindRoom(roomID_to);
  const bool inward = from && to && from->pDepth() < to->pDepth();
  StartRoutine(CoPassage(
      {{roomID_from, 1, inward ? kNearScale : kFarScale, false}, {roomID_to, inward ? kFarScale : kNearScale, 1, true}},
      _depthAnimTime, std::move(onComplete)));
}

void Map::DepthAnimation_Inside(int32_t roomID, std::function<void()> onComplete) {
  StartRoutine(CoPassage({{roomID, 1, kNearScale, false}}, _depthAnimTime_Inside, std::move(onComplete)));
}

void Map::DepthAnimation_Outside(int32_t roomID, std::function<void()> onComplete) {
  StartRoutine(CoPassage({{roomID, kNearScale, 1, true}}, _depthAnimTime_Outside, std::move(onComplete)));
}

Task<> Map::CoPassage(std::vector<Zoom> zooms, float seconds, std::function<void()> onComplete) {
  // Passages take turns, since two at once would fight over the same layers and alphas.
  co_await Until([this] { return !_is_passing; });
  _is_passing = true;

  // Out of its room, the hero is neither zoomed nor faded.
  const Ref<Player> hero = Player::Instance();
  if (MapRoom* room = FindRoom(zooms.front().roomID)) room->RemoveEntity(hero.get());
  const Vec2 pivot = hero ? hero->GetPosV2() : Vec2();

  for (Zoom& zoom : zooms) zoom.Begin(*this);
  // The last step drawn has a part below 1, so it is End that sets the exact final values.
  for (float time = 0; time < seconds; time += engine().clock.real_frame_time) {
    for (const Zoom& zoom : zooms) zoom.Show(time / seconds, pivot);
    co_await NextFrame();
  }
  for (const Zoom& zoom : zooms) zoom.End();

  if (hero) {
    // Files the hero again, by the room id it has now, after its removal above.
    hero->SetMapRoom(hero->pRoomID());
    hero->object().SetLocalScale({1, 1, 1});
    hero->SetAlpha(1);
  }
  // Other players may have changed rooms meanwhile, and taken the zoom and the fade along.
  if (const SCNetPlayerManager* avatars = SCNetPlayerManager::Instance()) {
    for (const Ref<Entity>& avatar : avatars->pEntities()) {
      avatar->object().SetLocalScale({1, 1, 1});
      avatar->SetAlpha(1);
    }
  }
  // Cleared before the callback, so that a passage started there finds the way free.
  _is_passing = false;
  if (onComplete) onComplete();
}
