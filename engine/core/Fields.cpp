/*
 * Turns authored text into values, with one ParseField for each kind of field; the answer tells
 * whether the text fits. Single numbers go through ParseNumber. Vectors, sides and rectangles go
 * through ParseNumbers, whose count lets the caller decide what a shorter list means.
 */
#include "engine/core/Fields.h"

#include <charconv>

namespace engine {
namespace {

std::string_view Trimmed(std::string_view text) {
  while (!text.empty() && text.front() == ' ') text.remove_prefix(1);
  while (!text.empty() && text.back() == ' ') text.remove_suffix(1);
  return text;
}

template <class T>
bool ParseNumber(T& field, std::string_view text) {
  text = Trimmed(text);
  T value{};
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
  // The whole text must be used up: "3x" is refused, and the field keeps its value.
  if (error != std::errc() || end != text.data() + text.size()) return false;
  if constexpr (std::floating_point<T>)
    if (!std::isfinite(value)) return false;
  field = value;
  return true;
}

// Numbers separated by commas; how many there were, or 0 if one is wrong.
int ParseNumbers(std::span<float> numbers, std::string_view text) {
  int count = 0;
  for (;;) {
    const size_t comma = text.find(',');
    // The count is checked before the index is used: "1, 2, 3" for two places gives 0. So does
    // "1,", as nothing follows the comma.
    if (count == static_cast<int>(numbers.size()) ||
        !ParseNumber(numbers[static_cast<size_t>(count)], text.substr(0, comma)))
      return 0;
    ++count;
    if (comma == std::string_view::npos) return count;
    text.remove_prefix(comma + 1);
  }
}

}  // namespace

bool ParseField(bool& field, std::string_view text) {
  field = text == "true" || text == "1";
  return field || text == "false" || text == "0";
}

bool ParseField(float& field, std::string_view text) { return ParseNumber(field, text); }
bool ParseField(double& field, std::string_view text) { return ParseNumber(field, text); }
bool ParseField(int64_t& field, std::string_view text) { return ParseNumber(field, text); }

bool ParseField(std::string& field, std::string_view text) {
  // Taken as it stands, spaces included.
  field = text;
  return true;
}

bool ParseField(Vec2& field, std::string_view text) {
  float n[2];
  const int count = ParseNumbers(n, text);
  if (count > 0) field = {n[0], count == 1 ? n[0] : n[1]};
  return count > 0;
}

bool ParseField(Vec3& field, std::string_view text) {
  // The zeros stand for a missing third number: "3, 4" gives 3, 4, 0. A single number is refused.
  float n[3] = {0, 0, 0};
  const int count = ParseNumbers(n, text);
  if (count > 1) field = {n[0], n[1], n[2]};
  return count > 1;
}

bool ParseField(Sides& field, std::string_view text) {
  float n[4];
  const int count = ParseNumbers(n, text);
  if (count == 1) field = {n[0], n[0], n[0], n[0]};
  // "8, 4" gives 8 left and right, 4 above and below. Three numbers fit no case and are refused.
  if (count == 2) field = {n[0], n[1], n[0], n[1]};
  if (count == 4) field = {n[0], n[1], n[2], n[3]};
  return count == 1 || count == 2 || count == 4;
}

bool ParseField(Rect& field, std::string_view text) {
  float n[4];
  if (ParseNumbers(n, text) != 4) return false;
  field = {n[0], n[1], n[2], n[3]};
  return true;
}

bool ParseField(Color& field, std::string_view text) {
  if (!text.starts_with('#') || (text.size() != 7 && text.size() != 9)) return false;
  uint32_t value = 0;
  const auto [end, error] = std::from_chars(text.data() + 1, text.data() + text.size(), value, 16);
  if (error != std::errc() || end != text.data() + text.size()) return false;
  // With eight digits the last two are the opacity: "#FF000080" splits into FF0000 and 128 / 255,
  // about 0.5.
  field = text.size() == 7 ? Color::Hex(value) : Color::Hex(value >> 8, static_cast<float>(value & 255) / 255);
  return true;
}

}  // namespace engine
