#pragma once

#include "engine/core/Bytes.h"

namespace engine {

enum class Cipher {
  Aes256Cbc,     // a key of 32 bytes, a vector of 16
  TripleDesCbc,  // a key of 16 or 24 bytes, a vector of 8
};

// Both pad by PKCS#7. None when the key, the vector, the length or the padding is wrong; neither says more,
// so that nothing of a key can reach a log.
std::optional<Bytes> Encipher(Cipher cipher, ByteView key, ByteView vector, ByteView plain);
std::optional<Bytes> Decipher(Cipher cipher, ByteView key, ByteView vector, ByteView ciphered);

}  // namespace engine
