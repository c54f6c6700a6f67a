#include "hud/widgets/gui_watch.h"

#include "core/clock/game_timer.h"
#include "core/clock/game_world.h"
#include "core/quorvel.h"

DESCRIBE(GUIWatch, Component) { FIELDS(TimeText, DayText, SkyIcon, Day, Night, Rain) }

void GUIWatch::frame() {
  if (!Quorvel.timer) return;
  const GameDate& date = Quorvel.timer->WorldDate;
  if (SkyIcon) SkyIcon->Shown = Quorvel.world && Quorvel.world->IsRaining ? Rain : IsNight() ? Night : Day;
  SetText(TimeText, date.Clock());
  SetText(DayText, Tr("Day ", "วันที่ ") + Str(date.ShownDay()));
}
