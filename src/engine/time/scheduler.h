#pragma once
#include <memory>
#include <vector>

#include "engine/objects/ref.h"
#include "engine/time/routine.h"

class Component;

// Runs all timed steps. A step that stops itself, by hiding its own object, say, goes on to its next wait.
class Scheduler {
 public:
  static Scheduler& Get();

  Running Start(Routine routine, Component* owner);  // no owner: lasting
  void StopAllOf(Component& owner);
  void StopAll();
  void RunDue();       // those that wait for time, a frame or a condition
  void RunFrameEnd();  // those that wait for the end of the frame

 private:
  friend class Running;
  struct Entry {
    uint64_t id;
    const Component* owner;
    Routine routine;
    RoutineDetail::Chain chain;
    uint64_t waitsSince = 0;  // frame
    bool running = false, stopped = false;
  };
  void resume(Entry& entry);
  bool isDue(const Entry& entry) const;
  void sweep();

  std::vector<std::unique_ptr<Entry>> entries_;
  uint64_t lastId_ = 0;
  int depth_ = 0;
};
