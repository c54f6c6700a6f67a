#include "world/farming/fertilizer.h"

#include "core/clock/timers.h"
#include "core/ext/debug_gui.h"
#include "core/ext/effects.h"
#include "core/ext/record.h"
#include "core/quorvel.h"
#include "core/store/save_tool.h"
#include "engine/data/templates.h"
#include "engine/drawing/particles.h"
#include "engine/time/clock.h"
#include "world/farming/plant.h"

DESCRIBE(CanReceiveFertilizer, Component) {
  FIELDS(Offset, MyPlant, FertilizerLifeTime)
  METHODS(Receiving, OnSaveFartilizer, OnLoadFartilizer)
}

void CanReceiveFertilizer::started() {
  if (!MyPlant) MyPlant = Get<Plant>();
  UID = Str(Numbers::ToInt(object().Position().x));
}

void CanReceiveFertilizer::Receiving(float value) {
  Enabled = true;
  Duration = 3000;
  PointValue = value;
  TimeSet = GameNow();
  ApplyFartilizer();
}

void CanReceiveFertilizer::ApplyFartilizer() {
  if (MyPlant) MyPlant->BonusGrowTime = MyPlant->BonusSpawnTime = Enabled ? PointValue : 0;
}

std::string CanReceiveFertilizer::saveKey() const {
  return Str(UID, '_', Quorvel.PlayerUID(), '_', Quorvel.SceneName());
}

// Neighbours may share a key, so a plant that never got any writes nothing.
void CanReceiveFertilizer::OnSaveFartilizer() {
  if (Enabled || TimeSet > 0) SaveTool::SetString(saveKey(), Record::Of(TimeSet, PointValue, Duration));
}

void CanReceiveFertilizer::OnLoadFartilizer() {
  if (const Record state(SaveTool::GetString(saveKey())); state.Size() > 1 && !Enabled) {
    state.Read(0, TimeSet);
    state.Read(1, PointValue);
    state.Read(2, Duration);
  }
  Enabled = Duration > 0 && static_cast<float>(GameNow() - TimeSet) < FertilizerLifeTime;
  ApplyFartilizer();
}

void CanReceiveFertilizer::frame() {
  if (!Enabled) return endGlitter();
  if (Duration > 0)
    Duration -= 0.5f * Clock::FrameTime();
  else
    Enabled = false;
  if (!spawnedFX_) beginGlitter();
}

void CanReceiveFertilizer::beginGlitter() {
  const Vec2 ground = Facade::GetGroundTouch(object().Position().xy() + Vec2(0, 10));
  if (const Ref<Object> glitter = SpawnEffect(Templates::Load("FX/Fartilizer"), Vec3(ground) + Offset))
    spawnedFX_ = glitter->Need<Particles>();
  if (Quorvel.ShowDebugObj) DebugGUI::DrawPoint(ground, Colors::Red, 100, 0.1f);
}

void CanReceiveFertilizer::endGlitter() {
  if (!spawnedFX_) return;
  spawnedFX_->Stop();
  std::exchange(spawnedFX_, {})->object().Destroy(4);
}
