#pragma once
#include <string_view>

// Names that exist once are made by Quorvel.GetUniqueID(): three numbers such as "6A1F03B2-1C-3D09F". Every key that
// the save holds for a character carries one.
bool IsUniqueID(std::string_view text);
// Whether a save's key belongs to the character. A longer id that only begins like this one is another's.
bool BelongsTo(std::string_view key, std::string_view uid);
