#pragma once
#include "engine/core/Bytes.h"

// What enciphers and deciphers table files: made from a key text, never stored or shown.
struct AESEntity {
  std::array<uint8_t, 32> Key{};
  std::array<uint8_t, 16> IV{};
};

// The cipher of table files: AES with a key of 256 bits in CBC mode. The same key text always gives the same
// ciphertext.
namespace AESCrypto {

AESEntity GenerateKey(std::string_view key);
// Both give none for no data; deciphering also gives none when the data is damaged or the key is another.
std::optional<engine::Bytes> AESEncrypt(engine::ByteView data, const AESEntity& entity);
std::optional<engine::Bytes> AESDecrypt(engine::ByteView data, const AESEntity& entity);

}  // namespace AESCrypto
