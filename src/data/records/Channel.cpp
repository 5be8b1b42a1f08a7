#include "records/Channel.h"

const std::string& DBCMS::Config(std::string_view name) const {
  static const std::string kMissing;
  const auto found = configs.find(name);
  return found == configs.end() ? kMissing : found->second;
}
