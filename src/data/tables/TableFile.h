#pragma once
#include "data/tables/TableList.h"
#include "engine/core/Bytes.h"

// The deciphered bytes of a table file, read column by column: numbers little-endian, arrays without a count,
// texts after their length. Throws a TableError where the bytes end too early.
class TableReader {
 public:
  explicit TableReader(engine::ByteView bytes) : _next(bytes.data()), _end(bytes.data() + bytes.size()) {}

  size_t Left() const { return static_cast<size_t>(_end - _next); }

  // Neighbouring columns that are no texts.
  template <class... Columns>
  void Numbers(Columns&... columns) {
    Need((sizeof(Columns) + ...));
    (Load(columns), ...);
  }

  template <class... Columns>
  void Texts(Columns&... columns) {
    (Text(columns), ...);
  }

 private:
  template <class Column>
  void Load(Column& column) {
    if constexpr (std::is_same_v<Column, bool>) {
      column = *_next != 0;
    } else {
      std::memcpy(&column, _next, sizeof column);
    }
    _next += sizeof column;
  }

  void Need(size_t bytes) const {
    if (Left() < bytes) Fail("the file ends within a row");
  }
  [[noreturn]] static void Fail(const char* text);
  void Text(std::string& column);
  template <size_t N>
  void Text(std::array<std::string, N>& columns) {
    for (std::string& column : columns) Text(column);
  }

  const uint8_t* _next;
  const uint8_t* _end;
};

// The reverse of TableReader.
class TableWriter {
 public:
  template <class... Columns>
  void Numbers(const Columns&... columns) {
    (Append(&columns, sizeof columns), ...);
  }
  template <class... Columns>
  void Texts(const Columns&... columns) {
    (Text(columns), ...);
  }

  const engine::Bytes& Written() const { return _bytes; }

 private:
  void Append(const void* from, size_t size);
  void Text(const std::string& column);
  template <size_t N>
  void Text(const std::array<std::string, N>& columns) {
    for (const std::string& column : columns) Text(column);
  }

  engine::Bytes _bytes;
};
