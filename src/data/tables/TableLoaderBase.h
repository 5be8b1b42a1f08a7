#pragma once
#include "data/tables/TableFile.h"

// Turns the enciphered file of one table into its rows, and back. Every table has a loader of its own, made
// by tools/schemac; `TableLoaderList` has them all.
//
// A failure is thrown as a TableError that names the file. Until the file is deciphered the table keeps its
// rows; after that it holds those that could be read. One table is read by one thread at a time, and by
// nobody else meanwhile; different tables may be read at once.
class TableLoaderBase {
 public:
  TableLoaderBase(const char* table, int32_t key_version)
      : pFileName(std::string(table) + ".bytes"), pCryptoVersion(key_version) {}
  virtual ~TableLoaderBase() = default;

  // Replaces the table's rows by those of `data`, a whole file.
  void ReadTbl(engine::ByteView data);
  // The same from the table's file in a folder.
  void ReadTbl(const std::string& directoryPath);
  void WriteTbl(const std::string& directoryPath) const;

  const std::string pFileName;
  const int32_t pCryptoVersion;  // files with the same number share one key
  std::string pCryptokey;        // the key text; set before the first read

 protected:
  virtual void Read(TableReader& file) = 0;
  virtual void Write(TableWriter& file) const = 0;

 private:
  [[noreturn]] void Fail(std::string_view text) const;
};

// The loader of one table class.
template <class Table>
class TableLoader final : public TableLoaderBase {
 public:
  TableLoader() : TableLoaderBase(Table::kName, Table::kKeyVersion) {}

 private:
  void Read(TableReader& file) override;
  void Write(TableWriter& file) const override;
};

// For the list of all loaders, which does not need to know the tables.
template <class Table>
std::unique_ptr<TableLoaderBase> MakeTableLoader();
