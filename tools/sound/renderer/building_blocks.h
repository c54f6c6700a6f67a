#pragma once
#include <algorithm>
#include <atomic>
#include <cmath>
#include <cstdint>
#include <filesystem>
#include <functional>
#include <map>
#include <numbers>
#include <stdexcept>
#include <string>
#include <thread>
#include <vector>

// What every sound is made of: waves, filters, ringing bodies, echo, and how loud it is.

namespace fs = std::filesystem;
using Sound = std::vector<float>;
using std::string;

constexpr double rate = 44100, pi = std::numbers::pi, tau = 2 * pi;

inline double loud(double decibels) { return std::pow(10, decibels / 20); }
inline double decibels(double level) { return 20 * std::log10(std::max(level, 1e-9)); }

template <class Map>
const auto& find(const Map& map, const typename Map::key_type& key, const string& what) {
  if (auto found = map.find(key); found != map.end()) return found->second;
  throw std::runtime_error(("no " + what + " named ") += key);
}

// Does `count` pieces of work on all cores.
inline void side_by_side(size_t count, const std::function<void(size_t)>& work) {
  std::atomic<size_t> next = 0;
  std::vector<std::jthread> workers(std::max(1u, std::thread::hardware_concurrency()));
  for (auto& worker : workers)
    worker = std::jthread([&] {
      for (size_t i; (i = next++) < count;) work(i);
    });
}

struct Dice {  // chance that repeats itself: the same seed gives the same sound
  uint64_t state = 1;
  double operator()() {  // 0 to 1
    state = state * 6364136223846793005u + 1442695040888963407u;
    return double(state >> 11) * 0x1p-53;
  }
  double around(double width) { return width * (2 * (*this)() - 1); }
};

struct Curve {  // "300>900>200": evenly spaced points with glides between them
  std::vector<double> points;
  double at(double t) const {
    if (points.size() == 1) return points[0];
    double place = std::clamp(t, 0., 1.) * double(points.size() - 1);
    size_t i = std::min(size_t(place), points.size() - 2);
    double a = points[i], b = points[i + 1], part = place - double(i);
    return a > 0 && b > 0 ? a * std::pow(b / a, part) : a + (b - a) * part;
  }
};

struct Filter {  // low, band and high pass at once
  double low = 0, band = 0, high = 0, one = 0, two = 0;
  void run(double x, double hz, double q = .7) {
    double g = std::tan(pi * std::clamp(hz, 5., .45 * rate) / rate), k = 1 / q;
    double middle = (one + g * (x - two)) / (1 + g * (g + k));
    low = two + g * middle;
    one = 2 * middle - one;
    two = 2 * low - two;
    band = k * middle;
    high = x - band - low;
  }
};

// A tone of given phase (in turns) and brightness: 0 is a pure sine, .7 a bright reed.
inline double wave(double phase, double bright) {
  double a = tau * phase;
  return (1 - bright) * std::sin(a) / (1 - 2 * bright * std::cos(a) + bright * bright);
}

struct Mode {
  double ratio, level, ring;
};  // one way in which a struck body swings
using Body = std::vector<Mode>;

const std::map<string, Body> bodies = {
    {"bar", {{1, 1, 1}, {3.93, .55, .35}, {9.1, .35, .15}}},
    {"wood", {{1, 1, 1}, {1.53, .6, .8}, {2.58, .5, .6}, {3.87, .35, .4}, {5.6, .2, .3}}},
    {"gong",
     {{1, 1, 1},
      {1.006, .35, .9},
      {1.51, .16, .5},
      {2.02, .42, .6},
      {2.71, .2, .4},
      {3.47, .12, .25},
      {4.9, .07, .15}}},
    {"cup", {{1, 1, 1}, {1.004, .6, .9}, {1.63, .2, .4}, {2.57, .3, .35}, {3.6, .1, .2}}},
    {"metal",
     {{1, .7, 1}, {1.47, .8, .8}, {2.09, 1, .7}, {2.83, .7, .6}, {3.71, .6, .4}, {4.93, .4, .3}, {6.4, .3, .2}}},
    {"skin", {{1, 1, 1}, {1.59, .45, .5}, {2.14, .25, .35}, {2.3, .2, .3}, {2.92, .12, .2}}},
    {"string", {{1, .8, 1}, {2, .8, .7}, {3, .5, .5}, {4, .3, .35}, {5, .2, .25}, {7, .1, .15}}},
};

