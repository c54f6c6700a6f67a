#include "core/clock/calendar_detail.h"

#include "core/clock/game_timer.h"
#include "core/quorvel.h"
#include "engine/ui/graphics.h"
#include "hud/player_hud.h"

RECORD(Tradition) { FIELDS(TextHeaderENG, TextHeader, DetailENG, Detail) }
DESCRIBE(GUICalenderDetail, Component) {
  FIELDS(HeaderTexts, DetailTexts, AllTraditions)
  METHODS(CloseCalendar)
}

void GUICalenderDetail::frame() {
  const size_t month = Quorvel.timer ? static_cast<size_t>(Quorvel.timer->MonthInYear) : 0;
  if (!HeaderTexts || !DetailTexts || month >= AllTraditions.size()) return;
  const Tradition& tradition = AllTraditions[month];
  HeaderTexts->SetText(Tr(tradition.TextHeaderENG, tradition.TextHeader));
  DetailTexts->SetText(Tr(tradition.DetailENG, tradition.Detail));
}

void GUICalenderDetail::CloseCalendar() {
  Log::Info("Close Calendar");
  Quorvel.PlayButtonSound(false, "CloseCalendar");
  if (!Quorvel.HUD) return;
  Quorvel.HUD->BackToFocusPlayer();  // it may have been opened beside a ring of options
  Quorvel.HUD->CloseAll();
}
