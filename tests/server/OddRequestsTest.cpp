#include <filesystem>
#include <fstream>
#include <regex>

#include "records/Player.h"
#include "server/Command.h"
#include "server/people/Seasoned.h"
#include "server/rules/NewHero.h"
#include "tests/game/OnServer.h"

using engine::Value;
using engine::ValueList;
using engine::ValueMap;

namespace {

// All words in quotes of the server's sources, also with a number or another word behind them, as some are put together:
// the names of all parameters are among them.
std::set<std::string> ParameterNames() {
  static const std::regex kWord("\"([A-Za-z]\\w*)\"");
  std::set<std::string> words;
  for (const auto& file : std::filesystem::recursive_directory_iterator("server")) {
    if (!file.is_regular_file()) continue;
    std::ifstream source(file.path());
    const std::string text{std::istreambuf_iterator<char>(source), {}};
    for (std::sregex_iterator word(text.begin(), text.end(), kWord), end; word != end; ++word) words.insert((*word)[1]);
  }
  std::set<std::string> names = words;
  for (const std::string& word : words) {
    for (char number = '0'; number <= '9'; ++number) names.insert(word + number);
    if (word.ends_with('_'))
      for (const std::string& other : words) names.insert(word + other);
  }
  return names;
}

// What a stranger's client may ask for: anything, for whomever.
struct OddRequests : OnServer {
  OddRequests() { must_agree = false; }

  // Sends every command as a new hero, as a seasoned one, and as nobody.
  void AskForAll(const ValueMap& request) {
    local->Visit([&](server::World& world) {
      server::Account &beginner = world.Register("beginner"), &veteran = world.Register("veteran");
      if (beginner.heroes.empty()) server::AddNewHero(world, beginner, "Beginner", EClass::Knight);
      if (veteran.heroes.empty()) server::AddSeasonedHeroes(world, veteran);
      const std::pair<server::Account*, int32_t> callers[] = {{&beginner, beginner.heroes.begin()->first},
                                                              {&veteran, veteran.heroes.begin()->first},
                                                              {&world.Register("nobody"), 0}};
      for (const std::string& path : server::CommandPaths()) {
        for (const auto& [account, hero_id] : callers) {
          try {
            server::RunCommand(world, *account, hero_id, path, request);
          } catch (const std::exception& error) {
            ADD_FAILURE() << path << " for " << account->user << ": " << error.what();
          }
        }
      }
    });
  }
};

TEST_F(OddRequests, AreAnswered) {
  engine::LogCapture log;
  const std::set<std::string> names = ParameterNames();
  const auto everywhere = [&](const Value& value) {
    ValueMap request;
    for (const std::string& name : names) request[name] = value;
    return request;
  };
  AskForAll({});
  for (const Value& odd : {Value(0), Value(1), Value(-1), Value(INT32_MAX), Value(INT32_MIN), Value(INT64_MAX),
                           Value(std::string(1000, 'x')), Value(ValueList{1, ValueMap()}), Value(ValueMap{{"id", 1}})})
    AskForAll(everywhere(odd));

  // Something of each kind that the seasoned hero has, as if it were whatever is asked for.
  ValueMap hero;
  local->Visit([&](server::World& world) { hero = world.Find("veteran")->heroes.begin()->second->ToMap(); });
  for (const auto& [kind, records] : hero) {
    const ValueMap* record = records.List() && !records.List()->empty() ? records.List()->front().Map() : nullptr;
    if (!record) continue;
    const Value* id = record->Find("id");
    ValueMap request = everywhere(id ? *id : Value(1));
    for (const auto& [name, value] : *record) request[name] = value;
    SkipTime(server::kDay);
    AskForAll(request);
  }
  EXPECT_FALSE(Ask("/account").empty());
}

}  // namespace
