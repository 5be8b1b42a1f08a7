/*
 * Names enumeration numbers by binary search, which needs the members in rising order; an unnamed
 * 7 gives "7".
 */
#include "data/tables/EnumMembers.h"

std::string EnumName(std::span<const EnumMember> members, int32_t value) {
  const auto member = std::ranges::lower_bound(members, value, {}, &EnumMember::value);
  if (member == members.end() || member->value != value) return std::to_string(value);
  return std::string(member->name);
}
