#pragma once

#include "engine/core/Bytes.h"

namespace engine {

// Random bytes that nobody can guess, for keys, tokens and ids. Play draws from `Random`.
Bytes SecureRandomBytes(size_t count);
// `length` characters, each drawn evenly from `alphabet` (at most 256 of them).
std::string SecureRandomText(size_t length, std::string_view alphabet);

}  // namespace engine
