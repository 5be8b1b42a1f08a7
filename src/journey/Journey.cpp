/*
 * Plays scripts line by line against a game that is launched when first needed. Do takes the first
 * word of a line, looks it up in the shared table and calls the function behind it, which moves
 * the game on through Frame, Wait or Until. These end in TryFrame, which advances the journey's
 * time and then checks invariants, log and curtain. A Failure can therefore come out of whichever
 * word happens to be running frames.
 */
#include "journey/Journey.h"

#include <charconv>
#include <fstream>
#include <iostream>

#include "app/Agreement.h"
#include "engine/value/TextFormat.h"
#include "game/Invariants.h"
#include "journey/Sight.h"
#include "server/Clock.h"

using namespace engine;

namespace journey {

static constexpr double kLongestCurtain = 30;  // seconds of the game

struct KnownWord {
  Word play;
  bool is_shortcut;
};
// Created on first use, so words can be added from the start code of other files in whatever order
// that runs.
static auto& Words() {
  static std::map<std::string, KnownWord, std::less<>> words;
  return words;
}

// A name that is added again replaces the earlier entry, and so does a shortcut of the same name.
void AddWord(std::string name, Word word) { Words()[std::move(name)] = {word, false}; }
void AddShortcut(std::string name, Word word) { Words()[std::move(name)] = {word, true}; }

// ---- Arguments ----

static std::string_view WithoutSpacesAround(std::string_view text) {
  // A blank text finds nothing: the minimum turns npos into the full size here, and npos + 1 wraps
  // to 0 below, so the result is empty. The \r goes too, for files with Windows line ends.
  text.remove_prefix(std::min(text.find_first_not_of(" \t"), text.size()));
  return text.substr(0, text.find_last_not_of(" \t\r") + 1);
}

Arguments::Arguments(std::string_view text) : _text(WithoutSpacesAround(text)) {}

std::string Arguments::Word() {
  if (_text.empty()) throw Failure("the line ends too early");
  const bool is_quoted = _text.front() == '"';
  _text.remove_prefix(is_quoted);
  // From `"a b" c` this takes `a b` and leaves `c`. If the closing quote is missing, the word runs
  // to the end of the line.
  const size_t end = std::min(_text.find(is_quoted ? '"' : ' '), _text.size());
  const std::string word(_text.substr(0, end));
  _text = WithoutSpacesAround(_text.substr(std::min(end + 1, _text.size())));
  return word;
}

double Arguments::Number() {
  const std::string word = Word();
  double number = 0;
  const auto [end, error] = std::from_chars(word.data(), word.data() + word.size(), number);
  // The number must fill the word: for "12x" there is no error, but `end` points at the x and not
  // at the closing null.
  if (error != std::errc() || *end) throw Failure(word + " is no number");
  return number;
}

std::string Arguments::Rest() { return _text.starts_with('"') ? Word() : std::string(std::exchange(_text, {})); }

// ---- The script ----

Journey::Journey(std::string name, Options options)
    : options(std::move(options)), _name(std::move(name)), _keeps_own_time(this->options.in_step) {
  this->options.settings.insert(this->options.settings.begin(), "seed=1");
  if (!_keeps_own_time) return;
  // Local time becomes UTC, so a run in step does not depend on the zone of the machine; tzset
  // makes the C library take it over.
  setenv("TZ", "UTC", 1);
  tzset();
}

void Journey::Play(const std::string& path) {
  std::ifstream file(path);
  if (!file) throw Failure("there is no " + path);
  _skips_rest = false;
  int number = 0;
  // The flag is read and cleared before the next line is fetched, so SkipRest ends the loop
  // without carrying over to a later file.
  for (std::string line; !std::exchange(_skips_rest, false) && std::getline(file, line);) {
    _place = path + ":" + std::to_string(++number) + ": " + line;
    Do(line);
  }
}

void Journey::Do(std::string_view line) {
  // A remark needs two spaces before its # and one after, so a name such as `Buy#2` stays whole.
  // Without a remark, npos takes the full line.
  Arguments arguments(line.substr(0, line.find("  # ")));
  if (arguments.IsEmpty()) return;
  const std::string name = arguments.Word();
  if (name.starts_with('#')) return;
  const auto word = Words().find(name);
  if (word == Words().end()) throw Failure("there is no word \"" + name + "\"");
  if (word->second.is_shortcut) ways.Leap();
  word->second.play(*this, arguments);
}

void Journey::Arrive() {
  _place = "at its end";
  // In the tutorial's dungeon things happen that the server is not told of.
  if (HasStarted() && game().localServer() && engine().SceneName() != "Tutorial") {
    Do("agree");
    const bool is_alone = options.in_step && !has_company;
    // The comparison is made only if time moves with the frames and nobody else plays on the
    // server; otherwise the text stays empty and the check passes.
    if (const std::string losses = is_alone ? LossesAtRestart(*game().localServer()) : ""; !losses.empty())
      throw Failure("the server tells otherwise after a restart:" + losses);
  }
  ReadLog();
}

void Journey::ShowFailure() {
  // Must come first, because game() would launch a new game just to show it.
  if (!_game) return;
  const std::string path = (options.shots.empty() ? "build/journey" : options.shots) + "/" + _name + "-failed.png";
  _game->SavePicture(path);
  std::cout << DescribeScreen() << "picture: " << path << std::endl;
}

// ---- The game ----

Game& Journey::game() {
  if (_game) return *_game;
  // Server time is set before the game is built, and the game's clock before the first scene is
  // loaded. Both thus begin at _time_of_day, which Skip may have moved while the game was closed.
  server::PretendTime(_keeps_own_time ? _time_of_day / 1000 : 0, utc_offset);
  _game = std::make_unique<Game>(options);
  if (_keeps_own_time) _game->engine().clock.SetWallClock(_time_of_day, utc_offset);
  _game->engine().LoadScene("Start");
  // The old value was read from the clock of an earlier engine and means nothing to the new one.
  _free_at = 0;
  return *_game;
}

bool Journey::TryFrame() {
  const bool goes_on = game().Frame(frame_time);
  ++_frames;
  _minutes += frame_time / 60;
  if (_keeps_own_time) {
    _time_of_day = engine().clock.UtcMilliseconds();
    server::PretendTime(_time_of_day / 1000, utc_offset);
  }
  ways.LookAround();
  // A broken rule goes to the log as an error, and ReadLog below makes a Failure of it unless
  // expected_errors covers its text.
  if (const std::string broken = Invariants::Instance().Check(); !broken.empty()) LogError("invariants", broken);
  ReadLog();
  CheckNotStuck();
  return goes_on;
}

void Journey::Frame() {
  if (!TryFrame()) throw Failure("the game has ended");
}

void Journey::Wait(double seconds) {
  // Zero seconds run no frame; otherwise time is rounded up to whole frames.
  for (const double end = engine().clock.real_time + seconds; engine().clock.real_time < end;) Frame();
}

void Journey::Until(const std::function<std::string()>& lack) {
  const double end = engine().clock.real_time + patience;
  // Other threads and players need real time, however fast frames run.
  const auto earliest_end = std::chrono::steady_clock::now() + std::chrono::duration<double>(std::min(patience, 30.0));
  // Asks before the first frame, so what is already true costs no time.
  for (std::string missing; !(missing = lack()).empty(); Frame()) {
    if (engine().clock.real_time < end || game().IsAsking()) continue;
    // In step and alone, the game's time decides. Otherwise real time must have passed as well:
    // with a patience of 60, at least 30 real seconds.
    if ((options.in_step && !has_company) || std::chrono::steady_clock::now() > earliest_end) throw Failure(missing);
    engine().inbox.Wait(std::chrono::milliseconds(16));
  }
}

void Journey::Until(const std::string& what, const std::function<bool()>& condition) {
  Until([&] { return condition() ? "" : "waited in vain for " + what; });
}

void Journey::Shoot(const std::string& name) {
  Frame();
  game().Shoot(Format("{0}-{1:00}-{2}", _name, ++_shots, name));
}

// ---- What every frame must be ----

void Journey::ReadLog() {
  std::string unexpected;
  for (LogWatch::Line& line : _log.TakeLines()) {
    const auto is_in_line = [&](const std::string& part) { return line.text.find(part) != std::string::npos; };
    if (line.level == LogLevel::Error && unexpected.empty() && std::ranges::none_of(expected_errors, is_in_line))
      unexpected = line.text;
    // Each line is queued before the throw below, so FindInLog still finds those that came with an
    // error.
    _unread_log.push_back(std::move(line.text));
  }
  if (!unexpected.empty()) throw Failure("an error in the log: " + unexpected);
}

bool Journey::FindInLog(std::string_view part) {
  // Lines are used up on the way, and a search in vain empties the queue. If the log holds A and
  // then B, looking for B first loses A.
  while (!_unread_log.empty()) {
    const bool is_it = _unread_log.front().find(part) != std::string::npos;
    _unread_log.pop_front();
    if (is_it) return true;
  }
  return false;
}

void Journey::CheckNotStuck() {
  const double now = engine().clock.real_time;
  const std::string curtain = game().IsAsking() ? "" : Curtain();
  if (curtain.empty()) _free_at = now;
  if (now - _free_at <= kLongestCurtain) return;
  // Starts the count afresh, so a journey that goes on after the failure gets another 30 seconds
  // instead of failing again in the next frame.
  _free_at = now;
  throw Failure("the player is stuck behind " + curtain);
}

}  // namespace journey
