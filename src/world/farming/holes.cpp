#include "world/farming/holes.h"

#include <algorithm>

#include "characters/looks/blood.h"
#include "characters/player/player_character.h"
#include "core/clock/timers.h"
#include "core/ext/record.h"
#include "core/quorvel.h"
#include "engine/base/chance.h"
#include "engine/drawing/particles.h"
#include "engine/drawing/sprite.h"
#include "engine/objects/find.h"
#include "items/item_manager.h"
#include "world/farming/plant.h"

DESCRIBE(DirtHole, Component) {
  FIELDS(DigLevel, DigLevelMax, LifeTimeMax, Drops, DropOffset, FXDig, BloodColorSet, DirtSplashSize, HoleTexture,
         DirtTexture, HoleTextureSeeRate, Dirts)
  METHODS(Dig, PrepareData, GetStart, ApplyData)
}
DESCRIBE(PlantHole, DirtHole) { FIELDS(PermanenceHole, PlantOffset) }

void DirtHole::started() {
  if (DirtTexture) scaleTmp_ = DirtTexture->object().Scale();
  if (HoleTexture && !Dirts.empty()) HoleTexture->Image = Chance::Pick(Dirts);
  showDepth();
}

void DirtHole::Dig(float dig) {
  LifeTime = 0;
  DigLevel += dig;
  for (const DropItem& row : Drops) turnUp(row);
  if (FXDig) FXDig->Play();
  Quorvel.AddFaceBlood(object(), {BloodColorSet, false, 1}, DirtSplashSize);
}

void DirtHole::turnUp(const DropItem& row) const {
  if (static_cast<float>(Chance::Whole(0, 99)) > row.DropRate * 100 || !Quorvel.itemManager) return;
  Quorvel.itemManager->DropItem(row.Item, row.Count(), object().Position() + DropOffset, true, false, 10, "",
                                {static_cast<float>(Chance::Whole(-5, 5)), 5}, false, true);
}

std::string DirtHole::PrepareData() {
  const std::string text = Record::Of(DigLevel, LifeTime, GameNow());
  object().SendUpward("SaveData", text);
  return text;
}

void DirtHole::GetStart() { object().SendUpward("LoadData", PrepareData()); }

void DirtHole::ApplyData(const std::string& data) {
  usedCheck_ = false;
  const Record state(data);
  if (state.Size() < 3) return;
  state.Read(0, DigLevel);
  state.Read(1, LifeTime);
  LifeTime = std::max(LifeTime + static_cast<float>(state.SecondsSince(2)), 0.0f);
}

void DirtHole::frame() {
  if (tick_.Take()) {
    LifeTime += 1;
    if (!std::exchange(usedCheck_, true)) checkAge();
  }
  showDepth();
}

void DirtHole::showDepth() {
  DigLevel = std::clamp(DigLevel, 0.0f, DigLevelMax);
  if (!DirtTexture) return;
  const float depth = Ratio(DigLevel, DigLevelMax);
  DirtTexture->object().SetScale({scaleTmp_.x, depth * scaleTmp_.y, scaleTmp_.z});
  if (!HoleTexture) return;
  HoleTexture->object().Show(depth < HoleTextureSeeRate);
  DirtTexture->object().Show(depth >= HoleTextureSeeRate);
}

// --- for a seed

void PlantHole::started() {
  DirtHole::started();
  CheckPlantAround(object().Position());
}

bool PlantHole::CheckPlantAround(Vec3 position) {
  for (const Component* plant : Find::ActiveOf(ClassOf<::Plant>()))
    if (Distance(plant->object().Position(), position) <= 0.5f) return bool(Plant = plant->object());
  return false;
}

void PlantHole::CheckIsHadPlant() {
  if (LifeTime >= LifeTimeMax && !PermanenceHole && !Plant && !CheckPlantAround(object().Position()))
    object().Destroy();
}

void PlantHole::frame() {
  if (const Ref<PlayerCharacter> player = Quorvel.Player())
    DistanceFromPlayer = Distance(player->object().Position(), object().Position());
  if (Plant) holdPlant();
  DirtHole::frame();
}

void PlantHole::holdPlant() {
  LifeTime = 0;  // only an empty bed closes
  Plant->SetPosition(object().Position() + PlantOffset);
  const Ref<::Plant> plant = Plant->Get<::Plant>();
  if (!plant) return;
  plant->Hole = this;
  if (DirtTexture)
    DirtTexture->Tint =
        plant->waterFactor <= 0 ? Colors::White : Lerp(DirtTexture->Tint, Colors::Grey, plant->waterFactor);
}
