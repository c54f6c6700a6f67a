#pragma once
#include <algorithm>
#include <cmath>
#include <cstdint>
#include <filesystem>
#include <vector>

#include "tunes.h"

// An effect: its layers added up.

// An instrument plays in it: the game leaves its pitch alone, so that it fits the music.
inline bool is_tuned(const fs::path& path) {
  bool tuned = false;
  read_lines(path, [&](const string& text) { tuned |= Line(text).words.at(0) == "play"; });
  return tuned;
}

// An effect's variants, each a single sound. All effects are equally loud in their loudest moment, as far as peaks of
// -3 dB allow, and what goes on and on is softer; `gain` is for those that are to stand back.
inline std::vector<Sound> render_effect(const fs::path& path) {
  double loop = 0, room = 0, vary = 0, level = 0;
  int variants = 1;
  std::vector<Sound> sounds;
  read_lines(path, [&](const string& text) {
    if (Line line(text); line.words.at(0) == "sound") {
      loop = line.number("loop", 0), room = line.number("room", 0) / 100, level = line.number("gain", 0);
      variants = int(line.number("variants", 1)), vary = line.number("vary", 0) / 100;
      line.check();
    }
  });
  for (int k = 0; k < variants; k++) {
    Dice dice{seed(path.stem().string()) + uint64_t(k)};
    Sound sound(size_t(std::llround(loop * rate)));
    read_lines(path, [&](const string& text) {
      Line line(text);
      if (line.words.at(0) != "sound") add_layer(sound, line, loop, 1 + dice.around(vary), .75, dice);
    });
    if (room > 0) {
      if (loop == 0) sound.resize(sound.size() + size_t(.25 * rate));
      Sound other = sound;
      echo(sound, other, room, .7, loop > 0);
    }
    clean(sound, loop > 0);
    double peak = 0;
    for (float x : sound) peak = std::max(peak, double(std::abs(x)));
    double gain = std::min(.7 / peak, loud(-21 - loudest(sound, {}))) * loud(level - (loop > 0 ? 5 : 0));
    for (auto& x : sound) x *= float(gain);
    if (loop == 0) {  // cut what is too soft to hear
      auto heard = [](float x) { return std::abs(x) > .0009; };
      sound.erase(std::find_if(sound.rbegin(), sound.rend(), heard).base(), sound.end());
      sound.erase(sound.begin(), std::find_if(sound.begin(), sound.end(), heard));
      shape(sound, .0003, .012);
    }
    sounds.push_back(sound);
  }
  return sounds;
}
