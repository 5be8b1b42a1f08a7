#pragma once
#include "core/EditorDebug.h"

// Tells the analytics service what the player does. This build has none: the game's log says it instead.
class Analytics {
 public:
  static void LogEvent(std::string_view name, const engine::ValueMap& parameters = {}) {
    EditorDebug::Log("analytics: " + std::string(name) + " " + engine::WriteJson(parameters));
  }
  static void SetCurrentScreen(std::string_view screen, std::string_view screen_class) {
    EditorDebug::Log("analytics: screen " + std::string(screen) + ", " + std::string(screen_class));
  }
};
