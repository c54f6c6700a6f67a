#include "characters/looks/split_character.h"

#include "characters/looks/player_appearance.h"
#include "characters/player/player_character.h"
#include "core/clock/timers.h"
#include "core/ext/effects.h"
#include "core/quorvel.h"
#include "items/definitions/item_data.h"
#include "items/inventory/character_inventory.h"
#include "items/inventory/item_equip.h"
#include "items/item_manager.h"
#include "npcs/ai/ai_controller.h"
#include "npcs/character/npc_character.h"

DESCRIBE(SplitCharacter, Component) {
  FIELDS(AI, Character, Inventory, Parts, LifeTime, FX, Face, Eye, Hair)
  METHODS(ApplyHP)
}

namespace {
// What the player wears there. A double has no ammunition: for a bow or a gun it gets a sword.
Ref<ItemData> playersGear(const CharacterInventory& bag, EquipType kind) {
  for (const Ref<ItemEquip>& slot : bag.ItemEquipment) {
    const Ref<ItemData> item = slot ? slot->Item() : nullptr;
    if (!item || item->Type != kind) continue;
    return Quorvel.itemManager->GetItemDataByItemKey(item->Mod.DamageType == DamagesType::Projectile ? "SWORD"
                                                                                                     : item->ItemKey);
  }
  return {};
}
}  // namespace

void SplitCharacter::ApplyHP(float hp) {
  if (Character) Character->HealthPoint = Character->HealthPointMax = hp;
}

void SplitCharacter::enabled() {
  copyLook();
  Quorvel.WarpingVFX(object().Position());
  copyGear();
  SpawnEffect(FX, object().Position(), 3);
  fade();
}

void SplitCharacter::frame() {
  if (lifeTimeTmp >= LifeTime) object().Destroy();
  lifeTimeTmp += GameFrameTime();
  PlayerAppearance::Draw(Parts, Face, Eye, Hair);
  if (Character && Inventory) Character->NowMissChanceAll = Inventory->InventoryMissChanceAll;
}

// Its figure makes and dresses its limbs as it goes.
void SplitCharacter::lateFrame() { fade(); }

void SplitCharacter::disabled() {
  Quorvel.WarpingVFX(object().Position());
  SpawnEffect(FX, object().Position(), 3);
}

void SplitCharacter::fade() {
  SelfElepent = object().GetAllBelow<Sprite>();
  for (const Ref<Sprite>& sprite : SelfElepent) sprite->Tint.a = 0.5f;
}

void SplitCharacter::copyLook() {
  const Ref<PlayerCharacter> player = Quorvel.Player();
  const Ref<PlayerAppearance> look = player ? player->object().GetBelow<PlayerAppearance>() : nullptr;
  if (!look) return;
  Face = look->Face;
  Eye = look->Eye;
  Hair = look->Hair;
}

void SplitCharacter::copyGear() {
  const Ref<PlayerCharacter> player = Quorvel.Player();
  if (!Inventory || !player || !player->Inventory || !Quorvel.itemManager) return;
  using enum EquipType;
  for (EquipType kind :
       {HeadEquip, FaceEquip, FootEquip, HandEquip, BodyEquip, Backpack, SecondaryHandEquip, PrimaryHandEquip})
    if (const Ref<ItemData> item = playersGear(*player->Inventory, kind)) equip(item);
  if (!Character) return;
  Character->Status.STR = player->Status.STR;
  Character->Status.AGI = player->Status.AGI;
  Character->Status.INT = player->Status.INT;
}

void SplitCharacter::equip(const Ref<ItemData>& item) {
  Inventory->AddItemByItemData(item, 1);
  Log::Info("Equip <color=yellow>", item->ItemKey, "</color> ", NameOf(item->Type));
  if (Character && item->Type == EquipType::PrimaryHandEquip) wield(*item);
  const ItemStack stack = Inventory->GetItemSlot(item);
  if (!stack) return;
  Inventory->EquipItem(stack, true);
  if (!Character) return;
  Character->Damage = Inventory->DamageAll;
  Character->MoveSpeed = Inventory->MoveSpeedDefault + Inventory->MoveSpeedMultFromItem;
}

void SplitCharacter::wield(const ItemData& weapon) {
  Log::Info("Split Use <color=#3dfc03>", weapon.Name, "</color>");
  Character->MuzzleEffect = {};
  Character->ActionType = weapon.Mod.ActionType;
  Character->AttackType = DoActionType::MeleeAttack;
  Character->MeleeSize = {2.5f, 2};
  Character->AttackSound = weapon.Mod.UsingSound;
  Character->CanPlayAttackSound = Character->HasWeaponSound = true;
  if (AI) AI->DistanceAttack = 2.5f;
}
