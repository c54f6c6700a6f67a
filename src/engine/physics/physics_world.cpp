#include "engine/physics/physics_world.h"

#include <algorithm>

#include "engine/time/clock.h"
#include "engine/time/engine_part.h"

static std::unique_ptr<PhysicsWorld>& Only() {
  static std::unique_ptr<PhysicsWorld> world;
  return world;
}
PhysicsWorld& PhysicsWorld::Get() {
  if (!Only()) Only() = std::make_unique<PhysicsWorld>();
  return *Only();
}
void PhysicsWorld::Close() { Only().reset(); }

PhysicsWorld::PhysicsWorld() : box_(b2Vec2(0, -9.81f)) {
  std::ranges::fill(meets_, ~0u);
  box_.SetContactFilter(this);
  box_.SetContactListener(&touches_);
  box_.SetDestructionListener(this);
}

// --- one step

void PhysicsWorld::Step() {
  for (Component* c : ClassOf<Collider>().Live()) compareFields(static_cast<Collider&>(*c));
  for (Component* c : ClassOf<Body>().Live()) applyFields(*static_cast<Body*>(c)->solid_);
  Settle();
  for (Component* c : ClassOf<WheelJoint>().Live()) hang(static_cast<WheelJoint&>(*c));
  startMoves();
  box_.Step(Clock::kPhysicsStep, 8, 3);
  writeBack();
  endMoves();
  noteMotion();
  touches_.Compare(stirred_);
}

void PhysicsWorld::Settle() {
  for (size_t i = 0; i < Object::moved_.size(); ++i) {
    Object& object = *Object::moved_[i];
    object.listedAsMoved_ = false;
    follow(object);
  }
  Object::moved_.clear();
  for (size_t i = 0; i < waiting_.size(); ++i) build(*waiting_[i]);
  waiting_.clear();
}

void PhysicsWorld::follow(Object& moved) {
  for (const auto& c : moved.components_) {
    if (!c->running_) continue;
    if (c->class_->Is(ClassOf<Body>())) placeSolid(*static_cast<Body&>(*c).solid_);
    if (c->class_->Is(ClassOf<Collider>())) follow(static_cast<Collider&>(*c));
  }
}

static bool isSameForm(const Object::Matrix& a, const Object::Matrix& b, float farAway) {
  float turned = std::max({std::abs(a.a - b.a), std::abs(a.b - b.b), std::abs(a.c - b.c), std::abs(a.d - b.d)});
  float moved = std::max(std::abs(a.tx - b.tx), std::abs(a.ty - b.ty));
  return turned < 0.0005f && moved < 0.0005f + farAway * 1e-6f;  // far from the middle of the world floats are coarse
}

void PhysicsWorld::follow(Collider& collider) {
  BuiltCollider& built = *collider.built_;
  if (built.waiting) return;
  Solid* above = solidAbove(collider);
  if (above ? above != built.solid : built.solid->mover != nullptr) return rebuildLater(collider);
  if (!above) placeSolid(*built.solid);
  if (!isSameForm(toBody(collider, *built.solid), built.toBody, built.solid->place.Length()))
    return rebuildLater(collider);
  if (built.layer == collider.object().layer_) return;
  built.layer = collider.object().layer_;
  for (const auto& piece : built.pieces) piece->fixture->Refilter();
  stir(*built.solid);
}

// The place that the game gave the object, with the speed that the body has.
void PhysicsWorld::placeSolid(Solid& solid) {
  Vec2 place = solid.object->Position().xy();
  float turn = solid.object->Rotation();
  if ((place == solid.place && turn == solid.turn) || !IsSound(place) || !std::isfinite(turn)) return;
  if (solid.StandsStill() && !solid.wasMoved) {
    solid.wasMoved = true;
    setType(solid);
  }
  solid.body->SetTransform(ToB2(place), turn == solid.turn ? solid.body->GetAngle() : turn * kRadians);
  solid.body->SetAwake(true);
  solid.place = place;
  solid.turn = turn;
  solid.angle = solid.body->GetAngle();
  stir(solid);
}

void PhysicsWorld::stir(Solid& solid) {
  if (solid.StandsStill()) ++groundChanges_;
  if (solid.stirred) return;
  solid.stirred = true;
  stirred_.push_back(&solid);
}

