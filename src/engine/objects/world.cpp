#include "engine/objects/world.h"

#include <algorithm>

#include "engine/time/clock.h"
#include "engine/time/scheduler.h"

static constexpr uint8_t kStarting = 0x80;  // in Component::listed_: waits for `started`
static constexpr uint8_t kPromised = 0x40;  // made for a reference, before its template was read

// --- lists in the order of age

template <class T>
bool World::isOlder(const T* a, const T* b) {
  return a->serial_ < b->serial_;
}

template <class T>
void World::setListed(std::vector<T*>& list, T* thing, bool on) {
  if (on && (list.empty() || isOlder(list.back(), thing))) return list.push_back(thing);
  auto at = std::ranges::lower_bound(list, thing, isOlder<T>);
  const bool isThere = at != list.end() && *at == thing;
  if (on && !isThere) list.insert(at, thing);
  if (!on && isThere) list.erase(at);
}

void World::setTagged(Object& o, bool on) {
  if (!o.tag_) return;
  const size_t tag = static_cast<size_t>(o.tag_);
  if (tagged_.size() <= tag) tagged_.resize(tag + 1);
  setListed(tagged_[tag], &o, on);
}
void World::setNamed(Object& o, bool on) { setListed(named_[o.name_], &o, on); }

World& World::Get() {
  static World* world = new World;  // outlives everything that may still ask for it
  return *world;
}

void World::list(std::vector<Component*>& into, Object& object) {
  for (const auto& c : object.components_) into.push_back(c.get());
  for (const auto& child : object.children_) list(into, *child);
}

// --- making

std::unique_ptr<Object> World::Build(std::string name, bool isTemplate) {
  std::unique_ptr<Object> object(new Object(std::move(name), isTemplate));
  object->serial_ = ++serial_;
  return object;
}

// One that was promised to a reference is taken first: it keeps its identity and gets its place among the others now.
Component& World::newComponent(Object& object, ClassTable& table) {
  auto& all = object.components_;
  auto promised =
      std::ranges::find_if(all, [&](const auto& c) { return c->listed_ & kPromised && c->class_ == &table; });
  if (promised != all.end()) {
    std::rotate(promised, promised + 1, all.end());
    all.back()->listed_ = 0;
    return *all.back();
  }
  all.push_back(std::unique_ptr<Component>(table.make_()));
  Component& c = *all.back();
  c.object_ = &object;
  c.class_ = &table;
  c.serial_ = ++serial_;
  return c;
}

std::unique_ptr<Object> World::CopyTree(const Object& original, bool isTemplate) {
  std::unique_ptr<Object> copy = Build(original.name_, isTemplate);
  Adoption adoption;
  copyInto(*copy, original, adoption);
  adoptAll(*copy, adoption);
  return copy;
}

void World::FillFrom(Object& object, const Object& original) {
  Adoption adoption;
  copyInto(object, original, adoption);
  adoptAll(object, adoption);
}

void World::copyInto(Object& into, const Object& original, Adoption& adoption) {
  into.name_ = original.name_;
  into.tag_ = original.tag_;
  into.layer_ = original.layer_;
  into.shown_ = original.shown_;
  into.lasting_ = original.lasting_;
  into.position_ = original.position_;
  into.rotation_ = original.rotation_;
  into.scale_ = original.scale_;
  adoption.copies[&original] = &into;
  for (const auto& c : original.components_) {
    Component& copy = newComponent(into, *c->class_);
    copy.enabled_ = c->enabled_;
    for (const FieldEntry* field : c->class_->AllFields()) field->kind->copy(field->In(&copy), field->In(c.get()));
    adoption.copies[c.get()] = &copy;
  }
  for (const auto& child : original.children_) {
    std::unique_ptr<Object> copy = Build(child->name_, into.template_);
    copy->parent_ = &into;
    copyInto(*copy, *child, adoption);
    into.children_.push_back(std::move(copy));
  }
}

void World::adoptAll(Object& copy, const Adoption& adoption) {
  std::vector<Component*> components;
  list(components, copy);
  for (Component* c : components)
    for (const FieldEntry* field : c->class_->AllFields())
      if (field->kind->adopt) field->kind->adopt(field->In(c), adoption);
}

