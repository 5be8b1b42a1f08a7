#pragma once

struct Options;

// The game plays itself by the scripts of journeys/; docs/journeys.md tells their words. All say on the terminal how
// it went, and give false if a journey failed.
namespace journey {

// Keeps what the game writes apart from the player's own files from now on, and deletes it in the end.
class FreshFolders {
 public:
  // With a path it is that folder, which stays as it is found and left.
  explicit FreshFolders(const std::string& kept = "");
  ~FreshFolders();

 private:
  std::string _path;
  bool _is_kept;
};

// Plays the journey of that name or file, or all if it is empty, each as a new player on a server of its own.
bool PlayInFreshFolders(const std::string& name, const Options& options);
// Plays a file in the player's own folders. "-" reads standard input, and there a line that fails ends nothing.
bool PlayScript(const std::string& path, const Options& options);

}  // namespace journey
