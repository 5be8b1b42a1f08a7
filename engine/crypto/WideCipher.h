#pragma once

#include "engine/core/Bytes.h"

namespace engine {

// The cipher that AES was made from, with blocks of 32 bytes instead of 16, in CBC mode with PKCS#7 padding.
// Some older servers want it. Key and vector have 32 bytes; none when one of them has not.
std::optional<Bytes> EncipherWide(ByteView key, ByteView vector, ByteView plain);

}  // namespace engine
