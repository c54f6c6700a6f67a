#include "core/spare/visibility.h"

#include <algorithm>

#include "characters/player/player_character.h"
#include "core/behaviours/visibility.h"
#include "core/quorvel.h"
#include "core/travel/level_config.h"
#include "engine/drawing/sprite.h"
#include "engine/time/clock.h"
#include "engine/ui/graphics.h"
#include "hud/player_hud.h"

DESCRIBE(EnableChecker, Component) { FIELDS(SeeObjects, FollowObjects, Hide) }
DESCRIBE(EnabledByName, Component) { FIELDS(Target, Enabled, Name) }
DESCRIBE(EnablePair, Component) { FIELDS(TargetObjects, PairObjects, DisableTarget, AnyVisible) }
DESCRIBE(KeepSameAlphaImage, Component) { FIELDS(Target, Self) }
DESCRIBE(HideWhenPreview, Component) { FIELDS(PreviewObject) }
DESCRIBE(ShowOnUnderwater, Component) { FIELDS(Objects) }
DESCRIBE(OnChildChanged, Component) { FIELDS(AlwaysBottomName) }
DESCRIBE(Fadein, Component) { FIELDS(Picture, Speed, EndAlpha) }
DESCRIBE(SpriteFader, Component) {
  FIELDS(SpriteRender, FadeLevel, FadeTime)
  METHOD(Fade, float)
  METHOD(Show, float)
}

void EnableChecker::lateFrame() {
  const bool isAnyHidden = !std::ranges::all_of(SeeObjects, IsShown);
  if (isAnyHidden || !Hide) ShowAll(FollowObjects, isAnyHidden && !Hide);
}

void EnabledByName::frame() {
  if (!Target) Target = object();
  const bool isMeant = Quorvel.Player() && Quorvel.Player()->Name == Name;
  Target->Show(isMeant == Enabled);
}

void EnablePair::lateFrame() {
  if (AnyVisible) {
    ShowAll(PairObjects, std::ranges::any_of(TargetObjects, IsShown) && (!DisableTarget || DisableTarget->IsShown()));
  } else if (TargetObjects.size() == PairObjects.size()) {
    for (size_t i = 0; i < PairObjects.size(); ++i)
      if (TargetObjects[i]) Show(PairObjects[i], TargetObjects[i]->IsShown());
  }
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
