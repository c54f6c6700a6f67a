#include "engine/drawing/renderer.h"

#include <span>

#include "engine/drawing/camera.h"
#include "engine/drawing/night.h"
#include "engine/drawing/particles.h"
#include "engine/drawing/shapes.h"
#include "engine/pictures/sheets.h"
#include "engine/time/clock.h"
#include "engine/ui/ui_drawing.h"

Renderer& Renderer::Get() {
  static Renderer renderer;
  return renderer;
}

// --- cameras
void Renderer::DrawWorld() {
  for (Component* c : ClassOf<Camera>().Live())
    if (Camera& camera = static_cast<Camera&>(*c); camera.DrawsPicture()) drawPicture(camera);
  if (const Ref<Camera> main = Camera::Main())
    drawScreen(*main);
  else
    Painter::Clear(Colors::Black);
}

void Renderer::drawScreen(const Camera& camera) {
  const WorldView view(camera, Painter::TargetSize());
  const bool isNight = Night::IsDark();
  list_.Begin(view, isNight);
  gather(camera);
  list_.Sort();
  const TextureId lights = isNight ? Night::DrawMap(view) : 0;
  Painter::Clear(camera.Background);
  list_.DrawLayers(SortingLayer::Sky, SortingLayer::Back);
  Painter::SetLight(lights);
  list_.DrawLayers(SortingLayer::Back, SortingLayer::Effects);
  if (isNight) Night::AddGlow(view);
  list_.DrawLayers(SortingLayer::Effects, SortingLayer::UI);
  Painter::SetLight(0);
  list_.DrawLayers(SortingLayer::UI, SortingLayer::AlwaysTop);
  if (camera.DrawsInterface) Interface::DrawBelowAlwaysTop();
  list_.DrawLayers(SortingLayer::AlwaysTop, static_cast<SortingLayer>(100));
}

void Renderer::drawPicture(Camera& camera) {
  if (!camera.target_ ||
      Painter::SizeOf(camera.target_) != Vec2(static_cast<float>(camera.Width), static_cast<float>(camera.Height)))
    camera.makeTarget();
  Painter::Begin(camera.target_);
  Painter::Clear(camera.Background);
  list_.Begin(WorldView(camera, Painter::TargetSize()), false);
  gather(camera);
  list_.Sort();
  list_.DrawLayers(SortingLayer::Sky, static_cast<SortingLayer>(100));
  Painter::End();
}

// --- gathering
template <class T>
void Renderer::gatherAll(void (Renderer::*add)(const T&)) {
  for (const Component* c : ClassOf<T>().Live())
    if (isOnLayer(*c)) (this->*add)(*static_cast<const T*>(c));
}

void Renderer::gather(const Camera& camera) {
  camera_ = &camera;
  gatherAll(&Renderer::addSky);
  gatherAll(&Renderer::addSprite);
  gatherAll(&Renderer::addMask);
  gatherAll(&Renderer::addLine);
  gatherAll(&Renderer::addTrail);
  gatherAll(&Renderer::addParticles);
  gatherAll(&Renderer::addText);
  gatherAll(&Renderer::addMist);
}

bool Renderer::isOnLayer(const Component& thing) const {
  const std::vector<int>& layers = camera_->OnlyLayers;
  return layers.empty() || std::ranges::find(layers, thing.object().Layer()) != layers.end();
}

bool Renderer::placeOf(const Component& thing, Place& place) const {
  const Object& o = thing.object();
  const Object::Matrix& m = o.WorldMatrix();
  const WorldView& view = list_.View();
  const float scale = view.Scale(o.Depth());
  place = {view.middle + (Vec2{m.tx, m.ty} - view.eye.xy()) * scale, Vec2{m.a, m.b} * scale, Vec2{m.c, m.d} * scale};
  return scale > 0;
}

bool Renderer::isOutside(const Place& place, const Box& box, float margin) const {
  const Vec2 middle = place.At(box.Center()), size = list_.View().size;
  const float x = margin + (std::abs(place.right.x) * box.size.x + std::abs(place.up.x) * box.size.y) / 2;
  const float y = margin + (std::abs(place.right.y) * box.size.x + std::abs(place.up.y) * box.size.y) / 2;
  return middle.x + x < 0 || middle.y + y < 0 || middle.x - x > size.x || middle.y - y > size.y;
}

