#include "skills/objects/buffs.h"

#include "characters/body/targets.h"
#include "characters/player/player_character.h"
#include "characters/player/player_input_controller.h"
#include "core/quorvel.h"
#include "engine/base/chance.h"
#include "engine/objects/find.h"
#include "items/definitions/item_data.h"
#include "items/inventory/character_inventory.h"
#include "skills/objects/caster.h"
#include "skills/objects/skill_steps.h"

DESCRIBE(TimedBuff, SkillBase) {}
DESCRIBE(FarmerYumBuff, TimedBuff) {}
DESCRIBE(HeardBuff, TimedBuff) {}
DESCRIBE(HunterDoubleBuff, HeardBuff) {}
DESCRIBE(StealthBuff, TimedBuff) {}
DESCRIBE(SkillBuffActive, HeardBuff) { FIELDS(ArmorAdd, BlockRateAdditive) }
DESCRIBE(SkillBuff, HeardBuff) { FIELDS(MeleeRanged, RangedDistance, RangedOfEffect, AutoAimTarget) }

void TimedBuff::started() {
  begin();
  Player = object().GetUpward<PlayerCharacter>();
}

void HeardBuff::started() {
  TimedBuff::started();
  PlaySoundFXAtPlayer();
}

void SkillBuffActive::started() {
  HeardBuff::started();
  if (!Player || !SkillValues) return;
  Player->Status.AddArmorSkilled(ArmorAdd, LifeTime);
  if (BlockRateAdditive != 0) Player->Status.AddBlockSkilled(BlockRateAdditive, LifeTime);
}

// --- fighting unasked

void SkillBuff::frame() {
  if (!liveOn() || !Player || !Player->IsAlive || Quorvel.TimeScale <= 0) return;
  halt();
  if (AutoAimTarget) chooseTarget();
  if (AutoAimTarget && targetSelected) {
    const float away = Distance(targetSelected->Position(), Player->object().Position());
    chase(away);
    if (!attack(away)) return;
  }
  if (const Ref<Object> ride = Player->object().Parent()) ride->SendUpward("Pop");
}

void SkillBuff::chooseTarget() {
  const Vec3 here = Player->object().Position();
  const auto isLevel = [&](const Object& enemy) { return std::abs(enemy.Position().y - here.y) < 5; };
  if (Ref<Object> found =
          Targets::Enemies().StillHostile().CloserThan(RangedOfEffect, here).Where(isLevel).Nearest(here))
    targetSelected = found;
}

void SkillBuff::chase(float away) {
  const Vec3 way = targetSelected->Position() - Player->object().Position();
  const int side = way.x > 0 ? 1 : -1;
  if (way.y > 2) Player->Jump();
  Player->Flip(side);
  walks_ = Player->Input && (melee || away > RangedDistance);
  if (walks_) Player->Input->SetAxis({static_cast<float>(side), 0});
}

// A direction stays in force until somebody gives another.
void SkillBuff::halt() {
  if (std::exchange(walks_, false) && Player && Player->Input) Player->Input->DirectlyControl({});
}

// False while it waits between two blows.
bool SkillBuff::attack(float away) {
  const bool closedTarget = away <= 2 || (!melee && away < RangedDistance);
  if (closedTarget) Log::Info("<color=red>Attacking</color>");
  if (attackTime > 0) {
    attackTime -= GameFrameTime();
    return false;
  }
  const ItemStack weapon = Player->Inventory->GetPrimaryEquipCollector();
  melee = !weapon || !weapon->Item || weapon->Item->Mod.DamageType != DamagesType::Projectile;
  if (!closedTarget || away >= (melee ? MeleeRanged : RangedDistance)) return true;
  Player->Attack();
  attackTime = Chance::Real(0, 0.1f);
  return true;
}

// --- hiding

void StealthBuff::started() {
  TimedBuff::started();
  Caster::Hide(true);
}

void StealthBuff::lateFrame() {
  isOver_ = isOver_ || !Player || !Player->IsWildWalked;
  Caster::ShowHiding();
}

// The other way to hide may have begun meanwhile.
void StealthBuff::disabled() {
  const auto hides = [](const Ref<StealthBuff>& other) { return !other->isOver_; };
  if (std::ranges::none_of(Find::All<StealthBuff>(), hides)) Caster::Hide(false);
}
