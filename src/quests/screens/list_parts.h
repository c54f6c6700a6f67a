#pragma once
#include "engine/ui/controls.h"

// What the lists of quests, journal and achievements do with their rows.

// An image without a picture would be a plain area: it is hidden instead.
void ShowPicture(const Ref<Image>& image, const Picture& picture);

void WatchRowIn(const Component& row, const Ref<ScrollView>& view);

Ref<Object> ListOf(const Ref<UiRect>& canvas);
