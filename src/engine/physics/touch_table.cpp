#include "engine/physics/touch_table.h"

#include <algorithm>

#include "engine/physics/physics_world.h"
#include "engine/physics/seams.h"

uint64_t TouchTable::keyOf(const Collider& a, const Collider& b) {
  uint64_t x = PhysicsWorld::Age(a), y = PhysicsWorld::Age(b);
  return std::min(x, y) << 32 | std::max(x, y);
}

TouchTable::Pair& TouchTable::pairOf(Collider& a, Collider& b) {
  auto [at, isNew] = byKey_.try_emplace(keyOf(a, b));
  if (isNew) {
    pairs_.push_back(std::make_unique<Pair>());
    at->second = pairs_.back().get();
    at->second->key = at->first;
  }
  Pair& pair = *at->second;
  auto side = [](Collider& c) {  // asked anew each time: a collider may have come to another body
    Object* carrier = PhysicsWorld::Built(c).solid->object;
    return Side{c, c.object(), carrier == &c.object() ? nullptr : carrier};
  };
  bool aIsOlder = PhysicsWorld::Age(a) < PhysicsWorld::Age(b);
  pair.older = side(aIsOlder ? a : b);
  pair.younger = side(aIsOlder ? b : a);
  return pair;
}

void TouchTable::noteChange(Pair& pair) {
  if (pair.changed) return;
  pair.changed = true;
  changed_.push_back(&pair);
}

// --- what Box2D says, in the midst of its step: only written down

static Vec2 velocityAgainst(const b2Body& me, const b2Body& other, b2Vec2 point) {
  return FromB2(other.GetLinearVelocityFromWorldPoint(point) - me.GetLinearVelocityFromWorldPoint(point));
}

void TouchTable::BeginContact(b2Contact* contact) {
  Collider& a = *PieceOf(*contact->GetFixtureA()).collider;
  Collider& b = *PieceOf(*contact->GetFixtureB()).collider;
  Pair& pair = pairOf(a, b);
  const b2Body *older = contact->GetFixtureA()->GetBody(), *younger = contact->GetFixtureB()->GetBody();
  if (pair.older.collider != Ref<Collider>(a)) std::swap(older, younger);
  if (pair.contacts++ == 0) pair.impact = velocityAgainst(*older, *younger, younger->GetWorldCenter());
  pair.contact = contact;
  noteChange(pair);
}

void TouchTable::EndContact(b2Contact* contact) {
  auto found =
      byKey_.find(keyOf(*PieceOf(*contact->GetFixtureA()).collider, *PieceOf(*contact->GetFixtureB()).collider));
  if (found == byKey_.end()) return;
  Pair& pair = *found->second;
  --pair.contacts;
  if (pair.contact == contact) pair.contact = nullptr;
  noteChange(pair);
}

void TouchTable::PreSolve(b2Contact* contact, const b2Manifold*) {
  if (Seams::IsHidden(*contact)) contact->SetEnabled(false);
}

// --- touches that Box2D doesn't look at

// Neither thing is dynamic, as when a skill's area is moved over people who are paused. What touched before goes on
// touching. A new touch takes a trigger and a body, on whichever side.
void TouchTable::findStill(Solid& solid) {
  if (!solid.body->IsEnabled() || !solid.StandsStill()) return;
  struct Found : b2QueryCallback {
    b2Fixture* mine = nullptr;
    TouchTable* table = nullptr;
    bool ReportFixture(b2Fixture* other) override {
      Solid &a = SolidOf(*mine->GetBody()), &b = SolidOf(*other->GetBody());
      if (&a == &b || !b.StandsStill()) return true;
      Collider &x = *PieceOf(*mine).collider, &y = *PieceOf(*other).collider;
      bool begins = (mine->IsSensor() || other->IsSensor()) && (a.mover || b.mover);
      auto known = table->byKey_.find(keyOf(x, y));
      if (!begins && (known == table->byKey_.end() || !known->second->told)) return true;
      PhysicsWorld& world = PhysicsWorld::Get();
      if (!world.LayersMeet(PhysicsWorld::Built(x).layer, PhysicsWorld::Built(y).layer) ||
          !b2TestOverlap(mine->GetShape(), 0, other->GetShape(), 0, a.body->GetTransform(), b.body->GetTransform()))
        return true;
      Pair& pair = table->pairOf(x, y);
      pair.foundAt = table->step_;
      if (!pair.still) table->noteChange(pair);
      pair.still = true;
      return true;
    }
  } found;
  found.table = this;
  for (Collider* collider : solid.colliders)
    for (const auto& piece : PhysicsWorld::Built(*collider).pieces) {
      found.mine = piece->fixture;
      b2AABB box;
      piece->fixture->GetShape()->ComputeAABB(&box, solid.body->GetTransform(), 0);
      PhysicsWorld::Get().Box().QueryAABB(&found, box);
    }
}

// Those that were found before and not again, though one of the two was stirred.
void TouchTable::forgetStill() {
  auto isStirred = [](const Side& side) {
    return !side.collider || !PhysicsWorld::IsBuilt(*side.collider) ||
           PhysicsWorld::Built(*side.collider).solid->stirred;
  };
  for (const auto& pair : pairs_) {
    if (!pair->still || pair->foundAt == step_ || (!isStirred(pair->older) && !isStirred(pair->younger))) continue;
    pair->still = false;
    noteChange(*pair);
  }
}

