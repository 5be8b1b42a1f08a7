#include "records/Channel.h"

#include "data/records/RecordReader.h"

void DBCMS_config::ReadRest(const engine::ValueMap& dic) {
  if (!Holds(dic, "name")) value.clear();
}

const std::string& DBCMS::Config(std::string_view name) const {
  static const std::string kMissing;
  const auto found = configs.find(name);
  return found == configs.end() ? kMissing : found->second;
}
