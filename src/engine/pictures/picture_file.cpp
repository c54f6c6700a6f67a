#include "engine/pictures/picture_file.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <cstdio>
#include <cstring>
#include <fstream>

namespace {
struct Head {
  char kind[8] = {'Q', 'P', 'I', 'C', '0', '0', '0', '7'};
  uint64_t pictures = 0, names = 0;  // how many, and bytes of names
};
}  // namespace

// The whole piece, or nothing.
static bool readAt(int file, uint64_t at, void* into, size_t size) {
  char* to = static_cast<char*>(into);
  while (size > 0) {
    const ssize_t got = pread(file, to, size, static_cast<off_t>(at));
    if (got <= 0) return false;
    to += got;
    at += static_cast<uint64_t>(got);
    size -= static_cast<size_t>(got);
  }
  return true;
}

PictureFile::~PictureFile() {
  if (file_ >= 0) close(file_);
}

bool PictureFile::Open(const std::string& path) {
  file_ = open(path.c_str(), O_RDONLY | O_CLOEXEC);
  struct stat about {};
  Head head;
  if (file_ < 0 || fstat(file_, &about) != 0 || !readAt(file_, 0, &head, sizeof head)) return false;
  const uint64_t size = static_cast<uint64_t>(about.st_size);
  if (std::memcmp(head.kind, Head{}.kind, sizeof head.kind) != 0 || head.pictures > size / sizeof(StoredPicture) ||
      head.names > size)
    return false;
  pictures_.resize(head.pictures);
  names_.resize(head.names);
  const size_t listed = pictures_.size() * sizeof(StoredPicture);
  const bool isSound =
      readAt(file_, sizeof head, pictures_.data(), listed) &&
      readAt(file_, sizeof head + listed, names_.data(), names_.size()) &&
      std::ranges::all_of(pictures_, [&](const StoredPicture& p) {
        return p.path + uint64_t{p.pathLength} <= head.names && p.at <= size && p.length <= size - p.at;
      });
  if (!isSound) pictures_.clear();
  return isSound;
}

std::string PictureFile::Read(const StoredPicture& p) const {
  std::string bytes(p.length, '\0');
  if (!readAt(file_, p.at, bytes.data(), bytes.size())) bytes.clear();
  return bytes;
}

static std::vector<Patch> readPatches(std::string_view bytes, size_t first, size_t count) {
  const size_t end = std::min(first + count, bytes.size() / sizeof(Patch));
  std::vector<Patch> patches(end - std::min(first, end));
  if (!patches.empty()) std::memcpy(patches.data(), &bytes[first * sizeof(Patch)], patches.size() * sizeof(Patch));
  return patches;
}
std::vector<Patch> PictureFile::PatchesIn(const StoredPicture& p, std::string_view bytes) {
  return readPatches(bytes, 0, p.patches);
}
std::vector<Patch> PictureFile::SolidsIn(const StoredPicture& p, std::string_view bytes) {
  return readPatches(bytes, p.patches, p.solids);
}
std::vector<Patch> PictureFile::HullEdgesIn(const StoredPicture& p, std::string_view bytes) {
  return readPatches(bytes, p.patches + size_t{p.solids}, p.hullEdges);
}

bool PictureFile::Write(const std::string& path, std::vector<StoredPicture> pictures,
                        const std::vector<std::string>& paths, const std::vector<std::string>& bytes) {
  Head head;
  head.pictures = pictures.size();
  std::string names;
  for (size_t i = 0; i < pictures.size(); ++i) {
    pictures[i].path = static_cast<uint32_t>(names.size());
    pictures[i].pathLength = static_cast<uint32_t>(paths[i].size());
    names += paths[i];
  }
  head.names = names.size();
  uint64_t at = sizeof head + pictures.size() * sizeof(StoredPicture) + names.size();
  for (size_t i = 0; i < pictures.size(); ++i) {
    pictures[i].at = at;
    pictures[i].length = bytes[i].size();
    at += bytes[i].size();
  }

  const std::string unfinished = path + "." + std::to_string(getpid());
  std::ofstream out(unfinished, std::ios::binary);
  out.write(reinterpret_cast<const char*>(&head), sizeof head);
  out.write(reinterpret_cast<const char*>(pictures.data()),
            static_cast<std::streamsize>(pictures.size() * sizeof(StoredPicture)));
  out << names;
  for (const std::string& p : bytes) out.write(p.data(), static_cast<std::streamsize>(p.size()));
  out.close();
  if (out && std::rename(unfinished.c_str(), path.c_str()) == 0) return true;
  std::remove(unfinished.c_str());
  return false;
}

