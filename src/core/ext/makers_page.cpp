#include "core/ext/makers_page.h"

#include "engine/base/log.h"
#include "engine/base/numbers.h"
#include "engine/device/device.h"
#include "engine/storage/save_store.h"

bool OpenMakersPage(std::string_view path) {
  const std::string host = Storage::Setting("webHost");
  if (!host.empty()) return Device::OpenWebPage(Str(host, path));
  Log::Info("No webHost in the settings: ", path, " isn't opened");
  return false;
}

bool HasMakersPage() { return !Storage::Setting("webHost").empty(); }
