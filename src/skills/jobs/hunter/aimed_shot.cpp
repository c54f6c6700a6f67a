#include "skills/jobs/hunter/aimed_shot.h"

#include "characters/body/targets.h"
#include "characters/player/player_character.h"
#include "core/ext/effects.h"
#include "core/quorvel.h"
#include "engine/base/chance.h"
#include "engine/drawing/particles.h"
#include "engine/drawing/shapes.h"
#include "engine/objects/find.h"
#include "engine/time/clock.h"
#include "items/definitions/item_data.h"
#include "items/inventory/character_inventory.h"
#include "items/inventory/players_belongings.h"
#include "npcs/character/npc_character.h"
#include "skills/objects/caster.h"
#include "skills/objects/skill_steps.h"
#include "skills/skill_manager.h"
#include "world/scene/side_scroll_camera.h"

DESCRIBE(HunterAssessinate, SkillBase) { FIELDS(Aimer, Tags, Icon, FX, Light) }
DESCRIBE(HunterAimToShoot, Component) {
  FIELDS(Circle, Speed, Icon, Line, Bullet, SFX, SkillIcon, Self, Length)
  METHODS(Shoot)
}
DESCRIBE(ZoomBullet, Component) { FIELDS(FX, Speed, HitFX, SFXSource) }

namespace {
const std::string kAimedShot = "PREDATOR8";

ItemStack heldWeapon() {
  const ItemStack weapon = Played::Inventory() ? Played::Inventory()->GetPrimaryEquipCollector() : nullptr;
  return weapon && weapon->Item ? weapon : nullptr;
}

bool isLoaded(const Picture& icon) {
  const bool loaded = heldWeapon() && heldWeapon()->Rounds() > 0;
  if (!loaded) Notice("No Ammo", "ไม่มีกระสุน!", icon, "aim3");
  return loaded;
}

Vec3 gunPlace() { return Caster::Carrier()->Position() + Vec3(0, Caster::Rides() ? 2.0f : 1.0f); }
}  // namespace

// --- the first press

void HunterAssessinate::started() {
  Inz();
  Caster::CostNothing(kAimedShot);  // nothing is owed before the shot
  if (!Caster::Carrier() || !raiseAim()) object().Destroy();
}

bool HunterAssessinate::raiseAim() {
  const Ref<Object> hunter = Caster::Carrier();
  for (const std::string& tag : Tags)
    if (Ref<Object> found =
            Targets::Tagged({tag}).With<NPCCharacter>().InFrontOf(*hunter).Where(canShoot).Nearest(hunter->Position()))
      Target = found;
  if (!Target) Notice("No Aim Target!", "ไม่มีเป้าหมายที่เล็งได้", Icon, "aim2");
  if (!Target || !isLoaded(Icon) || !Aimer || Find::First<HunterAimToShoot>()) return false;
  Play(FX);
  Show(Light);
  PlaySoundStartUsing();
  Object::Copy(Aimer->object(), Target->Position())
      ->Get<HunterAimToShoot>()
      ->ApplyZoomTarget(Target->Get<NPCCharacter>(), this);
  Caster::MarkReady(kAimedShot, true);
  return true;
}

bool HunterAssessinate::canShoot(const Object& enemy) {
  const Ref<PlayerCharacter> player = Quorvel.Player();
  return !player || !IsGroundBetween(player->object().Position().xy() + Vec2(0, 2), enemy.Position().xy(), 1);
}

// --- the aim

void HunterAimToShoot::ApplyZoomTarget(Ref<NPCCharacter> target, Ref<SkillBase> skill) {
  Target = target;
  skillBase = skill;
  if (Played::Inventory()) SkillCollector = Played::Inventory()->GetCollector(kAimedShot);
}

void HunterAimToShoot::started() {
  if (Circle) sceleTmp = Circle->Scale();
}

void HunterAimToShoot::frame() {
  if (!holds()) return object().Destroy();
  scale = (std::sin(static_cast<float>(Clock::RealNow()) * Speed) + 1) / 2;
  if (Circle) Circle->SetScale(sceleTmp * scale);
  if (SkillCollector) SkillCollector->ActiveAlpha = scale;
}

