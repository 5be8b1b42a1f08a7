/*
 * Turns numbers into decimal digits and texts, and texts into numbers. The texts of real numbers
 * go through `Decimal`: `Split` has the library write a fixed count of significant digits and
 * takes them apart, then `GeneralText` places the point or an exponent. The parsers share `Parse`,
 * and `Split` uses one of them for its exponent.
 */
#include "engine/value/Numbers.h"

#include <charconv>

namespace engine {
namespace {

// The range is checked before the cast because casting a double that does not fit is undefined.
// The highest int64_t has no exact double, hence the comparison with 2^63.
template <class Whole>
Whole Saturate(double value) {
  constexpr double kEnd = 2.0 * (uint64_t{1} << (sizeof(Whole) * 8 - 2));  // one above the highest, exactly
  if (std::isnan(value)) return 0;
  if (value >= kEnd) return std::numeric_limits<Whole>::max();
  if (value <= -kEnd) return std::numeric_limits<Whole>::min();
  return static_cast<Whole>(value);
}

template <class Real>
std::string GeneralText(Real value, int precision) {
  if (std::isnan(value)) return "NaN";
  if (std::isinf(value)) return value > 0 ? "Infinity" : "-Infinity";
  const Decimal decimal(value);
  const std::string& digits = decimal.digits;
  if (digits.empty()) return "0";
  const int exponent = decimal.point - 1, count = static_cast<int>(digits.size());
  std::string text = decimal.negative ? "-" : "";
  // `exponent` belongs to the first digit: 0.0001 has -4 and is written out, 0.00001 has -5 and
  // becomes "1E-05".
  if (exponent <= -5 || exponent >= precision) {
    text += digits[0];
    if (count > 1) text.append(".").append(digits, 1);
    text += exponent < 0 ? "E-" : "E+";
    if (std::abs(exponent) < 10) text += '0';
    return text + std::to_string(std::abs(exponent));
  }
  if (exponent < 0) return text.append("0.").append(-decimal.point, '0') + digits;
  if (count <= decimal.point) return (text += digits).append(decimal.point - count, '0');
  return text.append(digits, 0, decimal.point).append(".").append(digits, decimal.point);
}

void DropZeros(std::string& digits) { digits.erase(digits.find_last_not_of('0') + 1); }

template <class Real>
void Split(Decimal& decimal, Real value, int precision) {
  // Zero, infinities and NaN keep the empty defaults, so minus zero loses its sign.
  if (!std::isfinite(value) || value == 0) return;
  char text[40];
  const char* end =
      std::to_chars(text, std::end(text), std::abs(value), std::chars_format::scientific, precision - 1).ptr;
  // 62.5 as a double is written "6.25000000000000e+01": the digits without the point and the end
  // zeros are 625, and `point` is 1 + 1 = 2.
  const std::string_view all(text, end - text);
  const size_t mark = all.find('e');
  decimal.negative = value < 0;
  decimal.digits.append(1, all[0]).append(all.substr(2, mark - 2));
  decimal.point = *ParseInt32(all.substr(mark + 1)) + 1;
  DropZeros(decimal.digits);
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

Decimal::Decimal(float value) { Split(*this, value, 7); }
Decimal::Decimal(double value) { Split(*this, value, 15); }

Decimal::Decimal(int64_t value) : negative(value < 0), digits(std::to_string(value)) {
  if (negative) digits.erase(0, 1);
  // Set before the zeros go: 1500 has `point` 4 and the digits 15.
  if (value != 0) point = static_cast<int>(digits.size());
  DropZeros(digits);
}

// `kept` is the count of digits that stay. 2.345 to two places keeps 3, and the next digit, 5,
// raises 234 to 235. 0.999 keeps only nines, so it becomes 1 with the point one place further
// right.
void Decimal::Round(int places) {
  const int kept = point + places;
  if (kept >= static_cast<int>(digits.size())) return;
  const bool up = kept >= 0 && digits[kept] >= '5';
  digits.resize(std::max(kept, 0));
  if (up) {
    const size_t last = digits.find_last_not_of('9');
    if (last == std::string::npos) {
      digits = "1";
      ++point;
    } else {
      digits.resize(last + 1);
      ++digits[last];
    }
  }
  DropZeros(digits);
  // Starts afresh so that -0.4 rounded to no places has no minus sign.
  if (digits.empty()) *this = Decimal(int64_t{0});
}

double RoundToEven(double value) { return std::nearbyint(value); }
int32_t ToInt32(double value) { return Saturate<int32_t>(value); }
int64_t ToInt64(double value) { return Saturate<int64_t>(value); }

std::string NumberText(float value) { return GeneralText(value, 7); }
std::string NumberText(double value) { return GeneralText(value, 15); }

std::optional<int32_t> ParseInt32(std::string_view text) { return Parse<int32_t>(text); }
std::optional<int64_t> ParseInt64(std::string_view text) { return Parse<int64_t>(text); }

std::optional<double> ParseDouble(std::string_view text) {
  const std::optional<double> number = Parse<double>(text);
  // The library also reads "inf" and "nan", which are refused here.
  return number && std::isfinite(*number) ? number : std::nullopt;
}

}  // namespace engine
