#include "engine/pictures/picture.h"

#include <deque>
#include <memory>
#include <unordered_map>

#include "engine/base/log.h"
#include "engine/base/root.h"
#include "engine/data/data_files.h"
#include "engine/drawing/painter_frame.h"
#include "engine/pictures/picture_file.h"
#include "engine/pictures/pictures.h"

namespace {
struct Library {
  PictureFile file;
  std::deque<Picture::Info> infos;  // never move, so that a Picture is one pointer
  std::unordered_map<std::string_view, const Picture::Info*> byPath;

  Library() {
    if (!file.Open(ProjectRoot() + "/build/pictures.pack"))
      Log::Error("The game's pictures are missing: build it again");
    for (const StoredPicture& s : file.Pictures()) add(s);
  }

  void add(const StoredPicture& s) {
    Picture::Info& info = infos.emplace_back();
    info.path = file.Path(s);
    info.size = {s.width, s.height};
    info.pivot = {s.pivotX, s.pivotY};
    info.left = s.left;
    info.right = s.right;
    info.top = s.top;
    info.bottom = s.bottom;
    info.stored = &s;
    info.inked = inked(s);
    info.corner = s.corner;
    byPath.emplace(info.path, &info);
  }

  // Half a pixel more than what shows, where the drawing has room for it: soft edges stay soft.
  static Box inked(const StoredPicture& s) {
    return Shares(s, s.x - 0.5f, s.y - 0.5f, s.x + s.columns + 0.5f, s.y + s.rows + 0.5f);
  }
  static Box Shares(const StoredPicture& s, float left, float top, float right, float bottom) {
    const float width = s.width * s.scale, height = s.height * s.scale;
    const Vec2 low{std::max(0.0f, left / width), std::max(0.0f, 1 - bottom / height)};
    const Vec2 high{std::min(1.0f, right / width), std::min(1.0f, 1 - top / height)};
    return {low, high - low};
  }
};
Library& library() {
  static Library all;
  return all;
}
std::unordered_map<std::string, Picture::Info> made;  // by the running game
}  // namespace

// Sideways each has air around it; above and below another may follow.
static std::vector<Box> sharesOf(const std::vector<Patch>& patches, const StoredPicture& s) {
  std::vector<Box> boxes;
  for (const Patch& p : patches) {
    const float top = static_cast<float>(s.y + p.y) - (p.y == 0 ? 0.5f : 0);
    const float bottom = static_cast<float>(s.y + p.y + p.rows) + (p.y + p.rows == s.rows ? 0.5f : 0);
    const float left = static_cast<float>(s.x + p.x) - 0.5f;
    boxes.push_back(Library::Shares(s, left, top, left + static_cast<float>(p.columns) + 1, bottom));
  }
  return boxes;
}

static std::vector<Box> solidsOf(const std::vector<Patch>& solids, const StoredPicture& s) {
  std::vector<Box> boxes;
  for (const Patch& p : solids)
    boxes.push_back(Library::Shares(s, static_cast<float>(s.x + p.x), static_cast<float>(s.y + p.y),
                                    static_cast<float>(s.x + p.x + p.columns), static_cast<float>(s.y + p.y + p.rows)));
  return boxes;
}

static std::vector<std::array<Vec2, 4>> hullOf(const std::vector<Patch>& edges, const StoredPicture& s) {
  auto corner = [&](const Patch& edge, int along) {
    const float x = static_cast<float>(s.x + edge.x + along) / (s.width * s.scale);
    return Vec2{x, 1 - static_cast<float>(s.y + edge.y) / (s.height * s.scale)};
  };
  std::vector<std::array<Vec2, 4>> parts;
  for (size_t i = 0; i + 1 < edges.size(); i += 2) {
    const Patch &upper = edges[i], &lower = edges[i + 1];
    parts.push_back({corner(lower, 0), corner(lower, lower.columns), corner(upper, upper.columns), corner(upper, 0)});
  }
  return parts;
}

