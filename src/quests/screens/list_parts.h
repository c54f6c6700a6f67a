#pragma once
#include "engine/ui/controls.h"
#include "hud/widgets/signs_and_switches.h"

// What the lists of quests, journal and achievements do with their rows.

// An image without a picture would be a plain area: it is hidden instead.
inline void ShowPicture(const Ref<Image>& image, const Picture& picture) {
  if (!image) return;
  image->Shown = picture;
  image->object().Show(static_cast<bool>(picture));
}

inline void WatchRowIn(const Component& row, const Ref<ScrollView>& view) {
  if (const Ref<VisibleChecker> checker = row.Get<VisibleChecker>(); checker && view)
    checker->CanvasInside = view->Get<UiRect>();
}

inline Ref<Object> ListOf(const Ref<UiRect>& canvas) { return canvas ? &canvas->object() : nullptr; }
