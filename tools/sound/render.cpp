// Makes every sound of the game from text: tunes/*.txt and effects/*.txt become data/sounds/BGM/*.ogg and
// data/sounds/*.ogg.
//
//   all       ninja -C build/dev sounds
//   some      build/dev/sound_renderer tools/sound/tunes/menu.txt tools/sound/effects/jump.txt
//   numbers   build/dev/sound_renderer measure data/sounds/*.ogg
//   melodies  build/dev/sound_renderer notes tools/sound/tunes/menu.txt
//
// The same text gives the same file, byte for byte. notes.md explains the notation.

#include <algorithm>
#include <array>
#include <atomic>
#include <cctype>
#include <cmath>
#include <complex>
#include <cstdint>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <functional>
#include <map>
#include <numbers>
#include <set>
#include <sndfile.hh>
#include <sstream>
#include <stdexcept>
#include <string>
#include <thread>
#include <vector>

namespace fs = std::filesystem;
using Sound = std::vector<float>;
using std::string;

constexpr double rate = 44100, pi = std::numbers::pi, tau = 2 * pi;

double loud(double decibels) { return std::pow(10, decibels / 20); }
double decibels(double level) { return 20 * std::log10(std::max(level, 1e-9)); }

template <class Map>
const auto& find(const Map& map, const typename Map::key_type& key, const string& what) {
  if (auto found = map.find(key); found != map.end()) return found->second;
  throw std::runtime_error(("no " + what + " named ") += key);
}

