#pragma once
#include "engine/text/Markup.h"
#include "engine/value/Unicode.h"

inline constexpr size_t kLongestName = 32, kLongestNotice = 200;  // letters

// Makes what another player has sent fit to stand in a line: short, unbroken, and with its tags as they were written.
inline std::string Shown(const std::string& text, size_t longest = kLongestName) {
  std::string line(engine::CutText(text, 0, longest));
  std::ranges::replace_if(
      line, [](unsigned char letter) { return letter < ' '; }, ' ');
  return engine::EscapeMarkup(line);
}
