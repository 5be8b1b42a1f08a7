/*
 * Turns JSON text into a Value and back. For reading, the JSON library reports each piece to a
 * Builder, which puts it straight into its place in the tree; a false answer from the Builder ends
 * the parse. For writing, a JsonWriter walks the tree recursively and appends to one string.
 */
#include "engine/value/Json.h"

#include <charconv>
#include <nlohmann/json.hpp>

#include "engine/crypto/Base64.h"
#include "engine/value/Unicode.h"

namespace engine {
namespace {

// Takes what the JSON library finds in a text and builds values from it.
class Builder : public nlohmann::json_sax<nlohmann::json> {
 public:
  Value root;
  std::string error;

  explicit Builder(const ReadLimits& limits) : _limits(limits) {}

  bool null() override { return Add({}); }
  bool boolean(bool value) override { return Add(value); }
  bool number_integer(int64_t value) override { return Add(value); }
  bool number_unsigned(uint64_t value) override { return Add(value); }
  bool number_float(double value, const std::string&) override { return Add(value); }
  bool string(std::string& value) override { return Add(std::move(value)); }
  bool binary(binary_t&) override { return false; }
  bool key(std::string& key) override {
    // The value that follows this key is stored there by Add.
    _next = &(*_open.back()->Map())[key];
    return true;
  }
  bool start_object(size_t) override { return Add(ValueMap()) && Open(); }
  bool end_object() override { return Close(); }
  bool start_array(size_t) override { return Add(ValueList()) && Open(); }
  bool end_array() override { return Close(); }
  bool parse_error(size_t, const std::string&, const nlohmann::detail::exception& problem) override {
    error = problem.what();
    return false;
  }

 private:
  bool Refuse(const char* why) {
    error = why;
    return false;
  }
  bool Add(Value value) {
    // Lists and maps count too, keys do not: [1,2] makes three values.
    if (++_values > _limits.values) return Refuse("too many values");
    // In a list each value gets a new slot; in a map key() has already chosen it, and at the start
    // it is the root.
    if (!_open.empty() && _open.back()->List()) _next = &_open.back()->List()->emplace_back();
    *_next = std::move(value);
    return true;
  }
  bool Open() {
    // With a depth of 2, [[1]] passes and [[[1]]] is refused at the third bracket.
    if (_open.size() == static_cast<size_t>(_limits.depth)) return Refuse("too many lists and maps within each other");
    // This is the list or map that Add has just stored, so Open must come right after it. The
    // pointers stay good because only the innermost one grows while it is open.
    _open.push_back(_next);
    return true;
  }
  bool Close() {
    // _next may stay as it is: the next item or key sets it anew.
    _open.pop_back();
    return true;
  }

  const ReadLimits& _limits;
  size_t _values = 0;
  std::vector<Value*> _open;  // the lists and maps that are being read, outermost first
  Value* _next = &root;
};

class JsonWriter {
 public:
  std::string out;

  void Write(const Value& value) {
    switch (value.Kind()) {
      case ValueKind::Nothing: out += "null"; return;
      case ValueKind::Bool: out += *value.Bool() ? "true" : "false"; return;
      case ValueKind::Int:
      case ValueKind::UInt: out += value.ToText(); return;
      // Written as a float, 0.1f is "0.1"; as a double it would show all the digits of its
      // rounding error.
      case ValueKind::Float: return Real(static_cast<float>(*value.Number()));
      case ValueKind::Double: return Real(*value.Number());
      case ValueKind::Text: return Text(*value.Text());
      case ValueKind::Bytes: return Text(ToBase64(*value.Bytes()));
      case ValueKind::List:
        Items('[', *value.List(), [this](const Value& item) { Write(item); });
        out += ']';
        return;
      case ValueKind::Map:
        Items('{', *value.Map(), [this](const ValueMap::Entry& entry) {
          Text(entry.key);
          out += ':';
          Write(entry.value);
        });
        out += '}';
    }
  }

 private:
  // The opening bracket goes before the first item and a comma before each later one. Without
  // items the bracket is added at the end; the caller closes it.
  void Items(char mark, const auto& items, const auto& write) {
    for (const auto& item : items) {
      out += mark;
      write(item);
      mark = ',';
    }
    if (items.empty()) out += mark;
  }
  // The shortest text that reads back as the same number, and as no whole one.
  void Real(auto number) {
    // JSON has no way to write infinity or NaN.
    if (!std::isfinite(number)) {
      out += "null";
      return;
    }
    char text[32];
    const std::string_view digits(text, std::to_chars(text, std::end(text), number).ptr - text);
    out += digits;
    // 1.0 comes out as "1" and gets ".0"; "1e+20" has its e and stays.
    if (digits.find_first_of(".e") == std::string_view::npos) out += ".0";
  }
  void Text(std::string_view text) {
    // The two strings run in parallel: the newline at index 4 is written with the n at index 4.
    constexpr std::string_view kEscaped = "\"\\\b\f\n\r\t", kLetters = "\"\\bfnrt";
    constexpr std::string_view kDigits = "0123456789abcdef";
    out += '"';
    for (const char unit : RepairText(text)) {
      if (const size_t escape = kEscaped.find(unit); escape != std::string_view::npos)
        (out += '\\') += kLetters[escape];
      else if (static_cast<uint8_t>(unit) < 0x20)
        ((out += "\\u00") += kDigits[unit >> 4]) += kDigits[unit & 15];
      else
        out += unit;
    }
    out += '"';
  }
};

}  // namespace

std::optional<Value> ReadJson(std::string_view text, const ReadLimits& limits, std::string* error) {
  Builder builder(limits);
  // The length is checked first, so a text that is too long is not parsed at all. Anything but
  // blanks after the value is an error.
  const bool whole = text.size() <= limits.bytes && nlohmann::json::sax_parse(text, &builder);
  if (whole) return std::move(builder.root);
  // The half-built tree is dropped with the builder.
  if (error) *error = text.size() > limits.bytes ? "too long" : std::move(builder.error);
  return std::nullopt;
}

std::string WriteJson(const Value& value) {
  JsonWriter writer;
  writer.Write(value);
  return std::move(writer.out);
}

}  // namespace engine
