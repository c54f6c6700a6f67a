#pragma once
#include <string>
#include <vector>

#include "engine/objects/floor.h"

class Sprite;

// A stretch of ground, written as one line of pieces, each 2 units wide:
//   _ flat   / up by 1   \ down by 1   m mud   (space) a gap   v a gap, and on 1 lower
//   = flat and not drawn: a jetty or a deck that has a picture of its own
// It begins at its object and draws itself with all that lies below; feet find one solid without seams.
class GroundRun : public Floor {
 public:
  std::string Shape = "_";
  std::string Kind;   // of its surface: "dyke", "floor"...; none: grass
  std::string Below;  // the earth: "forest"...; none: as the surface or plain; "-": nothing, one sees through
  float Bottom = -5;  // how far down it is drawn: below the farthest view

  std::optional<float> HeightAt(float x) const override;

  void created() override;
  void enabled() override;

 private:
  struct Piece {
    char kind;
    int column;
    float low, left, right;  // heights: of its lower end and of both ends
    float heightAt(float share) const;
  };
  std::vector<Piece> pieces() const;
  void makeSolid(const std::vector<Piece>& stretch);
  void draw(const std::vector<Piece>& all);
  void drawEarth(const std::vector<Piece>& all, float top);
  std::string ofEarth(const std::string& part) const;
  Ref<Sprite> place(const std::string& picture, Vec2 at, int order, int times = 1);

  bool isBuilt_ = false;
};
