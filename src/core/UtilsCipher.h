#pragma once
#include "engine/crypto/SecureRandom.h"

namespace Utils {

// ---- Texts that only the game server shall read: triple DES under a key of 16 letters, as Base64 ----

// None when it cannot be done; neither key nor text ever reach a log.
std::optional<std::string> Encrypt(std::string_view source, std::string_view key);
std::optional<std::string> Decrypt(std::string_view encodedText, std::string_view key);

// Without a key this is plain Base64, which hides nothing.
std::string Encrypt(std::string_view value);
std::optional<std::string> Decrypt(std::string_view encryptedValue);

// ---- Numbers that do not stand in memory as they are: masked by others at every start of the game ----

template <std::integral T>
T Encrypt(T value) {
  static const engine::Bytes mask = engine::SecureRandomBytes(sizeof(T));
  T masked;
  std::memcpy(&masked, mask.data(), sizeof(T));
  return static_cast<T>(masked ^ value);
}
template <std::integral T>
T Decrypt(T value) {
  return Encrypt(value);
}

inline int32_t _circularShiftKey = 19;
void ResetRandomCircularShiftKey();
int32_t CircularShiftToLeft(int32_t value, int32_t count);
int32_t CircularShiftToRight(int32_t value, int32_t count);

// ---- Digests and random texts ----

// 32 digits in upper case. Letters beyond ASCII count as question marks.
std::string MD5HashFunc(std::string_view str);
// A raw nonce for signing in, and the digest that is shown in its place: 64 digits in lower case.
std::string GenerateRandomString(int32_t length);
std::string GenerateSHA256NonceFromRawNonce(std::string_view rawNonce);
// Small letters and digits.
std::string GetRandomString(int32_t totLen);

}  // namespace Utils
