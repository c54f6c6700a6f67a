#pragma once
#include "engine/drawing/painter.h"

// What drawing needs of pictures beyond their public side.
namespace Pictures {
struct Pixels {
  std::vector<uint32_t> colors;      // of the part that is kept, with its border
  std::vector<Box> patches, solids;  // shares of the drawing
  std::vector<std::array<Vec2, 4>> hull;
  bool isDamaged = false;  // for the game's side to tell: the log is not for every thread
};
Pixels Read(const Picture::Info& info);  // any thread may
// A texture as a picture. One of the same name is replaced, and its texture freed.
Picture OfTexture(const std::string& name, TextureId texture, Vec2 size);
Picture OfTarget(const std::string& name, int target);  // the target stays its owner's
void Forget(const Picture& picture);                    // its texture is gone: nothing is drawn any more
void Stop();  // all of these textures are gone, and their numbers will be given out anew
}  // namespace Pictures
