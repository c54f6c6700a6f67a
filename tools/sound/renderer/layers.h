#pragma once
#include <array>
#include <cmath>
#include <map>
#include <sstream>
#include <stdexcept>
#include <vector>

#include "instruments.h"
#include "notation.h"

// The layers of an effect, one a line: noise, tones, knocks and voices. Drums are made of them too.

// Where a throat, a snout or a plank resonates, for `vowel=`.
const std::map<char, std::array<double, 3>> vowels = {
    {'a', {760, 1180, 2500}}, {'e', {500, 1800, 2500}}, {'i', {290, 2200, 3000}}, {'o', {480, 850, 2450}},
    {'u', {320, 750, 2300}},  {'m', {230, 950, 2200}},  {'w', {410, 980, 2300}}};

// A voice of any creature: pulses of breath through three resonances that glide along the vowels.
inline Sound speak(const Line& line, size_t length, double bend, Dice& dice) {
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
inline Sound layer(const Line& line, double loop, double bend, double force, Dice& dice) {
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

inline void add_layer(Sound& out, const Line& line, double loop, double bend, double force, Dice& dice) {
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

inline void add_stroke(Kit& kit, const string& text) {
  Line line(text);
  char letter = line.words.at(0).at(0);
  line.words.erase(line.words.begin());
  kit[letter].push_back(line);
}

inline Kit common_kit() {
  Kit kit;
  std::istringstream in(strokes);
  for (string text; std::getline(in, text);)
    if (text = text.substr(0, text.find('#')); !text.empty()) add_stroke(kit, text);
  return kit;
}

// A capital letter is a strong stroke.
inline Sound drum(const Kit& kit, char letter, double force, double root, Dice& dice) {
  Sound sound;
  double low = root * std::exp2(std::floor(std::log2(150 / root)));
  for (auto& line : find(kit, char(std::tolower(letter)), "drum stroke"))
    add_layer(sound, line, 0, line.has("tuned") ? low : 1, force, dice);
  for (auto& x : sound) x *= float(force);
  return sound;
}