// --- what physics moved

void PhysicsWorld::MoveTo(Solid& solid, Vec2 target) {
  solid.target = target;
  if (!solid.hasTarget) moving_.push_back(&solid);
  solid.hasTarget = true;
}

void PhysicsWorld::startMoves() {
  for (Solid* solid : moving_) {
    Vec2 way = solid->target - solid->place;
    if (way.Length() > 0.95f * b2_maxTranslation) {  // farther than a body can go in one step
      solid->object->SetPosition(solid->target);
      solid->hasTarget = false;
      continue;
    }
    Vec2 velocity = way / Clock::kPhysicsStep;
    if (!solid->StandsStill())
      velocity -= FromB2(box_.GetGravity()) * solid->body->GetGravityScale() * Clock::kPhysicsStep;
    solid->body->SetLinearVelocity(ToB2(velocity));
  }
  Settle();
}

void PhysicsWorld::endMoves() {
  for (Solid* solid : moving_) {
    if (solid->hasTarget) solid->body->SetLinearVelocity({0, 0});
    solid->hasTarget = false;
  }
  moving_.clear();
}

void PhysicsWorld::writeBack() {
  for (Component* c : ClassOf<Body>().Live()) {
    Solid& solid = *static_cast<Body*>(c)->solid_;
    b2Body& body = *solid.body;
    bool awake = body.IsAwake();
    if ((!awake && !solid.wasAwake) || !body.IsEnabled() || body.GetType() == b2_staticBody) continue;
    solid.wasAwake = awake;
    if (FromB2(body.GetPosition()) == solid.place && body.GetAngle() == solid.angle) continue;
    write(solid);
    if (solid.StandsStill()) stir(solid);
  }
  putBackCarried();
}

void PhysicsWorld::write(Solid& solid) {
  Object& object = *solid.object;
  bool turned = solid.body->GetAngle() != solid.angle;
  solid.angle = solid.body->GetAngle();
  object.listedAsMoved_ = true;  // it isn't the game that moves it
  object.SetPosition(FromB2(solid.body->GetPosition()));
  if (turned) object.SetRotation(solid.angle * kDegrees);
  object.listedAsMoved_ = false;
  solid.place = object.Position().xy();
  solid.turn = object.Rotation();
}

// Whatever lies below a moved object went along with it. That is right for everything but bodies which physics moves
// itself: they go back to their own places.
void PhysicsWorld::putBackCarried() {
  auto& moved = Object::moved_;
  size_t kept = 0;
  for (size_t i = 0; i < moved.size(); ++i) {
    Object* object = moved[i];
    auto body = std::ranges::find_if(object->components_,
                                     [](const auto& c) { return c->running_ && c->class_->Is(ClassOf<Body>()); });
    Solid* solid = body == object->components_.end() ? nullptr : static_cast<Body&>(**body).solid_;
    bool movesItself =
        solid && solid->body->IsEnabled() &&
        (!solid->StandsStill() || solid->body->GetJointList() || solid->body->GetLinearVelocity().LengthSquared() > 0);
    if (movesItself)
      write(*solid);
    else
      moved[kept++] = object;
  }
  moved.resize(kept);
}

// --- bodies and their fields

std::unique_ptr<Solid> PhysicsWorld::makeSolid(Object& object, Body* mover) {
  auto solid = std::make_unique<Solid>();
  solid->object = &object;
  solid->mover = mover;
  if (IsSound(object.Position().xy())) solid->place = object.Position().xy();
  if (std::isfinite(object.Rotation())) solid->turn = object.Rotation();
  solid->lastPlace = solid->placeBefore = solid->place;
  solid->lastTurn = solid->turnBefore = solid->turn;
  b2BodyDef def;
  def.position = ToB2(solid->place);
  def.angle = solid->angle = solid->turn * kRadians;
  def.type = mover ? b2_dynamicBody : b2_staticBody;
  def.userData.pointer = reinterpret_cast<uintptr_t>(solid.get());
  solid->body = box_.CreateBody(&def);
  return solid;
}

void PhysicsWorld::removeSolid(Solid& solid) {
  if (solid.StandsStill()) ++groundChanges_;
  box_.DestroyBody(solid.body);
  std::erase(stirred_, &solid);
  std::erase(moving_, &solid);
}

