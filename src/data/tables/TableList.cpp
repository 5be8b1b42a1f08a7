/*
 * Owns the memory of a table's rows in blocks, with their order and key index beside it. Entering
 * a row or clearing the list raises the change count.
 */
#include "data/tables/TableList.h"

void TableListBase::Enter(void* row, int32_t key) {
  ++_changes;
  _order.push_back(row);
  if (!_index.Add(key, static_cast<uint32_t>(_order.size() - 1))) {
    throw TableError("two rows have the key " + std::to_string(key));
  }
}

void TableListBase::Reserve(size_t count, size_t row_size, Destroy destroy) {
  if (count == 0) return;
  _blocks.push_back({std::make_unique_for_overwrite<std::byte[]>(count * row_size), count, 0, destroy});
  if (_order.empty()) _order.reserve(count);
  _index.Reserve(_order.size() + count);
}

void TableListBase::Clear() {
  ++_changes;
  // Only the rows made are destroyed; the rest of a block is raw memory.
  for (const Block& block : _blocks) block.destroy(block.memory.get(), block.made);
  _blocks.clear();
  _order.clear();
  _index.Clear();
}
