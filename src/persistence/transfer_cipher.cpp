#include "persistence/transfer_cipher.h"

#include "engine/base/log.h"
#include "engine/base/texts.h"
#include "engine/storage/ciphers.h"
#include "engine/storage/save_store.h"

namespace {
// It serves as key and as first vector: games that are out there do it so.
std::string secret() {
  std::string secret = Storage::Setting("transferSecret");
  if (secret.size() != 32) Log::Error("The setting transferSecret must have 32 letters.");
  return secret.size() == 32 ? secret : "";
}
}  // namespace

std::optional<std::string> TransferCipher::Encrypt(std::string_view save) {
  std::string key = secret();
  if (key.empty()) return {};
  return Ciphers::ToBase64(Ciphers::EncryptRijndael256(save, key, key));
}

std::optional<std::string> TransferCipher::Decrypt(std::string_view text) {
  // Mail and chat programs break long lines.
  std::string unbroken(text);
  std::erase_if(unbroken, [](char c) { return c == ' ' || c == '\n' || c == '\r' || c == '\t'; });
  std::optional<std::string> bytes = Ciphers::FromBase64(unbroken);
  std::string key = bytes ? secret() : "";
  if (key.empty()) return {};
  return Ciphers::DecryptRijndael256(*bytes, key, key);
}
