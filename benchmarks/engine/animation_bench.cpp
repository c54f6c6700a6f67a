#include "engine/animation/animator.h"
#include "engine/animation/figure.h"
#include "engine/time/frame.h"
#include "figures.h"

// People who walk, with everything that moves on them, in a game frame without drawing.
static double hundredWalk() {
  for (int i = 0; i < 100; ++i) {
    Ref<Object> body = Object::Make("Body");
    body->Add<Figure>();
    Ref<Animator> animator = body->Add<Animator>();
    animator->Machine = "npc";
    animator->SetFloat("Speed", 1);
  }
  for (int i = 0; i < 20; ++i) Frame::Run(false);
  return bench::Usual(5000, [] { return bench::TimeOf([] { Frame::Run(false); }); });
}
static const bool walking = bench::Measure{"a frame of 100 people who walk", "ms", hundredWalk, 0.25}.Add();
