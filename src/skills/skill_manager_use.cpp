#include <array>

#include "characters/player/player_character.h"
#include "core/ext/effects.h"
#include "core/quorvel.h"
#include "core/travel/level_config.h"
#include "engine/objects/find.h"
#include "engine/time/clock.h"
#include "items/definitions/item_data.h"
#include "items/inventory/character_inventory.h"
#include "items/inventory/item_equip.h"
#include "skills/jobs/fisherman/rope_swing.h"
#include "skills/jobs/hunter/aimed_shot.h"
#include "skills/jobs/hunter/explosives.h"
#include "skills/objects/caster.h"
#include "skills/objects/skill_base.h"
#include "skills/objects/skill_steps.h"
#include "skills/skill_manager.h"

// A press on a skill: the checks in their order, and the skill's object.

namespace {
struct Refusal {
  const char *english, *thai;
};
constexpr std::array<Refusal, 10> kEmptySlot{{
    {"Need to Equip Weapon!", "จำเป็นต้องสวมใส่อาวุธ"},
    {"Need to wear Armor!", "จำเป็นต้องสวมใส่ชุด"},
    {"Need to Equip Shield!", "จำเป็นต้องสวมใส่โล่"},
    {"Need to wear Boot!", "จำเป็นต้องสวมใส่รองเท้า"},
    {"Need to wear a Cap!", "จำเป็นต้องสวมใส่รองหมวก"},
    {"Need to Equip Backpack!", "จำเป็นต้องสวมใส่กระเป๋า"},
    {"Need to wear face item!", "จำเป็นต้องสวมใส่ของบนหน้า"},
    {"Need to wear a glove!", "จำเป็นต้องสวมใส่ถุงมือ"},
    {"Need to wear an amulet!", "จำเป็นต้องสวมใส่เครื่องราง"},
    {"Need to wear an accessory!", "จำเป็นต้องสวมใส่สร้อย"},
}};

// Tells the player why not, and answers no.
bool refuse(const SkillData& skill, Refusal why, std::string_view id = "", bool permanent = true) {
  Notice(why.english, why.thai, skill.Skill->Icon, id, 3, permanent);
  return false;
}

bool allowsStance(const SkillData& skill, const PlayerCharacter& player) {
  const bool rides = bool(player.object().Parent());
  if (skill.NeedtoStandGround && !player.IsGround && !rides)
    return refuse(skill, {"Need stand on the floor", "ต้องอยู่บนพื้น!"}, "stand");
  if (!skill.AvairableOnRide && rides)
    return refuse(skill, {"Unavairable on ride!", "ต้องไม่ขับขี่!"}, "rideuse_" + skill.Skill->ItemKey);
  return true;
}

bool isInUse(const SkillData& skill) {
  const auto isIts = [&](const Ref<MultipleSkill>& mark) { return mark->SkillKey == skill.Skill->ItemKey; };
  return !skill.CanUseMultiple && std::ranges::any_of(Find::All<MultipleSkill>(), isIts);
}

bool pressAgain(const SkillData& skill) {
  const bool isAimed = skill.Skill->ItemKey == "PREDATOR8";
  if (isAimed) Log::Info("<color=red>Already</color> Used");
  const Ref<HunterAimToShoot> aim = isAimed ? Find::First<HunterAimToShoot>() : nullptr;
  if (!aim) return refuse(skill, {"Already Used.", "กำลังใช้อยู่"});
  aim->Shoot();
  Caster::MarkReady("PREDATOR8", false);
  return true;
}

bool isRule(DamagesType type) { return type != DamagesType::None && type != DamagesType::Any; }

bool holdsWeaponOf(const CharacterInventory& inventory, DamagesType type) {
  const Ref<ItemEquip> hand = inventory.GetPrimaryEquip();
  return hand && hand->Item() && hand->Item()->Mod.DamageType == type;
}

bool allowsEquipment(const SkillData& skill, const CharacterInventory& inventory) {
  if (isRule(skill.NoDT) && holdsWeaponOf(inventory, skill.NoDT))
    return refuse(skill, {"Unable to use with ranged weapon.", "ไม่สามารถใช้ได้ด้วยอาวุธระยะไกล"});
  const auto slot = static_cast<size_t>(skill.ItemTypeRequest);
  if (slot >= kEmptySlot.size()) return true;
  const bool filled =
      slot < inventory.ItemEquipment.size() && inventory.ItemEquipment[slot] && inventory.ItemEquipment[slot]->Item();
  return filled || refuse(skill, kEmptySlot[slot]);
}

bool allowsRoof(const SkillData& skill) {
  if (!skill.NeedSky || !Quorvel.SceneConfig || Quorvel.SceneConfig->HasSky) return true;
  return refuse(skill, {"Need to do it Outside", "จำเป็นต้องอยู่กลางแจ้ง"}, "", false);
}

bool allowsWeapon(const SkillData& skill, const CharacterInventory& inventory) {
  if (!isRule(skill.DT) || holdsWeaponOf(inventory, skill.DT)) return true;
  if (skill.DT != DamagesType::Projectile) return false;
  return refuse(skill, {"Need to Equip Ranged Weapon!", "จำเป็นต้องสวมใส่อาวุธระยะไกล"});
}

bool allowsSpot(const SkillData& skill, const PlayerCharacter& player) {
  if (player.IsSelling) return refuse(skill, {"Can't do when selling!!", "ไม่สามารถทำได้ตอนตั้งร้าน"});
  return player.CanSkill || refuse(skill, {"Can't do at this location.", "ไม่สามารถทำได้ที่จุดนี้"}, "", false);
}

bool allowsScene(const SkillData& skill) {
  if (skill.IsAnywhere || (Quorvel.SceneConfig && Quorvel.SceneConfig->CanUseSkill)) return true;
  if (!skill.IsActive) return false;
  Log::Info("<color=yellow>Cannot</color> use this <color=red>place</color>!!!");
  return refuse(skill, {"Can't do it here!", "ไม่สามารถทำได้ที่จุดนี้"}, "", false);
}

Vec3 spawnPoint(const SkillData& skill, const PlayerCharacter& player) {
  const Vec2 feet = player.object().Position().xy();
  const float ahead = -Caster::Facing() * skill.SpawnOffset.x;
  const Vec2 point = skill.AtPlayerPosition ? feet : Quorvel.FindGround(feet).value_or(feet);
  if (skill.ChildToGround) return GroundBeside(point, ahead) + Vec3(0, skill.SpawnOffset.y);
  const bool fits = !Quorvel.IsBeyondTheEnd(feet, feet + Vec2(ahead, 0));
  return {point.x + (fits ? ahead : -ahead), point.y + skill.SpawnOffset.y};
}
}  // namespace

