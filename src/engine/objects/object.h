#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/vec.h"
#include "engine/objects/argument.h"
#include "engine/objects/ref.h"

class ClassTable;
class Component;
template <class T>
ClassTable& ClassOf();

inline constexpr int kGroundLayer = 8;

// A thing in the world, in the interface, or in a template: a name, a place, and the components that make it what it
// is. Objects form a tree; a place, a scale and a hidden switch reach everything below.
class Object final : public Referable {
 public:
  // A new, shown object in the running world. While a scene unloads nothing can be made: the answer is none.
  static Ref<Object> Make(std::string name, Ref<Object> parent = {});
  // A copy of a template or of a living object, with everything below it. `created` and `enabled` have run when this
  // returns, `started` comes later: fields can be set in between.
  static Ref<Object> Copy(Ref<Object> original, Ref<Object> parent = {});
  static Ref<Object> Copy(Ref<Object> original, Vec3 position, Ref<Object> parent = {});
  static Ref<Object> Copy(Ref<Object> original, Vec3 position, float rotation, Ref<Object> parent = {});

  const std::string& Name() const { return name_; }
  void SetName(std::string name);
  const std::string& Tag() const;
  bool HasTag(std::string_view tag) const { return Tag() == tag; }
  void SetTag(std::string_view tag);
  int Layer() const { return layer_; }
  void SetLayer(int layer);

  // Shown is the object's own switch; active means that all its ancestors are shown too.
  bool IsShown() const { return shown_; }
  bool IsActive() const { return active_; }
  void Show(bool on = true);
  void Hide() { Show(false); }

  // --- the tree
  Ref<Object> Parent() const { return parent_; }
  Ref<Object> Root();
  // Under a new parent (none: at the top) it keeps place, turn and size in the world...
  void SetParent(Ref<Object> parent);
  // ... or takes its present values as local ones.
  void SetParentLocally(Ref<Object> parent);
  int ChildCount() const { return static_cast<int>(children_.size()); }
  Ref<Object> Child(int index) const;              // none out of range
  Ref<Object> Child(std::string_view name) const;  // a direct child; "Body/Head" goes down
  std::vector<Ref<Object>> Children() const;       // safe to walk while children come and go
  int SiblingIndex() const;
  void SetSiblingIndex(int index);  // beyond the end: the last
  void ToFront() { SetSiblingIndex(1 << 30); }
  void ToBack() { SetSiblingIndex(0); }
  bool IsBelow(Ref<Object> ancestor) const;  // or the same

  // --- components
  template <class T>
  Ref<T> Add() {
    return Ref<T>(static_cast<T*>(add(ClassOf<T>())));
  }
  template <class T>
  Ref<T> Get() const {  // the first of this class or of one derived from it
    return Ref<T>(static_cast<T*>(find(ClassOf<T>())));
  }
  template <class T>
  Ref<T> Need() {  // added when missing
    Ref<T> found = Get<T>();
    return found ? found : Add<T>();
  }
  template <class T>
  std::vector<Ref<T>> GetAll() const {
    return typed<T>(findAll(ClassOf<T>(), false));
  }
  template <class T>
  Ref<T> GetUpward() const {  // here, else on the nearest ancestor
    return Ref<T>(static_cast<T*>(findUpward(ClassOf<T>())));
  }
  template <class T>
  Ref<T> GetBelow() const {  // here, else on the first descendant, hidden ones too
    return Ref<T>(static_cast<T*>(findBelow(ClassOf<T>())));
  }
  template <class T>
  std::vector<Ref<T>> GetAllBelow() const {  // here and on all descendants, hidden ones too
    return typed<T>(findAll(ClassOf<T>(), true));
  }
  std::vector<Ref<Component>> Components() const;
  template <class F>
  void EachComponent(F call) const {  // without a list; none may come or go meanwhile
    for (const auto& c : components_) call(*c);
  }

  // --- messages: every component with a method of that name is called, at once; the answer is whether there was one
  bool Send(std::string_view method, const Argument& argument = {});
  bool SendUpward(std::string_view method, const Argument& argument = {});
  bool SendDown(std::string_view method, const Argument& argument = {});

