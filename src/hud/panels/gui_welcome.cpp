#include "hud/panels/gui_welcome.h"

#include "core/ext/makers_page.h"
#include "core/quorvel.h"

DESCRIBE(GUIWelcome, Component) { FIELDS(WWWBT, Previewer) }

void GUIWelcome::frame() {
  if (WWWBT) WWWBT->Show(Quorvel.IsInternetReached() && HasMakersPage());
}
