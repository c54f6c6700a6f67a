#pragma once
#include "engine/base/color.h"
#include "engine/objects/component.h"
#include "engine/pictures/picture.h"

// Looks along z at the world's plane, which is z = 0. It stands 15 units in front at its usual zoom; moving it along z
// zooms. The first active camera that draws into no picture is the main one.
class Camera : public Component {
 public:
  float FieldOfView = 33.4f;  // degrees from top to bottom: 9 units high at a distance of 15
  float Turn = 0;             // a few degrees to the right, about the upright axis
  Color Background{0.6f, 0.83f, 0.9f};
  int Width = 0, Height = 0;    // both above 0: draws into a picture of this size instead of the screen...
  std::vector<int> OnlyLayers;  // ... perhaps only some layers
  bool DrawsInterface = true;

  static Ref<Camera> Main();

  float HalfHeight(float atZ = 0) const;  // of what is seen at that depth
  float HalfWidth(float atZ = 0) const;
  Box View(float atZ = 0) const;
  Vec2 ToScreen(Vec3 world) const;    // pixels, origin at the lower left
  Vec2 ToViewport(Vec3 world) const;  // 0..1
  Vec3 ToWorld(Vec2 screen, float atZ = 0) const;
  bool DrawsPicture() const { return Width > 0 && Height > 0; }
  Picture Drawing() const;  // what it drew last, when it draws into a picture

  void destroyed() override;

 private:
  friend class Renderer;
  void makeTarget();
  int target_ = 0;  // of the painter
  Picture drawing_;
};

namespace Screen {
Vec2 Size();     // pixels
Box SafeArea();  // pixels that no camera hole or rounded corner covers
void SetSize(int width, int height);
Vec2 WindowSize();  // the same, in the desktop's units: on a scaled screen each is several pixels
void SetFullScreen(bool on);
bool IsFullScreen();
bool IsMaximized();
void SetInStep(bool on);     // pictures wait for the screen's own beat
void SetQuality(int level);  // 0 to 3: a quarter of the particles that come steadily, up to all of them
float ParticleShare();
// The last drawn picture of the whole screen. Await EndOfFrame() first. The next capture replaces it, wherever it is
// shown.
Picture Capture();
Picture UpsideDown(const Picture& picture);
bool SavePng(const Picture& picture, const std::string& path);
bool SaveScreen(const std::string& path);
}  // namespace Screen
