#include "characters/damage/damage_object.h"

#include "characters/body/layers.h"
#include "characters/body/targets.h"
#include "characters/player/player_character.h"
#include "core/ext/debug_gui.h"
#include "core/ext/effects.h"
#include "core/ext/ext.h"
#include "core/quorvel.h"
#include "engine/base/chance.h"
#include "engine/base/log.h"
#include "engine/physics/body.h"
#include "engine/physics/physics.h"
#include "items/inventory/character_inventory.h"

DESCRIBE(DamageObject, Component) {
  FIELDS(Damage, Owner, TargetTags, TargetTag, Dir, Prenetrade, DistanceAction, CanStick, DestroyAfterHit, IsArrow,
         TimeRemove, BreakEffect, BreakDuration, HitSounds, Normal, Hitted, TrailFX, RayChecker, RayCount,
         RandomDirSize, ItemPick)
  METHODS(Sticking)
}

namespace {
constexpr float kRayLength = 10000, kPickRange = 3;

bool isGround(const Object& object) { return object.Layer() == kGroundLayer; }

void popMiss(Vec3 place, bool red) { PopWord("Miss", place + Vec3(0, 2), red ? Colors::Red : Colors::White, 6); }

// The player's bag, when the player is near enough to reach down.
Ref<CharacterInventory> bagNear(const Object& thing) {
  Ref<PlayerCharacter> player = Quorvel.Player();
  bool near = player && Distance(player->object().Position(), thing.Position()) <= kPickRange;
  return near ? player->Inventory : nullptr;
}
}  // namespace

void DamageObject::enabled() {
  AlreadyHitted = hittedSticked = false;
  HasDamage = true;
  Collider = Get<::Collider>();
  startPosition = object().Position();
  lastPosition.reset();
}

void DamageObject::started() { rigidBody2D = Get<Body>(); }

// It points where it flies. Once it rests it does nothing any more.
void DamageObject::physicsStep() {
  if (hittedSticked) return;
  Vec3 place = object().Position();
  Vec2 way = lastPosition ? (place - *lastPosition).xy().Normalized() : Vec2(0, 1);
  resting_ = way == Vec2();
  if (resting_ && Collider) {
    Collider->SetEnabled(false);
    SetEnabled(false);
    return;
  }
  if (lastPosition && !resting_) object().SetUp(way);
  lastPosition = place;
  if (rigidBody2D) rigidBody2D->SetSimulated(true);
}

void DamageObject::lateFrame() {
  if (Distance(startPosition, object().Position()) > DistanceAction) object().Destroy();
  if (pickedUp()) return;
  bool held = bool(object().Parent());
  if (AlreadyHitted && !held && IsArrow) object().Destroy();
  if (held || AlreadyHitted || hittedSticked) Show(TrailFX, false);
  if (RayChecker) strikeAlongRays();
  showLook(resting_ || held || (rigidBody2D && rigidBody2D->Velocity() == Vec2()));
}

bool DamageObject::pickedUp() {
  if (!ItemPick || !AlreadyHitted || IsCompanions()) return false;
  Ref<CharacterInventory> bag = bagNear(object());
  if (!bag || !bag->IsFreeSpace(ItemPick, 1)) return false;
  bag->AddItemByItemData(ItemPick, 1);
  object().Destroy();
  return true;
}

// Companions never run out, so what they shoot would be arrows for nothing.
bool DamageObject::IsCompanions() const {
  const Ref<PlayerCharacter> player = Quorvel.Player();
  return player && Damage && Damage->Attacker && Damage->Attacker != player && Damage->Attacker->Team == player->Team;
}

void DamageObject::showLook(bool resting) {
  if (!Normal || !Hitted) return;
  Normal->Show(!resting);
  Hitted->Show(resting);
}

// --- touching

void DamageObject::touchBegan(const Touch& touch) {
  Ref<Object> other = touch.OtherObject;
  if (!other || !Damage || other == Owner) return;
  Ref<PlayerCharacter> player = Quorvel.Player();
  bool ground = isGround(*other);
  if (!ground && Damage->IsMissing && (other->HasTag("Player") || other->HasTag("Enemy"))) {
    if (Quorvel.HasFX) Log::Info("Damage <color=yellow>Collision</color> was Missed!");
    popMiss(object().Position(), Damage->Team != kEnemyTeam);
    return;
  }
  if (blocked(other)) return;
  if (ground) {
    breakUp();
    if (!IsArrow) {
      object().Destroy();
    } else if (rigidBody2D) {
      rigidBody2D->SetVelocity({});
      rigidBody2D->SetKind(BodyKind::Static);
    }
  }
  if (other->HasTag("Player") && Damage->Attacker != player && !IsArrow && !IsCompanions())
    object().Destroy(TimeRemove);
  if (Damage->Attacker && !other->HasTag("NPC") && other->Tag() != Damage->Attacker->object().Tag() && !AlreadyHitted)
    hit(other);
  if (ground && DestroyAfterHit) object().Destroy(TimeRemove);
}

