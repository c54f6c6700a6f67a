#include "world/farming/peting_object.h"

#include <algorithm>

#include "characters/player/player_character.h"
#include "core/behaviours/widgets.h"
#include "core/ext/debug_gui.h"
#include "core/ext/effects.h"
#include "core/quorvel.h"
#include "engine/base/log.h"
#include "engine/drawing/particles.h"
#include "engine/objects/find.h"
#include "engine/time/clock.h"
#include "items/definitions/item_data.h"
#include "items/inventory/character_inventory.h"
#include "items/inventory/players_belongings.h"
#include "items/item_manager.h"
#include "npcs/character/npc_character.h"
#include "world/building/needs.h"
#include "world/interaction/interactive_trigger.h"

DESCRIBE(PetingObject, ObjectEnvironment) {
  FIELDS(FoodItems, FoodHas, FoodHasMax, Interactive, FoodObject, FoodShowed, FX, SoundRefill, CanShowDebug, Pets)
  METHODS(Active, ApplyData, PrepareData, OnDead)
}
DESCRIBE(AutoPetting, ValueSaveObject) {
  FIELDS(Petting, Trigger, Marks, AddSounds, ItemFoodTag, NeedNum)
  METHODS(Active, ApplyKeyValue)
}
DESCRIBE(FoodDisplay, Component) { FIELDS(FoodGraphics, Num, NumMax, Mask) }

namespace {
constexpr float kRefillSoundPause = 0.2f, kPortionsInASack = 50;

bool livesHere(std::string_view grown, std::string_view young) {
  return std::ranges::any_of(Find::All<NPCCharacter>(),
                             [&](const auto& animal) { return animal->NPCKey == grown || animal->NPCKey == young; });
}
}  // namespace

// --- the trough

bool PetingObject::IsCanEat(std::string_view foodtag) const {
  return std::ranges::find(FoodItems, foodtag, &PetFood::FoodTag) != FoodItems.end();
}

const PetFood* PetingObject::getFood(std::string_view itemKey) const {
  for (const PetFood& food : FoodItems)
    if (food.Item && food.Item->ItemKey == itemKey) return &food;
  return nullptr;
}

bool PetingObject::IsHasItem(const std::vector<Ref<ItemData>>& foods) const {
  return std::ranges::any_of(foods, [this](const Ref<ItemData>& food) { return food && getFood(food->ItemKey); });
}

void PetingObject::ReceiveFood(float num) {
  if (FoodHas < FoodHasMax) FoodHas += num;
  Data = Str(FoodHas);
}

void PetingObject::Active() {
  if (DelaySound >= kRefillSoundPause) {
    PlayOneOf(SoundRefill, object().Position());
    DelaySound = 0;
  }
  if (const Ref<PlayerCharacter> player = Quorvel.Player()) player->AddFood(this);
  if (FX) FX->Play();
}

void PetingObject::refreshUID() { UID = Str("FOODTRAY_", Quorvel.PlayerUID(), '_', Quorvel.SceneKey()); }

void PetingObject::ApplyData(const std::string& data) { FoodHas = Numbers::FloatOr0(data); }
void PetingObject::PrepareData() { object().SendUpward("SaveData", Str(FoodHas)); }

// In sacks first: nobody gets more than they have put in.
void PetingObject::OnDead() {
  for (const PetFood& food : FoodItems) {
    const int32_t number = food.FoodAdding > 0 ? Numbers::ToInt(FoodHas) / food.FoodAdding : 0;
    FoodHas -= static_cast<float>(number * food.FoodAdding);
    if (number > 0 && Quorvel.itemManager)
      Quorvel.itemManager->DropItem(food.Item, number, object().Position() + Vec3(0, 1), true, true,
                                    ItemManager::kUntilPickedUp, "", {}, false, true);
  }
}

void PetingObject::frame() {
  FoodHas = std::clamp(FoodHas, 0.0f, FoodHasMax);
  if (FoodShowed) {
    FoodShowed->Num = FoodHas;
    FoodShowed->NumMax = FoodHasMax;
  }
  Show(FoodObject, FoodHas > 0);
  FoodSelected = Interactive ? wantedFood() : nullptr;
  if (Interactive) askForFood();
  if (DelaySound < kRefillSoundPause) DelaySound += Clock::FrameTime();
  if (Quorvel.ShowDebugObj && CanShowDebug) DebugGUI::DrawText(Numbers::Fixed(FoodHas, 2), object());
}

// All of them take feed, and pigs nothing else.
const PetFood* PetingObject::wantedFood() const {
  const Ref<CharacterInventory> bag = Played::Inventory();
  if ((bag && bag->GetItemNumber("PIGFEED") > 0) || livesHere("FPIG", "FPIGKID")) return getFood("PIGFEED");
  return getFood(livesHere("CHICK", "KIDCHICK") ? "RICESEED2" : "GRASS");
}

void PetingObject::askForFood() {
  const Ref<CharacterInventory> bag = Played::Inventory();
  const bool isHeld = FoodSelected && bag && bag->GetItemNumber(FoodSelected->Item) > 0;
  if (isHeld) Interactive->Icon = FoodSelected->Item->Icon;
  if (FoodSelected) Interactive->RequiredHas.assign(1, *FoodSelected);
  Interactive->InSpected = !isHeld || FoodHas >= FoodHasMax;
}

// --- the feeder

Ref<ItemData> AutoPetting::feed() const {
  return Quorvel.itemManager ? Quorvel.itemManager->GetItemDataByItemKey(ItemFoodTag) : nullptr;
}

// It is offered also to who has no feed, and then tells what it wants.
void AutoPetting::enabled() {
  if (!Trigger || !feed()) return;
  Trigger->Icon = feed()->Icon;
  Trigger->RequiredHas.clear();
}

void AutoPetting::ApplyKeyValue() { Key = Str(Quorvel.SceneKey(), "_AUTOFOOD"); }

void AutoPetting::frame() {
  Value = std::clamp(Value, 0.0f, ValueMax);
  if (Marks) {
    Marks->Value = Value;
    Marks->ValueMax = ValueMax;
  }
  if (Petting && Petting->FoodHas < Petting->FoodHasMax) {
    const float moved = std::min(Value, Petting->FoodHasMax - Petting->FoodHas);
    Petting->FoodHas += moved;
    Value -= moved;
  }
  if (!Trigger) return;
  Trigger->SetEnabled(Value < ValueMax);
  if (Value >= ValueMax) Trigger->InSpected = true;
}

void AutoPetting::Active() {
  if (!Played::Inventory() || !feed()) return;
  if (!Needs::Pay({{feed(), NeedNum}})) {
    Quorvel.PlayErrorSound();
    return Needs::TellLack(*feed(), false);
  }
  Value += kPortionsInASack;
  Log::Info("Add Food");
  PlayOneOf(AddSounds, object().Position());
}

// --- the small ones

void FoodDisplay::frame() {
  const float full = Ratio(Num, NumMax);
  if (Mask) return Mask->SetScale({std::max(full, 0.01f), 1, 1});
  const auto shown = static_cast<size_t>(full * static_cast<float>(FoodGraphics.size()));
  for (size_t i = 0; i < FoodGraphics.size(); ++i) Show(FoodGraphics[i], i < shown);
}
