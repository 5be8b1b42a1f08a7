#pragma once

#include "engine/core/Bytes.h"

namespace engine {

std::array<uint8_t, 16> Md5(ByteView bytes);
std::array<uint8_t, 32> Sha256(ByteView bytes);
std::array<uint8_t, 48> Sha384(ByteView bytes);

// Two digits a byte, in lower case.
std::string HexText(ByteView bytes);

}  // namespace engine
