#include <algorithm>

#include "characters/looks/face_parts.h"
#include "characters/looks/player_appearance.h"
#include "characters/player/player_character.h"
#include "core/ext/effects.h"
#include "core/quorvel.h"
#include "engine/base/log.h"
#include "engine/objects/find.h"
#include "engine/time/clock.h"
#include "hud/controls/gui_interactive_manager.h"
#include "hud/panels/gui_pop_up.h"
#include "hud/player_hud.h"
#include "items/definitions/item_data.h"
#include "items/inventory/character_inventory.h"
#include "items/inventory/item_equip.h"
#include "world/fishing/gui_fishing.h"

// --- the slots

Ref<ItemEquip> CharacterInventory::slotFor(EquipType type) const {
  for (const Ref<ItemEquip>& slot : ItemEquipment)
    if (slot && slot->EquipType == type) return slot;
  return {};
}

Ref<ItemEquip> CharacterInventory::slotHolding(const ItemStack& collector) const {
  if (!collector) return {};
  for (const Ref<ItemEquip>& slot : ItemEquipment)
    if (slot && slot->Collector == collector) return slot;
  return {};
}

Ref<ItemEquip> CharacterInventory::GetPrimaryEquip() const {
  for (const Ref<ItemEquip>& slot : ItemEquipment)
    if (slot && slot->Primary) return slot;
  return {};
}

// The stack in the hand in use; none when the hand is empty.
ItemStack CharacterInventory::heldStack() const {
  const Ref<ItemEquip> hand = GetPrimaryEquip();
  return hand && hand->Item() ? hand->Collector : nullptr;
}

Ref<ItemData> CharacterInventory::GetCarryItem() const {
  const ItemStack held = heldStack();
  return held ? held->Item : nullptr;
}

const ItemEquipData* CharacterInventory::EquipMod() const {
  const Ref<ItemData> held = GetCarryItem();
  return held ? &held->Mod : nullptr;
}

ItemStack CharacterInventory::GetPrimaryEquipCollector() const {
  const Ref<ItemEquip> slot = slotFor(EquipType::PrimaryHandEquip);
  return slot ? slot->Collector : nullptr;
}

Ref<ItemEquip> CharacterInventory::GetSecondaryEquip() const { return GetItemEquip("second"); }

Ref<ItemEquip> CharacterInventory::GetItemEquipByType(EquipType type) const {
  for (const Ref<ItemEquip>& slot : ItemEquipment)
    if (slot && slot->Item() && slot->Item()->Type == type) return slot;
  return {};
}

Ref<ItemEquip> CharacterInventory::GetItemEquip(const std::string& key) const {
  for (const Ref<ItemEquip>& slot : ItemEquipment)
    if (slot && slot->Key == key) return slot;
  return {};
}

Ref<Object> CharacterInventory::FindSpawnObject(const std::string& key) const {
  const Ref<ItemEquip> slot = GetItemEquip(key);
  return slot ? slot->GetSpawnObject(0) : nullptr;
}

bool CharacterInventory::IsEquiped(const std::string& itemKey) const {
  return std::ranges::any_of(ItemEquipment, [&](const Ref<ItemEquip>& slot) {
    return slot && slot->Item() && slot->Item()->ItemKey == itemKey;
  });
}
bool CharacterInventory::IsEquiped(Ref<ItemData> item) const { return item && IsEquiped(item->ItemKey); }

bool CharacterInventory::IsDataEffectPassed(int32_t dataEffect) const {
  return std::ranges::any_of(ItemEquipment, [&](const Ref<ItemEquip>& slot) {
    return slot && slot->Item() && slot->Item()->DataEffect == dataEffect;
  });
}

bool CharacterInventory::WoreLast(const ItemStack& stack) const {
  return Wears(stack) || (stack && stack->Item && stack->Used && !GetItemEquipByType(stack->Item->Type));
}

// --- putting on

// What is worn goes to its slot; what is eaten or opened is used at once.
void CharacterInventory::EquipItem(const ItemStack& stack, bool saveRecently) {
  const ItemStack itemcollector = stack;  // the caller's may be a slot's own, which changes here
  if (!itemcollector || !itemcollector->Item) return;
  const Ref<ItemData> item = itemcollector->Item;
  if (Quorvel.HUD && Quorvel.HUD->Interactives) Quorvel.HUD->Interactives->ClearInteractiveGUI();
  if (saveRecently && item->Type == EquipType::PrimaryHandEquip) SaveRecently(item->ItemKey);
  if (item->Type == EquipType::Eatable) flashFood(*item);
  if (character && !character->IsAlive) return;

  if (character) character->object().SendUpward("ApplyLikeItem", item->ItemKey);
  PlayEquipItemSound(*item);
  if (item->Type == EquipType::Eatable) return EatItem(itemcollector);
  if (item->Type == EquipType::Gift) return OpenGift(itemcollector);
  wear(itemcollector);
}