void PhysicsWorld::unwatch(Object& object) {
  for (const auto& c : object.components_)
    if (c->running_ && (c->class_->Is(ClassOf<Collider>()) || c->class_->Is(ClassOf<Body>()))) return;
  object.watched_ = object.listedAsMoved_ = false;
  std::erase(Object::moved_, &object);
}

void PhysicsWorld::Add(Body& body) {
  std::unique_ptr<Solid> solid = makeSolid(body.object(), &body);
  body.solid_ = solid.get();
  solids_[&body] = std::move(solid);
  body.object().watched_ = true;
  applyFields(*body.solid_);
  // Colliders that stood before their body came now belong to it.
  for (const Ref<Collider>& below : body.object().GetAllBelow<Collider>())
    if (below->built_ && !below->built_->waiting) rebuildLater(*below);
}

void PhysicsWorld::Remove(Body& body) {
  Solid& solid = *body.solid_;
  body.solid_ = nullptr;
  std::vector<Collider*> orphans = solid.colliders;
  for (Collider* collider : orphans) {
    takeApart(*collider);
    rebuildLater(*collider);
  }
  removeSolid(solid);
  solids_.erase(&body);
  unwatch(body.object());
}

void PhysicsWorld::Apply(Body& body) {
  if (body.solid_) applyFields(*body.solid_);
}

void PhysicsWorld::applyFields(Solid& solid) {
  Body& mover = *solid.mover;
  b2Body& body = *solid.body;
  if (mover.Simulated != solid.simulated) {
    solid.simulated = mover.Simulated;
    body.SetEnabled(solid.simulated);
    if (solid.simulated) body.SetAwake(true);
    stir(solid);
  }
  if (mover.Kind != solid.kind || mover.frozen_ != solid.frozen) {
    solid.kind = mover.Kind;
    solid.frozen = mover.frozen_;
    setType(solid);
  }
  if (mover.GravityScale != solid.gravityScale) {
    body.SetGravityScale(solid.gravityScale = mover.GravityScale);
    body.SetAwake(true);
  }
  if (mover.Drag != solid.drag) body.SetLinearDamping(solid.drag = mover.Drag);
  if (mover.AngularDrag != solid.angularDrag) body.SetAngularDamping(solid.angularDrag = mover.AngularDrag);
  if (mover.FixedRotation != solid.fixedRotation) {
    body.SetFixedRotation(solid.fixedRotation = mover.FixedRotation);
    applyMass(solid);
  }
  if (mover.Mass != solid.mass) {
    solid.mass = mover.Mass;
    applyMass(solid);
  }
}

// What stands still is static to Box2D only as long as it never moves and nobody passes through it: it doesn't look at
// a static body beside one that sleeps.
void PhysicsWorld::setType(Solid& solid) {
  b2BodyType type = solid.wasMoved || solid.hasTrigger ? b2_kinematicBody : b2_staticBody;
  bool still = !solid.mover || solid.frozen || solid.kind == BodyKind::Static;
  if (!still) type = solid.kind == BodyKind::Dynamic ? b2_dynamicBody : b2_kinematicBody;
  if (type == solid.body->GetType()) return;
  for (b2ContactEdge* edge = solid.body->GetContactList(); edge; edge = edge->next) edge->other->SetAwake(true);
  solid.body->SetType(type);
  solid.body->SetTransform(solid.body->GetPosition(), solid.body->GetAngle());  // or its touches come a step late
  if (still) {
    solid.body->SetLinearVelocity({0, 0});
    solid.body->SetAngularVelocity(0);
  }
  applyMass(solid);
  ++groundChanges_;
  stir(solid);
}

