/*
 * Turns MessagePack bytes into a `Value` tree and back. The reader takes bytes off the front of
 * one shrinking view and recurses for lists and maps; a false from a nested call ends the whole
 * read, so a half-filled value never reaches the caller. The writer walks a finished tree and
 * appends to one buffer, choosing marks by kind and size. Numbers and lengths stand with their
 * highest byte first in both directions.
 */
#include "engine/value/MessagePack.h"

#include <bit>

namespace engine {
namespace {

class Reader {
 public:
  Reader(ByteView bytes, const ReadLimits& limits) : _rest(bytes), _limits(limits) {}

  std::optional<Value> ReadAll() {
    Value value;
    if (_rest.size() > _limits.bytes || !Read(value, 0) || !_rest.empty()) return std::nullopt;
    return value;
  }

 private:
  bool Read(Value& value, int depth) {
    uint64_t mark, number;
    if (++_values > _limits.values || !Number(1, mark)) return false;
    // Small values sit in the mark itself: 0x05 is 5, 0x82 a map of two entries, 0xA3 a text of
    // three bytes, and 0xFF is 255 - 256 = -1.
    if (mark < 0x80) return Set(value, static_cast<int64_t>(mark));
    if (mark < 0x90) return Map(value, mark & 15, depth);
    if (mark < 0xA0) return List(value, mark & 15, depth);
    if (mark < 0xC0) return Text(value, mark & 31);
    if (mark >= 0xE0) return Set(value, static_cast<int64_t>(mark) - 0x100);
    switch (mark) {
      case 0xC0: return Set(value, Value());
      case 0xC2: return Set(value, false);
      case 0xC3: return Set(value, true);
      // The distance from the first mark of a group gives the size of the length: 0xC4, 0xC5 and
      // 0xC6 shift 1 to 1, 2 and 4 bytes.
      case 0xC4:
      case 0xC5:
      case 0xC6: return Number(1 << (mark - 0xC4), number) && Binary(value, number);
      case 0xC7:
      case 0xC8:
      case 0xC9: return Number(1 << (mark - 0xC7), number) && Extension(value, number);
      case 0xCA: return Number(4, number) && Set(value, std::bit_cast<float>(static_cast<uint32_t>(number)));
      case 0xCB: return Number(8, number) && Set(value, std::bit_cast<double>(number));
      case 0xCC:
      case 0xCD:
      case 0xCE:
      case 0xCF: return Number(1 << (mark - 0xCC), number) && Set(value, number);
      // The cast to the signed type of the same width brings the sign back: byte 0x80 is read as
      // 128 and becomes -128.
      case 0xD0: return Number(1, number) && Set(value, static_cast<int8_t>(number));
      case 0xD1: return Number(2, number) && Set(value, static_cast<int16_t>(number));
      case 0xD2: return Number(4, number) && Set(value, static_cast<int32_t>(number));
      case 0xD3: return Number(8, number) && Set(value, static_cast<int64_t>(number));
      case 0xD4:
      case 0xD5:
      case 0xD6:
      case 0xD7:
      case 0xD8: return Extension(value, 1 << (mark - 0xD4));
      case 0xD9:
      case 0xDA:
      case 0xDB: return Number(1 << (mark - 0xD9), number) && Text(value, number);
      case 0xDC:
      case 0xDD: return Number(2 << (mark - 0xDC), number) && List(value, number, depth);
      case 0xDE:
      case 0xDF: return Number(2 << (mark - 0xDE), number) && Map(value, number, depth);
      default: return false;
    }
  }

  static bool Set(Value& value, auto&& from) {
    value = std::forward<decltype(from)>(from);
    return true;
  }
  // The next bytes, without a copy.
  bool Take(uint64_t length, ByteView& bytes) {
    if (length > _rest.size()) return false;
    bytes = _rest.first(length);
    _rest = _rest.subspan(length);
    return true;
  }
  // The bytes 0x01 0x2C give 1 << 8 | 0x2C = 300. The callers ask for at most 8 bytes, so no bits
  // are shifted out.
  bool Number(int size, uint64_t& number) {
    ByteView bytes;
    if (!Take(size, bytes)) return false;
    number = 0;
    for (const uint8_t byte : bytes) number = number << 8 | byte;
    return true;
  }
  bool Text(Value& value, uint64_t length) {
    ByteView bytes;
    return Take(length, bytes) && Set(value, AsText(bytes));
  }
  bool Binary(Value& value, uint64_t length) {
    ByteView bytes;
    return Take(length, bytes) && Set(value, Bytes(bytes.begin(), bytes.end()));
  }
  // Dates and other types of a library's own: a type number, then bytes.
  bool Extension(Value& value, uint64_t length) {
    uint64_t type;
    return Number(1, type) && Binary(value, length);
  }
  bool List(Value& value, uint64_t length, int depth) {
    // An item takes at least one byte, so a count above the bytes left can't be met and is refused
    // before memory is set aside. With a depth limit of 64, the 65th nested list or map fails.
    if (length > _rest.size() || depth == _limits.depth) return false;
    ValueList& list = *(value = ValueList()).List();
    list.reserve(std::min(length, kAhead));
    for (; length > 0; --length)
      if (!Read(list.emplace_back(), depth + 1)) return false;
    return true;
  }
  bool Map(Value& value, uint64_t length, int depth) {
    // An entry takes at least two bytes, a mark for its key and one for its value: five bytes left
    // allow two entries.
    if (length > _rest.size() / 2 || depth == _limits.depth) return false;
    ValueMap& map = *(value = ValueMap()).Map();
    map.Reserve(std::min(length, kAhead));
    for (; length > 0; --length) {
      std::string_view key;
      // A key that comes twice keeps its first place in the map and its last value. The reference
      // from `map[key]` holds during the nested read because nothing is added to this map
      // meanwhile.
      if (!Key(key) || !Read(map[key], depth + 1)) return false;
    }
    return true;
  }
  bool Key(std::string_view& key) {
    uint64_t mark, length;
    if (!Number(1, mark)) return false;
    if (mark >= 0xA0 && mark < 0xC0)
      length = mark & 31;
    else if (mark < 0xD9 || mark > 0xDB || !Number(1 << (mark - 0xD9), length))
      return false;
    ByteView bytes;
    if (!Take(length, bytes)) return false;
    key = AsText(bytes);
    return true;
  }

