/*
 * Cuts one name after another off the front of a comma-separated list of names.
 */
#include "server/Kept.h"

namespace server {

std::string_view NextKeptName(std::string_view& names) {
  const std::string_view name = names.substr(0, names.find_first_of(", "));
  names.remove_prefix(std::min(names.find_first_not_of(", ", name.size()), names.size()));
  return name;
}

}  // namespace server
