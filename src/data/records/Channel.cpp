/*
 * Turns the server's replies into configs and server lists, and turns these back into replies of
 * the same keys. Each read replaces what was held before, even when it then returns false.
 */
#include "records/Channel.h"

#include "core/EditorDebug.h"
#include "data/records/RecordReader.h"
#include "data/records/RecordWriter.h"

void DBCMS_config::ReadRest(const engine::ValueMap& dic) {
  if (!Holds(dic, "name")) value.clear();
}

const std::string& DBCMS::Config(std::string_view name) const {
  // Static, because a reference to it is returned and must outlive the call.
  static const std::string kMissing;
  const auto found = configs.find(name);
  return found == configs.end() ? kMissing : found->second;
}

bool DBCMS::ReadConfigs(const engine::ValueMap& reply) {
  std::vector<std::shared_ptr<DBCMS_config>> entries;
  RecordReader reader(reply);
  reader("configs", entries);
  configs.clear();
  // When a name comes twice, the later entry wins.
  for (const auto& entry : entries) configs[entry->name] = entry->value;
  return !configs.empty();
}

bool DBCMS::ReadServers(const engine::ValueMap& reply) {
  server_groups.clear();
  RecordReader reader(reply);
  reader("server_groups", server_groups);
  // Stable, so groups with the same number keep the order of the reply.
  std::stable_sort(server_groups.begin(), server_groups.end(),
                   [](const auto& a, const auto& b) { return a->server_group < b->server_group; });
  servers = std::make_shared<DBCMS_servers>(&reply);

  const size_t counts[] = {servers->api_servers.size(), servers->game_servers.size(), servers->lobby_servers.size(),
                           servers->pvp_servers.size()};
  // Success needs at least one group and an entry in each of the four server lists; one empty list
  // is enough to fail.
  if (!server_groups.empty() && !std::count(std::begin(counts), std::end(counts), 0u)) return true;
  std::string text = "SERVER NOT FOUND";
  for (const size_t count : counts) text += " " + std::to_string(count);
  EditorDebug::LogError(text);
  return false;
}

engine::ValueMap DBCMS::ConfigsReply() const {
  engine::ValueList entries;
  for (const auto& [name, value] : configs) entries.push_back(engine::ValueMap{{"name", name}, {"value", value}});
  return {{"configs", std::move(entries)}};
}

engine::ValueMap DBCMS::ServersReply() const {
  RecordWriter writer;
  writer("server_groups", server_groups);
  for (const auto& [key, list] : servers->ToMap()) writer.reply[key] = list;
  // The move is needed since a member of a local is not moved by itself and would be copied.
  return std::move(writer.reply);
}
