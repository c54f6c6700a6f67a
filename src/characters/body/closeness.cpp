#include "characters/body/closeness.h"

#include "characters/body/character_system.h"
#include "engine/objects/find.h"
#include "engine/physics/collider.h"
#include "engine/time/clock.h"
#include "npcs/ai/ai_controller.h"
#include "npcs/character/npc_character.h"

static float halfWidthOf(const Object& being) {
  const Ref<BoxCollider> box = being.Get<BoxCollider>();
  return box ? box->Size.x / 2 * std::abs(being.Scale().x) : 0.3f;
}

bool IsInFight(const CharacterSystem& character) {
  constexpr double kJustNow = 5;
  const bool strikes = character.TimeAttackDelay > 0 && Clock::Now() - character.TimeAttackDelay < kJustNow;
  return (strikes || character.TimeAttackingMe > 0) && character.IsEnemiesAround(10);
}

void TurnToFoe(CharacterSystem& striker, float reach) {
  constexpr float kPreferred = 0.4f;  // who stands in front may be so much farther away
  const Vec3 here = striker.object().Position();
  const float facing = striker.object().Scale().x;
  float least = reach, side = 0;
  for (const Ref<AIController>& brain : Find::All<AIController>()) {
    const Ref<NPCCharacter> foe = brain->Get<NPCCharacter>();
    if (!foe || !foe->IsAlive || foe->Team == striker.Team || brain->ChoosedEnemy.get() != &striker) continue;
    const Vec3 way = foe->object().Position() - here;
    const float gap = std::abs(way.x) - halfWidthOf(foe->object()) - (way.x * facing <= 0 ? kPreferred : 0);
    if (gap > least || std::abs(way.y) > 3) continue;
    least = gap;
    side = way.x > 0 ? 1.0f : -1.0f;
  }
  if (side * facing <= 0) return;
  striker.Fliping(side);
  striker.flipAfterAttackDelay = 0.4f;  // until the blow has fallen
}
