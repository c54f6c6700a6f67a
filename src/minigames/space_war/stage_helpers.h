#pragma once
#include <vector>

#include "engine/base/color.h"
#include "engine/drawing/particles.h"
#include "engine/objects/component.h"

// Small things that fit the dream to the screen, and vary what flies through it.

// Holds its object at the middle of one edge of the view.
class ScreenEdgeDetector : public Component {
 public:
  enum class SideType { Up = 0, Down = 1, Left = 2, Right = 3 };

  SideType Side = SideType::Up;
  Vec3 Offset;
  float Delay = 0;

  void frame() override;

 private:
  float timeTmp = 0;  // since it began
};

// Makes an explosion as large as what exploded.
class ParticleSizeSetup : public Component {
 public:
  std::vector<Ref<::Particles>> Particles;
  float Min = 0.5f, Max = 1.5f;

  void ApplySize(float size);

 private:
  std::vector<FloatRange> ownSizes_;
};

// A tint somewhere between two.
class RandomColor : public Component {
 public:
  Ref<Sprite> Renderer;
  Color Color1, Color2;

  void enabled() override;
};
