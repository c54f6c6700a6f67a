#include <algorithm>

#include "characters/player/player_character.h"
#include "characters/status/character_buff_manager.h"
#include "core/ext/effects.h"
#include "core/facade/kinds.h"
#include "core/quorvel.h"
#include "core/travel/player_manager.h"
#include "engine/base/chance.h"
#include "engine/base/log.h"
#include "engine/data/data_files.h"
#include "engine/data/record_file.h"
#include "engine/physics/body.h"
#include "hud/player_hud.h"
#include "items/definitions/item_data.h"
#include "items/inventory/character_inventory.h"
#include "items/inventory/item_equip.h"
#include "items/inventory/players_belongings.h"
#include "items/item_manager.h"
#include "skills/skill_manager.h"

// One prize of a gift box.
struct DropRate {
  std::string ItemKey;  // "MONEY" and "JACKPOT" are money
  float Rate = 0;       // 0 to 1
  int32_t Min = 1, Max = 1;
  std::string WithKey;  // comes along: a gun's ammunition
  int32_t WithNum = 0;
};
RECORD(DropRate) { FIELDS(ItemKey, Rate, Min, Max, WithKey, WithNum) }

namespace {
const std::vector<DropRate>& giftPrizes() {
  static const std::vector<DropRate> prizes = [] {
    std::vector<DropRate> rows;
    ReadRecord("gift_prizes.json", rows);
    return rows;
  }();
  return prizes;
}
const bool prizesAreChecked = DataFiles::AddReader("gift_prizes.json", [] {
  for (const DropRate& prize : giftPrizes())
    if (prize.ItemKey != "MONEY" && prize.ItemKey != "JACKPOT") CheckItemKeys("gift_prizes.json", {prize.ItemKey});
});

const DropRate* rollGift() {
  for (const DropRate& row : giftPrizes())
    if (static_cast<float>(Chance::Whole(0, 100)) <= row.Rate * 100) return &row;
  return nullptr;
}
}  // namespace

// --- eating

void CharacterInventory::EatItem(const ItemStack& stack) {
  const ItemStack itemcollector = stack;
  if (!character || !itemcollector || !itemcollector->Item) return;
  const ItemEquipData& mod = itemcollector->Item->Mod;
  if (!mod.MessageUpward.empty()) object().SendUpward(mod.MessageUpward);
  const float worth = isPlayers() ? Played::WorthOfFood() : 1;
  character->HealthPoint += worth * (static_cast<float>(mod.HP) + mod.HPPercent * character->HealthPointMax);
  object().SendUpward("OnEatItem", Argument::Record(*itemcollector));
  RemoveItem(itemcollector, 1);
}

void CharacterInventory::UseBuff(Ref<ItemData> item) {
  if (!item) return;
  const ItemEquipData& mod = item->Mod;
  const struct {
    BuffType type;
    float value, duration;
  } buffs[] = {{BuffType::MoveSpeed, mod.Buff_MoveSpeed, mod.Buff_MoveSpeed_Duration},
               {BuffType::AttackSpeed, mod.Buff_AttackSpeed, mod.Buff_AttackSpeed_Duration},
               {BuffType::Damage, mod.Buff_Damage, mod.Buff_Damage_Duration},
               {BuffType::Defend, mod.Buff_Defend, mod.Buff_Defend_Duration},
               {BuffType::SickPrevent, mod.Buff_Sick, mod.Buff_Sick_Duration},
               {BuffType::InfectPrevent, mod.Buff_Infect, mod.Buff_Infect_Duration}};
  for (const auto& buff : buffs)
    if (buff.value != 0) Quorvel.AddBuff(item, buff.type, buff.value, buff.duration);
}

void CharacterInventory::DropAfterUse(Ref<ItemData> item) {
  if (item && item->DropAfterUse && Quorvel.itemManager)
    Quorvel.itemManager->DropItem(item->DropAfterUse->ItemKey, 1, posTouchedWall(), true, true, 60, "");
}

void CharacterInventory::ShowCannotUseText(Ref<ItemData> item) {
  if (item && item->Type != EquipType::Skill)
    Notice("Cannot use this here!", "ไม่สามารถใช้ได้ที่จุดนี้!", item->Icon, item->ItemKey);
}

// --- the held thing's meter and wear

bool CharacterInventory::GetUsePrimaryEquip(float use) {
  const ItemStack held = heldStack();
  return held && held->GetUse(use);
}

bool CharacterInventory::FillUsePrimaryEquip() {
  const ItemStack held = heldStack();
  if (!held) return false;
  spawnWater();
  return held->fillData();
}

float CharacterInventory::GetDataUsedPrimary() const {
  const ItemStack held = heldStack();
  return held ? Ratio(held->Data, held->Item->DataMax) : 0;
}

void CharacterInventory::DrainDefendEquip(float drain) {
  for (const Ref<ItemEquip>& slot : ItemEquipment)
    if (slot && slot->Item() && slot->Item()->Mod.Defend > 0) slot->Collector->DrainDurability(drain);
}

void CharacterInventory::DrainHanddleTool(float drain) {
  if (const ItemStack held = heldStack()) held->DrainDurability(drain);
}

// --- ammunition

// The held gun, or whatever else is thrown or shot.
static ItemStack shooting(const ItemStack& held) {
  const bool shoots =
      held && held->Item->Type == EquipType::PrimaryHandEquip && held->Item->Mod.UseType == DoActionType::Throw;
  return shoots ? held : nullptr;
}

