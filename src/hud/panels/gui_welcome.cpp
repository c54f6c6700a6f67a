#include "hud/panels/gui_welcome.h"

#include "core/ext/makers_page.h"
#include "core/quorvel.h"
#include "engine/objects/find.h"
#include "engine/ui/key_focus.h"

DESCRIBE(GUIWelcome, Component) { FIELDS(WWWBT, Previewer, Play) }

void GUIWelcome::enabled() {
  Show(Previewer, false);
  if (const Ref<KeyFocus> keys = Find::First<KeyFocus>(); keys && Play) keys->Suggest(Play);
}

void GUIWelcome::frame() {
  if (WWWBT) WWWBT->Show(Quorvel.IsInternetReached() && HasMakersPage());
}
