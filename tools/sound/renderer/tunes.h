#pragma once
#include <algorithm>
#include <cctype>
#include <cmath>
#include <cstdint>
#include <deque>
#include <filesystem>
#include <map>
#include <sstream>
#include <stdexcept>
#include <vector>

#include "layers.h"

// A tune: read from its text, and played voice by voice.

struct Tune {
  struct Bar {
    string text;
    double gain;
  };
  struct Voice {
    string name;
    Line line;
    std::vector<Note> notes;
  };
  bool aside = false;  // it is no song of a place, but plays among the effects
  double tempo = 100, beats = 4, root = 392, equal = .3, swing = 0, room = .12, tail = 1.4, length = 0;
  Kit kit = common_kit();
  std::vector<Voice> voices;
  std::map<string, std::map<string, std::vector<Bar>>> sections;
  std::map<string, std::vector<Bar>> patterns;
  std::vector<string> order;

  explicit Tune(const fs::path& path) {
    string section;
    read_lines(path, [&](const string& text) {
      if (size_t bar = text.find('|'); bar != string::npos) return read_row(section, text, bar);
      Line line(text);
      auto& first = line.words[0];
      if (first == "tune") {
        tempo = line.number("tempo", tempo), beats = line.number("beats", beats);
        root = line.number("root", root), equal = line.number("equal", 30) / 100;
        swing = line.number("swing", 0) / 100;
        room = line.number("room", 12) / 100, tail = line.number("tail", tail), aside = line.has("aside");
        line.check();
      } else if (first == "voice") {
        if (line.words.size() < 3) throw std::runtime_error("a voice needs a name and an instrument");
        voices.push_back({line.words[1], line, {}});
      } else if (first == "stroke") {
        add_stroke(kit, text.substr(text.find(first) + first.size()));
      } else if (first == "section") {
        section = line.words.at(1);
      } else if (first == "play") {
        order.assign(line.words.begin() + 1, line.words.end());
      } else {
        throw std::runtime_error("no word " + first);
      }
    });
    if (order.empty()) throw std::runtime_error("no line says what to play");
    double bar = beats * 60 / tempo;
    for (auto& name : order) {
      auto rows = find(sections, name, "section");
      size_t bars = 0;
      for (auto& [voice, row] : rows) bars = std::max(bars, row.size());
      for (auto& voice : voices) {
        auto& row = rows[voice.name];
        for (size_t i = 0; i < bars && !row.empty(); i++) {
          size_t first = voice.notes.size();
          auto& [text, gain] = row[i % row.size()];
          read_bar(text, length + bar * double(i), bar, voice.notes);
          for (size_t k = first; k < voice.notes.size(); k++) voice.notes[k].force *= loud(gain);
        }
      }
      length += bar * double(bars);
    }
  }

  // "voice -3 | bar | bar |": bars for a voice of the section, here 3 dB softer.
  void read_row(const string& section, const string& text, size_t bar) {
    std::istringstream head(text.substr(0, bar));
    string name;
    double gain = 0;
    head >> name;
    bool pattern = name == "pattern";
    pattern ? head >> name : head >> gain;
    auto known = std::any_of(voices.begin(), voices.end(), [&](auto& v) { return v.name == name; });
    if (!pattern && !known) throw std::runtime_error("no voice " + name);
    auto& row = pattern ? patterns[name] : sections[section][name];
    std::istringstream in(text.substr(bar + 1));
    for (string part; std::getline(in, part, '|');) {
      part.erase(std::remove_if(part.begin(), part.end(), ::isspace), part.end());
      if (part.empty()) continue;
      if (part[0] != '@') {
        std::vector<Note> trial;
        read_bar(part, 0, 1, trial);
        row.push_back({part, gain});
      } else {
        for (auto& bar : find(patterns, part.substr(1), "pattern")) row.push_back({bar.text, gain});
      }
    }
  }

  double swung(double at) const {  // moves the second half of each beat later
    double beat = 60 / tempo, whole = std::floor(at / beat + 1e-6), part = at / beat - whole;
    return beat * (whole + (part < .5 ? part * (1 + 2 * swing) : 1 - (1 - part) * (1 - 2 * swing)));
  }
};

inline uint64_t seed(const string& name) {
  uint64_t hash = 14695981039346656037u;
  for (char c : name) hash = (hash ^ uint8_t(c)) * 1099511628211u;
  return hash;
}

