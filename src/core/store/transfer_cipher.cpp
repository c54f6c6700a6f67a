#include "core/store/transfer_cipher.h"

#include <future>

#include "engine/base/log.h"
#include "engine/storage/ciphers.h"
#include "engine/storage/save_store.h"
#include "engine/time/frame.h"

namespace {
using Text = std::optional<std::string>;

// It serves as key and as first vector: games that are out there do it so.
std::string secret() {
  std::string secret = Storage::Setting("transferSecret");
  if (secret.size() != 32)
    Log::Error("Key and Iv must be 16 or 32 character", ": the setting transferSecret takes 32.");
  return secret.size() == 32 ? secret : "";
}

Text encrypt(std::string_view save, const std::string& key) {
  if (key.empty()) return {};
  return Ciphers::ToBase64(Ciphers::EncryptRijndael256(save, key, key));
}

Text decrypt(std::string_view text, const std::string& key) {
  // Mail and chat programs break long lines.
  std::string unbroken(text);
  std::erase_if(unbroken, [](char c) { return c == ' ' || c == '\n' || c == '\r' || c == '\t'; });
  const Text bytes = Ciphers::FromBase64(unbroken);
  return bytes && !key.empty() ? Ciphers::DecryptRijndael256(*bytes, key, key) : Text();
}

Task<Text> aside(Text (*cipher)(std::string_view, const std::string&), std::string text) {
  std::future<Text> result = std::async(std::launch::async, cipher, std::move(text), secret());
  if (Frame::WaitsForAll()) result.wait();  // there a busy machine may play minutes meanwhile
  co_await Until([&] { return result.wait_for(std::chrono::seconds(0)) == std::future_status::ready; });
  co_return result.get();
}
}  // namespace

Text TransferCipher::Encrypt(std::string_view save) { return encrypt(save, secret()); }
Text TransferCipher::Decrypt(std::string_view text) { return decrypt(text, secret()); }
Task<Text> TransferCipher::EncryptAside(std::string save) { return aside(encrypt, std::move(save)); }
Task<Text> TransferCipher::DecryptAside(std::string text) { return aside(decrypt, std::move(text)); }
