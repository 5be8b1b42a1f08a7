/*
 * Holds the digests, Base64, the ciphers and the random source to known answers, to round trips
 * and to the input they must refuse. Refusal shows as an empty optional, so a result is unpacked
 * only where success is expected.
 */
#include "engine/crypto/Base64.h"
#include "engine/crypto/Cipher.h"
#include "engine/crypto/Digest.h"
#include "engine/crypto/SecureRandom.h"
#include "engine/crypto/WideCipher.h"

using namespace engine;

TEST(Digest, KnownValues) {
  EXPECT_EQ(HexText(Md5(AsBytes("abc"))), "900150983cd24fb0d6963f7d28e17f72");
  EXPECT_EQ(HexText(Sha256(AsBytes("abc"))), "ba7816bf8f01cfea414140de5dae2223b00361a396177a9cb410ff61f20015ad");
  EXPECT_TRUE(HexText(Sha384({})).starts_with("38b060a751ac9638"));
}

TEST(Base64, BothWays) {
  // Lengths from 0 to 4 go through each way a last group can end: none, two, one or no padding
  // signs, and then a second group.
  for (const auto& [plain, text] :
       {std::pair{"", ""}, {"f", "Zg=="}, {"fo", "Zm8="}, {"foo", "Zm9v"}, {"foob", "Zm9vYg=="}}) {
    EXPECT_EQ(ToBase64(AsBytes(plain)), text);
    EXPECT_EQ(AsText(*FromBase64(text)), plain);
  }
  // Too short, wrongly padded, a stray line break, padding alone, and text after the padding.
  for (const char* bad : {"Z", "Zg=", "Z===", "Zm9\n", "====", "Zg==Zg=="})
    EXPECT_EQ(FromBase64(bad), std::nullopt) << bad;
}

TEST(Cipher, KnownValues) {
  const Bytes key(32, 0), vector(16, 0);
  // In CBC the first block depends only on key, vector and the first 16 bytes, which both texts
  // share. 32 hex digits are those 16 bytes.
  EXPECT_EQ(HexText(*Encipher(Cipher::Aes256Cbc, key, vector, AsBytes("0123456789abcdef"))).substr(0, 32),
            HexText(*Encipher(Cipher::Aes256Cbc, key, vector, AsBytes("0123456789abcdefxyz"))).substr(0, 32));
  EXPECT_EQ(HexText(*Encipher(Cipher::Aes256Cbc, key, vector, Bytes(16, 0))).substr(0, 32),
            "dc95c078a2408989ad48a21492842087");
}

TEST(Cipher, BothWaysAndRefusals) {
  for (const auto& [cipher, key_size, vector_size] :
       {std::tuple{Cipher::Aes256Cbc, 32, 16}, {Cipher::TripleDesCbc, 16, 8}, {Cipher::TripleDesCbc, 24, 8}}) {
    Bytes key(key_size);
    // Counting up makes the parts of a Triple DES key differ; equal parts are refused, as the last
    // line of this test shows.
    std::iota(key.begin(), key.end(), 1);
    const Bytes vector(vector_size, 9);
    for (const char* plain : {"", "1234567", "a longer text of more than one block"}) {
      const std::optional<Bytes> ciphered = Encipher(cipher, key, vector, AsBytes(plain));
      // Padding adds at least one byte, so a full block grows by another. With blocks of 8, the 7
      // digits give 8 bytes and the 36 letters and spaces give 40.
      EXPECT_EQ(ciphered->size(), (std::strlen(plain) / vector_size + 1) * vector_size);
      EXPECT_EQ(AsText(*Decipher(cipher, key, vector, *ciphered)), plain);
    }
    EXPECT_FALSE(Encipher(cipher, ByteView(key).subspan(1), vector, {}));
    EXPECT_FALSE(Encipher(cipher, key, ByteView(vector).subspan(1), {}));
    // Even an empty text enciphers to one block, so empty input cannot be a valid message.
    EXPECT_FALSE(Decipher(cipher, key, vector, {}));
    EXPECT_FALSE(Decipher(cipher, key, vector, AsBytes("odd length")));
    // The length fits, but what comes out does not end in valid padding.
    EXPECT_FALSE(Decipher(cipher, key, vector, Bytes(32, 7)));
  }
  EXPECT_FALSE(Encipher(Cipher::TripleDesCbc, Bytes(16, 5), Bytes(8, 0), {}));  // the same key twice is single DES
}

TEST(WideCipher, KnownValue) {
  const auto bytes = [](std::string_view digits) {
    Bytes result;
    for (size_t i = 0; i < digits.size(); i += 2)
      result.push_back(static_cast<uint8_t>(std::stoi(std::string(digits.substr(i, 2)), nullptr, 16)));
    return result;
  };
  const Bytes key = bytes("2b7e151628aed2a6abf7158809cf4f3c762e7160f38b4da56a784d9045190cfe");
  const Bytes plain = bytes("3243f6a8885a308d313198a2e03707344a4093822299f31d0082efa98ec4e6c8");
  const std::optional<Bytes> ciphered = EncipherWide(key, Bytes(32, 0), plain);
  ASSERT_TRUE(ciphered);
  // The blocks here are 32 bytes wide: the text fills one, and its padding takes a second.
  EXPECT_EQ(ciphered->size(), 64u);
  EXPECT_EQ(HexText(*ciphered).substr(0, 64), "a49406115dfb30a40418aafa4869b7c6a886ff31602a7dd19c889dc64f7e4e7a");
  // The key must be as wide as the block, so 16 bytes are refused.
  EXPECT_FALSE(EncipherWide(Bytes(16, 0), Bytes(32, 0), plain));
}

TEST(SecureRandom, FillsAndKeepsToItsAlphabet) {
  EXPECT_NE(SecureRandomBytes(16), SecureRandomBytes(16));
  const std::string text = SecureRandomText(500, "abc");
  EXPECT_EQ(text.size(), 500u);
  // Among 500 draws from three letters, the chance that one is missing is far too small to upset
  // the test.
  EXPECT_EQ(std::set<char>(text.begin(), text.end()), (std::set<char>{'a', 'b', 'c'}));
}
