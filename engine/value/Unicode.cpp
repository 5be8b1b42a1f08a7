/*
 * Walks UTF-8 texts by code point and hands case mapping and regular expressions to ICU.
 * `NextCodePoint` does the decoding for the walking functions, which shrink a view until it is
 * empty and count or copy what they pass. The ICU functions convert to UTF-16 and back through
 * `ToUnits` and `FromUnits`; a `TextPattern` keeps its compiled expression and makes a new matcher
 * for each call.
 */
#include "engine/value/Unicode.h"

#include <unicode/locid.h>
#include <unicode/regex.h>
#include <unicode/uchar.h>
#include <unicode/utf8.h>

#include "engine/core/Log.h"

namespace engine {
namespace {

icu::UnicodeString ToUnits(std::string_view text) {
  return icu::UnicodeString::fromUTF8({text.data(), static_cast<int32_t>(text.size())});
}

std::string FromUnits(const icu::UnicodeString& units) {
  std::string text;
  units.toUTF8String(text);
  return text;
}

size_t Units(char32_t code_point) { return code_point > 0xFFFF ? 2 : 1; }

}  // namespace

char32_t NextCodePoint(std::string_view& rest) {
  // A NUL in the text gives 0 as well, so the loops here test for an empty view and not for 0.
  // Broken bytes still move the view on, so those loops end.
  if (rest.empty()) return 0;
  UChar32 code_point;
  size_t length = 0;
  U8_NEXT_OR_FFFD(rest.data(), length, rest.size(), code_point);
  rest.remove_prefix(length);
  return code_point;
}

void AppendCodePoint(std::string& text, char32_t code_point) {
  // The ICU macro below writes without checks, so what has no UTF-8 form is replaced before it.
  if (U_IS_SURROGATE(code_point) || code_point > 0x10FFFF) code_point = 0xFFFD;
  char bytes[4];
  size_t length = 0;
  U8_APPEND_UNSAFE(bytes, length, code_point);
  text.append(bytes, length);
}

std::u32string ToCodePoints(std::string_view text) {
  std::u32string code_points;
  while (!text.empty()) code_points += NextCodePoint(text);
  return code_points;
}

std::string FromCodePoints(std::u32string_view code_points) {
  std::string text;
  for (const char32_t code_point : code_points) AppendCodePoint(text, code_point);
  return text;
}

size_t TextLength(std::string_view text) {
  size_t length = 0;
  while (!text.empty()) length += Units(NextCodePoint(text));
  return length;
}

std::string_view CutText(std::string_view text, size_t start, size_t length) {
  // Adding the default `length` to `start` could wrap round, so the end stops at the highest
  // value.
  const size_t end = length > std::string_view::npos - start ? std::string_view::npos : start + length;
  // With a character of two units after "a", cutting two units from 0 gives "a", as the next would
  // reach 3. A start of 2 lies inside that character and moves on to 3.
  size_t unit = 0;
  while (!text.empty() && unit < start) unit += Units(NextCodePoint(text));
  std::string_view rest = text;
  size_t taken = 0;
  while (!rest.empty() && (unit += Units(NextCodePoint(rest))) <= end) taken = text.size() - rest.size();
  return text.substr(0, taken);
}

std::string RepairText(std::string_view text) {
  std::string repaired;
  repaired.reserve(text.size());
  while (!text.empty()) AppendCodePoint(repaired, NextCodePoint(text));
  return repaired;
}

std::string_view Trim(std::string_view text) {
  std::string_view rest = text;
  while (!rest.empty() && u_isUWhiteSpace(NextCodePoint(rest))) text = rest;
  // Decoding runs forwards, so the end is found by noting where the last character that is not
  // white space stops.
  size_t end = 0;
  for (rest = text; !rest.empty();)
    if (!u_isUWhiteSpace(NextCodePoint(rest))) end = text.size() - rest.size();
  return text.substr(0, end);
}

// The root locale keeps the result independent of the device's language; under a Turkish one "I"
// would not become "i".
std::string LowerCase(std::string_view text) { return FromUnits(ToUnits(text).toLower(icu::Locale::getRoot())); }
std::string UpperCase(std::string_view text) { return FromUnits(ToUnits(text).toUpper(icu::Locale::getRoot())); }

std::string ReplaceAll(std::string_view text, std::string_view from, std::string_view to) {
  if (from.empty()) return std::string(text);
  std::string result;
  for (size_t found; (found = text.find(from)) != std::string_view::npos; text.remove_prefix(found + from.size()))
    result.append(text.substr(0, found)).append(to);
  return result.append(text);
}

// Without a compiled expression `On` gives no matcher, and the callers then answer false or return
// the text unchanged.
struct TextPattern::Compiled {
  std::unique_ptr<icu::RegexPattern> pattern;

  std::unique_ptr<icu::RegexMatcher> On(const icu::UnicodeString& text) const {
    UErrorCode status = U_ZERO_ERROR;
    return std::unique_ptr<icu::RegexMatcher>(pattern ? pattern->matcher(text, status) : nullptr);
  }
};

TextPattern::TextPattern(std::string_view expression) : _compiled(std::make_unique<Compiled>()) {
  UErrorCode status = U_ZERO_ERROR;
  _compiled->pattern.reset(icu::RegexPattern::compile(ToUnits(expression), 0, status));
  if (U_SUCCESS(status)) return;
  _compiled->pattern.reset();
  LogError("text", "no regular expression: " + std::string(expression));
}

// Defined here because deleting `_compiled` needs the full type, which the header only declares.
TextPattern::~TextPattern() = default;
TextPattern::TextPattern(TextPattern&&) noexcept = default;

bool TextPattern::Matches(std::string_view text) const {
  // The matcher refers to the text it is given and does not copy it, so `units` must outlive it.
  const icu::UnicodeString units = ToUnits(text);
  const auto matcher = _compiled->On(units);
  UErrorCode status = U_ZERO_ERROR;
  return matcher && matcher->matches(status);
}

bool TextPattern::Occurs(std::string_view text) const {
  const icu::UnicodeString units = ToUnits(text);
  const auto matcher = _compiled->On(units);
  return matcher && matcher->find();
}

std::string TextPattern::Replace(std::string_view text, std::string_view replacement) const {
  const icu::UnicodeString units = ToUnits(text);
  const auto matcher = _compiled->On(units);
  if (!matcher) return std::string(text);
  UErrorCode status = U_ZERO_ERROR;
  const icu::UnicodeString replaced = matcher->replaceAll(ToUnits(replacement), status);
  return U_SUCCESS(status) ? FromUnits(replaced) : std::string(text);
}

}  // namespace engine
