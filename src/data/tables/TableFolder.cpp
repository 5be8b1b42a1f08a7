/*
 * Serves table files from a folder on disk. The constructor lists them once by group, so Names has
 * its answer without any waiting; Load reads a file on the spot and returns a finished job.
 * ReadAll goes another way: it gives the key to the loaders first and then lets them read their
 * files themselves.
 */
#include "data/tables/TableFolder.h"

#include <filesystem>

#include "data/tables/TableLoaderList.h"
#include "engine/storage/Files.h"
#include "engine/value/Unicode.h"

TableFolder::TableFolder(std::string folder) : _folder(std::move(folder)) {
  std::error_code missing;  // an absent folder has no tables
  for (const auto& entry : std::filesystem::directory_iterator(_folder, missing)) {
    const std::filesystem::path& path = entry.path();
    if (path.extension() != ".bytes") continue;
    const std::string name = path.stem().string();
    // All takes every table file, strings and resources too; LoadGroup leaves those out again.
    _names[static_cast<size_t>(TableGroup::All)].push_back(name);
    if (name.starts_with("Table_String") || name == "Table_DB_Language") {
      _names[static_cast<size_t>(TableGroup::Strings)].push_back(name);
    } else if (name.starts_with("Table_Resource_")) {
      _names[static_cast<size_t>(TableGroup::Resources)].push_back(name);
    }
  }
  // A directory is listed in no fixed order; sorting keeps the load order the same.
  for (auto& names : _names) std::sort(names.begin(), names.end());
}

std::string TableFolder::BuildFolder() { return engine::ProgramFolder() + "/tables"; }

void TableFolder::ReadAll() {
  TableLoaderList& loaders = TableLoaderList::Instance();
  loaders.SetKey(TableFolder().Key());
  for (const auto& loader : loaders.Tables()) loader->ReadTbl(BuildFolder());
}

std::string TableFolder::Key() const {
  const std::optional<engine::Bytes> key = engine::ReadFile(_folder + "/key");
  return key ? std::string(engine::Trim(engine::AsText(*key))) : std::string();
}

const std::vector<std::string>* TableFolder::Names(TableGroup group) const {
  return &_names[static_cast<size_t>(group)];
}

engine::Job<TableAssets::File> TableFolder::Load(const std::string& name) {
  engine::Job<File> job;
  std::optional<engine::Bytes> bytes = engine::ReadFile(_folder + "/" + name + ".bytes");
  // A missing file gives an empty File in a finished job, not an exception.
  job.Finish(bytes ? std::make_shared<const engine::Bytes>(std::move(*bytes)) : File());
  return job;
}
