#include "skills/jobs/boxer/ring_and_rush.h"

#include "characters/body/targets.h"
#include "characters/player/player_character.h"
#include "core/ext/effects.h"
#include "core/quorvel.h"
#include "engine/base/chance.h"
#include "npcs/character/npc_character.h"
#include "skills/objects/caster.h"
#include "skills/objects/skill_steps.h"

DESCRIBE(Berserker_Skill7, SkillBase) { FIELDS(Distance, Tags, BoxingTrail, Icon) }
DESCRIBE(BoxingTrail, Component) {
  FIELDS(SpawnFX, Wood1, Wood2, LifeTime)
  METHODS(ApplySkillValues)
}
DESCRIBE(Berserker_Skill8, SkillBase) { FIELDS(Tags, Distance, FX, Trail, Radius, Icon) }

// --- the ring

void Berserker_Skill7::started() {
  Inz();
  object().Destroy(1);
  const auto fitsIn = [](const Object& enemy) {
    const Ref<NPCCharacter> npc = enemy.Get<NPCCharacter>();
    return npc && npc->MovementType != MoveType::Fly && npc->NPCKey != "BOSS";
  };
  const Vec3 here = object().Position();
  const Ref<Object> chosen = Targets::Tagged(Tags).CloserThan(Distance, here).Where(fitsIn).Nearest(here);
  if (!chosen) {
    Notice("No Target in Distance!", "ไม่พบเป้าหมายในระยะ", Icon, "", 3, false);
    Log::Info("Enemy is <color=red>Too</color> Far!");
    return Caster::CostNothing("BERSK_7");
  }
  throwOthersOut(chosen);
  PlaySoundStartUsing();
  Run(raiseRing(chosen->Position()));
  Caster::Worked("BERSK_7");
  Caster::ShowIcon("BERSK_7");
}

void Berserker_Skill7::throwOthersOut(const Ref<Object>& chosen) {
  for (const Ref<Object>& other : Targets::Tagged(Tags).Within(Distance, chosen->Position())) {
    if (other == chosen) continue;
    DamagePackage shove;
    shove.Force = AwayFrom(object(), *other, {50, 20});
    Strike(other, shove);
    other->SendUpward("ApplyPush", 1);
  }
}

Routine Berserker_Skill7::raiseRing(Vec3 place) {
  co_await Seconds(0.5f);
  if (const Ref<Object> ring = SpawnEffect(BoxingTrail, place))
    ring->Send("ApplySkillValues", Argument::Record(Values()));
}

void BoxingTrail::enabled() {
  timeTmp = 0;
  for (const Ref<Object>& post : {Wood1, Wood2})
    if (post) post->SetPosition(OnGround(post->Position(), 3));
  if (Wood1 && Wood2)  // on a slope they lean, so that their ropes still meet
    for (const Ref<Object>& post : {Wood1, Wood2})
      post->SetRotation((Wood2->Position() - Wood1->Position()).xy().Angle());
  puff();
}

void BoxingTrail::frame() {
  if (LifeTime != 0 && CountTo(timeTmp, LifeTime, GameFrameTime())) object().Destroy();
}

void BoxingTrail::puff() {
  for (const Ref<Object>& post : {Wood1, Wood2})
    if (post) SpawnEffect(SpawnFX, post->Position(), 3);
}

// --- the rush

void Berserker_Skill8::started() {
  begin();
  for (const Ref<Object>& enemy : ::Targets::Tagged(Tags).Within(Distance, object().Position()).With<NPCCharacter>()) {
    Targets.push_back(enemy->Get<NPCCharacter>());
    Targets.back()->MustShowComboStart();
  }
  if (!Targets.empty()) return Caster::Worked("BERSK_8");
  Notice("No Target!", "ไม่พบเป้าหมาย", Icon, "", 3, false);
  Caster::CostNothing("BERSK_8");
}

void Berserker_Skill8::lateFrame() {
  const bool anyLeft = std::ranges::any_of(Targets, [](const Ref<NPCCharacter>& npc) { return npc && npc->IsAlive; });
  if (!anyLeft || !Caster::IsAlive()) return object().Destroy();
  if (Trail) StayWithPlayer(*Trail, {});
  if (liveOn() && Quorvel.TimeScale > 0) rush();
}

void Berserker_Skill8::rush() {
  const Ref<NPCCharacter> target = Targets[static_cast<size_t>(IndexSelected)];
  fxTimeTmp -= GameFrameTime();
  if (!target || !target->IsAlive)
    targetTimeTmp = 1;
  else if (fxTimeTmp <= 0)
    strike(*target);
  if (CountTo(targetTimeTmp, 0.5f, GameFrameTime()))
    IndexSelected = (IndexSelected + 1) % static_cast<int>(Targets.size());
}

void Berserker_Skill8::strike(NPCCharacter& target) {
  const Vec3 at = target.object().Position();
  const Vec3 beside = target.NPCKey == "BOSS" ? Vec3(-1, -1) : Vec3(Chance::Real(-Radius, Radius), 0);
  const Vec3 ground = GroundBeside(at, beside.x);  // never into a slope or a wall
  const Vec3 landing(ground.x, std::max(at.y + beside.y, ground.y));
  Caster::Carrier()->SetPosition(landing);
  SpawnEffect(FX, landing, 3);
  PlaySoundFX();
  PlayOneOf(SoundFX, landing, 1, 0);
  Strike(target.object(), Caster::Hit(Values().SkilledDamage));
  fxTimeTmp = 0.2f;
}
