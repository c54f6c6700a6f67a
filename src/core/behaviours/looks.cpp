#include "core/behaviours/looks.h"

#include "core/clock/game_timer.h"
#include "core/quorvel.h"
#include "core/travel/level_config.h"
#include "engine/base/chance.h"
#include "engine/drawing/sprite.h"

DESCRIBE(RandomShow, Component) { FIELDS(ShowChance) }
DESCRIBE(RandomRotation, Component) { FIELDS(RandomZSizeMin, RandomZSizeMax) }
DESCRIBE(RandomScale, Component) { FIELDS(FadeUp, ScaleSizeMin, ScaleSizeMax, Speed) }
DESCRIBE(ScaleFliper, Component) { FIELDS(MinScale, MaxScale, RoationSize) }
DESCRIBE(SpriteRandomer, Component) { FIELDS(SpriteObject, Sprites) }
DESCRIBE(SpritePreload, Component) { FIELDS(PreloadSprites, PreloadRenderer, Value, ValueMax) }
DESCRIBE(HeadLight, Component) { FIELDS(FlashLight) }
DESCRIBE(MaskCombo, Component) { FIELDS(SpriteRender, Mask) }

void RandomShow::started() { object().Show(ShowChance > static_cast<float>(Chance::Whole(0, 100))); }

void RandomRotation::started() {
  object().SetRotation(object().Rotation() + Chance::Real(RandomZSizeMin, RandomZSizeMax));
}

void RandomScale::started() {
  target_ = object().Scale() * Chance::Real(ScaleSizeMin, ScaleSizeMax);
  object().SetScale(FadeUp ? Vec3() : target_);
}
void RandomScale::frame() {
  if (FadeUp) object().SetScale(Lerp(object().Scale(), target_, Speed));
}

void ScaleFliper::enabled() {
  Vec3 scale = object().Scale() * Chance::Real(MinScale, MaxScale);
  if (Chance::Whole(0, 2) == 0) scale.x = -scale.x;
  object().SetScale(scale);
  object().SetRotation(Chance::Real(-RoationSize, RoationSize));
}

void SpriteRandomer::started() {
  if (SpriteObject.empty()) SpriteObject = object().GetAllBelow<Sprite>();
  const Picture chosen = Chance::Pick(Sprites);
  if (!chosen) return;
  for (const Ref<Sprite>& sprite : SpriteObject)
    if (sprite) sprite->Image = chosen;
}

void SpritePreload::frame() {
  if (!PreloadRenderer || ValueMax <= 0) return;
  const int index = Numbers::ToInt(Value * (static_cast<float>(PreloadSprites.size()) / ValueMax));
  if (index >= 0 && index < static_cast<int>(PreloadSprites.size()))
    PreloadRenderer->Image = PreloadSprites[static_cast<size_t>(index)];
}

void HeadLight::lateFrame() {
  const bool isDark = IsNight() || (Quorvel.SceneConfig && Quorvel.SceneConfig->NoLight);
  Show(FlashLight, isDark && Quorvel.TimeScale > 0);
}

void MaskCombo::lateFrame() {
  if (SpriteRender && Mask) Mask->Image = SpriteRender->Image;
}
