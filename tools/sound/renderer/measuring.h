#pragma once
#include <algorithm>
#include <cmath>
#include <complex>
#include <cstdio>
#include <filesystem>
#include <sndfile.hh>
#include <stdexcept>
#include <vector>

#include "tunes.h"

// What can be told of a sound without hearing it.

inline void spectrum(std::vector<std::complex<double>>& x) {
  size_t n = x.size();
  if (n == 1) return;
  std::vector<std::complex<double>> even(n / 2), odd(n / 2);
  for (size_t i = 0; i < n / 2; i++) even[i] = x[2 * i], odd[i] = x[2 * i + 1];
  spectrum(even), spectrum(odd);
  for (size_t i = 0; i < n / 2; i++) {
    auto turned = std::polar(1., -tau * double(i) / double(n)) * odd[i];
    x[i] = even[i] + turned, x[i + n / 2] = even[i] - turned;
  }
}

struct Recording {
  int rate;
  Sound left, right;  // right: empty where there is one side
  explicit Recording(const fs::path& path) {
    SndfileHandle file(path.string());
    if (file.error()) throw std::runtime_error(path.string() + " cannot be read");
    size_t count = size_t(file.channels()), frames = size_t(file.frames());
    rate = file.samplerate(), left.resize(frames), right.resize(count > 1 ? frames : 0);
    Sound data(frames * count);
    file.read(data.data(), sf_count_t(data.size()));
    for (size_t i = 0; i < frames; i++) {
      left[i] = data[i * count];
      if (count > 1) right[i] = data[i * count + 1];
    }
  }
};

// Prints a row for a file; the loudness of its loudest moment.
inline double measure(const fs::path& path) {
  Recording sound(path);
  auto& [file_rate, left, right] = sound;
  size_t frames = left.size(), count = right.empty() ? 1 : 2;
  Sound mono(frames);
  double peak = 0, offset = 0;
  for (size_t i = 0; i < frames; i++) {
    mono[i] = count > 1 ? (left[i] + right[i]) / 2 : left[i];
    peak = std::max({peak, std::abs(double(left[i])), count > 1 ? std::abs(double(right[i])) : 0});
    offset += mono[i] / double(frames);
  }
  constexpr size_t size = 2048;
  double power = 0, centre = 0, sharp = 0;
  for (size_t at = 0; at < frames; at += size) {
    std::vector<std::complex<double>> x(size);
    for (size_t i = 0; i < size && at + i < frames; i++)
      x[i] = mono[at + i] * (.5 - .5 * std::cos(tau * double(i) / size));
    spectrum(x);
    for (size_t i = 1; i < size / 2; i++) {
      double hz = double(i) * rate / size, p = std::norm(x[i]);
      power += p, centre += p * hz, sharp += hz > 6000 ? p : 0;
    }
  }
  // The seam: the jump from the last sample to the first, beside the largest jump near it.
  double seam = std::abs(mono[0] - mono[frames - 1]), near = 1e-5;
  for (size_t i = 1; i < std::min<size_t>(frames / 2, 400); i++)
    for (size_t k : {i, frames - i}) near = std::max(near, std::abs(double(mono[k] - mono[k - 1])));
  auto heard = [](float x) { return std::abs(x) > .001; };
  double head = double(std::find_if(mono.begin(), mono.end(), heard) - mono.begin()) / rate;
  double tail = double(std::find_if(mono.rbegin(), mono.rend(), heard) - mono.rbegin()) / rate;
  double most = loudest(left, right);
  std::printf("%-18s %7.3f %6.1f %6.1f %7.1f %7.0f %6.1f %8.5f %6.2f %6.0f %5.0f\n", path.stem().string().c_str(),
              double(frames) / file_rate, decibels(peak), loudness(left, right), most, centre / power,
              100 * sharp / power, offset, seam / near, 1000 * head, 1000 * tail);
  return most;
}

