#include "engine/pictures/sheets.h"

#include <malloc.h>

#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>

#include "engine/base/log.h"
#include "engine/drawing/painter_frame.h"
#include "engine/pictures/picture_file.h"
#include "engine/pictures/pictures.h"
#include "engine/pictures/skyline.h"

uint32_t Sheets::frameNumber = 1;

namespace {
using Info = Picture::Info;
constexpr int kSide = 1000;           // of a sheet that small pictures share
constexpr int kMostShared = 120'000;  // pixels; a larger picture has a sheet of its own size, and can go alone
constexpr int kLongestSide = 2048;    // that every graphics chip takes
constexpr size_t kUsualPixels = 6 << 20, kMostPixels = 40 << 20;  // of all sheets, four bytes each
// Pixels that may be unpacked and sent to the graphics chip in a frame before it would be felt.
constexpr size_t kAtOnce = kMostShared, kInOneFrame = 600'000;

struct Sheet {
  int width = 0, height = 0;
  TextureId texture = 0;
  Skyline free{width, height};
  std::vector<const Info*> pictures;
  bool ofPlace = false;  // as all its pictures

  size_t Pixels() const { return static_cast<size_t>(width) * static_cast<size_t>(height); }
  uint32_t LastUsed() const {
    uint32_t last = 0;
    for (const Info* i : pictures) last = std::max(last, i->lastUsed);
    return last;
  }
};
std::vector<Sheet> sheets;
size_t spent = 0;  // pixels, this frame
bool waits = false, lacksInterface = false;

size_t pixelsOf(const Info& info) { return (info.stored->columns + size_t{2}) * (info.stored->rows + size_t{2}); }

// Pixels of the screen for one that is stored.
float enlargement(const Info& info, float pixelsPerUnit) { return pixelsPerUnit * 0.01f / info.stored->scale; }
constexpr float kHalvedBelow = 0.45f, kBlurredAbove = 1.2f;
constexpr uint8_t kMostHalvings = 3;

// Which two of a picture's columns or rows make one of its half. The border stays a border.
std::pair<size_t, size_t> sourcesOf(size_t place, size_t inner) {
  if (place == 0) return {0, 0};
  return {std::min(place * 2 - 1, inner + 1), std::min(place * 2, inner + 1)};
}

std::vector<uint32_t> halved(const std::vector<uint32_t>& colors, size_t columns, size_t rows) {
  constexpr uint32_t kEveryOther = 0x00FF00FF, kRounding = 0x00020002;
  const size_t width = (columns + 1) / 2 + 2, height = (rows + 1) / 2 + 2;
  std::vector<uint32_t> half(width * height);
  for (size_t y = 0; y < height; ++y) {
    const auto [above, below] = sourcesOf(y, rows);
    const uint32_t *first = &colors[above * (columns + 2)], *second = &colors[below * (columns + 2)];
    for (size_t x = 0; x < width; ++x) {
      const auto [left, right] = sourcesOf(x, columns);
      uint32_t low = kRounding, high = kRounding;
      for (const uint32_t color : {first[left], first[right], second[left], second[right]}) {
        low += color & kEveryOther;
        high += color >> 8 & kEveryOther;
      }
      half[y * width + x] = (low >> 2 & kEveryOther) | (high >> 2 & kEveryOther) << 8;
    }
  }
  return half;
}

// --- large pictures are unpacked beside the game
struct Work {
  std::thread thread;
  std::mutex lock;
  std::condition_variable news;
  std::deque<const Info*> wanted;
  std::vector<std::pair<const Info*, Pictures::Pixels>> done;
  std::vector<const Info*> underWay;  // the game's side: wanted or done
  bool ends = false;

