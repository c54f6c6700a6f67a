#pragma once
#include <cstdint>

#include "engine/drawing/painter.h"

// Keeps the pictures that are being drawn on textures. Small ones share a sheet, in the order in which they were first
// needed, so that a place's things go in few draw calls; large ones lie alone, so that each can go when it is out of
// sight. The world and the interface have sheets of their own, and those of a place are given back when it is left.
namespace Sheets {
// With `waitForAll` every picture comes at once, however long it takes: for tests and saved pictures.
void Start(bool waitForAll);
void Stop();
void NextFrame();       // once for every picture of the screen
bool LacksInterface();  // this frame wanted a picture of the interface that is still on its way
void LeavePlace();

enum class For { World, Interface };
inline constexpr float kFullSize = 1e6f;

bool Fetch(const Picture::Info& info, float pixelsPerUnit, For user);
extern uint32_t frameNumber;
// Whether the picture can be drawn now. If not, it is on its way: small ones come at once, large ones within a few
// frames. A hundred of its drawing units are seen so many pixels long. What is seen much smaller than it is stored is
// kept at a half, a quarter or an eighth of its size: sampled as it is, its outlines would be jagged.
inline bool IsReady(const Picture::Info& info, float pixelsPerUnit = kFullSize, For user = For::World) {
  info.lastUsed = frameNumber;
  return (info.texture && info.halvings == 0) || Fetch(info, pixelsPerUnit, user);
}
// Is about to be seen: read beside the game, or kept if it is there.
void ExpectNew(const Picture::Info& info, float pixelsPerUnit);
inline void Expect(const Picture::Info& info, float pixelsPerUnit) {
  info.lastUsed = frameNumber;
  if (!info.texture) ExpectNew(info, pixelsPerUnit);
}
// Asks for it, too. Whoever changes from picture to picture keeps the old one that long.
bool IsOnItsWay(const Picture::Info& info);
size_t Pixels();  // of all sheets
}  // namespace Sheets