Pictures::Pixels Pictures::Read(const Picture::Info& info) {
  const StoredPicture& s = *info.stored;
  const std::string bytes = library().file.Read(s);
  Pixels pixels;
  pixels.colors.resize((s.columns + size_t{2}) * (s.rows + size_t{2}));
  pixels.isDamaged = !UnpackPixels(PictureFile::PackedIn(s, bytes), pixels.colors.data(), pixels.colors.size());
  if (s.patches > 1) pixels.patches = sharesOf(PictureFile::PatchesIn(s, bytes), s);
  pixels.solids = solidsOf(PictureFile::SolidsIn(s, bytes), s);
  pixels.hull = hullOf(PictureFile::HullEdgesIn(s, bytes), s);
  return pixels;
}

static Picture::Info& Made(const std::string& name, TextureId texture, Vec2 size) {
  Picture::Info& info = made[name];
  info.path = name;
  info.size = size;
  info.pivot = size * 0.5f;
  info.texture = texture;
  return info;
}

Picture Pictures::OfTexture(const std::string& name, TextureId texture, Vec2 size) {
  if (auto before = made.find(name); before != made.end()) Painter::FreeTexture(before->second.texture);
  Picture::Info& info = Made(name, texture, size);
  info.uvMin = {0, 1};
  info.uvMax = {1, 0};
  return Picture(&info);
}

Picture Pictures::OfTarget(const std::string& name, int target) {
  Picture::Info& info = Made(name, Painter::TextureOf(target), Painter::SizeOf(target));
  info.uvMin = {0, 0};  // targets are kept from the lowest row up
  info.uvMax = {1, 1};
  return Picture(&info);
}

void Pictures::Forget(const Picture& picture) {
  if (picture) picture.info()->texture = 0;
}

void Pictures::Stop() {
  for (const auto& [name, info] : made) info.texture = 0;
}

bool Picture::Exists(std::string_view path) { return library().byPath.contains(path); }

Picture Picture::Load(std::string_view path) {
  if (path.empty()) return {};
  auto found = library().byPath.find(path);
  if (found != library().byPath.end()) return Picture(found->second);
  Log::Warning("There is no picture ", path);
  return {};
}

Picture Picture::FromPixels(std::string name, int width, int height, const unsigned char* rgba) {
  if (width <= 0 || height <= 0) return {};
  std::vector<unsigned char> multiplied(rgba, rgba + static_cast<size_t>(width) * static_cast<size_t>(height) * 4);
  for (size_t i = 0; i < multiplied.size(); i += 4)
    for (size_t part = 0; part < 3; ++part)
      multiplied[i + part] = static_cast<unsigned char>((multiplied[i + part] * multiplied[i + 3] + 127) / 255);
  const TextureId texture = Painter::MakeTexture(width, height, false);
  Painter::UpdateTexture(texture, 0, 0, width, height, multiplied.data());
  return Pictures::OfTexture(name, texture, {static_cast<float>(width), static_cast<float>(height)});
}

std::string Picture::Path() const { return info_ ? info_->path : ""; }
std::string Picture::Name() const {
  const std::string path = Path();
  return path.substr(path.rfind('/') + 1);  // npos + 1 is 0
}
Vec2 Picture::Size() const { return info_ ? info_->size : Vec2{}; }
Vec2 Picture::Pivot() const { return info_ ? info_->pivot : Vec2{}; }

void ValueOf<Picture>::read(Picture& picture, const Data& data, Reading& reading) {
  if (!data.Is(Data::Kind::Text) || (!data.text.empty() && !Picture::Exists(data.text)))
    return reading.Fail(data, "a picture of data/pictures, without .svg");
  picture = Picture::Load(data.text);
}

static const bool picturesAreChecked = DataFiles::AddReader("pictures/", [] {
  for (const std::string& file : DataFiles::Below("pictures"))
    if (file.ends_with(".svg") && !Picture::Exists(file.substr(0, file.size() - 4)))
      DataFiles::Mistake("pictures/" + file, 0, "hasn't been drawn yet; ./play and ./check draw it");
});
