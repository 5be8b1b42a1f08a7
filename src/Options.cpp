/*
 * Reads the command line into Options and takes the process to the folder with the game's content.
 * Parse moves there first, then matches the arguments against two tables that point into the
 * fields, and last checks the number of frames and resolves typed paths against the folder that
 * was left.
 */
#include "Options.h"

#include <charconv>
#include <filesystem>
#include <iostream>

#include "Game.h"
#include "engine/storage/Files.h"

static constexpr const char* kHelp = R"(./play                       starts the game
  --headless                 without a window, as fast as it can
  --frames N                 ends after N frames
  --shots DIR                saves pictures there
  --journey[=NAME]           the game plays all of journeys/, or one, or a FILE.journey, each as a new player
  --folder DIR               that journey goes on with the files that the last one has left there
  --script FILE              the game plays that journey as you; with -, what you type (docs/journeys.md)
  --showroom                 what the engine can do, page by page
  --channel-host ADDRESS     plays on another server in place of the local one
  --serve                    runs only the local server, for others to play on
  --backup DIR               copies there what is needed to go on elsewhere, also during play (docs/server.md)
  --set NAME=VALUE           changes a setting for this run

Settings, which also stand in )";

// The game's files are named from the folder that holds `content`, which lies above the program. Who starts it from
// elsewhere is taken there; gives the folder that was left, or none.
static std::filesystem::path GoToContent() {
  constexpr const char* kPart = "content/settings.conf";  // other folders may hold a `content` of their own
  if (std::filesystem::exists(kPart)) return {};
  const std::filesystem::path started_in = std::filesystem::current_path();
  // From /opt/game/build the climb looks in build, game, opt and /, where it ends at the latest,
  // as the root has no relative part.
  std::filesystem::path folder = engine::ProgramFolder();
  while (!std::filesystem::exists(folder / kPart) && folder.has_relative_path()) folder = folder.parent_path();
  std::filesystem::current_path(folder);
  return started_in;
}

std::optional<Options> Options::Parse(std::span<char*> arguments, int& exit_code) {
  // Has to come before --help is answered, too, as ReadSettings opens content/settings.conf by its
  // relative path.
  const std::filesystem::path started_in = GoToContent();
  Options options;
  const std::map<std::string_view, bool*> switches{
      {"--headless", &options.headless}, {"--showroom", &options.showroom}, {"--serve", &options.serve}};
  std::string frames, setting;
  const std::map<std::string_view, std::string*> values{
      {"--frames", &frames},         {"--shots", &options.shots},
      {"--script", &options.script}, {"--channel-host", &options.channel_host},
      {"--backup", &options.backup}, {"--set", &setting},
      {"--folder", &options.folder}};
  exit_code = 2;
  for (size_t i = 1; i < arguments.size(); ++i) {
    const std::string_view name = arguments[i];
    if (name == "--help") {
      std::cout << kHelp << Game::SettingsFile() << ":\n\n" << Game::ReadSettings(options).Describe();
      exit_code = 0;
      return std::nullopt;
    }
    if (name == "--journey" || name.starts_with("--journey=")) {
      // The min keeps substr within the name: plain --journey has 9 characters and gives an empty
      // text, while --journey=refused is cut after 10 and gives "refused". An empty text still
      // differs from an unset one, which means that no journey was asked for.
      options.journey = name.substr(std::min(name.size(), std::string_view("--journey=").size()));
      continue;
    }
    if (const auto found = switches.find(name); found != switches.end()) {
      *found->second = true;
      continue;
    }
    const auto value = values.find(name);
    // A value is the next argument as it stands, so "--shots --serve" names a folder --serve.
    if (value == values.end() || i + 1 == arguments.size()) {
      std::cerr << name << (value == values.end() ? " is no option" : " needs a value") << "; see ./play --help\n";
      return std::nullopt;
    }
    *value->second = arguments[++i];
    // Each --set fills the same string, so it is stored before the next one overwrites it.
    if (name == "--set") options.settings.push_back(setting);
  }
  if (!frames.empty()) {
    const auto [end, error] = std::from_chars(frames.data(), frames.data() + frames.size(), options.frames);
    // With 12x, from_chars stops at the x, so end does not point at the string's closing zero. A
    // number too large for an int sets the error, and 0 or -5 fails the last test.
    if (error != std::errc() || *end || options.frames < 1) {
      std::cerr << "--frames needs a number above 0\n";
      return std::nullopt;
    }
  }
  // Started in /home/me, "pics" becomes /home/me/pics; an absolute path replaces the left side and
  // so stays as it is.
  for (std::string* path : {&options.shots, &options.script, &options.folder, &options.backup})
    if (!path->empty() && *path != "-") *path = started_in / *path;
  if (options.journey && options.journey->ends_with(".journey")) *options.journey = started_in / *options.journey;
  exit_code = 0;
  return options;
}
