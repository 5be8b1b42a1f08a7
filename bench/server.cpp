/*
 * Finds out whether commands take longer when the world holds more heroes. Growth builds a large
 * and a small PeopledWorld, each in a file of its own in a temporary folder, and times the same
 * member function on both. Each command runs in its own transaction, for the account that was
 * registered last.
 */
#include <filesystem>

#include "bench/Figure.h"
#include "data/tables/TableFolder.h"
#include "enums/Combat.h"
#include "records/Player.h"
#include "server/Command.h"
#include "server/rules/NewHero.h"

namespace {

// A world in a file, with one of its heroes being played.
class PeopledWorld {
 public:
  PeopledWorld(const std::string& file, int32_t heroes) : _world(file) {
    _world.Transact([&] {
      for (int32_t number = 0; number < heroes; ++number) {
        const std::string name = "Hero" + std::to_string(number);
        server::Account& account = _world.Register(name);
        // Overwritten in each turn, so the last hero is the one being played: Hero1999 in the
        // large world and Hero49 in the small one. The name Hero1 thus belongs to somebody else in
        // both.
        _hero_id = server::AddNewHero(_world, account, name, EClass::Knight).id;
        _secrets = _world.Login(account);
      }
    });
  }

  // The number makes each introduction differ from the one before, so each call has something to
  // change.
  void ChangeHero() { Ask("/player/write_introduction", {{"introduction", "Day " + std::to_string(++_changes)}}); }
  // All that is about everybody: a name that is taken, ranks, past tournaments.
  void AskAboutAll() {
    Ask("/player/change_name", {{"new_name", "Hero1"}});
    Ask("/rank", {{"type", "level"}});
    Ask("/arena/pvp_nvsn_history", {});
  }

 private:
  void Ask(const std::string& path, const engine::ValueMap& data) {
    _world.Transact([&] {
      server::Account& account = *_world.FindSession(_secrets.token, _secrets.cookie);
      bench::Keep(server::RunCommand(_world, account, _hero_id, path, data).value());
    });
  }

  server::World _world;
  server::World::Secrets _secrets;
  int32_t _hero_id = 0, _changes = 0;
};

// How much longer something takes in a large world than in a small one.
double Growth(void (PeopledWorld::*work)()) {
  TableFolder::ReadAll();
  std::string folder = std::filesystem::temp_directory_path() / "server-growth-XXXXXX";
  if (!mkdtemp(folder.data())) throw std::runtime_error("there is no folder for the worlds");
  double ratio = 0;
  {
    // The inner block ends the life of both worlds before their folder is removed.
    PeopledWorld large(folder + "/large.sqlite", 2000), small(folder + "/small.sqlite", 50);
    ratio = bench::Ratio([&] { (large.*work)(); }, [&] { (small.*work)(); });
  }
  std::filesystem::remove_all(folder);
  return ratio;
}

}  // namespace

FIGURE("server-growth: a command that changes a hero, saved, among 2,000 heroes against 50", 1.5) {
  return Growth(&PeopledWorld::ChangeHero);
}

FIGURE("server-questions: a taken name, ranks and past tournaments, among 2,000 heroes against 50", 2) {
  return Growth(&PeopledWorld::AskAboutAll);
}
