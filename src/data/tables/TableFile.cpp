/*
 * Reads and writes the texts of table files: a length in groups of seven bits, lowest first, then
 * the bytes. A set top bit says that another length byte follows, so 300 is written as AC 02.
 */
#include "data/tables/TableFile.h"

#include <bit>

#include "engine/value/Unicode.h"

static_assert(std::endian::native == std::endian::little, "table files are read as they lie in memory");

void TableReader::Fail(const char* text) { throw TableError(text); }

void TableReader::Text(std::string& column) {
  if (_next != _end && *_next == 0) {  // most are empty
    ++_next;
    return column.clear();
  }
  uint64_t length = 0;
  for (int shift = 0;; shift += 7) {
    Need(1);
    const uint8_t byte = *_next++;
    length |= uint64_t{byte & 0x7Fu} << shift;
    if (!(byte & 0x80)) break;
    // Five bytes at most: the fifth, at shift 28, must end the length.
    if (shift == 28) Fail("a text has no proper length");
  }
  if (length > INT32_MAX) Fail("a text has no proper length");
  Need(length);
  const std::string_view text = engine::AsText({_next, length});
  _next += length;
  // Only a text with bytes above 7F has to go through RepairText.
  const bool is_ascii = std::none_of(text.begin(), text.end(), [](char c) { return c & 0x80; });
  if (is_ascii) {
    column = text;
  } else {
    column = engine::RepairText(text);
  }
}

void TableWriter::Append(const void* from, size_t size) {
  const auto* bytes = static_cast<const uint8_t*>(from);
  _bytes.insert(_bytes.end(), bytes, bytes + size);
}

void TableWriter::Text(const std::string& column) {
  size_t length = column.size();
  for (; length >= 0x80; length >>= 7) _bytes.push_back(static_cast<uint8_t>(length | 0x80));
  _bytes.push_back(static_cast<uint8_t>(length));
  Append(column.data(), column.size());
}
