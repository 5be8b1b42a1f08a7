/*
 * Loads the table files in groups and remembers for each group whether it succeeded and which
 * files failed. LoadGroup waits frame by frame for the list of names, then takes file after file,
 * finds the loader by file name and lets it read; a bad file is logged and the others are still
 * read. The loaders need their key text before this starts. LoadAll works without the group
 * records.
 */
#include "data/tables/TableManager.h"

#include "data/tables/TableLoaderList.h"
#include "engine/core/Log.h"
#include "engine/value/Unicode.h"

namespace {

struct GroupState {
  const char* not_ready;  // what the log says when a file has to be waited for
  bool success = false;
  std::vector<std::string> failed{};
};
// Stands in the order of TableGroup, whose value is the index.
GroupState g_groups[] = {{"string table handle is not ready"},
                         {"Resource Table Handle is not ready"},
                         {"Resource Table Handle is not ready"}};

TableLoaderBase* FindLoader(const std::string& name, bool ignore_case) {
  const std::string file = name + ".bytes";
  for (const auto& loader : TableLoaderList::Instance().Tables()) {
    if (loader->pFileName == file) return loader.get();
    if (ignore_case && engine::LowerCase(loader->pFileName) == engine::LowerCase(file)) return loader.get();
  }
  engine::LogWarning("tables", file + " is skipped: no table has that name");
  return nullptr;
}

// False, with a line in the log, when the file cannot be loaded or read.
bool ReadFile(TableLoaderBase& loader, const TableAssets::File& file) {
  try {
    if (!file) throw TableError(loader.pFileName + ": cannot be loaded");
    loader.ReadTbl(*file);
    return true;
  } catch (const TableError& error) {
    engine::LogError("tables", error.what());
    return false;
  }
}

engine::Task<> LoadGroup(engine::Unowned, TableGroup group, std::shared_ptr<TableAssets> assets) {
  GroupState& state = g_groups[static_cast<size_t>(group)];
  // A group that succeeded is not read again; one with a failed file can be loaded once more and
  // then reads all its files anew.
  if (state.success) co_return;
  state.failed.clear();
  std::vector<std::string> failed;
  while (!assets->Names(group)) co_await engine::NextFrame();

  std::set<std::string> read_elsewhere;
  if (group == TableGroup::All) {
    for (const TableGroup other : {TableGroup::Strings, TableGroup::Resources}) {
      // A list that is not there yet leaves nothing out: its files are then read with this group.
      if (const auto* names = assets->Names(other)) read_elsewhere.insert(names->begin(), names->end());
    }
  }
  // Walks a copy of the names, because the list belongs to the assets and may change while this
  // task waits for a file.
  for (const std::string& name : std::vector(*assets->Names(group))) {
    if (read_elsewhere.contains(name)) continue;
    const engine::Job<TableAssets::File> load = assets->Load(name);
    if (!load.Done()) engine::LogError("tables", state.not_ready);
    const TableAssets::File file = co_await load;
    TableLoaderBase* loader = FindLoader(name, group == TableGroup::Strings);
    // A name without a loader is only skipped; it does not count as a failure.
    if (loader && !ReadFile(*loader, file)) failed.push_back(loader->pFileName);
  }
  // Set at the very end, so the group does not count as loaded while its files are still coming.
  state.success = failed.empty();
  state.failed = std::move(failed);
}

}  // namespace

engine::Task<> TableManager::CoLoad_StringTable(std::shared_ptr<TableAssets> assets) {
  return LoadGroup({}, TableGroup::Strings, std::move(assets));
}
engine::Task<> TableManager::CoLoad_ResourceTable(std::shared_ptr<TableAssets> assets) {
  return LoadGroup({}, TableGroup::Resources, std::move(assets));
}
engine::Task<> TableManager::CoLoadAllTable(std::shared_ptr<TableAssets> assets) {
  return LoadGroup({}, TableGroup::All, std::move(assets));
}

engine::Task<> TableManager::LoadAll(engine::Unowned, std::shared_ptr<TableAssets> assets,
                                     std::function<void(bool)> onComplete) {
  while (!assets->Names(TableGroup::All)) co_await engine::NextFrame();
  for (const std::string& name : std::vector(*assets->Names(TableGroup::All))) {
    const TableAssets::File file = co_await assets->Load(name);
    TableLoaderBase* loader = FindLoader(name, false);
    if (!loader || !ReadFile(*loader, file)) onComplete(false);
  }
  onComplete(true);
}

bool TableManager::pIsLoad_StringTable_Success() { return g_groups[0].success; }
bool TableManager::pIsLoad_ResourceTable_Success() { return g_groups[1].success; }
bool TableManager::pIsLoad_AllTable_Success() { return g_groups[2].success; }

std::vector<std::string> TableManager::pFailedFiles() {
  std::vector<std::string> files;
  // Strings come first, then resources, then the rest; a group that is being read again adds
  // nothing until it is done.
  for (const GroupState& group : g_groups) files.insert(files.end(), group.failed.begin(), group.failed.end());
  return files;
}
