#pragma once
#include <cstdint>
#include <ranges>
#include <string>
#include <tuple>

#include "engine/base/texts.h"

// Amounts of memory and files as texts.
namespace ToUnit {
std::string Unit(int64_t bytes);  // coloured, for the read-outs: 1048576 -> "1.00 MB."
}
namespace StaticBase {
std::string FromMBToFileSize(int64_t megabytes);  // 1536 -> "1 GB"
std::string FromBToFileSize(int64_t bytes);       // 1536 -> "1.5 KB"
}  // namespace StaticBase

// About how many bytes a value takes: a text two for each character, a list or a tuple what its members take.
template <class T>
int64_t GetObjectSize(const T& obj) {
  if constexpr (std::is_convertible_v<T, std::string_view>) {
    return 2 * static_cast<int64_t>(Texts::Utf16Length(obj));
  } else if constexpr (std::ranges::range<T>) {
    int64_t sum = 0;
    for (const auto& member : obj) sum += GetObjectSize(member);
    return sum;
  } else if constexpr (requires { std::tuple_size<T>::value; }) {
    return std::apply([](const auto&... members) { return (GetObjectSize(members) + ... + 0); }, obj);
  } else {
    return sizeof obj;
  }
}
