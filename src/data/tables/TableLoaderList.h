#pragma once
#include "data/tables/TableLoaderBase.h"

// The loaders of all tables that the game loads, in the order of schema/tables/load_order.
class TableLoaderList {
 public:
  static TableLoaderList& Instance() {
    static TableLoaderList instance;
    return instance;
  }

  // Gives every loader the key text of the table files.
  void SetKey(const std::string& key);

  const std::vector<std::unique_ptr<TableLoaderBase>>& Tables() const { return _tables; }

 private:
  TableLoaderList();

  std::vector<std::unique_ptr<TableLoaderBase>> _tables;
};
