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

void put(const Info& info, Pictures::Pixels pixels) {
  const StoredPicture& s = *info.stored;
  const int width = s.columns + 2, height = s.rows + 2;
  if (width > kWidth || height > kHeight)
    return Log::Error("The picture ", info.path, " is too large; see sharpness.txt");
  Skyline::Place place;
  Sheet* sheet = nullptr;
  for (Sheet& candidate : sheets)
    if (candidate.free.Take(width, height, place)) {
      sheet = &candidate;
      break;
    }
  if (!sheet) {
    sheet = freshSheet();
    if (!sheet) return;
    sheet->free.Take(width, height, place);
  }
  Painter::UpdateTexture(sheet->texture, place.x, place.y, width, height,
                         reinterpret_cast<const unsigned char*>(pixels.colors.data()));
  sheet->pictures.push_back(&info);
  const Vec2 corner{static_cast<float>(place.x + 1 - s.x),
                    static_cast<float>(place.y + 1 - s.y)};  // upper left of the whole drawing
  const Vec2 sheetSize{kWidth, kHeight}, end = corner + Vec2{s.width, s.height} * s.scale;
  info.uvMin = {corner.x / sheetSize.x, end.y / sheetSize.y};
  info.uvMax = {end.x / sheetSize.x, corner.y / sheetSize.y};
  info.patches = std::move(pixels.patches);
  info.texture = sheet->texture;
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

bool Sheets::Fetch(const Info& info) {
  if (!info.stored || !info.stored->columns || !Painter::IsReady()) return false;
  const size_t pixels = pixelsOf(info);
  if (!waits && spent + pixels > kAtOnce) {
    work.Want(info);
    return false;
  }
  spent += pixels;
  put(info, Pictures::Read(info));
  return info.texture;
}

void Sheets::ExpectNew(const Info& info) {
  if (!waits && Painter::IsReady() && info.stored && info.stored->columns && sheets.size() < kUsualSheets &&
      work.underWay.size() < 4)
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
    if (!info->texture) put(*info, std::move(pixels));
  }
}

size_t Sheets::Count() { return sheets.size(); }
