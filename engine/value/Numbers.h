#pragma once

// Numbers and their texts, the same on every device: nothing here asks the C locale.
namespace engine {

// The nearest whole number; halves go to the even one.
double RoundToEven(double value);

// Cuts towards zero. What lies outside the range gives its nearest end, and no number at all gives 0.
int32_t ToInt32(double value);
int64_t ToInt64(double value);

// The one rule for sums of numbers that came from outside: what would overflow stops at the end of the range.
template <std::signed_integral T>
T SaturatingAdd(T a, std::type_identity_t<T> b) {
  T sum;
  if (!__builtin_add_overflow(a, b, &sum)) return sum;
  return b > 0 ? std::numeric_limits<T>::max() : std::numeric_limits<T>::min();
}
template <std::signed_integral T>
void Increase(T& number, std::type_identity_t<T> by = 1) {
  number = SaturatingAdd(number, by);
}

// A number as its decimal digits: seven significant ones of a float, fifteen of a double.
struct Decimal {
  bool negative = false;
  std::string digits;  // without zeros at either end; empty for 0
  int point = 0;       // how many digits stand before the decimal point; may lie outside of them

  explicit Decimal(float value);
  explicit Decimal(double value);
  explicit Decimal(int64_t value);
  // Keeps so many digits after the point; a half goes away from 0.
  void Round(int places);
};

// "5", "62.5", "1E+20", with the digits of `Decimal`.
std::string NumberText(float value);
std::string NumberText(double value);

// Digits with at most one sign before and white space around them; anything else, or a number out of range,
// is none.
std::optional<int32_t> ParseInt32(std::string_view text);
std::optional<int64_t> ParseInt64(std::string_view text);
// Also takes a fraction and an exponent.
std::optional<double> ParseDouble(std::string_view text);

}  // namespace engine
