#pragma once
#include <vector>

#include "core/ext/debug_gui.h"
#include "engine/drawing/shapes.h"

// Marks a point for whoever reads the scene; nothing is seen of it in the game.
class GizmosPoint : public Component {
 public:
  Color PointColor{1, 0, 1};
  float Size = 0.5f;
};

// Shows that drawing works.
class Demo : public Component {
 public:
  void created() override { DebugGUI::DrawLine({}, {0, 100}, Colors::Red, 0.01f, 10); }
};

// A line through things.
class LineDrawner : public Component {
 public:
  Ref<LineDrawing> Line;
  std::vector<Ref<Object>> Points;

  void frame() override;
};