  static constexpr uint64_t kAhead = 1024;  // room made for announced values that may never come
  ByteView _rest;
  const ReadLimits& _limits;
  size_t _values = 0;
};

class Writer {
 public:
  Bytes out;

  void Write(const Value& value) {
    switch (value.Kind()) {
      case ValueKind::Nothing: return Byte(0xC0);
      case ValueKind::Bool: return Byte(*value.Bool() ? 0xC3 : 0xC2);
      case ValueKind::Int: return Int(*value.Int());
      case ValueKind::UInt: return Sized(0xCF, *value.UInt(), 8);
      case ValueKind::Float: return Sized(0xCA, std::bit_cast<uint32_t>(static_cast<float>(*value.Number())), 4);
      case ValueKind::Double: return Sized(0xCB, std::bit_cast<uint64_t>(*value.Number()), 8);
      case ValueKind::Text: return Text(*value.Text());
      case ValueKind::Bytes: Length(value.Bytes()->size(), {0, 0, 0xC4, 0xC5, 0xC6}); return Raw(*value.Bytes());
      case ValueKind::List:
        Length(value.List()->size(), {0x90, 16, 0, 0xDC, 0xDD});
        for (const Value& item : *value.List()) Write(item);
        return;
      case ValueKind::Map:
        Length(value.Map()->size(), {0x80, 16, 0, 0xDE, 0xDF});
        for (const auto& [key, item] : *value.Map()) {
          Text(key);
          Write(item);
        }
    }
  }

 private:
  // The marks before a length: within the mark itself below `few`, then in 8, 16 and 32 bits; 0 for none.
  struct Marks {
    uint8_t within;
    size_t few;
    uint8_t bits8, bits16, bits32;
  };

  void Byte(uint64_t byte) { out.push_back(static_cast<uint8_t>(byte)); }
  void Raw(ByteView bytes) { out.insert(out.end(), bytes.begin(), bytes.end()); }
  void Sized(uint8_t mark, uint64_t number, int bytes) {
    Byte(mark);
    while (bytes-- > 0) Byte(number >> (bytes * 8));
  }
  // Picks the smallest form that holds the length. A list of 20 is past `few` and has no 8-bit
  // mark, so it becomes 0xDC 0x00 0x14; a text of 40 bytes starts with 0xD9 0x28.
  void Length(size_t length, const Marks& marks) {
    if (length < marks.few) return Byte(marks.within | length);
    if (length < 0x100 && marks.bits8) return Sized(marks.bits8, length, 1);
    if (length < 0x10000) return Sized(marks.bits16, length, 2);
    Sized(marks.bits32, length, 4);
  }
  void Text(std::string_view text) {
    Length(text.size(), {0xA0, 32, 0xD9, 0xDA, 0xDB});
    Raw(AsBytes(text));
  }
  void Int(int64_t number) {
    // The low byte alone is the whole number here: -1 becomes 0xFF, -32 becomes 0xE0.
    if (number >= -32 && number < 128) return Byte(static_cast<uint64_t>(number));
    const int wide = number < 0 ? 4 : 0;  // the marks for numbers below 0 follow the others
    // For a negative number this measures the room it needs with its sign: -128 gives 127 << 1 =
    // 254 and fits one byte, -129 gives 256 and takes two.
    const uint64_t size = number < 0 ? ~static_cast<uint64_t>(number) << 1 : static_cast<uint64_t>(number);
    if (size < 0x100) return Sized(0xCC + wide, number, 1);
    if (size < 0x10000) return Sized(0xCD + wide, number, 2);
    if (size < 0x100000000) return Sized(0xCE + wide, number, 4);
    Sized(0xCF + wide, number, 8);
  }
};

}  // namespace

std::optional<Value> ReadMessagePack(ByteView bytes, const ReadLimits& limits) {
  return Reader(bytes, limits).ReadAll();
}

Bytes WriteMessagePack(const Value& value) {
  Writer writer;
  writer.Write(value);
  return std::move(writer.out);
}

}  // namespace engine
