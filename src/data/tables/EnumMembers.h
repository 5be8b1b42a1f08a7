#pragma once

struct EnumMember {
  std::string_view name;
  int32_t value;
};

// The members of an enumeration of schema/enums, by rising number. `EnumName(value)` gives the name of one.
template <class E>
std::span<const EnumMember> EnumMembers();

// None when no member has that name; upper and lower case differ.
template <class E>
std::optional<E> EnumFromName(std::string_view name) {
  for (const EnumMember& member : EnumMembers<E>()) {
    if (member.name == name) return static_cast<E>(member.value);
  }
  return {};
}

// A number that has no name gives its digits.
std::string EnumName(std::span<const EnumMember> members, int32_t value);
