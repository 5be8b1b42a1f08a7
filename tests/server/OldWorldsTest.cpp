#include <filesystem>

#include "server/World.h"
#include "tests/game/OnServer.h"

namespace {

using engine::Value;

// Lists what stands in `saved` and not in `written`, each by the way that leads to it.
void FindLost(const std::string& way, const Value& saved, const Value& written, std::vector<std::string>& lost) {
  if (const engine::ValueMap* map = saved.Map()) {
    for (const auto& [name, value] : *map) {
      const Value* kept = written.Map() ? written.Map()->Find(name) : nullptr;
      FindLost(way + "/" + name, value, kept ? *kept : Value(), lost);
    }
  } else if (const engine::ValueList* list = saved.List()) {
    for (size_t i = 0; i < list->size(); ++i) {
      const bool is_kept = written.List() && i < written.List()->size();
      FindLost(way + "/" + std::to_string(i), (*list)[i], is_kept ? (*written.List())[i] : Value(), lost);
    }
  } else if (!(saved == written)) {
    lost.push_back(way);
  }
}

// What is left out of old worlds on purpose: a field of a book.
constexpr std::pair<std::string_view, std::string_view> kLeftOut[] = {
    {"hero/league ", "/claimed_week"},  // each week's score tells what was paid for it
    {"hero/raid ", "/claimed_week"},
    {"hero/sent mail ", "/today"},  // a day's letters count for the account
};

// Players' worlds of earlier versions.
TEST(OldWorlds, AreReadInFull) {
  TableFolder::ReadAll();
  for (const auto& file : std::filesystem::directory_iterator("tests/server/worlds")) {
    const std::string copy = testing::TempDir() + "old-world.sqlite";
    std::filesystem::copy_file(file, copy, std::filesystem::copy_options::overwrite_existing);
    server::World world(copy);
    ASSERT_EQ(world.Mishap(), "");
    std::vector<std::string> lost;
    world.Proofread([&](const std::string& place, const Value& saved, const Value& written) {
      FindLost(place, saved, written, lost);
    });
    std::erase_if(lost, [](const std::string& way) {
      return std::ranges::any_of(
          kLeftOut, [&](const auto& field) { return way.starts_with(field.first) && way.ends_with(field.second); });
    });
    EXPECT_EQ(lost, std::vector<std::string>()) << "Players who come with " << file << " would lose this";
  }
}

}  // namespace
