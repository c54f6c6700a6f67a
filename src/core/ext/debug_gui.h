#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/drawing/shapes.h"

// Marks for developers: lines, circles and labels that stand in the world for a moment, and a text over the screen.
// Callable from everywhere. Lengths are in units of the world, durations in seconds.
class DebugGUI {
 public:
  static void DrawLine(Vec3 point1, Vec3 point2, Color color, float width, float duration);
  static void DrawLine(Vec3 point1, Vec3 point2) { DrawLine(point1, point2, Colors::Red, 0.05f, 0.1f); }
  static void DrawLineDot(Vec3 point1, Vec3 point2, Color color, float width, float duration);
  static void DrawPath(std::vector<Vec3> points, Color color, float width, float duration);
  static void DrawPoint(Vec3 position, Color color, float duration, float size = 0.1f);  // a short stroke upwards
  static void DrawMark(Vec2 position, Color color, float width, float duration, float size = 1);
  static void DrawCircle(Vec2 position, Color color, float width, float radius, int segment, float duration);
  static void DrawDirection(Vec3 origin, Vec3 direction, float distance, Color color, float width, float duration);
  static void DrawDirectionDot(Vec3 origin, Vec3 direction, float distance, Color color, float width, float duration);
  static void DrawDebugTriangle(Vec3, Color, float, float) {}
  static void DrawText(std::string_view text, Ref<Object> target);  // follows it; one for each thing
  static void DrawGUIText(std::string_view text);                   // a line more on the screen
  static bool hasID(const Ref<Object>& obj);                        // it has been given its label

  static inline std::vector<Ref<Object>> DebugObjs;
};

// A line between two points, which may move.
class GizmosLine : public Component {
 public:
  Vec3 Point1, Point2;
  float Width = 0.01f;
  Color ColorDraw = Colors::Red;
  bool IsDot = false;

  void started() override;
  void lateFrame() override;
};

// A label over a thing, for as long as that exists.
class DebugText : public Component {
 public:
  std::string Text;
  Ref<Object> Owner;

  void frame() override;
  void drawGui() override;
};

// The text over the screen. It can be copied.
class GUIText : public Component {
 public:
  int FontSize = 30;
  std::string LogText;

  void AddText(std::string_view text);

  void enabled() override { object().SetLasting(); }
  void drawGui() override;
};
