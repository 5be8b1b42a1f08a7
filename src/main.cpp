/*
 * Picks one way to run from the command line: serving, backing up, a journey, a script, or the
 * game itself. They are tested in that order and the first one set wins, so a showroom counts only
 * when none of the others is asked for.
 */
#include "Game.h"
#include "Options.h"
#include "journey/Journeys.h"
#include "server/Serve.h"
#include "showroom/Showroom.h"

int main(int count, char** arguments) {
  int exit_code = 0;
  const auto options = Options::Parse({arguments, static_cast<size_t>(count)}, exit_code);
  if (!options) return exit_code;
  if (options->serve) return server::Serve(Game::ReadSettings(*options));
  if (!options->backup.empty())
    return server::BackUp(Game::ReadSettings(*options), Game::SettingsFile(), options->backup);
  if (options->journey) return journey::PlayInFreshFolders(*options->journey, *options) ? 0 : 1;
  if (!options->script.empty()) return journey::PlayScript(options->script, *options) ? 0 : 1;
  Game game(*options);
  if (options->showroom) {
    OpenShowroom(game.engine(), options->shots);
  } else {
    game.engine().LoadScene("Start");
  }
  // Reaching the end of main gives exit code 0.
  game.Run(options->frames);
}
