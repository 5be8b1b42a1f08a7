/*
 * Makes one loader for each entry of kAllLoaders, in that order, and gives them all the same key.
 */
#include "data/tables/TableLoaderList.h"

#include "tables/AllLoaders.h"

TableLoaderList::TableLoaderList() {
  for (auto* make_loader : kAllLoaders) _tables.push_back(make_loader());
}

void TableLoaderList::SetKey(const std::string& key) {
  for (const auto& loader : _tables) loader->pCryptokey = key;
}
