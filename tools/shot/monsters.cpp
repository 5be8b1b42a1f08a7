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
constexpr Pose kPoses[] = {{"idle", 0}, {"skill1", 0.65f}, {"skill1", 1}, {"skill2", 0.65f}, {"skill2", 1}};

void ShowPose(prefab body, const Pose& pose, SceneObject& stand) {
  auto* figure = ResourceManager::Instance().SpawnNow(body, &stand)->GetComponentInChildren<SkeletonRenderer>(true);
  figure->material.lit = false;
  figure->by_hand = true;
  const auto track = figure->skeleton().Play(pose.animation, false);
  if (track && !track->animation->events.empty())
    figure->skeleton().Advance(track->animation->events.front().time * pose.share);
}

// The bodies of plain monsters, one for each skeleton.
std::vector<prefab> OneBodyOfEachKind() {
  std::map<std::string, prefab> kinds;
  for (const auto* row : Table_Character_Monster::_list) {
    if (row->_monster_type == EMonsterType::Boss) continue;
    SceneObject* body = ResourceManager::Instance().SpawnNow(row->_res, nullptr);
    kinds.emplace(body->GetComponentInChildren<SkeletonRenderer>(true)->skeleton().Data().name, row->_res);
    body->SetActive(false);
  }
  std::vector<prefab> bodies;
  for (const auto& [name, body] : kinds) bodies.push_back(body);
  return bodies;
}

void ShowBlows(UIManager& ui) {
  constexpr size_t kAbreast = 2;
  constexpr float kWidth = 0.7f, kHeight = 0.7f;
  const std::vector<prefab> bodies = OneBodyOfEachKind();
  const float half_height = static_cast<float>(bodies.size() / kAbreast + 1) * kHeight / 2;
  const float half_width = static_cast<float>(kAbreast * std::size(kPoses) - 1) * kWidth / 2;
  ui.engine().FindFirst<Camera>()->size = std::max(half_height, (half_width + kWidth) * 16 / 9);
  for (size_t i = 0; i < bodies.size() * std::size(kPoses); ++i) {
    const size_t column = i % (kAbreast * std::size(kPoses)), line = i / (kAbreast * std::size(kPoses));
    SceneObject& stand = ui.engine().Create("Stand");
    stand.SetPosition({static_cast<float>(column) * kWidth - half_width, half_height - static_cast<float>(line + 1) * kHeight});
    ShowPose(bodies[i / std::size(kPoses)], kPoses[i % std::size(kPoses)], stand);
  }
}

}  // namespace

static Sample blows("Monsters:blows", ShowBlows);
