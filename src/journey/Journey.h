#pragma once
#include "Game.h"
#include "Options.h"
#include "core/AtStart.h"
#include "engine/core/Log.h"
#include "journey/WaysIn.h"
#include "server/Clock.h"

struct DBGame_tb_player;

namespace journey {

// What ends a journey; its text says why.
using Failure = std::runtime_error;

// What follows the word in a line. Several are parted by spaces, and one that has spaces stands in double quotes.
class Arguments {
 public:
  explicit Arguments(std::string_view text);

  // These take the next one, and fail if it is missing or no number.
  std::string Word();
  double Number();
  // Takes all that is left as one text, which may be empty.
  std::string Rest();
  bool IsEmpty() const { return _text.empty(); }

 private:
  std::string_view _text;
};

// One run of the real game by a script. Whatever a word asks of it throws a Failure when it does not come true, and so
// does every frame in which the log shows an error that nobody expects, or in which the player is stuck.
class Journey {
 public:
  Journey(std::string name, Options options);

  // Plays all lines of a file, or one.
  void Play(const std::string& path);
  // Passes over what is left of the file that is being played.
  void SkipRest() { _skips_rest = true; }
  void Do(std::string_view line);
  // Checks what must hold at the end of every journey.
  void Arrive();
  // File, number and text of the line that is being played.
  const std::string& Place() const { return _place; }
  uint64_t Frames() const { return _frames; }
  // How long it has been played.
  double Minutes() const { return _minutes; }
  // Prints what is on screen, and saves a picture of it.
  void ShowFailure();

  // ---- For words ----

  Options options;                           // of the next start
  double frame_time = 1.0 / 60;              // in seconds of the game
  double patience = 30;                      // seconds of the game after which a wait runs out
  std::vector<std::string> expected_errors;  // lines of the log that hold one of these are no failure
  bool has_company = false;                  // another game plays on the server, and keeps its own pace
  // Knows less than the server until it is loaded anew: since then a day has passed, or a quest was put behind it.
  std::weak_ptr<DBGame_tb_player> outdated_hero;
  WaysIn ways;
  int32_t utc_offset = 0;  // how far east it is played, in seconds

  // The game, which is launched when it is first asked for.
  Game& game();
  engine::Engine& engine() { return game().engine(); }
  bool HasStarted() const { return _game != nullptr; }
  // Lets time pass while it is closed.
  void Skip(double seconds) { _time_of_day += static_cast<int64_t>(seconds) * 1000; }
  // Closes the game as the player would. The next word launches it again, in the same folders.
  void End() { _game.reset(); }

  // Runs one frame. False if the player has left the game.
  bool TryFrame();
  void Frame();
  void Wait(double seconds);
  // Runs frames until `lack` gives the empty text; what it gives else says what is still missing.
  void Until(const std::function<std::string()>& lack);
  void Until(const std::string& what, const std::function<bool()>& condition);
  // Whether the log has had such a line since the one that was found last.
  bool FindInLog(std::string_view part);
  void Shoot(const std::string& name);

 private:
  void ReadLog();
  void CheckNotStuck();

  std::string _name, _place;
  bool _skips_rest = false;
  // Time passes only with the frames, for the server too; else it is this machine's.
  const bool _keeps_own_time;
  engine::LogWatch _log;
  std::deque<std::string> _unread_log;
  std::unique_ptr<Game> _game;
  double _free_at = 0;  // when the player was last able to see or do something
  int _shots = 0;
  uint64_t _frames = 0;
  double _minutes = 0;
  int64_t _time_of_day = server::kWednesdayNoon * 1000;  // while it keeps its own; in milliseconds since 1970
};

// Teaches journeys a word:
//
//   AT_START {
//     AddWord("wait", [](Journey& journey, Arguments arguments) { journey.Wait(arguments.Number()); });
//   }
using Word = void (*)(Journey&, Arguments);
void AddWord(std::string name, Word word);
// One that puts the player where no finger has led him: `reaches` counts nothing that comes of it.
void AddShortcut(std::string name, Word word);

}  // namespace journey