Component* World::ComponentToFill(Object& object, ClassTable& table, int which) {
  for (const auto& c : object.components_)
    if (c->class_ == &table && !(c->listed_ & kPromised) && --which == 0) return c.get();
  return table.make_ ? &newComponent(object, table) : nullptr;
}
Component* World::PromiseComponent(Object& object, ClassTable& table) {
  if (!table.make_) return nullptr;
  Component& c = newComponent(object, table);
  c.listed_ = kPromised;
  return &c;
}
void World::TakeAway(Component& component) {
  std::erase_if(component.object_->components_, [&](const auto& c) { return c.get() == &component; });
}

Object* World::Attach(std::unique_ptr<Object> object, Object* parent) {
  Object* o = object.get();
  o->parent_ = parent;
  (parent ? parent->children_ : roots_).push_back(std::move(object));
  o->placeChanged();
  ActivityChanged(*o);
  if (parent) tellChildrenChanged(*parent);
  return o;
}

void World::AttachMany(std::vector<std::unique_ptr<Object>> roots) {
  std::vector<Object*> tops;
  for (auto& root : roots) {
    tops.push_back(root.get());
    roots_.push_back(std::move(root));
  }
  wake(tops);
}

std::unique_ptr<Object> World::Detach(Object& object) {
  auto& from = object.parent_ ? object.parent_->children_ : roots_;
  auto at = std::ranges::find_if(from, [&](const auto& o) { return o.get() == &object; });
  std::unique_ptr<Object> taken = std::move(*at);
  from.erase(at);
  Object* parent = object.parent_;
  object.parent_ = nullptr;
  if (parent && !unloading_) tellChildrenChanged(*parent);
  return taken;
}

void World::tellChildrenChanged(Object& parent) {
  if (!parent.active_) return;
  for (size_t i = 0; i < parent.components_.size(); ++i) parent.components_[i]->childrenChanged();
}

Component* World::AddComponent(Object& object, ClassTable& table) {
  if (!table.make_) {
    Log::Error("A component of class ", table.name.empty() ? "?" : table.name, " can't be made");
    return nullptr;
  }
  Component* c = &newComponent(object, table);
  if (object.active_) {
    c->created_ = true;
    c->created();
    Refresh(*c);
  }
  return c;
}

// --- switches

void World::ActivityChanged(Object& top) { wake({&top}); }

// Brings switches and steps together for whole trees: first what is active is settled, then `created` of all that wakes
// for the first time, then `enabled` or `disabled`. Each of these may show and hide again, so each asks anew.
void World::wake(const std::vector<Object*>& tops) {
  std::vector<Component*> changed;
  auto settle = [&](auto& self, Object& o, bool above) -> void {
    bool active = above && o.shown_ && !o.template_ && !o.ended_;
    if (active == o.active_) return;
    o.active_ = active;
    setTagged(o, active);
    setNamed(o, active);
    for (const auto& c : o.components_) changed.push_back(c.get());
    for (const auto& child : o.children_) self(self, *child, active);
  };
  for (Object* top : tops) settle(settle, *top, !top->parent_ || top->parent_->active_);
  for (Component* c : changed) {
    if (c->created_ || c->ended_ || !c->object_->active_) continue;
    c->created_ = true;
    c->created();
  }
  for (Component* c : changed) Refresh(*c);
}

void World::Refresh(Component& c) {
  bool runs = c.created_ && !c.ended_ && c.enabled_ && c.object_->active_;
  if (runs == c.running_) {
    if (!runs) Scheduler::Get().StopAllOf(c);  // some may have begun in `created` already
    return;
  }
  c.running_ = runs;
  for (ClassTable* table = c.class_; table; table = table->base_) setListed(table->live_, &c, runs);
  if (runs) {
    if (c.started_)
      joinPasses(c);
    else if (!(c.listed_ & kStarting)) {
      c.listed_ |= kStarting;
      starting_.push_back(&c);
    }
    c.enabled();
  } else {
    for (Pass& pass : passes_) pass.stale = true;
    Scheduler::Get().StopAllOf(c);
    c.disabled();
  }
}

void World::TagChanged(Object& o, int newTag) {
  if (o.active_) setTagged(o, false);
  o.tag_ = newTag;
  if (o.active_) setTagged(o, true);
}

