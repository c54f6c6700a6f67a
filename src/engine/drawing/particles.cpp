#include "engine/drawing/particles.h"

#include "engine/base/chance.h"
#include "engine/drawing/camera.h"
#include "engine/time/clock.h"

RECORD(FloatRange) { FIELDS(Min, Max) }
DESCRIBE(Particles, Drawn) {
  FIELDS(Images, Animated, Rate, Burst, Most, Duration, Loop, PlayOnStart, Prewarm, InWorld)
  FIELDS(Life, Speed, Size, Turn, Spin, Direction, Spread, Area, Gravity, Drag, Drift)
  FIELDS(EndSize, EndAlpha, StartColor, EndColor, SimulationSpeed)
  METHODS(Play, Stop, Pause, DetachAndFade)
}

static float oneOf(FloatRange range) { return Chance::Real(range.Min, range.Max); }

void Particles::Play() {
  if (!playing_) {
    time_ = due_ = 0;
    playing_ = true;
    birth(Burst);
    if (Prewarm && Loop && !paused_) warmUp();
  }
  paused_ = false;
}
void Particles::Stop() { playing_ = false; }
void Particles::Pause() { paused_ = true; }
void Particles::EmitAt(Vec2 place) {
  if (Count() >= Most) return;
  birth(1);
  grains_.back().position = Vec3(place, grains_.back().position.z);
}
bool Particles::IsPlaying() const { return !paused_ && (playing_ || !grains_.empty()); }
int Particles::Count() const { return static_cast<int>(grains_.size()); }

void Particles::DetachAndFade() {
  object().SetParent({});
  Stop();
  paused_ = false;
  fading_ = true;
}

void Particles::started() {
  if (PlayOnStart) Play();
}

void Particles::frame() {
  if (fading_ && grains_.empty()) return object().Destroy();
  if (!paused_) advance(Clock::FrameTime() * SimulationSpeed);
}

// As if it had been playing for the life of one particle.
void Particles::warmUp() {
  constexpr float kStep = 0.1f;
  for (float t = 0; t < Life.Max; t += kStep) advance(kStep);
}

void Particles::advance(float seconds) {
  fly(seconds);
  if (!playing_) return;
  time_ += seconds;
  if (Duration > 0 && time_ >= Duration) {
    if (!Loop) return Stop();
    time_ -= Duration;
    birth(Burst);
  }
  due_ += Rate * Screen::ParticleShare() * seconds;
  const int whole = static_cast<int>(due_);
  due_ -= static_cast<float>(whole);
  birth(whole);
}

void Particles::fly(float seconds) {
  const float slower = std::max(0.0f, 1 - Drag * seconds);
  for (Grain& g : grains_) {
    g.age += seconds;
    if (g.lies) continue;
    g.velocity.y -= Gravity * seconds;
    g.velocity = g.velocity * slower;
    const Vec2 step = (g.velocity + Drift) * seconds;
    g.lies = Stops && Stops(g.position.xy(), g.position.xy() + step);
    if (!g.lies) g.position += Vec3(step);
    g.turn += g.spin * seconds;
  }
  std::erase_if(grains_, [](const Grain& g) { return g.age >= g.life; });
}

void Particles::birth(int count) {
  const Object::Matrix& m = object().WorldMatrix();
  const float size = InWorld ? std::sqrt(std::abs(m.Determinant())) : 1;
  for (; count > 0 && Count() < Most; --count) {
    Grain g;
    Vec2 at{Chance::Real(-Area.x, Area.x) / 2, Chance::Real(-Area.y, Area.y) / 2};
    g.velocity = Vec2{oneOf(Speed), 0}.Turned(Direction + Chance::Real(-Spread, Spread) / 2);
    if (InWorld) {
      at = m.Apply(at);
      g.velocity = m.ApplyDirection(g.velocity);
    }
    g.position = Vec3(at, InWorld ? object().Depth() : 0);
    g.life = std::max(0.01f, oneOf(Life));
    g.size = oneOf(Size) * size;
    g.turn = oneOf(Turn);
    g.spin = oneOf(Spin);
    g.image = Animated || Images.empty() ? 0 : Chance::Whole(0, static_cast<int>(Images.size()));
    grains_.push_back(g);
  }
}

Box Particles::Bounds() const {
  if (grains_.empty()) return {object().Position().xy(), {}};
  Vec2 low{1e9f, 1e9f}, high{-1e9f, -1e9f};
  for (const Grain& g : grains_) {
    const Vec2 at = InWorld ? g.position.xy() : object().ToWorld(g.position.xy());
    for (float side : {-g.size, g.size}) Widen(low, high, at + Vec2{side, side});
  }
  return {low, high - low};
}
