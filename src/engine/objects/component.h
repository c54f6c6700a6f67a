#pragma once
#include "engine/objects/class_table.h"
#include "engine/objects/object.h"
#include "engine/time/routine.h"

struct Touch;         // two colliders that meet (physics/collider.h)
struct PointerPress;  // a touch on an element of the interface (ui/pointer.h)

// A piece of behaviour of an object. Overrides of the steps below stand in the public part of a class; only those that
// a class overrides are called. The order of a frame is told in time/frame.h.
class Component : public Referable {
 public:
  ~Component() override;

  Object& object() const { return *object_; }
  bool IsEnabled() const { return enabled_; }
  // Switched off, it gets no more frames; messages, touches and direct calls still arrive.
  void SetEnabled(bool on);
  bool IsActiveAndEnabled() const { return enabled_ && !ended_ && object_->IsActive(); }
  const ClassTable& Class() const { return *class_; }

  template <class T>
  Ref<T> Get() const {
    return object_->Get<T>();
  }

  // Begins a timed step of this component: it runs at once up to its first wait, and ends for good when the object is
  // hidden or removed, or the component switched off.
  Running Run(Routine routine);
  void StopRoutines();
  // Removes this component alone, at the end of the frame.
  void Destroy();
  bool IsDoomed() const;

  // --- life: all data fields are set when `created` runs. `started` comes once, before the first step of any kind.
  virtual void created() {}
  virtual void enabled() {}
  virtual void started() {}
  virtual void disabled() {}
  virtual void destroyed() {}

  // --- steps
  virtual void physicsStep() {}  // every 0.02 s, before the world moves
  virtual void frame() {}
  virtual void lateFrame() {}  // when every `frame` has run
  virtual void drawGui() {}    // after drawing, for developers' windows

  // --- told by other parts of the engine
  virtual void touchBegan(const Touch&) {}
  virtual void touching(const Touch&) {}  // every physics step while it lasts, resting bodies too
  virtual void touchEnded(const Touch&) {}
  virtual void pointerEntered() {}
  virtual void pointerLeft() {}
  virtual void pointerPressed(const PointerPress&) {}
  virtual void pointerDragged(const PointerPress&) {}
  virtual void pointerReleased(const PointerPress&) {}
  virtual void pointerClicked(const PointerPress&) {}
  virtual void seen() {}    // a sprite of this object came into the main camera's view
  virtual void unseen() {}  // ... and left it
  virtual void childrenChanged() {}
  virtual void appPaused(bool) {}
  virtual void appQuitting() {}

  // Components of a size lie side by side, so that a pass walks through memory and not all over it.
  static void* operator new(size_t size);
  static void operator delete(void* memory, size_t size);

 protected:
  Component() = default;

 private:
  friend class World;
  friend class Object;
  friend class PhysicsWorld;
  friend class Scheduler;

  Object* object_ = nullptr;
  ClassTable* class_ = nullptr;
  uint64_t serial_ = 0;
  bool enabled_ = true;
  bool created_ = false, running_ = false, started_ = false, doomed_ = false;
  bool ended_ = false;        // its last calls have begun: nothing wakes it again
  bool hasRoutines_ = false;  // may have some, at least
  uint8_t listed_ = 0;        // the passes whose lists hold it
};
