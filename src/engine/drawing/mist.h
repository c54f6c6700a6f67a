#pragma once
#include <vector>

#include "engine/drawing/quad.h"
#include "engine/drawing/world_view.h"

// A soft veil across the whole view, thickest at its object. It isn't drawn: what lies behind takes its colour, so that
// no pixel is filled for it.
class Mist : public Drawn {
 public:
  Mist() { Sorting = SortingLayer::Far; }
  Box Bounds() const override;
};

// What some mists do to all that lies behind them.
class Haze {
 public:
  void Clear();
  void Add(const Mist& mist, const WorldView& view);  // a farther one each time
  bool IsClear() const { return veils_.empty(); }
  // The quad in its new colours, cut where these bend. One with a picture is for the painter's misty program.
  void Veil(const Quad& quad, bool hasPicture, std::vector<Quad>& into) const;

 private:
  struct OneVeil {
    float bottom, middle, top;  // pixels
    Color color;
  };
  void tint(Painter::Vertex& vertex, bool hasPicture) const;

  std::vector<OneVeil> veils_;
  std::vector<float> bends_;  // from below
};
