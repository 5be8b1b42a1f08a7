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
