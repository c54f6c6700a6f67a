/*
 * Runs the physics through the components a game uses: bodies, colliders, triggers, wheels, rays
 * and the smoothing of pictures. The fixture builds small scenes and moves time on by physics
 * steps, while a TouchWitness records who began and ended a touch. Many checks depend on exact
 * sizes: the usual ground has its top at height 0, and a crate is 1 by 1, so it rests at 0.5. The
 * last test needs no world and cuts outlines into convex pieces.
 */
#include "engine/physics/physics.h"

#include "engine/physics/body.h"
#include "engine/physics/outline.h"
#include "engine/physics/physics_world.h"
#include "engine/world_test.h"

namespace {

// Writes down what it is told.
class TouchWitness : public Component {
 public:
  std::vector<std::string> heard;
  int lasting = 0;
  Touch last;
  void touchBegan(const Touch& t) override { note("+", t); }
  void touching(const Touch&) override { ++lasting; }
  void touchEnded(const Touch& t) override { note("-", t); }

 private:
  void note(const char* sign, const Touch& t) {
    // Gives "+Ground" or "-Ground"; the other object may be gone when a touch ends.
    heard.push_back(sign + (t.OtherObject ? t.OtherObject->Name() : "nothing"));
    last = t;
  }
};
DESCRIBE(TouchWitness, Component) {}

class PhysicsTicker : public Component {
 public:
  int ticks = 0;
  void physicsStep() override { ++ticks; }
};
DESCRIBE(PhysicsTicker, Component) {}

using Heard = std::vector<std::string>;

class PhysicsTest : public WorldTest {
 protected:
  Ref<Object> box(const char* name, Vec2 at, Vec2 size, Ref<Object> parent = {}) {
    Ref<Object> o = Object::Make(name, parent);
    o->SetPosition(at);
    o->Add<BoxCollider>()->Size = size;
    return o;
  }
  // Two high with its centre at -1, so the top is at 0.
  Ref<Object> ground(Vec2 at = {0, -1}, Vec2 size = {100, 2}) {
    Ref<Object> o = box("Ground", at, size);
    o->SetLayer(kGroundLayer);
    return o;
  }
  Ref<Body> crate(Vec2 at, const char* name = "Crate") { return box(name, at, {1, 1})->Add<Body>(); }
  Ref<Object> round(const char* name, Vec2 at, float radius, Ref<Object> parent = {}) {
    Ref<Object> o = Object::Make(name, parent);
    o->SetPosition(at);
    o->Add<CircleCollider>()->Radius = radius;
    return o;
  }
  void steps(int count) {  // of physics: a frame is shorter
    if (!ticker_) ticker_ = Object::Make("PhysicsTicker")->Add<PhysicsTicker>();
    // The end is set once from the steps counted so far, and frames run until it is reached,
    // because some frames bring no physics step.
    for (int end = ticker_->ticks + count; ticker_->ticks < end;) Frame::Run(false);
  }