// A raised shield sends it tumbling; it hurts nobody after that.
bool DamageObject::blocked(const Ref<Object>& other) {
  if (!HasDamage) return false;
  Ref<CharacterInventory> shield = other->GetBelow<CharacterInventory>();
  if (!shield || !shield->character || shield->character == Damage->Attacker || !shield->IsBlocking()) return false;
  if (rigidBody2D) {
    rigidBody2D->SetVelocity({});
    rigidBody2D->Push({Chance::Real(-20, 20), Chance::Real(-20, 20)}, object().Position().xy());
    rigidBody2D->AddTorque(static_cast<float>(Chance::Whole(-360, 361)));
    rigidBody2D->SetGravityScale(1);
  }
  HasDamage = false;
  shield->Blocking();
  Log::Info("<color=yellow>Blocked!</color>");
  return true;
}

// --- striking

void DamageObject::hit(const Ref<Object>& target) {
  if (!Ext::Has(TargetTags, target->Tag())) return;
  Show(TrailFX, false);
  Damage->CanLifeSteal = Damage->CanLifeSteal || (Damage->Attacker && Damage->Attacker == Quorvel.Player());
  AlreadyHitted = true;

  static const std::vector<std::string> spared{"Interactable", "NPC", "Plant", "MyPlant"};
  Ref<DamageManager> victim = target->GetBelow<DamageManager>();
  if (victim && Damage->Attacker && HasDamage) {
    bool hurts = victim->DestroyType == DamagesType::Any || victim->DestroyType == Damage->Type;
    if (!Ext::Has(spared, target->Tag()) && victim->Team != Damage->Attacker->Team && hurts)
      return wound(target, *victim);
    Log::Info("<color=red>No Damage Tag</color> : ", target->Tag());
  }
  if (isGround(*target)) {
    stick(target);
    breakUp();
    object().Destroy(IsArrow ? 5.0f : 0.0f);
  }
  if (DestroyAfterHit) object().Destroy(TimeRemove);
}

void DamageObject::wound(const Ref<Object>& target, DamageManager& victim) {
  breakUp();
  if (rigidBody2D) rigidBody2D->SetSimulated(false);
  if (!victim.ArrowCanStick) object().Destroy();
  victim.ArrowHitted.push_back(object());

  bool lethal = victim.HealthPoint <= Damage->Damage && !victim.Immortal;
  if (lethal) victim.Arrow = object();
  bool sticks = victim.ArrowCanStick;
  for (const Ref<DamageManager>& hurt : target->GetAllBelow<DamageManager>()) {
    DamagePackage own = *Damage;  // what one victim makes of the hit is no matter of the next
    if (hurt) hurt->ApplyDamage(own);
  }
  bool fliesOn = RayChecker && hitcount + 1 < Prenetrade;
  if (!lethal && !fliesOn) {
    if (sticks) stick(target);
    if (!CanStick) object().Destroy();
  }
  if (DestroyAfterHit) object().Destroy(TimeRemove);
}

void DamageObject::stick(const Ref<Object>& target) {
  hittedSticked = AlreadyHitted = true;
  HasDamage = false;
  if (!CanStick || !target) return;
  if (rigidBody2D) rigidBody2D->SetSimulated(false);
  Ref<Object> holder = target;
  for (const Ref<Object>& child : target->Children())
    if (child->HasTag("ArrowsSticker")) {
      holder = child;
      break;
    }
  object().SetParent(holder);
}

void DamageObject::Sticking(Ref<Object> transform) { object().SetParent(transform); }

void DamageObject::breakUp() {
  SpawnEffect(BreakEffect, object().Position(), BreakDuration);
  PlayOneOf(HitSounds, object().Position());
}

// --- what flies too fast to touch

std::optional<Vec3> DamageObject::aim() const {
  const Ref<Object> nearest = Targets::Tagged({TargetTag}).InFrontOf(*Owner).Nearest(object().Position());
  return nearest ? std::optional(nearest->Position()) : std::nullopt;
}

void DamageObject::strikeAlongRays() {
  if (!Owner || !Damage || !HasDamage) return;
  std::optional<Vec3> target = aim();
  hitcount = 0;
  if (Damage->IsMissing) {
    if (target && Quorvel.HasFX) Log::Info("Damage Ray miss!");
    if (target) popMiss(*target, Damage->FromPlayer);
    HasDamage = false;
  }
  Vec2 from = object().Position().xy();
  Vec2 way = target ? target->xy() - from : Vec2(-Dir.x, 0);
  for (int i = 0; i < RayCount && !Damage->IsMissing; ++i) {
    Vec2 ray = i == 0 ? way : way + Vec2(0, RandomDirSize * static_cast<float>(Chance::Whole(-100, 100)));
    if (Quorvel.ShowDebugObj) DebugGUI::DrawDirection(from, ray, kRayLength, Colors::Red, 0.03f, 1);
    for (const RayHit& met : Physics::RayAll(from, ray, kRayLength)) {
      Ref<Object> other = met.HitObject;
      if (hitcount >= Prenetrade) break;
      if (!other || other->Layer() == kUnseenByRays || other == Owner || !Ext::Has(TargetTags, other->Tag())) continue;
      if (!Facade::IsInFront(Owner->Scale(), Owner->Position(), other->Position())) continue;
      hit(other);
      ++hitcount;
    }
  }
  if (hitcount > 0) HasDamage = false;
  if (DestroyAfterHit) object().Destroy(TimeRemove);
}
