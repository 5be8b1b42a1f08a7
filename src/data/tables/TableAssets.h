#pragma once
#include "engine/core/Bytes.h"
#include "engine/core/Task.h"

// What start-up waits for together.
enum class TableGroup {
  Strings,
  Resources,
  All,  // names the files of the other two as well; they are read only once
};

// The table files among the game's assets. Whoever loads assets implements it.
class TableAssets {
 public:
  using File = std::shared_ptr<const engine::Bytes>;

  virtual ~TableAssets() = default;
  // The files of a group, such as "Table_Item_Base"; none while their list is still on its way.
  virtual const std::vector<std::string>* Names(TableGroup group) const = 0;
  // Done at once for what is in memory. No file when it cannot be loaded.
  virtual engine::Job<File> Load(const std::string& name) = 0;
};
