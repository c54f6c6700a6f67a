#include "engine/drawing/draw_list.h"

#include <algorithm>
#include <array>
#include <bit>
#include <cstring>

#include "engine/drawing/shapes.h"
#include "engine/text/text_drawing.h"

uint32_t SortingGroup::changes_ = 1;

namespace {
// Back to front as one number: sorting layer, order, then depth.
uint64_t orderOf(SortingLayer layer, int order, float z) {
  const uint32_t bits = std::bit_cast<uint32_t>(z + 0.0f);  // no -0
  const uint32_t nearness = bits & 0x80000000u ? bits : ~bits & 0x7fffffffu;
  const uint64_t place = static_cast<uint64_t>(std::clamp(order, -32768, 32767) + 32768);
  return static_cast<uint64_t>(layer) << 48 | place << 32 | nearness;
}

// The night reaches what stands in the world, not the sky, which has colours of its own, nor signs over heads.
bool isLit(SortingLayer layer) { return layer >= SortingLayer::Back && layer <= SortingLayer::Effects; }
}  // namespace

void DrawList::Begin(const WorldView& view, bool isNight) {
  view_ = view;
  isNight_ = isNight;
  ++round_;
  used_ = 0;
  solids_.clear();
  groupCount_ = 0;
  numberOfNewGroup();
}

int DrawList::numberOfNewGroup() {
  if (groups_.size() == static_cast<size_t>(groupCount_)) groups_.emplace_back();
  Group& group = groups_[static_cast<size_t>(groupCount_)];
  group.items.clear();
  group.mask.reset();
  group.places.clear();
  group.isLit = true;
  return groupCount_++;
}

// --- gathering
DrawList::Vertex* DrawList::room(int quads, uint32_t color, uint32_t kind) {
  const size_t first = used_;
  used_ += static_cast<size_t>(quads) * 4;
  if (used_ > vertices_.size()) vertices_.resize(std::max<size_t>(used_, vertices_.size() * 2));
  for (size_t i = first; i < used_; ++i) {
    vertices_[i].color = color;
    vertices_[i].kind = kind;
  }
  return vertices_.data() + first;  // the end, where none were asked for
}

void DrawList::add(int group, uint64_t order, const Item& item) {
  Group& to = groups_[static_cast<size_t>(group)];
  to.places.push_back({order, static_cast<uint32_t>(to.items.size())});
  to.items.push_back(item);
  newest_ = &to.items.back();
}

DrawList::Vertex* DrawList::Add(const Drawn& thing, Color color, float z, TextureId texture, int quads) {
  const int group = groupOf(thing);
  Item item;
  item.first = static_cast<uint32_t>(used_ / 4);
  item.quads = static_cast<uint32_t>(quads);
  item.texture = texture;
  item.look = thing.Look;
  item.mask = thing.Mask;
  add(group, orderOf(thing.Sorting, thing.Order, z), item);
  const bool lit = isNight_ && isLit(thing.Sorting) && groups_[static_cast<size_t>(group)].isLit;
  return room(quads, Painter::Pack(color), Painter::Kind(thing.Look, lit));
}

void DrawList::AddSolid(const Box& pixels) {
  if (!pixels.Overlaps({{}, view_.size})) return;
  if (pixels.size.x * pixels.size.y < view_.size.x * view_.size.y / 600) return;  // hides less than it costs to know
  if (newest_->solids == 0) newest_->firstSolid = static_cast<uint32_t>(solids_.size());
  ++newest_->solids;
  solids_.push_back(pixels);
}

void DrawList::Add(const WorldText& text) {
  Item item;
  item.text = &text;
  item.mask = text.Mask;
  add(groupOf(text), orderOf(text.Sorting, text.Order, text.object().Depth()), item);
}

void DrawList::Add(const Mist& mist) {
  Item item;
  item.mist = &mist;
  add(groupOf(mist), orderOf(mist.Sorting, mist.Order, mist.object().Depth()), item);
}

void DrawList::AddMask(const SpriteMask& mask, const Painter::Shape& shape) {
  groups_[static_cast<size_t>(groupAbove(mask.object()))].mask = shape;
}