// --- packing: most pixels are like their left neighbour; the rest are mostly colours that came shortly before
namespace {
enum : uint8_t {
  kSeen = 0x00,     // + place in the table of colours
  kRun = 0x40,      // + length - 1
  kChange = 0x80,   // + red, green and blue by -2 to 1
  kLongRun = 0xfe,  // + two bytes
  kColor = 0xff     // + four bytes
};
struct Coder {
  std::array<uint32_t, 64> seen{};
  uint32_t last = 0;
  static size_t place(uint32_t color) { return (color * 2654435761u) >> 26; }
};
// A colour changed a little; what overflows a byte stays in it.
uint32_t changed(uint32_t color, int red, int green, int blue) {
  const uint32_t r = (color + static_cast<uint32_t>(red)) & 0xff,
                 g = ((color >> 8) + static_cast<uint32_t>(green)) & 0xff,
                 b = ((color >> 16) + static_cast<uint32_t>(blue)) & 0xff;
  return (color & 0xff000000) | b << 16 | g << 8 | r;
}
int difference(uint32_t a, uint32_t b, int shift) { return static_cast<int8_t>((a >> shift) - (b >> shift)); }
}  // namespace

std::string PackPixels(const uint32_t* pixels, size_t count) {
  std::string out;
  Coder coder;
  auto byte = [&](uint32_t b) { out += static_cast<char>(b); };
  for (size_t i = 0; i < count;) {
    const uint32_t color = pixels[i];
    if (color == coder.last) {
      size_t run = 1;
      while (i + run < count && run < 65535 && pixels[i + run] == color) ++run;
      i += run;
      if (run <= 64) {
        byte(kRun + static_cast<uint32_t>(run) - 1);
      } else {
        byte(kLongRun);
        byte(run & 0xff);
        byte(static_cast<uint32_t>(run >> 8));
      }
      continue;
    }
    const int r = difference(color, coder.last, 0), g = difference(color, coder.last, 8),
              b = difference(color, coder.last, 16);
    auto small = [](int d) { return d >= -2 && d <= 1; };
    uint32_t& seen = coder.seen[Coder::place(color)];
    if (seen == color) {
      byte(kSeen + static_cast<uint32_t>(Coder::place(color)));
    } else if (color >> 24 == coder.last >> 24 && small(r) && small(g) && small(b)) {
      byte(kChange + static_cast<uint32_t>((r + 2) << 4 | (g + 2) << 2 | (b + 2)));
    } else {
      byte(kColor);
      for (int shift = 0; shift < 32; shift += 8) byte(color >> shift & 0xff);
    }
    seen = coder.last = color;
    ++i;
  }
  return out;
}

bool UnpackPixels(std::string_view packed, uint32_t* pixels, size_t count) {
  const uint8_t* in = reinterpret_cast<const uint8_t*>(packed.data());
  const uint8_t* const end = in + packed.size();
  uint32_t* const stop = pixels + count;
  Coder coder;
  while (pixels < stop && in < end) {
    const uint8_t code = *in++;
    size_t run = 0;
    if (code < kRun) {
      coder.last = coder.seen[code];
    } else if (code < kChange) {
      run = code - kRun + size_t{1};
    } else if (code < kLongRun) {
      coder.last = changed(coder.last, (code >> 4 & 3) - 2, (code >> 2 & 3) - 2, (code & 3) - 2);
    } else if (code == kLongRun) {
      if (end - in < 2) return false;
      run = in[0] | static_cast<size_t>(in[1]) << 8;
      in += 2;
    } else {
      if (end - in < 4) return false;
      std::memcpy(&coder.last, in, 4);
      in += 4;
    }
    if (run) {
      if (run > static_cast<size_t>(stop - pixels)) return false;
      pixels = std::fill_n(pixels, run, coder.last);
    } else {
      coder.seen[Coder::place(coder.last)] = coder.last;
      *pixels++ = coder.last;
    }
  }
  return pixels == stop && in == end;
}
