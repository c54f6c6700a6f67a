#include "hud/gui_watch.h"

#include "core/game_timer.h"
#include "core/game_world.h"
#include "core/quorvel.h"
#include "engine/base/numbers.h"

DESCRIBE(GUIWatch, Component) { FIELDS(TimeText, DayText, SkyIcon, Day, Night, Rain) }

void GUIWatch::frame() {
  if (!Quorvel.timer) return;
  const GameDate& date = Quorvel.timer->WorldDate;
  const int hour = Numbers::ToInt(date.deltaHour) % 24, minute = Numbers::ToInt(date.deltaMinute) % 60;
  if (SkyIcon) SkyIcon->Shown = Quorvel.world && Quorvel.world->IsRaining ? Rain : hour >= 6 && hour < 18 ? Day : Night;
  if (hour * 60 + minute == shown_) return;
  shown_ = hour * 60 + minute;
  SetText(TimeText, Numbers::Padded(hour, 2) + ":" + Numbers::Padded(minute, 2));
  SetText(DayText, Tr("Day ", "วันที่ ") + Str(date.ShownDay()));
}
