#pragma once
#include "engine/core/Log.h"
#include "engine/value/Json.h"

// The game's own log, for whoever works on it. In a release it says nothing, and costs only the making of the text;
// what must stay visible there goes to the engine's log instead.
class EditorDebug {
 public:
  static void Log(std::string_view message) { Say(engine::LogLevel::Debug, message); }
  static void LogWarning(std::string_view message) { Say(engine::LogLevel::Warning, message); }
  static void LogError(std::string_view message) { Say(engine::LogLevel::Error, message); }
  static void LogException(const std::exception& error) { LogError(error.what()); }
  static void LogJson(const engine::Value& value) { Log(engine::WriteJson(value)); }
  static void Assert(bool condition) {
    if (!condition) LogError("an assertion failed");
  }

 private:
  static void Say([[maybe_unused]] engine::LogLevel level, [[maybe_unused]] std::string_view message) {
#ifndef NDEBUG
    engine::Log(level, "game", message);
#endif
  }
};