  size_t pixelsDone() const {
    size_t sum = 0;
    for (const auto& [info, pixels] : done) sum += pixels.colors.size();
    return sum;
  }
  // It keeps only a frame ahead of the game: what waits takes memory.
  void Run() {
    std::unique_lock guard(lock);
    while (true) {
      news.wait(guard, [&] { return ends || (!wanted.empty() && pixelsDone() < kInOneFrame); });
      if (ends) return;
      const Info* next = wanted.front();
      wanted.pop_front();
      guard.unlock();
      Pictures::Pixels pixels = Pictures::Read(*next);
      guard.lock();
      done.emplace_back(next, std::move(pixels));
    }
  }
  void Want(const Info& info) {
    if (std::ranges::find(underWay, &info) != underWay.end()) return;
    underWay.push_back(&info);
    if (!thread.joinable()) thread = std::thread([this] { Run(); });
    std::lock_guard guard(lock);
    wanted.push_back(&info);
    news.notify_one();
  }
  ~Work() { End(); }  // also where somebody else ends the program
  void End() {
    if (!thread.joinable()) return;
    {
      std::lock_guard guard(lock);
      ends = true;
      news.notify_one();
    }
    thread.join();
    wanted.clear();
    done.clear();
    underWay.clear();
    ends = false;
  }
};
Work work;

// --- places
void giveBack(auto isDoneWith) {
  std::erase_if(sheets, [&](const Sheet& sheet) {
    if (!isDoneWith(sheet)) return false;
    for (const Info* i : sheet.pictures) {
      i->texture = 0;
      i->patches = {};
      i->solids = {};
      i->hull = {};
    }
    Painter::FreeTexture(sheet.texture);
    return true;
  });
}

// Those that weren't needed for longest make room for it. None while all that there may be are in use.
Sheet* addSheet(int width, int height) {
  constexpr uint32_t kWhile = 2;  // frames
  Sheet sheet{width, height};
  while (!sheets.empty() && Sheets::Pixels() + sheet.Pixels() > kUsualPixels) {
    const Sheet& oldest = *std::ranges::min_element(sheets, {}, &Sheet::LastUsed);
    if (Sheets::frameNumber - oldest.LastUsed() < kWhile) break;
    giveBack([texture = oldest.texture](const Sheet& one) { return one.texture == texture; });
  }
  if (Sheets::Pixels() + sheet.Pixels() > kMostPixels) return nullptr;
  sheet.texture = Painter::MakeTexture(width, height, false);
  return &sheets.emplace_back(std::move(sheet));
}

Sheet* findRoom(int width, int height, bool ofPlace, Skyline::Place& place) {
  const bool shares = width * height <= kMostShared && std::max(width, height) <= kSide;
  for (Sheet& sheet : sheets)
    if (shares && sheet.ofPlace == ofPlace && sheet.free.Take(width, height, place)) return &sheet;
  Sheet* sheet = shares ? addSheet(kSide, kSide) : addSheet(width, height);
  if (sheet) sheet->free.Take(width, height, place);
  return sheet;
}

// Its room stays taken until its sheet is given back.
void takeOff(const Info& info) {
  for (Sheet& sheet : sheets) std::erase(sheet.pictures, &info);
}

bool isAsWanted(const Info& info) { return info.texture && info.halvings <= info.wantedHalvings; }

void put(const Info& info, Pictures::Pixels pixels) {
  if (pixels.isDamaged) Log::Error("The picture ", info.path, " is damaged");
  const StoredPicture& s = *info.stored;
  const int shrink = 1 << info.wantedHalvings;
  const int width = (s.columns + shrink - 1) / shrink + 2, height = (s.rows + shrink - 1) / shrink + 2;
  if (std::max(width, height) > kLongestSide)
    return Log::Error("The picture ", info.path, " is too large; see sharpness.txt");
  Skyline::Place place;
  Sheet* sheet = findRoom(width, height, info.ofPlace, place);
  if (!sheet) return;
  size_t columns = s.columns, rows = s.rows;
  for (int i = 0; i < info.wantedHalvings; ++i) {
    pixels.colors = halved(pixels.colors, columns, rows);
    columns = (columns + 1) / 2, rows = (rows + 1) / 2;
  }
  if (info.texture) takeOff(info);
  Painter::UpdateTexture(sheet->texture, place.x, place.y, width, height,
                         reinterpret_cast<const unsigned char*>(pixels.colors.data()));
  sheet->pictures.push_back(&info);
  sheet->ofPlace = info.ofPlace;
  info.halvings = info.wantedHalvings;
  const float share = 1 / static_cast<float>(shrink);
  const Vec2 corner =
      Vec2{static_cast<float>(place.x + 1), static_cast<float>(place.y + 1)} -
      Vec2{static_cast<float>(s.x), static_cast<float>(s.y)} * share;  // upper left of the whole drawing
  const Vec2 sheetSize{static_cast<float>(sheet->width), static_cast<float>(sheet->height)};
  const Vec2 end = corner + Vec2{s.width, s.height} * s.scale * share;
  info.uvMin = {corner.x / sheetSize.x, end.y / sheetSize.y};
  info.uvMax = {end.x / sheetSize.x, corner.y / sheetSize.y};
  info.patches = std::move(pixels.patches);
  info.solids = std::move(pixels.solids);
  info.hull = std::move(pixels.hull);
  info.texture = sheet->texture;
}

void want(const Info& info, float pixelsPerUnit, Sheets::For user) {
  info.ofPlace = user == Sheets::For::World;
  info.wantedHalvings = 0;
  for (float size = enlargement(info, pixelsPerUnit); size < kHalvedBelow && info.wantedHalvings < kMostHalvings;
       size *= 2)
    ++info.wantedHalvings;
}
}  // namespace

