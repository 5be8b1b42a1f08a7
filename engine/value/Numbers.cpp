#include "engine/value/Numbers.h"

#include <charconv>

namespace engine {
namespace {

template <class Whole>
Whole Saturate(double value) {
  constexpr double kEnd = 2.0 * (uint64_t{1} << (sizeof(Whole) * 8 - 2));  // one above the highest, exactly
  if (std::isnan(value)) return 0;
  if (value >= kEnd) return std::numeric_limits<Whole>::max();
  if (value <= -kEnd) return std::numeric_limits<Whole>::min();
  return static_cast<Whole>(value);
}

// At most `digits` significant ones, without zeros at the end.
template <class Real>
std::string GeneralText(Real value, int digits) {
  if (std::isnan(value)) return "NaN";
  if (std::isinf(value)) return value > 0 ? "Infinity" : "-Infinity";
  if (value == 0) return "0";
  char text[40];
  const auto written =
      std::to_chars(text, std::end(text), std::abs(value), std::chars_format::scientific, digits - 1);
  const std::string_view all(text, written.ptr - text);
  const size_t mark = all.find('e');
  const int exponent = *ParseInt32(all.substr(mark + 1));
  std::string figures(1, all[0]);
  figures += all.substr(2, mark - 2);
  figures.erase(figures.find_last_not_of('0') + 1);

  std::string result = value < 0 ? "-" : "";
  const int count = static_cast<int>(figures.size());
  if (exponent <= -5 || exponent >= digits) {
    result += figures[0];
    if (count > 1) result.append(".").append(figures, 1);
    result += exponent < 0 ? "E-" : "E+";
    if (std::abs(exponent) < 10) result += '0';
    return result + std::to_string(std::abs(exponent));
  }
  if (exponent < 0) return result.append("0.").append(-exponent - 1, '0') + figures;
  if (count <= exponent + 1) return (result += figures).append(exponent + 1 - count, '0');
  return result.append(figures, 0, exponent + 1).append(".").append(figures, exponent + 1);
}

// Without white space around and without a plus sign, which the standard readers do not take.
std::string_view Bare(std::string_view text) {
  constexpr std::string_view kBlanks = " \t\n\v\f\r";
  const size_t start = text.find_first_not_of(kBlanks);
  if (start == std::string_view::npos) return {};
  text = text.substr(start, text.find_last_not_of(kBlanks) + 1 - start);
  if (text.size() > 1 && text[0] == '+' && text[1] != '-') text.remove_prefix(1);
  return text;
}

template <class Number>
std::optional<Number> Parse(std::string_view text) {
  text = Bare(text);
  Number number{};
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  if (error != std::errc() || end != text.data() + text.size()) return std::nullopt;
  return number;
}

}  // namespace

double RoundToEven(double value) { return std::nearbyint(value); }
int32_t ToInt32(double value) { return Saturate<int32_t>(value); }
int64_t ToInt64(double value) { return Saturate<int64_t>(value); }

std::string NumberText(float value) { return GeneralText(value, 7); }
std::string NumberText(double value) { return GeneralText(value, 15); }

std::optional<int32_t> ParseInt32(std::string_view text) { return Parse<int32_t>(text); }
std::optional<int64_t> ParseInt64(std::string_view text) { return Parse<int64_t>(text); }

std::optional<double> ParseDouble(std::string_view text) {
  const std::optional<double> number = Parse<double>(text);
  return number && std::isfinite(*number) ? number : std::nullopt;
}

}  // namespace engine
