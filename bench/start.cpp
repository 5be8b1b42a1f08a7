#include <filesystem>
#include <sys/wait.h>
#include <unistd.h>

#include "Game.h"
#include "Options.h"
#include "bench/Figure.h"
#include "data/tables/AESCrypto.h"
#include "data/tables/TableFolder.h"
#include "data/tables/TableLoaderList.h"
#include "engine/core/Log.h"
#include "engine/storage/Files.h"
#include "engine/storage/Preferences.h"
#include "ui/framework/UIManager.h"

namespace {

// What a player waits for who has logged out before. Movements are over in one step, and without a graphics card
// nothing is drawn: what remains is loading.
void PlayToLogin(const std::string& folder) {
  setenv("XDG_DATA_HOME", folder.c_str(), 1);
  setenv("XDG_CONFIG_HOME", folder.c_str(), 1);
  setenv("SDL_VIDEODRIVER", "dummy", 1);
  Options options;
  options.settings = {"log_level=error"};
  options.headless = true;
  Game game(options);
  game.engine().Get<engine::Preferences>().SetInt("IsFirstOpen", 1);
  game.engine().Get<engine::Preferences>().SetInt("SHOWLOGINWINDOW", 1);
  game.engine().LoadScene("Start");
  const auto is_there = [] {
    const UIManager* panels = UIManager::Instance();
    return panels && panels->IsShowingPanel(EUIPanelType::Panel_Login);
  };
  while (!is_there() && game.Frame(1)) {
  }
}

// In a process of its own, as much is read only once in each.
void StartGame(const std::string& folder) {
  const pid_t game = fork();
  if (game == 0) {
    alarm(60);
    PlayToLogin(folder);
    _exit(0);
  }
  int result = 0;
  if (waitpid(game, &result, 0) != game || result != 0) throw std::runtime_error("the game did not reach its login");
}

void ReadTables() {
  const std::string folder = TableFolder::BuildFolder();
  const AESEntity key = AESCrypto::GenerateKey(TableFolder(folder).Key());
  for (const auto& table : TableLoaderList::Instance().Tables())
    bench::Keep(AESCrypto::AESDecrypt(*engine::ReadFile(folder + "/" + table->pFileName), key));
}

}  // namespace

// The tables of this small world are read in 3 ms. Fonts, panels and the talk with the server are the rest.
FIGURE("loading from the game's start to its login panel, against reading and deciphering its tables", 60) {
  const std::string folder = std::filesystem::temp_directory_path() / ("start-" + std::to_string(getpid()));
  const double ratio = bench::Ratio([&] { StartGame(folder); }, ReadTables);
  std::filesystem::remove_all(folder);
  return ratio;
}
