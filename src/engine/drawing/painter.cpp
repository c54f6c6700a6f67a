#include <GLES3/gl3.h>

#include <cstddef>
#include <ctime>
#include <memory>

#include "engine/drawing/painter_frame.h"
#include "engine/drawing/shaders.h"
#include "engine/drawing/textures.h"
#include "engine/drawing/window.h"
#include "engine/pictures/sheets.h"

namespace {
using Painter::TargetId;
using Painter::Vertex;

using Mask = std::shared_ptr<const Shaders::Mask>;

struct Call {
  TextureId texture = 0, lights = 0;
  Shaders::Program program = Shaders::Plain;
  Mask mask;
  size_t first = 0, quads = 0;
};

bool ready = false;
GLuint vertexBuffer = 0, indexBuffer = 0, layout = 0;
size_t bufferQuads = 0;
std::vector<Vertex> vertices;  // the first `used` ones count
size_t used = 0;
std::vector<Call> calls;
Painter::Counts counting, lastCounts;
bool measuresScreens = false;

struct Level {  // a target and what was set before it began
  TargetId target = 0;
  TextureId lights = 0;
  std::vector<Box> clips;
  std::vector<Mask> masks;
  Mask TheMask() const { return masks.empty() ? nullptr : masks.back(); }
};
std::vector<Level> levels;
Level now;
Vec2 size;

// Every quad is two triangles of its four vertices, so the indices never change, only their number grows.
void growBuffers(size_t quads) {
  if (quads <= bufferQuads) return;
  bufferQuads = std::max<size_t>(quads * 3 / 2, 4096);
  std::vector<uint32_t> indices;
  indices.reserve(bufferQuads * 6);
  for (uint32_t i = 0; i < bufferQuads * 4; i += 4)
    for (uint32_t corner : {0u, 1u, 2u, 0u, 2u, 3u}) indices.push_back(i + corner);
  glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indexBuffer);
  glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(indices.size() * 4), indices.data(), GL_STATIC_DRAW);
}

void makeLayout() {
  glGenVertexArrays(1, &layout);
  glGenBuffers(1, &vertexBuffer);
  glGenBuffers(1, &indexBuffer);
  glBindVertexArray(layout);
  glBindBuffer(GL_ARRAY_BUFFER, vertexBuffer);
  auto part = [](GLuint place, GLint count, GLenum type, bool share, size_t offset) {
    glEnableVertexAttribArray(place);
    glVertexAttribPointer(place, count, type, share, sizeof(Vertex), reinterpret_cast<const void*>(offset));
  };
  part(0, 2, GL_FLOAT, false, offsetof(Vertex, at));
  part(1, 2, GL_FLOAT, false, offsetof(Vertex, uv));
  part(2, 4, GL_UNSIGNED_BYTE, true, offsetof(Vertex, color));
  part(3, 4, GL_UNSIGNED_BYTE, true, offsetof(Vertex, kind));
  growBuffers(1);
}

void bindBeside(GLenum unit, TextureId texture) {
  glActiveTexture(unit);
  Textures::Bind(texture);
  glActiveTexture(GL_TEXTURE0);
}

void run(const Call& call) {
  Textures::Bind(call.texture);
  if (call.mask) bindBeside(GL_TEXTURE2, call.mask->texture);
  Shaders::Use(call.program, size.x, size.y, call.mask.get());
  constexpr size_t kAtOnce = 170;  // quads; longer lists Mesa cuts between the two triangles of one
  for (size_t first = call.first, end = first + call.quads; first < end; first += kAtOnce)
    glDrawElements(GL_TRIANGLES, static_cast<GLsizei>(std::min(kAtOnce, end - first) * 6), GL_UNSIGNED_INT,
                   reinterpret_cast<const void*>(first * 6 * sizeof(uint32_t)));
}

void useTarget() {
  size = Painter::SizeOf(now.target);
  const InDriver inDriver;
  Textures::BindTarget(now.target);
  glViewport(0, 0, static_cast<GLsizei>(size.x), static_cast<GLsizei>(size.y));
}

