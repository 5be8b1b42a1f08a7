/*
 * Measures the reading and look-up of tables as ratios against a plainer way to do the same job.
 * Both loading figures go through one helper, whose second part only reads and deciphers each
 * file, so the ratio shows what ReadTbl costs beyond that. The item figure clears and refills the
 * shared item table, and the look-up figure calls ReadAll before it uses that table.
 */
#include <filesystem>

#include "bench/Figure.h"
#include "data/tables/AESCrypto.h"
#include "data/tables/TableFolder.h"
#include "data/tables/TableLoaderList.h"
#include "engine/core/Random.h"
#include "engine/storage/Files.h"
#include "tables/Item.h"

namespace {

// Reading tables from the files of a folder, against only reading and deciphering these files.
double LoadingFrom(const std::string& folder, const std::vector<TableLoaderBase*>& loaders) {
  // Made once and outside both measured parts. One key serves all files, so the list must not be
  // empty and its loaders must share their pCryptokey.
  const AESEntity key = AESCrypto::GenerateKey(loaders.front()->pCryptokey);
  return bench::Ratio(
      [&] {
        for (TableLoaderBase* loader : loaders) loader->ReadTbl(folder);
      },
      [&] {
        for (TableLoaderBase* loader : loaders) {
          bench::Keep(AESCrypto::AESDecrypt(*engine::ReadFile(folder + "/" + loader->pFileName), key));
        }
      });
}

}  // namespace

FIGURE("loading all table files, against reading and deciphering them", 2) {
  TableLoaderList::Instance().SetKey(TableFolder().Key());
  std::vector<TableLoaderBase*> loaders;
  for (const auto& loader : TableLoaderList::Instance().Tables()) loaders.push_back(loader.get());
  return LoadingFrom(TableFolder::BuildFolder(), loaders);
}

FIGURE("loading a table file of 200,000 items, against reading and deciphering it", 2) {
  Table_Item_Base::Clear();
  // Item 99 gets key 99 and item 100 gets key 150: after every hundred keys, fifty are left out.
  for (int32_t i = 0; i < 200'000; ++i) Table_Item_Base::Add({._key = i + i / 100 * 50});  // keys have gaps
  Table_Item_Base_Loader loader;
  loader.pCryptokey = "Only for figures";
  const std::string folder = TableFolder::BuildFolder() + "/bench";
  loader.WriteTbl(folder);
  const double ratio = LoadingFrom(folder, {&loader});
  std::filesystem::remove_all(folder);
  return ratio;
}

FIGURE("GetItem, against a look-up in std::unordered_map", 1) {
  TableFolder::ReadAll();
  std::unordered_map<int32_t, const Table_Item_Base::Values*> map;
  std::vector<int32_t> keys;
  for (const auto* row : Table_Item_Base::_list) {
    map.emplace(row->_key, row);
    keys.push_back(row->_key);
  }
  // Both sides look the keys up in the same shuffled order, so neither gains from walking its rows
  // in sequence.
  engine::Random().Shuffle(keys);
  return bench::Ratio(
      [&] {
        for (const int32_t key : keys) bench::Keep(Table_Item_Base::GetItem(key));
      },
      [&] {
        for (const int32_t key : keys) bench::Keep(map.find(key)->second);
      });
}
