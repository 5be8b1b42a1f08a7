#include <filesystem>

#include "engine/value/MessagePack.h"
#include "server/Storage.h"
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

// Leaves the heroes in a world's file only those parts without which no version has made any, as if all others had been
// added since. The file lacks most of the world's inhabitants, so as to be small; here they are all like the first.
void MakeOlder(const std::string& world) {
  static const std::set<std::string_view> kFromTheStart{"tickets", "attendance_reward", "attendance_reward_loop",
                                                        "attendance_event"};
  server::Storage storage(world);
  std::map<int32_t, engine::ValueMap> heroes;
  engine::ValueList inhabitants;
  for (const auto& row : storage.TakeRows()) {
    const Value page = *engine::ReadMessagePack(row.data);
    if (row.book == "world/settlement") inhabitants = *page.Map()->FindList("inhabitants");
    if (row.book != "heroes") continue;
    for (const auto& [name, part] : *page.Map())
      if (!part.Map() || kFromTheStart.contains(name)) heroes[row.id][name] = part;
  }
  for (const Value& inhabitant : inhabitants) {
    const auto id = static_cast<int32_t>(*inhabitant.Int());
    engine::ValueMap& hero = heroes.try_emplace(id, heroes.begin()->second).first->second;
    hero["id"] = id;
    hero["account_id"] = id - 1;
  }
  std::vector<server::Storage::Row> rows;
  for (const auto& [id, hero] : heroes) rows.push_back({"heroes", id, engine::WriteMessagePack(hero)});
  ASSERT_TRUE(storage.Write(rows));
}

TEST(OldWorlds, ArePlayedByHeroesWhoLackWhatHasBeenAddedSince) {
  TableFolder::ReadAll();
  const engine::Engine engine;
  server::PretendTime(server::kWednesdayNoon);
  const std::string folder = testing::TempDir() + "old-world";
  for (const auto& file : std::filesystem::directory_iterator("tests/server/worlds")) {
    std::filesystem::remove_all(folder);
    std::filesystem::create_directory(folder);
    std::filesystem::copy_file(file, folder + "/wickhollow.sqlite");
    MakeOlder(folder + "/wickhollow.sqlite");
    server::LocalServer local({.folder = folder});
    std::vector<std::shared_ptr<DBGame_tb_player>> played;
    local.Visit([&](server::World& world) {
      for (const auto* hero : world.Heroes())
        if (!world.IsInhabitant(*hero)) played.push_back(std::make_shared<DBGame_tb_player>(*hero));
    });
    EXPECT_FALSE(played.empty());
    const engine::LogCapture log;
    for (const auto& hero : played) {
      GlobalData::Instance()._selected_player = hero;
      EXPECT_EQ(LossesAtRestart(local), "") << hero->name;  // asks for all that screens show
    }
    EXPECT_EQ(log.Lines(), std::vector<std::string>());
  }
  GlobalData::Instance()._selected_player = nullptr;
  server::PretendTime(0);
}

}  // namespace
