#pragma once
#include <string_view>

// Opens a page of whoever publishes the game in the device's browser: "/Quorvel/invite.php", or "" for the first one.
// Without a host in the settings nothing opens.
bool OpenMakersPage(std::string_view path);
bool HasMakersPage();
