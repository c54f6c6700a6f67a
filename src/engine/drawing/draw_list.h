#pragma once
#include <optional>
#include <vector>

#include "engine/drawing/cover.h"
#include "engine/drawing/mist.h"
#include "engine/drawing/painter_frame.h"
#include "engine/drawing/sprite.h"
#include "engine/drawing/world_view.h"

class WorldText;

// Everything that one camera draws: first gathered as finished quads, then sorted, then handed to the painter in long
// runs.
class DrawList {
 public:
  using Vertex = Painter::Vertex;

  void Begin(const WorldView& view, bool isNight);
  const WorldView& View() const { return view_; }

  // Quads of one thing at its place in the order, coloured already; their corners must be written before the next call.
  Vertex* Add(const Drawn& thing, Color color, float z, TextureId texture, int quads);
  void AddSolid(const Box& pixels);                  // a part of what came last through which nothing shows
  void JoinPatches() { newest_->isPatched = true; }  // what came last is one drawing without its empty parts
  void Add(const WorldText& text);
  void Add(const Mist& mist);
  void AddMask(const SpriteMask& mask, const Painter::Shape& shape);

  void Sort();                                             // and leaves out what is hidden behind something solid
  void DrawLayers(SortingLayer from, SortingLayer below);  // what lies in these layers

 private:
  struct Item {
    uint32_t first = 0, quads = 0;
    uint32_t firstSolid = 0, solids = 0;
    TextureId texture = 0;
    Paint look = Paint::Normal;
    Masking mask = Masking::None;
    bool isPatched = false;
    int group = 0;                    // above 0: no thing, but all of this group
    const WorldText* text = nullptr;  // it draws itself
    const Mist* mist = nullptr;       // it isn't drawn, but...
    bool isMisty = false;             // ... tints this
    bool JoinsCallOf(const Item& o) const {
      return texture == o.texture && mask == o.mask && isMisty == o.isMisty && !text && !o.text && !group && !o.group &&
             (look == o.look || (!isSpecial() && !o.isSpecial()));
    }

   private:
    bool isSpecial() const { return look == Paint::Grey || look == Paint::Silhouette; }
  };
  struct Place {
    uint64_t order;
    uint32_t item;
  };
  struct Group {
    std::vector<Item> items;
    std::vector<Place> places;  // of the items; sorted before they are drawn
    std::optional<Painter::Shape> mask;
    bool isLit = true;
  };

  void add(int group, uint64_t order, const Item& item);
  int groupOf(const Drawn& thing);
  int groupAbove(const Object& object);
  static Ref<SortingGroup> nearestGroup(const Object* from);
  int numberOf(const SortingGroup& source);
  int numberOfNewGroup();
  Vertex* room(int quads, uint32_t color, uint32_t kind);
  void sort(Group& group);
  void cutHidden(Group& group);
  void cutHidden(Item& item);
  void veil(Group& group);
  void veil(Item& item);
  void paint(int group, uint64_t from, uint64_t below);
  void paintRun(const Group& group, size_t from, size_t to);
  void paintText(const WorldText& text);

  WorldView view_;
  bool isNight_ = false;
  std::vector<Vertex> vertices_;
  size_t used_ = 0;
  std::vector<Box> solids_;
  Item* newest_ = nullptr;
  Cover cover_;
  std::vector<Box> patches_, parts_;
  Haze haze_;
  std::vector<Quad> veiled_;
  std::vector<Group> groups_;  // 0: the world itself
  int groupCount_ = 0;
  uint32_t round_ = 0;
};
