#pragma once
#include "core/text/UtilsText.h"
#include "engine/text/Markup.h"
#include "engine/value/Unicode.h"

inline constexpr size_t kLongestName = 32, kLongestNotice = 200;  // letters

// Makes a text that another player has sent fit to be shown: with its tags and signs as they were written.
inline std::string ShownText(std::string_view text) { return engine::EscapeMarkup(Utils::PlainSigns(text)); }

// The same for what has to stand in a line: short and unbroken.
inline std::string Shown(const std::string& text, size_t longest = kLongestName) {
  std::string line(engine::CutText(text, 0, longest));
  std::ranges::replace_if(
      line, [](unsigned char letter) { return letter < ' '; }, ' ');
  return ShownText(line);
}
