#pragma once
#include <algorithm>
#include <cctype>
#include <cmath>
#include <filesystem>
#include <fstream>
#include <functional>
#include <map>
#include <set>
#include <sstream>
#include <stdexcept>
#include <vector>

#include "building_blocks.h"

// Reads what tunes and effects are written in: lines of words, and bars of notes.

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
inline void read_lines(const fs::path& path, const std::function<void(const string&)>& read) {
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
inline void read_bar(const string& text, double at, double length, std::vector<Note>& notes) {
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
inline double pitch(double root, int step, double equal) {
  const int major[] = {0, 200, 400, 500, 700, 900, 1100};
  int octave = step >= 0 ? step / 7 : -((6 - step) / 7), degree = step - 7 * octave;
  return root * std::exp2(octave + (major[degree] * (1 - equal) + degree * 1200 / 7. * equal) / 1200);
}
