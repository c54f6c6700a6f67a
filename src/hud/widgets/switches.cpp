#include "hud/widgets/switches.h"

#include <algorithm>

#include "core/quorvel.h"

DESCRIBE(InvertSee, Component) { FIELDS(WatchObject, DependObject) }
DESCRIBE(PairEnabled, Component) { FIELDS(Enable, Object1, Object2) }
DESCRIBE(OpenDialoger, Component) { FIELDS(DialogPanel, OpenSound, CloseSound) }

void InvertSee::frame() {
  const bool isAnyThere = std::ranges::any_of(WatchObject, IsShown);
  ShowAll(DependObject, !isAnyThere);
}

void PairEnabled::frame() {
  if (Object1) Show(Object2, Object1->IsShown() != Enable);
}

void OpenDialoger::frame() {
  if (!DialogPanel || DialogPanel->IsShown() == openned_) return;
  openned_ = !openned_;
  if (const Sound& sound = openned_ ? OpenSound : CloseSound) Quorvel.Play2DSound(sound, true);
}
