#include "characters/damage/damage_on_hit.h"

#include "characters/body/targets.h"
#include "characters/player/player_character.h"
#include "core/ext/ext.h"
#include "core/quorvel.h"
#include "engine/objects/find.h"
#include "engine/physics/collider.h"
#include "engine/time/clock.h"
#include "world/props/breakables.h"

DESCRIBE(DamageOnHit, Component) {
  FIELDS(OwnerCharacter, FromPlayer, TargetTags, OwnerOffset, DamageRanged, DamageDelay, Push, Breakable)
}
DESCRIBE(ImmutalOnStart, Component) { FIELDS(ImmutalDelay) }

void DamageOnHit::frame() {
  if (Quorvel.TimeScale <= 0) return;
  Vec3 center = object().Position() + OwnerOffset;
  for (const std::string& tag : TargetTags) {
    if (Clock::Now() - delayTmp < DamageDelay) return;
    const Ref<Object> nearest =
        Targets::Tagged({tag}).Within(DamageRanged, center).Nearest(center, Targets::OnTie::Last);
    if (nearest) damage(nearest);
  }
}

void DamageOnHit::touchBegan(const Touch& touch) {
  if (FromPlayer && Quorvel.Player()) OwnerCharacter = Quorvel.Player();
  if (OwnerCharacter) TargetTags = OwnerCharacter->TargetTags;
  Ref<Object> other = touch.OtherObject;
  if (!other) return;
  if (Ext::Has(TargetTags, other->Tag())) damage(other);
  if (!Breakable || !OwnerCharacter) return;
  if (const Ref<BreakableObject> thing = other->Get<BreakableObject>()) {
    DamagePackage hit;
    hit.Attacker = OwnerCharacter;
    hit.Damage = OwnerCharacter->Damage;
    thing->ApplyDamage(hit);
  }
}

void DamageOnHit::damage(const Ref<Object>& target) {
  if (!OwnerCharacter) {
    Log::Info("<color=red>Attackeris null</color>");
    return;
  }
  DamagePackage hit;
  hit.Attacker = OwnerCharacter;
  hit.Damage = OwnerCharacter->Damage;
  if (!pushed) hit.Force = {target->Position().x > object().Position().x ? Push.x : -Push.x, Push.y, 0};
  pushed = true;
  delayTmp = Clock::Now();
  target->SendUpward("ApplyDamage", Argument::Record(hit));
  if (target && Push != Vec2()) target->SendUpward("ApplyPush", 1);
}

void ImmutalOnStart::enabled() {
  damager = Get<DamageManager>();
  if (damager) damager->Immortal = true;
  timeTmp = Clock::Now();
  working = true;
}

void ImmutalOnStart::frame() {
  if (!working || Clock::Now() - timeTmp < ImmutalDelay) return;
  if (damager) damager->Immortal = false;
  working = false;
}
