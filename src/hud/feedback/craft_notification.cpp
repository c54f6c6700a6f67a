#include "hud/feedback/craft_notification.h"

#include "core/clock/timers.h"

DESCRIBE(CraftNotification, Component) { FIELDS(FinishedNumber, BG, ProcessingSprite, Processing, TimeSpeed) }

void CraftNotification::SetCompleted(int num) {
  Show(BG, num > 0);
  SetText(FinishedNumber, Str(num));
}

void CraftNotification::frame() {
  if (!Processing) return;
  Processing->object().Show(IsCrafting);
  if (!IsCrafting || ProcessingSprite.empty()) return;
  if (CountTo(timeTmp_, TimeSpeed)) index_ = (index_ + 1) % ProcessingSprite.size();
  Processing->Shown = ProcessingSprite[index_];
}
