#include "core/behaviours/visibility.h"

#include <algorithm>

#include "core/quorvel.h"
#include "engine/drawing/sprite.h"
#include "engine/storage/save_store.h"
#include "engine/time/clock.h"
#include "engine/ui/graphics.h"
#include "engine/ui/ui_rect.h"
#include "hud/player_hud.h"

DESCRIBE(OnlyWithSetting, Component) { FIELDS(Setting, Room) }
DESCRIBE(DisabledPair, Component) { FIELDS(Targets, Pairs, Active) }
DESCRIBE(KeepSameVisible, Component) { FIELDS(Peer1, Peer2) }
DESCRIBE(BecomeVisibleFX, Component) { FIELDS(Point, Visible, Disable) }
DESCRIBE(EnableFader, Component) { FIELDS(ObjectChecker, SpriteRender, Speed) }
DESCRIBE(FadeIcon, Component) { FIELDS(Icon, Speed, StartAlpha, EndAlpha) }

void OnlyWithSetting::created() {
  if (!Storage::Setting(Setting).empty()) return;
  object().Hide();
  const Ref<Object> list = object().Parent();
  if (Room == 0 || !list) return;
  bool isBelow = false;
  for (const Ref<Object>& row : list->Children()) {
    if (const Ref<UiRect> place = row->Get<UiRect>(); place && isBelow) place->At.y += Room;
    isBelow = isBelow || row == &object();
  }
  if (const Ref<UiRect> whole = list->Get<UiRect>()) whole->Size.y -= Room;
}

void DisabledPair::frame() {
  if (Active && std::ranges::any_of(Targets, IsShown)) ShowAll(Pairs, false);
}

void KeepSameVisible::frame() {
  if (Peer1) Show(Peer2, Peer1->IsShown());
}

void BecomeVisibleFX::seen() {
  if (Visible && Point) Quorvel.SpawnSmokePoint(Point->Position());
}
void BecomeVisibleFX::frame() {
  if (!Disable || !spawning_ || !Point) return;
  Quorvel.SpawnSmokePoint(Point->Position());
  spawning_ = false;
}

void EnableFader::lateFrame() {
  if (!ObjectChecker || !SpriteRender) return;
  const bool isShown = ObjectChecker->IsShown();
  float& alpha = SpriteRender->Tint.a;
  if (isShown != fadeIn_) alpha = isShown ? 0 : 1;
  fadeIn_ = isShown;
  alpha = Lerp(alpha, isShown ? 1 : 0, Speed);
}

void FadeIcon::enabled() { time_ = speedAdd_ = 0; }
void FadeIcon::frame() {
  if (!Icon) return;
  speedAdd_ += Clock::FrameTime();
  time_ += Clock::FrameTime() * (Speed + speedAdd_);
  Icon->Tint.a = Lerp(StartAlpha, EndAlpha, time_);
}
