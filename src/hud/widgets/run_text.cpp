#include "hud/widgets/run_text.h"

#include "core/quorvel.h"
#include "engine/time/clock.h"

DESCRIBE(RunText, Component) { FIELDS(TargetText, Speed, TextShow) }
DESCRIBE(PageTutorial, Component) {
  FIELDS(TutorialText, Picture)
  METHODS(Skip)
}

void RunText::enabled() {
  if (!TextShow) TextShow = Get<Label>();
  finished = false;
  SetText(TextShow, "");
}

void RunText::lateFrame() {
  if (finished || !TextShow || TargetText.empty()) return;
  if (TextShow->Text != TargetText) typewriter_.Begin(*TextShow, TargetText);
  if (typewriter_.Step(*TextShow, Clock::FrameTime(), Speed)) Quorvel.PlayTypeSound();
  finished = Typewriter::IsDone(*TextShow);
}
