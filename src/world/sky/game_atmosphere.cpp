#include "world/sky/game_atmosphere.h"

#include "core/clock/game_timer.h"
#include "core/clock/game_world.h"
#include "core/quorvel.h"
#include "core/travel/level_config.h"
#include "core/travel/scene_loader.h"
#include "engine/base/chance.h"
#include "engine/drawing/camera.h"
#include "engine/drawing/particles.h"
#include "engine/objects/find.h"
#include "engine/physics/physics.h"
#include "engine/time/clock.h"
#include "world/scene/far_layer.h"
#include "world/sky/scene_light.h"

RECORD(SkyColor) { FIELDS(Sky, SkyLight, Fog, Far, Near, Colors) }
DESCRIBE(SkySystem, Component) {
  FIELDS(Sky, SceneLight, Fog, ColorBlendSpeed, Rain, Splashes, SkyColors, RainFogColor, RainLight, Lighting,
         LightingChance, LightingSound, Rainbow, Stars)
}
DESCRIBE(GameAtmosphere, Component) { FIELDS(Sky, LightControl) }

static bool isRaining() { return Quorvel.world && Quorvel.world->IsRaining; }
static bool hasSky() { return Quorvel.SceneConfig && Quorvel.SceneConfig->HasSky; }

// --- the sky

void SkySystem::started() {
  if (Quorvel.world && Quorvel.world->Atmosphere) Quorvel.world->Atmosphere->Sky = this;
  findPlacesColors();
  Show(Lighting, false);
  if (Rainbow) Rainbow->Tint.a = 0;
  takeFirstColors();
  frame();
}

void SkySystem::takeFirstColors() {
  constexpr Color kWetFog{0.5f, 0.5f, 0.5f, 0.6f};
  TargetColor.Sky = isRaining() ? Colors::Grey : *Color::Parse("#00ACCC");
  if (Sky) Sky->Tint = TargetColor.Sky;
  if (Fog) Fog->Tint = isRaining() ? kWetFog : Fog->Tint.WithAlpha(0);
}

// The colour of a gradient at a height between its stops.
static Color colorAt(const std::vector<ColorStop>& stops, float height) {
  for (size_t i = 1; i < stops.size(); ++i)
    if (height <= stops[i].At)
      return Lerp(stops[i - 1].Value, stops[i].Value, Ratio(height - stops[i - 1].At, stops[i].At - stops[i - 1].At));
  return stops.empty() ? Color() : stops.back().Value;
}

void SkySystem::findPlacesColors() {
  const Ref<SkyGradient> gradient = Sky ? Sky->Get<SkyGradient>() : nullptr;
  if (!gradient) return;
  for (size_t i = 0; i < placesColors_.size(); ++i) placesColors_[i] = colorAt(gradient->Stops, SkyLook::kHeights[i]);
}

void SkySystem::frame() {
  if (Quorvel.timer) SkyTime = Quorvel.timer->WorldDate.Time;
  if (!Quorvel.world) return;
  if (Rainbow) Rainbow->Tint.a += ((isRainbow_ && !IsNight() ? 0.5f : 0) - Rainbow->Tint.a) * 0.01f;
  if (!Quorvel.SceneConfig) return;
  showWhatBelongs();
  playRain();
  if (justRained_ && !isRaining()) Run(showRainbow(static_cast<float>(Chance::Whole(10, 30))));
  justRained_ = isRaining();
  if (isRaining()) {
    splash();
    throwLightning();
  }
  Quorvel.SceneConfig->SetWet(isRaining());
  chooseColors();
  // Behind a black screen the hour may have jumped: nobody sees how the colours get there.
  blend(std::exchange(isBlending_, true) && Quorvel.IsPlayable ? std::clamp(ColorBlendSpeed, 0.0f, 1.0f) : 1);
  paint();
  if (SceneLight) SceneLight->LightColor = TargetColor.SkyLight;
}

void SkySystem::showWhatBelongs() {
  auto showObjectOf = [](const Ref<Component>& thing) {
    if (thing) thing->object().Show(hasSky());
  };
  showObjectOf(Sky);
  showObjectOf(Fog);
  showObjectOf(Rainbow);
  showObjectOf(Rain);
  Show(Stars, hasSky());
}

