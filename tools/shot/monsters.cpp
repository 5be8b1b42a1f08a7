// Each kind of monster around the moment of its blows: at rest, winding up, and striking, for two skills.
#include "app/assets/ResourceManager.h"
#include "engine/graphics/Camera.h"
#include "engine/skeleton/SkeletonRenderer.h"
#include "tables/Character.h"
#include "tools/shot/Sample.h"

using namespace engine;

namespace {

struct Pose {
  const char* animation;
  float share;  // of the time until the blow falls
};
// The shares are fractions of the time of the blow: 0.65 stops the figure while it winds up, 1 at
// the blow itself. At 0 the idle figure keeps its first frame.
constexpr Pose kPoses[] = {{"idle", 0}, {"skill1", 0.65f}, {"skill1", 1}, {"skill2", 0.65f}, {"skill2", 1}};

void ShowPose(prefab body, const Pose& pose, SceneObject& stand) {
  auto* figure = ResourceManager::Instance().SpawnNow(body, &stand)->GetComponentInChildren<SkeletonRenderer>(true);
  figure->material.lit = false;
  figure->by_hand = true;
  const auto track = figure->skeleton().Play(pose.animation, false);
  // Without a track or without events there is no blow to measure by, and the figure stays at the
  // start. Otherwise the first event counts as the blow: if it comes at 0.8 s, a share of 0.65
  // advances the skeleton by 0.52 s.
  if (track && !track->animation->events.empty())
    figure->skeleton().Advance(track->animation->events.front().time * pose.share);
}

// The bodies of the bosses, or of all others: one for each skeleton.
std::vector<prefab> OneBodyOfEachKind(bool bosses) {
  // The key is the name of the skeleton. emplace leaves an existing entry alone, so the first row
  // of the table with a given skeleton supplies the body, and the map hands the bodies out sorted
  // by name.
  std::map<std::string, prefab> kinds;
  for (const auto* row : Table_Character_Monster::_list) {
    if ((row->_monster_type == EMonsterType::Boss) != bosses) continue;
    // The name of the skeleton is read from a spawned body, so each candidate is spawned for a
    // moment and then switched off.
    SceneObject* body = ResourceManager::Instance().SpawnNow(row->_res, nullptr);
    kinds.emplace(body->GetComponentInChildren<SkeletonRenderer>(true)->skeleton().Data().name, row->_res);
    body->SetActive(false);
  }
  std::vector<prefab> bodies;
  for (const auto& [name, body] : kinds) bodies.push_back(body);
  return bodies;
}

void ShowBlows(UIManager& ui, bool bosses) {
  constexpr size_t kAbreast = 2;
  const float width = bosses ? 1.5f : 0.7f, height = bosses ? 1.8f : 0.7f;
  const std::vector<prefab> bodies = OneBodyOfEachKind(bosses);
  // Two bodies of five poses each fill a line of ten columns. Seven ordinary bodies give 7 / 2 + 1
  // = 4 lines, and a half height of 4 * 0.7 / 2 = 1.4.
  const float half_height = static_cast<float>(bodies.size() / kAbreast + 1) * height / 2;
  const float half_width = static_cast<float>(kAbreast * std::size(kPoses) - 1) * width / 2;
  // The half width, with one column to spare, becomes a half height for a picture 9 wide and 16
  // high. For ordinary monsters that is (3.15 + 0.7) * 16 / 9, about 6.84, and the larger of the
  // two values fits both ways.
  ui.engine().FindFirst<Camera>()->size = std::max(half_height, (half_width + width) * 16 / 9);
  for (size_t i = 0; i < bodies.size() * std::size(kPoses); ++i) {
    const size_t column = i % (kAbreast * std::size(kPoses)), line = i / (kAbreast * std::size(kPoses));
    SceneObject& stand = ui.engine().Create("Stand");
    stand.SetPosition(
        {static_cast<float>(column) * width - half_width, half_height - static_cast<float>(line + 1) * height});
    ShowPose(bodies[i / std::size(kPoses)], kPoses[i % std::size(kPoses)], stand);
  }
}

}  // namespace

static Sample blows("Monsters:blows", [](UIManager& ui) { ShowBlows(ui, false); });
static Sample boss_blows("Monsters:bosses", [](UIManager& ui) { ShowBlows(ui, true); });
