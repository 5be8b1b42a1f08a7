/*
 * Turns a message into one line and then, under one lock, sends it one of two ways: into the
 * capture list while a LogCapture lives, otherwise to the watcher, if there is one, and to stderr
 * when its level is high enough. LogWatch and LogCapture hold no lines themselves; they switch and
 * read the shared state.
 */
#include "engine/core/Log.h"

#include <spdlog/sinks/stdout_color_sinks.h>
#include <spdlog/spdlog.h>

namespace engine {
namespace {

struct State {
  std::mutex lock;
  LogLevel lowest = LogLevel::Info;
  int captures = 0;
  std::vector<std::string> captured;
  std::optional<std::vector<LogWatch::Line>> watched;
  std::shared_ptr<spdlog::logger> out = [] {
    auto logger = std::make_shared<spdlog::logger>("engine", std::make_shared<spdlog::sinks::stderr_color_sink_mt>());
    logger->set_pattern("%H:%M:%S.%e %^%L%$ %v");
    logger->set_level(spdlog::level::trace);
    return logger;
  }();
};

State& Shared() {
  static State* state = new State;  // outlives every static object that may still log
  return *state;
}

// Spells out line feeds and control characters, so that words from outside can neither forge a line nor steer the
// terminal.
std::string OnOneLine(std::string_view text) {
  std::string line;
  for (size_t i = 0; i < text.size(); ++i) {
    const auto letter = static_cast<unsigned char>(text[i]);
    const bool is_high_control = letter == 0xC2 && i + 1 < text.size() && (text[i + 1] & 0xE0) == 0x80;
    if (letter == '\n')
      line += "\\n";
    else if (is_high_control)
      line += fmt::format("\\u{:04x}", static_cast<unsigned char>(text[++i]));
    else if (letter < ' ' || letter == 0x7F)
      line += fmt::format("\\x{:02x}", letter);
    else
      line += text[i];
  }
  return line;
}

}  // namespace

void Log(LogLevel level, std::string_view where, std::string_view text) {
  const std::string line = OnOneLine(where) + ": " + OnOneLine(text);
  State& state = Shared();
  std::lock_guard guard(state.lock);
  if (state.captures > 0) {
    if (where != "timing") state.captured.push_back(line);  // those depend on what has run before, and report no fault
    return;
  }
  // Stands before the level check, so a watcher also gets lines too low for the terminal.
  if (state.watched) state.watched->push_back({level, line});
  if (level < state.lowest) return;
  static constexpr spdlog::level::level_enum kLevels[] = {spdlog::level::debug, spdlog::level::info,
                                                          spdlog::level::warn, spdlog::level::err};
  // The line goes in as an argument, so braces in it are not read as a format.
  state.out->log(kLevels[static_cast<int>(level)], "{}", line);
}

void SetLogLevel(LogLevel lowest) {
  std::lock_guard guard(Shared().lock);
  Shared().lowest = lowest;
}

bool SetLogLevel(std::string_view name) {
  // In the order of LogLevel, as the index becomes the level: "warning" is found at 2, which is
  // Warning.
  static constexpr std::array<std::string_view, 5> kNames{"debug", "info", "warning", "error", "off"};
  const auto found = std::ranges::find(kNames, name);
  if (found != kNames.end()) SetLogLevel(static_cast<LogLevel>(found - kNames.begin()));
  return found != kNames.end();
}

LogWatch::LogWatch() {
  std::lock_guard guard(Shared().lock);
  Shared().watched.emplace();
}

LogWatch::~LogWatch() {
  std::lock_guard guard(Shared().lock);
  Shared().watched.reset();
}

std::vector<LogWatch::Line> LogWatch::TakeLines() {
  std::lock_guard guard(Shared().lock);
  // Leaves an empty list rather than none, so watching goes on.
  return std::exchange(*Shared().watched, {});
}

LogCapture::LogCapture() {
  std::lock_guard guard(Shared().lock);
  // Only the outermost capture starts afresh; one nested in it shares its lines.
  if (Shared().captures++ == 0) Shared().captured.clear();
}

LogCapture::~LogCapture() {
  std::lock_guard guard(Shared().lock);
  --Shared().captures;
}

bool LogCapture::Contains(std::string_view part) const {
  for (const std::string& line : Lines())
    if (line.find(part) != std::string::npos) return true;
  return false;
}

std::vector<std::string> LogCapture::Lines() const {
  std::lock_guard guard(Shared().lock);
  return Shared().captured;
}

}  // namespace engine
