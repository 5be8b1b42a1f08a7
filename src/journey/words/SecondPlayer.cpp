// Another game on the journey's server. A process holds only one, so it runs in a child that reads its lines from us.
#include <csignal>
#include <iostream>
#include <spawn.h>
#include <sys/socket.h>
#include <sys/wait.h>
#include <unistd.h>

#include "engine/storage/Files.h"
#include "journey/Journey.h"
#include "server/LocalServer.h"

namespace journey {
namespace {

// Between its lines it runs a frame for each of the first game's, and it ends with that game at the latest.
class SecondPlayer {
 public:
  ~SecondPlayer() { Quit(); }

  // Has it play a line, while the first game goes on at about the speed of real time.
  void Play(Journey& journey, const std::string& line) {
    if (_process == 0) Launch(journey);
    _is_idle = false;
    WaitUntilPlayed(journey);
    Send(line);
    WaitUntilPlayed(journey);
    _is_idle = true;
  }

  // Ends its game without a word to anybody.
  void Quit() {
    if (_process == 0) return;
    _is_idle = false;
    _playing.clear();
    close(_line);
    kill(_process, SIGKILL);
    waitpid(std::exchange(_process, 0), nullptr, 0);
  }

 private:
  static constexpr char kDone[] = "-- played --";

  // With a folder of its own it is another device. It shares the settings, in which the server's key stands.
  void Launch(Journey& journey) {
    if (!journey.game().localServer()) throw Failure("a second player can only join the local server");
    journey.has_company = true;
    std::vector<std::string> words{"env",
                                   "XDG_DATA_HOME=" + engine::PersistentFolder() + "/second-player",
                                   "/proc/" + std::to_string(getpid()) + "/exe",
                                   "--headless",
                                   "--script",
                                   "-",
                                   "--set",
                                   "log_level=warning",
                                   "--channel-host",
                                   journey.game().localServer()->Address()};
    std::vector<char*> arguments;
    for (std::string& word : words) arguments.push_back(word.data());
    arguments.push_back(nullptr);

    int ends[2];
    if (socketpair(AF_UNIX, SOCK_STREAM | SOCK_CLOEXEC, 0, ends) != 0) throw Failure("no line to a second player");
    posix_spawn_file_actions_t streams;
    posix_spawn_file_actions_init(&streams);
    for (const int stream : {STDIN_FILENO, STDOUT_FILENO}) posix_spawn_file_actions_adddup2(&streams, ends[1], stream);
    posix_spawn_file_actions_addclosefrom_np(&streams, STDERR_FILENO + 1);  // or it would hold the server's lines open
    const int error = posix_spawnp(&_process, "env", &streams, nullptr, arguments.data(), environ);
    posix_spawn_file_actions_destroy(&streams);
    close(ends[1]);
    _line = ends[0];
    if (error != 0) throw Failure("the second player cannot be started");
    journey.engine().On(engine::Phase::Frame, [this] {
      if (_is_idle && HasPlayed()) Send("wait 0.01");
    });
    Send("time-of-day " + std::to_string(journey.engine().clock.UtcMilliseconds()));
  }

  void Send(const std::string& line) {
    const std::string lines = line + "\necho " + kDone + "\n";
    send(_line, lines.data(), lines.size(), MSG_NOSIGNAL);
    _playing = line;
    _said.clear();
  }

  // Tells whether it is through with its line; fails if that has failed.
  bool HasPlayed() {
    if (_playing.empty()) return true;
    char text[4096];
    const ssize_t length = recv(_line, text, sizeof text, MSG_DONTWAIT);
    if (length == 0 || (length < 0 && errno == ECONNRESET)) throw Failure("the second player's game has crashed");
    if (length > 0) _said.append(text, static_cast<size_t>(length));
    const size_t end = _said.find(kDone);
    if (end == _said.npos) return false;
    const size_t complaint = _said.find(std::exchange(_playing, {}) + ": ");
    if (complaint != _said.npos) Complain(_said.substr(complaint, end - complaint));
    return true;
  }

  [[noreturn]] void Complain(const std::string& complaint) {
    Send("look");
    char text[4096];
    for (ssize_t length; _said.find(kDone) == _said.npos && (length = recv(_line, text, sizeof text, 0)) > 0;)
      _said.append(text, static_cast<size_t>(length));
    _playing.clear();
    throw Failure("the second player, " + complaint + "It saw:\n" + _said.substr(0, _said.find(kDone)));
  }

  void WaitUntilPlayed(Journey& journey) {
    while (!HasPlayed()) {
      journey.Frame();
      journey.engine().inbox.Wait(std::chrono::milliseconds(10));
    }
  }

  pid_t _process = 0;
  int _line = -1;
  bool _is_idle = false;
  std::string _playing, _said;  // the line that it is at, and what it has printed since
};

}  // namespace

AT_START {
  AddWord("second",
          [](Journey& journey, Arguments line) { journey.engine().Get<SecondPlayer>().Play(journey, line.Rest()); });
  AddWord("second-quits", [](Journey& journey, Arguments) { journey.engine().Get<SecondPlayer>().Quit(); });
  AddWord("time-of-day", [](Journey& journey, Arguments milliseconds) {
    engine::Clock& clock = journey.engine().clock;
    clock.SetWallClock(static_cast<int64_t>(milliseconds.Number()), clock.UtcOffsetSeconds());
  });
  AddWord("echo", [](Journey&, Arguments text) { std::cout << text.Rest() << std::endl; });
}

}  // namespace journey