// What is just out of sight is fetched already, so that it is there when it comes in.
bool Renderer::canShow(const Picture::Info& info, const Place& place, const Box& box, float pixelsPerUnit) const {
  if (!isOutside(place, box)) return Sheets::IsReady(info, pixelsPerUnit);
  if (!isOutside(place, box, list_.View().size.y / 2)) Sheets::Expect(info, pixelsPerUnit);
  return false;
}

// --- sprites
static void writeQuad(Painter::Vertex* v, Vec2 corner, Vec2 right, Vec2 up, Vec2 uvLow, Vec2 uvHigh) {
  v[0].at = corner;
  v[0].uv = uvLow;
  v[1].at = corner + right;
  v[1].uv = {uvHigh.x, uvLow.y};
  v[2].at = corner + right + up;
  v[2].uv = uvHigh;
  v[3].at = corner + up;
  v[3].uv = {uvLow.x, uvHigh.y};
}

// A drawing where it shows; what is round and large leaves out its corners.
static int quadsOf(const Picture::Info& info, Vec2 right, Vec2 up) {
  return Painter::HasCornersToCut(info.corner, right, up) ? 3 : 1;
}
static void writeInked(Painter::Vertex* v, const Picture::Info& info, Vec2 corner, Vec2 right, Vec2 up, int quads) {
  const Vec2 uv = info.uvMax - info.uvMin, low = info.uvMin + uv * info.inked.min;
  writeQuad(v, corner, right, up, low, low + uv * info.inked.size);
  if (quads == 1) return;
  const std::array<Corner, 4> whole{{{v[0].at, v[0].uv}, {v[1].at, v[1].uv}, {v[2].at, v[2].uv}, {v[3].at, v[3].uv}}};
  for (const std::array<Corner, 4>& piece : Painter::CutCorners(whole, info.corner))
    for (const Corner& c : piece) {
      v->at = c.at;
      v++->uv = c.uv;
    }
}

void Renderer::addSprite(const Sprite& s) {
  const Picture::Info* info = s.Image.info();
  const Color color = s.Tint * s.Shade;
  Place place;
  if (!info || color.a <= 0 || !placeOf(s, place)) return;
  if (s.FlipX) place.right = -place.right;
  if (s.Size != Vec2{} || s.Tiles != Vec2{1, 1} || s.Filled < 1 || s.CutTop > 0) return addPieces(s, place, color);

  const Box box = info->InkedBox();
  if (!canShow(*info, place, box, place.PixelsPerUnit())) return;
  if (!info->hull.empty()) return addHull(s, place, color);
  const bool isUpright = place.right.y == 0 && place.up.x == 0;
  if (!info->patches.empty() && (isUpright || s.Look == Paint::Add)) return addPatches(s, place, color);
  const Vec2 right = place.right * box.size.x, up = place.up * box.size.y;
  const int quads = quadsOf(*info, right, up);
  Painter::Vertex* const v = list_.Add(s, color, s.object().Depth(), info->texture, quads);
  writeInked(v, *info, place.At(box.min), right, up, quads);
  darkenFoot(s, color, v, static_cast<size_t>(quads));
  addSolids(s, place, color, info->size, 1);
}

// Large drawings leave out most of their empty parts. Turned, their seams could be seen, but not in faint light.
void Renderer::addPatches(const Sprite& s, const Place& place, Color color) {
  const Picture::Info& info = *s.Image.info();
  const Vec2 uv = info.uvMax - info.uvMin;
  Painter::Vertex* const all =
      list_.Add(s, color, s.object().Depth(), info.texture, static_cast<int>(info.patches.size()));
  Painter::Vertex* v = all;
  for (const Box& patch : info.patches) {
    writeQuad(v, place.At((patch.min * info.size - info.pivot) * 0.01f),
              place.right * (patch.size.x * info.size.x * 0.01f), place.up * (patch.size.y * info.size.y * 0.01f),
              info.uvMin + uv * patch.min, info.uvMin + uv * patch.Max());
    v += 4;
  }
  list_.JoinPatches();
  darkenFoot(s, color, all, info.patches.size());
  addSolids(s, place, color, info.size, 1);
}

void Renderer::addHull(const Sprite& s, const Place& place, Color color) {
  const Picture::Info& info = *s.Image.info();
  const int quads = static_cast<int>(info.hull.size());
  Painter::Vertex* const all = list_.Add(s, color, s.object().Depth(), info.texture, quads);
  Painter::Vertex* v = all;
  for (const std::array<Vec2, 4>& part : info.hull)
    for (const Vec2 share : part) {
      v->at = place.At((share * info.size - info.pivot) * 0.01f);
      v++->uv = info.uvMin + (info.uvMax - info.uvMin) * share;
    }
  darkenFoot(s, color, all, info.hull.size());
}

