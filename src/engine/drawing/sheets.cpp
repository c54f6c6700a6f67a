#include "engine/drawing/sheets.h"

#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>

#include "engine/base/log.h"
#include "engine/drawing/painter_frame.h"
#include "engine/drawing/picture_file.h"
#include "engine/drawing/pictures.h"
#include "engine/drawing/skyline.h"

uint32_t Sheets::frameNumber = 1;

namespace {
using Info = Picture::Info;
constexpr int kWidth = 2048, kHeight = 1024;
constexpr size_t kUsualSheets = 5, kMostSheets = 20;  // 8 MB each
// Pixels that may be unpacked and sent to the graphics chip in a frame before it would be felt.
constexpr size_t kAtOnce = 300'000, kInOneFrame = 1'500'000;

struct Sheet {
  TextureId texture = 0;
  Skyline free{kWidth, kHeight};
  std::vector<const Info*> pictures;
  bool ofPlace = false;  // as all its pictures

  uint32_t LastUsed() const {
    uint32_t last = 0;
    for (const Info* i : pictures) last = std::max(last, i->lastUsed);
    return last;
  }
};
std::vector<Sheet> sheets;
size_t spent = 0;  // pixels, this frame
bool waits = false;

size_t pixelsOf(const Info& info) { return (info.stored->columns + size_t{2}) * (info.stored->rows + size_t{2}); }

// Pixels of the screen for one that is stored.
float enlargement(const Info& info, float pixelsPerUnit) { return pixelsPerUnit * 0.01f / info.stored->scale; }
constexpr float kHalvedBelow = 0.45f, kWholeAbove = 0.6f;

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

