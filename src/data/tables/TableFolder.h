#pragma once
#include "data/tables/TableAssets.h"

// The table files of a folder, with their key in the file "key" beside them: what the build packs next to its
// programs. Tests, tools and the local server read the tables from here.
class TableFolder : public TableAssets {
 public:
  explicit TableFolder(std::string folder = BuildFolder());

  // "tables" beside the running program.
  static std::string BuildFolder();
  // Reads every table of the build's folder at once, without frames. Throws a TableError for a bad file.
  static void ReadAll();

  const std::string& Path() const { return _folder; }
  std::string Key() const;
  const std::vector<std::string>* Names(TableGroup group) const override;
  engine::Job<File> Load(const std::string& name) override;

 private:
  std::string _folder;
  std::vector<std::string> _names[3];  // by TableGroup
};
