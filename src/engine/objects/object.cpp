#include "engine/objects/object.h"

#include <algorithm>

#include "engine/objects/interned.h"
#include "engine/objects/world.h"

Object::Object(std::string name, bool isTemplate) : name_(std::move(name)), template_(isTemplate) {}
Object::~Object() = default;

Ref<Object> Object::Make(std::string name, Ref<Object> parent) {
  World& world = World::Get();
  if (world.IsUnloading()) return {};
  bool inTemplate = parent && parent->IsTemplate();
  return world.Attach(world.Build(std::move(name), inTemplate), parent.get());
}

static Ref<Object> Place(const Ref<Object>& original, const Ref<Object>& parent, auto&& place) {
  World& world = World::Get();
  if (!original || world.IsUnloading()) return {};
  std::unique_ptr<Object> copy = world.CopyTree(*original, parent && parent->IsTemplate());
  place(*copy);
  return world.Attach(std::move(copy), parent.get());
}

Ref<Object> Object::Copy(Ref<Object> original, Ref<Object> parent) {
  return Place(original, parent, [](Object&) {});
}

// The parent isn't known to the copy yet, so places in the world are worked out here.
static void setPlaceBelow(Object& copy, const Ref<Object>& parent, Vec3 position) {
  if (parent) {
    Vec2 local = parent->ToLocal(position.xy());
    position = Vec3(local, position.z - parent->Position().z);
  }
  copy.SetLocalPosition(position);
}

Ref<Object> Object::Copy(Ref<Object> original, Vec3 position, Ref<Object> parent) {
  return Place(original, parent, [&](Object& copy) { setPlaceBelow(copy, parent, position); });
}

Ref<Object> Object::Copy(Ref<Object> original, Vec3 position, float rotation, Ref<Object> parent) {
  return Place(original, parent, [&](Object& copy) {
    setPlaceBelow(copy, parent, position);
    copy.SetLocalRotation(parent ? rotation - parent->Rotation() : rotation);
  });
}

void Object::SetName(std::string name) {
  if (name != name_) World::Get().NameChanged(*this, std::move(name));
}
const std::string& Object::Tag() const { return TagNames().Text(tag_); }
void Object::SetTag(std::string_view tag) {
  if (int number = TagNames().Number(tag); number != tag_) World::Get().TagChanged(*this, number);
}
void Object::SetLayer(int layer) {
  if (layer != layer_) {
    layer_ = layer;
    tellPhysics();
  }
}

void Object::Show(bool on) {
  if (on == shown_) return;
  shown_ = on;
  World::Get().ActivityChanged(*this);
}

// --- the tree

Ref<Object> Object::Root() {
  Object* root = this;
  while (root->parent_) root = root->parent_;
  return *root;
}

bool Object::canMoveTo(const Ref<Object>& parent) {
  return parent != Ref<Object>(parent_) && !(parent && parent->IsBelow(*this)) && !ended_;
}

void Object::SetParent(Ref<Object> parent) {
  if (!canMoveTo(parent)) return;
  Vec3 position = Position();
  float rotation = Rotation();
  Vec2 scale = WorldScale();
  SetParentLocally(parent);
  if (parent) {
    Vec2 above = parent->WorldScale();
    setPlaceBelow(*this, parent, position);
    rotation_ = above.x * above.y < 0 ? parent->Rotation() - rotation : rotation - parent->Rotation();
    scale_.x = above.x != 0 ? scale.x / above.x : scale.x;
    scale_.y = above.y != 0 ? scale.y / above.y : scale.y;
  } else {
    position_ = position;
    rotation_ = rotation;
    scale_.x = scale.x;
    scale_.y = scale.y;
  }
  placeChanged();
}

void Object::SetParentLocally(Ref<Object> parent) {
  if (!canMoveTo(parent)) return;
  World& world = World::Get();
  world.Attach(world.Detach(*this), parent.get());
}

Ref<Object> Object::Child(int index) const {
  if (index < 0 || index >= ChildCount()) return {};
  return *children_[static_cast<size_t>(index)];
}

