#pragma once
#include <stdexcept>

#include "data/tables/TableIndex.h"

// What is wrong with a table file; the text names the file.
struct TableError : std::runtime_error {
  using std::runtime_error::runtime_error;
};

// What the lists of all tables have in common, so that it is compiled once.
class TableListBase {
 public:
  size_t size() const { return _order.size(); }
  bool empty() const { return _order.empty(); }
  // Another number whenever a row came or went: for what is made from the rows.
  uint64_t Changes() const { return _changes; }

 protected:
  using Destroy = void (*)(void* rows, size_t count);

  void* Find(int32_t key) const {
    const uint32_t position = _index.Find(key);
    return position == TableIndex::kNone ? nullptr : _order[position];
  }
  // Memory for one more row, next to the last one where there is room.
  void* MakePlace(size_t row_size, Destroy destroy) {
    if (_blocks.empty() || _blocks.back().made == _blocks.back().capacity) Reserve(16, row_size, destroy);
    return _blocks.back().memory.get() + _blocks.back().made++ * row_size;
  }
  void Enter(void* row, int32_t key);
  void Reserve(size_t count, size_t row_size, Destroy destroy);
  void Clear();

  std::vector<void*> _order;

 private:
  struct Block {
    std::unique_ptr<std::byte[]> memory;
    size_t capacity, made;
    Destroy destroy;
  };
  std::vector<Block> _blocks;
  TableIndex _index;
  uint64_t _changes = 0;
};

// The rows of one table in file order, found by their key. A row never moves, so a pointer to it is good
// until the table is read again.
template <class Row>
class TableList : public TableListBase {
 public:
  using Key = decltype(Row::_key);

  struct Iterator {
    using value_type = Row*;
    using difference_type = ptrdiff_t;

    Row* operator*() const { return static_cast<Row*>(*place); }
    Iterator& operator++() { return ++place, *this; }
    Iterator operator++(int) { return {place++}; }
    bool operator==(const Iterator& other) const = default;

    void* const* place = nullptr;
  };

  TableList() = default;
  TableList(const TableList&) = delete;
  ~TableList() { Clear(); }

  Iterator begin() const { return {_order.data()}; }
  Iterator end() const { return {_order.data() + _order.size()}; }
  Row* operator[](size_t position) const { return static_cast<Row*>(_order[position]); }
  Row* front() const { return (*this)[0]; }
  Row* back() const { return (*this)[size() - 1]; }

  // None when no row has that key.
  Row* Find(Key key) const { return static_cast<Row*>(TableListBase::Find(static_cast<int32_t>(key))); }

  // An empty row that belongs to the list, but does not stand in it before `Enter`.
  Row& Make() { return *new (MakePlace(sizeof(Row), &DestroyRows)) Row; }
  // Throws when the list has the key already: the row then stands in the list, and the key still finds the
  // first.
  void Enter(Row& row) { TableListBase::Enter(&row, static_cast<int32_t>(row._key)); }
  // Makes room for that many more rows in one piece.
  void Reserve(size_t count) { TableListBase::Reserve(count, sizeof(Row), &DestroyRows); }
  void Clear() { TableListBase::Clear(); }

 private:
  static void DestroyRows(void* rows, size_t count) { std::destroy_n(static_cast<Row*>(rows), count); }
};
