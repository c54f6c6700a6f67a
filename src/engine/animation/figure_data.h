#pragma once
#include <array>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "engine/animation/motion.h"
#include "engine/base/color.h"

// What figures are made of, as data/figures holds it. The files explain their own words; lengths here are theirs too:
// units of the drawings, y down, angles clockwise.

class Dyes;

struct FigurePart {
  std::string name, parent, picture, slot;
  std::string rider;  // the seat: how somebody sits there
  Vec2 joint;
  Color tint;
  bool hangs = false;
  float turn = 0;   // at rest
  float wheel = 0;  // its radius
  std::map<std::string, float> follow;
  std::vector<std::string> faces;
  int parentIndex = -1;
};

struct FigureBuild {
  std::string pictures;
  float root = 1;
  std::map<std::string, Vec2> joints, grow;
};

// One kind of body: people all share one, every creature has its own.
struct FigureBody {
  std::string pictures;
  float shadow = 1;
  std::array<float, 4> box{-50, -170, 50, 0};  // left, top, right, bottom when standing
  std::vector<FigurePart> parts;               // from front to back
  std::map<std::string, FigureBuild> builds;
  std::map<std::string, MotionData> motions;
  MotionSet moves;
  std::vector<int> channelParts;  // which part each channel of `moves` changes, -1: the whole

  int Find(std::string_view part) const;  // -1: none
};

struct GarmentChange {
  std::map<std::string, std::string> pictures;
  std::map<std::string, float> turn;
};
struct Garment {
  static constexpr float kNone = -1e6f;
  std::string name, kind;
  std::map<std::string, std::string> pictures;
  std::vector<std::string> hides;
  float cutHair = kNone, cutBack = kNone, cutLeast = kNone, hatUp = 0;
  float turn = 0;
  bool hangs = false;
  std::map<std::string, float> arm;
  std::map<std::string, float> sways;  // parts that move in the wind, and how far
  GarmentChange sleep;
};
struct GarmentKind {
  std::string name;
  std::vector<std::string> takesOff;
};
struct Wardrobe {
  std::vector<GarmentKind> kinds;  // from the skin outwards
  std::map<std::string, Garment> things;

  const Garment* Find(std::string_view name) const;
  const Garment* ByPicture(std::string_view path) const;  // an item, or hair, that has this picture to itself
};

struct ThingBeside {
  std::string picture;
  Vec2 at;
  bool front = false;
};
// How somebody looks.
struct FigureLook {
  std::string creature, build, skin, hair;
  float scale = 1;
  std::vector<std::string> marks, wear;
  std::map<std::string, std::string> dye;
  std::string pose = "stand", move = "walk", eyes = "open", mouth = "smile";
  std::string hold, far, holdStill, farStill;
  std::map<std::string, float> turn;
  std::vector<ThingBeside> things;
};

namespace Figures {
const FigureLook* Look(std::string_view who);  // of people.json; none for creatures
bool IsKnown(std::string_view who);            // as somebody of people.json or a creature
const FigureBody* Body(std::string_view who);  // "person" or a creature's key; the log tells if there is none
const Wardrobe& Clothes();
const Dyes& Colours();
std::vector<std::string> Everybody();  // all people and creatures
}  // namespace Figures