// Strikes a body: it rings for `ring` seconds; a hard mallet wakes partials above `hard` Hz.
// `drop` is how much higher (1 = an octave) a loose skin starts.
inline Sound strike(const string& body, double hz, double ring, double hard, double drop = 0) {
  Sound sound(size_t(ring * rate));
  for (auto [ratio, level, share] : find(bodies, body, "body")) {
    double f = hz * ratio, x = level * std::exp(-f / hard), y = 0, c = 1, s = 0;
    if (f > 15000) continue;
    size_t length = size_t(ring * share * rate);
    double fade = std::pow(10, -3.2 / double(length));
    for (size_t i = 0; i < length; i++) {
      if (i % 32 == 0) {
        double turn = tau * f / rate * (1 + drop * std::exp(-double(i) / (.018 * rate)));
        c = fade * std::cos(turn), s = fade * std::sin(turn);
      }
      sound[i] += float(y);
      double next = x * c - y * s;
      y = x * s + y * c, x = next;
    }
  }
  return sound;
}

// Plucks or hammers a string: a short pulse runs round a delay line and dulls at each turn.
inline Sound pluck(double hz, double length, double ring, double bright, double place, Dice& dice) {
  double dull = std::clamp(.5 - bright / 16000, .05, .5), delay = rate / hz - dull;
  size_t whole = size_t(delay - .2);
  double rest = delay - double(whole), tune = (1 - rest) / (1 + rest);
  double keep = std::pow(10, -3 / (hz * ring)), before = 0, in = 0, out = 0;
  size_t width = size_t(rate / bright), gap = std::max<size_t>(1, size_t(place * rate / hz));
  std::vector<double> line(whole);
  Sound sound(size_t(length * rate));
  auto pulse = [&](size_t i) { return i < width ? .5 - .5 * std::cos(tau * double(i) / double(width)) : 0; };
  for (size_t i = 0; i < sound.size(); i++) {
    double x = line[i % whole], soft = keep * ((1 - dull) * x + dull * before);
    before = x;
    out = tune * (soft - out) + in, in = soft;
    double hammer = pulse(i) - (i >= gap ? pulse(i - gap) : 0);
    if (i < width) hammer *= 1 + dice.around(.3);
    line[i % whole] = out + hammer;
    sound[i] = float(line[i % whole]);
  }
  return sound;
}

// Adds a sound to another at a time in seconds; in a loop what hangs over comes in at the start.
inline void add(Sound& to, const Sound& from, double at, double gain, bool loop) {
  size_t start = size_t(std::max(0., at) * rate);
  if (!loop && to.size() < start + from.size()) to.resize(start + from.size());
  for (size_t i = 0; i < from.size(); i++) to[(start + i) % to.size()] += float(gain * from[i]);
}

// Fades a sound in and out, in seconds.
inline void shape(Sound& sound, double rise, double fall) {
  double n = double(sound.size());
  for (size_t i = 0; i < sound.size(); i++) {
    double in = std::min(1., (double(i) + .5) / (rise * rate + 1));
    double out = std::min(1., (n - double(i) - .5) / (fall * rate + 1));
    sound[i] *= float(std::pow(std::sin(in * pi / 2) * std::sin(out * pi / 2), 2));
  }
}

