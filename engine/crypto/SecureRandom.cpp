#include "engine/crypto/SecureRandom.h"

#include <openssl/rand.h>

namespace engine {

Bytes SecureRandomBytes(size_t count) {
  Bytes bytes(count);
  // Without randomness there is no safe way to go on: a key of zeros would look like a real one.
  if (RAND_bytes(bytes.data(), static_cast<int>(count)) != 1) std::abort();
  return bytes;
}

std::string SecureRandomText(size_t length, std::string_view alphabet) {
  const size_t fair = 256 / alphabet.size() * alphabet.size();  // bytes from here on would favour the first letters
  std::string text;
  while (text.size() < length)
    for (const uint8_t byte : SecureRandomBytes(length - text.size()))
      if (byte < fair) text += alphabet[byte % alphabet.size()];
  return text;
}

}  // namespace engine