  // --- place in the world; rotation in degrees, counter-clockwise. Setting a place moves the body with it.
  Vec3 Position() const;
  void SetPosition(Vec3 position);
  void SetPosition(Vec2 position) { SetPosition(Vec3(position, Position().z)); }
  float Rotation() const;
  void SetRotation(float degrees);
  Vec2 WorldScale() const;
  Vec3 LocalPosition() const { return position_; }
  void SetLocalPosition(Vec3 position);
  float LocalRotation() const { return rotation_; }
  void SetLocalRotation(float degrees);
  Vec3 Scale() const { return scale_; }
  void SetScale(Vec3 scale);
  void SetScale(float scale) { SetScale(Vec3(scale, scale, scale)); }
  Vec2 ToWorld(Vec2 local) const;  // a point of this object's own space
  Vec2 ToLocal(Vec2 world) const;
  Vec2 Up() const { return Vec2{0, 1}.Turned(Rotation()); }
  void SetUp(Vec2 direction) { SetRotation(direction.Angle() - 90); }

  // --- the end
  void Destroy();               // marks it; it is gone after this frame's removals
  void Destroy(float seconds);  // engine seconds; the earliest order counts
  void DestroyChildren();
  bool IsDoomed() const;  // this or an ancestor is marked
  bool IsTemplate() const { return template_; }
  // Survives scene loads, with everything below it. Only for objects at the top.
  void SetLasting(bool on = true) { lasting_ = on; }
  bool IsLasting() const;

  // 2D part of the place in the world: x' = a x + c y + tx, y' = b x + d y + ty. For drawing and physics.
  struct Matrix {
    float a = 1, b = 0, c = 0, d = 1, tx = 0, ty = 0;
    Vec2 Apply(Vec2 p) const { return {a * p.x + c * p.y + tx, b * p.x + d * p.y + ty}; }
    Vec2 ApplyDirection(Vec2 p) const { return {a * p.x + c * p.y, b * p.x + d * p.y}; }
    float Determinant() const { return a * d - b * c; }
    Matrix operator*(const Matrix& o) const;  // first o, then this
    Matrix Inverse() const;
    Box Around(const Box& box) const;  // the upright box around one that is turned, mirrored or stretched
  };
  const Matrix& WorldMatrix() const;
  float Depth() const { return Position().z; }
  // Grows whenever the place, turn or scale in the world may have changed.
  uint32_t PlaceVersion() const;

  ~Object() override;

 private:
  friend class World;
  friend class Component;
  friend class PhysicsWorld;
  explicit Object(std::string name, bool isTemplate);

  Component* add(ClassTable& table);
  Component* find(const ClassTable& table) const;
  Component* findUpward(const ClassTable& table) const;
  Component* findBelow(const ClassTable& table) const;
  std::vector<Component*> findAll(const ClassTable& table, bool below) const;
  template <class T>
  static std::vector<Ref<T>> typed(const std::vector<Component*>& found) {
    std::vector<Ref<T>> refs;
    refs.reserve(found.size());
    for (Component* c : found) refs.push_back(Ref<T>(static_cast<T*>(c)));
    return refs;
  }
  bool canMoveTo(const Ref<Object>& parent);
  void placeChanged();
  void tellPhysics();
  void updatePlace() const;

  static inline std::vector<Object*> moved_;  // for physics: what it watches and what moved since it last looked

  std::string name_;
  int tag_ = 0;
  int layer_ = 0;
  bool shown_ = true, active_ = false, template_ = false, lasting_ = false, doomed_ = false;
  bool ended_ = false;  // is being removed: nothing shows it again or takes it away
  bool watched_ = false, listedAsMoved_ = false;
  mutable bool placeKnown_ = false;
  uint64_t serial_ = 0;

  Vec3 position_, scale_{1, 1, 1};
  float rotation_ = 0;
  mutable Matrix world_;
  mutable float worldZ_ = 0, worldRotation_ = 0;
  mutable uint32_t placeVersion_ = 0;

  Object* parent_ = nullptr;
  std::vector<std::unique_ptr<Object>> children_;
  std::vector<std::unique_ptr<Component>> components_;
};

// Shows or hides where there is something to show or hide: panels may lack any of their parts.
inline void Show(const Ref<Object>& object, bool on = true) {
  if (object) object->Show(on);
}
inline void ShowAll(const std::vector<Ref<Object>>& objects, bool on = true) {
  for (const Ref<Object>& object : objects) Show(object, on);
}
inline bool IsShown(const Ref<Object>& object) { return object && object->IsShown(); }
