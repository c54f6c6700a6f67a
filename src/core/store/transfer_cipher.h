#pragma once
#include <optional>
#include <string>
#include <string_view>

#include "engine/time/routine.h"

// The form in which a save leaves this device: for the clipboard and for the account's copy. The secret is a setting,
// the same wherever a player's game runs.
namespace TransferCipher {
std::optional<std::string> Encrypt(std::string_view save);  // none: the setting isn't right
std::optional<std::string> Decrypt(std::string_view text);  // none: cut off or foreign

// The same beside the game's frames: a large save takes longer than one.
Task<std::optional<std::string>> EncryptAside(std::string save);
Task<std::optional<std::string>> DecryptAside(std::string text);
}  // namespace TransferCipher
