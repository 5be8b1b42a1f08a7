/*
 * Runs journeys and turns how they went into a line on the terminal and a bool. PlayInFreshFolders
 * forces headless play in step and gives each journey new folders, unless a folder is named in the
 * options; PlayScript takes the options as they come. Failures are caught per file or per typed
 * line, so one does not keep the next from being played.
 */
#include "journey/Journeys.h"

#include <filesystem>
#include <iostream>
#include <unistd.h>

#include "engine/storage/Files.h"
#include "journey/Journey.h"

namespace journey {
namespace {

bool PlayFile(const std::string& path, const Options& options) {
  const std::string name = std::filesystem::path(path).stem();
  // Stands outside the try block, because the handler still needs its place and its game.
  Journey journey(name, options);
  try {
    journey.Play(path);
    journey.Arrive();
  } catch (const std::exception& failure) {
    std::cout << name << ": " << journey.Place() << ": " << failure.what() << '\n';
    journey.ShowFailure();
    return false;
  }
  std::cout << name << ": ok, after " << journey.Frames() << " frames" << std::endl;
  return true;
}

bool PlayTerminal(const Options& options) {
  Journey journey("script", options);
  bool is_well = true;
  for (std::string line; std::getline(std::cin, line);) {
    try {
      journey.Do(line);
    } catch (const std::exception& failure) {
      std::cout << line << ": " << failure.what() << std::endl;
      is_well = false;
    }
  }
  return is_well;
}

}  // namespace

FreshFolders::FreshFolders(const std::string& kept) : _path(kept), _is_kept(!kept.empty()) {
  // The process id keeps runs at the same time apart. What an earlier process with the same id
  // left behind is deleted below.
  if (!_is_kept) _path = std::filesystem::temp_directory_path() / ("journey-" + std::to_string(getpid()));
  if (!_is_kept) std::filesystem::remove_all(_path);
  setenv("XDG_DATA_HOME", _path.c_str(), 1);
  setenv("XDG_CONFIG_HOME", _path.c_str(), 1);
}

FreshFolders::~FreshFolders() {
  if (!_is_kept) std::filesystem::remove_all(_path);
}

bool PlayInFreshFolders(const std::string& name, const Options& options) {
  Options fresh = options;
  fresh.channel_host.clear();  // it needs a server that can be told to fail
  fresh.settings.push_back("channel_host=");
  fresh.headless = fresh.in_step = true;
  auto paths = engine::FilesByName("journeys", {".journey"});
  // A name that is not among the journeys found is taken as a path.
  if (!name.empty()) paths = {{name, paths.contains(name) ? paths.at(name) : name}};
  bool is_well = true;
  for (const auto& [unused, path] : paths) {
    // Outlives the Journey inside PlayFile, so the game is closed before its folder is deleted.
    const FreshFolders folders(options.folder);
    // Unlike &&, this still plays the next file after one has failed.
    is_well &= PlayFile(path, fresh);
  }
  return is_well;
}

bool PlayScript(const std::string& path, const Options& options) {
  return path == "-" ? PlayTerminal(options) : PlayFile(path, options);
}

}  // namespace journey