// ---------------------------------------------------------------- building blocks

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
double wave(double phase, double bright) {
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
Sound strike(const string& body, double hz, double ring, double hard, double drop = 0) {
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
Sound pluck(double hz, double length, double ring, double bright, double place, Dice& dice) {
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
void add(Sound& to, const Sound& from, double at, double gain, bool loop) {
  size_t start = size_t(std::max(0., at) * rate);
  if (!loop && to.size() < start + from.size()) to.resize(start + from.size());
  for (size_t i = 0; i < from.size(); i++) to[(start + i) % to.size()] += float(gain * from[i]);
}

// Fades a sound in and out, in seconds.
void shape(Sound& sound, double rise, double fall) {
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
void echo(Sound& left, Sound& right, double share, double seconds, bool loop) {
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

// Loudness of the loud parts, as ears weigh it (LUFS).
double loudness(const Sound& left, const Sound& right) {
  std::vector<double> power(left.size());
  for (const Sound* side : {&left, &right}) {
    Filter shelf, floor;
    for (size_t i = 0; i < side->size(); i++) {
      shelf.run((*side)[i], 1682, .707);
      floor.run(1.585 * shelf.high + 1.259 * shelf.band + shelf.low, 38, .5);
      power[i] += floor.high * floor.high;
    }
  }
  size_t block = std::min(power.size(), size_t(.4 * rate)), hop = std::max<size_t>(1, block / 4);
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
  return 10 * std::log10(mean) - .691;
}

// ---------------------------------------------------------------- instruments

struct Play {
  double hz, length, force, from;
  Dice& dice;
};  // from: the tone it slides from, or 0

// A held tone with a late vibrato: what the flute, the mouth organ and the pad share.
struct Held {
  double bright, rise, fall, vibrato, breath, drift;
  bool slides;
};

Sound hold(const Play& p, const Held& h) {
  Sound sound(size_t((p.length + h.fall) * rate));
  Filter air;
  double phase = p.dice(), other = p.dice(), swing = p.dice();
  for (size_t i = 0; i < sound.size(); i++) {
    double t = double(i) / rate, late = std::clamp((t - .25) / .6, 0., 1.);
    double bend = 0;
    if (h.slides) bend = p.from > 0 ? (p.from / p.hz - 1) * std::exp(-t / .018) : -.012 * std::exp(-t / .03);
    double sway = std::sin(tau * (5.1 * t + swing)) * late;
    double hz = p.hz * (1 + bend) * (1 + h.vibrato * sway);
    phase += hz / rate, other += hz * (1 + h.drift) / rate;
    double bright = h.bright * (.6 + .4 * p.force) * (1 + 8 * h.vibrato * sway);
    double tone = wave(phase, bright);
    if (h.drift > 0) tone = .7 * tone + .4 * wave(other, bright);
    if (h.breath > 0) {
      air.run(p.dice.around(1), 1.9 * p.hz, 1.2);
      tone = tone * (1 + 10 * h.vibrato * sway) + h.breath * air.band * (1 + 2.5 * std::exp(-t / .05));
    }
    sound[i] = float(.55 * p.force * tone);
  }
  shape(sound, h.slides && p.from > 0 ? h.rise / 2 : h.rise, h.fall);
  return sound;
}

Sound ranat(const Play& p, double hard) {  // a wooden bar over its trough; soft mallets have a low `hard`
  double ring = .75 * std::pow(440 / p.hz, .6);
  Sound sound = strike("bar", p.hz, ring, hard * (.5 + p.force));
  add(sound, strike("wood", 230, .07, 1500), 0, .12, true);
  Sound click(size_t(.006 * rate));
  Filter tip;
  for (auto& x : click) tip.run(p.dice.around(1), 2900, .8), x = float(tip.band);
  shape(click, .0005, .005);
  add(sound, click, 0, .0001 * hard * p.force, true);
  for (auto& x : sound) x *= float(p.force);
  shape(sound, .0008, .02);
  return sound;
}

Sound strings(const Play& p, int count, double ring, double bright, double place, double damp) {
  Sound sound;
  ring *= std::pow(330 / p.hz, .5);
  for (int k = 0; k < count; k++) {
    double hz = p.hz * (1 + .0011 * (k - .5 * (count - 1)));
    add(sound, pluck(hz, std::min(ring, p.length + damp), ring, bright * (.5 + .6 * p.force), place, p.dice), .0007 * k,
        p.force / std::sqrt(count), false);
  }
  double warm = 0;  // the soundboard swallows the highs
  for (auto& x : sound) warm += .09 * (x - warm), x = float(4.2 * warm);
  add(sound, strike("wood", 185, .08, 900), 0, .1 * p.force, false);
  shape(sound, .0005, .12);
  return sound;
}

const std::map<string, std::function<Sound(const Play&)>> instruments = {
    {"ranat", [](const Play& p) { return ranat(p, 5200); }},
    {"softranat", [](const Play& p) { return ranat(p, 2100); }},
    {"khim", [](const Play& p) { return strings(p, 2, 2.2, 6500, .24, .7); }},
    {"phin", [](const Play& p) { return strings(p, 1, 1.1, 5500, .22, .1); }},
    {"khlui",
     [](const Play& p) {
       return hold(p, {.4, .07, .06, .006, .12, 0, true});
     }},
    {"khaen",
     [](const Play& p) {
       return hold(p, {.62, .035, .05, .001, 0, .0022, false});
     }},
    {"pad",
     [](const Play& p) {
       return hold(p, {.28, .9, 1.4, .0012, 0, .0031, false});
     }},
    {"bass",
     [](const Play& p) {
       Sound sound = strike("string", p.hz, 2 * std::pow(80 / p.hz, .4), 420 * (.6 + p.force));
       sound.resize(std::min(sound.size(), size_t((p.length + .06) * rate)));
       add(sound, strike("skin", 95, .05, 300), 0, .2, true);
       for (auto& x : sound) x *= float(1.3 * p.force);
       shape(sound, .004, .06);
       return sound;
     }},
    {"bell",
     [](const Play& p) {
       Sound sound = strike("cup", p.hz, .9 * std::pow(1000 / p.hz, .5), 5000 * (.4 + p.force));
       for (auto& x : sound) x *= float(.6 * p.force);
       return sound;
     }},
    {"khong",
     [](const Play& p) {
       Sound sound = strike("gong", p.hz, 2.1 * std::pow(330 / p.hz, .5), 2800 * (.4 + p.force));
       for (auto& x : sound) x *= float(.7 * p.force);
       shape(sound, .003, .3);
       return sound;
     }},
};

// ---------------------------------------------------------------- text

struct Line {  // "word word key=value key=1>2>3"
  std::vector<string> words;
  std::map<string, string> keys;
  mutable std::set<string> used;

  explicit Line(const string& text) {
    std::istringstream in(text);
    for (string part; in >> part;)
      if (size_t i = part.find('='); i != string::npos)
        keys[part.substr(0, i)] = part.substr(i + 1);
      else
        words.push_back(part);
  }
  bool has(const string& word) const { return std::find(words.begin(), words.end(), word) != words.end(); }
  bool knows(const string& key) const { return keys.contains(key); }
  string text(const string& key) const {
    used.insert(key);
    return knows(key) ? keys.at(key) : "";
  }
  Curve curve(const string& key, double other) const {
    Curve curve;
    std::istringstream in(text(key));
    for (string part; std::getline(in, part, '>');) {
      char* end = nullptr;
      curve.points.push_back(std::strtod(part.c_str(), &end));
      if (part.empty() || *end) throw std::runtime_error("no number: " + key + "=" + keys.at(key));
    }
    if (curve.points.empty()) curve.points = {other};
    return curve;
  }
  double number(const string& key, double other) const { return curve(key, other).points[0]; }
  void check() const {
    for (auto& [key, value] : keys)
      if (!used.contains(key)) throw std::runtime_error("nothing here uses " + key + "=" + value);
  }
};

// Calls `read` for each line that says something, and says which line is wrong.
void read_lines(const fs::path& path, const std::function<void(const string&)>& read) {
  std::ifstream file(path);
  if (!file) throw std::runtime_error("cannot be read");
  int number = 0;
  for (string line; std::getline(file, line);) {
    number++;
    line = line.substr(0, line.find('#'));
    if (line.find_first_not_of(" \t\r") == string::npos) continue;
    try {
      read(line);
    } catch (const std::exception& e) {
      throw std::runtime_error("line " + std::to_string(number) + ": " + e.what());
    }
  }
}

struct Note {
  double at, length, force;
  int step;     // scale steps above the root
  char stroke;  // a drum's letter, or 0
  bool roll;
};

// A bar's time is shared evenly by its symbols; [..] shares one symbol's time again.
void read_bar(const string& text, double at, double length, std::vector<Note>& notes) {
  std::vector<string> symbols;
  for (size_t i = 0; i < text.size();) {
    size_t end = i + 1;
    if (text[i] == '[' || text[i] == '(') {
      char open = text[i], close = open == '[' ? ']' : ')';
      for (int depth = 1; depth > 0; end++) {
        if (end >= text.size()) throw std::runtime_error(string("no ") + close + " in " + text);
        depth += (text[end] == open) - (text[end] == close);
      }
    }
    while (end < text.size() && string("',!~").find(text[end]) != string::npos) end++;
    if (!std::isspace(text[i])) symbols.push_back(text.substr(i, end - i));
    i = end;
  }
  double share = length / double(symbols.size());
  for (auto& symbol : symbols) {
    double now = at;
    at += share;
    if (symbol == ".") continue;
    if (symbol == "-") {
      for (auto& note : notes)
        if (std::abs(note.at + note.length - now) < 1e-6) note.length += share;
    } else if (symbol[0] == '[') {
      read_bar(symbol.substr(1, symbol.rfind(']') - 1), now, share, notes);
    } else {
      size_t chord = notes.size();
      for (char c : symbol) {
        if (c >= '1' && c <= '7')
          notes.push_back({now, share, .75, c - '1', 0, false});
        else if (std::isalpha(c))
          notes.push_back({now, share, std::isupper(c) ? .95 : .6, 0, c, false});
        else if (c == '(' || c == ')')
          continue;
        else if (notes.size() == chord)
          throw std::runtime_error("no note in " + symbol);
        else if (c == '\'')
          notes.back().step += 7;
        else if (c == ',')
          notes.back().step -= 7;
        else if (c == '!')
          notes.back().force = 1;
        else if (c == '~')
          for (size_t i = chord; i < notes.size(); i++) notes[i].roll = true;
        else
          throw std::runtime_error(string("no note ") + c);
      }
    }
  }
}

// Pitch of a scale step: `equal` leads from the major scale (0) to seven equal steps (1).
double pitch(double root, int step, double equal) {
  const int major[] = {0, 200, 400, 500, 700, 900, 1100};
  int octave = step >= 0 ? step / 7 : -((6 - step) / 7), degree = step - 7 * octave;
  return root * std::exp2(octave + (major[degree] * (1 - equal) + degree * 1200 / 7. * equal) / 1200);
}

// ---------------------------------------------------------------- layers

// Where a throat, a snout or a plank resonates, for `vowel=`.
const std::map<char, std::array<double, 3>> vowels = {
    {'a', {760, 1180, 2500}}, {'e', {500, 1800, 2500}}, {'i', {290, 2200, 3000}}, {'o', {480, 850, 2450}},
    {'u', {320, 750, 2300}},  {'m', {230, 950, 2200}},  {'w', {410, 980, 2300}}};

// A voice of any creature: pulses of breath through three resonances that glide along the vowels.
Sound speak(const Line& line, size_t length, double bend, Dice& dice) {
  Curve hz = line.curve("hz", 120);
  double rough = line.number("rough", 1) / 100, breath = line.number("breath", 3) / 100;
  double size = line.number("size", 1), phase = 1, wobble = 1, strength = 1, before = 0;
  Curve formants[3];
  for (char c : line.knows("vowel") ? line.text("vowel") : "a")
    for (int k = 0; k < 3; k++) formants[k].points.push_back(find(vowels, c, "vowel")[k] * size);
  Filter throat[3];
  Sound sound(length);
  for (size_t i = 0; i < length; i++) {
    double t = double(i) / double(length), now = hz.at(t) * bend * wobble;
    phase += now / rate;
    if (phase >= 1) {
      phase -= std::floor(phase);
      wobble = 1 + dice.around(rough), strength = 1 + dice.around(2 * rough);
    }
    double flow = 0;  // the throat opens slowly and shuts quickly
    if (phase < .4)
      flow = .5 - .5 * std::cos(pi * phase / .4);
    else if (phase < .58)
      flow = std::cos(pi * (phase - .4) / .36);
    double x = strength * (flow - before) * rate / now * .15 + breath * dice.around(1), sum = 0;
    before = flow;
    for (int k = 0; k < 3; k++) {
      throat[k].run(x, formants[k].at(t), 5 + 2 * k);
      sum += throat[k].band * (k == 2 ? .7 : 1);
    }
    sound[i] = float(sum);
  }
  return sound;
}

// One layer of a sound, once. `loop` is the loop's length in seconds, or 0; `bend` multiplies
// pitches; `force` (.75 is plain) makes struck things brighter.
Sound layer(const Line& line, double loop, double bend, double force, Dice& dice) {
  const string& kind = line.words[0];
  bool steady = line.has("steady");
  double rise = line.number("rise", .002), fall = line.number("fall", .1), held = line.number("hold", 0);
  double over = .4, length = steady ? loop + over : rise + held + fall, whole = steady ? loop : length;
  if (steady && loop == 0) throw std::runtime_error("only a loop can be steady");
  Curve hz = line.curve("hz", 400);
  Sound sound(size_t(length * rate));
  bool rings = false;
  if (kind == "noise") {
    for (auto& x : sound) x = float(dice.around(1));
  } else if (kind == "tone") {
    double shake = line.number("shake", 0), deep = line.number("deep", 3) / 100, phase = 0;
    double bright = line.number("bright", 0);
    for (size_t i = 0; i < sound.size(); i++) {
      double t = double(i) / rate;
      phase += hz.at(std::fmod(t / whole, 1)) * bend * (1 + deep * std::sin(tau * shake * t)) / rate;
      sound[i] = float(wave(phase, bright));
    }
  } else if (kind == "voice") {
    sound = speak(line, sound.size(), bend, dice);
  } else if (kind == "hit") {
    double hard = line.number("hard", 4000) * (.55 + .6 * force);
    sound = strike(line.words.at(1), hz.at(0) * bend, line.number("ring", .2), hard, line.number("drop", 0));
    rings = true;
  } else if (kind == "play") {
    std::vector<Note> notes;
    double time = line.number("time", .5);
    read_bar(line.text("notes"), 0, time, notes);
    sound.clear();
    for (auto& note : notes) {
      Play play{pitch(hz.at(0) * bend, note.step, .3), note.length, note.force, 0, dice};
      add(sound, find(instruments, line.words.at(1), "instrument")(play), note.at, 1, false);
    }
    rings = true;
  } else {
    throw std::runtime_error("no layer " + kind);
  }
  double q = line.number("q", .8), beat = line.number("beat", 0), drive = line.number("drive", 0);
  double n = double(sound.size());
  for (string pass : {"band", "low"}) {
    if (!line.knows(pass)) continue;
    Curve curve = line.curve(pass, 0);
    double Filter::*part = pass == "band" ? &Filter::band : &Filter::low;
    Filter first, second;
    for (size_t i = 0; i < sound.size(); i++) {
      double edge = bend * curve.at(steady ? std::fmod(double(i) / rate / whole, 1) : double(i) / n);
      first.run(sound[i], edge, q), second.run(first.*part, edge, q);
      sound[i] = float(second.*part);
    }
  }
  Curve swell = line.curve("swell", 0);
  for (size_t i = 0; i < sound.size(); i++) {
    double t = double(i) / rate, level = 1;
    if (line.knows("swell")) level = loud(swell.at(steady ? std::fmod(t / whole, 1) : double(i) / n));
    if (drive > 0) sound[i] = float(std::tanh(drive * sound[i]) / std::tanh(drive));
    if (beat > 0) level *= std::pow(.5 - .5 * std::cos(tau * beat * t), 1.5);
    if (!steady && t < rise) level *= .5 - .5 * std::cos(pi * t / rise);
    double late = (t - rise - held) / fall;
    if (!steady && late > 0 && (!rings || line.knows("fall")))
      level *= late < 1 ? (std::exp(-4.5 * late) - std::exp(-4.5)) / (1 - std::exp(-4.5)) : 0;
    sound[i] *= float(level);
  }
  if (steady) {  // the end flows over into the start
    size_t size = size_t(std::llround(loop * rate));
    for (size_t i = 0; size + i < sound.size(); i++) {
      double part = double(i) / double(sound.size() - size) * pi / 2;
      sound[i] = float(sound[i] * std::sin(part) + sound[size + i] * std::cos(part));
    }
    sound.resize(size);
  }
  return sound;
}

void add_layer(Sound& out, const Line& line, double loop, double bend, double force, Dice& dice) {
  int times = int(line.number("times", 1));
  double at = line.number("at", 0), over = line.number("over", 0), vary = line.number("vary", 0) / 100;
  double step = line.number("step", 1);
  Curve every = line.curve("every", 0), gain = line.curve("gain", 0);
  for (int k = 0; k < times; k++) {
    double chance = dice(), part = over > 0 ? chance : times > 1 ? double(k) / (times - 1) : 0;
    double tone = bend * std::pow(step, k) * (1 + dice.around(vary));
    double level = loud(gain.at(part) + dice.around(20 * vary));
    add(out, layer(line, loop, tone, force, dice), at + over * chance, level, loop > 0);
    at += every.at(part);
  }
  line.check();
}

// ---------------------------------------------------------------- drums

// Drum strokes by letter, in the notation of the effects; a tune may add its own.
// `tuned` strokes count hz in the tune's root, taken down to between 75 and 150 Hz.
const char* const strokes = R"(
d hit skin hz=78 ring=.55 hard=550 drop=.55 gain=1       # barrel drum, deep head
d noise low=900 fall=.03 gain=-7
t hit skin hz=196 ring=.32 hard=1700 drop=.08 gain=-4    # barrel drum, small head
t noise band=1200 q=.5 fall=.015 gain=-8
s hit skin hz=310 ring=.09 hard=2000 drop=.2 gain=-8     # slap
s noise band=1500 q=.4 fall=.08 gain=-1
k hit skin hz=420 ring=.05 hard=2200 gain=-10            # fingertips
k noise band=2000 q=.5 fall=.02 gain=-8
f hit skin hz=128 ring=.38 hard=1000 drop=.25 gain=-2    # frame drum
f noise band=800 q=.5 fall=.03 gain=-7
r hit skin hz=355 ring=.11 hard=2900 drop=.05 gain=-9    # frame drum, rim
r noise band=2300 q=.5 fall=.03 gain=-7
c hit cup hz=2349 ring=1.1 hard=8800 gain=-9             # ching, open; its D suits all keys here
x hit cup hz=2349 ring=.12 hard=8800 gain=-8             # ching, closed
x noise band=3000 q=.5 fall=.03 gain=-14
w hit wood hz=940 ring=.07 hard=3500 gain=-6             # wooden clapper
h noise band=4300 q=.4 rise=.004 fall=.06 gain=-5        # shaker
b noise band=4100 q=.4 fall=.6 gain=-5                   # large cymbals
b hit metal hz=1130 ring=.6 hard=3500 gain=-20
g hit gong tuned hz=1 ring=4.2 hard=1000 rise=.012       # gong
)";

using Kit = std::map<char, std::vector<Line>>;

void add_stroke(Kit& kit, const string& text) {
  Line line(text);
  char letter = line.words.at(0).at(0);
  line.words.erase(line.words.begin());
  kit[letter].push_back(line);
}

Kit common_kit() {
  Kit kit;
  std::istringstream in(strokes);
  for (string text; std::getline(in, text);)
    if (text = text.substr(0, text.find('#')); !text.empty()) add_stroke(kit, text);
  return kit;
}

// A capital letter is a strong stroke.
Sound drum(const Kit& kit, char letter, double force, double root, Dice& dice) {
  Sound sound;
  double low = root * std::exp2(std::floor(std::log2(150 / root)));
  for (auto& line : find(kit, char(std::tolower(letter)), "drum stroke"))
    add_layer(sound, line, 0, line.has("tuned") ? low : 1, force, dice);
  for (auto& x : sound) x *= float(force);
  return sound;
}

// ---------------------------------------------------------------- tunes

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
        room = line.number("room", 12) / 100, tail = line.number("tail", tail);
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

uint64_t seed(const string& name) {
  uint64_t hash = 14695981039346656037u;
  for (char c : name) hash = (hash ^ uint8_t(c)) * 1099511628211u;
  return hash;
}

// One voice of a tune into both ears. `take` 1 and 2 are the two players of a wide voice.
void sing(const Tune& tune, const Tune::Voice& voice, double pan, int take, Sound& left, Sound& right) {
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
void clean(Sound& sound, bool loop) {
  Filter filter;
  if (loop)
    for (float x : sound) filter.run(x, 32);
  for (auto& x : sound) filter.run(x, 32), x = float(filter.high);
}

std::vector<Sound> render_tune(const fs::path& path) {
  Tune tune(path);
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
  double gain = loud(-20 - loudness(left, right));
  for (Sound* side : {&left, &right})
    for (auto& x : *side) {
      double y = std::abs(gain * x), knee = .45;
      if (y > knee) y = knee + .22 * std::tanh((y - knee) / .22);
      x = float(std::copysign(y, x));
    }
  return {left, right};
}

// ---------------------------------------------------------------- effects

// An effect's variants, each a single sound of -6 dB at its peak.
std::vector<Sound> render_effect(const fs::path& path) {
  double loop = 0, room = 0, vary = 0;
  int variants = 1;
  std::vector<Sound> sounds;
  read_lines(path, [&](const string& text) {
    if (Line line(text); line.words.at(0) == "sound") {
      loop = line.number("loop", 0), room = line.number("room", 0) / 100;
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
    for (auto& x : sound) x *= float(.5 / peak);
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

// ---------------------------------------------------------------- files

// Gives an OGG file's pages a fixed serial number, in place of one by chance, and their sums again.
void settle(const fs::path& path) {
  std::fstream file(path, std::ios::in | std::ios::out | std::ios::binary);
  string data(std::istreambuf_iterator<char>(file), {});
  for (size_t page = 0; page + 27 <= data.size();) {
    size_t pieces = uint8_t(data[page + 26]), size = 27 + pieces;
    for (size_t i = 0; i < pieces; i++) size += uint8_t(data[page + 27 + i]);
    data.replace(page + 14, 4, "game");
    data.replace(page + 22, 4, 4, '\0');
    uint32_t sum = 0;
    for (size_t i = page; i < page + size; i++) {
      sum ^= uint32_t(uint8_t(data[i])) << 24;
      for (int bit = 0; bit < 8; bit++) sum = sum << 1 ^ (sum >> 31 ? 0x04c11db7 : 0);
    }
    for (int i = 0; i < 4; i++) data[page + 22 + size_t(i)] = char(sum >> 8 * i);
    page += size;
  }
  file.seekp(0);
  file.write(data.data(), std::streamsize(data.size()));
}

void save(const fs::path& path, const std::vector<Sound>& sides) {
  {
    int count = int(sides.size());
    SndfileHandle file(path.string(), SFM_WRITE, SF_FORMAT_OGG | SF_FORMAT_VORBIS, count, int(rate));
    double quality = .3;
    file.command(SFC_SET_VBR_ENCODING_QUALITY, &quality, sizeof quality);
    Sound block;
    for (size_t i = 0; i < sides[0].size(); i++) {
      for (auto& side : sides) block.push_back(side[i]);
      if (block.size() < 4096 && i + 1 < sides[0].size()) continue;
      file.write(block.data(), sf_count_t(block.size()));
      block.clear();
    }
  }
  settle(path);
}

void render(const fs::path& path) {
  fs::path out = fs::absolute(path).parent_path().parent_path() / "../../data/sounds";
  fs::create_directories(out);
  string name = path.stem().string();
  if (path.parent_path().filename() == "tunes") {
    fs::create_directories(out / "BGM");
    return save(out / "BGM" / (name + ".ogg"), render_tune(path));
  }
  auto sounds = render_effect(path);
  for (size_t i = 0; i < sounds.size(); i++)
    save(out / (name + (sounds.size() > 1 ? "-" + std::to_string(i + 1) : "") + ".ogg"), {sounds[i]});
}

// ---------------------------------------------------------------- numbers

void spectrum(std::vector<std::complex<double>>& x) {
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

void measure(const fs::path& path) {
  SndfileHandle file(path.string());
  if (file.error()) throw std::runtime_error("cannot be read");
  size_t count = size_t(file.channels()), frames = size_t(file.frames());
  Sound data(frames * count), left(frames), right(count > 1 ? frames : 0), mono(frames);
  file.read(data.data(), sf_count_t(data.size()));
  double peak = 0, offset = 0;
  for (size_t i = 0; i < frames; i++) {
    left[i] = data[i * count];
    if (count > 1) right[i] = data[i * count + 1];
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
  std::printf("%-18s %7.3f %6.1f %6.1f %7.0f %6.1f %8.5f %6.2f %6.0f %5.0f\n", path.stem().string().c_str(),
              double(frames) / file.samplerate(), decibels(peak), loudness(left, right), centre / power,
              100 * sharp / power, offset, seam / near, 1000 * head, 1000 * tail);
}

string degree(int step) {  // 5, below the root, 5' an octave above
  int octave = (step + 70) / 7 - 10;
  return std::to_string((step + 70) % 7 + 1) + string(size_t(std::abs(octave)), octave > 0 ? '\'' : ',');
}

// Prints each voice's notes by scale degree, with leaps in steps, and tones that rub against each other.
void print_notes(const fs::path& path) {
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
