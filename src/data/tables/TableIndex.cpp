/*
 * Grows the index by entering all keys anew in a larger table, because their places depend on the
 * mask; 5 keys get 16 slots.
 */
#include "data/tables/TableIndex.h"

#include <bit>

void TableIndex::Reserve(size_t count) {
  if (2 * count <= _slots.size()) return;
  std::vector<Slot> old(std::bit_ceil(std::max<size_t>(8, 2 * count)));
  std::swap(old, _slots);
  _mask = static_cast<uint32_t>(_slots.size() - 1);
  _count = 0;
  for (const Slot& slot : old) {
    if (slot.position != kNone) Add(slot.key, slot.position);
  }
}

void TableIndex::Clear() { *this = {}; }
