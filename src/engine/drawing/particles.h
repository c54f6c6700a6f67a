#pragma once
#include <functional>

#include "engine/drawing/sprite.h"

struct FloatRange {
  float Min = 0, Max = 0;
};

// Many small pictures that fly and vanish: dust, sparks, rain, leaves.
class Particles : public Drawn {
 public:
  std::vector<Picture> Images;  // one by chance for each, or frames in time with `Animated`
  bool Animated = false;
  float Rate = 10;  // new ones a second
  int Burst = 0;    // at the start
  int Most = 200;
  float Duration = 1;  // of one round; 0: endless
  bool Loop = true, PlayOnStart = true, Prewarm = false;
  bool InWorld = true;  // they stay where they were born when the object moves
  FloatRange Life{1, 1}, Speed{1, 1}, Size{0.2f, 0.2f}, Turn, Spin;
  float Direction = 90, Spread = 20;  // degrees
  Vec2 Area;                          // born anywhere in this box
  float Gravity = 0, Drag = 0;
  Vec2 Drift;         // a speed that all have on top of their own
  float EndSize = 1;  // shares of the first size and opacity at the end of a life
  float EndAlpha = 0;
  Color StartColor, EndColor;
  float SimulationSpeed = 1;
  std::function<bool(Vec2 from, Vec2 to)> Stops;  // asked before each step of one; true: it lies still from now on

  void Play();
  void Stop();  // no new ones; what flies, flies on
  void Pause();
  void EmitAt(Vec2 place);  // one more, born there; for those that stay in the world
  bool IsPlaying() const;   // new ones come, or old ones still fly
  int Count() const;
  // Leaves its parent, fades, and is removed when the last one is gone.
  void DetachAndFade();

  Box Bounds() const override;
  void started() override;
  void frame() override;

 private:
  friend class Renderer;
  struct Grain {
    Vec3 position;
    Vec2 velocity;
    float age = 0, life = 1, size = 1, turn = 0, spin = 0;
    int image = 0;
    bool lies = false;
  };
  void advance(float seconds);
  void warmUp();
  void fly(float seconds);
  void birth(int count);

  std::vector<Grain> grains_;
  float due_ = 0, time_ = 0;
  bool playing_ = false, paused_ = false, fading_ = false;
};
