#include "hud/panels/gui_welcome.h"

#include "core/ext/makers_page.h"
#include "core/quorvel.h"
#include "engine/ui/key_focus.h"

DESCRIBE(GUIWelcome, Component) { FIELDS(WWWBT, Previewer, Play) }

void GUIWelcome::enabled() {
  Show(Previewer, false);
  KeyFocus::Lead(Play);
}

void GUIWelcome::frame() {
  if (WWWBT) WWWBT->Show(Quorvel.IsInternetReached() && HasMakersPage());
}
