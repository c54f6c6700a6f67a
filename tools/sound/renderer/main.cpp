// Makes every sound of the game from text: tunes/*.txt and effects/*.txt become data/sounds/BGM/*.ogg and
// data/sounds/*.ogg.
//
//   all       ninja -C build/game sounds
//   some      build/game/sound_renderer tools/sound/tunes/menu.txt tools/sound/effects/jump.txt
//   numbers   build/game/sound_renderer measure data/sounds/*.ogg
//   evenness  build/game/sound_renderer even data/sounds/BGM/*.ogg     fails where a song is louder than the others
//   melodies  build/game/sound_renderer notes tools/sound/tunes/menu.txt
//
// The same text gives the same file, byte for byte. notes.md explains the notation.

#include <algorithm>
#include <atomic>
#include <cstdio>
#include <filesystem>
#include <vector>

#include "files.h"
#include "measuring.h"

int main(int count, char** words) try {
  std::vector<fs::path> paths(words + 1, words + count);
  string task = count > 1 ? words[1] : "";
  if (task == "measure" || task == "notes" || task == "even") {
    paths.erase(paths.begin());
    if (task == "even") return !are_even(paths);
    if (task == "measure")
      measure(paths);
    else
      for (auto& path : paths) print_notes(path);
    return 0;
  }
  if (paths.empty())
    for (string folder : {"tunes", "effects"})
      for (auto& entry : fs::directory_iterator(folder)) paths.push_back(entry.path());
  std::sort(paths.rbegin(), paths.rend());  // tunes first, as they take longest
  std::atomic<size_t> failed = 0;
  side_by_side(paths.size(), [&](size_t i) {
    try {
      render(paths[i]);
    } catch (const std::exception& e) {
      std::fprintf(stderr, "%s: %s\n", paths[i].string().c_str(), e.what()), failed++;
    }
  });
  return failed > 0;
} catch (const std::exception& e) {
  std::fprintf(stderr, "%s\n", e.what());
  return 1;
}
