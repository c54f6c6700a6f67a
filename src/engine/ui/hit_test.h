#pragma once
#include "engine/ui/ui_walk.h"

// Finds the element that a touch at one point of the screen meets: the frontmost one that catches touches.
class HitTest : public UiVisitor {
 public:
  explicit HitTest(Vec2 point) : point_(point) { VisitAll(); }
  Ref<Object> Met() const { return met_; }

  // Whether a touch in the middle of an element meets it or something on it.
  static bool Reaches(const Object& element);
  static bool IsStickFree();  // a finger could steer the game
  // The nearest object from there upward with a component that wants this, as a button whose picture was met.
  static Ref<Object> Taker(Ref<Object> met, Wants what, Vec2 point);

 private:
  void enter(const UiElement& element) override;

  Vec2 point_;
  Ref<Object> met_;
};
