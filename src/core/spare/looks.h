#pragma once

#include "engine/objects/component.h"

class Drawn;
class Particles;
class SideScrollCamera;
class SortingGroup;
class UiRect;

// Turns: an element of the screen evenly, anything else faster and faster.
class Rotationing : public Component {
 public:
  Ref<UiRect> Rect;
  float Speed = 3;
  void lateFrame() override;

 private:
  float angle_ = 0;
};

class RandomSpriteDepth : public Component {
 public:
  Ref<Drawn> Renderer;
  int Min = 0, Max = 0;
  void started() override;
};

// A place of its own in the order of drawing: the next free one, or by where it stands.
class RandomDepth : public Component {
 public:
  Ref<SortingGroup> SortorGroup;
  int MaxDepth = 0, MinDepth = 0;
  bool ByXPosition = false, OnUpddate = false;
  void enabled() override;
  void lateFrame() override;

 private:
  void sort();
  Routine sortLater();
};

// Drawn just before or behind something else.
class KeepSameDepth : public Component {
 public:
  Ref<Drawn> Target, Self;
  int DepthOffset = 0;
  void lateFrame() override;
};

// Keeps its place among its siblings.
class depthcontrol : public Component {
 public:
  int depth = 0;
  bool ActiveUpdate = false;
  void started() override;
  void frame() override;
};

// Moves with the camera.
class Light2DMover : public Component {
 public:
  void lateFrame() override;

 private:
  Ref<SideScrollCamera> camera_;
};

// Particles that are in full flow at once: on the same object each time it appears...
class FXPrewarm : public Component {
 public:
  void enabled() override;

 private:
  Routine end();
};
// ... or somewhere else, once.
class ParticlePrewarm : public Component {
 public:
  Ref<::Particles> Particles;
  void started() override;
};
