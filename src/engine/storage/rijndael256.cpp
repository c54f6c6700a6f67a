#include "engine/storage/rijndael256.h"

#include <bit>

namespace {
using Bytes = std::array<uint8_t, 256>;
using Block = Rijndael256::Block;

constexpr uint8_t doubled(uint8_t a) { return static_cast<uint8_t>(a << 1 ^ (a & 0x80 ? 0x1B : 0)); }

// The product in the field of bytes on which the cipher is built.
constexpr uint8_t product(uint8_t a, uint8_t b) {
  uint8_t result = 0;
  for (; b; b >>= 1, a = doubled(a))
    if (b & 1) result ^= a;
  return result;
}

struct Tables {
  Bytes box{}, boxBack{};                             // each byte's stand-in, and the way back
  Bytes by2{}, by3{}, by9{}, by11{}, by13{}, by14{};  // products used when columns are mixed
  constexpr Tables() {
    // Walks all bytes but 0 as powers of 3 beside their inverses, the powers of 1/3.
    uint8_t power = 1, inverse = 1;
    do {
      power = product(power, 3);
      inverse = product(inverse, 0xF6);
      uint8_t mixed = inverse;
      for (int turn = 1; turn <= 4; turn++) mixed ^= std::rotl(inverse, turn);
      box[power] = mixed ^ 0x63;
    } while (power != 1);
    box[0] = 0x63;
    for (int i = 0; i < 256; i++) {
      uint8_t b = static_cast<uint8_t>(i);
      boxBack[box[b]] = b;
      by2[b] = doubled(b);
      by3[b] = product(b, 3);
      by9[b] = product(b, 9);
      by11[b] = product(b, 11);
      by13[b] = product(b, 13);
      by14[b] = product(b, 14);
    }
  }
};
constexpr Tables kTables;

// How far each row of the 4 x 8 bytes is turned.
constexpr size_t kTurns[4] = {0, 1, 3, 4};

void add(Block& block, const Block& key) {
  for (size_t i = 0; i < block.size(); i++) block[i] ^= key[i];
}

void substituteAndTurn(Block& block) {
  Block old = block;
  for (size_t i = 0; i < block.size(); i++) block[i] = kTables.box[old[(i + 4 * kTurns[i % 4]) % block.size()]];
}
void turnAndSubstituteBack(Block& block) {
  Block old = block;
  for (size_t i = 0; i < block.size(); i++) block[(i + 4 * kTurns[i % 4]) % block.size()] = kTables.boxBack[old[i]];
}

void mix(Block& block) {
  const auto& [box, back, by2, by3, by9, by11, by13, by14] = kTables;
  for (size_t c = 0; c < block.size(); c += 4) {
    uint8_t a = block[c], b = block[c + 1], d = block[c + 2], e = block[c + 3];
    block[c] = by2[a] ^ by3[b] ^ d ^ e;
    block[c + 1] = a ^ by2[b] ^ by3[d] ^ e;
    block[c + 2] = a ^ b ^ by2[d] ^ by3[e];
    block[c + 3] = by3[a] ^ b ^ d ^ by2[e];
  }
}
void mixBack(Block& block) {
  const auto& [box, back, by2, by3, by9, by11, by13, by14] = kTables;
  for (size_t c = 0; c < block.size(); c += 4) {
    uint8_t a = block[c], b = block[c + 1], d = block[c + 2], e = block[c + 3];
    block[c] = by14[a] ^ by11[b] ^ by13[d] ^ by9[e];
    block[c + 1] = by9[a] ^ by14[b] ^ by11[d] ^ by13[e];
    block[c + 2] = by13[a] ^ by9[b] ^ by14[d] ^ by11[e];
    block[c + 3] = by11[a] ^ by13[b] ^ by9[d] ^ by14[e];
  }
}
}  // namespace

Rijndael256::Rijndael256(std::string_view key32) {
  uint8_t* words = keys_[0].data();  // all round keys lie behind each other, in words of 4 bytes
  constexpr size_t count = kBlock * (kRounds + 1);
  static_assert(sizeof(keys_) == count);
  for (size_t i = 0; i < kBlock; i++) words[i] = static_cast<uint8_t>(key32[i]);
  uint8_t constant = 1;
  for (size_t at = kBlock; at < count; at += 4) {
    std::array<uint8_t, 4> word{words[at - 4], words[at - 3], words[at - 2], words[at - 1]};
    if (at % kBlock == 0) {
      word = {kTables.box[word[1]], kTables.box[word[2]], kTables.box[word[3]], kTables.box[word[0]]};
      word[0] ^= constant;
      constant = doubled(constant);
    } else if (at % kBlock == 16) {
      for (uint8_t& b : word) b = kTables.box[b];
    }
    for (size_t i = 0; i < 4; i++) words[at + i] = words[at + i - kBlock] ^ word[i];
  }
}

void Rijndael256::Encrypt(Block& block) const {
  add(block, keys_[0]);
  for (int round = 1; round <= kRounds; round++) {
    substituteAndTurn(block);
    if (round < kRounds) mix(block);
    add(block, keys_[static_cast<size_t>(round)]);
  }
}

void Rijndael256::Decrypt(Block& block) const {
  for (int round = kRounds; round >= 1; round--) {
    add(block, keys_[static_cast<size_t>(round)]);
    if (round < kRounds) mixBack(block);
    turnAndSubstituteBack(block);
  }
  add(block, keys_[0]);
}