void CharacterInventory::wear(const ItemStack& stack) {
  const Ref<ItemEquip> slot = slotFor(stack->Item->Type);
  if (!slot) return;
  for (const ItemStack& other : Items)
    if (other && other->Item && other->Item->Type == stack->Item->Type) other->Used = false;
  slot->Restore();
  slot->Collector = stack;
  dress(*slot, *stack->Item);
  slot->object().SendUpward("OnEquiped");
  ++updateCount;
  UpdateEquip();
  object().SendUpward("OnEquiped");
}

void CharacterInventory::EquipItemData(Ref<ItemData> itemData) {
  const Ref<ItemEquip> slot = itemData ? slotFor(itemData->Type) : nullptr;
  if (!slot) return;
  if (itemData->Mod.Hair) Log::Info("Equip new Hair Inventory");
  slot->Restore();
  dress(*slot, *itemData);
}

void CharacterInventory::dress(ItemEquip& slot, const ItemData& item) {
  if (HairObj && item.Mod.Hair) HairObj->Image = item.Mod.Hair;
  slot.Indicator = item.Indicator;
  for (size_t i = 0; i < std::min(slot.Part.size(), item.Mod.EquipSprites.size()); ++i)
    if (slot.Part[i]) slot.Part[i]->Image = item.Mod.EquipSprites[i];
}

// The screen flashes in the colour of what the food gives most.
void CharacterInventory::flashFood(const ItemData& food) {
  if (!Quorvel.HUD || !isPlayers()) return;
  const ItemEquipData& mod = food.Mod;
  const float hp = static_cast<float>(mod.HP);
  Color color = Colors::Green;
  if (mod.FoodPercent != 0 || (mod.Food > mod.Energy && mod.Food > hp))
    color = Colors::Yellow;
  else if (mod.EnergyPercent != 0 || (mod.Energy > hp && mod.Energy > mod.Food))
    color = Colors::White;
  Quorvel.HUD->Healing(color.WithAlpha(0.7f));
}

void CharacterInventory::PlayEquipItemSound(const ItemData& item) {
  const Ref<PlayerCharacter> player = Quorvel.Player();
  if (!player) return;
  if (item.Type == EquipType::Eatable) {
    Quorvel.PlayBurpSound();
    if (MouthForChew && item.Mod.Food > 0) MouthForChew->MouthChewing(2);
  }
  PlayOneOf(item.EquipSound, player->object().Position());
  const bool dropsRod = item.Type != EquipType::Eatable;  // one eats with the other hand
  if (dropsRod && Quorvel.HUD && Quorvel.HUD->IsFishingGUI()) Quorvel.HUD->FishingGUI->Cancel();
}

// --- hair is not carried but worn at once

static Ref<PlayerAppearance> playerLook() {
  const Ref<PlayerCharacter> player = Quorvel.Player();
  return player ? player->object().GetBelow<PlayerAppearance>() : nullptr;
}

bool CharacterInventory::ApplyHairCut(int32_t index) {
  const Ref<PlayerAppearance> look = playerLook();
  if (!look || look->Hair == index) return false;
  look->Hair = index;
  look->ApplyAppear();
  return true;
}

bool CharacterInventory::wearsHair(const ItemData& hair) {
  const Ref<PlayerAppearance> look = playerLook();
  return look && look->Hair == hair.Mod.ActionType;
}

void CharacterInventory::wearHair(Ref<ItemData> item) {
  ApplyHairCut(item->Mod.ActionType);
  Notice("New Haircut!", "ตัดผมใหม่แล้ว", item->Icon, Str("newhair_", item->Mod.ActionType));
  Quorvel.SpawnSmokePoint(object().Position() + Vec3(0, 1.6f));
}

// --- taking off

void CharacterInventory::undress(ItemEquip& slot) {
  slot.Collector = std::make_shared<ItemCollector>();
  slot.Restore();
  slot.OnUnequiped();
}

void CharacterInventory::UnEquipItem(const ItemStack& item) {
  const Ref<ItemEquip> slot = slotHolding(item);
  if (!slot) return;
  item->Used = true;
  undress(*slot);
  ++updateCount;
  UpdateEquip();
  object().SendUpward("OnEquiped");
}

void CharacterInventory::UnEquipItem(const std::string& itemKey) {
  for (const Ref<ItemEquip>& slot : std::vector<Ref<ItemEquip>>(ItemEquipment))
    if (slot && slot->Item() && slot->Item()->ItemKey == itemKey) UnEquipItem(slot->Collector);
}

void CharacterInventory::UnEquipAll() {
  MoveSpeedMultFromItem = ATKSpeedMultFromItem = 1;
  for (const Ref<ItemEquip>& slot : std::vector<Ref<ItemEquip>>(ItemEquipment))
    if (slot && slot->Item()) UnEquipItem(slot->Collector);
}