void World::NameChanged(Object& o, std::string newName) {
  if (o.active_) setNamed(o, false);
  o.name_ = std::move(newName);
  if (o.active_) setNamed(o, true);
}

const std::vector<Object*>& World::Tagged(int tag) const {
  static const std::vector<Object*> none;
  return tag > 0 && static_cast<size_t>(tag) < tagged_.size() ? tagged_[static_cast<size_t>(tag)] : none;
}
const std::vector<Object*>& World::Named(const std::string& name) const {
  static const std::vector<Object*> none;
  auto found = named_.find(name);
  return found == named_.end() ? none : found->second;
}

// --- passes

bool World::runsEarlier(const Component* a, const Component* b) {
  int x = a->Class().Order(), y = b->Class().Order();
  return x != y ? x < y : isOlder(a, b);
}

void World::joinPasses(Component& c) {
  for (int step = 0; step < static_cast<int>(Step::kCount); ++step) {
    uint8_t bit = static_cast<uint8_t>(1 << step);
    if (!c.class_->Overrides(static_cast<Step>(step)) || (c.listed_ & bit)) continue;
    c.listed_ |= bit;
    passes_[step].joining.push_back(&c);
  }
}

std::vector<Component*> World::RunStarts() {
  std::vector<Component*> started;
  // A `started` may make new things; they start in the same go, before any step.
  while (!starting_.empty()) {
    std::vector<Component*> now;
    now.swap(starting_);
    std::ranges::sort(now, runsEarlier);
    for (Component* c : now) {
      c->listed_ &= static_cast<uint8_t>(~kStarting);
      if (!c->running_ || c->started_) continue;
      c->started_ = true;
      joinPasses(*c);
      c->started();
      started.push_back(c);
    }
  }
  return started;
}

void World::RunFirstSteps() {
  constexpr int kRounds = 3;  // what is new may bring more; where that never ends, the rest comes a frame later
  for (int round = 0; round < kRounds && !starting_.empty(); ++round) {
    std::vector<Component*> started = RunStarts();
    std::ranges::sort(started, runsEarlier);
    for (Component* c : started)
      if (c->running_ && c->class_->Overrides(Step::Frame)) c->frame();
    for (Component* c : started)
      if (c->running_ && c->class_->Overrides(Step::LateFrame)) c->lateFrame();
    RunRemovals();
  }
}

void World::prepare(Pass& pass) {
  if (pass.stale) dropIdle();
  if (pass.joining.empty()) return;
  std::ranges::sort(pass.joining, runsEarlier);
  size_t old = pass.running.size();
  pass.running.insert(pass.running.end(), pass.joining.begin(), pass.joining.end());
  pass.joining.clear();
  if (old && runsEarlier(pass.running[old], pass.running[old - 1]))
    std::inplace_merge(pass.running.begin(), pass.running.begin() + static_cast<ptrdiff_t>(old), pass.running.end(),
                       runsEarlier);
}

void World::RunPass(Step step) {
  Pass& pass = passes_[static_cast<int>(step)];
  prepare(pass);
  auto run = [&](auto call) {
    for (Component* c : pass.running)  // nothing joins or leaves this list while it is walked
      if (c->running_) call(c);
  };
  switch (step) {
    case Step::PhysicsStep:
      return run([](Component* c) { c->physicsStep(); });
    case Step::Frame:
      return run([](Component* c) { c->frame(); });
    case Step::LateFrame:
      return run([](Component* c) { c->lateFrame(); });
    case Step::DrawGui:
      return run([](Component* c) { c->drawGui(); });
    default:
      return;
  }
}

// --- the end

void World::Doom(Object& object) {
  if (object.doomed_ || object.template_) return;
  object.doomed_ = true;
  doomed_.push_back(&object);
}
void World::Doom(Component& component) {
  if (component.doomed_ || component.object_->template_) return;
  component.doomed_ = true;
  doomedComponents_.push_back(&component);
}
void World::DestroyLater(Object& object, float seconds) {
  if (!object.template_) delayed_.push_back({object, Clock::Now() + seconds});
}

