#pragma once
#include "engine/drawing/painter.h"

// What drawing needs of pictures beyond their public side.
namespace Pictures {
std::string_view Packed(const Picture::Info& info);  // its pixels in the picture file
// A texture as a picture. One of the same name is replaced, and its texture freed.
Picture OfTexture(const std::string& name, TextureId texture, Vec2 size);
Picture OfTarget(const std::string& name, int target);  // the target stays its owner's
void Forget(const Picture& picture);                    // its texture is gone: nothing is drawn any more
}  // namespace Pictures
