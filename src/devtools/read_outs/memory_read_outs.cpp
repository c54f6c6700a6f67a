#include "devtools/read_outs/memory_read_outs.h"

#include <imgui.h>

#include "core/ext/sizes.h"
#include "core/game_data.h"
#include "core/quorvel.h"
#include "engine/base/log.h"
#include "engine/device/device.h"
#include "engine/drawing/camera.h"
#include "engine/drawing/painter.h"
#include "engine/storage/save_store.h"
#include "engine/time/clock.h"
#include "engine/ui/coloured_text.h"

DESCRIBE(MemoryProfiler, Component) { FIELDS(show) }
DESCRIBE(MemoryStatsScript, Component) {}
DESCRIBE(MemoryViewer, Component) {}
DESCRIBE(CrashedDetector, Component) {}

static float halfWayDown() { return std::floor(Screen::Size().y / 2); }

// 0 bytes: nothing counts these here.
static std::string counted(std::string_view name, int64_t bytes) {
  return bytes > 0 ? Str(name, ": ", ToUnit::Unit(bytes), "\n")
                   : Str("<color=red>Invalid</color> <color=grey>", name, "</color> \n");
}

void MemoryProfiler::enabled() { Device::GiveBackMemory(); }

void MemoryProfiler::frame() {
  if (!show) return;
  _statsText = counted("Total Used Memory", Device::UsedMemory()) + counted("GC Used Memory", Device::Heap().used) +
               counted("Texture Used Memory", Painter::TextureBytes()) + counted("Mesh Used Memory", 0);
}

void MemoryProfiler::drawGui() {
  ImGui::SetNextWindowPos({10, halfWayDown() - 58});
  ImGui::Begin("##rams", nullptr,
               ImGuiWindowFlags_NoDecoration | ImGuiWindowFlags_NoBackground | ImGuiWindowFlags_AlwaysAutoResize);
  if (ImGui::Button("Rams")) show = !show;
  ImGui::End();
  if (show) ColouredText::WriteAt({10, halfWayDown() - 10}, _statsText, 30, Colors::White, {500, 150});
}

std::string MemoryStatsScript::byteToUnit(int64_t b) {
  const double megabytes = static_cast<double>(b / 1024) / 1024;
  if (megabytes > 1024) return Str("<color=yellow>", Numbers::Fixed(megabytes / 1024, 2), "</color> GB.");
  return Str("<color=green>", Numbers::Fixed(megabytes, 2), "</color> MB.");
}

void MemoryStatsScript::frame() {
  const int64_t used = Device::UsedMemory(), heap = Device::Heap().reserved;
  if (used == 0) return;
  statsText = Str("Total Reserved Memory: ", byteToUnit(heap + Painter::TextureBytes()),
                  "\nGC Reserved Memory: ", byteToUnit(heap), "\nSystem Used Memory: ", byteToUnit(used));
}

void MemoryStatsScript::drawGui() {
  ColouredText::WriteAt({10, halfWayDown()}, statsText, 20, Colors::White, {250, 50});
}

std::string MemoryViewer::FormatFileSize(int64_t bytes) {
  double value = static_cast<double>(bytes);
  size_t unit = 0;
  for (; value >= 1024 && unit + 1 < Facade::suffixes.size(); unit++) value /= 1024;
  return Str(Numbers::Short(value, 2), " ", Facade::suffixes[unit]);
}

void MemoryViewer::frame() {
  const Device::HeapSize heap = Device::Heap();
  usedMemoryText = Str("<color=white>Used Memory</color>: <color=yellow>", FormatFileSize(heap.used), "</color>");
  reservedMemoryText = Str("<color=white>Reserved Memory</color>: <color=yellow>",
                           FormatFileSize(heap.reserved + Painter::TextureBytes()), "</color>");
}

void MemoryViewer::drawGui() {
  ColouredText::WriteAt({10, halfWayDown() - 30}, usedMemoryText, 40);
  ColouredText::WriteAt({10, halfWayDown() + 30}, reservedMemoryText, 40);
}

void CrashedDetector::created() {
  const std::optional<float> stored = Numbers::ParseFloat(Preferences::Get("TIMECRASHED"));
  if (!stored) return;
  loadTimeSec = *stored;
  Log::Info("Load Crashed Time ", loadTimeSec);
}

void CrashedDetector::frame() {
  if (Quorvel.IsPlaying) timeSec += Clock::FrameTime();
}

void CrashedDetector::appPaused(bool paused) {
  if (!paused) return;
  Preferences::Set("TIMECRASHED", Str(timeSec));
  Log::Info(Device::Kind() == Device::Platform::Desktop ? "Un Focused! " : "Paused! ", timeSec);
}

void CrashedDetector::drawGui() {
  if (loadTimeSec > 0) ColouredText::WriteAt({30, 30}, GameData::timeFormat(loadTimeSec), 40, Colors::Red);
}
