#include "characters/body/layers.h"
#include "characters/damage/damage_object.h"
#include "characters/player/player_character.h"
#include "core/ext/debug_gui.h"
#include "core/ext/effects.h"
#include "core/ext/ext.h"
#include "core/quorvel.h"
#include "engine/base/chance.h"
#include "engine/physics/body.h"
#include "engine/physics/physics.h"
#include "engine/time/clock.h"
#include "hud/feedback/emotion_manager.h"
#include "hud/player_hud.h"
#include "items/definitions/item_data.h"
#include "items/inventory/character_inventory.h"
#include "items/pickups/item_drop.h"

// What characters do to others: swings, throws, the answer to a hit; and picking up.

void CharacterSystem::openMouth() {
  if (!Month) return;
  Month->Show();
  monthShowCount_ = Chance::Real(0, 20);
}

void CharacterSystem::Attack() {
  if (!IsAlive || IsStuned || IsPicking) return;
  unAttackTmp_ = 0.2f;
  IsAttacking = true;
  openMouth();
}

void CharacterSystem::UnAttack() {
  IsAttacking = false;
  if (unAttackTmp_ > 0)
    unAttackTmp_ -= Clock::FrameTime();
  else if (flipAfterAttackDelay > 0)
    flipAfterAttackDelay -= Clock::FrameTime();
}

void CharacterSystem::SetTimeAttackDelay() {
  auto now = static_cast<float>(Clock::Now());
  if (now > TimeAttackDelay) AttackDelayRate = now - TimeAttackDelay;
  TimeAttackDelay = now;
}

float CharacterSystem::criticalMult() const {
  if (!Inventory) return BaseCriticalMult;
  float skills = Inventory->SkilledValue.SkilledCriticalDamage + Inventory->SkilledBuffTmpValue.SkilledCriticalDamage;
  return skills > 0 ? skills : BaseCriticalMult;
}

// --- a swing

bool CharacterSystem::MeleeAttack(int minpriority) {
  showSwing();
  SetTimeAttackDelay();
  openMouth();
  ItemStack held = Inventory ? Inventory->GetPrimaryEquipCollector() : nullptr;
  UnArm = !held || !held->Item;
  if (!UnArm) PlayOneOf(AttackSound, object().Position(), 1, IsPlayer ? 0 : 1);

  float ahead = MeleeSize.x * 0.5f * (object().Scale().x > 0 ? -1.0f : 1.0f);
  if (splash(ahead)) return false;

  Ref<PlayerCharacter> player = Quorvel.Player();
  bool last = false, landed = false, onlyOwnTeam = true;
  for (const Ref<Object>& target : reached(ahead)) {
    if (!canStrike(*target)) continue;
    DamagePackage hit = rollHit(minpriority);
    if (Ref<DamageManager> struck = target->Get<DamageManager>()) {
      onlyOwnTeam = onlyOwnTeam && player && struck->Team == player->Team;
      hit.IsMissing = struck->IsEvasion(this);
    }
    delayAttack_ = 0;
    last = ApplyAttack(hit, target);
    landed = landed || last;
  }
  if (landed && !onlyOwnTeam) Status.UseEnergy(DmM ? DmM->EnergyUse : 1);
  return last;
}

void CharacterSystem::showSwing() {
  if (!AttackEffect) return;
  Vec3 scale = object().Scale();
  Vec3 from = AttackEffectPosition ? AttackEffectPosition->Position() : object().Position();
  Ref<Object> effect = SpawnEffect(
      AttackEffect, from + Vec3(scale.x * AtkEffectOffset.x, AtkEffectOffset.y, AtkEffectOffset.z), AtkEffectLifeTime);
  if (effect) effect->SetScale(Vec3(scale.x * FxFlip, scale.y, scale.z) * ScaleMult);
}

// At the festival a swing throws water instead of hurting.
bool CharacterSystem::splash(float ahead) {
  if (!IsSongKran || !SongKranEffect) return false;
  Vec3 place = object().Position();
  PlayOneOf(SongKranSound, place);
  if (Ref<Object> water = SpawnEffect(SongKranEffect, place + Vec3(ahead * 1.3f, 0.5f), 3))
    water->SetScale({object().Scale().x > 0 ? -1.0f : 1.0f, 1, 1});
  Vec2 above = place.xy() + Vec2(ahead * 3, 1);
  if (Ref<Object> wet = SpawnEffect(WateringWetFloor, Facade::GetGroundTouch(above), 3))
    wet->SetUp(Facade::GetGroundTouchNormal(above));
  return true;
}