Ref<Object> Object::Child(std::string_view name) const {
  size_t slash = name.find('/');
  std::string_view first = name.substr(0, slash);
  for (const auto& child : children_) {
    if (child->name_ != first) continue;
    if (slash == name.npos) return *child;
    if (Ref<Object> found = child->Child(name.substr(slash + 1))) return found;
  }
  return {};
}

std::vector<Ref<Object>> Object::Children() const {
  std::vector<Ref<Object>> refs;
  refs.reserve(children_.size());
  for (const auto& child : children_) refs.push_back(*child);
  return refs;
}

int Object::SiblingIndex() const {
  const auto& all = parent_ ? parent_->children_ : World::Get().Roots();
  auto found = std::ranges::find_if(all, [&](const auto& o) { return o.get() == this; });
  return static_cast<int>(found - all.begin());
}

void Object::SetSiblingIndex(int index) {
  if (!parent_) return;  // nothing depends on the order at the top
  auto& all = parent_->children_;
  int from = SiblingIndex();
  int to = std::clamp(index, 0, static_cast<int>(all.size()) - 1);
  if (from == to) return;
  if (from < to)
    std::rotate(all.begin() + from, all.begin() + from + 1, all.begin() + to + 1);
  else
    std::rotate(all.begin() + to, all.begin() + from, all.begin() + from + 1);
}

bool Object::IsBelow(Ref<Object> ancestor) const {
  for (const Object* o = this; o; o = o->parent_)
    if (o == ancestor.get()) return true;
  return false;
}

// --- components

Component* Object::add(ClassTable& table) { return World::Get().AddComponent(*this, table); }

Component* Object::find(const ClassTable& table) const {
  for (const auto& c : components_)
    if (c->class_->Is(table)) return c.get();
  return nullptr;
}
Component* Object::findUpward(const ClassTable& table) const {
  for (const Object* o = this; o; o = o->parent_)
    if (Component* found = o->find(table)) return found;
  return nullptr;
}
Component* Object::findBelow(const ClassTable& table) const {
  if (Component* found = find(table)) return found;
  for (const auto& child : children_)
    if (Component* found = child->findBelow(table)) return found;
  return nullptr;
}
std::vector<Component*> Object::findAll(const ClassTable& table, bool below) const {
  std::vector<Component*> found;
  auto collect = [&](auto& self, const Object& o) -> void {
    for (const auto& c : o.components_)
      if (c->class_->Is(table)) found.push_back(c.get());
    if (below)
      for (const auto& child : o.children_) self(self, *child);
  };
  collect(collect, *this);
  return found;
}
std::vector<Ref<Component>> Object::Components() const {
  std::vector<Ref<Component>> refs;
  for (const auto& c : components_) refs.push_back(*c);
  return refs;
}

// --- messages

static bool sendTo(auto& components, int method, const Argument& argument) {
  bool received = false;
  // Receivers may add components; those made by this message don't hear it.
  for (size_t i = 0, count = components.size(); i < count && i < components.size(); ++i) {
    Component& c = *components[i];
    received |= c.Class().CallNumbered(c, method, argument);
  }
  return received;
}

bool Object::Send(std::string_view method, const Argument& argument) {
  int number = MethodNames().Find(method);
  return number >= 0 && sendTo(components_, number, argument);
}

bool Object::SendUpward(std::string_view method, const Argument& argument) {
  int number = MethodNames().Find(method);
  if (number < 0) return false;  // no class has such a method
  bool received = false;
  // The next parent is read only when this level has been served: a rider thrown off by the message is no longer below
  // its mount.
  for (Object* o = this; o; o = o->parent_) received |= sendTo(o->components_, number, argument);
  return received;
}

bool Object::SendDown(std::string_view method, const Argument& argument) {
  bool received = Send(method, argument);
  for (const Ref<Object>& child : Children())
    if (child) received |= child->SendDown(method, argument);
  return received;
}

// --- place

