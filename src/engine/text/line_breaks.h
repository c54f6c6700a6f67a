#pragma once
#include <vector>

// Where a line may end. Thai is written without spaces between words, so a dictionary tells them apart.
// The answer has an entry for each character: whether a new line may begin with it.
std::vector<bool> FindLineBreaks(const std::vector<char32_t>& text);