void SkySystem::playRain() {
  const bool begins = isRaining() && !beginRaining_;
  beginRaining_ = isRaining() || (Rain && Rain->IsPlaying());
  if (begins) rainSkyColor_ = *Color::Parse(SkyTime >= 0.75f || SkyTime < 0.2f ? "#333333" : "#555555");
  if (!Rain) return;
  if (begins) {
    Rain->Direction = static_cast<float>(-Chance::Whole(50, 130));
    Rain->Turn = {Rain->Direction + 90, Rain->Direction + 90};
  }
  if (!isRaining())
    Rain->Stop();
  else if (!Rain->IsPlaying())
    Rain->Play();
  // It falls wherever one looks.
  if (const Ref<Camera> camera = Camera::Main())
    Rain->object().SetPosition(Vec3(camera->object().Position().xy() + Vec2{0, 6}, Rain->object().Depth()));
}

void SkySystem::splash() {
  const Ref<Camera> camera = Camera::Main();
  if (!Splashes || !camera || !hasSky()) return;
  const Vec2 above = camera->object().Position().xy() + Vec2{Chance::Real(-1, 1) * camera->HalfWidth(), 6};
  if (const auto ground = Physics::Ray(above, {0, -1}, 12, kGround)) Splashes->EmitAt(ground->Point + Vec2{0, 0.08f});
}

void SkySystem::throwLightning() {
  const bool strikes = static_cast<float>(Chance::Whole(0, 101)) > 100 - LightingChance;
  if (strikes && coolDown_ > delayCooldown_) {
    delayCooldown_ = static_cast<float>(Chance::Whole(2, 10));
    if (hasSky()) Run(lightingEffect());
    coolDown_ = 0;
  }
  if (coolDown_ <= delayCooldown_) coolDown_ += Clock::FrameTime();
}

Routine SkySystem::lightingEffect() {
  constexpr float kFlash = 0.05f;
  co_await Seconds(kFlash);
  for (int flashes = Chance::Whole(1, 3); flashes > 0; --flashes) {
    co_await Seconds(kFlash);
    Show(Lighting);
    co_await Seconds(kFlash);
    Show(Lighting, false);
  }
  co_await Seconds(0.5f);
  Quorvel.Play2DSound(Chance::Pick(LightingSound), true, Quorvel.SFXVolume * (hasSky() ? 1 : 0.5f));
}

Routine SkySystem::showRainbow(float time) {
  if (!Rainbow) co_return;
  Rainbow->object().SetRotation(static_cast<float>(Chance::Whole(0, 90)));
  isRainbow_ = hasSky() && !IsNight();
  co_await Seconds(time);
  isRainbow_ = false;
}

// --- its colours

void SkySystem::chooseColors() {
  if (SkyColors.empty()) return;
  const int count = static_cast<int>(SkyColors.size());
  Index = std::clamp(static_cast<int>(std::ceil(SkyTime * static_cast<float>(count))) - 1, 0, count - 1);
  TargetColor = SkyColors[static_cast<size_t>(Index)];
  if (!isRaining()) return;
  TargetColor.Sky = rainSkyColor_;
  // Below it the warm colours of dawn and dusk would turn brown.
  TargetColor.Colors = IsNight() ? SkyColors.front().Colors : std::vector<Color>();
}

void SkySystem::blend(float share) {
  auto move = [&](Color& from, Color to) { from = Lerp(from, to, share); };
  const Color rain = isRaining() ? RainLight : Colors::White;
  if (Sky) move(Sky->Tint, TargetColor.Sky);
  for (size_t i = 0; i < look_.colors.size(); ++i)
    move(look_.colors[i], TargetColor.Colors.size() > i ? TargetColor.Colors[i] : placesColors_[i]);
  move(look_.fog, isRaining() ? RainFogColor : TargetColor.Fog);
  if (Fog) move(Fog->Tint, isRaining() ? RainFogColor : TargetColor.Fog);
  move(look_.far, TargetColor.Far * rain);
  move(look_.near, TargetColor.Near * rain);
  look_.clear += ((isRaining() ? 0.0f : 1.0f) - look_.clear) * share;
}

void SkySystem::paint() {
  if (const Ref<SkyGradient> gradient = Sky ? Sky->Get<SkyGradient>() : nullptr) {
    gradient->Stops.resize(look_.colors.size());
    for (size_t i = 0; i < look_.colors.size(); ++i) gradient->Stops[i] = {SkyLook::kHeights[i], look_.colors[i]};
  }
  for (const Ref<FarLayer>& layer : Find::All<FarLayer>()) layer->Colour(look_);
}

// --- its place in the game

void GameAtmosphere::join() {
  if (Quorvel.world && !Quorvel.world->Atmosphere) Quorvel.world->Atmosphere = this;
}

void GameAtmosphere::frame() {
  join();
  if (!Sky || !LightControl) return;
  LightControl->LightColor =
      hasSky() || !Quorvel.SceneConfig ? Sky->TargetColor.SkyLight : Quorvel.SceneConfig->ColorStyle;
}