// Prints a row a file, and how far they lie apart.
inline void measure(const std::vector<fs::path>& paths) {
  std::puts("name               seconds   peak   LUFS loudest  centre >6kHz%   offset   seam   head  tail");
  double sum = 0, squares = 0, low = 99, high = -99, count = double(paths.size());
  for (auto& path : paths) {
    double x = measure(path);
    sum += x, squares += x * x, low = std::min(low, x), high = std::max(high, x);
  }
  std::printf("%.0f files; the loudest moments lie between %.1f and %.1f LUFS, spread %.1f\n", count, low, high,
              std::sqrt(std::max(0., squares / count - sum * sum / count / count)));
}

// False, and told, where a song is more than 1 LU louder or softer than the middle one.
inline bool are_even(const std::vector<fs::path>& paths) {
  std::vector<double> levels(paths.size());
  side_by_side(paths.size(), [&](size_t i) {
    Recording song(paths[i]);
    levels[i] = loudness(song.left, song.right);
  });
  auto sorted = levels;
  std::sort(sorted.begin(), sorted.end());
  double middle = sorted.at(sorted.size() / 2);
  bool even = true;
  for (size_t i = 0; i < paths.size(); i++)
    if (std::abs(levels[i] - middle) > 1) {
      even = false;
      std::printf("%s has %.1f LUFS, the other songs about %.1f\n", paths[i].string().c_str(), levels[i], middle);
    }
  return even;
}

inline string degree(int step) {  // 5, below the root, 5' an octave above
  int octave = (step + 70) / 7 - 10;
  return std::to_string((step + 70) % 7 + 1) + string(size_t(std::abs(octave)), octave > 0 ? '\'' : ',');
}

// Prints each voice's notes by scale degree, with leaps in steps, and tones that rub against each other.
inline void print_notes(const fs::path& path) {
  Tune tune(path);
  double bar = tune.beats * 60 / tune.tempo;
  std::printf("%s: %.1f s, %.0f bars\n", path.stem().string().c_str(), tune.length, tune.length / bar);
  struct Tone {
    string name;
    double at, end, hz;
  };
  std::vector<Tone> tones;
  for (auto& voice : tune.voices) {
    if (voice.line.words[2] == "drums" || voice.notes.empty()) continue;
    int up = 7 * int(voice.line.number("octave", 0)), low = 99, high = -99, near = 0, leaps = 0, now = -1;
    double sounding = 0, until = 0;
    const Note* last = nullptr;
    std::printf("\n%s", voice.name.c_str());
    for (auto& note : voice.notes) {
      int here = int(note.at / bar + 1e-6), move = last ? note.step - last->step : 0;
      if (here != now) std::printf("%s%3d |", here % 4 ? "  " : "\n", here + 1);
      std::printf(" %s", degree(note.step).c_str());
      if (std::abs(move) > 2)
        std::printf("(%+d)", move), leaps++;
      else
        near++;
      low = std::min(low, note.step), high = std::max(high, note.step);
      if (note.at > until - 1e-6) sounding += note.length, until = note.at + note.length;
      double hz = pitch(tune.root, note.step + up, tune.equal);
      tones.push_back({voice.name + " " + degree(note.step), note.at, note.at + note.length, hz});
      last = &note, now = here;
    }
    std::printf("\n  %s to %s, %.0f to %.0f Hz; %d near, %d leaps; rests %.0f%%\n", degree(low).c_str(),
                degree(high).c_str(), pitch(tune.root, low + up, tune.equal), pitch(tune.root, high + up, tune.equal),
                near, leaps, 100 * (1 - sounding / tune.length));
  }
  int clashes = 0;
  for (auto& a : tones)
    for (auto& b : tones) {
      double start = std::max(a.at, b.at), both = std::min(a.end, b.end) - start;
      double cents = std::fmod(std::abs(1200 * std::log2(a.hz / b.hz)), 1200);
      cents = std::min(cents, 1200 - cents);
      if (&a >= &b || both < .12 || cents < 40 || cents > 150) continue;
      clashes++;
      std::printf("bar %d: %s rubs against %s for %.2f s\n", int(start / bar + 1e-6) + 1, a.name.c_str(),
                  b.name.c_str(), both);
    }
  std::printf("%d clashes\n", clashes);
}
