#include "world/building/upgrades.h"

#include "core/ext/effects.h"
#include "core/ext/ext.h"
#include "core/ext/later.h"
#include "core/game_data.h"
#include "core/quorvel.h"
#include "core/store/save_tool.h"
#include "core/travel/level_config.h"
#include "core/travel/player_manager.h"
#include "engine/base/chance.h"
#include "engine/objects/find.h"
#include "hud/panels/gui_pop_up.h"
#include "hud/player_hud.h"
#include "items/inventory/character_inventory.h"
#include "items/inventory/players_belongings.h"
#include "world/interaction/interactive_trigger.h"
#include "world/placed/object_placed_manager.h"

DESCRIBE(HouseUpgrader, Component) {
  FIELDS(ENGHeader, THHeader, Suffix, itemsNeed)
  METHODS(OpenUpgrader)
}
DESCRIBE(FarmUpgrader, HouseUpgrader) {
  FIELDS(Upgraded, Triiger, SoundSuccess)
  METHODS(Upgrade)
}
DESCRIBE(UpgradeHouse, Component) {
  FIELDS(Houses, Evented, UpgradeSound)
  METHODS(Upgrade, PlaySound)
}
DESCRIBE(UpgradedHouse, Component) { FIELDS(EnableObjects, DisableObjects) }
DESCRIBE(SellField, Component) {
  FIELDS(Config, Price, KeyEvented)
  METHODS(BuyField)
}

namespace {
Ref<InteractiveTrigger> triggerNamed(std::string_view name) {
  const Ref<Object> found = Find::Named(name);
  return found ? found->Get<InteractiveTrigger>() : nullptr;
}
}  // namespace

void HouseUpgrader::OpenUpgrader() {
  if (Quorvel.HUD) Quorvel.HUD->OpenUpgradeNeed(object(), Suffix, Tr(ENGHeader, THHeader), itemsNeed);
}

// --- farms

std::string FarmUpgrader::SaveKeyOf(const std::string& sceneKey) {
  return Str("FARM_", Quorvel.PlayerUID(), "_UPGRADED_", sceneKey);
}

Routine FarmUpgrader::restore() {
  co_await Seconds(0.01f);
  co_await Until([] { return Quorvel.Player() && Quorvel.SceneConfig; });
  Suffix = SaveKeyOf(Quorvel.SceneConfig->SceneKey);
  if (SaveTool::HasKey(Suffix)) showUpgraded();
}

void FarmUpgrader::Upgrade() {
  PlayOneOf(SoundSuccess, object().Position());
  showUpgraded();
}

void FarmUpgrader::showUpgraded() {
  Show(Upgraded);
  if (Upgraded) Upgraded->SendUpward("ApplyKeyValue");
  if (!Triiger) return;
  Triiger->InSpected = true;
  Triiger->Distance = 0;
  Triiger->SetEnabled(false);
}

// --- the house

// Both looks stand for a moment, so that what is in either gets back what was saved of it.
void UpgradeHouse::started() {
  ShowAll(Houses);
  Run(Later(0.5f, [this] { Upgrade(); }));
}

void UpgradeHouse::frame() {
  if (!SleepingBag) SleepingBag = triggerNamed("SleepingBag");
  if (SleepingBag) inspected = SleepingBag->InSpected;
}

void UpgradeHouse::Upgrade() {
  const size_t shown = HasHappened(Evented) ? 1 : 0;
  for (size_t i = 0; i < Houses.size(); ++i) Show(Houses[i], i == shown);
  if (const Ref<InteractiveTrigger> bed = triggerNamed("FullBed")) bed->InSpected = inspected;
}

void UpgradeHouse::PlaySound() { Quorvel.Play2DSound(Chance::Pick(UpgradeSound), true); }

void UpgradedHouse::lateFrame() {
  const bool isUpgraded = HasHappened("UPGRADED");
  ShowAll(EnableObjects, isUpgraded);
  ShowAll(DisableObjects, !isUpgraded);
}

// --- the field

void SellField::frame() {
  if (!HasHappened(KeyEvented)) return;
  if (const Ref<LevelConfig> field = Config ? Config : Quorvel.SceneConfig) {
    field->IsOwned = true;
    if (Quorvel.objectManager) Ext::AddOnce(Quorvel.objectManager->IsOwnedScene, Quorvel.SceneName());
  }
  object().Destroy();
}

void SellField::BuyField() {
  if (!Quorvel.HUD || !Quorvel.HUD->PopUp) return;
  const std::string price = Str("<color=yellow>", Numbers::Grouped(Price), "</color>");
  Quorvel.HUD->PopUp->Asking(
      Tr(Str("Do you want to buy this place\nfor ", price, '?'), Str("คุณต้องการซื้อที่แห่งนี้ในราคา \n", price, " ไหม?")),
      [sign = Ref<SellField>(this)] {
        if (sign) sign->buy();
      });
}

void SellField::buy() {
  const Ref<CharacterInventory> purse = Played::Inventory();
  if (!purse) return;
  if (!purse->CanPay(static_cast<float>(Price))) {
    Quorvel.PlayErrorSound();
    return Notice("Not enough money", "เงินไม่พอ", Quorvel.MoneyIcon, "", 5);
  }
  Quorvel.playerManager->SetEvented(KeyEvented);
  purse->Pay(Price);
  Notice("You buy this place!", "คุณซื้อที่ดินแห่งนี้แล้ว!", GameIcon(&GameData::MapIcon), "buyplace");
}