bool SkillManager::UseSkill(const std::string& key) {
  Log::Info("Using Skill <color=yellow>", key, "</color>");
  const std::shared_ptr<SkillData> skill = GetSkillData(key);
  const Ref<PlayerCharacter> player = Quorvel.Player();
  if (!skill || !player || !player->Inventory || !allowsStance(*skill, *player)) return false;
  if (skill->CanPress) player->GetUp();  // the others go off by themselves
  if (const Ref<CaptainSkill5> aim = key == "CAPTAIN_5" ? ::Find::First<CaptainSkill5>() : nullptr) return swing(*aim);
  if (key == "PREDATOR4") setOffCharges();
  if (isInUse(*skill)) return pressAgain(*skill);
  if (!allowsEquipment(*skill, *player->Inventory) || !allowsRoof(*skill)) return false;
  if (!allowsWeapon(*skill, *player->Inventory)) return false;
  if (key == "S_CORPEXPLODE")
    for (const char* summons : {"S_REBORN", "S_SUMMON"}) Caster::RemoveIcon(summons);
  if (!allowsSpot(*skill, *player)) return false;
  const bool canPay = IsCanPaySkill(key);
  if (!allowsScene(*skill) || !canPay) return false;

  if (skill->SkillObj) spawn(skill, *player);
  if (skill->SkillObj && skill->ShowIcon) Caster::ShowIcon(key);
  if (skill->StartCooldown)
    PaySkill(key);
  else
    LatestUsed.push_back(key);
  return true;
}

bool SkillManager::swing(CaptainSkill5& aim) {
  if (!aim.SkillActive()) return false;
  PayLatestSkillUsed();
  return true;
}

void SkillManager::setOffCharges() {
  Caster::MarkReady("PREDATOR4", true);
  for (const Ref<HunterRemote>& charge : ::Find::All<HunterRemote>()) charge->object().SendUpward("ActiveSkill");
  Log::Info("Explosion!");
  PayLatestSkillUsed();
}

void SkillManager::spawn(const std::shared_ptr<SkillData>& skill, PlayerCharacter& player) {
  const SkilledValuesData* values = skill->GetSkillValues();
  const Ref<Object> made = Object::Copy(skill->SkillObj, spawnPoint(*skill, player));
  const Ref<SkillBase> base = made ? made->Get<SkillBase>() : nullptr;
  if (!base) return;
  player.DoSkill(base->Pose);
  if (values) base->ApplyValues(*values);
  if (base->SkillKey.empty()) base->SkillKey = skill->Skill->ItemKey;
  base->TimeTmp = static_cast<float>(Clock::Now());
  base->Team = player.Team;
  base->Collector = player.Inventory->GetSkillCollector(skill->Skill->ItemKey);
  if (values && values->FlipValue > 0)
    Mirror(*made, Caster::Facing());
  else
    Log::Info("<color=red>Not</color> <color=yellow>Flip!</color>");

  if (skill->IsBuff) {
    made->SetParentLocally(player.object());
    made->SetLocalPosition({});
    made->SetLocalRotation(0);
    player.Inventory->Buff.push_back({skill, base->Values()});
  } else if (skill->ChildToGround) {
    made->SetParent(Quorvel.GetGroundObject(player.object().Position().xy(), 5));
  }
}

void SkillManager::ActtvatedUseSkill(const std::string& skillKey, bool ready, Ref<CharacterInventory> iventory) {
  if (!iventory) return;
  const std::shared_ptr<SkillData> skill = GetSkillData(skillKey);
  const Ref<SkillBase> base = skill && skill->SkillObj ? skill->SkillObj->Get<SkillBase>() : nullptr;
  for (const ItemStack& stack : iventory->Items) {
    if (!stack || !stack->Item || stack->Item->ItemKey != skillKey) continue;
    if (base) base->Collector = stack;
    stack->ActiveAlpha = 1;
    stack->ReadyToActive = ready;
  }
}

void SkillManager::CancelSkills(const std::string& key) {
  const Ref<PlayerCharacter> player = Quorvel.Player();
  if (!player || !player->Inventory) return;
  if (const ItemStack stack = player->Inventory->GetSkillCollector(key)) stack->ReadyToActive = false;
  if (const Ref<CaptainSkill5> aim = ::Find::First<CaptainSkill5>()) aim->Cancel();
}