// What hides things behind it. `size` is that of one tile, in drawing units; a part as wide as a tile goes through all.
void Renderer::addSolids(const Sprite& s, const Place& place, Color color, Vec2 size, int across) {
  if (color.a < 1 || s.Look == Paint::Add || s.Mask != Masking::None || place.right.y != 0 || place.up.x != 0) return;
  const Picture::Info& info = *s.Image.info();
  const Vec2 pivot = info.pivot * Vec2{size.x / info.size.x, size.y / info.size.y};
  for (const Box& solid : info.solids) {
    const bool isFull = solid.size.x > 0.999f;
    for (int x = 0; x < (isFull ? 1 : across); ++x) {
      const Vec2 from = solid.min * size + Vec2{size.x * static_cast<float>(x), 0};
      const Vec2 extent = solid.size * size * Vec2{isFull ? static_cast<float>(across) : 1, 1};
      Vec2 low = place.At((from - pivot) * 0.01f), high = low;
      Widen(low, high, place.At((from + extent - pivot) * 0.01f));
      list_.AddSolid({low, high - low});
    }
  }
}

void Renderer::darkenFoot(const Sprite& s, Color color, Painter::Vertex* v, size_t quads) {
  if (s.Foot == Colors::White) return;
  float low = v[0].at.y, high = low;
  for (size_t i = 0; i < quads * 4; ++i) {
    low = std::min(low, v[i].at.y);
    high = std::max(high, v[i].at.y);
  }
  for (size_t i = 0; i < quads * 4; ++i)
    v[i].color = Painter::Pack(color * Lerp(s.Foot, Colors::White, (v[i].at.y - low) / std::max(1.0f, high - low)));
}

constexpr Vec2 kCorners[] = {{0, 0}, {1, 0}, {1, 1}, {0, 1}};

// Stretched, repeated, or drawn in part.
void Renderer::addPieces(const Sprite& s, const Place& place, Color color) {
  const Picture::Info& info = *s.Image.info();
  const Vec2 size = s.Size.x > 0 && s.Size.y > 0 ? s.Size * 100 : info.size;
  const Vec2 pivot = info.pivot * Vec2{size.x / info.size.x, size.y / info.size.y}, extent = size * s.Tiles;
  const float sharpness = s.Size == Vec2{} ? place.PixelsPerUnit() : Sheets::kFullSize;
  if (!canShow(info, place, {-pivot * 0.01f, extent * 0.01f}, sharpness)) return;

  CutIntoPieces(s.Image, size, pieces_);
  const bool hasBorders = pieces_.size() > 1;
  if (!hasBorders && !info.patches.empty() && place.right.y == 0 && place.up.x == 0) {
    pieces_.clear();
    for (const Box& patch : info.patches) pieces_.push_back({{patch.min * size, patch.size * size}, patch});
  }
  const size_t ofOne = pieces_.size();
  for (float y = 0; y < s.Tiles.y; ++y)
    for (float x = 0; x < s.Tiles.x; ++x)
      for (size_t i = 0; i < ofOne && (x > 0 || y > 0); ++i) {
        PicturePiece piece = pieces_[i];
        piece.at.min += size * Vec2{x, y};
        pieces_.push_back(piece);
      }
  // Most of what is repeated lies beside the view. A foot is measured from the lowest piece to the highest.
  if (s.Foot == Colors::White)
    std::erase_if(pieces_, [&](const PicturePiece& p) {
      return isOutside(place, {(p.at.min - pivot) * 0.01f, p.at.size * 0.01f});
    });
  if (pieces_.empty()) return;
  CropPieces({{0, 0}, {extent.x * s.Filled, extent.y * (1 - s.CutTop)}}, pieces_);
  KeepInk(s.Image, pieces_);

  Painter::Vertex* const all = list_.Add(s, color, s.object().Depth(), info.texture, static_cast<int>(pieces_.size()));
  Painter::Vertex* v = all;
  const Vec2 uv = info.uvMax - info.uvMin;
  for (const PicturePiece& p : pieces_)
    for (const Vec2 corner : kCorners) {  // each for itself, or a line could be seen between neighbours
      v->at = place.At((p.at.min + corner * p.at.size - pivot) * 0.01f);
      v++->uv = info.uvMin + uv * (p.part.min + corner * p.part.size);
    }
  if (!hasBorders) list_.JoinPatches();
  darkenFoot(s, color, all, pieces_.size());
  if (!hasBorders && s.Filled == 1 && s.CutTop == 0 && s.Tiles.y <= 1)
    addSolids(s, place, color, size, static_cast<int>(s.Tiles.x));
}

