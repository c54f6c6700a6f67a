#pragma once
#include "engine/drawing/sprite.h"

// A line through points, in the object's own space or the world's.
class LineDrawing : public Drawn {
 public:
  std::vector<Vec3> Points;
  bool InWorld = true;
  float StartWidth = 0.1f, EndWidth = 0.1f;
  Color StartColor, EndColor;
  Picture Image;  // stretched along the line; none: plain colour
  bool Tiled = false;
  Box Bounds() const override;
};

// The way a thing has come in the last seconds.
class Trail : public Drawn {
 public:
  float Seconds = 0.5f, StartWidth = 0.2f, EndWidth = 0;
  Color StartColor, EndColor{1, 1, 1, 0};
  Box Bounds() const override;
  void enabled() override;
  void lateFrame() override;

 private:
  friend class Renderer;
  std::vector<std::pair<Vec3, double>> points_;
};

// A text in the world: numbers that rise from a blow, names over heads.
class WorldText : public Drawn {
 public:
  std::string Text;
  float FontSize = 0.35f;  // height of a line in world units
  Color Outline{0, 0, 0, 0};
  float OutlineWidth = 0;  // in shares of the font size
  float WrapWidth = 0;     // world units, 0: one line
  enum class Align { Left, Center, Right } Alignment = Align::Center;
  Vec2 TextSize() const;  // of the present text, in world units
  Box Bounds() const override;
};
