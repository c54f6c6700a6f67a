#include "engine/storage/ciphers.h"

#include <openssl/evp.h>
#include <openssl/rand.h>

#include <array>
#include <cstring>
#include <map>
#include <memory>
#include <mutex>
#include <stdexcept>

#include "engine/storage/rijndael256.h"

namespace {
const unsigned char* in(std::string_view bytes) { return reinterpret_cast<const unsigned char*>(bytes.data()); }
unsigned char* out(std::string& bytes) { return reinterpret_cast<unsigned char*>(bytes.data()); }

struct Free {
  void operator()(EVP_CIPHER_CTX* context) const { EVP_CIPHER_CTX_free(context); }
};
using Context = std::unique_ptr<EVP_CIPHER_CTX, Free>;

std::optional<std::string> runAes(bool encrypt, std::string_view text, std::string_view key, std::string_view iv) {
  if (key.size() != 32 || iv.size() != 16) return {};
  Context context(EVP_CIPHER_CTX_new());
  std::string result(text.size() + 16, '\0');
  int length = 0, rest = 0;
  if (!EVP_CipherInit_ex(context.get(), EVP_aes_256_cbc(), nullptr, in(key), in(iv), encrypt) ||
      !EVP_CipherUpdate(context.get(), out(result), &length, in(text), static_cast<int>(text.size())) ||
      !EVP_CipherFinal_ex(context.get(), out(result) + length, &rest))
    return {};
  result.resize(static_cast<size_t>(length + rest));
  return result;
}

// --- sealed texts: mark, salt, number used once, proof, secret
constexpr std::string_view kSealMark = "SEAL1";
constexpr size_t kSalt = 16, kOnce = 12, kProof = 16, kSealHead = kSealMark.size() + kSalt + kOnce + kProof;

// Making a key from a password is slow on purpose, so each is made once. All that one run of the game seals shares a
// salt.
std::string sealKey(std::string_view password, std::string_view salt) {
  static std::mutex mutex;
  static std::map<std::pair<std::string, std::string>, std::string> keys;
  std::lock_guard lock(mutex);
  std::string& key = keys[{std::string(password), std::string(salt)}];
  if (key.empty()) {
    key.resize(32);
    PKCS5_PBKDF2_HMAC(password.data(), static_cast<int>(password.size()), in(salt), static_cast<int>(salt.size()),
                      20000, EVP_sha256(), 32, out(key));
  }
  return key;
}
}  // namespace