// Everything the swing touches, each thing once. A vehicle's parts stand for the player who rides it.
std::vector<Ref<Object>> CharacterSystem::reached(float ahead) const {
  Vec2 center = object().Position().xy() + Vec2(ahead, 0);
  float radius = std::abs(ahead);
  if (Ref<Object> ride = object().Parent()) {
    center = ride->Position().xy() + Vec2(ride->Scale().x * -1.5f, 0.7f);
    radius += 1.5f;
  }
  if (Quorvel.ShowDebugObj) DebugGUI::DrawCircle(center, Colors::Red, 0.05f, radius, 24, 1);
  Ref<PlayerCharacter> player = Quorvel.Player();
  Ref<Object> playersRide = player ? player->object().Parent() : nullptr;

  std::vector<Ref<Object>> targets;
  for (const Ref<Collider>& collider : Physics::InCircle(center, radius)) {
    Ref<Object> target = collider->object();
    if (target == &object()) continue;
    if (IsPlayer) target->SendUpward("Push", object().Position());
    if (playersRide && (target == playersRide || target->Parent() == playersRide)) target = player->object();
    if (target != &object() && !Ext::Has(targets, target)) targets.push_back(target);
  }
  return targets;
}

bool CharacterSystem::canStrike(const Object& target) const {
  static const std::vector<std::string> spared{"Blocker",      "MyPlant", "Build", "Terrain",  "Item",
                                               "Interactable", "NPC",     "Dead",  "Untagged", "ArrowsSticker"};
  const std::string& tag = target.Tag();
  if (!IsPlayerTeam) return tag == "Player" || tag == "FollowNPC";
  if (tag == "Player" || tag.empty() || (tag == "Canhit" && !IsPlayer)) return false;
  return !Ext::Has(spared, tag);
}

DamagePackage CharacterSystem::rollHit(int minpriority) {
  DamagePackage hit;
  hit.CanLifeSteal = true;
  hit.PureDamage = PureDamage;
  hit.Infected = DamageInfected;
  hit.ByNPC = !IsPlayer;
  hit.FromPlayer = IsPlayer;
  hit.Team = Team;
  hit.Attacker = this;
  hit.Damage = std::ceil(std::trunc(Chance::Real(std::trunc(Damage * 0.5f), Damage)) + DamageAdditive);
  hit.DamagePercent = DamagePercent;
  hit.MinimumDamage = MinimumDamage;
  hit.MinimumPriority = minpriority;
  Ref<ItemData> carried = Inventory ? Inventory->GetCarryItem() : nullptr;
  hit.Type = carried ? carried->Mod.DamageType : DamagesType::Hand;

  if (Inventory && Status.GetCritical()) {
    hit.CriticalDamage = criticalMult();
    hit.LevelDamage = 1;
    hit.Damage *= hit.CriticalDamage;
    hit.Force = {object().Scale().x >= 0 ? -Status.AttackForce : Status.AttackForce, 1, 0};
  }
  if (Status.GetCritical()) {
    hit.LevelDamage = 1;
    hit.Damage *= BaseCriticalMult;
  }
  return hit;
}

bool CharacterSystem::ApplyAttack(DamagePackage& dp, Ref<Object> target) {
  if (!target || target->HasTag("Blocker")) return false;
  if (target != oldTarget_) {
    oldTarget_ = target;
    DmM = target->Get<DamageManager>();
  }
  if (DmM) {
    if (!Covers(DmM->DestroyType, dp.Type)) return false;
    TargetHitted = DmM;
  }
  if (target != &object()) {
    Ref<CharacterInventory> shield = target->HasTag("Player") ? target->Get<CharacterInventory>() : nullptr;
    if (shield && shield->IsBlocking()) {
      shield->Blocking();
      return false;
    }
    dp.CriticalDamage = BaseCriticalMult;
    if (Inventory) {
      if (float skill = Inventory->SkilledValue.SkilledCriticalDamage; skill > 0) dp.CriticalDamage = skill;
      if (float buff = Inventory->SkilledBuffTmpValue.SkilledCriticalDamage; buff > 0) dp.CriticalDamage = buff;
    }
    if (DmM && dp.IsMissing) {
      Log::Info("ApplyAttack <color=red>Missed</color>");
      PopWord("Miss", target->Position() + Vec3(0, 2), DmM->Team == kEnemyTeam ? Colors::Red : Colors::White, 6);
    } else if (DmM) {
      bool otherTeam = DmM->Team != Team;  // asked first: the hit may be its end
      target->Send("ApplyDamage", Argument::Record(dp));
      if (otherTeam && target->Layer() != kSilentLayer) PlayOneOf(DamagedSound, object().Position(), 2, 0);
    }
  }
  ResetWW();
  return true;
}

// --- the answer to a hit

void CharacterSystem::OnHit(DamagePackage& dm) {
  if (IsPlayer && Quorvel.HUD && HealthPoint <= HealthPointMax * 0.5f) Quorvel.HUD->Hitting();
  if (dm.Attacker) dm.Attacker->TimePreventFlip = 3;
  if (!Inventory) return;
  if (dm.Infected > 0) Status.Infected += std::clamp(dm.Infected + Inventory->InfectedPreventFromItem, 0.0f, 20.0f);
  if (dm.Attacker && dm.Attacker->AttackType != DoActionType::Throw) hitBack(dm);
}

