// Makes every sound of the game from text: tunes/*.txt and effects/*.txt become data/sounds/BGM/*.ogg and
// data/sounds/*.ogg.
//
//   all       ninja -C build/game sounds
//   some      build/game/sound_renderer tools/sound/tunes/menu.txt tools/sound/effects/jump.txt
//   numbers   build/game/sound_renderer measure data/sounds/*.ogg
//   melodies  build/game/sound_renderer notes tools/sound/tunes/menu.txt
//
// The same text gives the same file, byte for byte. notes.md explains the notation.

#include <algorithm>
#include <atomic>
#include <cstdio>
#include <filesystem>
#include <thread>
#include <vector>

#include "files.h"
#include "measuring.h"

int main(int count, char** words) try {
  std::vector<fs::path> paths(words + 1, words + count);
  string task = count > 1 ? words[1] : "";
  if (task == "measure" || task == "notes") {
    if (task == "measure")
      std::puts("name               seconds   peak   LUFS  centre >6kHz%   offset   seam   head  tail");
    for (size_t i = 1; i < paths.size(); i++) task == "measure" ? measure(paths[i]) : print_notes(paths[i]);
    return 0;
  }
  if (paths.empty())
    for (string folder : {"tunes", "effects"})
      for (auto& entry : fs::directory_iterator(folder)) paths.push_back(entry.path());
  std::sort(paths.rbegin(), paths.rend());  // tunes first, as they take longest
  std::atomic<size_t> next = 0, failed = 0;
  {
    std::vector<std::jthread> workers(std::max(1u, std::thread::hardware_concurrency()));
    for (auto& worker : workers)
      worker = std::jthread([&] {
        for (size_t i; (i = next++) < paths.size();) try {
            render(paths[i]);
          } catch (const std::exception& e) {
            std::fprintf(stderr, "%s: %s\n", paths[i].string().c_str(), e.what()), failed++;
          }
      });
  }
  return failed > 0;
} catch (const std::exception& e) {
  std::fprintf(stderr, "%s\n", e.what());
  return 1;
}
