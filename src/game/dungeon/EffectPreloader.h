#pragma once
#include "engine/core/SceneObject.h"
#include "enums/Resource.h"

// Fills the pools with the effects that a stage or a duel will show, behind the loading screen, so that no first blow has to wait
// for one. It takes them all out, and gives them back at the end.
class EffectPreloader final : public engine::TaskOwner {
 public:
  // Whose skills, beside those on the heroes' buttons.
  enum class Scope { Heroes, Bosses, Monsters, Everybody };
  // How many of each are made.
  struct Capacities {
    Scope scope;
    int32_t common;         // sparks and explosions
    int32_t monster_skill;  // casts and hits alike
    int32_t hero_cast, hero_hit;
    int32_t others;  // projectiles, and the gleam of a find
  };
  static constexpr Capacities kStage{Scope::Bosses, 1, 1, 2, 10, 5};
  static constexpr Capacities kBossRush{Scope::Monsters, 5, 5, 2, 15, 5};
  static constexpr Capacities kFieldStage{Scope::Everybody, 5, 5, 2, 15, 5};
  static constexpr Capacities kNormalPvp{Scope::Heroes, 2, 0, 2, 2, 2};
  static constexpr Capacities kFriendlyPvp{Scope::Heroes, 5, 0, 2, 15, 5};

  // They stand below `place` meanwhile, which should be out of sight.
  EffectPreloader(engine::SceneObject& place, const Capacities& capacities) : _place(&place), _capacities(capacities) {}

  engine::Task<> PreloadEffects();
  // Adds the skills of a hero who has come later.
  engine::Task<> PreloadSkills(std::vector<int32_t> keys);
  void GiveBack();

 private:
  std::vector<int32_t> MonsterSkills() const;
  engine::Task<> PreloadSkillEffects(int32_t skillKey, int32_t eff_capacity, int32_t hit_eff_capacity);
  engine::Task<> Preload(prefab id, int32_t capacity, bool initScale = false);

  engine::Ref<engine::SceneObject> _place;
  Capacities _capacities;
  std::vector<engine::Spawned<engine::SceneObject>> gbjsPreloaded;
};
