#pragma once
#include <string>

// The folder of the project on this machine, with data/ and build/ in it.
std::string ProjectRoot();
