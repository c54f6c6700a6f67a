#pragma once
#include <string>
#include <string_view>

#include "engine/base/vec.h"
#include "engine/data/value.h"

// A drawing of data/pictures, named by its path without ending ("icons/milk"). Its pivot, size and place on a sheet
// were worked out when the game was built. Cheap to copy and compare; empty where there is none.
//
// Drawings can be dyed. A folder before the name tells how: "people/wear/shirt-teal/tee" is people/wear/tee in which
// the colours of `shirt` were swapped for those of `teal` (data/pictures/dyes.txt); "hair-brown+skin-tan" does two. The
// dyed drawings that there are stand in data/pictures/dyed.txt.
class Picture {
 public:
  struct Info;
  Picture() = default;
  explicit Picture(const Info* info) : info_(info) {}

  static Picture Load(std::string_view path);  // none, and a line in the log, when there is none
  static bool Exists(std::string_view path);
  // Pixels made by the running game: screenshots, previews, downloads. One of the same name is replaced.
  static Picture FromPixels(std::string name, int width, int height, const unsigned char* rgba);

  explicit operator bool() const { return info_; }
  bool operator==(const Picture&) const = default;
  std::string Name() const;  // "milk"
  std::string Path() const;  // "icons/milk"
  Vec2 Size() const;         // in drawing units, 100 to a unit of the world
  Vec2 Pivot() const;        // from the lower left corner, in drawing units
  const Info* info() const { return info_; }

 private:
  const Info* info_ = nullptr;
};
template <>
struct ValueOf<Picture> {
  static void read(Picture& picture, const Data& data, Reading& reading);
};
