/*
 * Derives the key of the table files from a text, and runs data through AES with it.
 */
#include "data/tables/AESCrypto.h"

#include "engine/crypto/Cipher.h"
#include "engine/crypto/Digest.h"

AESEntity AESCrypto::GenerateKey(std::string_view key) {
  // All tables have the same key: it is made once.
  thread_local std::optional<std::string> last_key;
  // Each thread keeps its own last key and result, so no lock is needed.
  thread_local AESEntity entity;
  if (last_key == key) return entity;
  // Unset until the first call, so that even an empty text is derived once.
  last_key = key;
  // The 48 bytes are used up exactly: the first 32 become the key, the other 16 the IV.
  const std::array<uint8_t, 48> digest = engine::Sha384(engine::AsBytes(key));
  std::copy_n(digest.begin(), entity.Key.size(), entity.Key.begin());
  std::copy_n(digest.begin() + entity.Key.size(), entity.IV.size(), entity.IV.begin());
  return entity;
}

std::optional<engine::Bytes> AESCrypto::AESEncrypt(engine::ByteView data, const AESEntity& entity) {
  if (data.empty()) return {};
  return engine::Encipher(engine::Cipher::Aes256Cbc, entity.Key, entity.IV, data);
}

std::optional<engine::Bytes> AESCrypto::AESDecrypt(engine::ByteView data, const AESEntity& entity) {
  if (data.empty()) return {};
  return engine::Decipher(engine::Cipher::Aes256Cbc, entity.Key, entity.IV, data);
}
