#pragma once
#include "engine/base/vec.h"

class Camera;

// What one camera sees on a target of some size. It looks straight along z, so depth only makes things smaller.
struct WorldView {
  static constexpr float kNearest = 0.3f;  // nearer things aren't drawn

  WorldView() = default;
  WorldView(const Camera& camera, Vec2 targetSize);

  float Scale(float z) const {  // pixels to a world unit; 0 behind the camera
    const float distance = z - eye.z;
    return distance > kNearest ? focal / distance : 0;
  }
  Vec2 ToPixels(Vec3 p) const { return middle + (p.xy() - eye.xy()) * Scale(p.z); }

  Vec3 eye;
  Vec2 size, middle;  // pixels
  float focal = 0;
};
