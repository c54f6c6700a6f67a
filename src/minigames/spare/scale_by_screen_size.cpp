#include "minigames/spare/scale_by_screen_size.h"

#include "core/ext/later.h"
#include "engine/drawing/camera.h"
#include "engine/time/clock.h"
#include "engine/ui/graphics.h"
#include "engine/ui/ui_rect.h"
#include "minigames/space_war/stage_helpers.h"
#include "skills/jobs/merchant/investing/gui_invester.h"
#include "skills/jobs/merchant/investing/invest_widgets.h"

DESCRIBE(ScaleByScreenSize, Component) { FIELDS(Rect, PerfectWidth, PerfectHeight, AllAAxis, EnableDelay) }

void ScaleByScreenSize::enabled() {
  Run(Later(EnableDelay, [this] { scale(); }));
}

void ScaleByScreenSize::scale() {
  Object& scaled = Rect ? Rect->object() : object();
  const float across = Screen::Size().x / PerfectWidth, down = Screen::Size().y / PerfectHeight;
  scaled.SetScale(Vec3(scaled.Scale().xy() * Vec2(across, AllAAxis ? down : across), 1));
  object().SendUpward("ApplyScale", scaled.Scale());
  object().SendUpward("ApplyRatio", Str(across, ",", down));
}