// Worked out here and not by Box2D, which gives up on a small collider far from its object's place.
void PhysicsWorld::applyMass(Solid& solid) {
  if (solid.body->GetType() != b2_dynamicBody) return;
  float mass = 0, inertia = 0;
  b2Vec2 center{0, 0};
  for (Collider* collider : solid.colliders)
    for (const auto& piece : collider->built_->pieces) {
      if (collider->IsTrigger) continue;  // what holds nothing up weighs nothing
      b2MassData data;
      piece->fixture->GetShape()->ComputeMass(&data, std::max(0.0f, collider->Density));
      mass += data.mass;
      center += data.mass * data.center;
      inertia += data.I;
    }
  if (mass > 0) center *= 1 / mass;
  float whole = solid.mass > 0 ? solid.mass : mass > 0 ? mass : 1;
  float atCenter = mass > 0 ? (inertia - mass * b2Dot(center, center)) * whole / mass : 0;
  float offset = whole * b2Dot(center, center);
  b2MassData data{whole, center, offset + std::max({atCenter, whole * 0.001f, offset * 0.0001f})};
  solid.body->SetMassData(&data);
}

// --- colliders

void PhysicsWorld::Add(Collider& collider) {
  collider.built_ = std::make_unique<BuiltCollider>();
  collider.object().watched_ = true;
  waiting_.push_back(&collider);
}

void PhysicsWorld::Remove(Collider& collider) {
  takeApart(collider);
  if (collider.built_->waiting) std::erase(waiting_, &collider);
  collider.built_.reset();
  unwatch(collider.object());
}

void PhysicsWorld::rebuildLater(Collider& collider) {
  if (collider.built_->waiting) return;
  collider.built_->waiting = true;
  waiting_.push_back(&collider);
}

Solid* PhysicsWorld::solidAbove(const Collider& collider) const {
  for (const Object* o = &collider.object(); o; o = o->parent_)
    for (const auto& c : o->components_)
      if (c->running_ && c->class_->Is(ClassOf<Body>())) return static_cast<Body&>(*c).solid_;
  return nullptr;
}

Object::Matrix PhysicsWorld::toBody(const Collider& collider, const Solid& solid) {
  float cos = std::cos(solid.object->Rotation() * kRadians), sin = std::sin(solid.object->Rotation() * kRadians);
  Vec2 at = solid.object->Position().xy();
  return Object::Matrix{cos, sin, -sin, cos, at.x, at.y}.Inverse() * collider.object().WorldMatrix();
}

void PhysicsWorld::takeApart(Collider& collider) {
  BuiltCollider& built = *collider.built_;
  if (!built.solid) return;
  Solid& solid = *built.solid;
  for (const auto& piece : built.pieces) solid.body->DestroyFixture(piece->fixture);
  built.pieces.clear();
  built.solid = nullptr;
  std::erase(solid.colliders, &collider);
  if (solid.StandsStill()) ++groundChanges_;
  if (!solid.mover) {
    removeSolid(solid);
    solids_.erase(&collider);
  }
}

void PhysicsWorld::build(Collider& collider) {
  BuiltCollider& built = *collider.built_;
  takeApart(collider);
  built.waiting = false;
  built.solid = solidAbove(collider);
  if (!built.solid) {
    std::unique_ptr<Solid> alone = makeSolid(collider.object(), nullptr);
    built.solid = alone.get();
    solids_[&collider] = std::move(alone);
  }
  Solid& solid = *built.solid;
  solid.colliders.push_back(&collider);
  Collider::Form form = collider.form();
  std::ranges::copy(form.numbers, built.numbers);
  if (form.points) built.points = *form.points;
  built.toBody = toBody(collider, solid);
  built.isTrigger = collider.IsTrigger;
  built.friction = collider.Friction;
  built.bounce = collider.Bounce;
  built.density = collider.Density;
  built.layer = collider.object().Layer();
  b2FixtureDef def;
  def.friction = collider.Friction;
  def.restitution = collider.Bounce;
  def.isSensor = collider.IsTrigger;
  for (const std::unique_ptr<b2Shape>& shape : collider.shapes(built.toBody)) {
    built.pieces.push_back(std::make_unique<Piece>());
    built.pieces.back()->collider = &collider;
    def.shape = shape.get();
    def.userData.pointer = reinterpret_cast<uintptr_t>(built.pieces.back().get());
    built.pieces.back()->fixture = solid.body->CreateFixture(&def);
  }
  if (collider.IsTrigger && !solid.hasTrigger) {
    solid.hasTrigger = true;
    setType(solid);
  }
  applyMass(solid);
  stir(solid);
}

