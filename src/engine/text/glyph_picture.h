#pragma once
#include <cstdint>
#include <vector>

#include "engine/text/faces.h"

// One letter drawn for the very pixels that it covers.
struct GlyphPicture {
  // What it depends on, all in whole steps so that equal letters are drawn once.
  struct Wanted {
    static constexpr int kSizeSteps = 4, kShiftSteps = 4, kGrowthSteps = 8;
    uint16_t id = 0;
    uint16_t size = 0;    // of the font, in quarters of a pixel
    uint8_t face = 0;     // Face::Kind
    uint8_t shift = 0;    // to the right, in quarters of a pixel
    uint16_t growth = 0;  // of its strokes on each side, in eighths of a pixel
    bool operator==(const Wanted&) const = default;
    uint64_t Packed() const {
      return id | uint64_t{size} << 16 | uint64_t{growth} << 32 | uint64_t{face} << 48 | uint64_t{shift} << 56;
    }
  };
  int left = 0, top = 0;  // of the first pixel, from the letter's origin; y up
  int width = 0, height = 0;
  std::vector<unsigned char> coverage;  // rows from the top

  static GlyphPicture Draw(const Wanted& wanted);
};
