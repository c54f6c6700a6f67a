#pragma once
#include <array>
#include <cstdint>
#include <string_view>

// The cipher Rijndael with 256-bit blocks and 256-bit keys, one block at a time. (What is called AES is the same cipher
// with blocks of 128 bits; the common libraries have only that one.)
class Rijndael256 {
 public:
  static constexpr size_t kBlock = 32;
  using Block = std::array<uint8_t, kBlock>;

  explicit Rijndael256(std::string_view key32);
  void Encrypt(Block& block) const;
  void Decrypt(Block& block) const;

 private:
  static constexpr int kRounds = 14;
  std::array<Block, kRounds + 1> keys_;
};
