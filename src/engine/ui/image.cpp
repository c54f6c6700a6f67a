#include <array>

#include "engine/drawing/painter.h"
#include "engine/pictures/slices.h"
#include "engine/ui/graphics.h"
#include "engine/ui/ui_walk.h"

ENUM(Filling, Whole, Right, Left, Up, Down, Radial)
DESCRIBE(Graphic, Component) { FIELDS(Tint, CatchesTouches) }
DESCRIBE(Image, Graphic) { FIELDS(Shown, Fill, Amount, KeepShape, Tiled, Look, Mask) }
DESCRIBE(UiMask, Component) {}

void Image::ShowInstead(Picture picture, Color shade) {
  instead_ = picture;
  shade_ = shade;
}

namespace {
// Draws boxes of an element's own space.
class Brush {
 public:
  Brush(const UiElement& element, const Picture& picture, Color color, Paint look)
      : matrix_(element.place.matrix), picture_(picture), color_(color), look_(look) {}

  void Draw(Box box, Box part = {{0, 0}, {1, 1}}) const {
    std::array<Vec2, 4> at = corners(box);
    if (picture_)
      Painter::Draw(picture_, at, color_, look_, part);
    else
      Painter::Quad(0, {{{at[0], {0, 0}}, {at[1], {1, 0}}, {at[2], {1, 1}}, {at[3], {0, 1}}}}, color_, look_);
  }

  void DrawWithBorders(Box box) const {
    static std::vector<PicturePiece> pieces;
    CutIntoPieces(picture_, box.size, pieces);
    for (const PicturePiece& piece : pieces) Draw({box.min + piece.at.min, piece.at.size}, piece.part);
  }

  void DrawTiles(Box box) const {
    Vec2 tile = picture_.Size();
    if (tile.x < 1 || tile.y < 1) return;
    for (float y = 0; y < box.size.y; y += tile.y)
      for (float x = 0; x < box.size.x; x += tile.x) {
        Vec2 size{std::min(tile.x, box.size.x - x), std::min(tile.y, box.size.y - y)};
        Draw({box.min + Vec2{x, y}, size}, {{0, 0}, {size.x / tile.x, size.y / tile.y}});
      }
  }

  // A share of the box like that of a clock, from twelve o'clock on.
  void DrawRadial(Box box, float amount) const {
    constexpr int kSteps = 24;
    const Vec2 middle{0.5f, 0.5f};  // all in shares of the box
    const Box shown = picture_ ? picture_.info()->inked : Box{{0, 0}, {1, 1}};
    auto onEdge = [&](float turn) {
      const Vec2 way{std::sin(turn * 2 * kPi) / box.size.x, std::cos(turn * 2 * kPi) / box.size.y};
      auto reach = [](float from, float low, float high, float step) {
        return std::abs(step) < 1e-7f ? 1e7f : ((step > 0 ? high : low) - from) / step;
      };
      return middle + way * std::min(reach(middle.x, shown.min.x, shown.Max().x, way.x),
                                     reach(middle.y, shown.min.y, shown.Max().y, way.y));
    };
    for (int i = 0; i < kSteps && i < amount * kSteps; ++i) {
      float from = static_cast<float>(i) / kSteps, to = std::min(static_cast<float>(i + 1) / kSteps, amount);
      const std::array<Vec2, 4> shares{middle, onEdge(from), onEdge((from + to) / 2), onEdge(to)};
      std::array<Vec2, 4> at;
      for (size_t k = 0; k < 4; ++k) at[k] = matrix_.Apply(box.min + box.size * shares[k]);
      if (picture_)
        Painter::DrawPiece(picture_, at, shares, color_, look_);
      else
        Painter::Quad(0, {{{at[0], {}}, {at[1], {}}, {at[2], {}}, {at[3], {}}}}, color_, look_);
    }
  }

 private:
  std::array<Vec2, 4> corners(Box box) const {
    Vec2 max = box.Max();
    return {matrix_.Apply(box.min), matrix_.Apply({max.x, box.min.y}), matrix_.Apply(max),
            matrix_.Apply({box.min.x, max.y})};
  }

  const Object::Matrix& matrix_;
  const Picture& picture_;
  Color color_;
  Paint look_;
};

Box fitted(Box room, Vec2 shape) {
  float scale = std::min(room.size.x / shape.x, room.size.y / shape.y);
  return {room.Center() - shape * scale * 0.5f, shape * scale};
}

// The filled share of a box that starts at the side opposite to where the filling goes.
Box filled(Box box, Filling fill, float amount) {
  Vec2 size = box.size;
  if (fill == Filling::Right || fill == Filling::Left) size.x *= amount;
  if (fill == Filling::Up || fill == Filling::Down) size.y *= amount;
  Vec2 min = box.min;
  if (fill == Filling::Left) min.x += box.size.x - size.x;
  if (fill == Filling::Down) min.y += box.size.y - size.y;
  return {min, size};
}

bool hasBorders(const Picture& picture) {
  const Picture::Info* info = picture.info();
  return info && (info->left > 0 || info->right > 0 || info->top > 0 || info->bottom > 0);
}
}  // namespace

void Image::draw(const UiElement& element) const {
  const Picture& picture = instead_ ? instead_ : Shown;
  Color color = Tint * shade_;
  color.a *= element.alpha;
  float amount = Fill == Filling::Whole ? 1 : std::clamp(Amount, 0.0f, 1.0f);
  if (color.a <= 0 || amount <= 0) return;

  Brush brush(element, picture, color, Look);
  Box box = element.place.Own();
  if (KeepShape && picture) box = fitted(box, picture.Size());
  if (Fill == Filling::Radial && amount < 1) return brush.DrawRadial(box, amount);
  Box part = filled(box, Fill, amount);
  if (Tiled && picture) return brush.DrawTiles(part);
  if (hasBorders(picture)) return brush.DrawWithBorders(part);
  Box share = filled({{0, 0}, {1, 1}}, Fill, amount);
  brush.Draw(part, share);
}