  void Run() {
    std::unique_lock guard(lock);
    while (true) {
      news.wait(guard, [&] { return ends || !wanted.empty(); });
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
    if (std::find(underWay.begin(), underWay.end(), &info) != underWay.end()) return;
    underWay.push_back(&info);
    if (!thread.joinable()) thread = std::thread([this] { Run(); });
    std::lock_guard guard(lock);
    wanted.push_back(&info);
    news.notify_one();
  }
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
void empty(Sheet& sheet) {
  Painter::Flush();  // quads that wait may still need it
  for (const Info* i : sheet.pictures) i->texture = 0;
  sheet.pictures.clear();
  sheet.free = Skyline(kWidth, kHeight);
}

Sheet& addSheet() {
  Sheet& sheet = sheets.emplace_back();
  sheet.texture = Painter::MakeTexture(kWidth, kHeight, false);
  return sheet;
}

// A new one, or one that wasn't needed for a while. None while all that there may be are in use.
Sheet* freshSheet() {
  if (sheets.size() < kUsualSheets) return &addSheet();
  Sheet& oldest = *std::min_element(sheets.begin(), sheets.end(),
                                    [](const Sheet& a, const Sheet& b) { return a.LastUsed() < b.LastUsed(); });
  constexpr uint32_t kWhile = 60;  // frames
  const uint32_t unused = Sheets::frameNumber - oldest.LastUsed();
  if (unused <= kWhile && sheets.size() < kMostSheets) return &addSheet();
  if (unused == 0) return nullptr;
  empty(oldest);
  return &oldest;
}

// Its room stays taken until its sheet is emptied.
void takeOff(const Info& info) {
  for (Sheet& sheet : sheets) std::erase(sheet.pictures, &info);
}

bool isAsWanted(const Info& info) { return info.texture && (info.wantsHalf || !info.isHalved); }

void put(const Info& info, Pictures::Pixels pixels) {
  const StoredPicture& s = *info.stored;
  const int shrink = info.wantsHalf ? 2 : 1;
  const int width = (s.columns + shrink - 1) / shrink + 2, height = (s.rows + shrink - 1) / shrink + 2;
  if (width > kWidth || height > kHeight)
    return Log::Error("The picture ", info.path, " is too large; see sharpness.txt");
  Skyline::Place place;
  Sheet* sheet = nullptr;
  for (Sheet& candidate : sheets)
    if ((candidate.pictures.empty() || candidate.ofPlace == info.ofPlace) &&
        candidate.free.Take(width, height, place)) {
      sheet = &candidate;
      break;
    }
  if (!sheet) {
    sheet = freshSheet();
    if (!sheet) return;
    sheet->free.Take(width, height, place);
  }
  if (info.wantsHalf) pixels.colors = halved(pixels.colors, s.columns, s.rows);
  if (info.texture) takeOff(info);
  Painter::UpdateTexture(sheet->texture, place.x, place.y, width, height,
                         reinterpret_cast<const unsigned char*>(pixels.colors.data()));
  sheet->pictures.push_back(&info);
  sheet->ofPlace = info.ofPlace;
  info.isHalved = info.wantsHalf;
  const float share = 1 / static_cast<float>(shrink);
  const Vec2 corner =
      Vec2{static_cast<float>(place.x + 1), static_cast<float>(place.y + 1)} -
      Vec2{static_cast<float>(s.x), static_cast<float>(s.y)} * share;  // upper left of the whole drawing
  const Vec2 sheetSize{kWidth, kHeight}, end = corner + Vec2{s.width, s.height} * s.scale * share;
  info.uvMin = {corner.x / sheetSize.x, end.y / sheetSize.y};
  info.uvMax = {end.x / sheetSize.x, corner.y / sheetSize.y};
  info.patches = std::move(pixels.patches);
  info.texture = sheet->texture;
}

void want(const Info& info, float pixelsPerUnit, Sheets::For user) {
  info.ofPlace = user == Sheets::For::World;
  info.wantsHalf = enlargement(info, pixelsPerUnit) < kHalvedBelow;
}

size_t sheetsInUse() {
  return static_cast<size_t>(std::ranges::count_if(sheets, [](const Sheet& sheet) { return !sheet.pictures.empty(); }));
}
}  // namespace

void Sheets::Start(bool waitForAll) {
  constexpr int kAtFirst = 3;  // making one takes long enough to be felt
  waits = waitForAll;
  sheets.reserve(kMostSheets);
  for (int i = 0; i < kAtFirst && !waits; ++i) addSheet();
}

void Sheets::Stop() {
  work.End();
  for (Sheet& s : sheets) {
    empty(s);
    Painter::FreeTexture(s.texture);
  }
  sheets.clear();
}

void Sheets::LeavePlace() {
  for (Sheet& sheet : sheets)
    if (sheet.ofPlace) empty(sheet);
  for (size_t i = sheets.size(); i-- > 0 && sheets.size() > kUsualSheets;) {
    if (!sheets[i].pictures.empty()) continue;
    Painter::FreeTexture(sheets[i].texture);
    sheets.erase(sheets.begin() + static_cast<ptrdiff_t>(i));
  }
}

// A half that is there serves until the whole has come.
bool Sheets::Fetch(const Info& info, float pixelsPerUnit, For user) {
  if (!info.stored || !info.stored->columns || !Painter::IsReady()) return false;
  if (info.texture && enlargement(info, pixelsPerUnit) < kWholeAbove) return true;
  want(info, pixelsPerUnit, user);
  const size_t pixels = pixelsOf(info);
  if (!waits && spent + pixels > kAtOnce) {
    work.Want(info);
  } else {
    spent += pixels;
    put(info, Pictures::Read(info));
  }
  return info.texture;
}

void Sheets::ExpectNew(const Info& info, float pixelsPerUnit) {
  if (waits || !Painter::IsReady() || !info.stored || !info.stored->columns) return;
  if (sheetsInUse() >= kUsualSheets || work.underWay.size() >= 4) return;
  want(info, pixelsPerUnit, For::World);
  work.Want(info);
}

void Sheets::NextFrame() {
  ++frameNumber;
  spent = 0;
  if (work.underWay.empty()) return;
  std::vector<std::pair<const Info*, Pictures::Pixels>> arrived;
  {
    std::lock_guard guard(work.lock);
    size_t sum = 0, count = 0;
    while (count < work.done.size() && sum < kInOneFrame) sum += work.done[count++].second.colors.size();
    for (size_t i = 0; i < count; ++i) arrived.push_back(std::move(work.done[i]));
    work.done.erase(work.done.begin(), work.done.begin() + static_cast<ptrdiff_t>(count));
  }
  for (auto& [info, pixels] : arrived) {
    std::erase(work.underWay, info);
    if (!isAsWanted(*info)) put(*info, std::move(pixels));
  }
}

size_t Sheets::Count() { return sheets.size(); }
