#include "skills/objects/skill_spawn_things.h"

#include <limits>

#include "core/ext/effects.h"
#include "core/quorvel.h"
#include "engine/base/chance.h"
#include "npcs/character/npc_traits.h"
#include "skills/jobs/soldier/ai_raider.h"
#include "skills/objects/caster.h"
#include "skills/objects/skill_steps.h"

DESCRIBE(SkillSpawnThings, SkillBase) {
  FIELDS(YOffset, ObjectSpawn, Counter, FixedCounter, HasFX, SpawnInclude, SpawnIncludeJustOne, SpawnLangth)
}
DESCRIBE(NPCFriend, Component) { FIELDS(DisappearFX, Duration) }

void SkillSpawnThings::started() {
  beginOnce(3);
  if (!FixedCounter) Counter = Numbers::ToInt(Values().SkilledPointPlus);
  for (int placed = 0; placed < Counter && Caster::Carrier(); ++placed) {
    const Vec3 place = nextPlace();
    const Ref<Object> thing = SpawnEffect(Chance::Pick(ObjectSpawn), place);
    if (!thing) continue;
    if (placed == 0 || !SpawnIncludeJustOne) include(*thing);
    if (HasFX) Quorvel.WarpingVFX(place);
    if (Values().FlipValue > 0) Mirror(*thing, Caster::Facing());
    handValuesTo(*thing);
  }
}

Vec3 SkillSpawnThings::nextPlace() const {
  const float aside = Counter < 2 ? 0 : Chance::Real(-Values().SkilledRanged, Values().SkilledRanged);
  const Vec3 player = Caster::Carrier()->Position();
  const Vec3 ahead = Quorvel.PointClosedWall({player.x - SpawnLangth * Caster::Facing(), player.y + 1}, aside);
  return GroundBeside(player, ahead.x + aside - player.x) + Vec3(0, YOffset);
}

void SkillSpawnThings::include(Object& thing) const {
  const Ref<Object> included = SpawnEffect(SpawnInclude, thing.Position(), 0, thing);
  if (const Ref<AIRaider> raider = thing.Get<AIRaider>()) raider->IncludedObject = included;
}

void SkillSpawnThings::handValuesTo(Object& thing) const {
  const float duration = Values().SkilledDuration;
  if (const Ref<NPCFriend> called = thing.Get<NPCFriend>())
    called->Duration = duration > 0 ? duration : std::numeric_limits<float>::max();
  if (const Ref<NPCBuffOther> drum = thing.Get<NPCBuffOther>()) drum->SkillData = Values();
}

void NPCFriend::frame() {
  if (!CountTo(timeTmp, Duration, GameFrameTime())) return;
  SpawnEffect(DisappearFX, object().Position(), 3);
  object().Destroy();
}