void Renderer::addMask(const SpriteMask& mask) {
  const Picture::Info* info = mask.Image.info();
  Place place;
  if (!info || !placeOf(mask, place) || !Sheets::IsReady(*info, place.PixelsPerUnit())) return;
  const Box box = info->InkedBox();
  Painter::Vertex v[4];
  writeInked(v, *info, place.At(box.min), place.right * box.size.x, place.up * box.size.y, 1);
  list_.AddMask(
      mask,
      {info->texture, {{{v[0].at, v[0].uv}, {v[1].at, v[1].uv}, {v[2].at, v[2].uv}, {v[3].at, v[3].uv}}}, mask.Cutoff});
}

// --- the sky: from the top of the view down to where its object stands, and its last colour below
void Renderer::addSky(const SkyGradient& sky) {
  if (sky.Stops.empty()) return;
  const Vec2 size = list_.View().size;
  const float horizon = list_.View().ToPixels(sky.object().Position()).y;
  std::vector<std::pair<float, Color>> lines{{size.y, sky.Stops.front().Value}};
  for (const ColorStop& stop : sky.Stops) lines.emplace_back(size.y + (horizon - size.y) * stop.At, stop.Value);
  lines.emplace_back(std::min(0.0f, horizon), sky.Stops.back().Value);
  Painter::Vertex* v = list_.Add(sky, sky.Tint, sky.object().Depth(), 0, static_cast<int>(lines.size()) - 1);
  for (size_t i = 0; i + 1 < lines.size(); ++i, v += 4) {
    const auto& [above, aboveColor] = lines[i];
    const auto& [below, belowColor] = lines[i + 1];
    writeQuad(v, {0, below}, {size.x, 0}, {0, above - below}, {}, {});
    v[0].color = v[1].color = Painter::Pack(belowColor * sky.Tint);
    v[2].color = v[3].color = Painter::Pack(aboveColor * sky.Tint);
  }
}

// --- lines
void Renderer::addLine(const LineDrawing& line) {
  const WorldView& view = list_.View();
  const float last = static_cast<float>(std::max<size_t>(line.Points.size(), 2) - 1);
  points_.clear();
  for (size_t i = 0; i < line.Points.size(); ++i) {
    Vec3 p = line.Points[i];
    if (!line.InWorld) p = Vec3(line.object().ToWorld(p.xy()), line.object().Depth() + p.z);
    const float t = static_cast<float>(i) / last, scale = view.Scale(p.z);
    if (scale <= 0) return;
    points_.push_back({view.ToPixels(p), (line.StartWidth + (line.EndWidth - line.StartWidth) * t) * scale / 2,
                       Lerp(line.StartColor, line.EndColor, t) * line.Tint});
  }
  addStrip(line, points_, line.Image, line.Tiled);
}

void Renderer::addTrail(const Trail& trail) {
  const WorldView& view = list_.View();
  const double now = Clock::Now();
  points_.clear();
  for (size_t i = trail.points_.size(); i-- > 0;) {
    const auto& [at, since] = trail.points_[i];
    const float t = static_cast<float>(now - since) / std::max(trail.Seconds, 1e-3f), scale = view.Scale(at.z);
    if (scale <= 0) return;
    points_.push_back({view.ToPixels(at), (trail.StartWidth + (trail.EndWidth - trail.StartWidth) * t) * scale / 2,
                       Lerp(trail.StartColor, trail.EndColor, t) * trail.Tint});
  }
  addStrip(trail, points_, {}, false);
}

namespace {
// What runs along a line, beside its middle: the edges of a picture, or of an area of colour that ends softly.
struct Rail {
  float inWidth, inPixels;  // away from the middle: shares of the half width, and pixels more
  float alpha, uv;
};
constexpr Rail kPictureRails[] = {{-1, 0, 1, 0}, {1, 0, 1, 1}};
constexpr Rail kColorRails[] = {{-1, -0.5f, 0, 0}, {-1, 0.5f, 1, 0}, {1, -0.5f, 1, 0}, {1, 0.5f, 0, 0}};
}  // namespace

