#include "core/behaviours/visibility.h"

#include <algorithm>

#include "characters/player/player_character.h"
#include "core/ext/panels.h"
#include "core/quorvel.h"
#include "core/travel/level_config.h"
#include "engine/drawing/sprite.h"
#include "engine/storage/save_store.h"
#include "engine/time/clock.h"
#include "engine/ui/graphics.h"
#include "engine/ui/ui_rect.h"
#include "hud/player_hud.h"

DESCRIBE(EnableChecker, Component) { FIELDS(SeeObjects, FollowObjects, Hide) }
DESCRIBE(OnlyWithSetting, Component) { FIELDS(Setting, Room) }
DESCRIBE(EnabledByName, Component) { FIELDS(Target, Enabled, Name) }
DESCRIBE(EnablePair, Component) { FIELDS(TargetObjects, PairObjects, DisableTarget, AnyVisible) }
DESCRIBE(DisabledPair, Component) { FIELDS(Targets, Pairs, Active) }
DESCRIBE(KeepSameVisible, Component) { FIELDS(Peer1, Peer2) }
DESCRIBE(KeepSameAlphaImage, Component) { FIELDS(Target, Self) }
DESCRIBE(HideWhenPreview, Component) { FIELDS(PreviewObject) }
DESCRIBE(ShowOnUnderwater, Component) { FIELDS(Objects) }
DESCRIBE(OnChildChanged, Component) { FIELDS(AlwaysBottomName) }
DESCRIBE(BecomeVisibleFX, Component) { FIELDS(Point, Visible, Disable) }
DESCRIBE(EnableFader, Component) { FIELDS(ObjectChecker, SpriteRender, Speed) }
DESCRIBE(FadeIcon, Component) { FIELDS(Icon, Speed, StartAlpha, EndAlpha) }
DESCRIBE(Fadein, Component) { FIELDS(Picture, Speed, EndAlpha) }
DESCRIBE(SpriteFader, Component) {
  FIELDS(SpriteRender, FadeLevel, FadeTime)
  METHOD(Fade, float)
  METHOD(Show, float)
}

namespace {
bool isAnyShown(const std::vector<Ref<Object>>& objects) { return std::ranges::any_of(objects, IsShown); }
}  // namespace

void EnableChecker::lateFrame() {
  const bool isAnyHidden = !std::ranges::all_of(SeeObjects, IsShown);
  if (isAnyHidden || !Hide) ShowAll(FollowObjects, isAnyHidden && !Hide);
}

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

void EnabledByName::frame() {
  if (!Target) Target = object();
  const bool isMeant = Quorvel.Player() && Quorvel.Player()->Name == Name;
  Target->Show(isMeant == Enabled);
}

void EnablePair::lateFrame() {
  if (AnyVisible) {
    ShowAll(PairObjects, isAnyShown(TargetObjects) && (!DisableTarget || DisableTarget->IsShown()));
  } else if (TargetObjects.size() == PairObjects.size()) {
    for (size_t i = 0; i < PairObjects.size(); ++i)
      if (TargetObjects[i]) Show(PairObjects[i], TargetObjects[i]->IsShown());
  }
}

void DisabledPair::frame() {
  if (Active && isAnyShown(Targets)) ShowAll(Pairs, false);
}

void KeepSameVisible::frame() {
  if (Peer1) Show(Peer2, Peer1->IsShown());
}

void KeepSameAlphaImage::frame() {
  if (Target && Self) Self->Tint.a = Target->Tint.a;
}

void HideWhenPreview::lateFrame() {
  if (PreviewObject && Quorvel.HUD) PreviewObject->object().Show(!Quorvel.HUD->IsPreviewCharacter());
}

void ShowOnUnderwater::frame() {
  if (Quorvel.SceneConfig) ShowAll(Objects, Quorvel.SceneConfig->IsUnderWater);
}

void OnChildChanged::childrenChanged() {
  AlwaysButtomObject = object().Child(AlwaysBottomName);
  if (AlwaysButtomObject) AlwaysButtomObject->ToFront();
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

void Fadein::enabled() {
  if (Picture) alpha_ = Picture->Tint.a;
}
void Fadein::frame() {
  if (!Picture) return;
  if (!Picture->object().IsShown())
    alpha_ = 0;  // the next showing fades in again
  else if (alpha_ < EndAlpha)
    alpha_ += Speed * Clock::FrameTime();
  Picture->Tint.a = alpha_;
}

void SpriteFader::created() {
  if (SpriteRender) highest_ = SpriteRender->Tint.a;
}
void SpriteFader::Show(float show, bool blend) {
  FadeLevel = std::min(show, highest_);
  if (!blend) fade_ = FadeLevel;
}
void SpriteFader::frame() {
  if (!SpriteRender) return;
  fade_ = Lerp(fade_, FadeLevel, FadeTime * Clock::FrameTime());
  SpriteRender->SetEnabled(fade_ > 0.1f);
  if (fade_ > 0.1f) SpriteRender->Tint.a = fade_;
}