Shaders::Program programFor(TextureId texture, Paint look) {
  if (!now.masks.empty()) return Shaders::Masked;
  const bool special = look == Paint::Grey || look == Paint::Silhouette;
  if (now.lights) return special ? Shaders::SpecialLit : Shaders::Lit;
  if (special) return Shaders::Special;
  return texture ? Shaders::Plain : Shaders::Flat;
}

// --- clipping: done here rather than by the graphics chip, so that a clip never ends a draw call
using Polygon = std::vector<Corner>;

// Keeps the part of a polygon where `side` is not negative.
template <class Side>
void cutOff(Polygon& polygon, Side side) {
  static Polygon kept;
  kept.clear();
  for (size_t i = 0; i < polygon.size(); ++i) {
    const Corner &a = polygon[i], &b = polygon[(i + 1) % polygon.size()];
    const float da = side(a.at), db = side(b.at);
    if (da >= 0) kept.push_back(a);
    if ((da < 0) == (db < 0)) continue;
    const float t = da / (da - db);
    kept.push_back({a.at + (b.at - a.at) * t, a.uv + (b.uv - a.uv) * t});
  }
  polygon.swap(kept);
}

void drawClipped(TextureId texture, const std::array<Corner, 4>& corners, const Box& clip, uint32_t color, Paint look) {
  static Polygon polygon;
  polygon.assign(corners.begin(), corners.end());
  const Vec2 low = clip.min, high = clip.Max();
  cutOff(polygon, [&](Vec2 p) { return p.x - low.x; });
  cutOff(polygon, [&](Vec2 p) { return high.x - p.x; });
  cutOff(polygon, [&](Vec2 p) { return p.y - low.y; });
  cutOff(polygon, [&](Vec2 p) { return high.y - p.y; });
  for (size_t i = 1; i + 1 < polygon.size(); i += 2) {  // a fan of quads; the last may be a triangle
    Vertex* v = Painter::Add(texture, look, 1);
    const size_t corner[4] = {0, i, i + 1, std::min(i + 2, polygon.size() - 1)};
    for (int k = 0; k < 4; ++k)
      v[k] = {polygon[corner[k]].at, polygon[corner[k]].uv, color, Painter::Kind(look, false)};
  }
}

// How many pixels a renderer works on for a triangle or an upright rectangle: blocks of 4 x 4, also where it fills only
// a part of one.
double worksOn(std::initializer_list<Vec2> corners) {
  constexpr int kBlock = 4;
  Vec2 lowest = *corners.begin(), highest = lowest;
  for (Vec2 corner : corners) Widen(lowest, highest, corner);
  const float low = std::max(0.0f, lowest.y), high = std::min(size.y, highest.y);
  int blocks = 0, first = 0, end = 0;
  for (int y = static_cast<int>(low); static_cast<float>(y) < high; ++y) {
    const float middle = static_cast<float>(y) + 0.5f;
    float left = size.x, right = 0;
    Vec2 from = *(corners.end() - 1);
    for (Vec2 to : corners) {
      if ((from.y <= middle) != (to.y <= middle)) {
        const float x = Lerp(from.x, to.x, (middle - from.y) / (to.y - from.y));
        left = std::min(left, x);
        right = std::max(right, x);
      }
      from = to;
    }
    const int start = static_cast<int>(std::ceil(std::max(left, 0.0f) - 0.5f));
    const int below = static_cast<int>(std::ceil(std::min(right, size.x) - 0.5f));
    if (start < below) {
      first = end ? std::min(first, start / kBlock) : start / kBlock;
      end = std::max(end, (below - 1) / kBlock + 1);
    }
    if (y % kBlock < kBlock - 1 && static_cast<float>(y + 1) < high) continue;
    blocks += end - first;
    first = end = 0;
  }
  return blocks * kBlock * kBlock;
}

// Two triangles work twice on what lies along the line between them; those of an upright rectangle are taken as one.
double worksOnQuad(const Vertex* v) {
  const Vec2 a = v[0].at, b = v[1].at, c = v[2].at, d = v[3].at;
  const bool isUpright = a.x == d.x && b.x == c.x && a.y == b.y && c.y == d.y;
  return isUpright ? worksOn({a, b, c, d}) : worksOn({a, b, c}) + worksOn({a, c, d});
}
}  // namespace

