// Draws every SVG file below a folder and writes all of them into one file for the game
// (engine/pictures/picture_file.h). A drawing that hasn't changed is taken over from the file as it was. Photographs
// (.jpg) come in as they are, a pixel for a drawing unit, with their pivot in the middle.
//
//   draw_pictures FOLDER FILE
//
// FOLDER/sharpness.txt tells how many pixels a drawing unit gets: a beginning of paths and a number a line, the last
// line that fits counts. slices.txt in any folder gives borders of nine-slices: name, left, top, right, bottom.
// FOLDER/dyed.txt names drawings that are wanted in other colours too (engine/pictures/dyes.h).
#include <SDL.h>
#include <SDL_image.h>

#include <algorithm>
#include <atomic>
#include <cmath>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <map>
#include <mutex>
#include <set>
#include <sstream>
#include <thread>

#include "engine/pictures/dyes.h"
#include "engine/pictures/picture_file.h"
#include "patches.h"

namespace {
namespace fs = std::filesystem;

struct Border {
  float left = 0, top = 0, right = 0, bottom = 0;
};
struct Drawing {
  std::string path, text;
  StoredPicture stored;
  std::string bytes;                      // patches and packed pixels
  const StoredPicture* before = nullptr;  // in the old file, when nothing has changed
  std::string mistake;
};

std::string readFile(const fs::path& path) {
  std::ifstream in(path, std::ios::binary);
  std::stringstream text;
  text << in.rdbuf();
  return text.str();
}

// Calls back with every line that says something, as a stream.
template <class Use>
void eachLine(const fs::path& path, Use use) {
  std::ifstream in(path);
  for (std::string line; std::getline(in, line);) {
    if (line.empty() || line[0] == '#') continue;
    std::istringstream words(line);
    use(words);
  }
}

std::vector<std::pair<std::string, float>> readSharpness(const fs::path& folder) {
  std::vector<std::pair<std::string, float>> list;
  eachLine(folder / "sharpness.txt", [&](std::istream& line) {
    std::string start;
    float pixels = 1;
    line >> start >> pixels;
    list.emplace_back(start == "." ? "" : start, pixels);
  });
  return list;
}

void readBorders(const fs::path& file, const std::string& folder, std::map<std::string, Border>& borders) {
  eachLine(file, [&](std::istream& line) {
    std::string name;
    Border b;
    if (line >> name >> b.left >> b.top >> b.right >> b.bottom) borders[folder + name] = b;
  });
}

constexpr uint64_t kCut = 0xcbf29ce48422232eull;  // another number has all drawn again, as when patches are cut anew

uint64_t hash(const std::string& text, uint64_t seed) {
  for (unsigned char c : text) seed = (seed ^ c) * 0x100000001b3ull;
  return seed;
}

using Sharpness = std::vector<std::pair<std::string, float>>;

Drawing drawing(std::string path, std::string text, const Sharpness& sharpness) {
  Drawing d;
  d.path = std::move(path);
  d.text = std::move(text);
  for (const auto& [start, pixels] : sharpness)
    if (d.path.starts_with(start)) d.stored.scale = pixels;
  d.stored.source = hash(d.text, kCut + static_cast<uint64_t>(d.stored.scale * 1000));
  return d;
}

void addDyed(const fs::path& folder, const Sharpness& sharpness, std::vector<Drawing>& drawings) {
  const Dyes dyes(folder.string());
  for (const std::string& path : dyes.Listed()) {
    const Dyes::Parts parts = Dyes::Split(path);
    std::string mistake;
    Drawing d = drawing(path, dyes.Apply(readFile(folder / (parts.plain + ".svg")), parts.dye, mistake), sharpness);
    d.mistake = mistake;
    drawings.push_back(std::move(d));
  }
}

std::vector<Drawing> findDrawings(const fs::path& folder) {
  const Sharpness sharpness = readSharpness(folder);
  std::map<std::string, Border> borders;
  std::vector<Drawing> drawings;
  for (const auto& entry : fs::recursive_directory_iterator(folder)) {
    const std::string name = fs::relative(entry.path(), folder).generic_string();
    if (entry.path().filename() == "slices.txt") readBorders(entry.path(), name.substr(0, name.size() - 10), borders);
    if (entry.path().extension() != ".svg" && entry.path().extension() != ".jpg") continue;
    drawings.push_back(drawing(name.substr(0, name.size() - 4), readFile(entry.path()), sharpness));
  }
  addDyed(folder, sharpness, drawings);
  std::ranges::sort(drawings, [](const Drawing& a, const Drawing& b) { return a.path < b.path; });
  for (Drawing& d : drawings)
    if (auto b = borders.find(d.path); b != borders.end()) {
      d.stored.left = b->second.left;
      d.stored.top = b->second.top;
      d.stored.right = b->second.right;
      d.stored.bottom = b->second.bottom;
    }
  return drawings;
}

// What was drawn before and is still the same. False when it must be drawn anew.
bool takeOver(Drawing& d, const PictureFile& old) {
  const auto& all = old.Pictures();
  auto found = std::ranges::lower_bound(all, d.path, {}, [&](const StoredPicture& p) { return old.Path(p); });
  if (found == all.end() || old.Path(*found) != d.path || found->source != d.stored.source) return false;
  StoredPicture now = *found;
  now.left = d.stored.left;
  now.top = d.stored.top;
  now.right = d.stored.right;
  now.bottom = d.stored.bottom;
  d.stored = now;
  d.before = &*found;
  return true;
}

// Shades that lie over each other let a trace of light through, which nobody sees, but which would have all behind them
// drawn.
uint32_t multiplied(const uint8_t* rgba) {
  constexpr uint32_t kTrace = 3;
  const uint32_t a = rgba[3] > 255 - kTrace ? 255 : rgba[3] < kTrace ? 0 : rgba[3];
  auto part = [&](int i) { return (rgba[i] * a + 127) / 255; };
  return part(0) | part(1) << 8 | part(2) << 16 | a << 24;
}

bool takePixels(Drawing& d, SDL_Surface* drawn, Pixels& into) {
  SDL_Surface* plain = drawn ? SDL_ConvertSurfaceFormat(drawn, SDL_PIXELFORMAT_RGBA32, 0) : nullptr;
  SDL_FreeSurface(drawn);
  if (!plain) {
    d.mistake = SDL_GetError();
    return false;
  }
  into.width = plain->w;
  into.height = plain->h;
  into.colors.resize(static_cast<size_t>(plain->w * plain->h));
  for (int y = 0; y < plain->h; ++y)
    for (int x = 0; x < plain->w; ++x)
      into.colors[static_cast<size_t>(y * plain->w + x)] =
          multiplied(static_cast<const uint8_t*>(plain->pixels) + y * plain->pitch + x * 4);
  SDL_FreeSurface(plain);
  return true;
}

SDL_RWops* inMemory(const Drawing& d) { return SDL_RWFromConstMem(d.text.data(), static_cast<int>(d.text.size())); }

bool takePhotograph(Drawing& d, Pixels& into) {
  StoredPicture& s = d.stored;
  if (!takePixels(d, IMG_Load_RW(inMemory(d), 1), into)) return false;
  s.width = static_cast<float>(into.width);
  s.height = static_cast<float>(into.height);
  s.pivotX = s.width / 2;
  s.pivotY = s.height / 2;
  s.scale = 1;
  return true;
}

bool drawSvg(Drawing& d, Pixels& into) {
  StoredPicture& s = d.stored;
  const size_t box = d.text.find("viewBox=\"");
  float left = 0, top = 0;
  if (box == std::string::npos ||
      std::sscanf(d.text.c_str() + box + 9, "%f %f %f %f", &left, &top, &s.width, &s.height) != 4 || s.width <= 0 ||
      s.height <= 0) {
    d.mistake = "no viewBox";
    return false;
  }
  for (const char* element : {"<text", "<use", "<image", "<clipPath", "<mask", "<filter", "<pattern"})
    if (d.text.find(element) != std::string::npos) {
      d.mistake = std::string(element) + "> would be left out; make it a path";
      return false;
    }
  constexpr float kMostColumns = 2000, kMostRows = 1000;  // what a sheet of the game has room for
  s.scale = std::min({s.scale, kMostColumns / s.width, kMostRows / s.height});
  s.pivotX = -left;
  s.pivotY = s.height + top;
  const int width = std::max(1, static_cast<int>(std::ceil(s.width * s.scale - 0.01f)));
  const int height = std::max(1, static_cast<int>(std::ceil(s.height * s.scale - 0.01f)));
  if (!takePixels(d, IMG_LoadSizedSVG_RW(inMemory(d), width, height), into)) return false;
  s.scale =
      std::min(static_cast<float>(width) / s.width, static_cast<float>(height) / s.height);  // as it really was drawn
  return true;
}

// The first and the last column, and one beyond, that show anything in some rows; both 0 when none does.
std::pair<int, int> extent(const Pixels& p, int fromRow, int toRow) {
  int first = p.width, last = -1;
  for (int y = fromRow; y < toRow; ++y) {
    const uint32_t* row = &p.colors[static_cast<size_t>(y * p.width)];
    int x = 0;
    while (x < first && !row[x]) ++x;
    first = std::min(first, x);
    x = p.width - 1;
    while (x > last && !row[x]) --x;
    last = std::max(last, x);
  }
  return last < first ? std::pair{0, 0} : std::pair{first, last + 1};
}

// Keeps what shows.
void trim(StoredPicture& s, const Pixels& p) {
  const auto [first, end] = extent(p, 0, p.height);
  if (first == end) return;
  int top = 0, bottom = p.height;
  while (extent(p, top, top + 1).second == 0) ++top;
  while (extent(p, bottom - 1, bottom).second == 0) --bottom;
  s.x = static_cast<uint16_t>(first);
  s.y = static_cast<uint16_t>(top);
  s.columns = static_cast<uint16_t>(end - first);
  s.rows = static_cast<uint16_t>(bottom - top);
}

int areaOf(const std::vector<Patch>& patches) {
  int area = 0;
  for (const Patch& p : patches) area += p.columns * p.rows;
  return area;
}

bool isLarge(const StoredPicture& s) {
  constexpr float kWorthIt = 150;  // drawing units, which are what a screen sees
  return static_cast<float>(std::min(s.columns, s.rows)) >= kWorthIt * s.scale;
}

void draw(Drawing& d) {
  Pixels pixels;
  const bool isPhotograph = d.text.starts_with("\xFF\xD8");
  if (!d.mistake.empty() || !(isPhotograph ? takePhotograph(d, pixels) : drawSvg(d, pixels))) return;
  trim(d.stored, pixels);
  if (!d.stored.columns) return;
  std::vector<uint32_t> kept;
  kept.reserve((d.stored.columns + size_t{2}) * (d.stored.rows + size_t{2}));
  for (int y = -1; y <= d.stored.rows; ++y)
    for (int x = -1; x <= d.stored.columns; ++x) kept.push_back(pixels.At(d.stored.x + x, d.stored.y + y));
  d.stored.corner = EmptyCorner(d.stored, pixels);
  std::vector<Patch> patches = CutPatches(d.stored, pixels);
  const Patch whole{0, 0, d.stored.columns, d.stored.rows};
  const std::vector<Patch> solids = FindSolids(d.stored, pixels);
  d.stored.solids = static_cast<uint32_t>(solids.size());
  std::vector<Patch> hull;
  if (solids.empty() && isLarge(d.stored)) hull = FindHull(d.stored, pixels, areaOf(patches));
  if (!hull.empty()) patches = {whole};
  d.stored.patches = static_cast<uint32_t>(patches.size());
  d.stored.hullEdges = static_cast<uint32_t>(hull.size());
  patches.insert(patches.end(), solids.begin(), solids.end());
  patches.insert(patches.end(), hull.begin(), hull.end());
  d.bytes.assign(reinterpret_cast<const char*>(patches.data()), patches.size() * sizeof(Patch));
  d.bytes += PackPixels(kept.data(), kept.size());
}

void drawAll(const std::vector<Drawing*>& waiting) {
  std::atomic<size_t> next = 0;
  std::vector<std::thread> threads;
  for (unsigned i = 0; i < std::max(1u, std::thread::hardware_concurrency()); ++i)
    threads.emplace_back([&] {
      for (size_t k; (k = next++) < waiting.size();) draw(*waiting[k]);
    });
  for (std::thread& t : threads) t.join();
}

bool sameAsBefore(const std::vector<Drawing>& drawings, const PictureFile& old) {
  if (drawings.size() != old.Pictures().size()) return false;
  for (size_t i = 0; i < drawings.size(); ++i) {
    const StoredPicture &a = drawings[i].stored, &b = old.Pictures()[i];
    if (a.source != b.source || old.Path(b) != drawings[i].path || a.left != b.left || a.top != b.top ||
        a.right != b.right || a.bottom != b.bottom)
      return false;
  }
  return true;
}
}  // namespace