// --- groups
// An effect on somebody lies over everything, as any other effect does.
int DrawList::groupOf(const Drawn& thing) {
  if (ClassOf<SortingGroup>().Live().empty()) return 0;
  const uint64_t now = static_cast<uint64_t>(SortingGroup::changes_) << 32 | thing.object().PlaceVersion();
  if (thing.groupKnownAt_ != now) {
    thing.groupKnownAt_ = now;
    thing.group_ = nearestGroup(&thing.object());
  }
  const bool isApart = thing.group_ && thing.Sorting >= SortingLayer::Effects && thing.Sorting > thing.group_->Sorting;
  return thing.group_ && !isApart ? numberOf(*thing.group_) : 0;
}

int DrawList::groupAbove(const Object& object) {
  const Ref<SortingGroup> found = nearestGroup(&object);
  return found ? numberOf(*found) : 0;
}

Ref<SortingGroup> DrawList::nearestGroup(const Object* from) {
  for (const Object* o = from; o; o = o->Parent().get())
    if (Ref<SortingGroup> group = o->Get<SortingGroup>(); group && group->IsEnabled()) return group;
  return {};
}

// A group takes its own place among things, or within the next group above it.
int DrawList::numberOf(const SortingGroup& source) {
  if (source.round_ == round_) return source.number_;
  const Ref<Object> parent = source.object().Parent();
  const int above = parent ? groupAbove(*parent) : 0;
  source.round_ = round_;
  source.number_ = numberOfNewGroup();
  groups_[static_cast<size_t>(source.number_)].isLit =
      isLit(source.Sorting) && groups_[static_cast<size_t>(above)].isLit;
  Item item;
  item.group = source.number_;
  add(above, orderOf(source.Sorting, source.Order, source.object().Depth()), item);
  return source.number_;
}

// --- sorting
void DrawList::Sort() {
  for (int i = 0; i < groupCount_; ++i) sort(groups_[static_cast<size_t>(i)]);
  if (!solids_.empty()) {
    cover_.Begin(view_.size);
    cutHidden(groups_[0]);
  }
  if (ClassOf<Mist>().Live().empty()) return;
  haze_.Clear();
  veil(groups_[0]);
}

void DrawList::sort(Group& group) {
  std::ranges::sort(group.places, [](const Place& a, const Place& b) {
    return a.order != b.order ? a.order < b.order : a.item < b.item;  // among equals the older thing lies behind
  });
}

// --- what is hidden
void DrawList::cutHidden(Group& group) {
  for (size_t i = group.places.size(); i-- > 0;) {  // from the front
    Item& item = group.items[group.places[i].item];
    if (item.group) {
      cutHidden(groups_[static_cast<size_t>(item.group)]);
      continue;
    }
    if (!item.text) cutHidden(item);
    for (uint32_t s = 0; s < item.solids; ++s) cover_.Add(solids_[item.firstSolid + s]);
  }
}

