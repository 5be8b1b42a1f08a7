/*
 * Enciphers a buffer in blocks of 32 bytes. The key is expanded once into 15 round keys, the text
 * is padded, and each block is mixed with the ciphered block before it, or with the vector at the
 * start, before it runs through the rounds. The substitution table that both the key expansion and
 * the rounds read is computed at compile time.
 */
#include "engine/crypto/WideCipher.h"

#include <bit>

namespace engine {
namespace {

constexpr size_t kBlock = 32, kColumns = 8, kRounds = 14;
constexpr size_t kShifts[] = {0, 1, 3, 4};  // of the four rows
using Block = std::array<uint8_t, kBlock>;  // column by column

// Numbers here are polynomials over bits: adding is XOR, and a product is reduced by x^8 + x^4 + x^3 + x + 1.
constexpr uint8_t Double(uint8_t a) { return static_cast<uint8_t>(a << 1 ^ (a & 0x80 ? 0x1B : 0)); }

constexpr std::array<uint8_t, 256> MakeSubstitutes() {
  std::array<uint8_t, 256> substitutes{};
  uint8_t number = 1, inverse = 1;
  // number times inverse stays 1 throughout, so each of the 255 numbers meets its inverse once.
  // The first turn gives 3 and 0xF6, and substitutes[3] becomes 0x7B.
  do {
    number ^= Double(number);                       // times 3, which reaches every number but 0
    inverse ^= static_cast<uint8_t>(inverse << 1);  // divided by 3
    inverse ^= static_cast<uint8_t>(inverse << 2);
    inverse ^= static_cast<uint8_t>(inverse << 4);
    if (inverse & 0x80) inverse ^= 0x09;
    substitutes[number] = static_cast<uint8_t>(inverse ^ std::rotl(inverse, 1) ^ std::rotl(inverse, 2) ^
                                               std::rotl(inverse, 3) ^ std::rotl(inverse, 4) ^ 0x63);
  } while (number != 1);
  // 0 has no inverse and the loop never reaches it; counting its inverse as 0 leaves just the
  // constant.
  substitutes[0] = 0x63;
  return substitutes;
}
constexpr std::array<uint8_t, 256> kSubstitutes = MakeSubstitutes();

// One block for the start and one for each round.
using Keys = std::array<Block, kRounds + 1>;

Keys Expand(ByteView key) {
  std::array<std::array<uint8_t, 4>, kColumns*(kRounds + 1)> words{};
  // Reads 32 bytes unchecked; EncipherWide has measured the key before.
  std::memcpy(words.data(), key.data(), kBlock);
  uint8_t constant = 1;
  for (size_t i = kColumns; i < words.size(); ++i) {
    auto word = words[i - 1];
    if (i % kColumns == 0) std::rotate(word.begin(), word.begin() + 1, word.end());
    // True for every eighth word and also for the one halfway between, which is substituted but
    // neither rotated nor given a constant.
    if (i % 4 == 0)
      for (uint8_t& byte : word) byte = kSubstitutes[byte];
    if (i % kColumns == 0) word[0] ^= std::exchange(constant, Double(constant));
    for (size_t row = 0; row < 4; ++row) words[i][row] = words[i - kColumns][row] ^ word[row];
  }
  Keys keys;
  std::memcpy(keys.data(), words.data(), sizeof keys);
  return keys;
}

void Add(Block& block, const uint8_t* other) {
  for (size_t i = 0; i < kBlock; ++i) block[i] ^= other[i];
}

void MixColumn(uint8_t* column) {
  // Both are taken before the column changes: the last row still needs the old first byte. Each
  // byte becomes 2 times itself, plus 3 times the next, plus the other two.
  const uint8_t first = column[0], all = column[0] ^ column[1] ^ column[2] ^ column[3];
  for (size_t row = 0; row < 4; ++row) {
    const uint8_t next = row < 3 ? column[row + 1] : first;
    column[row] ^= Double(column[row] ^ next) ^ all;
  }
}

void EncipherBlock(Block& block, const Keys& keys) {
  Add(block, keys[0].data());
  for (size_t round = 1; round <= kRounds; ++round) {
    const Block old = block;
    // i % 4 is the row, and each row is read from columns further on: byte 2 comes from 2 + 4 * 3
    // = 14, byte 31 from 47 % 32 = 15. The copy is needed because sources would be overwritten.
    for (size_t i = 0; i < kBlock; ++i) block[i] = kSubstitutes[old[(i + 4 * kShifts[i % 4]) % kBlock]];
    // The last round leaves out the mixing of columns.
    if (round < kRounds)
      for (size_t column = 0; column < kColumns; ++column) MixColumn(&block[4 * column]);
    Add(block, keys[round].data());
  }
}

}  // namespace

std::optional<Bytes> EncipherWide(ByteView key, ByteView vector, ByteView plain) {
  if (key.size() != kBlock || vector.size() != kBlock) return std::nullopt;
  const Keys keys = Expand(key);
  Bytes bytes(plain.begin(), plain.end());
  // From 1 to 32, never 0: 40 bytes get 24 more, and 32 bytes get a whole block more.
  const size_t padding = kBlock - bytes.size() % kBlock;
  bytes.insert(bytes.end(), padding, static_cast<uint8_t>(padding));

  Block block;
  std::copy(vector.begin(), vector.end(), block.begin());
  for (size_t start = 0; start < bytes.size(); start += kBlock) {
    // block still holds the previous ciphered block here, which chains the blocks together.
    Add(block, &bytes[start]);
    EncipherBlock(block, keys);
    std::copy(block.begin(), block.end(), bytes.begin() + static_cast<ptrdiff_t>(start));
  }
  return bytes;
}

}  // namespace engine