void World::RunRemovals() {
  for (size_t i = 0; i < delayed_.size(); ++i)
    if (delayed_[i].object && Clock::Now() >= delayed_[i].at - 1e-6) delayed_[i].object->Destroy();
  std::erase_if(delayed_, [](const Delayed& d) { return !d.object || d.object->doomed_; });
  removeComponents();
  // What is removed may order further removals.
  while (!doomed_.empty()) {
    std::vector<Object*> now, tops;
    now.swap(doomed_);
    std::vector<Ref<Object>> inner;  // they go with their ancestor, unless it lets go of them in its last moment
    for (Object* o : now)
      if (o->parent_ && o->parent_->IsDoomed())
        inner.push_back(*o);
      else
        tops.push_back(o);
    end(tops);
    for (const Ref<Object>& o : inner)
      if (o) doomed_.push_back(o.get());
  }
  removeComponents();
}

// All of it goes through `disabled` and `destroyed` before anything is freed. Both may take children out of the tree,
// which then live on.
void World::end(const std::vector<Object*>& tops) {
  for (Object* top : tops) {
    top->ended_ = true;
    ActivityChanged(*top);
  }
  while (endLives(tops)) {
  }
  dropIdle();
  for (Object* top : tops) {
    std::erase_if(doomedComponents_, [&](Component* c) { return c->object_->IsBelow(*top); });
    std::erase_if(doomed_, [&](Object* o) { return o->IsBelow(*top); });
  }
  std::vector<std::unique_ptr<Object>> gone;  // one may have come to lie below another
  for (Object* top : tops) gone.push_back(Detach(*top));
}

// The last calls of everything below; the answer is whether there were any, for they may bring in others.
bool World::endLives(const std::vector<Object*>& tops) {
  bool any = false;
  for (Object* top : tops) {
    std::vector<Component*> all;
    list(all, *top);
    for (Component* c : all) {
      if (!c->created_ || !c->object_->IsBelow(*top)) continue;
      any = true;
      c->object_->ended_ = true;
      endLife(*c);
    }
  }
  return any;
}

void World::endLife(Component& c) {
  c.ended_ = true;
  Refresh(c);
  if (!c.created_) return;
  c.created_ = false;
  c.destroyed();
}

// Takes everything that doesn't run out of the lists of the passes. What is shown again joins anew.
void World::dropIdle() {
  auto drop = [](std::vector<Component*>& from, uint8_t bit) {
    std::erase_if(from, [&](Component* c) {
      if (c->running_) return false;
      c->listed_ &= static_cast<uint8_t>(~bit);
      return true;
    });
  };
  drop(starting_, kStarting);
  for (int step = 0; step < static_cast<int>(Step::kCount); ++step) {
    drop(passes_[step].running, static_cast<uint8_t>(1 << step));
    drop(passes_[step].joining, static_cast<uint8_t>(1 << step));
    passes_[step].stale = false;
  }
}

void World::removeComponents() {
  while (!doomedComponents_.empty()) {
    std::vector<Component*> now;
    now.swap(doomedComponents_);
    for (Component* c : now) endLife(*c);
    dropIdle();
    for (Component* c : now) std::erase_if(c->object_->components_, [&](const auto& p) { return p.get() == c; });
  }
}

void World::Unload(bool lastingToo) {
  unloading_ = true;
  auto leaving = [&] {
    std::vector<Object*> tops;
    for (const auto& root : roots_)
      if (lastingToo || !root->lasting_) tops.push_back(root.get());
    return tops;
  };
  // Every `disabled` finds all objects still there, with their own switches.
  std::vector<Component*> all;
  for (Object* top : leaving()) list(all, *top);
  for (Component* c : all) {
    c->ended_ = true;
    Refresh(*c);
  }
  while (endLives(leaving())) {
  }
  dropIdle();
  for (Object* top : leaving()) {
    auto forget = [&](auto& self, Object& o) -> void {
      if (o.active_) {
        setTagged(o, false);
        setNamed(o, false);
        o.active_ = false;
      }
      for (const auto& child : o.children_) self(self, *child);
    };
    forget(forget, *top);
  }
  auto below = [&](const Object* o) {
    while (o->parent_) o = o->parent_;
    return lastingToo || !o->lasting_;
  };
  std::erase_if(doomed_, below);
  std::erase_if(doomedComponents_, [&](Component* c) { return below(c->object_); });
  std::erase_if(roots_, [&](const auto& root) { return lastingToo || !root->lasting_; });
  unloading_ = false;
}
