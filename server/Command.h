#pragma once
#include "engine/value/Value.h"
#include "server/World.h"

namespace server {

// One command of the game API, as it is to be answered.
struct Call {
  World& world;
  Account& account;
  std::shared_ptr<DBGame_tb_player> hero;  // the one being played; none before one is chosen
  const engine::ValueMap& data;

  // Numbers mostly come as texts. What is missing or rubbish is 0 or empty.
  int32_t Int(std::string_view key) const;
  std::string Text(std::string_view key) const;
};

// Gives the reply's "data"; none refuses: the client then tells the player that it did not work.
using Command = std::function<std::optional<engine::ValueMap>(const Call&)>;

// Commands stand in source files of their own kind, which register them:
//   AT_START { AddCommands({{"/player/region", SetRegion}, ...}); }
bool AddCommands(std::initializer_list<std::pair<const char*, Command>> commands);
// One that only makes sense for a hero; without one it is refused.
Command ForHero(Command command);
const Command* FindCommand(const std::string& path);

inline engine::ValueMap Result(engine::Value value) { return {{"result", std::move(value)}}; }

// Seconds since 1970, and those of today, on this machine's clock.
int32_t Now();
int32_t SecondsOfToday();

}  // namespace server
