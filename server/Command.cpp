#include "server/Command.h"

#include <ctime>

#include "core/ScriptExtensions.h"
#include "data/records/RecordReader.h"

namespace server {

// Filled while the program starts, before any server runs.
static std::map<std::string, Command>& Commands() {
  static std::map<std::string, Command> commands;
  return commands;
}

bool AddCommands(std::initializer_list<std::pair<const char*, Command>> commands) {
  for (const auto& [path, command] : commands) Commands()[path] = command;
  return true;
}

Command ForHero(Command command) {
  return [command = std::move(command)](const Call& call) { return call.hero ? command(call) : std::nullopt; };
}

const Command* FindCommand(const std::string& path) {
  const auto found = Commands().find(path);
  return found == Commands().end() ? nullptr : &found->second;
}

int32_t Call::Int(std::string_view key) const { return ScriptExtensions::AsInt(TextOf(data, key)); }
std::string Call::Text(std::string_view key) const { return TextOf(data, key); }

int32_t Now() { return static_cast<int32_t>(std::time(nullptr)); }

int32_t SecondsOfToday() {
  const std::time_t now = std::time(nullptr);
  std::tm local{};
  localtime_r(&now, &local);
  return (local.tm_hour * 60 + local.tm_min) * 60 + local.tm_sec;
}

}  // namespace server
