#pragma once

namespace enum_name {

template <class E, E value>
constexpr std::string_view Of() {
  // "... [with E = EPlayerState; E value = EPlayerState::Idle; ...]"; a number in brackets if there is no name.
  std::string_view text = __PRETTY_FUNCTION__;
  text = text.substr(text.find("value = ") + 8);
  text = text.substr(0, text.find_first_of(";]"));
  if (text.front() == '(') return {};
  return text.substr(text.rfind(':') + 1);
}

template <class E, size_t... n>
constexpr auto Names(std::index_sequence<n...>) {
  return std::array{Of<E, static_cast<E>(n)>()...};
}

}  // namespace enum_name

// The name of an enumeration's value below 256, for messages; its number when it has none.
template <class E>
std::string EnumName(E value) {
  static constexpr auto names = enum_name::Names<E>(std::make_index_sequence<256>());
  const auto number = static_cast<int64_t>(value);
  if (number >= 0 && number < 256 && !names[static_cast<size_t>(number)].empty())
    return std::string(names[static_cast<size_t>(number)]);
  return std::to_string(number);
}