struct Smear {  // turns a click into a short rustle of the same colour
  Sound line;
  size_t at = 0;
  double run(double x) {
    float& old = line[at++ % line.size()];
    double y = old - .6 * x;
    old = float(x + .6 * y);
    return y;
  }
};

// A room: eight echo lines that feed each other. A loop runs twice, to start with its own tail.
inline void echo(Sound& left, Sound& right, double share, double seconds, bool loop) {
  constexpr int lines = 8;
  const size_t lengths[lines] = {1559, 1787, 2011, 2269, 2521, 2797, 3061, 3347};
  std::vector<float> store[lines];
  double keep[lines], dark[lines] = {};
  for (int k = 0; k < lines; k++) {
    store[k].resize(lengths[k]);
    keep[k] = std::pow(10, -3 * double(lengths[k]) / rate / seconds);
  }
  Filter thin[2];
  std::vector<Smear> smear[2];
  for (size_t size : {113, 211, 337, 547})
    for (size_t side : {0, 1}) smear[side].push_back({Sound(size + 14 * side)});
  Sound dry[2] = {left, right};
  for (size_t run = loop ? 0 : 1, t = 0; run < 2; run++)
    for (size_t i = 0; i < left.size(); i++, t++) {
      double in[2], out[lines], sum = 0;
      for (int side = 0; side < 2; side++) {
        thin[side].run(dry[side][i], 220), in[side] = thin[side].high;
        for (auto& step : smear[side]) in[side] = step.run(in[side]);
      }
      for (int k = 0; k < lines; k++) {
        out[k] = store[k][t % lengths[k]];
        sum += dark[k] += .45 * (out[k] * keep[k] - dark[k]);
      }
      for (int k = 0; k < lines; k++) store[k][t % lengths[k]] = float(dark[k] - sum * 2 / lines + in[k % 2]);
      if (run == 0) continue;
      left[i] = float(dry[0][i] + share * (out[0] - out[2] + out[4] - out[6]));
      right[i] = float(dry[1][i] + share * (out[1] - out[3] + out[5] - out[7]));
    }
}

// Power as ears weigh it, sample by sample.
inline std::vector<double> weigh(const Sound& left, const Sound& right) {
  std::vector<double> power(left.size());
  for (const Sound* side : {&left, &right}) {
    Filter shelf, floor;
    for (size_t i = 0; i < side->size(); i++) {
      shelf.run((*side)[i], 1682, .707);
      floor.run(1.585 * shelf.high + 1.259 * shelf.band + shelf.low, 38, .5);
      power[i] += floor.high * floor.high;
    }
  }
  return power;
}

constexpr size_t moment = size_t(.4 * rate);  // what ears take for one

inline double units(double power) { return 10 * std::log10(std::max(power, 1e-9)) - .691; }

// Loudness of the loud parts (LUFS).
inline double loudness(const Sound& left, const Sound& right) {
  std::vector<double> power = weigh(left, right);
  size_t block = std::min(power.size(), moment), hop = std::max<size_t>(1, block / 4);
  std::vector<double> blocks;
  for (size_t i = 0; i + block <= power.size(); i += hop) {
    double sum = 0;
    for (size_t k = 0; k < block; k++) sum += power[i + k];
    blocks.push_back(sum / double(block));
  }
  double gate = 1e-7, mean = 0;
  for (int pass = 0; pass < 2; pass++) {
    double sum = 0, count = 0;
    for (double b : blocks)
      if (b > gate) sum += b, count++;
    mean = count > 0 ? sum / count : 1e-9, gate = mean / 10;
  }
  return units(mean);
}

// Loudness of the loudest moment: how loud something short seems.
inline double loudest(const Sound& left, const Sound& right) {
  std::vector<double> power = weigh(left, right);
  double sum = 0, most = 0;
  for (size_t i = 0; i < power.size(); i++) {
    sum += power[i] - (i >= moment ? power[i - moment] : 0);
    most = std::max(most, sum);
  }
  return units(most / double(moment));
}
