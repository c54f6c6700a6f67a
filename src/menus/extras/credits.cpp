#include "menus/extras/credits.h"

#include "core/game_data.h"
#include "engine/base/texts.h"
#include "engine/input/input.h"
#include "engine/time/clock.h"

DESCRIBE(CreditMove, Component) { FIELDS(CreditScroll, Speed, StartPosition) }
DESCRIBE(GameVersion, Component) { FIELDS(TextShow) }

void CreditMove::enabled() {
  if (CreditScroll) CreditScroll->SetPosition({0, StartPosition});
}

void CreditMove::frame() {
  if (CreditScroll && Input::Touches().empty())
    CreditScroll->SetPosition({0, std::clamp(CreditScroll->Position().y + Speed * Clock::FrameTime(), 0.0f, 1.0f)});
}

void GameVersion::frame() {
  if (!Quorvel.gameData) return;
  if (Texts::Contains(TextShow, "<version>"))
    TextShow = Texts::Replace(TextShow, "<version>", "<color=grey>" + Quorvel.gameData->GameVersion + "</color>");
  SetText(Get<Label>(), TextShow);
}
