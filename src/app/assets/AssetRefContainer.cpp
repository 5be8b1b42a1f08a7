/*
 * Turns ids and names into object templates, panels, sounds and table files. Templates and sounds
 * are looked up by family: a name is shortened from its end until something exists for it.
 * Templates are built at first use and kept in a map until TakeOut removes them, and ReadAhead
 * fills the same map beforehand. Table files are loaded as one group, and their names are given
 * out only when that group is done.
 */
#include "app/assets/AssetRefContainer.h"

#include "app/assets/ReadAhead.h"
#include "app/sound/GameSound.h"
#include "core/EnumName.h"
#include "data/tables/TableLoaderList.h"
#include "engine/core/Log.h"
#include "engine/ui/LayoutFiles.h"
#include "engine/value/Unicode.h"
#include "tables/Resource.h"
#include "ui/framework/EUIPanelType.h"

using engine::AssetLoad;
using engine::AudioClip;
using engine::Engine;
using engine::Job;
using engine::SceneObject;

// ---- Object templates ----

Job<const SceneObject*> AssetRefContainer_Prefab::TryGetPrefab(prefab id) {
  Job<const SceneObject*> job;
  job.Finish(Find(id));
  return job;
}

const SceneObject* AssetRefContainer_Prefab::Find(prefab id) {
  const auto* row = Table_Resource_Prefab::GetItem(id);
  const SceneObject* found = row ? Find(row->_path) : nullptr;
  if (!found) engine::LogError("assets", "ERROR: there is no object template " + EnumName(id));
  return found;
}

// What a template's name says, "MONSTER_BONES/Soldier/1.5": the layout of its family may ask for it.
static engine::LayoutFiles::Variables PartsOf(const std::string& name) {
  // For "MONSTER_BONES/Soldier/1.5" the look is "MONSTER_BONES/Soldier", own is "Soldier" and the
  // size "1.5". When the last part is no number, the look stays the whole name and the size "1".
  std::string look = name, size = "1";
  float number = 0;
  if (const size_t slash = name.rfind('/'); slash != name.npos && engine::ParseField(number, name.substr(slash + 1))) {
    look = name.substr(0, slash);
    size = name.substr(slash + 1);
  }
  // Copied out before `look` is moved from below. Without a slash, npos + 1 wraps to 0 and the
  // whole look is taken.
  const std::string own = look.substr(look.rfind('/') + 1);
  return {{"name", name}, {"look", std::move(look)}, {"own", own}, {"size", std::move(size)}};
}

std::optional<engine::Template> AssetRefContainer_Prefab::Read(const std::string& name) {
  Engine& engine = Engine::Current();
  auto& assets = engine.Get<engine::Assets>();
  const auto id = [](std::string_view family) { return "objects/" + std::string(family); };
  // With only "objects/MONSTER_BONES" there, "MONSTER_BONES/Soldier/1.5" loses one character at a
  // time until "MONSTER_BONES" is left. The result is a view into `name`, and empty when nothing
  // fits.
  const auto family = FindFamily(name, [&](std::string_view part) { return assets.Has(id(part)); });
  const auto layout = family.empty() ? nullptr : assets.LoadNow<engine::Bytes>(id(family));
  if (!layout) return std::nullopt;
  return engine.Get<engine::LayoutFiles>().Read(engine::AsText(*layout), id(family), PartsOf(name));
}

const SceneObject* AssetRefContainer_Prefab::Find(const std::string& name) {
  if (const auto known = _templates.find(name); known != _templates.end()) return &known->second.root();
  // A map does not move its entries when others are added, so templates found earlier stay where
  // they are. A name that cannot be read is not remembered, and is tried again at the next call.
  if (auto made = Read(name)) return &_templates.emplace(name, std::move(*made)).first->second.root();
  auto& layouts = Engine::Current().Get<engine::LayoutFiles>();
  return layouts.Has(name) ? layouts.Find(name) : nullptr;  // a part of a screen
}

