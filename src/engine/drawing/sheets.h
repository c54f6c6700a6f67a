#pragma once
#include <cstdint>

#include "engine/drawing/painter.h"

// Keeps the pictures that are being drawn together on a few large textures, in the order in which they were first
// needed: so a place's things lie side by side and go in few draw calls, and a place costs only what it shows.
namespace Sheets {
// With `waitForAll` every picture comes at once, however long it takes: for tests and saved pictures.
void Start(bool waitForAll);
void Stop();
void NextFrame();  // once for every picture of the screen

bool Fetch(const Picture::Info& info);
extern uint32_t frameNumber;
// Whether the picture can be drawn now. If not, it is on its way: small ones come at once, large ones within a few
// frames.
inline bool IsReady(const Picture::Info& info) {
  info.lastUsed = frameNumber;
  return info.texture || Fetch(info);
}
// May be needed soon: read beside the game, while there is room.
void ExpectNew(const Picture::Info& info);
inline void Expect(const Picture::Info& info) {
  if (!info.texture) ExpectNew(info);
}
size_t Count();  // textures in use
}  // namespace Sheets