void CharacterInventory::ReEquipItem() {
  for (const Ref<ItemEquip>& slot : ItemEquipment)
    if (slot) slot->OnEquiped();
}

void CharacterInventory::EquippedCheck() {
  for (const Ref<ItemEquip>& slot : ItemEquipment)
    if (slot && !slot->Item()) slot->Restore();
}

Ref<ItemEquip> CharacterInventory::GetEquipByKey(const std::string& key) const { return GetItemEquip(key); }

const ItemEquipData* CharacterInventory::GetItemEquipData(EquipType type) const {
  const Ref<ItemEquip> slot = GetItemEquipByType(type);
  return slot && slot->Item() ? &slot->Item()->Mod : nullptr;
}

void CharacterInventory::OnEquiped() {
  if (Quorvel.HUD && isPlayers()) Quorvel.HUD->RefreshPreviewCharacter();
}

void CharacterInventory::OnSpawned() {
  for (const Ref<Object>& indicator : Find::Tagged("Indicator")) indicator->Destroy();
}

// --- how things are carried

void CharacterInventory::ToUsing() {
  if (!isPlayers()) return;
  for (const Ref<ItemEquip>& slot : ItemEquipment)
    if (slot && (slot->EquipType == EquipType::PrimaryHandEquip || slot->EquipType == EquipType::SecondaryHandEquip))
      slot->ToUsing();
}

void CharacterInventory::ToIdle() {
  if (!isPlayers()) return;
  for (const Ref<ItemEquip>& slot : ItemEquipment)
    if (slot && (slot->EquipType == EquipType::PrimaryHandEquip || slot->EquipType == EquipType::SecondaryHandEquip))
      slot->ToIdle();
}

void CharacterInventory::HideWeapon() {
  if (isPlayers() && !object().Parent() && !ItemEquipment.empty() && ItemEquipment[0])
    ItemEquipment[0]->object().Hide();
}

void CharacterInventory::ShowWeapon() {
  if (isPlayers() && !object().Parent() && !ItemEquipment.empty() && ItemEquipment[0])
    ItemEquipment[0]->object().Show();
}

// --- the weapon held before

void CharacterInventory::SaveRecently(const std::string& itemKey) {
  const ItemStack held = heldStack();
  const Ref<ItemData> next = GetItemData(itemKey);
  if (held && next && next->Mod.DamageType == held->Item->Mod.DamageType) return;
  if (newSpawnCountDown <= timeUpdateDelayMax) return;
  if (itemKey != startUseItemKey && held) {
    RecentlyItem = held;
    RecentlyItemKey = held->Item->ItemKey;
  }
  startUseItemKey = itemKey;
}

void CharacterInventory::UseRecently() {
  RecentlyItem = GetBest(RecentlyItemKey);
  if (RecentlyItem) EquipItem(RecentlyItem, true);
}

// A scene restores its people shortly after they appear; then the weapon held before can be found again.
Routine CharacterInventory::rememberWeapon() {
  co_await Seconds(1);
  RecentlyItem = GetBest(RecentlyItemKey);
}

// --- something better came in

void CharacterInventory::UseIfBetter(const ItemStack& candidate) {
  if (!candidate || !isPlayers() || Quorvel.SureBetterEquip < 1 || Quorvel.SureBetterEquip > 2) return;
  const Ref<ItemData> item = candidate->Item;
  if (!item || slotHolding(candidate) || !Facade::IsBetter(item, candidate) || !item->IsCanUse()) return;
  if (Quorvel.SureBetterEquip == 1) {
    Run(askToEquip(candidate));
    return;
  }
  EquipItem(candidate, true);
  Notice("Equipped", "สวมใส่แล้ว", item->Icon);
}

Routine CharacterInventory::askToEquip(ItemStack candidate) {
  co_await Seconds(0.5f);
  const Ref<GUIPopUp> dialog = Quorvel.HUD ? Quorvel.HUD->PopUp : nullptr;
  co_await Until([&] { return !dialog || !dialog->object().IsShown(); });   // whoever asked before is answered first
  if (!Facade::IsBetter(candidate->Item, candidate) || !dialog) co_return;  // than what is worn by now
  dialog->Asking(
      Tr("Equip this?", "สวมใส่สิ่งนี้เลยไหม?"),
      [self = Ref<CharacterInventory>(this), candidate] {
        Quorvel.PlayGiveSound();
        if (self) self->EquipItem(candidate, true);
      },
      {}, candidate->Item->Icon);
  const std::string question = dialog->Header ? dialog->Header->Text : "";
  const double end = Clock::Now() + 5;
  // Whatever it asks after this is not ours to answer.
  const auto stands = [&] {
    return dialog && dialog->object().IsShown() && dialog->Header && dialog->Header->Text == question;
  };
  co_await Until([&] { return !stands() || Clock::Now() >= end; });
  if (stands()) dialog->No();
}
