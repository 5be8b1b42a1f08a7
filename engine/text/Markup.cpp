/*
 * Splits marked text into plain text and spans that say from which byte on a colour and a size
 * hold. Parse copies up to each '<' and offers the tag to Take, which opens or closes a value on
 * one of two stacks; each such change begins a span with the tops of both. A tag that Take refuses
 * is copied as text.
 */
#include "engine/text/Markup.h"

#include <charconv>

#include "engine/core/Fields.h"

namespace engine {

static const std::map<std::string_view, uint32_t> kColorNames{
    {"aqua", 0x00FFFF},    {"black", 0x000000},  {"blue", 0x0000FF},   {"brown", 0xA52A2A}, {"cyan", 0x00FFFF},
    {"fuchsia", 0xFF00FF}, {"gray", 0x808080},   {"green", 0x008000},  {"grey", 0x808080},  {"lime", 0x00FF00},
    {"magenta", 0xFF00FF}, {"maroon", 0x800000}, {"navy", 0x000080},   {"olive", 0x808000}, {"orange", 0xFFA500},
    {"purple", 0x800080},  {"red", 0xFF0000},    {"silver", 0xC0C0C0}, {"teal", 0x008080},  {"white", 0xFFFFFF},
    {"yellow", 0xFFFF00}};

std::optional<Color> ParseColor(std::string_view text) {
  if (const auto name = kColorNames.find(text); name != kColorNames.end()) return Color::Hex(name->second);
  Color color;
  const bool is_color = ParseField(color, text.starts_with('#') ? std::string(text) : "#" + std::string(text));
  return is_color ? std::optional(color) : std::nullopt;
}

static std::optional<float> ParseSize(std::string_view text) {
  float size = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), size);
  // The number must fill the whole text, so "20px" is refused. The range is tested so that NaN
  // fails it as well.
  if (error != std::errc() || end != text.data() + text.size() || !(size >= 1 && size <= 1000)) return std::nullopt;
  return size;
}

namespace {
class Parser {
 public:
  MarkedText Parse(std::string_view text) {
    _result.spans.emplace_back();
    size_t at = 0;
    while (at < text.size()) {
      const size_t open = std::min(text.find('<', at), text.size());
      _result.plain.append(text, at, open - at);
      at = open;
      if (at == text.size()) break;
      // A tag must fit into 32 bytes with its brackets, which also bounds the search behind each
      // '<'. In "<size=20>" `length` is 8, the tag is "size=20" and `at` moves on by 9.
      const size_t length = text.substr(at, kLongestTag).find('>');
      if (length != text.npos && Take(text.substr(at + 1, length - 1))) {
        at += length + 1;
      } else {
        // Only the '<' is given up as text, so in "<<size=20>" the second one still begins a tag.
        _result.plain.push_back(text[at++]);
      }
    }
    return std::move(_result);
  }

 private:
  static constexpr size_t kLongestTag = 32;

  // False if this is no tag of ours.
  bool Take(std::string_view tag) {
    if (tag.starts_with("color=")) return Open(_colors, ParseColor(tag.substr(6)));
    if (tag.starts_with("size=")) return Open(_sizes, ParseSize(tag.substr(5)));
    if (tag == "/color") return Close(_colors);
    if (tag == "/size") return Close(_sizes);
    return false;
  }
  template <class T>
  bool Open(std::vector<T>& values, const std::optional<T>& value) {
    if (!value) return false;
    values.push_back(*value);
    BeginSpan();
    return true;
  }
  template <class T>
  bool Close(std::vector<T>& values) {
    if (values.empty()) return false;
    values.pop_back();
    BeginSpan();
    return true;
  }
  void BeginSpan() {
    // Tags with no text between them share a span: "<color=red><size=20>Hi" has just one, at 0. A
    // closing tag at the very end leaves a last span without text.
    if (_result.spans.back().begin != _result.plain.size()) _result.spans.emplace_back();
    TextSpan& span = _result.spans.back();
    span.begin = _result.plain.size();
    span.color = _colors.empty() ? std::nullopt : std::optional(_colors.back());
    span.size = _sizes.empty() ? std::nullopt : std::optional(_sizes.back());
  }

  MarkedText _result;
  std::vector<Color> _colors;
  std::vector<float> _sizes;
};
}  // namespace

MarkedText ParseMarkup(std::string_view text) { return Parser().Parse(text); }

std::string EscapeMarkup(std::string_view text) {
  // An invisible letter that joins words: behind it nothing is a tag any more.
  static constexpr std::string_view joiner = "\u2060";
  std::string result;
  // Going byte by byte is right for UTF-8, where '<' is never part of a longer letter.
  for (const char letter : text) {
    result += letter;
    if (letter == '<') result += joiner;
  }
  return result;
}

}  // namespace engine