void Sheets::Start(bool waitForAll) {
  waits = waitForAll;
  mallopt(M_MMAP_THRESHOLD, kMostShared * 4);  // else the room of large pictures that are gone stays with the game
  mallopt(M_TRIM_THRESHOLD, 4 << 20);          // and that of a picture isn't given back only to be asked for anew
}

void Sheets::Stop() {
  work.End();
  giveBack([](const Sheet&) { return true; });
}

void Sheets::LeavePlace() {
  giveBack([](const Sheet& sheet) { return sheet.ofPlace; });
}

// A smaller one that is there serves until the larger has come.
bool Sheets::Fetch(const Info& info, float pixelsPerUnit, For user) {
  if (!info.stored || !info.stored->columns || !Painter::IsReady()) return false;
  const float size = enlargement(info, pixelsPerUnit) * static_cast<float>(1 << info.halvings);
  if (info.texture && size < kBlurredAbove) return true;
  want(info, pixelsPerUnit, user);
  const size_t pixels = pixelsOf(info);
  if (!waits && spent + pixels > kAtOnce) {
    work.Want(info);
    lacksInterface |= user == For::Interface && !info.texture;
  } else {
    spent += pixels;
    put(info, Pictures::Read(info));
  }
  return info.texture;
}

void Sheets::ExpectNew(const Info& info, float pixelsPerUnit) {
  if (waits || !Painter::IsReady() || !info.stored || !info.stored->columns) return;
  want(info, pixelsPerUnit, For::World);
  work.Want(info);
}

bool Sheets::IsOnItsWay(const Info& info) {
  if (waits || !Painter::IsReady() || !info.stored || !info.stored->columns) return false;
  Expect(info, kFullSize);
  return !info.texture;
}

void Sheets::NextFrame() {
  ++frameNumber;
  spent = 0;
  lacksInterface = false;
  if (work.underWay.empty()) return;
  std::vector<std::pair<const Info*, Pictures::Pixels>> arrived;
  {
    std::lock_guard guard(work.lock);
    arrived.swap(work.done);
    work.news.notify_one();
  }
  for (auto& [info, pixels] : arrived) {
    std::erase(work.underWay, info);
    if (!isAsWanted(*info)) put(*info, std::move(pixels));
  }
}

bool Sheets::LacksInterface() { return lacksInterface; }

size_t Sheets::Pixels() {
  size_t sum = 0;
  for (const Sheet& sheet : sheets) sum += sheet.Pixels();
  return sum;
}
