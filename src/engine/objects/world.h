#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/objects/component.h"

// All living objects, the lists that searches and passes walk, and the rules of life: when `created`, `enabled`,
// `started`, the steps, `disabled` and `destroyed` run. Only the engine itself uses it.
class World {
 public:
  static World& Get();

  // --- making; the tree is whole before anything in it runs
  std::unique_ptr<Object> Build(std::string name, bool isTemplate);
  std::unique_ptr<Object> CopyTree(const Object& original, bool isTemplate);
  Object* Attach(std::unique_ptr<Object> object, Object* parent);  // wakes it when its parent is active
  void AttachMany(std::vector<std::unique_ptr<Object>> roots);     // a scene: every `created`, then every `enabled`
  std::unique_ptr<Object> Detach(Object& object);
  Component* AddComponent(Object& object, ClassTable& table);  // runs its first steps when the object is active

  // --- templates and data
  Component* ComponentToFill(Object& object, ClassTable& table, int which);  // the which-th of its class, or a new one
  Component* PromiseComponent(Object& object, ClassTable& table);            // exists before its template is read
  void FillFrom(Object& object, const Object& original);  // a promised template, with what another has
  void TakeAway(Component& component);                    // before its object lives

  // --- switches
  void ActivityChanged(Object& top);
  void Refresh(Component& component);  // calls `enabled` or `disabled` when it is due
  void TagChanged(Object& object, int newTag);
  void NameChanged(Object& object, std::string newName);

  // --- the passes of a frame (time/frame.cpp)
  std::vector<Component*> RunStarts();  // of what is new; the answer is what that was
  void RunFirstSteps();                 // of what has come in this frame, so that it is first seen where it belongs
  void RunPass(Step step);
  void RunRemovals();
  void DestroyLater(Object& object, float seconds);
  void Doom(Object& object);
  void Doom(Component& component);

  // --- scenes
  void Unload(bool lastingToo);
  bool IsUnloading() const { return unloading_; }

  const std::vector<std::unique_ptr<Object>>& Roots() const { return roots_; }
  const std::vector<Object*>& Tagged(int tag) const;
  const std::vector<Object*>& Named(const std::string& name) const;

 private:
  struct Pass {
    std::vector<Component*> running, joining;
    bool stale = false;
  };
  struct Delayed {
    Ref<Object> object;
    double at;
  };
  Component& newComponent(Object& object, ClassTable& table);
  void copyInto(Object& into, const Object& original, Adoption& adoption);
  static void adoptAll(Object& copy, const Adoption& adoption);
  void joinPasses(Component& component);
  void prepare(Pass& pass);
  void dropIdle();
  static void tellChildrenChanged(Object& parent);
  void wake(const std::vector<Object*>& tops);
  void end(const std::vector<Object*>& tops);
  bool endLives(const std::vector<Object*>& tops);
  void endLife(Component& component);
  void removeComponents();
  template <class T>
  static bool isOlder(const T* a, const T* b);
  template <class T>
  static void setListed(std::vector<T*>& list, T* thing, bool on);  // in a list that goes by age
  void setTagged(Object& object, bool on);
  void setNamed(Object& object, bool on);
  static bool runsEarlier(const Component* a, const Component* b);
  static void list(std::vector<Component*>& into, Object& object);

  std::vector<std::unique_ptr<Object>> roots_;
  Pass passes_[static_cast<int>(Step::kCount)];
  std::vector<Component*> starting_;
  std::vector<Object*> doomed_;
  std::vector<Component*> doomedComponents_;
  std::vector<Delayed> delayed_;
  std::vector<std::vector<Object*>> tagged_;
  std::unordered_map<std::string, std::vector<Object*>> named_;
  uint64_t serial_ = 0;
  bool unloading_ = false;
};
