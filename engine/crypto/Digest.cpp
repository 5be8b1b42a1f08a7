/*
 * Computes digests of whole buffers through OpenSSL and writes bytes as hexadecimal text, each
 * digest size being fixed by its return type.
 */
#include "engine/crypto/Digest.h"

#include <openssl/evp.h>

namespace engine {
namespace {

// N must be the size of the type's digest: the library writes that many bytes without knowing how
// long the array is.
template <size_t N>
std::array<uint8_t, N> Digest(const EVP_MD* type, ByteView bytes) {
  std::array<uint8_t, N> digest{};
  EVP_Digest(bytes.data(), bytes.size(), digest.data(), nullptr, type, nullptr);
  return digest;
}

}  // namespace

std::array<uint8_t, 16> Md5(ByteView bytes) { return Digest<16>(EVP_md5(), bytes); }
std::array<uint8_t, 32> Sha256(ByteView bytes) { return Digest<32>(EVP_sha256(), bytes); }
std::array<uint8_t, 48> Sha384(ByteView bytes) { return Digest<48>(EVP_sha384(), bytes); }

std::string HexText(ByteView bytes) {
  constexpr std::string_view kDigits = "0123456789abcdef";
  std::string text;
  text.reserve(bytes.size() * 2);
  // The high half comes first: 0x3C becomes "3c".
  for (const uint8_t byte : bytes) (text += kDigits[byte >> 4]) += kDigits[byte & 15];
  return text;
}

}  // namespace engine
