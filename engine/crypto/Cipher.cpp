/*
 * Enciphers and deciphers whole buffers through OpenSSL, with one routine for both directions. The
 * key is first brought to the length that the library wants, then key and vector are measured, and
 * the input passes through a fresh context in steps. A failure on the way gives none, and what was
 * already written is dropped.
 */
#include "engine/crypto/Cipher.h"

#include <openssl/evp.h>

namespace engine {
namespace {

constexpr size_t kStep = 1 << 30;  // the library counts in int

// Triple DES with two keys is the same with the first one again as the third. Neighbours that are equal
// would leave single DES, so they are refused.
std::optional<Bytes> TripleDesKey(ByteView key) {
  if (key.size() != 16 && key.size() != 24) return std::nullopt;
  Bytes whole(key.begin(), key.end());
  if (key.size() == 16) whole.insert(whole.end(), key.begin(), key.begin() + 8);
  const auto same = [&](size_t first, size_t second) {
    return std::equal(whole.begin() + first, whole.begin() + first + 8, whole.begin() + second);
  };
  // The first and third parts may be equal, as they always are for a key of 16 bytes.
  if (same(0, 8) || same(8, 16)) return std::nullopt;
  return whole;
}

std::optional<Bytes> Run(bool encipher, Cipher cipher, ByteView key, ByteView vector, ByteView input) {
  const EVP_CIPHER* type = cipher == Cipher::Aes256Cbc ? EVP_aes_256_cbc() : EVP_des_ede3_cbc();
  const std::optional<Bytes> whole_key =
      cipher == Cipher::Aes256Cbc ? Bytes(key.begin(), key.end()) : TripleDesKey(key);
  // The library gets bare pointers and reads as many bytes as the type needs, so wrong sizes must
  // stop here.
  if (!whole_key || whole_key->size() != static_cast<size_t>(EVP_CIPHER_get_key_length(type)) ||
      vector.size() != static_cast<size_t>(EVP_CIPHER_get_iv_length(type)))
    return std::nullopt;

  const std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)> context(EVP_CIPHER_CTX_new(),
                                                                                &EVP_CIPHER_CTX_free);
  if (EVP_CipherInit_ex2(context.get(), type, whole_key->data(), vector.data(), encipher, nullptr) != 1)
    return std::nullopt;
  // Padding adds at most one block: 20 bytes under AES get room for 36, of which 32 are used.
  Bytes output(input.size() + EVP_CIPHER_get_block_size(type));
  size_t length = 0;
  int written = 0;
  for (; !input.empty(); input = input.subspan(std::min(input.size(), kStep))) {
    const int step = static_cast<int>(std::min(input.size(), kStep));
    if (EVP_CipherUpdate(context.get(), output.data() + length, &written, input.data(), step) != 1) return std::nullopt;
    length += written;
  }
  // Writes the last padded block, even for empty input; when deciphering, it fails on wrong
  // padding or an incomplete block.
  if (EVP_CipherFinal_ex(context.get(), output.data() + length, &written) != 1) return std::nullopt;
  output.resize(length + written);
  return output;
}

}  // namespace

std::optional<Bytes> Encipher(Cipher cipher, ByteView key, ByteView vector, ByteView plain) {
  return Run(true, cipher, key, vector, plain);
}

std::optional<Bytes> Decipher(Cipher cipher, ByteView key, ByteView vector, ByteView ciphered) {
  return Run(false, cipher, key, vector, ciphered);
}

}  // namespace engine
