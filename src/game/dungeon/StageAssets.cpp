#include "game/dungeon/StageAssets.h"

#include "app/assets/ResourceManager.h"
#include "game/dungeon/DungeonInfo.h"
#include "tables/Resource.h"
#include "tables/World.h"

namespace {

bool IsOfFamily(std::string_view name, std::initializer_list<std::string_view> families) {
  return std::ranges::any_of(families, [name](std::string_view family) { return name.starts_with(family); });
}

// The rooms, monsters and things that the run names.
std::vector<prefab> TemplatesOfRun(const DungeonInfo& run) {
  std::vector<prefab> ids{run._mapPrefab, run._mapBackPrefab, run._bossRoomInfo._mapPrefab};
  for (const auto& monster : run._monsters)
    if (monster->_tableInfo) ids.push_back(monster->_tableInfo->_res);
  if (const auto* ghost = Table_Character_Monster::GetItem(run._ghostKey)) ids.push_back(ghost->_res);
  return ids;
}

// What any fight may bring. It is small, and stays.
void AddTemplatesOfAllFights(std::vector<prefab>& ids) {
  for (const auto* row : Table_Resource_Prefab::_list) {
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
  resources.Unload([&wanted](const std::string& name) {
    return IsOfFamily(name, {"MONSTER", "Dungeon", "Field", "Background"}) && !wanted.contains(name);
  });
  AddTemplatesOfAllFights(ids);
  co_await resources.AssetRefContainer().Prefab.ReadAhead(std::move(ids));
}
