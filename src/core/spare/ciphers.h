#pragma once
#include <optional>
#include <string>
#include <string_view>

// Two ways to hide a short text, as Base64. Nothing in the game uses them now; decrypting a foreign text gives none.

// With a key made from a password.
class AESSec {
 public:
  explicit AESSec(std::string pass);
  std::string Encrypt(std::string_view plainText) const;
  std::optional<std::string> Decrypt(std::string_view cipherText) const;

 private:
  std::string password, key, iv;
};

// With the key and vector of the settings.
namespace Encryptor {
std::string Encryption(std::string_view inputData);
std::optional<std::string> Decryption(std::string_view inputData);
}  // namespace Encryptor