void CharacterInventory::Reloaded() {
  const ItemStack gun = shooting(heldStack());
  if (!gun || !gun->Item->Mod.Consume || gun->Item->IsOwnAmmunition()) return;
  const Ref<ItemData> ammunition = gun->Item->Mod.Consume;
  unload(*gun);
  const int32_t load = std::min(GetItemNumber(ammunition), Numbers::ToInt(gun->Item->AmmoMax));
  if (load > 0 && RemoveItemByItemData(ammunition, load)) gun->Ammo = static_cast<float>(load);
}

bool CharacterInventory::UseAmmo(float use) {
  const ItemStack gun = shooting(heldStack());
  if (!gun || use > gun->Rounds()) return false;
  if (gun->Item->IsOwnAmmunition()) return RemoveItem(gun, Numbers::ToInt(use));
  gun->Ammo -= use;
  return true;
}

// Rounds are never lent or sold inside a gun: they stay in the bag.
void CharacterInventory::unload(ItemCollector& gun) {
  const int32_t rounds = Numbers::ToInt(std::exchange(gun.Ammo, 0.0f));
  if (rounds > 0 && gun.Item && gun.Item->Mod.Consume) store(gun.Item->Mod.Consume, rounds, {});
}

void CharacterInventory::PopClip() {
  const ItemStack gun = heldStack();
  if (!gun || !gun->Item->Clip) return;
  int32_t clips = 1;
  if (gun->Item->ClipNumber >= 2) {
    const int32_t held = GetItemNumber(gun->Item->Mod.Consume);
    clips = Numbers::ToInt(held > 0 ? std::min(gun->Item->AmmoMax, static_cast<float>(held)) : gun->Ammo);
  }
  const float spin = clips > 1 ? 3.1f : 1.1f;
  for (int32_t i = 0; i < clips; ++i) {
    const Ref<Object> clip = SpawnEffect(gun->Item->Clip, object().Position() + Vec3(0, 1), 3);
    if (Ref<Body> body = clip ? clip->Get<Body>() : nullptr) {
      body->Push({object().Scale().x * 2, static_cast<float>(Chance::Whole(3, 7))});
      body->Spin(Chance::Real(-spin, spin) * 0.05f);
    }
  }
}

// --- skills are held as things

bool CharacterInventory::UseSkill(const std::string& key) {
  Log::Info("Use Skill <color=yellow>", key, "</color> in Inventory");
  const ItemStack stack = GetCollector(key);
  const std::shared_ptr<SkillData> skill = SkillManager::Find(key);
  if (!stack || !skill || !skill->Aviarable || !SkillManager::OfGame()->UseSkill(key)) return false;
  if (skill->StartCooldown) stack->CooldownInUse = stack->CooldownInUseMax = skill->GetCooldown();
  return true;
}

bool CharacterInventory::IsSkillReady(const std::string& key) const {
  return IsSkillAvariable(key) && std::ranges::any_of(Items, [&](const ItemStack& stack) {
           return stack->Item && stack->Item->ItemKey == key && stack->CooldownInUse <= 0;
         });
}

bool CharacterInventory::IsSkillAvariable(const std::string& key) const {
  const std::shared_ptr<SkillData> skill = GetCollector(key) ? SkillManager::Find(key) : nullptr;
  return skill && skill->Aviarable;
}

void CharacterInventory::SetCooldown(const std::string& key) {
  const ItemStack stack = GetCollector(key);
  const std::shared_ptr<SkillData> skill = SkillManager::Find(key);
  if (stack && skill) stack->CooldownInUse = stack->CooldownInUseMax = skill->GetCooldown();
}

// --- gift boxes

void CharacterInventory::OpenGift(const ItemStack& gift) {
  const ItemStack item = gift;
  const Ref<CharacterInventory> player = Played::Inventory();
  if (!player || !Quorvel.itemManager || !item || !item->Item || !RemoveItem(item, 1)) return;
  const DropRate* prize = rollGift();
  const Ref<ItemData> won = prize ? Quorvel.itemManager->GetItemDataByItemKey(prize->ItemKey) : nullptr;
  if (prize && prize->ItemKey == "JACKPOT") {
    const bool isRich = player->Money > 999999, isLucky = Chance::Whole(0, 100) < 20;
    const int32_t sum = !isRich ? 1000000 : isLucky ? 100000 : 50000;
    player->earn(sum, Str("sellall", Chance::Whole(0, 10)), isRich && isLucky ? "+1,00,000" : "");
  } else if (!won) {  // "MONEY", and when no row won
    player->earn(50000, Str("freegold", Chance::Whole(0, 10)));
  } else {
    player->AddItemByItemData(won, Chance::Whole(prize->Min, prize->Max + 1));
    if (!prize->WithKey.empty())
      player->AddItemByItemData(Quorvel.itemManager->GetItemDataByItemKey(prize->WithKey), prize->WithNum);
  }
  if (Quorvel.playerManager) Quorvel.playerManager->SaveOnlyInventory();
}

// --- the pill that flies into space. It waits for the next sleep, through doors and days.

bool CharacterInventory::EatPill() { return HasHappened("EATPILL"); }

void CharacterInventory::PillBeforeSpace() {
  if (Quorvel.playerManager) Quorvel.playerManager->SetEvented("EATPILL");
  const Ref<ItemData> pill = Quorvel.itemManager ? Quorvel.itemManager->GetItemDataByItemKey("SPACEPILL") : nullptr;
  if (pill) Notice("Go fly...", "ไปให้สุดขอบฟ้า...", pill->Icon, "pillsky", 5);
}

static Routine flyToSpace() {
  Log::Info("Teleport to <color=yellow>Space War</color>");
  co_await Seconds(0.5f);
  if (Quorvel.HUD) Quorvel.HUD->CloseAll();
  Quorvel.playerManager->Teleport("spacewar", 0, "pill");
}

void CharacterInventory::ToSpace() {
  if (Quorvel.playerManager) Quorvel.playerManager->SetOff(flyToSpace());
}
