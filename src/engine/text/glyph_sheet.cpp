#include "engine/text/glyph_sheet.h"

#include <cmath>
#include <unordered_map>

#include "engine/time/clock.h"
#include "engine/time/engine_part.h"

namespace {
constexpr int kSide = 1024;
constexpr size_t kMostSheets = 12;
constexpr int kGap = 1;  // so that no letter shows its neighbour

struct Sheets {
  std::unordered_map<uint64_t, GlyphSheet::Place> places;
  std::vector<TextureId> textures;
  int x = 0, y = 0, rowHeight = 0;  // letters stand in rows
  uint64_t fullSince = 0;
};
Sheets sheets;

void forgetAll() {
  for (TextureId texture : sheets.textures) Painter::FreeTexture(texture);
  sheets = {};
}

// What this frame has painted still needs its letters, so a full sheet is emptied in a later one.
void emptyWhenFull() {
  if (sheets.textures.size() <= kMostSheets) return;
  if (!sheets.fullSince) sheets.fullSince = Clock::Frame();
  if (sheets.fullSince != Clock::Frame()) forgetAll();
}

void makeRoom(int width, int height) {
  if (!sheets.textures.empty() && sheets.x + width > kSide) {
    sheets.x = 0;
    sheets.y += sheets.rowHeight;
    sheets.rowHeight = 0;
  }
  if (!sheets.textures.empty() && sheets.y + height <= kSide) return;
  sheets.textures.push_back(Painter::MakeTexture(kSide, kSide, true));
  const std::vector<unsigned char> empty(kSide * kSide);  // else the gaps show what lay in the chip's memory before
  Painter::UpdateTexture(sheets.textures.back(), 0, 0, kSide, kSide, empty.data());
  sheets.x = sheets.y = sheets.rowHeight = 0;
}

GlyphSheet::Place add(const GlyphPicture::Wanted& wanted) {
  GlyphPicture picture = GlyphPicture::Draw(wanted);
  if (picture.coverage.empty() || picture.width >= kSide || picture.height >= kSide) return {};
  makeRoom(picture.width + kGap, picture.height + kGap);
  GlyphSheet::Place place;
  place.texture = sheets.textures.back();
  Painter::UpdateTexture(place.texture, sheets.x, sheets.y, picture.width, picture.height, picture.coverage.data());
  place.corner = {static_cast<float>(picture.left), static_cast<float>(picture.top)};
  place.size = {static_cast<float>(picture.width), static_cast<float>(picture.height)};
  place.uvMin = Vec2{static_cast<float>(sheets.x), static_cast<float>(sheets.y)} / kSide;
  place.uvMax = place.uvMin + place.size / kSide;
  sheets.x += picture.width + kGap;
  sheets.rowHeight = std::max(sheets.rowHeight, picture.height + kGap);
  return place;
}

[[maybe_unused]] const bool textPart = EnginePart::Add([] {
  EnginePart part("letters", PartPlace::Base);
  part.stop = forgetAll;
  return part;
}());
}  // namespace

const GlyphSheet::Place& GlyphSheet::Find(const GlyphPicture::Wanted& wanted) {
  emptyWhenFull();
  auto [found, isNew] = sheets.places.try_emplace(wanted.Packed());
  if (isNew) found->second = add(wanted);
  return found->second;
}

uint16_t GlyphSheet::SizeFor(float pixels) {
  constexpr float kLeast = 4, kMost = 240, kStep = 1.25f;
  constexpr uint64_t kSteadyFrames = 5;
  struct Use {
    uint64_t since = 0, last = 0;
  };
  static std::unordered_map<int, Use> uses;

  pixels = std::clamp(pixels, kLeast, kMost);
  int exact = static_cast<int>(std::lround(pixels * GlyphPicture::Wanted::kSizeSteps));
  uint64_t now = Clock::Frame();
  Use& use = uses[exact];
  if (now > use.last + 1) use.since = now;
  use.last = now;
  bool isUsual = std::abs(pixels - std::round(pixels)) < 0.01f;
  if (isUsual || now - use.since >= kSteadyFrames) return static_cast<uint16_t>(exact);
  float step = std::ceil(std::log(pixels) / std::log(kStep));
  return static_cast<uint16_t>(std::lround(std::pow(kStep, step) * GlyphPicture::Wanted::kSizeSteps));
}
