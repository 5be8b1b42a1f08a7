/*
 * Fills placeholders in a text with arguments laid out by number formats. `FormatText` scans for
 * braces, `ReadPlaceholder` splits what stands inside, and `TextArgument::ToText` turns the format
 * into a `Layout`, first as a letter with a count and then as a drawn pattern. `Write` rounds the
 * decimal digits and lays them out. Layouts and placeholders hold views into the format text, so
 * it has to outlive them.
 */
#include "engine/value/TextFormat.h"

#include "engine/value/Numbers.h"
#include "engine/value/Unicode.h"
#include "engine/value/Value.h"

namespace engine {
namespace {

// How the digits of a number are laid out.
struct Layout {
  int whole = 1;            // digits before the point, at least
  int least = 0, most = 0;  // digits after it
  bool groups = false;      // a comma every three digits
  std::string_view before{}, after{};
};

// "N2", "F1": a letter, then how many digits after the point.
std::optional<Layout> StandardLayout(std::string_view format) {
  // Needs a format that is not empty, which `ToText` checks first. A letter alone means two
  // places; a count that can't be read becomes -1 and is refused.
  const char letter = format[0];
  const bool groups = letter == 'N' || letter == 'n';
  if (!groups && letter != 'F' && letter != 'f') return std::nullopt;
  const int places = format.size() == 1 ? 2 : ParseInt32(format.substr(1)).value_or(-1);
  if (places < 0 || places > 99) return std::nullopt;
  return Layout{.least = places, .most = places, .groups = groups};
}

// "0.0#": a 0 is a digit that always shows, a # one that shows when the number has it.
std::optional<Layout> DrawnLayout(std::string_view format) {
  const size_t start = format.find_first_of("0#");
  if (start == std::string_view::npos) return std::nullopt;
  const size_t end = format.find_last_of("0#") + 1;
  const std::string_view drawn = format.substr(start, end - start);
  const size_t point = std::min(drawn.find('.'), drawn.size());
  const std::string_view whole = drawn.substr(0, point), fraction = drawn.substr(point);
  const auto count = [](std::string_view text, char mark) {
    return static_cast<int>(std::count(text.begin(), text.end(), mark));
  };
  Layout layout{.groups = whole.find(',') != std::string_view::npos,
                .before = format.substr(0, start),
                .after = format.substr(end)};
  // Digits from the first 0 on always show: "#,##0" asks for one and "0,000" for four, as commas
  // are not counted. "#" asks for none, so 0.5 by "#.##" is ".5".
  const size_t first_zero = std::min(whole.find('0'), whole.size());
  layout.whole = static_cast<int>(whole.size() - first_zero) - count(whole.substr(first_zero), ',');
  layout.most = count(fraction, '0') + count(fraction, '#');
  // `fraction` begins with the point, so the index of its last 0 is the count of digits up to it:
  // ".0#" gives 1.
  if (const size_t last_zero = fraction.rfind('0'); last_zero != std::string_view::npos)
    layout.least = static_cast<int>(last_zero);
  return layout;
}

std::string Write(Decimal number, const Layout& layout) {
  number.Round(layout.most);
  const int point = number.point, digits = static_cast<int>(number.digits.size());
  // Places outside the digits read as 0, which pads both ends: 7 with two digits before the point
  // asks for places -1 and 0 and gives "07".
  const auto digit = [&](int place) { return place < 0 || place >= digits ? '0' : number.digits[place]; };

  std::string text = number.negative ? "-" : "";
  text += layout.before;
  // `left` counts the digits still to be written before the point: for 1234 the comma follows the
  // first digit, where 4 % 3 == 1.
  for (int left = std::max(point, layout.whole); left > 0; --left) {
    text += digit(point - left);
    if (layout.groups && left > 1 && left % 3 == 1) text += ',';
  }
  const int places = std::max(layout.least, digits - point);
  if (places > 0) text += '.';
  for (int place = 0; place < places; ++place) text += digit(point + place);
  text += layout.after;
  return text;
}

struct Placeholder {
  size_t argument = 0;
  int width = 0;  // negative: the blanks come after the text
  std::string_view format;
};

// What stands between two braces.
std::optional<Placeholder> ReadPlaceholder(std::string_view inside) {
  Placeholder placeholder;
  // The format is cut off first, so the comma in "0:#,###" is not taken for a width.
  const size_t colon = inside.find(':');
  if (colon != std::string_view::npos) placeholder.format = inside.substr(colon + 1);
  inside = inside.substr(0, colon);
  const size_t comma = inside.find(',');
  const std::optional<int32_t> argument = ParseInt32(inside.substr(0, comma));
  if (!argument || *argument < 0) return std::nullopt;
  placeholder.argument = *argument;
  if (comma != std::string_view::npos) {
    const std::optional<int32_t> width = ParseInt32(inside.substr(comma + 1));
    if (!width || *width < -1000 || *width > 1000) return std::nullopt;
    placeholder.width = *width;
  }
  return placeholder;
}

}  // namespace

TextArgument::TextArgument(const Value& value) {
  switch (value.Kind()) {
    case ValueKind::Bool: _data = *value.Bool(); break;
    case ValueKind::Int: _data = *value.Int(); break;
    case ValueKind::Float: _data = static_cast<float>(*value.Number()); break;
    case ValueKind::UInt:
    case ValueKind::Double: _data = *value.Number(); break;
    case ValueKind::Text: _data = std::string_view(*value.Text()); break;
    default: _data = std::string_view();
  }
}

std::string TextArgument::ToText(std::string_view format) const {
  if (const auto* text = std::get_if<std::string_view>(&_data)) return std::string(*text);
  if (const bool* truth = std::get_if<bool>(&_data)) return *truth ? "True" : "False";

  std::optional<Layout> layout;
  if (!format.empty()) layout = StandardLayout(format);
  if (!layout) layout = DrawnLayout(format);
  // Whole numbers go to `Decimal` directly and not through double, so large ones keep all their
  // digits.
  if (const int64_t* whole = std::get_if<int64_t>(&_data))
    return layout ? Write(Decimal(*whole), *layout) : std::to_string(*whole);
  // Infinity and NaN have no digits in a `Decimal` and would be written as 0, so they skip the
  // layout.
  const auto real = [&](auto value) {
    return layout && std::isfinite(value) ? Write(Decimal(value), *layout) : NumberText(value);
  };
  if (const float* single = std::get_if<float>(&_data)) return real(*single);
  return real(std::get<double>(_data));
}

std::string FormatText(std::string_view text, std::span<const TextArgument> arguments) {
  std::string result;
  while (!text.empty()) {
    const size_t brace = std::min(text.find_first_of("{}"), text.size());
    result += text.substr(0, brace);
    text.remove_prefix(brace);
    if (text.empty()) break;
    if (text.size() > 1 && text[1] == text[0]) {
      result += text[0];
      text.remove_prefix(2);
      continue;
    }
    const size_t end = text.find('}');
    const std::optional<Placeholder> placeholder =
        text[0] == '{' && end != std::string_view::npos ? ReadPlaceholder(text.substr(1, end - 1)) : std::nullopt;
    if (!placeholder || placeholder->argument >= arguments.size()) {
      // Only the brace is copied and the scan goes on right behind it, so a good placeholder
      // further on still works: "{a {0}" with "x" gives "{a x".
      result += text[0];
      text.remove_prefix(1);
      continue;
    }
    // The argument goes straight to `result`, so braces inside it are not read again.
    const std::string shown = arguments[placeholder->argument].ToText(placeholder->format);
    // The width counts UTF-16 units: 42 with width 5 gets three blanks before it, with -5 three
    // after it. A longer text is left whole.
    const size_t width = std::abs(placeholder->width), length = TextLength(shown);
    const std::string blanks(width > length ? width - length : 0, ' ');
    result += placeholder->width > 0 ? blanks + shown : shown + blanks;
    text.remove_prefix(end + 1);
  }
  return result;
}

}  // namespace engine
