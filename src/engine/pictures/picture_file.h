#pragma once
#include <algorithm>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

// All drawings of the game in one file, as pixels: written when the game is built, mapped into memory while it runs.
// Only the part of a drawing that holds anything is kept, with a border of one pixel so that neighbours never shine
// through.
struct StoredPicture {
  uint32_t path = 0, pathLength = 0;               // in the file's list of names
  float width = 0, height = 0;                     // drawing units
  float pivotX = 0, pivotY = 0;                    // from the lower left
  float left = 0, top = 0, right = 0, bottom = 0;  // borders of a nine-slice
  float scale = 1;                                 // pixels to a drawing unit
  uint16_t x = 0, y = 0, columns = 0, rows = 0;    // the kept part, in pixels from the upper left, without its border

  float corner = 0;  // nothing is in its corners, up to this share of the sides of the kept part
  uint32_t patches = 0, solids = 0, hullEdges = 0;  // how many Patches of each kind stand before its pixels

  uint64_t source = 0;  // tells a changed drawing
  uint64_t at = 0, length = 0;
};

// Large drawings are mostly air. Drawn as the few upright patches that hold something, they cost far less. In pixels of
// the kept part, from its upper left. Solids are parts through which nothing shows; they may overlap. Of what is made
// of light, parts with slanted sides hold more closely what shows: its hull, an upper and a lower edge each.
struct Patch {
  uint16_t x = 0, y = 0, columns = 0, rows = 0;
};

class PictureFile {
 public:
  PictureFile() = default;
  ~PictureFile();
  PictureFile(const PictureFile&) = delete;
  PictureFile& operator=(const PictureFile&) = delete;

  bool Open(const std::string& path);  // false: missing, or written by another version
  const std::vector<StoredPicture>& Pictures() const { return pictures_; }  // sorted by path
  std::string_view Path(const StoredPicture& p) const { return {names_.data() + p.path, p.pathLength}; }

  // A picture's patches and pixels. Read when they are needed; any thread may.
  std::string Read(const StoredPicture& p) const;
  static std::vector<Patch> PatchesIn(const StoredPicture& p, std::string_view bytes);
  static std::vector<Patch> SolidsIn(const StoredPicture& p, std::string_view bytes);
  static std::vector<Patch> HullEdgesIn(const StoredPicture& p, std::string_view bytes);
  static std::string_view PackedIn(const StoredPicture& p, std::string_view bytes) {
    return bytes.substr(std::min(bytes.size(), (p.patches + size_t{p.solids} + p.hullEdges) * sizeof(Patch)));
  }

  // `bytes` belong to the pictures in their order. Replaces the file at once or not at all.
  static bool Write(const std::string& path, std::vector<StoredPicture> pictures, const std::vector<std::string>& paths,
                    const std::vector<std::string>& bytes);

 private:
  int file_ = -1;
  std::string names_;
  std::vector<StoredPicture> pictures_;
};

// Pixels of flat drawings, four bytes each, made small so that they unpack faster than they could be read.
std::string PackPixels(const uint32_t* pixels, size_t count);
bool UnpackPixels(std::string_view packed, uint32_t* pixels, size_t count);  // false: broken data
