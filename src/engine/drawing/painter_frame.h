#pragma once
#include <cstdint>

#include "engine/drawing/painter.h"

// What the engine's own drawing needs of the painter besides quads: where they go, and the shortest way in for
// thousands of sprites.
namespace Painter {
bool Start();  // needs the window
void Stop();
bool IsReady();

// A texture that can be drawn into. 0 stands for the screen.
using TargetId = int;
TargetId MakeTarget(int width, int height);
TextureId TextureOf(TargetId target);  // its lower left corner is uv (0, 0)
Vec2 SizeOf(TargetId target);
void FreeTarget(TargetId target);

// Targets nest; all that is drawn between Begin and End goes there.
void Begin(TargetId target);
void Clear(Color color);
void End();
void StartFrame();           // the window may have another size by now
void FinishFrame();          // draws what waits and closes the count of this frame
void Present(bool isShown);  // the same, and has the driver end the picture
double ProcessorSeconds();   // of this thread, so that nothing else on the machine counts
// Reads the present target, top row first, four bytes a pixel.
std::vector<unsigned char> ReadPixels();

// Darkness: what is painted `lit` is multiplied by this texture, spread over the target, times kMostLight. 0: full day.
inline constexpr float kMostLight = 1.25f;
void SetLight(TextureId lightMap);

struct Vertex {
  Vec2 at, uv;
  uint32_t color = 0xffffffff;  // r, g, b, a from the lowest byte
  uint32_t kind = 0;            // from Kind()
};
uint32_t Pack(Color color);
uint32_t Kind(Paint look, bool lit);
// Room for so many quads, four vertices each, to be written at once. They are not clipped. Misty ones have the colour
// of a mist in their kind, and the highest byte of it tells what only adds light.
Vertex* Add(TextureId texture, Paint look, int quads, bool isMisty = false);
}  // namespace Painter
