#pragma once
#include <array>

#include "engine/base/color.h"
#include "engine/base/vec.h"
#include "engine/drawing/sprite.h"
#include "engine/pictures/picture.h"

// The lowest layer of drawing: quads with a texture, gathered into few draw calls. The world, the interface and texts
// all draw through it. Neighbours that share texture, look and clip go in one call.
using TextureId = int;  // 0: plain white

struct Corner {
  Vec2 at;  // in pixels of the target, origin at its lower left
  Vec2 uv;  // 0..1; (0, 0) is the first pixel that was given
};

namespace Painter {
// --- textures
TextureId MakeTexture(int width, int height, bool onlyAlpha, bool smooth = true);
// Top row first; one byte a pixel, or four: red, green and blue, already multiplied by the opacity, and that.
void UpdateTexture(TextureId texture, int x, int y, int width, int height, const unsigned char* pixels);
void FreeTexture(TextureId texture);
int64_t TextureBytes();  // of all

// --- quads; corners go round: lower left, lower right, upper right, upper left
void Quad(TextureId texture, const std::array<Corner, 4>& corners, Color color, Paint look = Paint::Normal);
// A whole picture, or a part of it (shares from its lower left), spread over four points.
void Draw(const Picture& picture, const std::array<Vec2, 4>& at, Color color, Paint look = Paint::Normal,
          Box part = {{0, 0}, {1, 1}});
// A piece of any four corners, which lie at these shares of the picture and not beyond what is drawn there.
void DrawPiece(const Picture& picture, const std::array<Vec2, 4>& at, const std::array<Vec2, 4>& shares, Color color,
               Paint look);

// What is round leaves its corners empty: three quads that fill less than the one, with `share` of each side cut off.
std::array<std::array<Corner, 4>, 3> CutCorners(const std::array<Corner, 4>& whole, float share);
// Whether that is worth it for a quad of this size.
bool HasCornersToCut(float share, Vec2 right, Vec2 up);

// --- clips: what lies outside is not drawn. They nest.
void PushClip(Box pixels);
void PopClip();
// Masks by picture: what follows is drawn only inside a shape, or only outside. The latest one counts.
struct Shape {
  TextureId texture = 0;
  std::array<Corner, 4> corners;
  float cutoff = 0.2f;  // pixels more transparent than this don't count
};
void PushMask(const Shape& shape, bool drawInside = true);
void PopMask();

void Flush();
Vec2 TargetSize();
// For timings and tests, of the last finished frame.
struct Counts {
  int quads = 0, calls = 0;  // calls: runs in one state; the driver gets long ones in parts
  double driverSeconds = 0;  // spent in handing it to the graphics driver
  double screens = 0;        // how many screens of pixels the chip works on; only if it is measured
};
Counts LastCounts();
void MeasureScreens(bool on);
}  // namespace Painter

// What the painter and pictures share: where a drawing lies on its sheet.
struct StoredPicture;
struct Picture::Info {
  std::string path;
  Vec2 size, pivot;                                // drawing units; pivot from the lower left
  float left = 0, right = 0, top = 0, bottom = 0;  // borders of a nine-slice, in drawing units
  Box inked{{0, 0}, {1, 1}};                       // the share of it, from the lower left, where anything shows
  float corner = 0;       // the share of the sides of `inked` that can be cut off slantwise at each corner
  Box InkedBox() const {  // the same in world units around the pivot
    return {(inked.min * size - pivot) * 0.01f, inked.size * size * 0.01f};
  }
  const StoredPicture* stored = nullptr;

  // Changed by Sheets alone. What lies outside `inked` isn't on the sheet.
  mutable TextureId texture = 0;
  mutable uint32_t lastUsed = 0;
  mutable uint8_t halvings = 0;        // of its width and height, as it lies on its sheet
  mutable uint8_t wantedHalvings = 0;  // as it was last asked for
  mutable bool ofPlace = false;
  mutable Vec2 uvMin, uvMax;                      // uvMin: lower left
  mutable std::vector<Box> patches;               // `inked` cut more closely, for large drawings
  mutable std::vector<Box> solids;                // shares of it through which nothing shows
  mutable std::vector<std::array<Vec2, 4>> hull;  // quads that hold what is made of light, in shares of it
};
