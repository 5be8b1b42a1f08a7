/*
 * Turns texts into Base64, with or without triple DES, rotates bits, and makes digests and random
 * texts. The pair with a key reads its initial vector from the settings at each call, so a text
 * can only be read back under the same key and the same vector. The pair without a key touches
 * neither settings nor log.
 */
#include "core/UtilsCipher.h"

#include "core/EditorDebug.h"
#include "engine/core/Engine.h"
#include "engine/crypto/Base64.h"
#include "engine/crypto/Cipher.h"
#include "engine/crypto/Digest.h"
#include "engine/storage/Settings.h"
#include "engine/value/Unicode.h"

using engine::AsBytes;
using engine::AsText;

namespace Utils {

static const std::string& Vector() { return engine::Engine::Current().Get<engine::Settings>().Text("payload_vector"); }

std::optional<std::string> Encrypt(std::string_view source, std::string_view key) {
  const auto cipher = engine::Encipher(engine::Cipher::TripleDesCbc, AsBytes(key), AsBytes(Vector()), AsBytes(source));
  if (cipher) return engine::ToBase64(*cipher);
  EditorDebug::LogError("a text could not be enciphered: check the payload's key and vector");
  return std::nullopt;
}

std::optional<std::string> Decrypt(std::string_view encodedText, std::string_view key) {
  const auto cipher = engine::FromBase64(encodedText);
  // A text that is not Base64 skips the deciphering and ends in the same log line and empty result
  // as one that cannot be deciphered.
  const auto text =
      cipher ? engine::Decipher(engine::Cipher::TripleDesCbc, AsBytes(key), AsBytes(Vector()), *cipher) : std::nullopt;
  if (text) return engine::RepairText(AsText(*text));
  engine::LogError("cipher", "a text could not be deciphered");
  return std::nullopt;
}

std::string Encrypt(std::string_view value) { return engine::ToBase64(AsBytes(value)); }

std::optional<std::string> Decrypt(std::string_view encryptedValue) {
  const auto bytes = engine::FromBase64(encryptedValue);
  return bytes ? std::optional(engine::RepairText(AsText(*bytes))) : std::nullopt;
}

// The two shifts take their count from the caller and do not read this key. Whoever shifts by it
// has to shift back before a new one is drawn, or the number is lost.
void ResetRandomCircularShiftKey() { _circularShiftKey = engine::Engine::Current().random.RangeInclusive(8, 22); }
int32_t CircularShiftToLeft(int32_t value, int32_t count) {
  // Rotates unsigned bits, so the sign bit moves like the others. The remainder drops whole turns:
  // 33 shifts by 1, and -1 shifts by 1 the other way.
  return static_cast<int32_t>(std::rotl(static_cast<uint32_t>(value), count % 32));
}
int32_t CircularShiftToRight(int32_t value, int32_t count) {
  return static_cast<int32_t>(std::rotr(static_cast<uint32_t>(value), count % 32));
}

std::string MD5HashFunc(std::string_view str) {
  std::string ascii;
  while (!str.empty()) {
    const char32_t letter = engine::NextCodePoint(str);
    if (letter < 128)
      ascii += static_cast<char>(letter);
    else
      ascii.append(letter > 0xFFFF ? 2 : 1, '?');
  }
  return engine::UpperCase(engine::HexText(engine::Md5(AsBytes(ascii))));
}

std::string GenerateRandomString(int32_t length) {
  if (length < 1) {
    engine::LogError("cipher", "Expected nonce to have positive length");
    return {};
  }
  return engine::SecureRandomText(static_cast<size_t>(length),
                                  "0123456789ABCDEFGHIJKLMNOPQRSTUVXYZabcdefghijklmnopqrstuvwxyz-._");
}

std::string GenerateSHA256NonceFromRawNonce(std::string_view rawNonce) {
  return engine::HexText(engine::Sha256(AsBytes(rawNonce)));
}

std::string GetRandomString(int32_t totLen) {
  // A negative length counts as 0; cast as it is, it would become a huge size.
  return engine::SecureRandomText(static_cast<size_t>(std::max(totLen, 0)), "abcdefghijklmnopqrstuvwxyz0123456789");
}

}  // namespace Utils
