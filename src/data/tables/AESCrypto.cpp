#include "data/tables/AESCrypto.h"

#include "engine/crypto/Cipher.h"
#include "engine/crypto/Digest.h"

AESEntity AESCrypto::GenerateKey(std::string_view key) {
  const std::array<uint8_t, 48> digest = engine::Sha384(engine::AsBytes(key));
  AESEntity entity;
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
