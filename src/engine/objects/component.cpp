#include "engine/objects/component.h"

#include "engine/objects/world.h"
#include "engine/time/scheduler.h"

Component::~Component() = default;

void Component::SetEnabled(bool on) {
  if (on == enabled_) return;
  enabled_ = on;
  if (object_ && !object_->IsTemplate()) World::Get().Refresh(*this);
}

Running Component::Run(Routine routine) { return Scheduler::Get().Start(std::move(routine), this); }
void Component::StopRoutines() { Scheduler::Get().StopAllOf(*this); }
void StartRoutine(Component& on, Routine routine) { on.Run(std::move(routine)); }

void Component::Destroy() { World::Get().Doom(*this); }
bool Component::IsDoomed() const { return doomed_ || object_->IsDoomed(); }