namespace {
// Between the corners of an upright quad, by shares of its width and height.
uint32_t colorAt(const Painter::Vertex* corners, Vec2 share) {
  if (corners[0].color == corners[2].color && corners[1].color == corners[3].color) return corners[0].color;
  uint32_t color = 0;
  for (int shift = 0; shift < 32; shift += 8) {
    auto part = [&](int i) { return static_cast<float>(corners[i].color >> shift & 0xff); };
    const float below = Lerp(part(0), part(1), share.x), above = Lerp(part(3), part(2), share.x);
    color |= static_cast<uint32_t>(Lerp(below, above, share.y) + 0.5f) << shift;
  }
  return color;
}

void writePart(const Painter::Vertex* whole, const Box& part, Painter::Vertex* into) {
  const Vec2 origin = whole[0].at, across = whole[1].uv - whole[0].uv, upward = whole[3].uv - whole[0].uv;
  const Vec2 low = part.min, high = part.Max(), corners[4] = {low, {high.x, low.y}, high, {low.x, high.y}};
  for (int i = 0; i < 4; ++i) {
    const Vec2 share{(corners[i].x - origin.x) / (whole[1].at.x - origin.x),
                     (corners[i].y - origin.y) / (whole[3].at.y - origin.y)};
    into[i] = {corners[i], whole[0].uv + across * share.x + upward * share.y, colorAt(whole, share), whole[0].kind};
  }
}

// --- round things are made of quads with slanted sides, of which only what lies above or below can be left out
bool isUpright(const Quad& q) { return q[0].at.x == q[3].at.x && q[1].at.x == q[2].at.x; }
float areaOf(const Quad& q) {
  return std::abs((q[1].at.x - q[0].at.x + q[2].at.x - q[3].at.x) * (q[2].at.y - q[0].at.y)) / 2;
}
Box boxAround(const Quad& q) {
  Vec2 low = q[0].at, high = low;
  for (const Painter::Vertex& v : q) Widen(low, high, v.at);
  return {low, high - low};
}

// --- patches of one drawing, which are cut together
// Where the whole of it begins, as a place on its sheet, were the sheet laid over the screen.
Vec2 sheetAtOrigin(const Quad& q) {
  const Vec2 perPixel{(q[2].uv.x - q[0].uv.x) / (q[2].at.x - q[0].at.x),
                      (q[2].uv.y - q[0].uv.y) / (q[2].at.y - q[0].at.y)};
  return q[0].uv - q[0].at * perPixel;
}
bool isPatchOfSame(const Quad& a, const Quad& b) {
  constexpr float kSame = 2e-4f;  // of a sheet, less than a pixel
  const Vec2 apart = sheetAtOrigin(a) - sheetAtOrigin(b);
  return IsLevel(b) && isUpright(b) && std::abs(apart.x) < kSame && std::abs(apart.y) < kSame &&
         std::ranges::all_of(b, [&](const Painter::Vertex& v) { return v.color == a[0].color; });
}
void widen(Quad& whole, const Quad& patch) {
  const Painter::Vertex &lower = patch[0], &upper = patch[2];
  for (size_t left : {0u, 3u})
    if (lower.at.x < whole[left].at.x) whole[left].at.x = lower.at.x, whole[left].uv.x = lower.uv.x;
  for (size_t right : {1u, 2u})
    if (upper.at.x > whole[right].at.x) whole[right].at.x = upper.at.x, whole[right].uv.x = upper.uv.x;
  for (size_t low : {0u, 1u})
    if (lower.at.y < whole[low].at.y) whole[low].at.y = lower.at.y, whole[low].uv.y = lower.uv.y;
  for (size_t high : {2u, 3u})
    if (upper.at.y > whole[high].at.y) whole[high].at.y = upper.at.y, whole[high].uv.y = upper.uv.y;
}
}  // namespace

void DrawList::cutHidden(Item& item) {
  const float worthIt = view_.size.x * view_.size.y / 600;  // small quads aren't worth the question
  const size_t before = used_, end = (item.first + item.quads) * size_t{4};
  auto quadAt = [&](size_t i) { return Quad{vertices_[i], vertices_[i + 1], vertices_[i + 2], vertices_[i + 3]}; };
  bool isCut = false;
  for (size_t first = item.first * size_t{4}, next; first < end; first = next) {
    Quad quad = quadAt(first);
    patches_.assign(1, boxAround(quad));
    next = first + 4;
    if (item.isPatched && isPatchOfSame(quad, quad) && quad[0].at.x < quad[1].at.x && quad[0].at.y < quad[3].at.y)
      for (; next < end; next += 4) {
        const Quad patch = quadAt(next);
        if (!isPatchOfSame(quad, patch)) break;
        patches_.push_back(boxAround(patch));
        widen(quad, patch);
      }
    const bool isAsked = IsLevel(quad) && areaOf(quad) > worthIt;
    if (!isCut && !isAsked) continue;
    parts_ = patches_;
    if (isAsked) cover_.SeenOf(patches_, parts_);
    if (!parts_.empty() && !isUpright(quad)) {
      float low = parts_[0].min.y, high = parts_[0].Max().y;
      for (const Box& part : parts_) low = std::min(low, part.min.y), high = std::max(high, part.Max().y);
      parts_.assign(1, {{patches_[0].min.x, low}, {patches_[0].size.x, high - low}});
    }
    const bool isWhole = patches_.size() == 1 && parts_ == patches_;
    if (isWhole && !isCut) continue;
    if (!isCut) {  // what came before it moves along
      room(static_cast<int>(first / 4 - item.first), 0, 0);
      std::copy_n(vertices_.data() + item.first * size_t{4}, first - item.first * size_t{4}, vertices_.data() + before);
      isCut = true;
    }
    Vertex* into = room(static_cast<int>(parts_.size()), 0, 0);
    for (const Box& part : parts_) {
      if (isWhole)
        std::ranges::copy(quad, into);
      else if (isUpright(quad))
        writePart(quad.data(), part, into);
      else
        std::ranges::copy(BandOf(quad, part.min.y, part.Max().y), into);
      into += 4;
    }
  }
  if (!isCut) return;
  item.first = static_cast<uint32_t>(before / 4);
  item.quads = static_cast<uint32_t>((used_ - before) / 4);
}

