/*
 * Spawns the effects that a run is likely to show before they are needed, and holds the objects
 * until GiveBack despawns them. PreloadEffects goes through the common effects, then the skills of
 * monsters, then those of heroes, waiting for each spawn before the next. `_capacities` sets how
 * large the pools are asked to be, and its scope which skills are taken. Skills lead to templates
 * through PreloadSkillEffects, and all spawning ends in Preload.
 */
#include "game/dungeon/EffectPreloader.h"

#include "app/assets/ResourceManager.h"
#include "data/lookups/Skills.h"
#include "game/combat/projectiles/ProjectileManager.h"
#include "game/combat/skills/SkillManager.h"
#include "game/dungeon/DungeonInfo.h"
#include "game/hero/Player.h"
#include "game/party/avatars/NetPlayerManager.h"

using namespace engine;

namespace {

// Lists the table up to its plain blows, or all of it, and the skills on the buttons of all heroes.
std::vector<int32_t> SkillsOfHeroes(bool whole_table) {
  std::vector<int32_t> keys;
  for (const auto* row : Table_Skill_Base::_list) {
    // Stops at the first key below 100 instead of skipping it, so the result depends on the order
    // of the table's rows.
    if (row->_key < 100 && !whole_table) break;
    keys.push_back(row->_key);
  }
  // A key may now be listed twice; the pool check in PreloadSkillEffects deals with repeats.
  for (const auto& quick : Player::Instance()->_skillmanager->pQuicks())
    if (const SkillInfo* skill = quick->Skill(); skill && skill->_baseInfo) keys.push_back(skill->_baseInfo->_key);
  for (const auto& member : NetPlayerManager::All())
    keys.insert(keys.end(), member->pSkills().begin(), member->pSkills().end());
  return keys;
}

std::array<prefab, 2> HitTemplatesOf(const Table_Skill_Active::Values& skill) {
  const SkillHit hit = FindSkillHit(skill);
  // The first kind of hit that is found wins. A projectile fills the pair with itself and its hit
  // effect, where the other two give a plain and a critical hit.
  if (hit.range) return {hit.range->_eff_hit, hit.range->_eff_hit_cri};
  if (hit.body) return {hit.body->_eff_hit, hit.body->_eff_hit_cri};
  if (hit.projectile) return {hit.projectile->_projectile_res, hit.projectile->_eff_hit};
  return {};
}

}  // namespace

Task<> EffectPreloader::PreloadEffects() {
  // Walks the enum by number, both ends included, so whatever is inserted between these two gets
  // loaded as well.
  for (auto id = static_cast<int32_t>(prefab::MonsterExplosion_Blue);
       id <= static_cast<int32_t>(prefab::StrongHit_Yellow); ++id)
    co_await Preload(static_cast<prefab>(id), _capacities.common);
  co_await Preload(prefab::Effect_GetItem, _capacities.others, true);
  for (const int32_t key : MonsterSkills())
    co_await PreloadSkillEffects(key, _capacities.monster_skill, _capacities.monster_skill);
  co_await PreloadSkills(SkillsOfHeroes(_capacities.scope == Scope::Everybody));
  ProjectileManager::Instance()->Preload(_capacities.others);
}

// The keys are taken by value so that they live in the coroutine while it waits, even when the
// caller passed a temporary.
Task<> EffectPreloader::PreloadSkills(std::vector<int32_t> keys) {
  for (const int32_t key : keys) co_await PreloadSkillEffects(key, _capacities.hero_cast, _capacities.hero_hit);
}

void EffectPreloader::GiveBack() {
  // The list is emptied before the first object is despawned, so a second call finds nothing to
  // give back.
  for (const auto& object : std::exchange(gbjsPreloaded, {})) ResourceManager::Instance().DespawnGbj(object.get());
}

std::vector<int32_t> EffectPreloader::MonsterSkills() const {
  const DungeonInfo& run = DungeonInfo::Instance();
  std::vector<int32_t> keys;
  if (_capacities.scope == Scope::Heroes) return keys;
  for (const auto& monster : _capacities.scope == Scope::Bosses ? run._monsters_bosse : run._monsters)
    if (const auto* row = monster->_tableInfo) keys.insert(keys.end(), row->_aSkill.begin(), row->_aSkill.end());
  return keys;
}

Task<> EffectPreloader::PreloadSkillEffects(int32_t skillKey, int32_t eff_capacity, int32_t hit_eff_capacity) {
  const auto* base = Table_Skill_Base::GetItem(skillKey);
  const auto* skill = Table_Skill_Active::GetItem(skillKey);
  // The null test on `base` must come first, as the next two read from it. Passive skills and
  // those without an active row have no effects to load here.
  if (!base || !base->_use || base->_skillType == ESkillType::Passive || !skill) co_return;
  const auto [hit, other_hit] = HitTemplatesOf(*skill);
  const std::array<std::pair<prefab, int32_t>, 4> wanted{{{skill->_eff_local, eff_capacity},
                                                          {skill->_eff_world, eff_capacity},
                                                          {hit, hit_eff_capacity},
                                                          {other_hit, hit_eff_capacity}}};
  for (const auto& [id, capacity] : wanted) {
    if (id == prefab::None) continue;
    // Asked anew before each spawn, not once for all four, so that a pool made for an earlier
    // entry or skill counts. The capacity of whoever came first then stands.
    const bool has_pool = co_await ResourceManager::Instance().IsPool(id);
    if (!has_pool) co_await Preload(id, capacity);
  }
}

Task<> EffectPreloader::Preload(prefab id, int32_t capacity, bool initScale) {
  const Ref<SceneObject> object =
      co_await ResourceManager::Instance().SpawnAddressable(id, _place, capacity, initScale);
  gbjsPreloaded.emplace_back(object);
}
