#pragma once
#include "engine/core/SceneObject.h"
#include "enums/Resource.h"

// Fills the pools with the effects that a stage will show, behind the loading screen, so that no first blow has to wait
// for one. It takes them all out, and gives them back at the end.
class EffectPreloader final : public engine::TaskOwner {
 public:
  // How many of each are made.
  struct Capacities {
    int32_t common;         // sparks and explosions
    int32_t monster_skill;  // casts and hits alike
    int32_t hero_cast, hero_hit;
    bool only_bosses;  // the skills of other monsters are left out
  };
  static constexpr Capacities kStage{1, 1, 2, 10, true}, kBossRush{5, 5, 2, 15, false};

  // They stand below `place` meanwhile, which should be out of sight.
  EffectPreloader(engine::SceneObject& place, const Capacities& capacities) : _place(&place), _capacities(capacities) {}

  engine::Task<> PreloadEffects();
  void GiveBack();

 private:
  std::vector<int32_t> MonsterSkills() const;
  engine::Task<> PreloadSkillEffects(int32_t skillKey, int32_t eff_capacity, int32_t hit_eff_capacity);
  engine::Task<> Preload(prefab id, int32_t capacity, bool initScale = false);

  engine::Ref<engine::SceneObject> _place;
  Capacities _capacities;
  std::vector<engine::Spawned<engine::SceneObject>> gbjsPreloaded;
};
