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

}  // namespace

void Log(LogLevel level, std::string_view where, std::string_view text) {
  State& state = Shared();
  std::lock_guard guard(state.lock);
  if (state.captures > 0) {
    state.captured.push_back(std::string(where) + ": " + std::string(text));
    return;
  }
  if (level < state.lowest) return;
  static constexpr spdlog::level::level_enum kLevels[] = {spdlog::level::debug, spdlog::level::info,
                                                          spdlog::level::warn, spdlog::level::err};
  state.out->log(kLevels[static_cast<int>(level)], "{}: {}", where, text);
}

void SetLogLevel(LogLevel lowest) {
  std::lock_guard guard(Shared().lock);
  Shared().lowest = lowest;
}

LogCapture::LogCapture() {
  std::lock_guard guard(Shared().lock);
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
