#include "engine/animation/animator.h"
#include "engine/animation/figure.h"
#include "engine/time/frame.h"
#include "figures.h"

// People who walk, with everything that moves on them, in a game frame without drawing.
static void HundredWalk(benchmark::State& state) {
  for (int i = 0; i < 100; ++i) {
    Ref<Object> body = Object::Make("Body");
    body->Add<Figure>();
    Ref<Animator> animator = body->Add<Animator>();
    animator->Machine = "npc";
    animator->SetFloat("Speed", 1);
  }
  for (int i = 0; i < 20; ++i) Frame::Run(false);
  for (auto _ : state) Frame::Run(false);
  Frame::Stop();
}
BENCHMARK(HundredWalk)->Unit(benchmark::kMicrosecond);
static const bool walking =
    bench::Figure{.name = "a frame of 100 people who walk", .timing = "HundredWalk", .mostNanoseconds = 400e3}.Add();
