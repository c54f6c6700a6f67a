#pragma once
#include <algorithm>
#include <cmath>
#include <functional>
#include <map>

#include "building_blocks.h"

// The instruments that play the tunes, by name.

struct Play {
  double hz, length, force, from;
  Dice& dice;
};  // from: the tone it slides from, or 0

// A held tone with a late vibrato: what the flute, the mouth organ and the pad share.
struct Held {
  double bright, rise, fall, vibrato, breath, drift;
  bool slides;
};

inline Sound hold(const Play& p, const Held& h) {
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

inline Sound ranat(const Play& p, double hard) {  // a wooden bar over its trough; soft mallets have a low `hard`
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

inline Sound strings(const Play& p, int count, double ring, double bright, double place, double damp) {
  Sound sound;
  ring *= std::pow(330 / p.hz, .5);
  for (int k = 0; k < count; k++) {
    double hz = p.hz * (1 + .0011 * (k - .5 * (count - 1)));
    add(sound, pluck(hz, std::min(ring, p.length + damp), ring, bright * (.5 + .6 * p.force), place, p.dice), .0007 * k,
        p.force / std::sqrt(count), false);
  }
  double warm = 0;  // the soundboard swallows the highs
  for (auto& x : sound) warm += .18 * (x - warm), x = float(2.9 * warm);
  add(sound, strike("wood", 185, .08, 900), 0, .1 * p.force, false);
  shape(sound, .0005, .12);
  return sound;
}

const std::map<string, std::function<Sound(const Play&)>> instruments = {
    {"ranat", [](const Play& p) { return ranat(p, 9000); }},
    {"softranat", [](const Play& p) { return ranat(p, 3000); }},
    {"khim", [](const Play& p) { return strings(p, 2, 2.2, 6500, .24, .7); }},
    {"phin", [](const Play& p) { return strings(p, 1, 1.1, 5500, .22, .1); }},
    {"khlui",
     [](const Play& p) {
       return hold(p, {.5, .07, .06, .006, .2, 0, true});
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