// Thorns: skills, worn things and buffs give some of a blow back to whoever came near enough.
void CharacterSystem::hitBack(const DamagePackage& dm) {
  const SkilledValuesData &skills = Inventory->SkilledValue, &buffs = Inventory->SkilledBuffTmpValue;
  Ref<CharacterSystem> attacker = dm.Attacker;
  counter(skills.SkilledDamageBack, attacker);
  counter(dm.Damage * skills.SkilledDamageBackPercent, attacker);
  counter(dm.Damage * Inventory->DamageBackFromItem, attacker);
  if (Inventory->NockBackFromItem > 0 && attacker->riggidBody) {
    float push = Inventory->NockBackFromItem * PushBackPower;
    attacker->riggidBody->Push({attacker->object().Scale().x > 0 ? push : -push, 0});
  }
  counter(buffs.SkilledDamageBack, attacker);
  counter(attacker->Damage * buffs.SkilledDamageBackPercent, attacker);
}

void CharacterSystem::counter(float amount, const Ref<CharacterSystem>& attacker) {
  if (amount <= 0) return;
  DamagePackage back;
  back.Damage = std::max(std::trunc(amount), 1.0f);
  back.PureDamage = true;
  back.Attacker = this;
  back.ActionAfterHit = false;  // so that nothing answers the answer
  attacker->ApplyDamage(back);
  if (Quorvel.emotion)
    Quorvel.emotion->SpawnDamageText(Str(std::max(std::trunc(amount), 1.0f)), attacker->object().Position(), object(),
                                     Colors::White, Colors::Red, BloodType, false);
}

void CharacterSystem::OnDead() {
  Status.Infected = 0;
  Status.Energy = 1;
  Status.Food = 1;
}

// --- picking up and throwing

// The farthest thing within reach first: what lies at one's feet comes by itself.
bool CharacterSystem::Pickup() {
  Vec3 place = object().Position();
  Ref<ItemDrop> farthest;
  float most = -1;
  for (const Ref<Collider>& collider : Physics::InBox(place.xy(), {5, 5})) {
    Ref<ItemDrop> drop = collider->Get<ItemDrop>();
    float distance = drop ? Distance(place, drop->object().Root()->Position()) : -1;
    if (distance <= most) continue;
    farthest = drop;
    most = distance;
  }
  if (farthest) farthest->Select(object());
  return bool(farthest);
}

void CharacterSystem::ThrowObject(Projectile& projectile) {
  Object& thrower = carrier();
  float side = thrower.Scale().x;
  PlayOneOf(AttackSound, thrower.Position(), 1, 0);
  Vec3 hand = (ProjectileSpawner ? ProjectileSpawner->Position() : thrower.Position()) + projectile.Offset;

  if (!projectile.Target) {
    Ref<Object> thrown = SpawnEffect(projectile.ProjectileObject, hand);
    if (!thrown) return;
    if (Ref<BoxCollider> box = thrown->Get<BoxCollider>()) box->SetEnabled(false);
    if (Ref<Body> body = thrown->Get<Body>()) body->Push({projectile.Force * -side, 0});
    return;
  }

  Vec3 target = projectile.Target->object().Position();
  if (!Facade::IsInFront(thrower.Scale(), thrower.Position(), target)) return;
  Ref<Object> thrown = SpawnEffect(projectile.ProjectileObject, hand);
  if (!thrown) return;
  if (!IsPlayer && !IsPlayerTeam) thrown->SetLayer(kCreatureProjectileLayer);
  if (Ref<DamageObject> arrow = thrown->Get<DamageObject>()) {
    arrow->TargetTags = TargetTags;
    arrow->Dir = {side, 0, 0};
    arrow->Damage = projectile.Damage;
    arrow->Prenetrade = projectile.Prenetrade;
    arrow->Owner = projectile.Owner;
  }
  const Ref<Object> ride = projectile.Target->Ride();
  Vec3 aim = ride ? ride->Position() : target + projectile.Target->OffsetCharacter;
  aim.y += Chance::Real(-10, 10) / AccuracyDevided;
  if (Quorvel.ShowDebugObj) {
    DebugGUI::DrawLine(thrown->Position(), aim, Colors::Red, 0.05f, 1);
    DebugGUI::DrawPoint(aim, Colors::Yellow, 1);
  }
  Vec2 way = (aim - thrown->Position()).xy().Normalized();
  if (way != Vec2()) thrown->SetUp(way);
  if (Ref<Body> body = thrown->Get<Body>()) body->Push(way * projectile.Force);
}