int main(int count, char** arguments) {
  if (count != 3) {
    std::fprintf(stderr, "draw_pictures FOLDER FILE\n");
    return 2;
  }
  const std::string file = arguments[2];
  std::vector<Drawing> drawings = findDrawings(arguments[1]);
  PictureFile old;
  old.Open(file);
  std::vector<Drawing*> waiting;
  for (Drawing& d : drawings)
    if (!takeOver(d, old)) waiting.push_back(&d);
  if (waiting.empty() && sameAsBefore(drawings, old)) return 0;
  drawAll(waiting);

  std::vector<StoredPicture> stored;
  std::vector<std::string> paths;
  std::vector<std::string> all;
  std::set<std::string> told;  // dyed ones share the mistakes of the plain one
  size_t mistakes = 0, bytes = 0;
  for (Drawing& d : drawings) {
    if (!d.mistake.empty()) {
      const std::string mistake = Dyes::Split(d.path).plain + ".svg can't be drawn: " + d.mistake;
      if (told.insert(mistake).second) std::fprintf(stderr, "error: pictures/%s\n", mistake.c_str());
      ++mistakes;
      continue;
    }
    stored.push_back(d.stored);
    paths.push_back(d.path);
    all.push_back(d.before ? old.Read(*d.before) : std::move(d.bytes));
    bytes += all.back().size();
  }
  fs::create_directories(fs::path(file).parent_path());
  if (!PictureFile::Write(file, stored, paths, all)) {
    std::fprintf(stderr, "%s can't be written\n", file.c_str());
    return 1;
  }
  std::printf("drew %zu of %zu pictures, %.1f MB\n", waiting.size() - mistakes, drawings.size(),
              static_cast<double>(bytes) / 1e6);
  return mistakes ? 1 : 0;
}
