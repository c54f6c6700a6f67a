#pragma once
#include <optional>
#include <string>
#include <string_view>

// Bytes in, bytes out. A wrong key or a damaged text gives none.
namespace Ciphers {
std::string Sha256(std::string_view bytes);
std::string RandomBytes(int count);
std::string ToBase64(std::string_view bytes);
std::optional<std::string> FromBase64(std::string_view text);
std::string ToHex(std::string_view bytes);

// AES with 256-bit keys, CBC, PKCS7.
std::string EncryptAes(std::string_view plain, std::string_view key32, std::string_view iv16);
std::optional<std::string> DecryptAes(std::string_view secret, std::string_view key32, std::string_view iv16);

// Rijndael with blocks of 256 bits, CBC, PKCS7: the form in which games travel between devices.
std::string EncryptRijndael256(std::string_view plain, std::string_view key32, std::string_view iv32);
std::optional<std::string> DecryptRijndael256(std::string_view secret, std::string_view key32, std::string_view iv32);

// Sealed with a password: also tells whether a single bit was changed.
std::string Seal(std::string_view plain, std::string_view password);
std::optional<std::string> Open(std::string_view sealed, std::string_view password);
}  // namespace Ciphers
