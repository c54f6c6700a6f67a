#include "characters/player/player_character.h"
#include "core/ext/effects.h"
#include "core/quorvel.h"
#include "items/definitions/item_data.h"
#include "items/inventory/character_inventory.h"
#include "items/inventory/players_belongings.h"
#include "skills/skill_manager.h"

// What skills cost, and when it is taken.

bool SkillManager::IsCanPaySkill(const std::string& key) {
  const std::shared_ptr<SkillData> skill = GetSkillData(key);
  if (!skill) return false;
  const Ref<PlayerCharacter> player = Quorvel.Player();
  if (!player) return true;
  if (skill->GetEnergyCost() > player->Status.Energy) {
    Notice("Energy is not enough.", "พลังงานคุณไม่เพียงพอ", skill->Skill->Icon, "", 3, false);
    return false;
  }
  if (player->Inventory && skill->GetMoneyCost() > static_cast<float>(player->Inventory->Money)) {
    Notice("Money is not enough.", "เงินคุณไม่เพียงพอ", skill->Skill->Icon, "", 3, false);
    return false;
  }
  return true;
}

void SkillManager::PaySkill(const std::string& key) {
  const std::shared_ptr<SkillData> skill = GetSkillData(key);
  const SkilledValuesData* values = skill ? skill->GetSkillValues() : nullptr;
  const Ref<PlayerCharacter> player = Quorvel.Player();
  if (!values || !player) return;
  if (values->SkilledHealth != 0) {
    player->HealthPoint += values->SkilledHealth;
    Log::Info("Pay HP <color=#3dfc03>", values->SkilledHealth, "</color>");
  }
  if (const float health = skill->GetHealthCost(); health != 0) {
    player->HealthPoint += health;
    Log::Info("Pay HP <color=#3dfc03>", health, "</color> : <color=yellow>", values->SkilledHealthPercent * 100,
              "%</color>");
  }
  if (const float energy = skill->GetEnergyCost(); energy != 0) {
    player->Status.Energy -= energy;
    Log::Info("Pay Energy <color=#00c3ff>", energy, "</color>");
  }
  if (const float money = skill->GetMoneyCost(); money != 0) {
    player->Inventory->Money -= Numbers::ToInt(money);
    Log::Info("Pay Money <color=yellow>", money, "</color>");
  }
}

void SkillManager::PayLatestSkillUsed() {
  const Ref<CharacterInventory> inventory = Played::Inventory();
  for (const std::string& key : std::exchange(LatestUsed, {})) {
    const std::shared_ptr<SkillData> skill = GetSkillData(key);
    if (!skill || !inventory || skill->StartCooldown || !skill->LastUseCooldown) continue;
    Log::Info("Pay <color=yellow>", key, "</color>");
    inventory->SetCooldown(key);
    PaySkill(key);
  }
}

void SkillManager::PayPostponed(const std::string& key) {
  const std::shared_ptr<SkillData> skill = GetSkillData(key);
  if (DropPostponed(key) && skill && skill->LastUseCooldown) PaySkill(key);
}

bool SkillManager::DropPostponed(const std::string& key) {
  const auto use = std::ranges::find(LatestUsed, key);
  if (use == LatestUsed.end()) return false;
  LatestUsed.erase(use);
  return true;
}
