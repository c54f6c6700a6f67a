/*
 * Holds the ciphers to known answers, to round trips and to the refusal of bad input. Known
 * answers matter because a round trip alone would also pass if both directions shared a mistake.
 * Decoding and opening give an optional result, so a refusal differs from an empty text.
 */
#include "engine/storage/ciphers.h"

#include <gtest/gtest.h>

namespace {
// Reads two digits per byte; an odd digit at the end is dropped.
std::string bytes(std::string_view hex) {
  std::string bytes;
  for (size_t i = 0; i + 1 < hex.size(); i += 2)
    bytes += static_cast<char>(std::stoi(std::string(hex.substr(i, 2)), nullptr, 16));
  return bytes;
}
// Values past 255 wrap round: from 200, the byte at index 56 is 0.
std::string countingUp(int count, int from = 0, int step = 1) {
  std::string bytes;
  for (int i = 0; i < count; i++) bytes += static_cast<char>(from + i * step);
  return bytes;
}
}  // namespace

TEST(Ciphers, AgreeWithPublishedVectors) {
  EXPECT_EQ(Ciphers::ToHex(Ciphers::Sha256("abc")), "ba7816bf8f01cfea414140de5dae2223b00361a396177a9cb410ff61f20015ad");
  EXPECT_EQ(Ciphers::ToBase64("foob"), "Zm9vYg==");
  std::string key = bytes("603deb1015ca71be2b73aef0857d77811f352c073b6108d72d9810a30914dff4");
  // Only the first 16 bytes, 32 digits, are compared, because the known answer covers one block
  // and padding follows it.
  EXPECT_EQ(
      Ciphers::ToHex(Ciphers::EncryptAes(bytes("6bc1bee22e409f96e93d7e117393172a"), key, countingUp(16))).substr(0, 32),
      "f58c4c04d6e5f1ba779eabfb5f7bfbd6");

  // The cipher with 256-bit blocks: one block alone, which is CBC with a vector of zeros.
  std::string secret = Ciphers::EncryptRijndael256(countingUp(32), countingUp(32, 10, 2), std::string(32, '\0'));
  EXPECT_EQ(Ciphers::ToHex(secret).substr(0, 64), "45ad8dcbc64133532cfb02e7fb84b095aa4c4e8035124a33e04ad5c577f00293");
}

TEST(Ciphers, GiveBackWhatTheyTook) {
  std::string key = countingUp(32, 5);
  // The lengths lie around the block sizes of 16 and 32 bytes, where padding goes wrong most
  // easily.
  for (size_t length : {0, 1, 15, 16, 31, 32, 33, 1000}) {
    std::string plain = countingUp(static_cast<int>(length), 200);
    EXPECT_EQ(Ciphers::FromBase64(Ciphers::ToBase64(plain)), plain);
    EXPECT_EQ(Ciphers::DecryptAes(Ciphers::EncryptAes(plain, key, key.substr(16)), key, key.substr(16)), plain);
    EXPECT_EQ(Ciphers::DecryptRijndael256(Ciphers::EncryptRijndael256(plain, key, key), key, key), plain);
    EXPECT_EQ(Ciphers::Open(Ciphers::Seal(plain, "secret"), "secret"), plain);
  }
}

TEST(Ciphers, RefuseWhatIsNotTheirs) {
  // Wrong lengths, misplaced padding and foreign characters are refused. So is "Zh==", whose last
  // digit has bits set that belong to no byte; "Zg==" would be the proper form.
  for (const char* bad : {"Zg=", "Z===", "=Zg=", "Zm9v\n", "Zm9v====", "Zh==", "Zm-v"})
    EXPECT_FALSE(Ciphers::FromBase64(bad)) << bad;
  std::string key = countingUp(32);
  EXPECT_FALSE(Ciphers::DecryptRijndael256(std::string(31, 'x'), key, key));
  EXPECT_FALSE(Ciphers::DecryptRijndael256("", key, key));
  EXPECT_FALSE(Ciphers::DecryptRijndael256(std::string(64, 'x'), "short", key));
  // Encrypting reports a key of the wrong length with an empty string.
  EXPECT_EQ(Ciphers::EncryptAes("text", "short", key), "");

  std::string sealed = Ciphers::Seal("a save", "secret");
  EXPECT_FALSE(Ciphers::Open(sealed, "Secret"));
  // Steps of 37 reach all eight positions within a byte, since 37 and 8 have no common factor.
  for (size_t bit = 0; bit < sealed.size() * 8; bit += 37) {
    std::string flipped = sealed;
    flipped[bit / 8] = static_cast<char>(flipped[bit / 8] ^ 1 << bit % 8);
    EXPECT_FALSE(Ciphers::Open(flipped, "secret")) << bit;
  }
  for (size_t length = 0; length < sealed.size(); length += 3)
    EXPECT_FALSE(Ciphers::Open(sealed.substr(0, length), "secret"));
}
