/*
 * Gathers from the tables the prefabs that a run needs, drops cached ones that it does not, and
 * reads the rest ahead. The list starts with the run's rooms, its monsters and whatever these can
 * summon, and that part alone decides what is kept of the stage-bound prefabs. Only then is it
 * widened by what any fight may show.
 */
#include "game/dungeon/StageAssets.h"

#include "app/assets/ResourceManager.h"
#include "game/dungeon/DungeonInfo.h"
#include "tables/Resource.h"
#include "tables/Skill.h"

namespace {

bool IsOfFamily(std::string_view name, std::initializer_list<std::string_view> families) {
  return std::ranges::any_of(families, [name](std::string_view family) { return name.starts_with(family); });
}

// Adds the monsters whose keys stand among the parameters of a boss or a buff.
void AddSummons(std::vector<prefab>& ids, std::span<const float> parameters) {
  // A key may stand at any place among the parameters, so each number is tried as one. Those that
  // match no monster add nothing.
  for (const float key : parameters)
    if (const auto* summon = Table_Character_Monster::GetItem(engine::ToInt32(key))) ids.push_back(summon->_res);
}

// Goes one step deep: a summoned monster brings its own prefab, but its skills are not searched
// for further summons. Null, as from a key without a row, adds nothing.
void AddMonster(std::vector<prefab>& ids, const Table_Character_Monster::Values* monster) {
  if (!monster) return;
  ids.push_back(monster->_res);
  if (const auto* boss = Table_Boss::GetItem(monster->_key)) AddSummons(ids, boss->_param);
  for (const int32_t key : monster->_aSkill)
    if (const auto* skill = Table_Skill_Active::GetItem(key)) AddSummons(ids, skill->_self0_p);
  for (const int32_t key : monster->_pSkill)
    if (const auto* skill = Table_Skill_Passive::GetItem(key)) AddSummons(ids, skill->_buf0_p);
}

// The rooms and monsters of the run.
std::vector<prefab> TemplatesOfRun(const DungeonInfo& run) {
  std::vector<prefab> ids{run._mapPrefab, run._mapBackPrefab, run._bossRoomInfo._mapPrefab};
  for (const auto& monster : run._monsters) AddMonster(ids, monster->_tableInfo);
  AddMonster(ids, Table_Character_Monster::GetItem(run._ghostKey));
  return ids;
}

// What any fight may bring. It is small, and stays.
void AddTemplatesOfAllFights(std::vector<prefab>& ids) {
  for (const auto* row : Table_Resource_Prefab::_list) {
    // A path such as "MO/Chest" would count as a thing, while "MO/Npc_Smith" would not.
    const bool is_thing =
        row->_path.starts_with("MO/") && !IsOfFamily(row->_path, {"MO/Npc_", "MO/Village_", "MO/House_"});
    if (is_thing || IsOfFamily(row->_path, {"Effect", "Drop", "NormalHit", "StrongHit", "MonsterExplosion"}))
      ids.push_back(row->_key);
  }
}

}  // namespace

engine::Task<> PrepareStageAssets(engine::Unowned) {
  std::vector<prefab> ids = TemplatesOfRun(DungeonInfo::Instance());
  std::set<std::string> wanted;
  for (const prefab id : ids)
    if (const auto* row = Table_Resource_Prefab::GetItem(id)) wanted.insert(row->_path);
  ResourceManager& resources = ResourceManager::Instance();
  // Has to come before the list is widened, while the wanted names are still those of this run.
  // Names outside these four families stay loaded.
  resources.Unload([&wanted](const std::string& name) {
    return IsOfFamily(name, {"MONSTER", "Dungeon", "Field", "Background"}) && !wanted.contains(name);
  });
  AddTemplatesOfAllFights(ids);
  co_await resources.AssetRefContainer().Prefab.ReadAhead(std::move(ids));
}
