#include "hud/panels/gui_calendar.h"

#include "core/clock/game_timer.h"
#include "core/quorvel.h"

DESCRIBE(GUIDayInstance, Component) { FIELDS(DayNum) }
DESCRIBE(GUICalendar, Component) {
  FIELDS(DayInstance, Marker, Canvas, DayInfo, TimeInfo, TempInfo, WeatherInfo, Space)
}
DESCRIBE(OpenCalendar, Component) { FIELDS(CalendarGUIObj) }

static constexpr int kDaysOfWeek = 7;

void OpenCalendar::enabled() {
  if (CalendarGUIObj) CalendarGUIObj->Reload();
}

void GUICalendar::clearCanvas() {
  if (Canvas) Canvas->DestroyChildren();
}

void GUICalendar::Reload() {
  const MonthPreset* month = Quorvel.timer ? Quorvel.timer->WorldDate.MonthNow() : nullptr;
  if (!month || !DayInstance || !Canvas) return;
  const GameDate& today = Quorvel.timer->WorldDate;
  Day = month->Day;
  shownDay_ = today.ShownDay();
  shownMonth_ = today.Month;
  clearCanvas();
  for (int day = 1, place = today.FirstDayOnMonth; day <= Day; ++day, ++place) {
    const Ref<Object> cell = Object::Copy(DayInstance->object(), Canvas);
    if (!cell) return;
    SetText(cell->Get<GUIDayInstance>()->DayNum, Str(day));
    const Ref<UiRect> rect = cell->Need<UiRect>();
    const Vec2 step = rect->Size + Vec2(Space, Space);
    rect->At = Vec2(static_cast<float>(place % kDaysOfWeek), static_cast<float>(-(place / kDaysOfWeek))) * step;
    if (day != shownDay_ || !Marker) continue;
    if (Ref<Object> mark = Object::Copy(Marker, cell)) mark->ToBack();  // behind the number
  }
}

void GUICalendar::frame() {
  const MonthPreset* month = Quorvel.timer ? Quorvel.timer->WorldDate.MonthNow() : nullptr;
  if (!month) return;
  const GameDate& now = Quorvel.timer->WorldDate;
  if (now.ShownDay() != shownDay_ || now.Month != shownMonth_) Reload();  // midnight has passed
  SetText(TimeInfo, now.Clock());
  SetText(TempInfo, Str(month->Temperature, "°"));
  SetText(DayInfo, Str(now.ShownDay(), ' ', month->NameNow(), ' ', now.Year));
  SetText(WeatherInfo, Numbers::Percent(month->RainRate, 1));
}
