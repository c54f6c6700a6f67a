#include "skills/objects/caster.h"

#include "characters/player/player_character.h"
#include "core/quorvel.h"
#include "engine/drawing/sprite.h"
#include "hud/feedback/skill_buff_display.h"
#include "hud/player_hud.h"
#include "items/inventory/character_inventory.h"
#include "items/inventory/players_belongings.h"
#include "items/item_manager.h"
#include "skills/objects/skill_base.h"
#include "skills/skill_manager.h"

Ref<Object> Caster::Carrier() {
  const Ref<PlayerCharacter> player = Quorvel.Player();
  return player ? Ref<Object>(player->carrier()) : nullptr;
}

bool Caster::Rides() { return Quorvel.Player() && Quorvel.Player()->object().Parent(); }
bool Caster::IsAlive() { return Quorvel.Player() && Quorvel.Player()->IsAlive; }
float Caster::Facing() { return Carrier() && Carrier()->Scale().x < 0 ? -1.0f : 1.0f; }
float Caster::Damage() { return Quorvel.Player() ? Quorvel.Player()->Damage : 0; }
float Caster::Wits() { return Played::Status() ? 2 * static_cast<float>(Played::Status()->INT) : 0; }

void Caster::Swing() {
  if (Quorvel.Player() && Quorvel.Player()->HasFreeHand()) Quorvel.Player()->Attack();
}

DamagePackage Caster::Hit(float damage) {
  DamagePackage hit;
  hit.Attacker = Quorvel.Player();
  hit.Damage = damage;
  return hit;
}

DamagePackage Caster::Spell(float damage) {
  DamagePackage hit = Hit(damage);
  hit.FromPlayer = true;
  return hit;
}

void Caster::Give(const Ref<ItemData>& item, int count) {
  if (item && count > 0 && Played::Inventory()) Played::Inventory()->AddItemByItemData(item, count);
}

void Caster::Give(const std::string& itemKey, int count) {
  if (Quorvel.itemManager) Give(Quorvel.itemManager->GetItemDataByItemKey(itemKey), count);
}

void Caster::Earn(int money) {
  if (Played::Inventory()) Played::Inventory()->AddMoney(money);
}

void Caster::Hide(bool on) {
  const Ref<PlayerCharacter> player = Quorvel.Player();
  if (!player) return;
  player->IsWildWalked = on;
  if (on) {
    player->ApplyRenderer();  // with what has been put on since it came here
    std::erase_if(player->MyElementsRenderer,
                  [](const Ref<Sprite>& sprite) { return bool(sprite->object().GetUpward<SkillBase>()); });
  }
  ShowHiding();
}

void Caster::ShowHiding() {
  const Ref<PlayerCharacter> player = Quorvel.Player();
  if (!player) return;
  const float seen = player->IsWWEnabled ? PlayerCharacter::kCamouflaged : 1;
  for (const Ref<Sprite>& sprite : player->MyElementsRenderer)
    if (sprite) sprite->Tint.a = player->IsWildWalked ? 0.2f : seen;
}

void Caster::Worked(const std::string& skillKey) {
  if (Played::Inventory()) Played::Inventory()->SetCooldown(skillKey);
  if (SkillManager::OfGame()) SkillManager::OfGame()->PayPostponed(skillKey);
}

void Caster::CostNothing(const std::string& skillKey) {
  if (SkillManager::OfGame()) SkillManager::OfGame()->DropPostponed(skillKey);
}

void Caster::MarkReady(const std::string& skillKey, bool ready) {
  if (SkillManager::OfGame()) SkillManager::OfGame()->ActtvatedUseSkill(skillKey, ready, Played::Inventory());
}

void Caster::ShowIcon(const std::string& skillKey) {
  const std::shared_ptr<SkillData> skill = SkillManager::Find(skillKey);
  if (skill && Quorvel.HUD && Quorvel.HUD->SkillBuffs) Quorvel.HUD->SkillBuffs->AddSkillIcon(skill);
}

void Caster::RemoveIcon(const std::string& skillKey) {
  if (Quorvel.HUD && Quorvel.HUD->SkillBuffs) Quorvel.HUD->SkillBuffs->RemoveIcon(skillKey);
}