// Neighbouring pieces share their corners, which lie on the line that halves the bend.
void Renderer::addStrip(const Drawn& thing, const std::vector<Point>& points, const Picture& image, bool tiled) {
  if (points.size() < 2 || (image && !Sheets::IsReady(*image.info()))) return;
  const Picture::Info* info = image.info();
  const std::span<const Rail> rails = info ? std::span<const Rail>(kPictureRails) : std::span<const Rail>(kColorRails);
  const size_t pieces = points.size() - 1;
  auto sideAt = [&](size_t i) {
    const Vec2 before = i > 0 ? (points[i].at - points[i - 1].at).Normalized() : Vec2{};
    const Vec2 after = i < pieces ? (points[i + 1].at - points[i].at).Normalized() : Vec2{};
    const Vec2 way = (before + after).Normalized();
    const float straight = i > 0 && i < pieces ? std::max(0.5f, Dot(way, before)) : 1;
    return Vec2{-way.y, way.x} / straight;
  };
  auto write = [&](Painter::Vertex& v, size_t i, Vec2 side, const Rail& rail, float along) {
    const Point& p = points[i];
    v.at = p.at + side * (p.halfWidth * rail.inWidth + rail.inPixels);
    v.color = Painter::Pack(p.color.WithAlpha(p.color.a * rail.alpha));
    if (info) v.uv = info->uvMin + (info->uvMax - info->uvMin) * Vec2{along, rail.uv};
  };
  Painter::Vertex* v = list_.Add(thing, thing.Tint, thing.object().Depth(), info ? info->texture : 0,
                                 static_cast<int>(pieces * (rails.size() - 1)));
  Vec2 side = sideAt(0);
  for (size_t i = 0; i < pieces; ++i) {
    const Vec2 next = sideAt(i + 1);
    const float from = tiled ? 0 : static_cast<float>(i) / static_cast<float>(pieces);
    const float to = tiled ? 1 : static_cast<float>(i + 1) / static_cast<float>(pieces);
    for (size_t r = 0; r + 1 < rails.size(); ++r, v += 4) {
      write(v[0], i, side, rails[r], from);
      write(v[1], i + 1, next, rails[r], to);
      write(v[2], i + 1, next, rails[r + 1], to);
      write(v[3], i, side, rails[r + 1], from);
    }
    side = next;
  }
}

// --- particles
void Renderer::addParticles(const Particles& particles) {
  Place place;
  if (particles.grains_.empty() || particles.Images.empty() || !placeOf(particles, place)) return;
  const WorldView& view = list_.View();
  for (const Particles::Grain& g : particles.grains_) {
    const float age = g.age / g.life;
    const size_t count = particles.Images.size();
    const size_t number = particles.Animated ? std::min(count - 1, static_cast<size_t>(age * static_cast<float>(count)))
                                             : std::min(count - 1, static_cast<size_t>(g.image));
    const Picture::Info* info = particles.Images[number].info();
    const float scale = particles.InWorld ? view.Scale(g.position.z) : place.right.Length();
    if (!info || scale <= 0 || !Sheets::IsReady(*info)) continue;
    const Vec2 middle = particles.InWorld ? view.ToPixels(g.position) : place.At(g.position.xy());
    const float size = g.size * (1 + (particles.EndSize - 1) * age) * scale / std::max(info->size.x, info->size.y);
    if (middle.x < -200 || middle.y < -200 || middle.x > view.size.x + 200 || middle.y > view.size.y + 200) continue;
    Color color = Lerp(particles.StartColor, particles.EndColor, age) * particles.Tint;
    color.a *= 1 + (particles.EndAlpha - 1) * age;
    const Vec2 right = Vec2{size, 0}.Turned(g.turn), up{-right.y, right.x};
    const Vec2 low = info->inked.min * info->size - info->pivot, extent = info->inked.size * info->size;
    const int quads = quadsOf(*info, right * extent.x, up * extent.y);
    writeInked(list_.Add(particles, color, particles.object().Depth(), info->texture, quads), *info,
               middle + right * low.x + up * low.y, right * extent.x, up * extent.y, quads);
  }
}

void Renderer::addText(const WorldText& text) {
  Place place;
  if (!text.Text.empty() && text.Tint.a > 0 && placeOf(text, place)) list_.Add(text);
}