Object::Matrix Object::Matrix::operator*(const Matrix& o) const {
  return {a * o.a + c * o.b, b * o.a + d * o.b,        a * o.c + c * o.d,
          b * o.c + d * o.d, a * o.tx + c * o.ty + tx, b * o.tx + d * o.ty + ty};
}
Object::Matrix Object::Matrix::Inverse() const {
  float det = Determinant();
  if (std::abs(det) < 1e-12f) return {0, 0, 0, 0, 0, 0};  // flattened: every point lies at the origin
  Matrix m{d / det, -b / det, -c / det, a / det, 0, 0};
  m.tx = -(m.a * tx + m.c * ty);
  m.ty = -(m.b * tx + m.d * ty);
  return m;
}

Box Object::Matrix::Around(const Box& box) const {
  const Vec2 max = box.Max();
  Vec2 low = Apply(box.min), high = low;
  for (Vec2 corner : {max, Vec2{box.min.x, max.y}, Vec2{max.x, box.min.y}}) Widen(low, high, Apply(corner));
  return {low, high - low};
}

void Object::tellPhysics() {
  if (!watched_ || listedAsMoved_) return;
  listedAsMoved_ = true;
  moved_.push_back(this);
}

void Object::placeChanged() {
  ++placeVersion_;
  placeKnown_ = false;
  tellPhysics();
  for (const auto& child : children_) child->placeChanged();
}

void Object::updatePlace() const {
  if (placeKnown_) return;
  float radians = rotation_ * kRadians, cos = std::cos(radians), sin = std::sin(radians);
  Matrix local{cos * scale_.x, sin * scale_.x, -sin * scale_.y, cos * scale_.y, position_.x, position_.y};
  if (parent_) {
    parent_->updatePlace();
    world_ = parent_->world_ * local;
    worldZ_ = parent_->worldZ_ + position_.z;
    bool mirrored = parent_->world_.Determinant() < 0;
    worldRotation_ = parent_->worldRotation_ + (mirrored ? -rotation_ : rotation_);
  } else {
    world_ = local;
    worldZ_ = position_.z;
    worldRotation_ = rotation_;
  }
  placeKnown_ = true;
}

const Object::Matrix& Object::WorldMatrix() const {
  updatePlace();
  return world_;
}
uint32_t Object::PlaceVersion() const { return placeVersion_; }
Vec3 Object::Position() const {
  updatePlace();
  return {world_.tx, world_.ty, worldZ_};
}
void Object::SetPosition(Vec3 position) {
  if (parent_) position = Vec3(parent_->ToLocal(position.xy()), position.z - parent_->Position().z);
  SetLocalPosition(position);
}
void Object::SetLocalPosition(Vec3 position) {
  if (position == position_) return;
  position_ = position;
  placeChanged();
}
float Object::Rotation() const {
  updatePlace();
  return worldRotation_;
}
void Object::SetRotation(float degrees) {
  if (!parent_) return SetLocalRotation(degrees);
  float above = parent_->Rotation();
  SetLocalRotation(parent_->world_.Determinant() < 0 ? above - degrees : degrees - above);
}
void Object::SetLocalRotation(float degrees) {
  if (degrees == rotation_) return;
  rotation_ = degrees;
  placeChanged();
}
void Object::SetScale(Vec3 scale) {
  if (scale == scale_) return;
  scale_ = scale;
  placeChanged();
}
Vec2 Object::WorldScale() const {
  Vec2 scale{scale_.x, scale_.y};
  for (const Object* o = parent_; o; o = o->parent_) scale = scale * Vec2{o->scale_.x, o->scale_.y};
  return scale;
}
Vec2 Object::ToWorld(Vec2 local) const { return WorldMatrix().Apply(local); }
Vec2 Object::ToLocal(Vec2 world) const { return WorldMatrix().Inverse().Apply(world); }

// --- the end

void Object::Destroy() { World::Get().Doom(*this); }
void Object::Destroy(float seconds) { World::Get().DestroyLater(*this, seconds); }
void Object::DestroyChildren() {
  for (const auto& child : children_) child->Destroy();
}
bool Object::IsDoomed() const {
  for (const Object* o = this; o; o = o->parent_)
    if (o->doomed_) return true;
  return false;
}
bool Object::IsLasting() const {
  const Object* root = this;
  while (root->parent_) root = root->parent_;
  return root->lasting_;
}
