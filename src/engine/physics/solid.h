#pragma once
#include <box2d/box2d.h>

#include <vector>

#include "engine/physics/body.h"
#include "engine/physics/collider.h"

// What the physical world is made of, as its own sources see it.

struct BuiltCollider;

// A Body with all colliders that belong to it, or a single collider that belongs to none. One b2Body each.
struct Solid {
  b2Body* body = nullptr;
  Object* object = nullptr;  // has its place
  Body* mover = nullptr;
  std::vector<Collider*> colliders;
  Vec2 place;                 // what the object and the b2Body agreed on last
  float turn = 0, angle = 0;  // degrees of the object, radians of the b2Body
  bool wasAwake = true, hasTrigger = false, wasMoved = false;
  bool stirred = false;  // moved or changed since touches were compared
  bool hasTarget = false;
  Vec2 target;  // where a MoveTo leads
  // Where it was after the last two steps, for drawing in between.
  Vec2 lastPlace, placeBefore;
  float lastTurn = 0, turnBefore = 0;
  // What the b2Body was last told of the fields of its Body.
  BodyKind kind = BodyKind::Dynamic;
  float mass = 0, gravityScale = 1, drag = 0, angularDrag = 0;
  bool fixedRotation = false, simulated = true, frozen = false;

  bool StandsStill() const { return body->GetType() != b2_dynamicBody; }
};

// One convex shape of a collider.
struct Piece {
  Collider* collider = nullptr;
  b2Fixture* fixture = nullptr;
  // Ground that touches this piece of ground (seams.cpp), as it was when `seenGround` was the count of its changes.
  std::vector<const b2Fixture*> neighbours;
  uint32_t seenGround = 0;
};

struct BuiltCollider {
  Solid* solid = nullptr;
  std::vector<std::unique_ptr<Piece>> pieces;
  Object::Matrix toBody;  // from the collider's object to the b2Body
  float numbers[4]{};     // of its Form
  std::vector<Vec2> points;
  bool isTrigger = false;
  float friction = 0, bounce = 0, density = 0;
  int layer = 0;
  bool waiting = true;   // to be built or built anew
  uint32_t askedAt = 0;  // the step in which `isHeard` was found out
  bool isHeard = false;
};

// Box2D stops the program when it meets a number that is none.
inline bool IsSound(Vec2 v) { return std::abs(v.x) < 1e7f && std::abs(v.y) < 1e7f; }
inline b2Vec2 ToB2(Vec2 v) { return {v.x, v.y}; }
inline Vec2 FromB2(b2Vec2 v) { return {v.x, v.y}; }
inline Solid& SolidOf(const b2Body& body) {
  return *reinterpret_cast<Solid*>(const_cast<b2Body&>(body).GetUserData().pointer);
}
inline Piece& PieceOf(const b2Fixture& fixture) {
  return *reinterpret_cast<Piece*>(const_cast<b2Fixture&>(fixture).GetUserData().pointer);
}