// One voice of a tune into both ears. `take` 1 and 2 are the two players of a wide voice.
inline void sing(const Tune& tune, const Tune::Voice& voice, double pan, int take, Sound& left, Sound& right) {
  const Line& line = voice.line;
  const string& name = line.words[2];
  double angle = (pan / 100 + 1) * pi / 4;
  int up = int(line.number("octave", 0));
  Dice dice{seed(voice.name) + uint64_t(take)};
  auto put = [&](const Sound& sound, double at) {
    at = std::fmod(at + tune.length, tune.length);
    add(left, sound, at, std::cos(angle), true);
    add(right, sound, at, std::sin(angle), true);
  };
  const Note* last = nullptr;
  for (auto& note : voice.notes) {
    double at = tune.swung(note.at), length = tune.swung(note.at + note.length) - at;
    double beat = note.at * tune.tempo / 60, off = std::abs(beat - std::round(beat));
    double force = note.force * (off < .01 ? 1.04 : .92) * (1 + dice.around(.05));
    at += dice.around(.004) + (take == 2 ? .009 : 0);
    if ((name == "drums") != (note.stroke > 0))
      throw std::runtime_error("voice " + voice.name + ": letters are for drums, digits for the others");
    if (name == "drums") {
      put(drum(tune.kit, note.stroke, force, tune.root, dice), at);
      continue;
    }
    double hz = pitch(tune.root, note.step + 7 * up, tune.equal), from = 0;
    if (last && last->step != note.step && std::abs(last->at + last->length - note.at) < 1e-6)
      from = pitch(tune.root, last->step + 7 * up, tune.equal);
    last = &note;
    auto& play = find(instruments, name, "instrument");
    if (note.roll) {  // two mallets in turn, swelling a little
      int strokes = std::max(2, int(length / .076));
      for (int k = 0; k < strokes; k++) {
        double swell = .5 + .3 * std::sin(pi * (k + .5) / strokes);
        double hand = line.has("octaves") && k % 2 ? .5 : 1;
        put(play({hz * hand, length / strokes, force * swell, 0, dice}), at + length * k / strokes);
      }
      continue;
    }
    put(play({hz, length, force, from, dice}), at);
    if (line.has("octaves")) put(play({hz / 2, length, force * .7, from / 2, dice}), at + .006);
  }
}

// Takes out what is too low to hear.
inline void clean(Sound& sound, bool loop) {
  Filter filter;
  if (loop)
    for (float x : sound) filter.run(x, 32);
  for (auto& x : sound) filter.run(x, 32), x = float(filter.high);
}

// Holds down whatever is louder than `most`: smoothly, from a little before it until a little after it.
inline void hold_down(Sound& left, Sound& right, double most) {
  size_t size = left.size(), reach = std::min(size, size_t(.02 * rate));
  std::vector<double> gains(size), least(size);
  for (size_t i = 0; i < size; i++)
    gains[i] = std::min(1., most / std::max({std::abs(left[i]), std::abs(right[i]), 1e-9f}));
  std::deque<size_t> lowest;  // of the last `reach` samples, each softer than those after it
  double sum = 0;
  for (size_t i = 0; i < size + 3 * reach; i++) {  // a song has no end: it begins anew
    while (!lowest.empty() && gains[lowest.back() % size] >= gains[i % size]) lowest.pop_back();
    lowest.push_back(i);
    if (lowest.front() + reach <= i) lowest.pop_front();
    if (i >= 2 * reach) sum -= least[(i - reach) % size];
    least[i % size] = gains[lowest.front() % size];
    if (i >= reach) sum += least[i % size];
    if (i < 3 * reach) continue;
    size_t at = (i - reach) % size;  // every gain that it is made of has seen this sample
    left[at] *= float(sum / double(reach)), right[at] *= float(sum / double(reach));
  }
}

inline std::vector<Sound> render_tune(const Tune& tune) {
  Sound left(size_t(std::llround(tune.length * rate))), right = left;
  for (auto& voice : tune.voices) {
    Sound here(left.size()), there = here;
    double pan = voice.line.number("pan", 0);
    if (voice.line.has("wide")) {
      sing(tune, voice, std::max(-100., pan - 65), 1, here, there);
      sing(tune, voice, std::min(100., pan + 65), 2, here, there);
    } else {
      sing(tune, voice, pan, 0, here, there);
    }
    double gain = loud(voice.line.number("gain", 0) - 20 - loudness(here, there));
    add(left, here, 0, gain, true), add(right, there, 0, gain, true);
    voice.line.check();
  }
  echo(left, right, tune.room, tune.tail, true);
  clean(left, true), clean(right, true);
  // The game plays music softly, and so it is loud here.
  double wanted = tune.aside ? -22 : -13, gain = loud(wanted - loudness(left, right));
  std::vector<Sound> sides;
  for (int i = 0; i < 3; i++) {
    sides = {left, right};
    for (auto& side : sides)
      for (auto& x : side) x *= float(gain);
    hold_down(sides[0], sides[1], .8);
    gain *= loud(wanted - loudness(sides[0], sides[1]));
  }
  return sides;
}
