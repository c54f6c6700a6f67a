#include "world/scene/ground_run.h"

#include "engine/drawing/sprite.h"
#include "engine/physics/physics.h"

DESCRIBE(GroundRun, Floor) { FIELDS(Shape, Kind, Below, Bottom) }

namespace {
constexpr float kWidth = 2;                  // of a piece
constexpr float kBlades = 0.025f;            // the grass covers the soles of all feet
constexpr float kOverlap = 0.1f;             // no sky between two rows
constexpr float kShadeTop = -1;              // from here the earth gets darker...
constexpr Color kDeep{0.77f, 0.73f, 0.88f};  // ... down to this
}  // namespace

// Slopes begin and end level.
float GroundRun::Piece::heightAt(float share) const { return left + (right - left) * share * share * (3 - 2 * share); }

std::optional<float> GroundRun::HeightAt(float x) const {
  const Vec3 start = object().Position();
  const float columns = (x - start.x) / kWidth;
  for (const Piece& piece : pieces())
    if (const float share = columns - static_cast<float>(piece.column); share >= 0 && share <= 1)
      return start.y + piece.heightAt(share);
  return {};
}

void GroundRun::created() {
  object().SetTag("Terrain");
  object().SetLayer(kGroundLayer);
}

void GroundRun::enabled() {
  if (std::exchange(isBuilt_, true)) return;
  std::vector<Piece> all = pieces();
  if (all.empty()) return;
  std::vector<Piece> stretch;
  for (const Piece& piece : all) {
    if (!stretch.empty() && stretch.back().column + 1 != piece.column) makeSolid(std::exchange(stretch, {}));
    stretch.push_back(piece);
  }
  makeSolid(stretch);
  std::erase_if(all, [](const Piece& piece) { return piece.kind == '='; });
  if (!all.empty()) draw(all);
}

std::vector<GroundRun::Piece> GroundRun::pieces() const {
  std::vector<Piece> list;
  float height = 0;
  for (int column = 0; column < static_cast<int>(Shape.size()); ++column) {
    const char kind = Shape[static_cast<size_t>(column)];
    const float left = height;
    if (kind == '/') height += 1;
    if (kind == '\\' || kind == 'v') height -= 1;
    if (kind != ' ' && kind != 'v') list.push_back({kind, column, std::min(left, height), left, height});
  }
  return list;
}

// --- what feet find

void GroundRun::makeSolid(const std::vector<Piece>& stretch) {
  constexpr int kSteps = 10;  // of a slope
  if (stretch.empty()) return;
  const float left = static_cast<float>(stretch.front().column) * kWidth;
  const float right = static_cast<float>(stretch.back().column + 1) * kWidth;
  const Ref<PolygonCollider> solid = object().Add<PolygonCollider>();
  solid->Friction = 1.5f;
  solid->Points = {{right, Bottom}, {left, Bottom}, {left, stretch.front().left}};
  for (const Piece& piece : stretch) {
    const int steps = piece.left == piece.right ? 1 : kSteps;
    for (int i = 1; i <= steps; ++i) {
      const float share = static_cast<float>(i) / static_cast<float>(steps);
      solid->Points.push_back({(static_cast<float>(piece.column) + share) * kWidth, piece.heightAt(share)});
    }
  }
}

// --- what eyes see

void GroundRun::draw(const std::vector<Piece>& all) {
  const std::string surface = "world/ground/ground" + (Kind.empty() ? "" : "_" + Kind);
  float top = Bottom;
  for (const Piece& piece : all) {
    std::string picture = surface + (piece.column % 2 ? "_b" : "");
    if (piece.kind == '/') picture = surface + "_up";
    if (piece.kind == '\\') picture = surface + "_down";
    if (piece.kind == 'm') picture = "world/ground/ground_mud";
    place(picture, {static_cast<float>(piece.column) * kWidth, piece.low + kBlades}, 1);
    top = std::max(top, piece.low - 1);
  }
  if (Below == "-") return;
  drawEarth(all, top);
  auto isLow = [&](size_t i) { return all[i].low - 1 < kShadeTop; };  // else the earth itself gets darker there
  for (size_t from = 0, to = 1; from < all.size(); from = to++) {
    if (!isLow(from)) continue;
    while (to < all.size() && isLow(to) && all[to].column == all[to - 1].column + 1) ++to;
    place(ofEarth("ground_shade"), {static_cast<float>(all[from].column) * kWidth, kShadeTop}, 2,
          static_cast<int>(to - from));
  }
}

// The picture for the earth of this kind, or the one for plain earth.
std::string GroundRun::ofEarth(const std::string& part) const {
  const std::string plain = "world/ground/" + part, own = plain + "_" + (Below.empty() ? Kind : Below);
  return Picture::Exists(own) ? own : plain;
}

// Row by row, as long as neighbours reach up to it.
void GroundRun::drawEarth(const std::vector<Piece>& all, float top) {
  const std::string earth = ofEarth("earth");
  for (float y = top; y > Bottom; --y) {
    for (size_t from = 0, to; from < all.size(); from = to) {
      to = from + 1;
      if (all[from].low - 1 < y) continue;
      while (to < all.size() && all[to].column == all[to - 1].column + 1 && all[to].low - 1 >= y) ++to;
      const bool isDeep = y < kShadeTop;
      const Ref<Sprite> row = place(earth, {static_cast<float>(all[from].column) * kWidth, y + kOverlap},
                                    isDeep ? 3 : 0, static_cast<int>(to - from));
      if (!row) continue;
      row->Size = {kWidth, 1 + kOverlap};
      if (isDeep) row->Tint = kDeep;
      if (y == kShadeTop) row->Foot = kDeep;
    }
  }
}

Ref<Sprite> GroundRun::place(const std::string& picture, Vec2 at, int order, int times) {
  const Ref<Object> piece = Object::Make("Piece", object());
  if (!piece) return {};
  piece->SetLocalPosition(Vec3(at));
  const Ref<Sprite> sprite = piece->Add<Sprite>();
  sprite->Image = Picture::Load(picture);
  sprite->Sorting = SortingLayer::Ground;
  sprite->Order = order;
  sprite->Tiles.x = static_cast<float>(times);
  return sprite;
}
