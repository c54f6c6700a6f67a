#pragma once
#include <vector>

#include "engine/ui/graphics.h"

class GUIItemsLoader;
class ValueBar;

// Lays the bag's window out for what it is opened with. Alone it is wide, with the chosen thing's paper at its right
// and a page about the player; beside a chest, a shop or recipes it keeps to the left.
class BagLayout : public Component {
 public:
  Ref<GUIItemsLoader> List;
  Ref<UiRect> Grid;
  int WideColumns = 7, NarrowColumns = 4;
  float NarrowScale = 0.82f;
  std::vector<Ref<Object>> OnlyWide, OnlyOwn;  // parts that need the room; parts of the player's own bag
  Ref<UiRect> PaperPlace;                      // where the chosen thing is told of
  float PaperRight = 0, PaperMiddle = 0;
  Ref<Object> Things, MePage, MeMark;
  Ref<ValueBar> HealthBar, EnergyBar, FoodBar;

  void ShowMe(bool on);

  void enabled() override;
  void frame() override;

 private:
  void layOut();
  void showCondition() const;
};

// Lays the paper about an item into the bag where that has a place for it, and over everything else where not.
class PaperPlacer : public Component {
 public:
  Ref<UiRect> Paper;
  std::vector<Ref<Object>> OnlyFloating;  // a shade and a way to close it

  void enabled() override { lateFrame(); }
  void lateFrame() override;
};
