#pragma once

namespace engine {

class Value;

// One thing to put into a text. It only looks at a text that it is made from, so it is used within one call.
class TextArgument {
 public:
  TextArgument(bool value) : _data(value) {}
  template <std::integral T>
  TextArgument(T value) : _data(static_cast<int64_t>(value)) {}
  TextArgument(float value) : _data(value) {}
  TextArgument(double value) : _data(value) {}
  TextArgument(const char* text) : _data(std::string_view(text)) {}
  TextArgument(std::string_view text) : _data(text) {}
  TextArgument(const std::string& text) : _data(std::string_view(text)) {}
  TextArgument(const Value& value);

  // The argument as text, by a number format such as "N0" or "0.00"; texts and truth values ignore it.
  std::string ToText(std::string_view format = {}) const;

 private:
  std::variant<bool, int64_t, float, double, std::string_view> _data;
};

// Puts arguments into a text of the game's data: {0}, {1:N0}, {0:F1}, {0:00}, {0:#.##}, {0:#,###}, {0,5};
// {{ and }} stand for braces. What is wrong or has no argument stays as it is written: this never fails.
std::string FormatText(std::string_view text, std::span<const TextArgument> arguments);

template <class... Arguments>
std::string Format(std::string_view text, const Arguments&... arguments) {
  return FormatText(text, std::initializer_list<TextArgument>{TextArgument(arguments)...});
}

}  // namespace engine