// --- mist
void DrawList::veil(Group& group) {
  for (size_t i = group.places.size(); i-- > 0;) {  // from the front
    Item& item = group.items[group.places[i].item];
    if (item.mist)
      haze_.Add(*item.mist, view_);
    else if (item.group)
      veil(groups_[static_cast<size_t>(item.group)]);
    else if (!haze_.IsClear() && item.mask == Masking::None && item.look != Paint::Grey &&
             item.look != Paint::Silhouette)
      veil(item);
  }
  std::erase_if(group.places, [&](const Place& place) { return group.items[place.item].mist; });
}

void DrawList::veil(Item& item) {
  veiled_.clear();
  for (size_t i = item.first * size_t{4}, end = i + item.quads * size_t{4}; i < end; i += 4)
    haze_.Veil({vertices_[i], vertices_[i + 1], vertices_[i + 2], vertices_[i + 3]}, item.texture, veiled_);
  item.first = static_cast<uint32_t>(used_ / 4);
  item.quads = static_cast<uint32_t>(veiled_.size());
  item.isMisty = item.texture;
  Vertex* into = room(static_cast<int>(item.quads), 0, 0);
  for (const Quad& quad : veiled_) into = std::ranges::copy(quad, into).out;
}

// --- painting
void DrawList::DrawLayers(SortingLayer from, SortingLayer below) {
  paint(0, static_cast<uint64_t>(from) << 48, static_cast<uint64_t>(below) << 48);
}

void DrawList::paint(int number, uint64_t fromOrder, uint64_t belowOrder) {
  const Group& group = groups_[static_cast<size_t>(number)];
  auto startOf = [&](uint64_t order) {
    return static_cast<size_t>(std::ranges::lower_bound(group.places, order, {}, &Place::order) - group.places.begin());
  };
  auto itemAt = [&](size_t place) -> const Item& { return group.items[group.places[place].item]; };
  const size_t end = startOf(belowOrder);
  for (size_t from = startOf(fromOrder), to; from < end; from = to) {
    const Item& first = itemAt(from);
    to = from + 1;
    if (first.group) {
      paint(first.group, 0, ~uint64_t{0});
      continue;
    }
    while (to < end && itemAt(to).JoinsCallOf(first)) ++to;
    if (first.mask == Masking::None || (first.mask == Masking::Outside && !group.mask)) {
      paintRun(group, from, to);
    } else if (group.mask) {
      Painter::PushMask(*group.mask, first.mask == Masking::Inside);
      paintRun(group, from, to);
      Painter::PopMask();
    }
  }
}

void DrawList::paintRun(const Group& group, size_t from, size_t to) {
  const Item& first = group.items[group.places[from].item];
  if (first.text) return paintText(*first.text);
  int quads = 0;
  for (size_t i = from; i < to; ++i) quads += static_cast<int>(group.items[group.places[i].item].quads);
  Vertex* into = Painter::Add(first.texture, first.look, quads, first.isMisty);
  for (size_t i = from; i < to; ++i) {
    const Item& item = group.items[group.places[i].item];
    into = std::copy_n(vertices_.data() + item.first * size_t{4}, item.quads * size_t{4}, into);
  }
}

void DrawList::paintText(const WorldText& text) {
  const Object& o = text.object();
  const float z = o.Depth(), scale = view_.Scale(z);
  const Object::Matrix& m = o.WorldMatrix();
  TextDrawing::Draw(text, view_.ToPixels(o.Position()), Vec2{m.a, m.b} * scale, Vec2{m.c, m.d} * scale, text.Tint);
}
