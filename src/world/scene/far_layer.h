#pragma once
#include "engine/base/color.h"
#include "engine/objects/component.h"

class Drawn;

// What a far layer takes over from the sky.
enum class Takes {
  Nothing,
  Air,    // the colour of distance
  Fog,    // the colour of mist
  Night,  // a light that is added to the sky, and goes out in the rain
  Clear,  // a plain picture that fades in the rain
};

// Part of what lies behind a place: the sky, hills, fields, clouds, the sun. Its place and size in data are how it is
// seen while the camera looks at (0, 2.5), in the same measures as the place itself; from there it moves the less, the
// farther it is. It never ends: what leaves on one side comes back on the other. What passes close to the eye stands on
// the picture's lower edge, also where the player looks from farther away.
class FarLayer : public Component {
 public:
  float Depth = 3;  // times as far away as the place
  float Every = 0;  // seen again after so many units; 0: pictures side by side
  float Drift = 0;  // units a second
  Takes Hour = Takes::Air;

  void SeeAt(Vec2 place) { seen_ = place; }
  void Colour(const struct SkyLook& look);

  void created() override;
  void started() override;
  void lateFrame() override;

 private:
  float widthOfOne() const;

  Vec2 seen_;
  Ref<Drawn> drawn_;
  Color own_;
};

// Carries the sun or the moon over the sky.
class SkyPath : public Component {
 public:
  float Rises = 6, Sets = 18;  // hours; the night's may lie the other way round
  float Width = 13, Height = 4.6f, Horizon = 1;
  void frame() override;
};
