#include "hud/widgets/gauges.h"

#include "characters/damage/damage_manager.h"
#include "core/quorvel.h"
#include "engine/base/numbers.h"
#include "engine/device/device.h"
#include "engine/time/clock.h"
#include "hud/player_hud.h"
#include "hud/widgets/value_bar.h"

DESCRIBE(GUIHPTarget, Component) { FIELDS(Bar, Name, Duration) }
DESCRIBE(HPSteps, Component) { FIELDS(Steper, HPBar, SeperateBy, LimitHPMax) }
DESCRIBE(BatteryBar, Component) { FIELDS(PercentText, Bar, BarTexture) }

void GUIHPTarget::SetTarget(Ref<DamageManager> target) {
  if (target && target != Target && Bar) Bar->SetBar(target->HealthPoint, target->HealthPointMax);
  Target = target;
  SetTimeDuration();
}

void GUIHPTarget::SetTimeDuration() { timeTmp_ = Clock::Now(); }

void GUIHPTarget::lateFrame() {
  if (!Target) {
    object().Destroy();
    return;
  }
  const Ref<UiRect> rect = Get<UiRect>();
  if (rect && Quorvel.HUD)
    rect->At =
        Quorvel.HUD->GetWorldSpaceUIposition(Target->object().Position() + Target->HUDOffset + Target->HPbarOffset);
  if (Bar) {
    Bar->Value = Target->HealthPoint;
    Bar->ValueMax = Target->HealthPointMax;
  }
  SetText(Name, IsEnglish() ? Target->NameENG : Target->Name);
  if (Clock::Now() >= timeTmp_ + Duration || Target->HealthPoint <= 0) Target = {};
}

void HPSteps::started() {
  if (!HPBar || !HPBar->BarBG || !Steper || SeperateBy <= 0) return;
  const int steps = Numbers::ToInt(std::clamp(HPBar->ValueMax, 1.0f, LimitHPMax) / SeperateBy);
  for (int i = 0; i < steps; ++i) {
    const Ref<Object> step = Object::Copy(Steper->object(), object());
    if (!step) return;
    step->SetName(Str("step", i));
    step->Get<UiRect>()->At = {HPBar->BarBG->Width() / static_cast<float>(steps) * static_cast<float>(i), 0};
  }
}

void BatteryBar::frame() {
  const float level = Device::Battery();
  if (level < 0) return object().Hide();  // the device has none
  if (Bar) Bar->Value = level, Bar->ValueMax = 1;
  SetText(PercentText, Str(Numbers::ToInt(level * 100), "%"));
  if (BarTexture)
    BarTexture->Tint = *Color::Parse(level <= 0.2f ? "#FF001480" : level <= 0.5f ? "#FFFB0080" : "#09FF0080");
}
