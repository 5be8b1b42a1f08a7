#pragma once
#include "data/tables/TableLoaderBase.h"

// How every table is read and written; only the sources that tools/schemac writes include this. They say with
// `Columns(file, row)` which columns a row has.

template <class Row>
void ReadRows(TableReader& file, TableList<Row>& list, size_t least_bytes_of_a_row) {
  list.Clear();
  int32_t count = 0;
  file.Numbers(count);
  // The count is a claim; what really follows bounds the room that is made.
  list.Reserve(std::min<size_t>(std::max(count, 0), file.Left() / least_bytes_of_a_row));
  for (int32_t i = 0; i < count; ++i) {
    Row& row = list.Make();
    Columns(file, row);
    list.Enter(row);
  }
}

template <class Row>
void WriteRows(TableWriter& file, const TableList<Row>& list) {
  file.Numbers(static_cast<int32_t>(list.size()));
  for (Row* row : list) Columns(file, *row);
}

template <class Table>
void TableLoader<Table>::Read(TableReader& file) {
  ReadRows(file, Table::_list, Table::kLeastBytes);
}

template <class Table>
void TableLoader<Table>::Write(TableWriter& file) const {
  WriteRows(file, Table::_list);
}

template <class Table>
std::unique_ptr<TableLoaderBase> MakeTableLoader() {
  return std::make_unique<TableLoader<Table>>();
}