engine::Task<> AssetRefContainer_Prefab::ReadAhead(std::vector<prefab> ids) {
  // The set drops ids that share a path, and templates already in the map are passed over.
  std::set<std::string> names;
  for (const prefab id : ids)
    if (const auto* row = Table_Resource_Prefab::GetItem(id); row && !_templates.contains(row->_path))
      names.insert(row->_path);

  // Reads each layout only to see whether it can be read, and drops the names that fail. The
  // lambda refers to `names`, which lives in this coroutine across the wait.
  const std::function<void()> read = [&names] {
    std::erase_if(names, [](const std::string& name) { return !Read(name); });
  };
  // `held` stays alive until the loop below has put the templates into the map.
  const auto held = co_await LoadWhatLayoutsName({}, read);
  for (const std::string& name : names) Find(name);
}

std::vector<engine::Template> AssetRefContainer_Prefab::TakeOut(
    const std::function<bool(const std::string&)>& is_unwanted) {
  std::vector<engine::Template> taken;
  for (auto each = _templates.begin(); each != _templates.end();) {
    // The iterator steps on first, because extracting an entry invalidates the iterators to it.
    const auto looked_at = each++;
    if (is_unwanted(looked_at->first)) taken.push_back(std::move(_templates.extract(looked_at).mapped()));
  }
  return taken;
}

// ---- Panels ----

Job<const SceneObject*> AssetRefContainer_UIPanel::TryGetPrefab(EUIPanelType type) {
  Job<const SceneObject*> job;
  job.Finish(GetPrefab(type));
  return job;
}

const SceneObject* AssetRefContainer_UIPanel::GetPrefab(EUIPanelType panelType) {
  return Engine::Current().Get<engine::LayoutFiles>().Find(EnumName(panelType));
}

// ---- Sounds ----

AssetLoad<AudioClip> AssetRefContainer_Sound::TryGetTableSound(sound id) {
  const auto* row = Table_Resource_Sound::GetItem(id);
  return row ? Load(row->_path) : AssetLoad<AudioClip>();
}

AssetLoad<AudioClip> AssetRefContainer_Sound::TryGetGameSound(GameSound key) { return Load(EnumName(key)); }

AssetLoad<AudioClip> AssetRefContainer_Sound::Load(std::string_view name) {
  auto& assets = Engine::Current().Get<engine::Assets>();
  // The list is read at the first sound wanted. If it is missing or has no usable line, the map
  // stays empty and the next call tries again.
  if (_files.empty()) {
    const auto list = assets.LoadNow<engine::Bytes>("sounds/names");
    std::istringstream lines(list ? std::string(engine::AsText(*list)) : "");
    for (std::string line, beginning, file; std::getline(lines, line);) {
      // Needs two words, the beginning and the file; shorter lines are skipped and further words
      // ignored. If a beginning occurs twice, the later line wins.
      if (!line.starts_with('#') && std::istringstream(line) >> beginning >> file) _files[beginning] = file;
    }
  }
  // With "hit" and "hit_iron" listed, "hit_iron_2" plays the file of "hit_iron", and "hit_wood"
  // that of "hit".
  const auto family = FindFamily(name, [this](std::string_view part) { return _files.contains(part); });
  return family.empty() ? AssetLoad<AudioClip>() : assets.Load<AudioClip>("sounds/" + _files.find(family)->second);
}

// ---- Tables ----

AssetRefContainer_Table::AssetRefContainer_Table(const std::string& folder)
    : _folder(folder), _assets(std::make_unique<engine::FolderSource>(folder)) {
  // LoadFiles asks for this label, so it must be defined before that call.
  _assets.DefineLabel("Table", "Table_");
}

const std::vector<std::string>* AssetRefContainer_Table::Names(TableGroup group) const {
  // Null before LoadFiles, while files are still loading, and when the group holds none.
  return _files.loads.empty() || !_files.Done() ? nullptr : _folder.Names(group);
}

std::vector<std::string> AssetRefContainer_Table::MissingFiles() const {
  std::vector<std::string> missing;
  // Assets are asked for without their extension: "Table_A.bin" is looked up as "Table_A" but
  // reported in full. A name without a dot is used whole.
  for (const auto& table : TableLoaderList::Instance().Tables())
    if (!_assets.Has(table->pFileName.substr(0, table->pFileName.rfind('.')))) missing.push_back(table->pFileName);
  return missing;
}

Job<TableAssets::File> AssetRefContainer_Table::Load(const std::string& name) {
  Job<File> job;
  job.Finish(_assets.LoadNow<engine::Bytes>(name));
  return job;
}
