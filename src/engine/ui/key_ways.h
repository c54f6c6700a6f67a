#pragma once
#include <functional>
#include <vector>

#include "engine/ui/controls.h"

// Tells the mark of the keys where to go, among the controls that can be touched now. `Beside` narrows them down, so it
// is the last question.
class KeyWays {
 public:
  KeyWays();

  Ref<Object> Window() const { return window_; }  // in which all of them lie

  // Where the mark begins in a new window: the least rank first, then the first row.
  Ref<Control> First(const std::function<float(const Control&)>& rank);
  Ref<Control> Nearest(const Ref<ScrollView>& list, Vec2 from);  // in that list, if it has any

  // The nearest in that direction, rather straight ahead than aside, or none. From within a list, what lies outside of
  // it is reached only from its end.
  Ref<Control> Beside(const Ref<Control>& from, Vec2 way, const std::function<bool(const Control&)>& isClosed);

  static bool IsRingOpen();                          // of signs, over somebody's head, say
  static bool ComesIntoReach(const Object& object);  // scrolls its list until it is seen
  static bool IsUpright(const Control& control);     // the slider of a long text, say, which lies between other things

 private:
  struct Found {
    Ref<Control> control;
    Vec2 middle;
    bool isCut;                    // its list would have to move
    std::pair<float, float> cost;  // of going there
  };
  class Search;

  Ref<Control> cheapest(bool (*isInReach)(const Object&));
  Ref<Control> besideInRing(const Ref<Control>& from, float way) const;
  void keepAhead(const Control& from, const Box& box, Vec2 way);

  std::vector<Found> found_;
  Ref<Object> window_;
};
