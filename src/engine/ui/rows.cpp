#include "engine/ui/rows.h"

#include <algorithm>

#include "engine/ui/controls.h"

void Rows::Clear(const Ref<Object>& list) {
  if (!list) return;
  for (const Ref<Object>& row : list->Children()) {
    row->Hide();
    row->SetParentLocally({});
    row->Destroy();
  }
}

static void putCornerAt(UiRect& row, Vec2 corner) {
  const Vec2 size = row.DrawnSize();
  const bool isStretched = row.Anchor.min.x != row.Anchor.max.x;  // as wide as the list
  row.Anchor = {{0, 1}, {isStretched ? 1.0f : 0.0f, 1}};
  row.Size.y = size.y;
  row.At.y = -corner.y - size.y * (1 - row.Pivot.y);
  if (!isStretched) row.At.x = corner.x + size.x * row.Pivot.x;
}

static void resize(UiRect& list, Vec2 needed, bool isOneLine) {
  const Ref<ScrollView> view = list.object().GetUpward<ScrollView>();
  if (isOneLine)
    list.SetWidth(needed.x);
  else if (view && view->Content == &list)
    view->SetContentHeight(needed.y);
  else
    list.SetHeight(needed.y);
}

void Rows::Arrange(const Ref<Object>& list, Layout layout) {
  if (!list) return;
  Vec2 corner = layout.margin, needed;  // y counts downward
  int column = 0;
  for (const Ref<Object>& child : list->Children()) {
    const Ref<UiRect> row = child->Get<UiRect>();
    if (!row || !child->IsShown() || child->IsDoomed()) continue;
    putCornerAt(*row, corner);
    const Vec2 end = corner + row->DrawnSize();
    needed = {std::max(needed.x, end.x), std::max(needed.y, end.y)};
    corner.x = end.x + layout.gap;
    if (++column != layout.columns) continue;
    column = 0;
    corner = {layout.margin.x, needed.y + layout.gap};
  }
  if (const Ref<UiRect> rect = list->Get<UiRect>()) resize(*rect, needed, layout.columns == 0);
}
