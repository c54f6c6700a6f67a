#include "engine/base/numbers.h"

#include <charconv>
#include <cmath>
#include <limits>

namespace {
// Room for the longest double that is written without an exponent.
using Buffer = char[1100];

// The text is rounded to even where a number lies exactly between two; players expect 2.5 to become 3.
double awayFromMiddle(double value, int decimals) {
  double factor = std::pow(10.0, decimals);
  double scaled = value * factor;
  bool exact = std::fma(value, factor, -scaled) == 0;
  bool middle = exact && std::abs(std::fmod(scaled, 1.0)) == 0.5;
  return middle ? std::nextafter(value, std::copysign(std::numeric_limits<double>::infinity(), value)) : value;
}

std::string groupedDigits(std::string text) {
  size_t first = text.starts_with('-') ? 1 : 0;
  size_t end = std::min(text.find('.'), text.size());
  for (size_t at = end; at > first + 3;) text.insert(at -= 3, 1, ',');
  return text;
}

void cutZeros(std::string& text) {
  if (text.find('.') == text.npos) return;
  text.erase(text.find_last_not_of('0') + 1);
  if (text.ends_with('.')) text.pop_back();
}

template <class T>
std::string shortest(T value) {
  Buffer buffer;
  auto [end, error] = std::to_chars(buffer, std::end(buffer), value == 0 ? T{0} : value, std::chars_format::fixed);
  return {buffer, end};
}

std::string_view bare(std::string_view text) {
  constexpr std::string_view blanks = " \t\r\n";
  size_t from = text.find_first_not_of(blanks);
  if (from == text.npos) return {};
  text = text.substr(from, text.find_last_not_of(blanks) + 1 - from);
  if (text.starts_with('+') && !text.starts_with("+-")) text.remove_prefix(1);
  return text;
}

template <class T>
std::optional<T> parse(std::string_view text) {
  text = bare(text);
  T value{};
  auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
  if (text.empty() || error != std::errc{} || end != text.data() + text.size()) return {};
  if constexpr (std::is_floating_point_v<T>) {
    if (!std::isfinite(value)) return {};
  }
  return value;
}

template <class T>
T cut(double value) {
  // The largest whole number itself may not be a double, the one after it always is.
  constexpr double above = -static_cast<double>(std::numeric_limits<T>::min());
  if (std::isnan(value)) return 0;
  if (value >= above) return std::numeric_limits<T>::max();
  if (value <= -above) return std::numeric_limits<T>::min();
  return static_cast<T>(value);
}
}  // namespace

namespace Numbers {
std::string Grouped(int64_t value) { return groupedDigits(std::to_string(value)); }
std::string Grouped(double value, int decimals) { return groupedDigits(Fixed(value, decimals)); }

std::string Fixed(double value, int decimals) {
  Buffer buffer;
  decimals = std::min(std::max(decimals, 0), 20);
  auto [end, error] =
      std::to_chars(buffer, std::end(buffer), awayFromMiddle(value, decimals), std::chars_format::fixed, decimals);
  std::string text(buffer, end);
  if (text.starts_with('-') && text.find_first_not_of("-0.") == text.npos) text.erase(0, 1);
  return text;
}

std::string Short(double value, int decimals) {
  std::string text = Fixed(value, decimals);
  cutZeros(text);
  return text;
}

std::string Percent(double share, int decimals) { return Short(share * 100, decimals) + '%'; }

std::string Shortest(float value) { return shortest(value); }

std::string Padded(int64_t value, int digits) {
  std::string text = std::to_string(value);
  size_t first = value < 0 ? 1 : 0, wanted = first + static_cast<size_t>(std::max(digits, 0));
  if (text.size() < wanted) text.insert(first, wanted - text.size(), '0');
  return text;
}

std::optional<int32_t> ParseInt(std::string_view text) { return parse<int32_t>(text); }
std::optional<int64_t> ParseInt64(std::string_view text) { return parse<int64_t>(text); }
std::optional<float> ParseFloat(std::string_view text) { return parse<float>(text); }
std::optional<double> ParseDouble(std::string_view text) { return parse<double>(text); }

std::optional<bool> ParseBool(std::string_view text) {
  std::string word(bare(text));
  for (char& c : word) c = c >= 'A' && c <= 'Z' ? static_cast<char>(c + 32) : c;
  if (word == "true") return true;
  if (word == "false") return false;
  return {};
}

int32_t ToInt(double value) { return cut<int32_t>(value); }
int64_t ToInt64(double value) { return cut<int64_t>(value); }
int32_t RoundEven(double value) { return ToInt(std::nearbyint(value)); }
}  // namespace Numbers

void AppendText(std::string& to, std::string_view text) { to += text; }
void AppendText(std::string& to, const char* text) { to += text ? text : ""; }
void AppendText(std::string& to, char letter) { to += letter; }
void AppendText(std::string& to, bool value) { to += value ? "True" : "False"; }
void AppendText(std::string& to, int value) { to += std::to_string(value); }
void AppendText(std::string& to, unsigned value) { to += std::to_string(value); }
void AppendText(std::string& to, long value) { to += std::to_string(value); }
void AppendText(std::string& to, unsigned long value) { to += std::to_string(value); }
void AppendText(std::string& to, long long value) { to += std::to_string(value); }
void AppendText(std::string& to, float value) { to += shortest(value); }
void AppendText(std::string& to, double value) { to += shortest(value); }
