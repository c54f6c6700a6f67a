#include "skills/jobs/chef/food_cart.h"

#include "characters/body/layers.h"
#include "characters/player/player_character.h"
#include "core/ext/effects.h"
#include "core/quorvel.h"
#include "engine/base/chance.h"
#include "engine/objects/find.h"
#include "engine/physics/body.h"
#include "engine/physics/collider.h"
#include "npcs/character/npc_character.h"
#include "skills/objects/caster.h"
#include "skills/objects/skill_steps.h"

DESCRIBE(CartSkill, WheeledSkill) {
  FIELDS(TargetTags, HoldDistance, BreakPower, CanSellItem)
  METHODS(PlayerPush)
}
DESCRIBE(PusherCart, Component) { FIELDS(Cart, Power) }

void CartSkill::enabled() {
  for (const Ref<SkillBase>& other : Find::All<SkillBase>())
    if (other != this && !SkillName.empty() && other->SkillName == SkillName) other->object().Destroy();
}

void CartSkill::started() {
  WheeledSkill::started();
  NpcAround = Find::All<NPCCharacter>();
}

void CartSkill::frame() {
  WheeledSkill::frame();
  if (Quorvel.TimeScale < 1 || !Caster::Carrier()) return;
  if (HoldDistance != 0) followPlayer();
  if (CanSellItem && CountTo(timeDelay, 1.5f, GameFrameTime())) sell();
}

void CartSkill::followPlayer() {
  const Vec3 way = Caster::Carrier()->Position() - object().Position();
  riged->Push(way.xy());
  if (way.Length() <= HoldDistance) riged->SetVelocity(riged->Velocity() * BreakPower);
}

void CartSkill::sell() {
  const auto customers = static_cast<int>(std::ranges::count_if(
      NpcAround, [](const Ref<NPCCharacter>& npc) { return npc && !npc->IsPlayerTeam && npc->Team != kEnemyTeam; }));
  if (customers == 0 || Distance(Caster::Carrier()->Position(), object().Position()) > 3) return;
  const float price = Values().SkilledPointPlus;
  const int money = std::max(1, customers * Numbers::ToInt(Chance::Real(std::trunc(price / 2), price)));
  Caster::Earn(money);
  PopWord(Str("+", money), object().Position() + Vec3(0, 2), Colors::Yellow, 5);
}

void CartSkill::PlayerPush(Vec2 power) {
  if (riged) riged->Push(power);
}

void CartSkill::touchBegan(const Touch& touch) {
  const Ref<Object> other = touch.OtherObject;
  if (!touch.IsTrigger || !HasTagOf(other, TargetTags) || other->Layer() == kUnseenByRays || Quorvel.TimeScale <= 0)
    return;
  if (!riged || !other->Get<DamageManager>() || other->HasTag("Player")) return;
  PlaySoundFX();
  StrikeDirectly(other, Caster::Hit(std::trunc((riged->Velocity().Length() / 10 + 1) * Values().SkilledDamage)));
  bounceBack();
}

void CartSkill::bounceBack() {
  const Vec2 back(riged->Velocity().x > 0 ? -10.0f : 10.0f, 10);
  riged->SetVelocity(riged->Velocity() / 5);
  for (const Ref<Body>& wheel : WheelRigs) {
    wheel->SetVelocity(wheel->Velocity() / 5);
    wheel->Push(back);
  }
}

void CartSkill::disabled() { Quorvel.WarpingVFX(object()); }

void PusherCart::touchBegan(const Touch& touch) { push(touch, Quorvel.Player() ? Quorvel.Player()->ActualSpeed : 1); }

void PusherCart::touching(const Touch& touch) {
  if (push(touch, 1)) Log::Info("Push by ", touch.OtherObject->Name());
}

bool PusherCart::push(const Touch& touch, float strength) {
  if (!Cart || !touch.OtherObject || !touch.OtherObject->HasTag("Player") || Quorvel.TimeScale <= 0) return false;
  Cart->PlayerPush(Vec2(Power.x * Cart->object().Scale().x, Power.y) * strength);
  return true;
}
