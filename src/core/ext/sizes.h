#pragma once
#include <cstdint>
#include <string>

// Amounts of memory and files as texts.
namespace ToUnit {
std::string Unit(int64_t bytes);  // coloured, for the read-outs: 1048576 -> "1.00 MB."
}
namespace StaticBase {
std::string FromMBToFileSize(int64_t megabytes);  // 1536 -> "1 GB"
std::string FromBToFileSize(int64_t bytes);       // 1536 -> "1.5 KB"
}  // namespace StaticBase
