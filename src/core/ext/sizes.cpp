#include "core/ext/sizes.h"

#include "engine/base/numbers.h"

std::string ToUnit::Unit(int64_t bytes) {
  const double megabytes = static_cast<double>(bytes / 1024) / 1024;
  if (megabytes > 1024) return Str("<color=yellow>", Numbers::Fixed(megabytes / 1024, 2), "</color> GB.");
  return Str("<color=#c9ff00>", Numbers::Fixed(megabytes, 2), "</color> MB.");
}

std::string StaticBase::FromMBToFileSize(int64_t megabytes) {
  constexpr const char* kUnits[] = {"MB", "GB", "TB"};
  int unit = 0;
  for (; megabytes >= 1024 && unit < 2; ++unit) megabytes /= 1024;
  return Str(megabytes, " ", kUnits[unit]);
}

std::string StaticBase::FromBToFileSize(int64_t bytes) {
  constexpr const char* kUnits[] = {"B", "KB", "MB", "GB", "TB"};
  double size = static_cast<double>(bytes);
  int unit = 0;
  for (; size >= 1024 && unit < 4; ++unit) size /= 1024;
  return Str(Numbers::Short(size, 2), " ", kUnits[unit]);
}
