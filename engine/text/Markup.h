#pragma once
#include "engine/core/Geometry.h"

namespace engine {

// "#RRGGBB", "#RRGGBBAA", both also without "#", or the English name of a common colour.
std::optional<Color> ParseColor(std::string_view text);

// From `begin`, a byte of the plain text, until the next span.
struct TextSpan {
  size_t begin = 0;
  std::optional<Color> color;  // none: the text's own
  std::optional<float> size;   // none: the text's own
};

struct MarkedText {
  std::string plain;
  std::vector<TextSpan> spans;  // never empty; the first begins at 0
};

// Understands <color=...> and <size=N>, nested in any order; one left open holds to the end. All else,
// unknown tags included, stays as it is written.
MarkedText ParseMarkup(std::string_view text);

// Makes sure that other people's words are shown as they wrote them, tags included.
std::string EscapeMarkup(std::string_view text);

}  // namespace engine
