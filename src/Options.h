#pragma once

// What the player asked for on the command line.
struct Options {
  bool headless = false;               // no window; the game runs as fast as it can
  int width = 720, height = 1280;      // of the window, in pixels
  int frames = 0;                      // ends by itself after so many; 0: when the player leaves
  std::string shots;                   // folder for pictures; none: no pictures
  std::optional<std::string> journey;  // of journeys/, played in fresh folders; empty: all of them
  std::string folder;                  // in which a journey goes on where the last one there has ended
  std::string script;                  // a journey to play in the player's own folders; "-": from standard input
  bool showroom = false;               // the engine's abilities, page by page
  bool serve = false;                  // only the local server, for others to play on
  std::string backup;                  // folder into which the worlds are to be copied
  std::string channel_host;            // another server in place of the local one
  std::vector<std::string> settings;   // NAME=VALUE
  // Replies and loads take a number of frames, whatever the machine, so that a run can be repeated exactly. Journeys set
  // it; it needs the local server.
  bool in_step = false;

  // None if the game is not to start: the line was wrong, or only asked for help. Both are answered on the terminal,
  // and `exit_code` says which.
  static std::optional<Options> Parse(std::span<char*> arguments, int& exit_code);
};
