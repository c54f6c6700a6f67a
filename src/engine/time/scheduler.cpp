#include "engine/time/scheduler.h"

#include <algorithm>

#include "engine/base/log.h"
#include "engine/objects/component.h"
#include "engine/time/clock.h"

using RoutineDetail::Wait;

double RoutineDetail::ScaledNow() { return Clock::Now(); }
double RoutineDetail::RealNow() { return Clock::RealNow(); }

Scheduler& Scheduler::Get() {
  static Scheduler scheduler;
  return scheduler;
}

Running Scheduler::Start(Routine routine, Component* owner) {
  Running running;
  if (!routine.handle()) return running;
  if (owner && !owner->IsActiveAndEnabled()) {
    Log::Warning("A timed step of ", owner->Class().name, " on ", owner->object().Name(),
                 " was not begun: it is hidden");
    return running;
  }
  if (owner) owner->hasRoutines_ = true;
  auto entry = std::make_unique<Entry>();
  Entry& e = *entry;
  e.id = running.id_ = ++lastId_;
  e.owner = owner;
  e.routine = std::move(routine);
  e.chain.innermost = e.routine.handle();
  e.routine.handle().promise().chain = &e.chain;
  entries_.push_back(std::move(entry));
  resume(e);
  return running;
}

void Scheduler::resume(Entry& entry) {
  entry.running = true;
  entry.chain.wait = Wait::None;
  ++depth_;
  entry.chain.innermost.resume();
  --depth_;
  entry.running = false;
  entry.waitsSince = Clock::Frame();
  if (entry.chain.ended) {
    entry.stopped = true;
    if (std::exception_ptr error = entry.routine.handle().promise().error) try {
        std::rethrow_exception(error);
      } catch (const std::exception& e) {
        Log::Error("A timed step ended with an error: ", e.what());
      } catch (...) {
        Log::Error("A timed step ended with an error");
      }
  }
  if (depth_ == 0) sweep();
}

bool Scheduler::isDue(const Entry& entry) const {
  if (entry.stopped || entry.running || entry.waitsSince >= Clock::Frame()) return false;
  switch (entry.chain.wait) {
    case Wait::Frame:
      return true;
    case Wait::Seconds:
      return Clock::Now() >= entry.chain.until - 1e-6;
    case Wait::RealSeconds:
      return Clock::RealNow() >= entry.chain.until - 1e-6;
    case Wait::Condition:
      return entry.chain.condition(entry.chain.conditionData);
    default:
      return false;
  }
}

void Scheduler::RunDue() {
  ++depth_;  // entries stay in place while they are walked
  for (size_t i = 0, count = entries_.size(); i < count; ++i)
    if (isDue(*entries_[i])) resume(*entries_[i]);
  --depth_;
  sweep();
}

void Scheduler::RunFrameEnd() {
  ++depth_;
  for (size_t i = 0, count = entries_.size(); i < count; ++i) {
    Entry& e = *entries_[i];
    if (!e.stopped && !e.running && e.chain.wait == Wait::FrameEnd) resume(e);
  }
  --depth_;
  sweep();
}

void Scheduler::StopAllOf(Component& owner) {
  if (!std::exchange(owner.hasRoutines_, false)) return;
  for (size_t i = 0; i < entries_.size(); ++i)
    if (entries_[i]->owner == &owner) entries_[i]->stopped = true;
  if (depth_ == 0) sweep();
}

void Scheduler::StopAll() {
  for (auto& entry : entries_) entry->stopped = true;
  if (depth_ == 0) sweep();
}

void Scheduler::sweep() {
  if (depth_ > 0) return;
  // Ending a routine destroys its variables, whose destructors may stop others: take the dead out first.
  std::vector<std::unique_ptr<Entry>> dead;
  for (auto& entry : entries_)
    if (entry->stopped && !entry->running) dead.push_back(std::move(entry));
  if (!dead.empty()) std::erase(entries_, nullptr);
}

bool Running::IsRunning() const {
  const auto& all = Scheduler::Get().entries_;
  return id_ && std::ranges::any_of(all, [&](const auto& e) { return e->id == id_ && !e->stopped; });
}
void Running::Stop() {
  for (auto& entry : Scheduler::Get().entries_)
    if (entry->id == id_) entry->stopped = true;
  if (Scheduler::Get().depth_ == 0) Scheduler::Get().sweep();
}

Running RunLasting(Routine routine) { return Scheduler::Get().Start(std::move(routine), nullptr); }
