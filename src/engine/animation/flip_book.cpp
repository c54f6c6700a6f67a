#include "engine/animation/flip_book.h"

#include "engine/time/clock.h"

DESCRIBE(FlipBook, Component) { FIELDS(Frames, Seconds, Loop, Stays) }

void FlipBook::enabled() {
  time_ = 0;
  over_ = false;
  show(0);
}

void FlipBook::frame() {
  if (over_ || Frames.empty() || Seconds <= 0) return;
  time_ += Clock::FrameTime();
  auto picture = static_cast<size_t>(time_ / Seconds);
  over_ = !Loop && picture >= Frames.size();
  if (!over_)
    show(picture % Frames.size());
  else if (Ref<Sprite> sprite = Get<Sprite>(); sprite && !Stays)
    sprite->Image = {};
}

void FlipBook::show(size_t picture) {
  if (Ref<Sprite> sprite = Get<Sprite>(); sprite && picture < Frames.size()) sprite->Image = Frames[picture];
}
