#include "world/props/breakables.h"

#include "characters/body/character_system.h"
#include "core/clock/timers.h"
#include "core/ext/effects.h"
#include "core/ext/record.h"
#include "core/quorvel.h"
#include "engine/base/chance.h"
#include "engine/base/numbers.h"
#include "engine/base/texts.h"
#include "engine/drawing/sprite.h"
#include "engine/physics/body.h"
#include "engine/physics/collider.h"
#include "engine/time/clock.h"
#include "items/item_manager.h"
#include "world/resources/resource_object.h"

DESCRIBE(BreakableObject, DamageManager) {
  FIELDS(ItemDrops, HitEffect, PopForce, ItemLifeTime, DeadObject, Rig, ForceHit)
  METHODS(OnDead, DropItem)
}
DESCRIBE(ObjectSeal, DamageManager) {
  FIELDS(PermanentDestory, RebornTime, MoveScale, Part, Collision, ReduceSpeed, AnimationTouched, EXPGive, JobEXPGive,
         EXPGivePercent, JobEXPGivePercent, SoundHit)
  METHODS(Visible, TouchedMoveing, OnDead, ApplyData, PrepareData)
}

// --- the crate

void BreakableObject::started() {
  Rig = Get<Body>();
  Team = 4;
  HasFaceBlood = false;
}

void BreakableObject::OnHit(DamagePackage& dm) {
  if (!Rig) return;
  const Object& from = dm.Attacker ? dm.Attacker->object() : object();
  Rig->Push({Chance::Real(-ForceHit, ForceHit), Chance::Real(0, ForceHit)}, from.Position().xy());
}

void BreakableObject::OnDead() {
  SpawnEffect(DeadObject, object().Position() + Vec3{0, 1}, 5);
  DropItem();
}

void BreakableObject::DropItem() {
  if (!Quorvel.itemManager) return;
  for (const ::DropItem& row : ItemDrops) {
    if (!row.Item || !row.Passes()) continue;
    for (int left = row.Count(); left > 0; --left)
      Quorvel.itemManager->DropItem(row.Item, 1, object().Position() + Vec3{0, 1}, true, true, ItemLifeTime, "",
                                    {Chance::Real(-PopForce.x, PopForce.x), Chance::Real(0, PopForce.y)}, false, false);
  }
}

// --- the thicket

void ObjectSeal::created() {
  if (Part.empty()) Part = object().GetAllBelow<Sprite>();
  if (!Collision) Collision = object().GetBelow<BoxCollider>();
  DamageManager::created();
}

void ObjectSeal::started() {
  if (!AnimationTouched) return;
  for (const Ref<Sprite>& part : Part)
    if (part) rest_.push_back({part->object(), part->object().Scale(), part->object().LocalRotation()});
}

void ObjectSeal::touching(const Touch& touch) {
  const Ref<CharacterSystem> walker = touch.OtherObject->Get<CharacterSystem>();
  if (Quorvel.IsGod || Quorvel.IsTraveller || !walker) return;
  if (quietFor_ <= 0) {
    PlayOneOf(SoundHit, object().Position());
    quietFor_ = 1;
  }
  if (!walker->IsPlayer) return;
  TouchedMoveing();
  touch.OtherObject->SendUpward("SlowPassed", ReduceSpeed);
}

void ObjectSeal::TouchedMoveing() {
  const auto angle = static_cast<float>(std::sin(Clock::Now() * 10));
  for (const Pose& pose : rest_) {
    if (!pose.part) continue;
    pose.part->SetScale(pose.part->Scale() + Vec3{0, MoveScale * angle});
    pose.part->SetLocalRotation(pose.part->LocalRotation() + angle * 2);
  }
}

void ObjectSeal::frame() {
  constexpr float kBack = 0.1f;
  for (const Pose& pose : rest_) {
    if (!pose.part) continue;
    pose.part->SetScale(Lerp(pose.part->Scale(), pose.scale, kBack));
    pose.part->SetLocalRotation(LerpAngle(pose.part->LocalRotation(), pose.turn, kBack));
  }
  if (quietFor_ > 0) quietFor_ -= Clock::FrameTime();
  DamageManager::frame();
}

void ObjectSeal::OnDead() { GiveExperience(LastHit, EXPGive, JobEXPGive, EXPGivePercent, JobEXPGivePercent); }

void ObjectSeal::Dead(bool copytransfrom) {
  Visible(false);
  timeTmp = GameNow();
  DamageManager::Dead(copytransfrom);
}

void ObjectSeal::Visible(bool visible) {
  for (const Ref<Sprite>& part : Part)
    if (part) part->SetEnabled(visible);
  if (Collision) Collision->SetEnabled(visible);
}

// "0,5400": whether it stands, and when it was cut.
void ObjectSeal::PrepareData() { object().SendUpward("SaveData", Str(IsAlive ? "1," : "0,", timeTmp)); }

void ObjectSeal::ApplyData(const std::string& data) {
  const Record record(data);
  if (record.Size() < 2) return;
  if (record.Text(0) == "0") {
    IsAlive = false;
    HealthPoint = 0;
    Visible(false);
  }
  timeTmp = record.Time(1);
  const bool isGrown = static_cast<double>(timeTmp) + RebornTime <= static_cast<double>(GameNow());
  if (RebornTime <= 0 || PermanentDestory || !isGrown) return;
  Visible(true);
  ReSpawn(true);
}
