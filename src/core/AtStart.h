#pragma once

// Runs a block once, before main: how things enter themselves in lists. No engine is there yet.
//
//   AT_START { AddCommands({{"/player/region", SetRegion}}); }
#define AT_START AT_START_AS(JOIN_NAMES(AtStart, __COUNTER__))

#define AT_START_AS(name)                                                     \
  static void name();                                                         \
  [[maybe_unused]] static const bool JOIN_NAMES(name, _ran) = (name(), true); \
  static void name()
#define JOIN_NAMES(a, b) JOIN_NAMES_AS_THEY_ARE(a, b)
#define JOIN_NAMES_AS_THEY_ARE(a, b) a##b
