#include "quests/screens/list_parts.h"

#include "hud/widgets/signs_and_switches.h"

void ShowPicture(const Ref<Image>& image, const Picture& picture) {
  if (!image) return;
  image->Shown = picture;
  image->object().Show(static_cast<bool>(picture));
}

void WatchRowIn(const Component& row, const Ref<ScrollView>& view) {
  if (const Ref<VisibleChecker> checker = row.Get<VisibleChecker>(); checker && view)
    checker->CanvasInside = view->Get<UiRect>();
}

Ref<Object> ListOf(const Ref<UiRect>& canvas) { return canvas ? &canvas->object() : nullptr; }