bool Painter::Start() {
  if (ready) return true;
  if (!Window::IsOpen() || !Shaders::Make()) return false;
  glReleaseShaderCompiler();  // it would keep six megabytes for more of them
  ready = true;
  Textures::Start();
  makeLayout();
  now = {};
  useTarget();
  glEnable(GL_BLEND);
  glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
  return true;
}

void Painter::Stop() {
  if (!ready) return;
  Textures::Stop();
  Shaders::Free();
  glDeleteBuffers(1, &vertexBuffer);
  glDeleteBuffers(1, &indexBuffer);
  glDeleteVertexArrays(1, &layout);
  used = 0;
  calls.clear();
  levels.clear();
  bufferQuads = 0;
  ready = false;
}

bool Painter::IsReady() { return ready; }

// --- quads
uint32_t Painter::Pack(Color c) {
  auto byte = [](float v) { return static_cast<uint32_t>(std::clamp(v, 0.0f, 1.0f) * 255 + 0.5f); };
  return byte(c.r) | byte(c.g) << 8 | byte(c.b) << 16 | byte(c.a) << 24;
}

uint32_t Painter::Kind(Paint look, bool lit) {
  return (look == Paint::Add ? 0xffu : 0) | (lit && look != Paint::Glow ? 0xff00u : 0) |
         (look == Paint::Grey ? 0xff0000u : 0) | (look == Paint::Silhouette ? 0xff000000u : 0);
}

Vertex* Painter::Add(TextureId texture, Paint look, int quads, bool isMisty) {
  const Shaders::Program program = isMisty ? Shaders::Misty : programFor(texture, look);
  Call* last = calls.empty() ? nullptr : &calls.back();
  if (!last || last->texture != texture || last->lights != now.lights || last->program != program ||
      last->mask != now.TheMask()) {
    calls.push_back({texture, now.lights, program, now.TheMask(), used / 4, 0});
    last = &calls.back();
  }
  last->quads += static_cast<size_t>(quads);
  const size_t first = used;
  used += static_cast<size_t>(quads) * 4;
  if (used > vertices.size()) vertices.resize(std::max<size_t>(used, vertices.size() * 2));
  return vertices.data() + first;
}

void Painter::Quad(TextureId texture, const std::array<Corner, 4>& corners, Color color, Paint look) {
  if (!ready || color.a <= 0) return;
  Vec2 low = corners[0].at, high = low;
  for (const Corner& c : corners) Widen(low, high, c.at);
  const Box clip = now.clips.empty() ? Box{{0, 0}, size} : now.clips.back();
  if (low.x >= clip.Max().x || low.y >= clip.Max().y || high.x <= clip.min.x || high.y <= clip.min.y) return;
  if (!now.clips.empty() && !(clip.Contains(low) && clip.Contains(high)))
    return drawClipped(texture, corners, clip, Pack(color), look);
  Vertex* v = Add(texture, look, 1);
  const uint32_t packed = Pack(color), kind = Kind(look, false);
  for (size_t i = 0; i < 4; ++i) v[i] = {corners[i].at, corners[i].uv, packed, kind};
}

std::array<std::array<Corner, 4>, 3> Painter::CutCorners(const std::array<Corner, 4>& whole, float share) {
  auto between = [](const Corner& a, const Corner& b, float t) {
    return Corner{a.at + (b.at - a.at) * t, a.uv + (b.uv - a.uv) * t};
  };
  const float heights[] = {0, share, 1 - share, 1}, insets[] = {share, 0, 0, share};
  std::array<std::array<Corner, 4>, 3> parts;
  for (size_t i = 0; i < 4; ++i) {  // neighbours share these points exactly, so that no seam shows
    const Corner left = between(whole[0], whole[3], heights[i]), right = between(whole[1], whole[2], heights[i]);
    const Corner first = between(left, right, insets[i]), last = between(left, right, 1 - insets[i]);
    if (i < 3) parts[i][0] = first, parts[i][1] = last;
    if (i > 0) parts[i - 1][2] = last, parts[i - 1][3] = first;
  }
  return parts;
}

