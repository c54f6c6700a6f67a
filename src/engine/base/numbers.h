#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

// Numbers as text and back, the same on every device: "." before decimals, "," between thousands.
namespace Numbers {
std::string Grouped(int64_t value);               // 1234567 -> "1,234,567"
std::string Grouped(double value, int decimals);  // 1234.56, 1 -> "1,234.6"
std::string Fixed(double value, int decimals);    // 1.005, 2 -> "1.00"
std::string Short(double value, int decimals);    // at most so many decimals: 1.50, 2 -> "1.5"
std::string Percent(double share, int decimals);  // 0.125, 1 -> "12.5%"
std::string Shortest(float value);                // the shortest text that reads back as the same number, never 1E+10
std::string Padded(int64_t value, int digits);    // 7, 2 -> "07"

// None for text that is not wholly a number, and for nan and inf.
std::optional<int32_t> ParseInt(std::string_view text);
std::optional<int64_t> ParseInt64(std::string_view text);
std::optional<float> ParseFloat(std::string_view text);
std::optional<double> ParseDouble(std::string_view text);
std::optional<bool> ParseBool(std::string_view text);  // "True" and "False", in any letters' case

// 0 for text that is no number, as saved records are read.
inline int32_t IntOr0(std::string_view text) { return ParseInt(text).value_or(0); }
inline int64_t Int64Or0(std::string_view text) { return ParseInt64(text).value_or(0); }
inline float FloatOr0(std::string_view text) { return ParseFloat(text).value_or(0.0f); }

// Cut toward zero; what does not fit becomes the nearest whole number, and nan 0.
int32_t ToInt(double value);
int64_t ToInt64(double value);
// To the nearest whole number, halves to the even one.
int32_t RoundEven(double value);
}  // namespace Numbers

// Texts, numbers and booleans in a row as one text: Str("Day ", 3) -> "Day 3". Booleans read "True" and "False".
void AppendText(std::string& to, std::string_view text);
void AppendText(std::string& to, const char* text);
void AppendText(std::string& to, char letter);
void AppendText(std::string& to, bool value);
void AppendText(std::string& to, int value);
void AppendText(std::string& to, unsigned value);
void AppendText(std::string& to, long value);
void AppendText(std::string& to, unsigned long value);
void AppendText(std::string& to, long long value);
void AppendText(std::string& to, float value);
void AppendText(std::string& to, double value);
inline void AppendText(std::string& to, const std::string& text) { to += text; }

template <class... Parts>
std::string Str(const Parts&... parts) {
  std::string text;
  (AppendText(text, parts), ...);
  return text;
}
