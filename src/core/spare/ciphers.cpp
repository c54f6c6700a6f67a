/*
 * Encrypting runs AES and then Base64, so the result is plain text; decrypting goes the other way.
 * AESSec and Encryptor share these steps and differ in where key and vector come from.
 */
#include "core/spare/ciphers.h"

#include "engine/storage/ciphers.h"
#include "engine/storage/save_store.h"

static std::optional<std::string> decrypt(std::string_view text, std::string_view key, std::string_view iv) {
  std::optional<std::string> bytes = Ciphers::FromBase64(text);
  // Text that isn't Base64 ends here, before AES is tried.
  return bytes ? Ciphers::DecryptAes(*bytes, key, iv) : std::nullopt;
}

// The key is hashed from the member, because `pass` has already been moved away; password must
// stay declared before key.
AESSec::AESSec(std::string pass) : password(std::move(pass)), key(Ciphers::Sha256(password)), iv(16, '\0') {}

std::string AESSec::Encrypt(std::string_view plainText) const {
  return Ciphers::ToBase64(Ciphers::EncryptAes(plainText, key, iv));
}
std::optional<std::string> AESSec::Decrypt(std::string_view cipherText) const { return decrypt(cipherText, key, iv); }

std::string Encryptor::Encryption(std::string_view inputData) {
  return Ciphers::ToBase64(
      Ciphers::EncryptAes(inputData, Storage::Setting("spareCipherKey"), Storage::Setting("spareCipherVector")));
}
std::optional<std::string> Encryptor::Decryption(std::string_view inputData) {
  return decrypt(inputData, Storage::Setting("spareCipherKey"), Storage::Setting("spareCipherVector"));
}
