#include "hud/panels/gui_welcome.h"

#include "core/quorvel.h"

DESCRIBE(GUIWelcome, Component) { FIELDS(WWWBT, Previewer) }

void GUIWelcome::frame() {
  if (WWWBT) WWWBT->Show(Quorvel.IsInternetReached());
}