// Fields may be written at any time; nothing tells of it, so they are looked at before each step.
void PhysicsWorld::compareFields(Collider& collider) {
  BuiltCollider& built = *collider.built_;
  if (built.waiting) return;
  Collider::Form form = collider.form();
  if (!std::ranges::equal(form.numbers, built.numbers) || (form.points && *form.points != built.points) ||
      collider.IsTrigger != built.isTrigger || collider.Density != built.density)
    return rebuildLater(collider);
  if (collider.Friction == built.friction && collider.Bounce == built.bounce) return;
  built.friction = collider.Friction;
  built.bounce = collider.Bounce;
  for (const auto& piece : built.pieces) {
    piece->fixture->SetFriction(built.friction);
    piece->fixture->SetRestitution(built.bounce);
  }
  for (b2ContactEdge* edge = built.solid->body->GetContactList(); edge; edge = edge->next) {
    edge->contact->ResetFriction();
    edge->contact->ResetRestitution();
  }
}

// --- wheels

void PhysicsWorld::hang(WheelJoint& joint) {
  Ref<Body> frame = joint.object().GetUpward<Body>();
  Solid* a = frame ? frame->solid_ : nullptr;
  Solid* b = joint.Wheel ? joint.Wheel->solid_ : nullptr;
  Vec2 scale = joint.object().WorldScale();
  if (joint.joint_ && (scale != joint.builtScale_ || !a || !b || joint.joint_->GetBodyA() != a->body ||
                       joint.joint_->GetBodyB() != b->body))
    Remove(joint);
  if (!a || !b || a == b) return;
  if (!joint.joint_) {
    const Object& object = joint.object();
    b2WheelJointDef def;
    def.bodyA = a->body;
    def.bodyB = b->body;
    def.localAnchorB = b->body->GetLocalCenter();
    Vec2 axis = object.WorldMatrix().ApplyDirection(joint.Axis).Normalized();
    if (axis == Vec2{}) axis = {0, 1};
    def.localAxisA = a->body->GetLocalVector(ToB2(axis));
    b2Vec2 anchor = joint.Anchor == Vec2{} ? b->body->GetWorldCenter() : ToB2(object.ToWorld(joint.Anchor));
    def.localAnchorA = a->body->GetLocalPoint(anchor);
    def.userData.pointer = reinterpret_cast<uintptr_t>(&joint);
    joint.joint_ = box_.CreateJoint(&def);
    joint.builtScale_ = scale;
  }
  auto& wheel = static_cast<b2WheelJoint&>(*joint.joint_);
  float stiffness, damping;
  b2LinearStiffness(stiffness, damping, joint.Frequency, joint.Damping, a->body, b->body);
  wheel.SetStiffness(stiffness);
  wheel.SetDamping(damping);
  wheel.EnableMotor(joint.UseMotor);
  wheel.SetMotorSpeed(-joint.MotorSpeed * kRadians);  // a wheel that rolls to the right turns clockwise
  wheel.SetMaxMotorTorque(joint.MaxMotorTorque);
}

void PhysicsWorld::Remove(WheelJoint& joint) {
  if (joint.joint_) box_.DestroyJoint(joint.joint_);
  joint.joint_ = nullptr;
}
void PhysicsWorld::SayGoodbye(b2Joint* joint) {
  reinterpret_cast<WheelJoint*>(joint->GetUserData().pointer)->joint_ = nullptr;
}

// --- layers

bool PhysicsWorld::ShouldCollide(b2Fixture* a, b2Fixture* b) {
  return LayersMeet(PieceOf(*a).collider->built_->layer, PieceOf(*b).collider->built_->layer);
}

void PhysicsWorld::SetLayersMeet(int a, int b, bool meet) {
  if (LayersMeet(a, b) == meet) return;
  meets_[a & 31] ^= 1u << (b & 31);
  if ((a & 31) != (b & 31)) meets_[b & 31] ^= 1u << (a & 31);
  for (Component* c : ClassOf<Collider>().Live())
    for (const auto& piece : static_cast<Collider*>(c)->built_->pieces) piece->fixture->Refilter();
}

static const bool physicsPart = EnginePart::Add([] {
  EnginePart part("physics", PartPlace::World);
  part.physics = [] { PhysicsWorld::Get().Step(); };
  part.input = [] { PhysicsWorld::Get().PassFrame(Clock::FrameTime()); };
  part.stop = &PhysicsWorld::Close;
  return part;
}());