bool Painter::HasCornersToCut(float share, Vec2 right, Vec2 up) {
  constexpr float kEdges = 8;  // pixels that two more edges cost for each of their length
  return 2 * share * share * std::abs(right.x * up.y - right.y * up.x) > kEdges * right.Length();
}

// The pieces of a frame are stretched, which says nothing of how sharp it must be: they go by the screen.
static float pixelsPerUnit(const Picture::Info& info, const std::array<Vec2, 4>& at, const Box& part) {
  constexpr float kUsualHeight = 720;
  if (part.size != Vec2{1, 1}) return 100 * size.y / kUsualHeight;
  return 100 * std::max(Distance(at[0], at[1]) / info.size.x, Distance(at[0], at[3]) / info.size.y);
}

void Painter::Draw(const Picture& picture, const std::array<Vec2, 4>& at, Color color, Paint look, Box part) {
  const Picture::Info* info = picture.info();
  if (!info || color.a <= 0 || !Sheets::IsReady(*info, pixelsPerUnit(*info, at, part), Sheets::For::Interface)) return;
  // Only what shows lies on the sheet, so the four points move inward to it.
  const Box& inked = info->inked;
  const Vec2 low{std::max(part.min.x, inked.min.x), std::max(part.min.y, inked.min.y)};
  const Vec2 high{std::min(part.Max().x, inked.Max().x), std::min(part.Max().y, inked.Max().y)};
  if (low.x >= high.x || low.y >= high.y) return;
  auto corner = [&](float x, float y) {
    const float u = (x - part.min.x) / part.size.x, v = (y - part.min.y) / part.size.y;
    const Vec2 below = at[0] + (at[1] - at[0]) * u, above = at[3] + (at[2] - at[3]) * u;
    return Corner{below + (above - below) * v, info->uvMin + (info->uvMax - info->uvMin) * Vec2{x, y}};
  };
  const std::array<Corner, 4> whole{corner(low.x, low.y), corner(high.x, low.y), corner(high.x, high.y),
                                    corner(low.x, high.y)};
  const bool isWhole = part.min == Vec2{} && part.size == Vec2{1, 1} && now.clips.empty();
  if (isWhole && !info->hull.empty()) {
    for (const std::array<Vec2, 4>& one : info->hull)
      Quad(info->texture,
           {corner(one[0].x, one[0].y), corner(one[1].x, one[1].y), corner(one[2].x, one[2].y),
            corner(one[3].x, one[3].y)},
           color, look);
    return;
  }
  if (!isWhole || !HasCornersToCut(info->corner, whole[1].at - whole[0].at, whole[3].at - whole[0].at))
    return Quad(info->texture, whole, color, look);
  for (const std::array<Corner, 4>& piece : CutCorners(whole, info->corner)) Quad(info->texture, piece, color, look);
}

void Painter::DrawPiece(const Picture& picture, const std::array<Vec2, 4>& at, const std::array<Vec2, 4>& shares,
                        Color color, Paint look) {
  const Picture::Info* info = picture.info();
  if (!info || !Sheets::IsReady(*info, Sheets::kFullSize, Sheets::For::Interface)) return;
  std::array<Corner, 4> corners;
  for (size_t i = 0; i < 4; ++i) corners[i] = {at[i], info->uvMin + (info->uvMax - info->uvMin) * shares[i]};
  Quad(info->texture, corners, color, look);
}

// --- clips and masks
void Painter::PushClip(Box pixels) {
  const Box outer = now.clips.empty() ? Box{{0, 0}, size} : now.clips.back();
  now.clips.push_back(outer.Shared(pixels));
}

void Painter::PopClip() {
  if (!now.clips.empty()) now.clips.pop_back();
}

