#pragma once

#include "engine/core/Bytes.h"

namespace engine {

// The standard alphabet with = at the end and no line breaks.
std::string ToBase64(ByteView bytes);
// None when it is no such text.
std::optional<Bytes> FromBase64(std::string_view text);

}  // namespace engine
