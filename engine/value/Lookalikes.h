#pragma once

namespace engine {

// Two texts that look alike have the same outline, whatever scripts their letters come from. It is only to be compared:
// an "m" is an "r" and an "n" in it.
std::string Outline(std::string_view text);

}  // namespace engine
