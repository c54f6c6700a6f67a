#include "engine/objects/component.h"

#include <algorithm>
#include <vector>

#include "engine/objects/world.h"
#include "engine/time/scheduler.h"

Component::~Component() = default;

#if defined(__SANITIZE_ADDRESS__)
void* Component::operator new(size_t size) { return ::operator new(size); }
void Component::operator delete(void* memory, size_t size) { ::operator delete(memory, size); }
#else
// One list of free places for each size, in steps of 16 bytes; blocks are never given back.
static std::vector<void*>& freePlaces(size_t size) {
  static std::vector<std::vector<void*>> bySize;
  size_t step = (size + 15) / 16;
  if (bySize.size() <= step) bySize.resize(step + 1);
  return bySize[step];
}
void* Component::operator new(size_t size) {
  std::vector<void*>& free = freePlaces(size);
  if (free.empty()) {
    size_t place = (size + 15) / 16 * 16, count = std::clamp<size_t>(16384 / place, 1, 64);
    const size_t bytes = place * count;
    char* block = static_cast<char*>(::operator new(bytes));
    for (size_t i = count; i-- > 0;) free.push_back(block + i * place);
  }
  void* memory = free.back();
  free.pop_back();
  return memory;
}
void Component::operator delete(void* memory, size_t size) { freePlaces(size).push_back(memory); }
#endif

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