bool HunterAimToShoot::holds() const {
  if (!Target) Log::Info("No Target!!!");
  if (!Target || !Target->IsAlive || !Caster::IsAlive()) return false;
  if (!Quorvel.IsInFront({Caster::Facing(), 1, 1}, Caster::Carrier()->Position(), Target->object().Position())) {
    Notice("cancel! If you ignore the target", "ยกเลิก! หากเมินเป้าหมาย", Icon, "aim1");
    return false;
  }
  if (heldWeapon() && heldWeapon()->Item->Mod.DamageType != DamagesType::Projectile) {
    Notice("Cancel! if changing weapon type.", "ยกเลิก! หากเปลี่ยนชนิดอาวุธ", Icon, "aim");
    return false;
  }
  return isLoaded(Icon);
}

void HunterAimToShoot::lateFrame() {
  if (!Target || !Quorvel.Player()) return;
  Quorvel.Player()->CharacterPointAt = Target;
  object().SetPosition(Target->object().Position() + Target->AimOffset / 2);
  if (Line) Line->Points = {gunPlace(), object().Position()};
}

void HunterAimToShoot::Shoot() {
  if (object().IsDoomed()) return;
  object().Destroy();
  if (!skillBase || !Target || !Quorvel.Player()) return;
  PlayOneOf(SFX, Caster::Carrier()->Position());
  Caster::Worked(kAimedShot);
  SkillManager::OfGame()->PaySkill(kAimedShot);
  if (Bullet) fire();
}

void HunterAimToShoot::fire() {
  const Ref<Object> made = Object::Copy(Bullet->object(), gunPlace());
  if (Target->object().Position().x >= gunPlace().x) Mirror(*made, -1);
  const float share = Target->IsBoss ? 0.5f : skillBase->Values().SkilledPointPlus;
  const Ref<ZoomBullet> bullet = made->Get<ZoomBullet>();
  bullet->Target = Target;
  bullet->DM = Caster::Hit((1 - scale) * Target->HealthPointMax * share);
  bullet->DM.PureDamage = true;
}

void HunterAimToShoot::destroyed() {
  if (skillBase) skillBase->object().Destroy();
  Caster::MarkReady(kAimedShot, false);
}

// --- the bullet

void ZoomBullet::started() {
  if (SFXSource) SFXSource->Volume = Quorvel.SFXVolume;
  const Ref<SideScrollCamera> camera = Quorvel.FindSSCamera();
  if (!camera || !Target || Distance(Target->object().Position(), object().Position()) <= 10) return;
  camera->FocusObject = object();
  camera->FocusCooldown = 1;
}

void ZoomBullet::frame() {
  if (!Target) return object().Destroy();
  if (Quorvel.TimeScale <= 0) return;
  const Vec3 way = Target->object().Position() - object().Position();
  object().SetPosition(object().Position() + way.Normalized() * std::min(Speed * Clock::FrameTime(), way.Length()));
  object().SetRotation(LerpAngle(object().Rotation(), way.xy().Angle() + (object().Scale().x > 0 ? 180.0f : 0), 0.5f));
  if (Distance(Target->object().Position(), object().Position()) < 1) hit();
}

void ZoomBullet::hit() {
  const bool wasWhole = Target->HealthPoint >= Target->HealthPointMax;
  LetFade(FX);
  SpawnEffect(HitFX, object().Position(), 3);
  Strike(Target->object(), DM);
  if (wasWhole && Target->HealthPoint <= 0 && Caster::Carrier()) praiseKill();
  object().Destroy();
}

void ZoomBullet::praiseKill() const {
  const int way = std::max(1, Numbers::ToInt(Distance(Target->object().Position(), Caster::Carrier()->Position())));
  Notice(Str("One <color=red>Shot</color> One Kill! at <color=yellow>", way, "</color> meter"),
         Str("หนึ่ง<color=red>นัด</color>สังหาร ที่ <color=yellow>", way, "</color> เมตร"), Target->Icon,
         Str("PRADATOR8", Chance::Whole(-1000, 1000)), 7);
}