// --- telling

void TouchTable::Compare(std::vector<Solid*>& stirred) {
  ++step_;
  for (Solid* solid : stirred) findStill(*solid);
  forgetStill();
  for (Solid* solid : stirred) solid->stirred = false;
  stirred.clear();

  std::vector<Pair*> changed, began, ended, lasting;
  changed.swap(changed_);
  for (Pair* pair : changed) {
    pair->changed = false;
    bool touches = pair->contacts > 0 || pair->still;
    if (touches != pair->told) (touches ? began : ended).push_back(pair);
  }
  for (const auto& pair : pairs_)
    if (pair->told && (pair->contacts > 0 || pair->still) && isHeard(*pair)) lasting.push_back(pair.get());
  auto byAge = [](const Pair* a, const Pair* b) { return a->key < b->key; };
  std::ranges::sort(began, byAge);
  std::ranges::sort(ended, byAge);
  std::ranges::sort(lasting, byAge);

  // What ended comes first: who walks from one pond into the next is in water afterwards.
  for (Pair* pair : ended) pair->told = false;
  for (Pair* pair : began) pair->told = true;
  for (Pair* pair : ended) tell(*pair, Event::Ended);
  for (Pair* pair : began) tell(*pair, Event::Began);
  for (Pair* pair : lasting) tell(*pair, Event::Lasts);

  if (ended.empty() && changed.empty()) return;
  std::erase_if(pairs_, [&](const auto& pair) {
    if (pair->contacts > 0 || pair->still || pair->told || pair->changed) return false;
    byKey_.erase(pair->key);
    return true;
  });
}

static bool hearsTouches(const Ref<Object>& object) {
  if (!object) return false;
  for (const auto& c : PhysicsWorld::ComponentsOf(*object))
    if (c->Class().Overrides(Wants::Contact)) return true;
  return false;
}

bool TouchTable::isHeard(const Pair& pair) {
  auto side = [&](const Side& s) {
    BuiltCollider& built = PhysicsWorld::Built(*s.collider);
    if (built.askedAt != step_) {
      built.askedAt = step_;
      built.isHeard = hearsTouches(s.object) || hearsTouches(s.carrier);
    }
    return built.isHeard;
  };
  return side(pair.older) || side(pair.younger);
}

b2Contact* TouchTable::contactOf(Pair& pair) {
  if (pair.contact || pair.contacts == 0) return pair.contact;
  for (b2ContactEdge* e = PhysicsWorld::Built(*pair.older.collider).solid->body->GetContactList(); e; e = e->next)
    if (e->contact->IsTouching() &&
        keyOf(*PieceOf(*e->contact->GetFixtureA()).collider, *PieceOf(*e->contact->GetFixtureB()).collider) == pair.key)
      return pair.contact = e->contact;
  return nullptr;
}

void TouchTable::tell(Pair& pair, Event event) {
  Touch touch;  // as the older sees it
  touch.Mine = pair.older.collider;
  touch.Other = pair.younger.collider;
  touch.OtherObject = pair.younger.object;
  touch.IsTrigger = (touch.Mine && touch.Mine->IsTrigger) || (touch.Other && touch.Other->IsTrigger);
  touch.RelativeVelocity = pair.impact;
  b2Contact* contact = event == Event::Ended ? nullptr : contactOf(pair);
  if (contact && !touch.IsTrigger) {
    b2WorldManifold manifold;
    contact->GetWorldManifold(&manifold);
    int points = contact->GetManifold()->pointCount;
    for (int i = 0; i < points; ++i) touch.Point += FromB2(manifold.points[i]) / static_cast<float>(points);
    bool olderIsA = PieceOf(*contact->GetFixtureA()).collider == touch.Mine.get();
    touch.Normal = FromB2(manifold.normal) * (olderIsA ? -1.0f : 1.0f);
    if (event == Event::Lasts) {
      const b2Body *me = contact->GetFixtureA()->GetBody(), *other = contact->GetFixtureB()->GetBody();
      if (!olderIsA) std::swap(me, other);
      touch.RelativeVelocity = velocityAgainst(*me, *other, ToB2(touch.Point));
    }
  }
  Touch turned = touch;
  turned.Mine = touch.Other;
  turned.Other = touch.Mine;
  turned.OtherObject = pair.older.object;
  turned.Normal = -touch.Normal;
  turned.RelativeVelocity = -touch.RelativeVelocity;
  Side older = pair.older, younger = pair.younger;
  tellSide(older, touch, event);
  tellSide(younger, turned, event);
}

void TouchTable::tellSide(const Side& me, const Touch& touch, Event event) {
  for (const Ref<Object>& object : {me.object, me.carrier}) {
    if (!hearsTouches(object)) continue;
    for (const Ref<Component>& c : object->Components()) {
      if (!c || !c->Class().Overrides(Wants::Contact)) continue;
      switch (event) {
        case Event::Began:
          c->touchBegan(touch);
          break;
        case Event::Lasts:
          c->touching(touch);
          break;
        case Event::Ended:
          c->touchEnded(touch);
          break;
      }
    }
  }
}