namespace Ciphers {
std::string Sha256(std::string_view bytes) {
  std::string digest(32, '\0');
  EVP_Digest(bytes.data(), bytes.size(), out(digest), nullptr, EVP_sha256(), nullptr);
  return digest;
}

std::string RandomBytes(int count) {
  std::string bytes(static_cast<size_t>(count), '\0');
  if (RAND_bytes(out(bytes), count) != 1) throw std::runtime_error("this device gives no random numbers");
  return bytes;
}

std::string ToBase64(std::string_view bytes) {
  std::string text((bytes.size() + 2) / 3 * 4 + 1, '\0');
  text.resize(static_cast<size_t>(EVP_EncodeBlock(out(text), in(bytes), static_cast<int>(bytes.size()))));
  return text;
}

std::optional<std::string> FromBase64(std::string_view text) {
  if (text.empty()) return std::string();
  std::string bytes(text.size() / 4 * 3 + 3, '\0');
  int length = text.size() % 4 ? -1 : EVP_DecodeBlock(out(bytes), in(text), static_cast<int>(text.size()));
  if (length < 0) return {};
  size_t padding = text.ends_with("==") ? 2 : text.ends_with('=') ? 1 : 0;
  bytes.resize(static_cast<size_t>(length) - padding);
  // The library also takes "=" and blanks where none may stand.
  return ToBase64(bytes) == text ? std::optional(bytes) : std::nullopt;
}

std::string ToHex(std::string_view bytes) {
  std::string text;
  for (char c : bytes) {
    text += "0123456789abcdef"[static_cast<unsigned char>(c) >> 4];
    text += "0123456789abcdef"[c & 15];
  }
  return text;
}

std::string EncryptAes(std::string_view plain, std::string_view key32, std::string_view iv16) {
  return runAes(true, plain, key32, iv16).value_or("");
}
std::optional<std::string> DecryptAes(std::string_view secret, std::string_view key32, std::string_view iv16) {
  return runAes(false, secret, key32, iv16);
}

std::string EncryptRijndael256(std::string_view plain, std::string_view key32, std::string_view iv32) {
  constexpr size_t size = Rijndael256::kBlock;
  if (key32.size() != size || iv32.size() != size) return {};
  size_t padding = size - plain.size() % size;
  std::string secret(plain);
  secret.append(padding, static_cast<char>(padding));
  Rijndael256 cipher(key32);
  Rijndael256::Block block;
  std::memcpy(block.data(), iv32.data(), size);
  for (size_t at = 0; at < secret.size(); at += size) {
    for (size_t i = 0; i < size; i++) block[i] ^= static_cast<uint8_t>(secret[at + i]);
    cipher.Encrypt(block);
    std::memcpy(secret.data() + at, block.data(), size);
  }
  return secret;
}

std::optional<std::string> DecryptRijndael256(std::string_view secret, std::string_view key32, std::string_view iv32) {
  constexpr size_t size = Rijndael256::kBlock;
  if (key32.size() != size || iv32.size() != size || secret.empty() || secret.size() % size) return {};
  std::string plain(secret.size(), '\0');
  Rijndael256 cipher(key32);
  std::string_view before = iv32;
  for (size_t at = 0; at < secret.size(); at += size) {
    Rijndael256::Block block;
    std::memcpy(block.data(), secret.data() + at, size);
    cipher.Decrypt(block);
    for (size_t i = 0; i < size; i++) plain[at + i] = static_cast<char>(block[i] ^ static_cast<uint8_t>(before[i]));
    before = secret.substr(at, size);
  }
  size_t padding = static_cast<unsigned char>(plain.back());
  if (padding == 0 || padding > size) return {};
  if (plain.substr(plain.size() - padding) != std::string(padding, plain.back())) return {};
  plain.resize(plain.size() - padding);
  return plain;
}

std::string Seal(std::string_view plain, std::string_view password) {
  static const std::string salt = RandomBytes(kSalt);
  std::string key = sealKey(password, salt), once = RandomBytes(kOnce);
  std::string sealed(kSealHead + plain.size(), '\0');
  std::string proof(kProof, '\0');
  Context context(EVP_CIPHER_CTX_new());
  int length = 0, rest = 0;
  if (!EVP_EncryptInit_ex(context.get(), EVP_aes_256_gcm(), nullptr, in(key), in(once)) ||
      !EVP_EncryptUpdate(context.get(), out(sealed) + kSealHead, &length, in(plain), static_cast<int>(plain.size())) ||
      !EVP_EncryptFinal_ex(context.get(), out(sealed) + kSealHead + length, &rest) ||
      !EVP_CIPHER_CTX_ctrl(context.get(), EVP_CTRL_GCM_GET_TAG, kProof, proof.data()))
    throw std::runtime_error("this device can't encrypt");
  sealed.replace(0, kSealHead, std::string(kSealMark) + salt + once + proof);
  return sealed;
}

std::optional<std::string> Open(std::string_view sealed, std::string_view password) {
  if (!sealed.starts_with(kSealMark) || sealed.size() < kSealHead) return {};
  std::string_view salt = sealed.substr(kSealMark.size(), kSalt), once = sealed.substr(kSealMark.size() + kSalt, kOnce);
  std::string proof(sealed.substr(kSealHead - kProof, kProof));
  std::string_view secret = sealed.substr(kSealHead);
  std::string key = sealKey(password, salt), plain(secret.size(), '\0');
  Context context(EVP_CIPHER_CTX_new());
  int length = 0, rest = 0;
  if (!EVP_DecryptInit_ex(context.get(), EVP_aes_256_gcm(), nullptr, in(key), in(once)) ||
      !EVP_DecryptUpdate(context.get(), out(plain), &length, in(secret), static_cast<int>(secret.size())) ||
      !EVP_CIPHER_CTX_ctrl(context.get(), EVP_CTRL_GCM_SET_TAG, kProof, proof.data()) ||
      EVP_DecryptFinal_ex(context.get(), out(plain) + length, &rest) <= 0)
    return {};
  return plain;
}
}  // namespace Ciphers
