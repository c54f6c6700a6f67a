#include "hud/widgets/gui_watch.h"

#include "core/clock/game_timer.h"
#include "core/clock/game_world.h"
#include "core/clock/timers.h"
#include "core/quorvel.h"
#include "engine/time/clock.h"

DESCRIBE(GUIWatch, Component) { FIELDS(PinHour, PinMin, textTime, TimeText, Delay) }
DESCRIBE(GUIWeather, Component) { FIELDS(TempText, DayText, MonthText, RainText, SkyIcon, Day, Night, Rain) }

std::string GUIWatch::convertText(int num) { return Numbers::Padded(num, 2); }

void GUIWatch::frame() {
  if (!Quorvel.timer) return;
  const GameDate& date = Quorvel.timer->WorldDate;
  if (textTime) textTime->SetText(Str("Game Time ", Quorvel.timer->GameTime));
  SetText(TimeText, date.Clock());
  moveHands(date.deltaHour, date.deltaMinute);
}

void GUIWatch::moveHands(float hour, float minute) {
  constexpr int kRound = 360;
  if (minPin_ > kRound) minPin_ = 0;
  if (hourPin_ > kRound) hourPin_ = 0;
  if (PinMin) PinMin->SetLocalRotation(static_cast<float>(-minPin_));
  if (PinHour) PinHour->SetLocalRotation(static_cast<float>(-hourPin_));
  if (!CountTo(tmp_, Delay)) return;
  if (minPin_ != Numbers::ToInt(minute / 60 * kRound)) ++minPin_;
  if (hourPin_ != Numbers::ToInt(std::fmod(hour, 12.0f) / 12 * kRound)) ++hourPin_;
}

void GUIWeather::frame() {
  if (!Quorvel.timer) return;
  const GameDate& date = Quorvel.timer->WorldDate;
  if (SkyIcon) SkyIcon->Shown = Quorvel.world && Quorvel.world->IsRaining ? Rain : IsNight() ? Night : Day;
  SetText(DayText, Str(date.ShownDay()));
  const MonthPreset* month = date.MonthNow();
  if (!month) return;
  if (TempText) TempText->SetText(Str(month->Temperature, "°"));
  SetText(MonthText, month->NameNow());
  if (RainText) RainText->SetText(Numbers::Percent(month->RainRate, 1));
}