void Painter::PushMask(const Shape& shape, bool drawInside) {
  const std::array<Corner, 4>& c = shape.corners;
  const Vec2 right = c[1].at - c[0].at, up = c[3].at - c[0].at;
  const float area = right.x * up.y - right.y * up.x;
  Shaders::Mask mask{shape.texture, shape.cutoff, drawInside, c[0].uv, c[2].uv};
  if (area != 0) {  // else nothing lies inside
    mask.across = {up.y / area, -up.x / area, (c[0].at.y * up.x - c[0].at.x * up.y) / area};
    mask.upward = {-right.y / area, right.x / area, (c[0].at.x * right.y - c[0].at.y * right.x) / area};
  }
  now.masks.push_back(std::make_shared<Shaders::Mask>(mask));
}

void Painter::PopMask() {
  if (!now.masks.empty()) now.masks.pop_back();
}

// --- frames
double Painter::ProcessorSeconds() {
  timespec now{};
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &now);
  return static_cast<double>(now.tv_sec) + static_cast<double>(now.tv_nsec) * 1e-9;
}
InDriver::InDriver() : began_(Painter::ProcessorSeconds()) {}
InDriver::~InDriver() { counting.driverSeconds += Painter::ProcessorSeconds() - began_; }

void Painter::Flush() {
  if (!ready || calls.empty()) return;
  const InDriver inDriver;
  glBindVertexArray(layout);
  growBuffers(used / 4);
  glBindBuffer(GL_ARRAY_BUFFER, vertexBuffer);
  glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(used * sizeof(Vertex)), vertices.data(), GL_STREAM_DRAW);
  TextureId lights = 0;
  for (const Call& call : calls) {
    if (call.lights && call.lights != lights) bindBeside(GL_TEXTURE1, lights = call.lights);
    run(call);
  }
  counting.quads += static_cast<int>(used / 4);
  counting.calls += static_cast<int>(calls.size());
  if (measuresScreens) {
    const Vec2 screen = SizeOf(0);
    for (const Vertex* v = vertices.data(); v < vertices.data() + used; v += 4)
      counting.screens += worksOnQuad(v) / (double{screen.x} * screen.y);
  }
  used = 0;
  calls.clear();
}

Vec2 Painter::TargetSize() { return size; }
Painter::Counts Painter::LastCounts() { return lastCounts; }
void Painter::MeasureScreens(bool on) { measuresScreens = on; }

void Painter::Begin(TargetId target) {
  Flush();
  levels.push_back(std::move(now));
  now = {};
  now.target = target;
  if (ready) useTarget();
}

void Painter::End() {
  Flush();
  if (levels.empty()) return;
  now = std::move(levels.back());
  levels.pop_back();
  if (ready) useTarget();
}

void Painter::Clear(Color color) {
  if (!ready) return;
  used = 0;  // what would be covered need not be drawn
  calls.clear();
  const InDriver inDriver;
  glClearColor(color.r * color.a, color.g * color.a, color.b * color.a, color.a);
  glClear(GL_COLOR_BUFFER_BIT);
}

void Painter::StartFrame() {
  if (ready) useTarget();
}

void Painter::FinishFrame() {
  Flush();
  lastCounts = counting;
  counting = {};
}

void Painter::Present(bool isShown) {
  Flush();
  {
    const InDriver inDriver;
    isShown ? Window::Present() : glFinish();
  }
  FinishFrame();
}

// No flush here: a new letter or picture of the interface would have to wait until the world is drawn.
void Painter::SetLight(TextureId lightMap) { now.lights = lightMap; }

std::vector<unsigned char> Painter::ReadPixels() {
  if (!ready) return {};
  Flush();
  const int width = static_cast<int>(size.x), height = static_cast<int>(size.y);
  const size_t row = static_cast<size_t>(width) * 4;
  std::vector<unsigned char> below(row * static_cast<size_t>(height)), pixels(below.size());
  glPixelStorei(GL_PACK_ALIGNMENT, 1);
  glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, below.data());
  for (size_t y = 0; y < static_cast<size_t>(height); ++y)
    std::copy_n(&below[y * row], row, &pixels[(static_cast<size_t>(height) - 1 - y) * row]);
  return pixels;
}
