#pragma once

namespace engine {

enum class LogLevel { Debug, Info, Warning, Error, Off };

// The engine's log: it stays on in a release. Keys, tokens and passwords never go in.
// `where` is the short name of the part that speaks ("layout", "http").
void Log(LogLevel level, std::string_view where, std::string_view text);
inline void LogInfo(std::string_view where, std::string_view text) { Log(LogLevel::Info, where, text); }
inline void LogWarning(std::string_view where, std::string_view text) { Log(LogLevel::Warning, where, text); }
inline void LogError(std::string_view where, std::string_view text) { Log(LogLevel::Error, where, text); }

void SetLogLevel(LogLevel lowest);
// By its name in the settings: debug, info, warning, error or off. False, and nothing changes, for any other.
bool SetLogLevel(std::string_view name);

// Reads along while it lives; the lines go to the terminal all the same. One at a time.
class LogWatch {
 public:
  struct Line {
    LogLevel level;
    std::string text;
  };
  LogWatch();
  ~LogWatch();
  LogWatch(const LogWatch&) = delete;
  // Gives what was logged since the last call, by any thread.
  std::vector<Line> TakeLines();
};

// Takes the lines instead of the terminal while it lives: how tests see what was reported.
class LogCapture {
 public:
  LogCapture();
  ~LogCapture();
  LogCapture(const LogCapture&) = delete;
  bool Contains(std::string_view part) const;
  std::vector<std::string> Lines() const;
};

}  // namespace engine
