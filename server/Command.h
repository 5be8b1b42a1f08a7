#pragma once
#include "engine/value/Value.h"
#include "server/World.h"

namespace server {

// One command of the game API, as it is to be answered. It is one transaction of the world.
struct Call {
  World& world;
  Account& account;
  std::shared_ptr<HeroRecord> hero;  // the one being played; none before one is chosen
  const engine::ValueMap& data;

  // Numbers mostly come as texts. What is missing or rubbish is 0 or empty.
  int32_t Int(std::string_view key) const;
  int64_t Int64(std::string_view key) const;
  std::string Text(std::string_view key) const;
  // What a player has written, fit to be kept: sound UTF-8, and at most `longest` letters. Clients show < and > as such.
  std::string Words(std::string_view key, size_t longest) const;
  // The same in one line and without < and >, for what something is to be called.
  std::string Name(std::string_view key, size_t longest) const;
  // A small JSON object that comes enciphered; empty when it cannot be read.
  engine::ValueMap Deciphered(std::string_view key) const;
};

// The reply's "data"; none refuses: the client then tells the player that it did not work.
using Answer = std::optional<engine::ValueMap>;
using Command = std::function<Answer(const Call&)>;

// Commands stand in source files of their own kind, which register them:
//   AT_START { AddCommands({{"/player/region", ForHero(SetRegion)}, ...}); }
void AddCommands(std::initializer_list<std::pair<const char*, Command>> commands);
// The paths of all that are registered.
std::vector<std::string> CommandPaths();
// One that only makes sense for a hero; without one it is refused.
Command ForHero(Command command);
// The paths of those that only answer. What they tell outlasts a restart, and can be heard on a full disk.
std::span<const char* const> Questions();
// Remembers that somebody plays an account today, and tells whether somebody has in the last days.
void NoteVisit(World& world, const Account& account);
bool WasHereLately(const World& world, const Account& account);
// Answers a command of an account that is logged in; none for a path that nobody knows. Ahead of the first one of a day
// the day turns for its heroes, unless that can't be saved.
Answer RunCommand(World& world, Account& account, int32_t hero_id, const std::string& path,
                  const engine::ValueMap& data, bool can_day_turn = true);

// The forms in which replies tell their outcome.
inline engine::ValueMap Result(engine::Value value) { return {{"result", std::move(value)}}; }
inline engine::ValueMap Error(engine::Value code) { return {{"error", std::move(code)}}; }
// {"result": {"result": code, ...the rest}}
inline engine::ValueMap CodedResult(int32_t code, engine::ValueMap rest = {}) {
  rest["result"] = code;
  return Result(std::move(rest));
}

// The maps of a list of records.
template <class Records>
engine::ValueList ToList(const Records& records) {
  engine::ValueList list;
  for (const auto& record : records) {
    if constexpr (requires { record.second; })
      list.push_back(record.second->ToMap());
    else if constexpr (requires { record.ToMap(); })
      list.push_back(record.ToMap());
    else
      list.push_back(record->ToMap());
  }
  return list;
}

// ---- What families do besides answering. They register it beside their commands, and are called in no set order. ----

template <class... Arguments>
class Occasion {
 public:
  void Add(std::function<void(World&, Arguments...)> work) { _work.push_back(std::move(work)); }
  void Happen(World& world, Arguments... arguments) const {
    for (const auto& work : _work) work(world, arguments...);
  }

 private:
  std::vector<std::function<void(World&, Arguments...)>> _work;
};

struct Occasions {
  Occasion<> founding;              // a new world has got its inhabitants: they may found guilds, list goods, score
  Occasion<HeroRecord&> seasoning;  // a seasoned hero has been made: it may get friends, a guild, a past
  Occasion<HeroRecord&> new_day;    // ahead of a hero's first command of a day, its very first one too
  Occasion<HeroRecord&> new_week;   // likewise, ahead of `new_day`
  Occasion<HeroRecord&> deletion;   // a hero is about to go
  // A hero is sent to its player: add to its map, or bring up to date, what is kept elsewhere or runs with the time.
  Occasion<HeroRecord&, engine::ValueMap&> loading;
};
//   AT_START { Whenever().new_day.Add(ResetDailyQuests); }
Occasions& Whenever();

}  // namespace server