 private:
  Ref<PhysicsTicker> ticker_;
};

TEST_F(PhysicsTest, BodiesFallRestAndFollowWhatTheGameWrites) {
  ground();
  Ref<Body> crate = this->crate({0, 3});
  steps(100);
  EXPECT_NEAR(crate->object().Position().y, 0.5f, 0.02f);
  steps(60);
  EXPECT_EQ(crate->Velocity(), Vec2());  // exactly: pickups wait for it
  EXPECT_TRUE(crate->IsResting());

  crate->SetVelocity({0, 5});
  crate->object().SetPosition(Vec2{7, 2});
  EXPECT_EQ(crate->object().Position().xy(), Vec2(7, 2));  // reads back at once ...
  EXPECT_EQ(crate->Velocity(), Vec2(0, 5));                // ... and keeps the speed
  steps(1);
  // One step of 0.02 s at speed 5 climbs 0.1; the tolerance takes in what gravity removes in that
  // step.
  EXPECT_NEAR(crate->object().Position().y, 2.1f, 0.01f);
  EXPECT_EQ(crate->object().Position().x, 7);
}

TEST_F(PhysicsTest, TouchesBeginLastAndEndForBothSides) {
  Ref<TouchWitness> floor = ground()->Add<TouchWitness>();
  Ref<Body> crate = this->crate({0, 1});
  Ref<TouchWitness> witness = crate->object().Add<TouchWitness>();
  // A child's collider tells the child and the object that has the body.
  Ref<Object> foot = box("Foot", {0, 0.7f}, {0.5f, 0.5f}, crate->object());
  Ref<TouchWitness> onFoot = foot->Add<TouchWitness>();
  steps(150);
  EXPECT_EQ(witness->heard, Heard({"+Ground"}));
  EXPECT_EQ(onFoot->heard, Heard({"+Ground"}));
  // The floor hears the object that has the collider, not the one that has the body.
  EXPECT_EQ(floor->heard, Heard({"+Foot"}));
  EXPECT_GT(witness->last.Normal.y, 0.99f);  // points to me
  EXPECT_LT(floor->last.Normal.y, -0.99f);
  EXPECT_GT(witness->last.RelativeVelocity.y, 0.5f);  // the ground comes to me
  EXPECT_GT(floor->lasting, 100);                     // resting bodies too
  crate->object().SetPosition(Vec2{0, 5});
  steps(2);
  EXPECT_EQ(onFoot->heard.back(), "-Ground");
  EXPECT_EQ(floor->heard, Heard({"+Foot", "-Foot"}));
}

// Everything that makes Box2D forget a touch must not be heard by the game.
TEST_F(PhysicsTest, TouchesOutliveChangesOfKindMirroringAndSize) {
  ground();
  // The ground reaches into the zone as well, but neither has a body, so the witness hears only of
  // the crate.
  Ref<Object> zone = box("Zone", {0, 1}, {4, 4});
  zone->Get<Collider>()->IsTrigger = true;
  Ref<TouchWitness> witness = zone->Add<TouchWitness>();
  Ref<Body> crate = this->crate({0, 0.5f});
  steps(5);
  ASSERT_EQ(witness->heard, Heard({"+Crate"}));
  // Each change starts from what the ones before it left, for example a freeze on a kinematic body
  // that turns dynamic while frozen.
  std::vector<std::function<void()>> changes{
      [&] { crate->SetKind(BodyKind::Static); },
      [&] { crate->SetKind(BodyKind::Dynamic); },
      [&] { crate->SetKind(BodyKind::Kinematic); },
      [&] { crate->Freeze(true); },
      [&] { crate->SetKind(BodyKind::Dynamic); },
      [&] { crate->Freeze(false); },
      [&] { crate->object().SetScale(Vec3(-1, 1, 1)); },
      [&] {
        crate->Get<BoxCollider>()->Size = {0.8f, 0.8f};
      },
      [&] { zone->SetScale(2); },
      [&] { crate->object().Hide(), crate->object().Show(); },
  };
  for (size_t i = 0; i < changes.size(); ++i) {
    changes[i]();
    int before = witness->lasting;
    steps(3);
    EXPECT_EQ(witness->heard, Heard({"+Crate"})) << "change " << i;
    // Of three steps, one may pass without `touching` while the touch is found again.
    EXPECT_GE(witness->lasting, before + 2) << "change " << i;
  }
  crate->object().Hide();
  steps(1);
  EXPECT_EQ(witness->heard, Heard({"+Crate", "-Crate"}));
}

// A skill's area is moved by its place alone over people who sleep, are paused or follow their own way.
TEST_F(PhysicsTest, MovedTriggersFindBodiesOfEveryKind) {
  ground();
  Ref<Body> sleeping = crate({10, 0.5f}, "Sleeping");
  Ref<Body> paused = crate({20, 0.5f}, "Paused");
  Ref<Body> flying = crate({30, 0.5f}, "Flying");
  paused->SetKind(BodyKind::Static);
  flying->SetKind(BodyKind::Kinematic);
  // Long enough for the first crate to fall asleep, as a sleeping body is the one most easily
  // missed.
  steps(100);
  ASSERT_TRUE(sleeping->IsResting());
  Ref<Object> area = box("Area", {0, 0.5f}, {1, 1});
  area->Get<Collider>()->IsTrigger = true;
  Ref<TouchWitness> witness = area->Add<TouchWitness>();
  steps(1);
  // Each stop lasts two steps, so the old touch can end and the new one begin. The area stays at
  // 30, so "-Flying" isn't heard yet.
  for (float x : {10.0f, 20.0f, 30.0f}) {
    area->SetPosition(Vec2{x, 0.5f});
    steps(2);
  }
  EXPECT_EQ(witness->heard, Heard({"+Sleeping", "-Sleeping", "+Paused", "-Paused", "+Flying"}));
  // The centres are 1.5 apart afterwards and the halves add up to 1, so the two no longer touch.
  flying->MoveTo({31.5f, 0.5f});
  steps(2);
  EXPECT_EQ(witness->heard.back(), "-Flying");
  EXPECT_NEAR(flying->object().Position().x, 31.5f, 1e-4f);
}

TEST_F(PhysicsTest, RaysTellEverythingNearestFirstAndWhatHoldsTheirStart) {
  ground({0, -5}, {100, 10});
  Ref<Object> near = box("Near", {3, 0.5f}, {1, 1}), far = box("Far", {6, 0.5f}, {1, 1});
  near->Get<Collider>()->IsTrigger = true;
  std::vector<RayHit> hits = Physics::RayAll({0, 0.5f}, {1, 0});
  ASSERT_EQ(hits.size(), 2u);
  EXPECT_EQ(hits[0].HitObject, near);
  EXPECT_EQ(hits[1].HitObject, far);
  // The near side of a box 1 wide at 6 is at 5.5. The trigger in front of it is reported and
  // doesn't stop the ray.
  EXPECT_NEAR(hits[1].Point.x, 5.5f, 1e-4f);
  EXPECT_EQ(hits[1].Normal, Vec2(-1, 0));

  // Feet in the ground still find it, with the side that lies behind the start.
  std::optional<RayHit> feet = Physics::Ray({0, -0.01f}, {0, -1}, 3, kGround);
  ASSERT_TRUE(feet);
  // The start lies 0.01 under the surface, so the distance is 0 and the normal points up, against
  // the ray.
  EXPECT_EQ(feet->Distance, 0);
  EXPECT_NEAR(feet->Normal.y, 1, 1e-5f);
  // The ray ends at 2.5 - 2 = 0.5, short of the ground.
  EXPECT_FALSE(Physics::Ray({0, 2.5f}, {0, -1}, 2, kGround));
  EXPECT_NEAR(Physics::Ray({12.3f, 900}, {0, -1}, Physics::kEndless, kGround)->Point.y, 0, 1e-3f);
  EXPECT_EQ(Physics::RayAll({3, 0.5f}, {1, 0}, 0).size(), 1u);  // a point
  EXPECT_FALSE(Physics::Ray({0, 0.5f}, {1, 0}, 100, {5}));

  far->SetPosition(Vec2{0.2f, 0.5f});  // seen at once
  // No step has run since the move, yet the search must find the box at its new place, where it
  // covers -0.3 to 0.7.
  EXPECT_EQ(Physics::At({0, 0.5f}), std::vector<Ref<Collider>>{far->Get<Collider>()});
  // The circle reaches from 0.4 to 2.6 and down to -0.6: it meets the far box, which ends at 0.7,
  // the near one, which begins at 2.5, and the ground.
  EXPECT_EQ(Physics::InCircle({1.5f, 0.5f}, 1.1f).size(), 3u);
  // Turned by 90 degrees the box is 2 wide and 0.2 high, so it passes over both boxes, whose tops
  // are at 1.
  EXPECT_EQ(Physics::InBox({1.5f, 2}, {0.2f, 2}, 90).size(), 0u);
}

TEST_F(PhysicsTest, WhatLiesBelowAMovingBodyGoesAlongUnlessPhysicsMovesIt) {
  ground();
  Ref<Body> cart = crate({0, 10}, "Cart");
  Ref<Object> rider = box("Rider", {0, 11}, {0.2f, 0.2f}, cart->object());
  // Three children of a falling cart: one whose body isn't simulated and one kinematic go along
  // with it, while a dynamic one without gravity keeps its own place.
  rider->Add<Body>()->SetSimulated(false);
  Ref<Object> settled = box("Settled", {0.5f, 11}, {0.2f, 0.2f}, cart->object());
  settled->Add<Body>()->SetKind(BodyKind::Kinematic);
  Ref<Object> loose = box("Loose", {-5, 11}, {0.2f, 0.2f}, cart->object());
  loose->Add<Body>()->SetGravityScale(0);
  steps(20);
  EXPECT_LT(cart->object().Position().y, 9.5f);
  EXPECT_NEAR(rider->Position().y - cart->object().Position().y, 1, 1e-3f);
  EXPECT_NEAR(settled->Position().y - cart->object().Position().y, 1, 1e-3f);
  EXPECT_NEAR(loose->Position().y, 11, 1e-3f);
  // A place written by the game, unlike a fall, carries even the dynamic child along: the cart
  // rises by more than 10, and so does it.
  cart->object().SetPosition(Vec2{0, 20});  // the game moves all of it
  EXPECT_GT(loose->Position().y, 20);
}

TEST_F(PhysicsTest, AVehicleThatIsMirroredDrivesOnItsWheels) {
  ground({0, -1}, {400, 2});
  Ref<Object> cart = box("Cart", {0, 1.2f}, {2, 0.5f});
  cart->Add<Body>();
  std::vector<Ref<WheelJoint>> joints;
  for (float x : {-0.8f, 0.9f}) {
    Ref<Object> wheel = round("Wheel", {x, 0.5f}, 0.4f, cart);
    wheel->Get<Collider>()->Friction = 1;
    joints.push_back(cart->Add<WheelJoint>());
    joints.back()->Wheel = wheel->Add<Body>();
  }
  // Mirrored before the first step, so bodies and joints must come out right although they were
  // described the other way round.
  cart->SetScale(Vec3(-1, 1, 0));  // right after it was made
  steps(50);
  // The wheel set at 0.9 changes sides with the cart, whose centre is at 0.
  EXPECT_NEAR(joints[1]->Wheel->object().Position().x, -0.9f, 0.1f);
  auto drive = [&](float speed) {
    float from = cart->Position().x;
    for (const auto& joint : joints) joint->SetMotor(true, speed, 20);
    steps(100);
    EXPECT_NEAR(cart->Position().y, 1.2f, 0.25f);
    // Wheels at 0.5 under a cart at 1.2 hang 0.7 below it; a larger difference means that a joint
    // has come apart.
    for (const auto& joint : joints) EXPECT_NEAR(cart->ToLocal(joint->Wheel->object().Position().xy()).y, -0.7f, 0.2f);
    return cart->Position().x - from;
  };
  // Mirroring doesn't turn the sense of the motor over: a positive speed drives the mirrored cart
  // to the right, and a negative one drives the unmirrored cart to the left.
  EXPECT_GT(drive(500), 3);
  cart->SetScale(Vec3(1, 1, 0));
  EXPECT_LT(drive(-500), -3);
}

// Walkers go by their place, balls and crates by their speed. None may notice where one piece of ground ends.
TEST_F(PhysicsTest, NothingCatchesWherePiecesOfGroundMeet) {
  // Flat up to 30 for the balls and crates, then waves for the walker.
  auto height = [](float x) { return x < 30 ? 0 : std::sin((x - 30) * 0.4f) * 0.8f; };
  for (int i = 0; i < 40; ++i) {
    float left = static_cast<float>(i) * 3;
    Ref<Object> piece = Object::Make("Hill");
    piece->SetPosition(Vec2{left, 0});
    piece->SetLayer(kGroundLayer);
    std::vector<Vec2> outline{{0, -3}, {3, -3}};
    // Runs back along the top from right to left and closes the outline. The height is taken at
    // the place in the world, so two neighbours agree where they meet, and steps of 0.75 reach 0
    // exactly.
    for (float x = 3; x >= 0; x -= 0.75f) outline.push_back({x, height(left + x)});
    piece->Add<PolygonCollider>()->Points = outline;
  }
  for (float speed : {0.5f, 2.0f, 8.0f}) {
    Ref<Body> ball = round("Ball", {1, 0.51f}, 0.5f)->Add<Body>();
    Ref<Body> crate = this->crate({4, 0.51f});
    for (const Ref<Body>& body : {ball, crate}) {
      // Without friction the speed should last, so whatever is lost on the way was lost at a seam.
      body->Get<Collider>()->Friction = 0;
      body->GravityScale = 3;
    }
    steps(10);
    ball->SetVelocity({speed, 0});
    crate->SetVelocity({speed, 0});
    // Steps needed to travel 20 at 0.02 s each: speed 2 takes 500. The ball then ends at 21 and
    // the crate at 24, both still on the flat part.
    int count = static_cast<int>(20 / speed / 0.02f);
    for (int i = 0; i < count; ++i) {
      steps(1);
      ASSERT_NEAR(ball->object().Position().y, 0.5f, 0.03f);
      ASSERT_NEAR(crate->object().Position().y, 0.5f, 0.03f);
    }
    EXPECT_NEAR(ball->object().Position().x, 21, 0.3f);
    EXPECT_NEAR(crate->object().Position().x, 24, 0.3f);
    ball->object().Destroy();
    crate->object().Destroy();
  }

  Ref<Object> walker = Object::Make("Walker");
  walker->SetPosition(Vec2{32, 2});
  Ref<CapsuleCollider> capsule = walker->Add<CapsuleCollider>();
  capsule->Size = {0.6f, 1.6f};
  // Half the height, so the walker's position is at its feet and the rays below start there.
  capsule->Offset = {0, 0.8f};
  walker->Add<Body>()->SetFixedRotation(true);
  steps(50);
  for (int i = 0; i < 500; ++i) {
    float before = walker->Position().x;
    // Writes only the way ahead and keeps the height physics gave. 500 moves of 0.06 lead across
    // the waves from 32 to about 62.
    walker->SetPosition(Vec2{before + 0.06f, walker->Position().y});
    steps(1);
    // At least half of each move must remain, which fails when an edge holds the walker back; the
    // ray fails when one throws it up.
    ASSERT_GT(walker->Position().x, before + 0.03f) << "at " << before;
    ASSERT_TRUE(Physics::Ray(walker->Position().xy(), {0, -1}, 0.4f, kGround)) << "at " << before;
  }
}

// 60 pictures a second, 50 steps: drawn as they are, all moving things would stutter.
TEST_F(PhysicsTest, PicturesShowEvenMotionAndChangeNothing) {
  Ref<Body> crate = this->crate({0, 5});
  crate->SetGravityScale(0);
  crate->SetVelocity({3, 0});
  frames(10);
  float before = 0;
  for (int i = 0; i < 30; ++i) {
    frames(1);
    Vec3 real = crate->object().Position();
    // Between the two calls, objects stand where they are to be drawn; afterwards the real place
    // must be back to the last digit.
    PhysicsWorld::Get().BeginPicture();
    float drawn = crate->object().Position().x;
    PhysicsWorld::Get().EndPicture();
    EXPECT_EQ(crate->object().Position(), real);
    EXPECT_LE(drawn, real.x + 1e-4f);
    // At speed 3, each of 60 pictures a second must move on by 0.05. The first has no earlier one
    // to compare with.
    EXPECT_TRUE(i == 0 || std::abs(drawn - before - 0.05f) < 1e-3f) << drawn - before;
    before = drawn;
  }
  // A jump made by the game must not be smoothed, or the crate would be drawn on its way between
  // the two places.
  crate->object().SetPosition(Vec2{50, 5});  // nobody sees it fly there
  PhysicsWorld::Get().BeginPicture();
  EXPECT_EQ(crate->object().Position().x, 50);
  PhysicsWorld::Get().EndPicture();
}

TEST_F(PhysicsTest, LayersThatDoNotMeetPassThroughEachOther) {
  ground();
  Ref<Body> crate = this->crate({0, 1});
  crate->object().SetLayer(4);
  // Only this pair of layers is parted, so the crate sinks through a ground that would have held
  // it at 0.5.
  Physics::SetLayersMeet(4, kGroundLayer, false);
  steps(50);
  EXPECT_LT(crate->object().Position().y, -1);
}

TEST_F(PhysicsTest, OddFormsDoNoHarm) {
  ground();
  Ref<Object> odd = Object::Make("Odd");
  // A form without width, a negative radius, points on one line and an outline that crosses
  // itself: none may stop the world, and the body must keep some mass.
  odd->Add<BoxCollider>()->Size = {0, 1};
  odd->Add<CircleCollider>()->Radius = -1;
  odd->Add<PolygonCollider>()->Points = {{0, 0}, {1, 1}, {2, 2}};
  odd->Add<PolygonCollider>()->Points = {{0, 0}, {1, 1}, {1, 0}, {0, 1}};  // crosses itself
  Ref<CircleCollider> away = odd->Add<CircleCollider>();
  away->Offset = {300, 0};
  away->Radius = 0.05f;
  odd->Add<Body>();
  odd->SetPosition(Vec2{0, 10});
  steps(5);
  // With a scale of 0, every form shrinks to nothing while the body lives on.
  odd->SetScale(0);
  steps(5);
  EXPECT_GT(odd->Get<Body>()->TotalMass(), 0);

  // Numbers that are not numbers go into each way of moving a body, then into the searches, which
  // must find nothing.
  float none = std::nanf("");
  Ref<Body> crate = this->crate({5, 5});
  crate->SetVelocity({none, 0});
  crate->Push({0, none});
  crate->Spin(none);
  crate->object().SetPosition(Vec2{none, none});
  steps(2);
  EXPECT_FALSE(Physics::Ray({none, 0}, {1, 0}));
  // Near 1000, neighbouring floats are about 0.00006 apart, so this ray's end falls on its start
  // and it has no direction left.
  EXPECT_FALSE(Physics::Ray({1000, 3}, {1, 0}, 1e-7f));
  EXPECT_TRUE(Physics::InCircle({none, 0}, 1).empty());
}

TEST(Outline, IsCutIntoConvexPiecesThatCoverIt) {
  struct Case {
    std::vector<Vec2> outline;
    float area;
    size_t most;
  };
  std::vector<Vec2> star, disc;
  // Ten corners with radius 3 and 1 in turn, which gives an area of 10 * 3 * 1 * sin(36°) / 2 =
  // 8.8168. It runs clockwise, yet the pieces must not.
  for (int i = 0; i < 10; ++i)
    star.push_back(Vec2{i % 2 ? 1.0f : 3.0f, 0}.Turned(static_cast<float>(i) * -36));  // clockwise
  for (int i = 0; i < 40; ++i) disc.push_back(Vec2{2, 0}.Turned(static_cast<float>(i) * 9));
  // The first outline is an L of 4 by 1 and 1 by 3, area 7, and two pieces are enough. The last
  // one is a line, which must give no pieces at all.
  for (const Case& c : {Case{{{0, 0}, {4, 0}, {4, 4}, {3, 4}, {3, 1}, {0, 1}}, 7, 2}, Case{star, 8.816779f, 7},
                        Case{disc, 12.514759f, 11}, Case{{{0, 0}, {1, 0}, {2, 0}}, 0, 0}}) {
    std::vector<std::vector<Vec2>> pieces = ConvexPieces(c.outline);
    EXPECT_LE(pieces.size(), c.most);
    float area = 0;
    for (const auto& piece : pieces) {
      // Box2D takes at most 8 corners in a polygon by default.
      EXPECT_LE(piece.size(), 8u);
      for (size_t i = 0; i < piece.size(); ++i) {
        Vec2 a = piece[i], b = piece[(i + 1) % piece.size()], d = piece[(i + 2) % piece.size()];
        // The cross product of two sides in a row must not be negative at any corner, so each
        // piece turns only to the left: convex and counterclockwise.
        EXPECT_GE((b - a).x * (d - b).y - (b - a).y * (d - b).x, 0);
        // Each side adds its signed share of the area, positive as a whole for counterclockwise
        // pieces. The sum over all pieces shows gaps and overlaps, as either would change it.
        area += (a.x * b.y - a.y * b.x) / 2;
      }
    }
    EXPECT_NEAR(area, c.area, 0.01f);
  }
}

}  // namespace
