/*
 * Small components that adjust turning, drawing order, position or the prewarming of particles.
 * Those that copy or follow something work in lateFrame, while the prewarming ones raise a flag
 * briefly around a start and lower it again.
 */
#include "core/spare/looks.h"

#include "core/quorvel.h"
#include "engine/base/chance.h"
#include "engine/drawing/particles.h"
#include "engine/drawing/sprite.h"
#include "engine/time/clock.h"
#include "engine/ui/ui_rect.h"
#include "world/scene/side_scroll_camera.h"

DESCRIBE(Rotationing, Component) { FIELDS(Rect, Speed) }
DESCRIBE(RandomSpriteDepth, Component) { FIELDS(Renderer, Min, Max) }
DESCRIBE(RandomDepth, Component) { FIELDS(MaxDepth, MinDepth, SortorGroup, ByXPosition, OnUpddate) }
DESCRIBE(KeepSameDepth, Component) { FIELDS(Target, Self, DepthOffset) }
DESCRIBE(depthcontrol, Component) { FIELDS(depth, ActiveUpdate) }
DESCRIBE(Light2DMover, Component) {}
DESCRIBE(FXPrewarm, Component) {}
DESCRIBE(ParticlePrewarm, Component) { FIELDS(Particles) }

void Rotationing::lateFrame() {
  angle_ += Speed * Clock::FrameTime();
  if (Rect)
    Rect->object().SetRotation(angle_);
  else
    object().SetRotation(object().Rotation() + angle_);
}

void RandomSpriteDepth::started() {
  if (Renderer) Renderer->Order = Chance::Whole(Min, Max);
}

void RandomDepth::enabled() {
  if (!SortorGroup) SortorGroup = Get<SortingGroup>();
  // Without OnUpddate the order is set once per enabling, half a second later; with it, lateFrame
  // sets it each frame.
  if (!OnUpddate) Run(sortLater());
}
Routine RandomDepth::sortLater() {
  co_await Seconds(0.5f);
  sort();
}
void RandomDepth::lateFrame() {
  if (OnUpddate) sort();
}
void RandomDepth::sort() {
  if (!SortorGroup) return;
  // DepthSorter is a shared counter, so each sort gets a number one above the last one taken.
  SortorGroup->Order = ByXPosition ? Numbers::ToInt(object().Position().x) : Quorvel.DepthSorter++;
}

void KeepSameDepth::lateFrame() {
  if (!Target || !Self) return;
  Self->Sorting = Target->Sorting;
  // Only a positive order is shifted: 5 with an offset of -1 gives 4, while 0 or -3 is copied as
  // it is.
  Self->Order = Target->Order > 0 ? Target->Order + DepthOffset : Target->Order;
}

void depthcontrol::started() { object().SetSiblingIndex(depth); }
void depthcontrol::frame() {
  if (ActiveUpdate) object().SetSiblingIndex(depth);
}

void Light2DMover::lateFrame() {
  // Frames without a camera are spent looking for one; moving starts on the frame after it is
  // found.
  if (camera_)
    object().SetPosition(object().Position() + Vec3(camera_->Dir.x, camera_->Dir.y * Clock::FrameTime()));
  else
    camera_ = Facade::FindSSCamera();
}

void FXPrewarm::enabled() {
  if (!Get<Particles>()) return;
  Get<Particles>()->Prewarm = true;
  Run(end());
}
Routine FXPrewarm::end() {
  co_await EndOfFrame();
  // Looked up again, as the particles may have gone during the wait.
  if (Get<Particles>()) Get<Particles>()->Prewarm = false;
}

void ParticlePrewarm::started() {
  if (!Particles) return;
  Particles->Prewarm = true;
  Particles->Play();
  // Lowered right after Play, so the flag is up for this start and down for later ones.
  Particles->Prewarm = false;
}
