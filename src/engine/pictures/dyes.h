#pragma once
#include <map>
#include <set>
#include <string>
#include <string_view>
#include <unordered_map>
#include <utility>
#include <vector>

// Drawings in other colours, as picture.h tells: "people/wear/shirt-teal/tee" is people/wear/tee with a shirt in teal.
// dyes.txt holds the colours, dyed.txt names the drawings that are wanted in others than their own; both stand beside
// them. Needs nothing of the engine, for the program that draws the pictures works with it too.
class Dyes {
 public:
  explicit Dyes(const std::string& folder);

  struct Parts {
    std::string plain, dye;
  };
  static Parts Split(std::string_view path);  // "people/wear/tee" and "shirt-teal"; most have no dye

  // The text of a drawing with its colours swapped; `mistake` tells of a dye that doesn't exist.
  std::string Apply(std::string svg, std::string_view dye, std::string& mistake) const;

  bool Has(const std::string& group, const std::string& colour) const { return row(group, colour); }
  const std::vector<std::string>& Listed() const { return listed_; }
  using Wishes = std::map<std::string, std::string>;  // group and colour
  // The listed drawing that comes nearest to the wishes.
  std::string Path(const std::string& plain, const Wishes& wishes) const;
  // The name that it should be listed under, found by the colours in the drawing itself.
  std::string RightPath(const std::string& plain, const Wishes& wishes) const;

 private:
  struct Dyeing {
    std::string name;                                          // "hair-brown+skin-tan"
    std::vector<std::pair<std::string, std::string>> colours;  // each group with its colour
  };
  static std::vector<std::pair<std::string, std::string>> coloursOf(const std::string& dye);
  const std::vector<std::string>* row(const std::string& group, const std::string& name) const;

  std::string folder_;
  std::map<std::string, std::map<std::string, std::vector<std::string>>> rows_;
  std::vector<std::string> listed_;
  std::unordered_map<std::string, std::vector<Dyeing>> dyesOf_;  // by plain drawing: people ask whenever they dress
};
