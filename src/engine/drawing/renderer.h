#pragma once
#include "engine/drawing/draw_list.h"
#include "engine/pictures/slices.h"

class Camera;
class LineDrawing;
class Particles;
class Trail;

// Draws the world as its cameras see it: first the pictures that cameras draw for others, then the screen.
class Renderer {
 public:
  static Renderer& Get();
  void DrawWorld();

 private:
  struct Place {  // an object as the camera sees it: its origin and its own two directions, a world unit long, in
                  // pixels
    Vec2 origin, right, up;
    float PixelsPerUnit() const { return std::sqrt(std::max(Dot(right, right), Dot(up, up))); }
    Vec2 At(Vec2 p) const { return origin + right * p.x + up * p.y; }
  };
  struct Point {  // of a line, in pixels
    Vec2 at;
    float halfWidth = 0;
    Color color;
  };

  void drawScreen(const Camera& camera);
  void drawPicture(Camera& camera);
  void gather(const Camera& camera);
  template <class T>
  void gatherAll(void (Renderer::*add)(const T&));

  bool isOnLayer(const Component& thing) const;
  bool placeOf(const Component& thing, Place& place) const;  // false behind the camera
  bool isOutside(const Place& place, const Box& box, float margin = 0) const;
  bool canShow(const Picture::Info& info, const Place& place, const Box& box, float pixelsPerUnit) const;

  void addSky(const SkyGradient& sky);
  void addSprite(const Sprite& sprite);
  void addPieces(const Sprite& sprite, const Place& place, Color color);
  void addPatches(const Sprite& sprite, const Place& place, Color color);
  void addHull(const Sprite& sprite, const Place& place, Color color);
  static void darkenFoot(const Sprite& sprite, Color color, Painter::Vertex* vertices, size_t quads);
  void addSolids(const Sprite& sprite, const Place& place, Color color, Vec2 size, int across);
  void addMask(const SpriteMask& mask);
  void addLine(const LineDrawing& line);
  void addTrail(const Trail& trail);
  void addParticles(const Particles& particles);
  void addText(const WorldText& text);
  void addMist(const Mist& mist) { list_.Add(mist); }
  void addStrip(const Drawn& thing, const std::vector<Point>& points, const Picture& image, bool tiled);

  DrawList list_;
  const Camera* camera_ = nullptr;
  std::vector<PicturePiece> pieces_;
  std::vector<Point> points_;
};
