#include "skills/jobs/fisherman/deck_fights.h"

#include "characters/body/targets.h"
#include "characters/player/player_character.h"
#include "core/ext/effects.h"
#include "core/game_data.h"
#include "core/quorvel.h"
#include "engine/base/chance.h"
#include "engine/base/texts.h"
#include "engine/data/scenes.h"
#include "engine/drawing/particles.h"
#include "engine/physics/body.h"
#include "engine/physics/collider.h"
#include "npcs/character/npc_character.h"
#include "skills/objects/caster.h"
#include "skills/objects/skill_steps.h"
#include "skills/skill_manager.h"

DESCRIBE(CaptainSkill4, SkillBase) { FIELDS(FX, Tag) }
DESCRIBE(CaptainSkill6, TimedBuff) { FIELDS(FX, Tags, Ranged, Damage, Offset, HitSounds, PushPower) }
DESCRIBE(CaptainSkill7, SkillBase) { FIELDS(Aimer, Meteore) }
DESCRIBE(DownFall, Component) { FIELDS(Damage, BreakSFX, HitSFX, FX, FXOffset, Tags, Flak, StunTime, StunnerObj) }

// --- sending home

void CaptainSkill4::started() {
  Inz();
  object().Destroy(3);
  if (!Caster::Carrier()) return;
  const Vec3 here = object().Position();
  const auto inReach = [&](bool bosses) {
    return Targets::Tagged({Tag})
        .With<NPCCharacter>()
        .InFrontOf(*Caster::Carrier())
        .CloserThan(Values().SkilledRanged, here)
        .Where([&](const Object& enemy) { return enemy.Get<NPCCharacter>()->IsBoss == bosses; });
  };
  if (const Ref<Object> boss = inReach(true).Nearest(here))
    Notice("Can't do with this!", "ทำไม่ได้กับสิ่งนี้", boss->Get<NPCCharacter>()->Icon);
  const Ref<Object> target = inReach(false).Nearest(here);
  if (!target) return miss();
  SpawnEffect(FX, target->Position(), 3);
  target->Get<NPCCharacter>()->WarpThis();
  target->Destroy();
  PlaySoundStartUsing();
  Caster::Worked("CAPTAIN_4");
}

void CaptainSkill4::miss() {
  Caster::CostNothing("CAPTAIN_4");
  if (!FX) return;
  SpawnEffect(FX, object().Position() + Vec3(-4 * Caster::Facing(), 1), 3);
  Warn("No target!", "ไม่มีเป้าหมาย", "CAPTAIN4");
  if (Quorvel.gameData) PlayOneOf({Quorvel.gameData->ErrorSound}, object().Position());
}

// --- ramming

void CaptainSkill6::frame() {
  if (!liveOn() || Quorvel.TimeScale <= 0 || !Caster::IsAlive()) return;
  Damage = Caster::Damage() * (1 + Values().SkilledPointPlus);
  for (const Ref<Object>& target : Targets::Tagged(Tags).Within(Ranged, object().Position() + Offset))
    if (!Texts::Contains(target->Name(), "Ore") && !Texts::Contains(target->Name(), "Tree")) ram(*target);
}

void CaptainSkill6::ram(Object& target) {
  Log::Info("Hit <color=red>", target.Name(), "</color>");
  Log::Info("Push Damage <color=yellow>", target.Name(), "</color>");
  Push(target, {-Caster::Facing() * PushPower.x, PushPower.y});
  Strike(target, Caster::Hit(Damage));
  PlayOneOf(HitSounds, object().Position());
}

void CaptainSkill6::disabled() { LetFade(FX); }

// --- the anchor

void CaptainSkill7::started() {
  beginOnce(3);
  if (!Meteore || !Aimer || !Caster::Carrier()) return;
  const Vec3 mark = GroundBeside(object().Position(), -3 * Caster::Facing());
  aim = Object::Copy(Aimer->object(), mark)->Get<Particles>();
  Play(aim);
  SpawnEffect(Meteore->object(), mark + Vec3(0, 40), 60);
}

void CaptainSkill7::disabled() {
  Stop(aim);
  if (aim) aim->object().Destroy(3);
}

void DownFall::enabled() {
  const Ref<SkillManager> skills = SkillManager::OfGame();
  if (const SkilledValuesData* values = skills ? skills->GetSkillValue("CAPTAIN_7") : nullptr)
    Damage = values->SkilledDamage + Caster::Damage() * values->SkilledPointPlus;
}

void DownFall::touchBegan(const Touch& touch) {
  const Ref<Object> other = touch.OtherObject;
  if (!other || Tags.empty() || (!HasTagOf(other, Tags) && other->Layer() != kGroundLayer)) return;
  PlayOneOf(HitSFX, object().Position());
  object().Destroy(0.1f);
  Strike(other, Caster::Hit(Damage));
  other->SendUpward("Stunned", StunTime);
  Log::Info("Danage <color=yellow>", Damage, "</color>");
  if (const Ref<CharacterSystem> character = other->Get<CharacterSystem>()) MarkStunned(StunnerObj, *character);
}

void DownFall::disabled() {
  if (Scenes::Unloading()) return;
  PlayOneOf(BreakSFX, object().Position());
  SpawnEffect(FX, OnGround(object().Position(), 8) + FXOffset, 10);
  for (const Ref<Particles>& splinters : Flak) LetFade(splinters);
  Quorvel.Eq(Chance::Real(0.5f, 1), static_cast<float>(Chance::Whole(10, 100)));
}
